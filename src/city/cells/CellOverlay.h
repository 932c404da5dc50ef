#pragma once

#include "city/cells/CellMesh.h"
#include "engine/scene/Ref.h"

namespace Engine {
class MeshRenderer;
class Node;
}  // namespace Engine

namespace City {

// A CellMesh in the scene. The mesh belongs to the renderer that shows it; without one the arrays are only kept.
class CellOverlay : public CellMesh {
 public:
  // Through the first mesh renderer on or below the node, hidden or not.
  void ShowBelow(const Engine::Node* holder);

  // Changes the statuses and uploads the texture coordinates once.
  void UpdateUV(const std::vector<int32_t>& ids, const std::vector<int32_t>& statuses);

 private:
  Engine::Ref<Engine::MeshRenderer> m_meshFilter;
};

}  // namespace City
