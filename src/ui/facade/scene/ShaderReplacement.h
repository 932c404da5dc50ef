#pragma once

#include <cstdint>
#include <string_view>

#include "ui/root/paths/FacadeState.h"
#include "ui/root/paths/Rows.h"

// Gives the own materials of renderers another shader. `withChildren` takes the whole subtree, hidden nodes too.
//
// ReplaceShader finds the new shader by its name. The two others look it up in a dictionary of the shaders that they
// have met; for one that is not there they load the shader carrier, a template whose renderers hold all such shaders.
// The material changes when that arrives.

namespace UiFacade {

std::string_view ShaderNameOf(const Engine::Material& material);  // empty without a shader

// Where the shader's name contains `name`.
void ReplaceFoundShader(Engine::Node& node, std::string_view name, std::string_view replacement, bool withChildren);
// Where it equals `name`, by that facade's dictionary.
template <UiRoot::FacadeState& (*State)()>
void ReplaceKnownShader(Engine::Node& node, std::string_view name, std::string_view replacement, int32_t renderQueue,
                        bool withChildren);
// Where it contains `name`; the carrier's shader only has to contain `replacement`. The dictionary is filled during the
// call and not after it. The path counts for nothing.
void ReplaceListedShader(Engine::Node& node, std::string_view name, std::string_view replacement, int32_t renderQueue,
                         bool withChildren, UiRoot::ShadersByName& shaders, std::string_view path);

}  // namespace UiFacade

namespace MVUINew {

// Gives what the node draws in the scene the shader `replacement`, where the name of its present one contains `name`;
// with `withChildren` also all below it.
inline constexpr On<UiFacade::ReplaceFoundShader> ReplaceShader;
// Like ReplaceShader where the name equals `name`, and also sets the render queue, by which materials are drawn in
// turn. A shader that isn't known yet is loaded first.
inline constexpr On<UiFacade::ReplaceKnownShader<State>> ReplaceShaderAndSetRenderQueue;
// Like ReplaceShaderAndSetRenderQueue where the name contains `name`. The shaders come from your own table, which is
// filled during the call. `path` has no effect.
inline constexpr On<UiFacade::ReplaceListedShader> ReplaceShaderAndSetRenderQueueWithDictAndPath;

}  // namespace MVUINew

namespace MVUI {

using MVUINew::ReplaceShader;
inline constexpr On<UiFacade::ReplaceKnownShader<State>> ReplaceShaderAndSetRenderQueue;
using MVUINew::ReplaceShaderAndSetRenderQueueWithDictAndPath;

}  // namespace MVUI
