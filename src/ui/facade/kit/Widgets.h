#pragma once

#include <string>
#include <string_view>

#include "engine/kit/KitPicture.h"
#include "engine/kit/KitRoot.h"
#include "ui/root/paths/Rows.h"

// Sprites, textures and sizes of the older kit's widgets, and the size of its root.
namespace UiFacade {

// In both, -1 leaves a dimension as it is.
void ResizeKitSprite(Engine::KitSprite& sprite, int32_t width, int32_t height);
void ResizeBeyondRoot(Engine::KitSprite& sprite, int32_t width, int32_t height);  // larger than the screen by so much

void MakeTextureFilled(Engine::KitTexture& texture);
template <Engine::KitFill Direction>
void FillTextureBy(Engine::KitTexture& texture) {
  texture.SetFillDirection(Direction);
}
void SetTextureFill(Engine::KitTexture& texture, float amount);
void InvertTextureFill(Engine::KitTexture& texture, bool isInverted);
void AnimateTextureFill(Engine::KitTexture& texture, float start, float end, float duration);
// On the materials of all active sprites and textures of the subtree, for all users of these materials.
void SetColourOfPictures(Engine::Node& node, std::string_view property, std::string_view colour);

Engine::Vector2 KitRootSize(Engine::Node& node);

}  // namespace UiFacade

namespace MVUI {

inline constexpr At<&Engine::KitSprite::SetSpriteName, "Text trans null"> SetSprite;
// The name of the node's sprite, else that of its icon.
void SetImg(const std::string& name, Engine::Node* root, std::string_view path = {});

inline constexpr At<UiFacade::ResizeKitSprite, "SetImgSize trans null"> SetImgSize;
inline constexpr At<UiFacade::ResizeBeyondRoot, "SetImgUIRootSize trans null"> SetImgUIRootSize;
inline constexpr At<&Engine::KitWidget::SetSize, "SetWidgetSize trans null"> SetWidgetSize;
inline constexpr At<&Engine::KitWidget::LocalSize, "GetWidgetSize trans null"> GetWidgetSize;

inline constexpr At<UiFacade::MakeTextureFilled, "SetTextureTypeFilled trans null"> SetTextureTypeFilled;
inline constexpr At<UiFacade::FillTextureBy<Engine::KitFill::Circle>, "SetTextureFillDirRadial360 trans null">
    SetTextureFillDirRadial360;
inline constexpr At<UiFacade::FillTextureBy<Engine::KitFill::Vertical>, "SetTextureVertical trans null">
    SetTextureFillDirVertical;
inline constexpr At<UiFacade::SetTextureFill, "SetTextureFillAmount trans null"> SetTextureFillAmount;
inline constexpr At<UiFacade::InvertTextureFill, "SetTextureInvertFill trans null"> SetTextureInvertFill;
inline constexpr From<UiFacade::AnimateTextureFill, "ShowTextureFillAmountAnimation trans null">
    ShowTextureFillAmountAnimation;
inline constexpr On<UiFacade::SetColourOfPictures, "SetTextureMaterialColor trans null"> SetTextureMaterialColor;

inline constexpr At<UiFacade::KitRootSize, "SetImgLimitSize trans null"> GetUIRootSize;
// Of the root on the scene's active node "UI_root", when there is one.
void SetUIRootSize(int32_t width, int32_t height);
void ResetUIRootSize();
inline constexpr At<&Engine::KitRoot::UpdateScale, "UpdataUIRootScale trans null", "UpdateUIRootScale root null">
    UpdateUIRootScale;

}  // namespace MVUI
