#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Mesh;
}

// Waves: in each frame it lifts the vertices of its renderer's own mesh by sines, by noise, or by their product.
class WaterPlane final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<WaterPlane>& type);

  float scale = 1;
  float sinSpeedX = 1, sinSpeedZ = 1, perlinSpeedX = 1, perlinSpeedZ = 1;
  std::vector<Engine::Vector3> baseVertices;  // the calm surface; that of the mesh unless it is set
  bool recalculateNormals = true;
  bool isSin = false, isPerlin = true;

  void OnStart() override;
  void OnFrame() override;

 private:
  float WaveAt(Engine::Vector3 vertex, float time) const;

  Engine::Ref<Engine::Mesh> m_mesh;
};
