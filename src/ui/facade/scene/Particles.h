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

inline constexpr At<UiFacade::SeekParticles> SetParticleProgress;
inline constexpr At<Widgets::RenderParticleAsUI, "RenderParticleAsUI: trans is null, path = {path}"> RenderParticleAsUI;
inline constexpr At<UiFacade::SortEffectWithWindow, "AdaptEffectLayer: trans is null, path = {path}"> AdaptEffectLayer;
inline constexpr At<UiFacade::OffsetEffectOrders, "AdaptEffectLayer: trans is null, path = {path}">
    AdaptEffectChildrenOffsetOrder;
inline constexpr At<UiFacade::HideModelWithWindow> AdaptModelTrans;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::SeekParticles, "SetParticleProgress trans null"> SetParticleProgress;
inline constexpr At<UiFacade::StopParticles, "StopAllParticles trans null"> StopAllParticles;
inline constexpr At<UiFacade::FitParticlesToKitRoot, "AdaptParticles trans null"> AdaptParticles;

}  // namespace MVUI
