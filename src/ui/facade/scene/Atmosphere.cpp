/*
 * Sets scene-wide looks: shader globals and linear fog go straight into the engine's shared
 * settings, while the zoom colours and the city sand are passed on to the current SceneLooks. The
 * sand calls resolve their node through FindSandNode first and do nothing without one. The device
 * level gates the fog and the nodes named "high".
 */
#include "ui/facade/scene/Atmosphere.h"

#include "core/device/DeviceManager.h"
#include "core/scene/NodeSearch.h"
#include "engine/render/PropertyValues.h"
#include "engine/render/SceneSettings.h"
#include "ui/root/SceneLooks.h"
#include "ui/root/paths/Styles.h"
#include "ui/root/paths/Subtree.h"

using Engine::Node;

namespace {

// A node that waits for its end counts as missing.
Node* FindSandNode(Node* root, std::string_view path) {
  Node* node = MVUINew::GetTrans(root, path);
  return IsTransNull(node) ? nullptr : node;
}

}  // namespace

void UiFacade::LightOnlyLayer(Node& node, int32_t layer) {
  // The mask is replaced by a single bit, so each light keeps this one layer. The AND wraps the
  // number to keep the shift in range: layer 33 becomes 1 and gives the mask 2.
  UiRoot::ForEach<Engine::Light>(node, UiRoot::Scope::Active,
                                 [&](Engine::Light& light) { light.cullingMask = 1 << (layer & Node::kLastLayer); });
}

void UiFacade::HideCostlyNodes(Node& node) {
  if (DeviceManager::IsHighLevel()) return;
  // Nothing here activates these nodes again.
  for (Node* costly : GetAllTrans(&node, "high")) costly->SetActive(false);
}

void MVUINew::SetGlobalColor(std::string_view colour) {
  Engine::ShaderGlobals::Values().SetColour("GlobalColor", UiRoot::ReadColour(colour));
}

void MVUINew::SetGlobalFloat(std::string_view name, float value) {
  Engine::ShaderGlobals::Values().SetFloat(name, value);
}

void MVUINew::InitGlobalColorConfig(float fovMin, float fovMax, std::string_view fovMinColour,
                                    std::string_view fovMaxColour) {
  SceneLooks::Current().InitGlobalColorConfig(fovMin, fovMax, fovMinColour, fovMaxColour);
}

void MVUINew::InitSceneFog(std::string_view colour, float start, float end) {
  Engine::SceneSettings& scene = Engine::SceneSettings::current;
  // Written before the early return, so a call with 0 and 0, or one on a lesser device, also ends
  // fog that was on before. One positive distance is enough: 0 and 50 give fog.
  scene.fog = DeviceManager::IsHighLevel() && (start > 0 || end > 0);
  if (!scene.fog) return;
  scene.fogColour = UiRoot::ReadColour(colour);
  scene.fogMode = Engine::FogMode::Linear;
  scene.fogStart = start;
  scene.fogEnd = end;
}

void MVUINew::SetCitySandSDFDistance(int32_t distance, Node* root, std::string_view path) {
  if (Node* node = FindSandNode(root, path)) SceneLooks::Current().SetCitySandDistance(*node, distance);
}

void MVUINew::SetCitySandUnlock(const std::vector<int32_t>& areas, Node* root, std::string_view path) {
  if (Node* node = FindSandNode(root, path)) SceneLooks::Current().UnlockCitySand(*node, areas);
}

void MVUINew::TweenCitySandUnlock(const std::vector<int32_t>& areas, Node* root, std::string_view path,
                                  int32_t seconds) {
  Node* node = FindSandNode(root, path);
  if (node) SceneLooks::Current().TweenUnlockCitySand(*node, areas, static_cast<float>(seconds));
}

void MVUINew::CitySandUnlockByPosList(const std::vector<int32_t>& xs, const std::vector<int32_t>& ys, Node* root,
                                      std::string_view path, float startTime, float duration) {
  Node* node = FindSandNode(root, path);
  // Lists of unequal length, such as three xs and two ys, drop the whole call instead of using the
  // part that matches.
  if (node && xs.size() == ys.size()) SceneLooks::Current().UnlockCitySandCells(*node, xs, ys, startTime, duration);
}
