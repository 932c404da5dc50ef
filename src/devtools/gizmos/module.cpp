/*
 * Registers the gizmo classes with their fields and methods, so that scripts can reach them by
 * name. Where a C++ signature doesn't suit a script, a small function stands in: it looks up a
 * class by its name, turns floats into fixed-point numbers, or supplies the current battle.
 * DescribeGizmos adds the classes to the registry, and the Describe methods say what each one
 * shows.
 */
#include "devtools/module.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "devtools/Describing.h"
#include "devtools/gizmos/GizmoUtil.h"
#include "devtools/gizmos/Shapes.h"
#include "engine/render/Material.h"
#include "engine/values/Numbers.h"

using DevTools::DescribeMethods;
using Engine::DescribeFields;
using Engine::DescribeState;
using Engine::TypeInfo;
using Engine::Vector3;

namespace {

// An unknown name ends in an ArgumentError, before the type is dereferenced. The new gizmo belongs
// to the renderer's CreateGizmo, which also gets the delay; the caller receives only a pointer to
// it.
Gizmo::BaseGizmo* CreateGizmoByName(std::string_view className, float delayDestroy) {
  const Engine::ClassInfo* type = Engine::ClassRegistry::Instance().Find(className);
  if (!type) throw Engine::ArgumentError("There is no class " + std::string(className));
  return &Gizmo::GLRenderer::CreateGizmo(*type, delayDestroy);
}

fp FixedOf(float value) {
  // The raw value counts in steps of 1/65536, so 1.5 becomes 98304. The factor is a double, which
  // keeps the product exact before ToInteger makes it whole.
  return fp::FromRaw(Engine::ToInteger(value * 65536.0));
}
Vector3Fix FixedOf(Vector3 point) {
  return {FixedOf(point.x), FixedOf(point.y), FixedOf(point.z)};
}

// Shows a rectangle with these half sizes around the centre. Without a battle nothing happens.
void DrawRectangleInBattle(Vector3 center, float rangeX, float rangeY) {
  const LogicBattleManager* battle = LogicBattleManager::__Instance();
  if (battle) GizmoUtil::DrawRectangle(FixedOf(center), FixedOf(rangeX), FixedOf(rangeY), *battle);
}
// Shows an ellipse with these half axes around the centre, or half of one. Only in a test battle.
void DrawEllipseInBattle(Vector3 center, float rangeX, float rangeY, bool isSemi, bool orientRight) {
  const LogicBattleManager* battle = LogicBattleManager::__Instance();
  if (battle) GizmoUtil::DrawEllipse(FixedOf(center), FixedOf(rangeX), FixedOf(rangeY), isSemi, orientRight, *battle);
}
// Has no effect.
void DrawShapeInBattle(bool isPlayer, ShapeType shape, Vector3 center, float rangeX, float rangeY, bool orientRight) {
  const LogicBattleManager* battle = LogicBattleManager::__Instance();
  // DrawShape takes the battle before orientRight, whereas DrawEllipse takes it last.
  if (battle)
    GizmoUtil::DrawShape(isPlayer, shape, FixedOf(center), FixedOf(rangeX), FixedOf(rangeY), *battle, orientRight);
}

}  // namespace

namespace Gizmo {

void GLRenderer::Describe(TypeInfo<GLRenderer>& type) {
  DescribeMethods<&GLRenderer::HaveInstance, &GLRenderer::Draw>(type);
  // Instance gives a reference in C++; the lambda hands scripts its address instead.
  type.Method<[] { return &Instance(); }>("Instance")
      .Method<&CreateGizmoByName>("CreateGizmo")
      // Shows a gizmo, which an enabled one does by itself. Gizmos unregister from the singleton alone, so no other
      // renderer may come to hold one.
      .Extension<[](GLRenderer&, BaseGizmo& gizmo) { Instance().Add(gizmo); }>("Add")
      .Extension<[](GLRenderer& renderer, BaseGizmo& gizmo) { renderer.Remove(gizmo); }>("Remove");
}

void GLCamera::Describe(TypeInfo<GLCamera>& type) {
  DescribeFields<&GLCamera::CullingMask>(type);
  DescribeState<&GLCamera::Cameras>(type);
  DescribeMethods<&GLCamera::ToDestroy>(type);
}

void BaseGizmo::Describe(TypeInfo<BaseGizmo>& type) {
  DescribeFields<&BaseGizmo::layer, &BaseGizmo::LineColor, &BaseGizmo::isRound>(type);
  DescribeState<&BaseGizmo::line>(type);
  DescribeMethods<&BaseGizmo::Draw, &BaseGizmo::ToDestroy>(type);
}

void FieldGizmo::Describe(TypeInfo<FieldGizmo>& type) {
  DescribeFields<&FieldGizmo::center>(type.Base<BaseGizmo>());
  type.State<&FieldGizmo::LinesMaterial>("LinesMaterial").ReadOnly();  // the gizmo destroys it
}

void EllipseGizmo::Describe(TypeInfo<EllipseGizmo>& type) {
  // Writing a or b afterwards doesn't change the outline, because drawing reads only the points
  // that Set has computed from them.
  DescribeFields<&EllipseGizmo::a, &EllipseGizmo::b>(type.Base<FieldGizmo>());
  DescribeMethods<&EllipseGizmo::Set>(type);
}

void RectangleGizmo::Describe(TypeInfo<RectangleGizmo>& type) {
  DescribeMethods<&RectangleGizmo::Set>(type.Base<FieldGizmo>());
}

}  // namespace Gizmo

void GizmoUtil::Describe(TypeInfo<GizmoUtil>& type) {
  DescribeState<&GizmoUtil::showTime, &GizmoUtil::CanDraw>(type);
  // The wrappers are registered under the names of the C++ methods. They take floats and no
  // battle, so a new parameter of a drawing method has to be passed on there too.
  type.Method<&DrawRectangleInBattle>("DrawRectangle")
      .Method<&DrawEllipseInBattle>("DrawEllipse")
      .Method<&DrawShapeInBattle>("DrawShape");
}

void GizmoTest::Describe(TypeInfo<GizmoTest>& type) {
  DescribeFields<&GizmoTest::range_x, &GizmoTest::range_y>(type);
  DescribeState<&GizmoTest::m_ellipse>(type);
  DescribeMethods<&GizmoTest::CreateRectangle>(type);
}

void DescribeGizmos(Engine::ClassRegistry& registry) {
  // BaseGizmo and FieldGizmo are not added here; the descriptions of the derived classes name them
  // through Base.
  registry.Add<Gizmo::GLRenderer>();
  registry.Add<Gizmo::GLCamera>();
  registry.Add<Gizmo::EllipseGizmo>();
  registry.Add<Gizmo::RectangleGizmo>();
  registry.Add<GizmoUtil>();
  registry.Add<GizmoTest>();
}
