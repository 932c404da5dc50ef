/*
 * Holds the shapes that are drawn on the card battle's field. A gizmo's hooks put it into the
 * renderer's list and take it out again, and the renderer's Draw ends in DrawOverride. Set only
 * computes points around the origin; the centre and the field's rotation are applied at each
 * drawing.
 */
#include "devtools/gizmos/Shapes.h"

#include <cmath>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "devtools/gizmos/LineDrawing.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"

namespace Gizmo {

void BaseGizmo::Draw(int32_t cullingMask) {
  // A layer of 4 is drawn for a mask of 6, since they share a bit, but not for a mask of 3.
  if (layer < 1 || (layer & cullingMask) != 0) DrawOverride();
}

void BaseGizmo::ToDestroy() {
  Engine::DestroyNow(&GetNode());
}

void BaseGizmo::OnEnabled() {
  GLRenderer::Instance().Add(*this);
  OnEnableOverride();
}

void BaseGizmo::OnStart() {
  GLRenderer::Instance().Add(*this);
  StartOverride();
}

void BaseGizmo::OnDisabled() {
  Unregister();
  OnDisableOverride();
}

void BaseGizmo::OnDestroyed() {
  Unregister();
  OnDestroyOverride();
}

void BaseGizmo::Unregister() {
  // Disabling, destroying and destruction all lead here, so Remove can get a gizmo that has left
  // the list already.
  if (GLRenderer::HaveInstance()) GLRenderer::Instance().Remove(*this);
}

void FieldGizmo::AwakeOverride() {
  LinesMaterial = DevTools::MakeLinesMaterial();
  LineColor = Engine::Colour32(255, 235, 4);
}

void FieldGizmo::OnDestroyOverride() {
  Engine::DestroyNow(LinesMaterial);
}

void FieldGizmo::DrawOverride() {
  const LogicBattleManager* battle = LogicBattleManager::__Instance();
  if (!battle || !battle->m_has_inited) return;
  const Engine::Quaternion rotation = battle->BattleFieldNormalQuaternion.ToQuaternion().Normalized();

  Engine::Lines::Use(LinesMaterial);
  const DevTools::LineSpace space(Engine::Matrix4::Transform(center, rotation, Engine::Vector3::One));
  for (size_t index = 1; index < line.size(); ++index) Engine::Lines::Draw(line[index - 1], line[index], LineColor);
  // With two points the closing line would only repeat the first one.
  if (isRound && line.size() > 2) Engine::Lines::Draw(line.back(), line.front(), LineColor);
}

void EllipseGizmo::Set(Engine::Vector3 center, float half_x, float half_z, bool isSemi, bool orientRight) {
  this->center = center;
  a = half_x;
  b = half_z;
  // The half toward -z runs from 180 to 359 degrees, where the sine is not positive; the other
  // runs from 0 to 179.
  const int first = isSemi && !orientRight ? 180 : 0;
  const int end = first + (isSemi ? 180 : 360);
  line.clear();
  for (int degrees = first; degrees < end; ++degrees) {
    const float angle = static_cast<float>(degrees) * Engine::kRadians;
    line.emplace_back(a * std::cos(angle), 0, b * std::sin(angle));
  }
}

void RectangleGizmo::Set(Engine::Vector3 center, float range_x, float range_z) {
  this->center = center;
  line = {{-range_x, 0, -range_z}, {-range_x, 0, range_z}, {range_x, 0, range_z}, {range_x, 0, -range_z}};
}

}  // namespace Gizmo
