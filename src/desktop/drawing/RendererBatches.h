#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <vector>

#include "desktop/drawing/BatchList.h"
#include "engine/canvas/MeshBuilder.h"
#include "engine/render/EffectRenderers.h"

namespace Engine {
class Camera;
}

namespace Desktop {

// Turns the renderers of the scene into batches: meshes in one fixed light, sprites, and strips and particles that face
// the camera. It remembers where trails have been, because the game does not.
class RendererBatches {
 public:
  // Once for each of the renderer's materials, or once with the replacement.
  void Add(Engine::Renderer& renderer, const Engine::Camera& camera, const Engine::Material* replacement,
           BatchList& list);
  // Drops the trails of renderers that were destroyed or hidden.
  void ForgetEnded();

 private:
  struct TrailPoint {
    Engine::Vector3 position;
    double time;
  };
  struct Trail {
    Engine::Ref<Engine::TrailRenderer> renderer;
    int32_t clears = 0;
    std::deque<TrailPoint> points;  // the newest first
  };

  void AddShape(Engine::Renderer& renderer, const Engine::Camera& camera, Look look, BatchList& list);
  void CollectPoints(const Engine::LineRenderer& line);
  void CollectPoints(Engine::TrailRenderer& renderer);

  std::map<int32_t, Trail> m_trails;      // by the id of their renderer
  std::vector<Engine::Vector3> m_points;  // of the strip at hand, in the world
  Engine::MeshBuilder m_spriteMesh;
};

}  // namespace Desktop
