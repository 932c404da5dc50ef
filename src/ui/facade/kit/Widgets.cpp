/*
 * Sizes, fills and colours the older kit's sprites and textures, and reads or sets the size of the
 * kit's root. The UiFacade functions change a widget they are given, while the MVUI ones first
 * look up the node or the root. Sizes that depend on the screen come from the KitRoot that belongs
 * to the node, and without one the operation reports an error and changes nothing.
 */
#include "ui/facade/kit/Widgets.h"

#include "core/device/ScreenFit.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Styles.h"
#include "ui/widgets/pictures/SetImg.h"

using Engine::KitRoot;
using Engine::KitSprite;
using Engine::KitTexture;
using Engine::Node;

namespace {

// The operation's name opens the message, as in "GetUIRootSize root null". Callers must still
// handle the null.
const KitRoot* RequireKitRoot(const Node& node, const std::string& operation) {
  const KitRoot* root = KitRoot::Of(&node);
  if (!root) MVUI::ReportError(operation + " root null");
  return root;
}

}  // namespace

void UiFacade::ResizeKitSprite(KitSprite& sprite, int32_t width, int32_t height) {
  // A sprite of 100 by 50 that is given -1 and 80 becomes 100 by 80.
  sprite.SetSize(width == -1 ? sprite.Width() : width, height == -1 ? sprite.Height() : height);
}

void UiFacade::ResizeBeyondRoot(KitSprite& sprite, int32_t width, int32_t height) {
  const KitRoot* root = RequireKitRoot(sprite.GetNode(), "SetImgUIRootSize");
  if (!root) return;
  // The number is added to the root's width: 20 on a root of 1000 gives 1020. Other negative
  // numbers than -1 make the sprite narrower than the root, so -10 gives 990.
  if (width != -1) sprite.SetWidth(width + root->ManualWidth());
  // A height of -1 also skips the notch, since that step would shrink a height that is meant to
  // stay.
  if (height == -1) return;
  // The notch comes off what the sprite has made of that height.
  sprite.SetHeight(height + root->ActiveHeight());
  // With an active height of 1000, a given height of 0 and a notch of 30, the sprite goes from
  // 1000 to 940. The height is read back because the sprite may not have taken the exact number it
  // was given.
  sprite.SetHeight(sprite.Height() - 2 * GetAdaptHeight(static_cast<float>(root->ActiveHeight())));
}

void UiFacade::MakeTextureFilled(KitTexture& texture) {
  texture.SetDrawType(Engine::KitDrawType::Filled);
}

void UiFacade::SetTextureFill(KitTexture& texture, float amount) {
  texture.SetFillAmount(amount);
}

void UiFacade::InvertTextureFill(KitTexture& texture, bool isInverted) {
  texture.SetFillInverted(isInverted);
}

void UiFacade::AnimateTextureFill(KitTexture& texture, float start, float end, float duration) {
  // The tween knows only its end, so the start value has to be in place first.
  texture.SetFillAmount(start);
  texture.SetFillInverted(true);
  // Each step sets the draw type along with the amount, so the fill shows even if the texture was
  // drawn in another way before.
  const Channel<KitTexture, float> fill = {&KitTexture::FillAmount, [](KitTexture& target, float amount) {
                                             MakeTextureFilled(target);
                                             target.SetFillAmount(amount);
                                           }};
  TweenOne(texture, fill, end, duration);
}

void UiFacade::SetColourOfPictures(Node& node, std::string_view property, std::string_view colour) {
  const Engine::Colour value = UiRoot::ReadColour(colour);
  // Tells whether the picture had a material, so that each pass can decide for itself about
  // reporting.
  const auto paint = [&](Engine::KitPicture& picture) {
    Engine::Material* material = picture.GetMaterial();
    if (material) material->SetColour(property, value);
    return material != nullptr;
  };
  // This pass ignores a missing material. The next one covers the node again if it is active and
  // makes the report, so one picture isn't reported twice. Painting it twice does no harm, as the
  // colour is the same.
  UiRoot::ForEach<Engine::KitPicture>(node, UiRoot::Scope::Own, paint);  // even when it is hidden
  UiRoot::ForEach<Engine::KitPicture>(node, UiRoot::Scope::Active, [&](Engine::KitPicture& picture) {
    if (!paint(picture)) MVUI::ReportError("SetTextureMaterialColor material null");
  });
}

Engine::Vector2 UiFacade::KitRootSize(Node& node) {
  const KitRoot* root = RequireKitRoot(node, "GetUIRootSize");
  if (!root) return {};
  // The width is the manual one but the height is the active one, so the pair can differ from what
  // SetUIRootSize was given.
  return {static_cast<float>(root->ManualWidth()), static_cast<float>(root->ActiveHeight())};
}

void MVUI::SetImg(const std::string& name, Node* root, std::string_view path) {
  Node* node = Locate(root, path, "Img trans null");
  // At most one error comes from a call: a missing node is reported by the lookup, and this line
  // then stays quiet.
  if (node && !Widgets::SetKitImg(*node, name)) ReportError("component is null");
}

void MVUI::SetUIRootSize(int32_t width, int32_t height) {
  auto* root = Require<KitRoot>(Engine::Scene::Find("UI_root"), {});
  if (!root) return;
  root->SetManualWidth(width);
  root->SetManualHeight(height);
}

void MVUI::ResetUIRootSize() {
  SetUIRootSize(KitRoot::kUsualWidth, KitRoot::kUsualHeight);
}
