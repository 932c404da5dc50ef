#pragma once

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedVectors.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

class LogicBattleManager;

namespace Gizmo {
class EllipseGizmo;
}

// Shows ranges of the card battle for a moment. Ranges count in the battle's unit length. Scripts leave the battle out,
// and mean the one on the screen.
class GizmoUtil {
 public:
  static void Describe(Engine::TypeInfo<GizmoUtil>& type);

  static inline float showTime = 1.5f;  // seconds
  static inline bool CanDraw = true;    // the battle's test panel flips it; nothing here reads it

  static void DrawRectangle(const Vector3Fix& center, fp range_x, fp range_y, const LogicBattleManager& manager);
  // Only in a test battle.
  static void DrawEllipse(const Vector3Fix& center, fp range_x, fp range_y, bool isSemi, bool orientRight,
                          const LogicBattleManager& manager);
  // The ranges that target selection tests are not drawn, so the simulation doesn't call this.
  static void DrawShape(bool /*isPlayer*/, ShapeType, const Vector3Fix& /*center*/, fp /*range_x*/, fp /*range_y*/,
                        const LogicBattleManager&, bool /*orientRight*/) {}
};

// Keeps an ellipse around its node.
class GizmoTest final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<GizmoTest>& type);

  float range_x = 0, range_y = 0;

  void CreateRectangle();  // one that stays where the node is now

  void OnStart() override;
  void OnFrame() override;

 private:
  Engine::Ref<Gizmo::EllipseGizmo> m_ellipse;
};
