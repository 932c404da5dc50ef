#pragma once

#include <cstdint>
#include <vector>

#include "desktop/drawing/BatchList.h"
#include "desktop/drawing/StripBatches.h"
#include "engine/canvas/MeshBuilder.h"
#include "engine/render/EffectRenderers.h"

namespace Engine {
class Camera;
struct DrawSettings;
}  // namespace Engine

namespace Desktop {

// Turns the renderers of the scene into batches: meshes in one fixed light, sprites, and strips and particles that face
// the camera.
class RendererBatches {
 public:
  // Once for each of the renderer's materials, or once with the replacement in the settings. Without settings the
  // ordinary pass is drawn.
  void Add(Engine::Renderer& renderer, const Engine::Camera& camera, const Engine::DrawSettings* wanted,
           BatchList& list);

 private:
  void AddShape(Engine::Renderer& renderer, const Engine::Camera& camera, Look look, BatchList& list);
  void CollectPoints(const Engine::LineRenderer& line);
  void CollectPoints(const Engine::TrailRenderer& trail);

  std::vector<StripPoint> m_points;    // of the strip at hand
  std::vector<uint32_t> m_usedPoints;  // their indices in the line
  Engine::MeshBuilder m_spriteMesh;
};

}  // namespace Desktop
