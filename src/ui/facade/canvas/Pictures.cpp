/*
 * Puts icons, sprites and particle effects on nodes by name, and lets images show a part of
 * themselves. A bundle sprite takes two steps: the load hands its asset to a callback, and
 * SpriteOfLoaded turns that into a sprite before the image changes. A fill animation first puts
 * its start on the image and then leaves the way to the end to a tween.
 */
#include "ui/facade/canvas/Pictures.h"

#include <algorithm>

#include "assets/resources/ResMgr.h"
#include "engine/content/Bundle.h"
#include "engine/content/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/values/TypeInfo.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/widgets/pointer/MVUIEffect.h"

using Engine::Image;
using Engine::Node;
using Engine::Sprite;

namespace {

// A load that names no class makes a texture of a picture file. Its sprite comes from the same bundle, which then owns
// both; the path alone doesn't say which bundle that is.
Sprite* SpriteOfLoaded(Engine::Asset* asset) {
  if (!dynamic_cast<Engine::Texture*>(asset)) return dynamic_cast<Sprite*>(asset);
  for (Engine::Bundle* bundle : Engine::Bundle::All()) {
    // Has comes first, so the loaded assets are searched only in bundles that know the path.
    const bool isOwner = bundle->Has(asset->Path()) && std::ranges::count(bundle->Store().Loaded(), asset) > 0;
    if (isOwner) return bundle->Load<Sprite>(asset->Path());
  }
  return Engine::Resources::Load<Sprite>(asset->Path());
}

}  // namespace

void UiFacade::ShowIcon(MVIcon& icon, std::string_view name) {
  ShowStaticIcon(icon, name, false);
}

void UiFacade::ShowStaticIcon(MVIcon& icon, std::string_view name, bool isStatic) {
  name.empty() ? icon.CleanIcon() : icon.SetIconName(name, isStatic);
}

void UiFacade::LoadBundleSprite(Image& image, std::string_view bundlePath, std::string_view name) {
  const auto show = [&image](Engine::Asset* asset) {
    if (Sprite* sprite = SpriteOfLoaded(asset)) image.SetSprite(sprite);
  };
  ResMgr::LoadObject(bundlePath, {&image, show}, name);
}

void UiFacade::MakeFilled(Image& image) {
  image.SetKind(Engine::ImageKind::Filled);
}

void UiFacade::AnimateImageFill(Image& image, float start, float end, float duration) {
  // The tween below is given only the end, so the start must already stand on the image: from 0.2
  // to 0.8, it shows 0.2 at once.
  image.SetFillAmount(start);
  image.SetFillsClockwise(false);
  // Each step sets the kind again, so the amount still counts if the image gets another kind
  // meanwhile.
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
  // Read only after SetEffectName, or the callback could get the effect of the name before.
  callback(slot->effect);
}
