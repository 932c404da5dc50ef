/*
 * Blurs the camera's picture in place by way of a small temporary copy, and lets a component steer
 * that blur. The two halves meet only in PostProcessingManager::OpenRadialGrab and in the
 * material: RadialBlurControl writes both, and the feature reads the switch when it queues its
 * pass and draws with the material.
 */
#include "worldmap/passes/RadialBlur.h"

#include <utility>

#include "core/device/PostProcessingManager.h"
#include "engine/device/Screen.h"
#include "worldmap/passes/QuarterSize.h"

namespace {

constexpr const char* kRadialBlurCopy = "RadialBlurTempRT";
constexpr const char* kBlurRadius = "_BlurRadius";
constexpr const char* kRadialCentreX = "_RadialCenter_X";
constexpr const char* kRadialCentreY = "_RadialCenter_Y";

}  // namespace

void RadialBlurFeature::Create() {
  m_pass.event = setting.Event;
  m_pass.material = setting.radialBlurMaterial;
}

void RadialBlurFeature::AddPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) {
  if (data.camera.kind == Engine::CameraKind::SceneView || !PostProcessingManager::OpenRadialGrab) return;
  m_pass.currentTarget = queue.CameraColour();
  queue.Enqueue(m_pass);
}

void RadialBlurFeature::FeaturePass::Execute(Engine::RenderContext& context, const Engine::RenderingData& data) {
  Engine::RenderTextureSize size = WorldMap::QuarterSize(Engine::Screen::current.width, Engine::Screen::current.height);
  // The copy keeps the colour format of the camera's target and only shrinks: a 1920 by 1080
  // screen gives 480 by 270.
  size.format = data.targetSize.format;
  const Engine::PropertyKey copy(kRadialBlurCopy);
  Engine::CommandBuffer buffer("Radial Blur");
  buffer.BeginScope(buffer.Name());
  buffer.TakeTemporary(copy, size);
  // The picture takes a detour because a draw cannot dependably read the target it writes. The
  // material works only on the way back.
  buffer.Copy(currentTarget, copy);
  buffer.Copy(copy, currentTarget, material);
  buffer.EndScope(buffer.Name());
  context.Execute(buffer);
}

void RadialBlurFeature::FeaturePass::CleanUpFrame(Engine::CommandBuffer& buffer) {
  buffer.ReleaseTemporary(kRadialBlurCopy);
}

// The fields are set to the applied defaults, so the next OnFrame sees no difference unless
// something writes a field in between.
void RadialBlurControl::OnEnabled() {
  ApplyDefaults();
  radialBlurEffectOn = m_applied.isOn;
  radialBlurRadius = m_applied.radius;
  raidalCenterX = m_applied.centreX;
  radialCenterY = m_applied.centreY;
}

void RadialBlurControl::OnFrame() {
  // Stores the new values and returns the old ones in one step, so each change is applied once. A
  // value set elsewhere on the material stays until the matching field changes.
  const Applied last = std::exchange(m_applied, {radialBlurEffectOn, radialBlurRadius, raidalCenterX, radialCenterY});
  if (radialBlurEffectOn != last.isOn) PostProcessingManager::OpenRadialGrab = radialBlurEffectOn;
  if (radialBlurRadius != last.radius) SetMaterialValue(kBlurRadius, radialBlurRadius);
  if (raidalCenterX != last.centreX) SetMaterialValue(kRadialCentreX, raidalCenterX);
  if (radialCenterY != last.centreY) SetMaterialValue(kRadialCentreY, radialCenterY);
}

// Writes everything without comparing, so the switch and material are reset even if other code
// changed them.
void RadialBlurControl::ApplyDefaults() {
  m_applied = {};
  PostProcessingManager::OpenRadialGrab = m_applied.isOn;
  SetMaterialValue(kBlurRadius, m_applied.radius);
  SetMaterialValue(kRadialCentreX, m_applied.centreX);
  SetMaterialValue(kRadialCentreY, m_applied.centreY);
}

// Without a material the value is skipped, while OpenRadialGrab is still switched by the callers.
void RadialBlurControl::SetMaterialValue(const char* name, float value) const {
  if (radialBlurMaterial) radialBlurMaterial->SetFloat(name, value);
}
