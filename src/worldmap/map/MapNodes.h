#pragma once

#include <string>
#include <string_view>

#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "ui/root/paths/Rows.h"

// Parts that a map object must have. Both functions throw NullReference when it doesn't.
namespace WorldMap {

inline Engine::Node& RequireNode(Engine::Node* root, std::string_view path) {
  if (Engine::Node* node = MVUI::GetTrans(root, path)) return *node;
  throw Engine::NullReference("The map object has no node \"" + std::string(path) + "\"");
}

inline Engine::SpriteRenderer& RequireSpriteRenderer(const Engine::Node& node) {
  if (auto* renderer = node.Get<Engine::SpriteRenderer>()) return *renderer;
  throw Engine::NullReference("The node \"" + node.Name() + "\" has no SpriteRenderer");
}

}  // namespace WorldMap
