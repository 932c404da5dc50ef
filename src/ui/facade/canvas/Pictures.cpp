#include "ui/facade/canvas/Pictures.h"

#include "assets/resources/ResMgr.h"
#include "engine/render/Sprite.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/widgets/pointer/MVUIEffect.h"

using Engine::Image;
using Engine::Node;

void UiFacade::ShowIcon(MVIcon& icon, std::string_view name) {
  ShowStaticIcon(icon, name, false);
}

void UiFacade::ShowStaticIcon(MVIcon& icon, std::string_view name, bool isStatic) {
  name.empty() ? icon.CleanIcon() : icon.SetIconName(name, isStatic);
}

void UiFacade::LoadBundleSprite(Image& image, std::string_view bundlePath, std::string_view name) {
  const auto show = [&image](Engine::Asset* asset) {
    if (auto* sprite = dynamic_cast<Engine::Sprite*>(asset)) image.SetSprite(sprite);
  };
  ResMgr::LoadObject(bundlePath, {&image, show}, name);
}

void UiFacade::MakeFilled(Image& image) {
  image.SetKind(Engine::ImageKind::Filled);
}

void UiFacade::AnimateImageFill(Image& image, float start, float end, float duration) {
  image.SetFillAmount(start);
  image.SetFillsClockwise(false);
  const Channel<Image, float> fill = {&Image::FillAmount, [](Image& target, float amount) {
                                        MakeFilled(target);
                                        target.SetFillAmount(amount);
                                      }};
  TweenOne(image, fill, end, duration);
}

void MVUINew::SetEffect(std::string_view name, Node* root, std::string_view path,
                        Engine::Callback<void(Node*)> callback) {
  auto* slot = Locate<MVUIEffect>(root, path);
  if (!slot) return;
  if (name.empty()) return slot->CleanEffect(true);
  slot->SetEffectName(name, false);
  callback(slot->effect);
}
