#pragma once

#include <cstdint>

#include "ui/root/paths/Rows.h"
#include "ui/widgets/pictures/SetImg.h"

// Particle effects among the UI: where they stand in time, and how they sort with their window.

namespace UiFacade {

// All systems of the subtree, hidden ones too, play on from that share of their duration, without their delay.
void SeekParticles(Engine::Node& node, float progress);
void StopParticles(Engine::Node& node);  // the active ones, and clears them
// Under a kit root that shows more than its manual height, the particles shrink as its widgets do. All are played.
void FitParticlesToKitRoot(Engine::Node& node);

void SortEffectWithWindow(Engine::Node& node, int32_t overrideOrder);
void OffsetEffectOrders(Engine::Node& node, int32_t offset);
void HideModelWithWindow(Engine::Node& node);

}  // namespace UiFacade

namespace MVUINew {

// Lets the particle effects on and below the node, hidden ones too, play on from a share of their duration: 0 is the
// start, 1 the end.
inline constexpr At<UiFacade::SeekParticles> SetParticleProgress;
// Draws the effects on and below the node as a picture of the UI, so that they are masked and sorted like one. Returns
// the node.
inline constexpr At<Widgets::RenderParticleAsUI, "RenderParticleAsUI: trans is null, path = {path}"> RenderParticleAsUI;
// Sorts the effects and canvases on and below the node into their window, so that its depth moves them along.
// `overrideOrder` 0 is just in front of the pictures around them, a greater one further in front. Outside of a window
// nothing happens.
inline constexpr At<UiFacade::SortEffectWithWindow, "AdaptEffectLayer: trans is null, path = {path}"> AdaptEffectLayer;
// Moves the effects below the node's canvas forward by so many steps from the next change of its window's depth on.
inline constexpr At<UiFacade::OffsetEffectOrders, "AdaptEffectLayer: trans is null, path = {path}">
    AdaptEffectChildrenOffsetOrder;
// Hides and shows the model on the node together with its window's layer.
inline constexpr At<UiFacade::HideModelWithWindow> AdaptModelTrans;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::SeekParticles, "SetParticleProgress trans null"> SetParticleProgress;
inline constexpr At<UiFacade::StopParticles, "StopAllParticles trans null"> StopAllParticles;
inline constexpr At<UiFacade::FitParticlesToKitRoot, "AdaptParticles trans null"> AdaptParticles;

}  // namespace MVUI
