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

// Gives an HTML colour, the tint of the scene, to all shaders that read "GlobalColor".
void SetGlobalColor(std::string_view colour);
// Gives a number to all shaders that read one of that name.
void SetGlobalFloat(std::string_view name, float value);
// The HTML colours that a ShaderGlobalColorCtl, without which nothing happens, gives to the shaders by how far its
// camera is zoomed out: one at the field of view `fovMin`, the other at `fovMax`, in between a blend.
void InitGlobalColorConfig(float fovMin, float fovMax, std::string_view fovMinColour, std::string_view fovMaxColour);
// Fog in an HTML colour, from the distance `start`, where it begins, to `end`, where nothing else is seen. Only devices
// of the highest level show it. Two zeros switch it off.
void InitSceneFog(std::string_view colour, float start, float end);

// Only keeps the number on the sand over the city's locked areas.
void SetCitySandSDFDistance(int32_t distance, Engine::Node* root, std::string_view path = {});
// Removes the sand from these areas of the city, by their numbers, at once. It never returns.
void SetCitySandUnlock(const std::vector<int32_t>& areas, Engine::Node* root, std::string_view path = {});
// Lets the sand recede from these areas of the city within so many seconds. It never returns.
void TweenCitySandUnlock(const std::vector<int32_t>& areas, Engine::Node* root, std::string_view path, int32_t seconds);
// Lets the sand recede from single cells, whose rows and columns are two lists of one length, within `duration`
// seconds. With the duration 0 the blend between old and new sand stands at `startTime`.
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
