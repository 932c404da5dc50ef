#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "ui/root/paths/Rows.h"

// The look of the whole scene: values that all shaders read, fog, lights, and the sand over the city's locked areas.
// Colours are HTML colours.

namespace UiFacade {

void LightOnlyLayer(Engine::Node& node, int32_t layer);  // for all active lights; the layer counts modulo 32
// Hides the nodes named "high", unless the device is of the highest level.
void HideCostlyNodes(Engine::Node& node);

}  // namespace UiFacade

namespace MVUINew {

void SetGlobalColor(std::string_view colour);
void SetGlobalFloat(std::string_view name, float value);
void InitGlobalColorConfig(float fovMin, float fovMax, std::string_view fovMinColour, std::string_view fovMaxColour);
// Linear fog, on devices of the highest level and with a distance above 0. Otherwise the fog is switched off.
void InitSceneFog(std::string_view colour, float start, float end);

void SetCitySandSDFDistance(int32_t distance, Engine::Node* root, std::string_view path = {});
void SetCitySandUnlock(const std::vector<int32_t>& areas, Engine::Node* root, std::string_view path = {});
void TweenCitySandUnlock(const std::vector<int32_t>& areas, Engine::Node* root, std::string_view path, int32_t seconds);
// Lists of different lengths change nothing.
void CitySandUnlockByPosList(const std::vector<int32_t>& xs, const std::vector<int32_t>& ys, Engine::Node* root,
                             std::string_view path, float startTime, float duration);

}  // namespace MVUINew

namespace MVUI {

using MVUINew::InitGlobalColorConfig;
using MVUINew::InitSceneFog;
using MVUINew::SetGlobalColor;
using MVUINew::SetGlobalFloat;

inline constexpr At<UiFacade::LightOnlyLayer, "SetLightCullingMask trans null"> SetLightCullingMask;
inline constexpr On<UiFacade::HideCostlyNodes, "HideHighNodeIfExist trans null"> HideHighNodeIfExist;

}  // namespace MVUI
