/*
 * OnStart takes the renderer's own mesh and, unless some are set, its vertices as the calm
 * surface. Each frame then computes the whole surface anew from that base and the game time.
 * Without a mesh, OnFrame does nothing.
 */
#include "worldmap/effects/WaterPlane.h"

#include <cmath>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Noise.h"

void WaterPlane::OnStart() {
  auto* renderer = GetNode().Get<Engine::MeshRenderer>();
  m_mesh = renderer && renderer->SharedMesh() ? renderer->OwnMesh() : nullptr;
  if (!m_mesh) return Engine::ReportMistake("WaterPlane: " + GetNode().Name() + " has no mesh");
  if (baseVertices.empty()) baseVertices = m_mesh->Vertices();
}

void WaterPlane::OnFrame() {
  if (!m_mesh) return;
  if (baseVertices.size() != m_mesh->Vertices().size()) {
    // Dropping the mesh ends the waves, so the mistake is reported once and not in each frame.
    m_mesh = nullptr;
    return Engine::ReportMistake("WaterPlane: the base vertices of " + GetNode().Name() + " don't fit its mesh");
  }
  const float time = Engine::Clock::Time();
  // Starting from the base keeps the waves from adding up over the frames.
  std::vector<Engine::Vector3> vertices = baseVertices;
  for (Engine::Vector3& vertex : vertices) vertex.y += WaveAt(vertex, time);
  m_mesh->MarkDynamic();
  m_mesh->SetVertices(std::move(vertices));
  if (recalculateNormals) m_mesh->ComputeNormals();
}

float WaterPlane::WaveAt(Engine::Vector3 vertex, float time) const {
  if (!isSin && !isPerlin) return 0;
  // With a scale of 2, noise of 0.5 and sines of 1 and 0.5, the lift is 2 * 0.5 * 1 * 0.5 = 0.5.
  float wave = scale;
  if (isPerlin) wave *= Engine::GradientNoise(vertex.x + time * perlinSpeedX, vertex.z + time * perlinSpeedZ);
  if (isSin) wave = wave * std::sin(vertex.x + time * sinSpeedX) * std::sin(vertex.z + time * sinSpeedZ);
  return wave;
}
