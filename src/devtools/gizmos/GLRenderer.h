#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
}

namespace Gizmo {

class BaseGizmo;

// Something that the renderer draws with Engine::Lines. It must leave the renderer before it ends.
class IGL {
 public:
  virtual void Draw(int32_t cullingMask) = 0;
  virtual void ToDestroy() = 0;

 protected:
  ~IGL() = default;
};

// The list of the gizmos that are shown. A GLCamera draws it after each camera. When the renderer is destroyed, so are
// all gizmos in it and all camera hooks.
class GLRenderer final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<GLRenderer>& type);
  // Makes the renderer when there is none, and with it a hook on the card battle's camera, if there is one.
  static GLRenderer& Instance();
  static bool HaveInstance() { return m_instance; }

  // A gizmo on a new node, which ends after that many seconds if they are above 0. Throws InvalidCast for a class that
  // is no gizmo.
  static BaseGizmo& CreateGizmo(const Engine::ClassInfo& type, float delayDestroy);
  template <class Shape>
  static Shape& CreateGizmo(float delayDestroy) {
    return static_cast<Shape&>(CreateGizmo(Engine::ClassOf<Shape>(), delayDestroy));
  }

  void Add(IGL& gl);  // once
  void Remove(IGL& gl);
  void Draw(int32_t cullingMask);  // in the order of adding

  void OnDestroyed() override;

 private:
  static inline Engine::Ref<GLRenderer> m_instance;
  std::vector<IGL*> m_renderObjects;
};

// Draws the gizmos whenever any camera has finished, not only that of its own node.
class GLCamera final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<GLCamera>& type);
  static void ToDestroy();  // all hooks, at once

  int32_t CullingMask = -1;  // compared with each gizmo's `layer`

  void OnEnabled() override;
  void OnStart() override;
  void OnDestroyed() override;

 private:
  void OnCameraFinished(Engine::Camera* camera);

  static inline std::vector<Engine::Ref<GLCamera>> Cameras;
};

}  // namespace Gizmo
