#pragma once

#include <string_view>
#include <vector>

#include "engine/media/ParticleValue.h"
#include "engine/render/Material.h"
#include "ui/root/paths/Rows.h"

// Fits particle effects into the UI: to the size that they are shown at, and inside the scroll view that holds them.
//
// No mask cuts a renderer. Its shader does that itself, at the rectangle "_Area": (min x, min y, max x, max y) in the
// world. UpdateClip gives it to the own materials of all active renderers of a subtree.

namespace Engine {
class KitPanel;
class RectangleMask;
}  // namespace Engine

namespace UiRoot {

void ScaleActiveParticles(Engine::Node& node, float ratio);
void ClipToMaskAbove(Engine::Node& node);   // the nearest enabled one
void ClipToPanelAbove(Engine::Node& node);  // the nearest one that clips softly

}  // namespace UiRoot

namespace MVUINew {

// Multiplies the sizes of all active particle systems on and below the node by the ratio. Called twice, it scales
// twice.
inline constexpr At<UiRoot::ScaleActiveParticles> ScaleParticles;

// Cuts the active effects on and below the node off at the edge of the mask that holds them, which a scroll view has.
// Call it for effects that are added to a list. Without an enabled mask above nothing changes. Only materials with the
// shader "MavoShader/Particle/ColorMask_RectClip" can be cut.
inline constexpr On<UiRoot::ClipToMaskAbove> UpdateClip;
// Lets these materials draw only inside the mask, as it stands now, if they have the shader that UpdateClip needs.
void Clip(const std::vector<Engine::Ref<Engine::Material>>& materials, Engine::RectangleMask* mask);
// The mask's area in the world: x and y are its lower left corner, z and w its upper right one. All 0 for nil.
Engine::Vector4 CalcClipArea(Engine::RectangleMask* mask);

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiRoot::ScaleActiveParticles, "ScaleParticles trans null"> ScaleParticles;
inline void ScaleMinMaxCurve(Engine::ParticleValue& value, float ratio) {
  value.Scale(ratio);
}

inline constexpr std::string_view ShaderName = "MavoShader/Particle/ColorMask_RectClip";  // one that reads "_Area"
inline constexpr On<UiRoot::ClipToPanelAbove, "UpdateClip trans null"> UpdateClip;
void Clip(const std::vector<Engine::Ref<Engine::Material>>& materials, Engine::KitPanel* panel);
Engine::Vector4 CalcClipArea(Engine::KitPanel* panel);

}  // namespace MVUI
