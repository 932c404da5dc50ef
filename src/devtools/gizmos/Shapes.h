#pragma once

#include <cstdint>
#include <vector>

#include "devtools/gizmos/GLRenderer.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Material;
}

namespace Gizmo {

// A polyline that is in the renderer's list while it is enabled. Derived classes fill the Override hooks, which run
// after the base's own work.
class BaseGizmo : public Engine::Component, public IGL {
 public:
  static void Describe(Engine::TypeInfo<BaseGizmo>& type);

  int32_t layer = -1;  // a bit mask; below 1 every camera hook draws it
  Engine::Colour LineColor{0, 1, 0, 0.75f};
  bool isRound = true;  // the last point is joined to the first
  std::vector<Engine::Vector3> line;

  void Draw(int32_t cullingMask) final;
  void ToDestroy() override;  // with its node, at once

  void OnCreated() final { AwakeOverride(); }
  void OnEnabled() final;
  void OnStart() final;
  void OnFrame() final { UpdateOverride(); }
  void OnDisabled() final;
  void OnDestroyed() final;

 protected:
  virtual void AwakeOverride() {}
  virtual void StartOverride() {}
  virtual void OnEnableOverride() {}
  virtual void OnDisableOverride() {}
  virtual void OnDestroyOverride() {}
  virtual void UpdateOverride() {}
  virtual void RecordOverride() {}  // nothing calls it
  virtual void DrawOverride() {}

 private:
  // A gizmo that was added by hand to the renderer, and never active, gets no destroyed hook.
  void AtDestruction() final { Unregister(); }
  void Unregister();
};

// A yellow outline in the plane of the card battle's field. Its node's place plays no part, and without a battle it
// draws nothing.
class FieldGizmo : public BaseGizmo {
 public:
  static void Describe(Engine::TypeInfo<FieldGizmo>& type);

  Engine::Ref<Engine::Material> LinesMaterial;
  Engine::Vector3 center;  // in the world

 protected:
  void AwakeOverride() override;
  void OnDestroyOverride() override;
  void DrawOverride() override;
};

// Draws an ellipse on the card battle's field, for developers.
class EllipseGizmo final : public FieldGizmo {
 public:
  static void Describe(Engine::TypeInfo<EllipseGizmo>& type);

  // A point for each degree. A half ellipse is the half toward +z with `orientRight`, else that toward -z.
  void Set(Engine::Vector3 center, float half_x, float half_z, bool isSemi, bool orientRight);

  float a = 16, b = 13;  // the half axes along x and z, of the last Set
};

// Draws a rectangle on the card battle's field, for developers.
class RectangleGizmo final : public FieldGizmo {
 public:
  static void Describe(Engine::TypeInfo<RectangleGizmo>& type);

  void Set(Engine::Vector3 center, float range_x, float range_z);  // half extents
};

}  // namespace Gizmo
