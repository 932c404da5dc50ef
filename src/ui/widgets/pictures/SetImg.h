#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {
class Node;
class RenderTexture;
}  // namespace Engine

// The work of the facades' picture operations that widgets need too.
namespace Widgets {

inline constexpr int32_t kModelTextureSize = 2048;

// MVUINew::SetImg: the name of the node's MVIcon, else the sprite of the UI atlases for its image. An unknown sprite
// and a node with neither are error lines.
void SetImg(Engine::Node& node, const std::string& img);
// MVUI::SetImg: the name of the node's kit sprite, else that of its MVIcon. False when it has neither.
bool SetKitImg(Engine::Node& node, const std::string& img);

void SetImgSize(Engine::Node& node, int32_t width, int32_t height);  // around the pivot

// A new texture for a model view, named "Render" and the name. The caller destroys it.
Engine::RenderTexture* LoadModelRenderTexture(std::string_view name);

// Draws the particle systems below the node as a part of its canvas. Returns the node.
Engine::Node* RenderParticleAsUI(Engine::Node& node);

}  // namespace Widgets
