#pragma once

#include <string_view>

#include "engine/canvas/Image.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/pictures/SetImg.h"

// Icons, sprites and effects by name, and images that show a part of themselves.
namespace UiFacade {

// An empty name clears the icon.
void ShowIcon(MVIcon& icon, std::string_view name);
void ShowStaticIcon(MVIcon& icon, std::string_view name, bool isStatic);
// The image keeps its sprite until the new one arrives, and for good when the load fails.
void LoadBundleSprite(Engine::Image& image, std::string_view bundlePath, std::string_view name);

void MakeFilled(Engine::Image& image);
template <Engine::FillMethod Method>
void FillBy(Engine::Image& image) {
  image.SetFillMethod(Method);
}
void AnimateImageFill(Engine::Image& image, float start, float end, float duration);

}  // namespace UiFacade

namespace MVUINew {

// Shows an icon by its name on a node with an MVIcon. An empty name clears it.
inline constexpr At<UiFacade::ShowIcon> SetIcon;
// The same as SetIcon; `isStatic` has no effect.
inline constexpr At<UiFacade::ShowStaticIcon> SetStaticIcon;
// Shows a picture by its name: an icon when the node has an MVIcon, else a sprite of the UI's atlases on its image. An
// unknown sprite logs an error and leaves the image empty.
inline constexpr At<Widgets::SetImg> SetImg;
// Loads a sprite from the bundle at that path for the node's image. The old picture stays until it arrives, and for
// good when it can't be loaded.
inline constexpr At<UiFacade::LoadBundleSprite> SetUGUIImage;
// Loads a particle effect by its name into a node with an MVUIEffect. An empty name removes it. `callback` runs at
// once, with the effect, or nil while that isn't loaded. An empty name doesn't call it.
void SetEffect(std::string_view name, Engine::Node* root, std::string_view path = {},
               Engine::Callback<void(Engine::Node* effect)> callback = {});

// Lets the image show only a part of itself, as a progress display does. SetTextureFillAmount says how much.
inline constexpr At<UiFacade::MakeFilled> SetTextureTypeFilled;
// Fills the image around its centre, as a clock hand does.
inline constexpr At<UiFacade::FillBy<Engine::FillMethod::FullCircle>> SetTextureFillDirRadial360;
// Fills the image from bottom to top.
inline constexpr At<UiFacade::FillBy<Engine::FillMethod::Vertical>> SetTextureFillDirVertical;
// How much of a filled image is shown, from 0 to 1.
inline constexpr At<&Engine::Image::SetFillAmount> SetTextureFillAmount;
// True fills a round image clockwise, false the other way.
inline constexpr At<&Engine::Image::SetFillsClockwise> SetTextureInvertFill;
// Fills the node's image from one amount to another (0 to 1) within `duration` seconds. A round one fills
// counter-clockwise, whatever SetTextureInvertFill has said.
inline constexpr From<UiFacade::AnimateImageFill> ShowTextureFillAmountAnimation;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::ShowIcon, "SetIcon trans null"> SetIcon;
inline constexpr At<UiFacade::ShowStaticIcon, "SetStaticIcon trans null"> SetStaticIcon;
inline constexpr At<UiFacade::LoadBundleSprite> SetUGUIImage;

}  // namespace MVUI
