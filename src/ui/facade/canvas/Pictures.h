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

inline constexpr At<UiFacade::ShowIcon> SetIcon;
inline constexpr At<UiFacade::ShowStaticIcon> SetStaticIcon;
inline constexpr At<Widgets::SetImg> SetImg;
inline constexpr At<UiFacade::LoadBundleSprite> SetUGUIImage;
// An empty name removes the effect. Otherwise the callback runs at once, with the old effect or with null while the new one
// is still loading.
void SetEffect(std::string_view name, Engine::Node* root, std::string_view path = {},
               Engine::Callback<void(Engine::Node*)> callback = {});

inline constexpr At<UiFacade::MakeFilled> SetTextureTypeFilled;
inline constexpr At<UiFacade::FillBy<Engine::FillMethod::FullCircle>> SetTextureFillDirRadial360;
inline constexpr At<UiFacade::FillBy<Engine::FillMethod::Vertical>> SetTextureFillDirVertical;
inline constexpr At<&Engine::Image::SetFillAmount> SetTextureFillAmount;
inline constexpr At<&Engine::Image::SetFillsClockwise> SetTextureInvertFill;
inline constexpr From<UiFacade::AnimateImageFill> ShowTextureFillAmountAnimation;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::ShowIcon, "SetIcon trans null"> SetIcon;
inline constexpr At<UiFacade::ShowStaticIcon, "SetStaticIcon trans null"> SetStaticIcon;
inline constexpr At<UiFacade::LoadBundleSprite> SetUGUIImage;

}  // namespace MVUI
