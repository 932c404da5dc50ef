#pragma once

#include "engine/render/Lines.h"
#include "engine/scene/Component.h"

namespace Engine {
class Camera;
}

namespace DevTools {

// A new material that draws lines in their own colour. The caller destroys it.
Engine::Material* MakeLinesMaterial();

// Lines are transformed by the matrix for as long as this lives, also when an error ends it.
class LineSpace {
 public:
  explicit LineSpace(const Engine::Matrix4& matrix) { Engine::Lines::Push(matrix); }
  ~LineSpace() { Engine::Lines::Pop(); }
  LineSpace(const LineSpace&) = delete;
  LineSpace& operator=(const LineSpace&) = delete;
};

void DrawWireSphere(Engine::Vector3 centre, float radius, const Engine::Colour& colour);  // three circles

// A component that, while it is enabled, draws lines that only cameras of the kind SceneView show.
class SceneViewDrawer : public Engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  virtual void DrawInSceneView() = 0;

 private:
  void OnCameraFinished(Engine::Camera* camera);

  Engine::Ref<Engine::Material> m_material;
};

}  // namespace DevTools
