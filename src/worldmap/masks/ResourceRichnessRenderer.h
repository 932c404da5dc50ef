#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Mesh;
}

// The overlay that shows how rich each block of the map is: a flat mesh on the node's renderer, with a quad for each
// block whose texture coordinates pick the atlas tile of its level, 1 to 6.
class ResourceRichnessRenderer final : public Engine::Component {
 public:
  static constexpr int32_t BlockSize = 40;  // blocks along each axis
  static constexpr int32_t BlockBase = 30;  // along a block, in tenths of the mesh's units
  static constexpr int32_t World2LocalRatio = 10;
  static constexpr const char* ResRichnessJsonPath = "res_richness_";

  void Init();
  void Draw(int32_t mapId);  // a missing or short table logs an error and leaves the mesh empty

  // A step of Draw: forgets the quads that are there.
  void Clear();
  // A step of Draw: adds the quad of a block; nothing for an unknown level.
  void DrawArea(int32_t row, int32_t column, int32_t level);
  // A step of Draw: shows the quads.
  void SetMesh();

  static void Describe(Engine::TypeInfo<ResourceRichnessRenderer>& type);

 private:
  void AtDestruction() override;

  Engine::Ref<Engine::Mesh> _mesh;
  std::vector<Engine::Vector3> _vertices;
  std::vector<int32_t> _triangles;
  std::vector<Engine::Vector2> _uv;
};
