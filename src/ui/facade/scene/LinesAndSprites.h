#pragma once

#include <cstdint>
#include <string_view>

#include "engine/render/EffectRenderers.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Rows.h"
#include "ui/root/paths/Styles.h"

// The shape of a node's own line renderer or sprite renderer.

namespace UiFacade {

// -1 keeps that side.
inline void ResizeSprite(Engine::SpriteRenderer& sprite, int32_t width, int32_t height) {
  const Engine::Vector2 old = sprite.Size();
  sprite.SetSize({width == -1 ? old.x : static_cast<float>(width), height == -1 ? old.y : static_cast<float>(height)});
}

inline void PaintLine(Engine::LineRenderer& line, std::string_view startColour, std::string_view endColour) {
  line.SetStartColour(UiRoot::ReadColour(startColour));
  line.SetEndColour(UiRoot::ReadColour(endColour));
}

inline void SetLineLayer(Engine::LineRenderer& line, int32_t layer) {
  line.SetSortingLayerName(Engine::ToText(layer));
}

}  // namespace UiFacade

namespace MVUINew {

// The width and height that a sprite in the scene fills, in units of its node; -1 keeps that side. One whose `drawMode`
// is Simple keeps the size of its picture.
inline constexpr At<UiFacade::ResizeSprite> SetSpriteRendererSize;
// The points of the node's line.
inline constexpr At<&Engine::LineRenderer::SetPoints> SetLineRendererPositionList;
// The HTML colours at the first and the last point of the node's line; it blends from one to the other.
inline constexpr At<UiFacade::PaintLine> SetLineRendererColor;
// The sorting layer of the node's line, by its number.
inline constexpr At<UiFacade::SetLineLayer> SetLineRendererSortingLayer;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::ResizeSprite, "SetSpriteRendererSize trans null"> SetSpriteRendererSize;
inline constexpr At<&Engine::LineRenderer::SetPoints, "SetLineRendererPositionList trans null",
                    "SetLineRendererPositionList component null">
    SetLineRendererPositionList;
inline constexpr At<UiFacade::PaintLine, "SetLineRendererColor trans null", "SetLineRendererColor component null">
    SetLineRendererColor;

}  // namespace MVUI
