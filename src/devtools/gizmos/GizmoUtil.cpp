/*
 * Shows ranges of the battle as gizmos that are given showTime as their delay. Ranges are
 * multiplied by the battle's unit length while still in fixed point and only then become floats:
 * with a unit length of 2, a range of 3 is drawn as 6. GizmoTest draws around its own node instead
 * and takes its ranges unscaled.
 */
#include "devtools/gizmos/GizmoUtil.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "devtools/gizmos/Shapes.h"
#include "engine/scene/Node.h"

using Gizmo::GLRenderer;

void GizmoUtil::DrawRectangle(const Vector3Fix& center, fp range_x, fp range_y, const LogicBattleManager& manager) {
  const fp unit = manager.GetUnitLength();
  GLRenderer::CreateGizmo<Gizmo::RectangleGizmo>(showTime).Set(center.ToVector3(), (range_x * unit).AsFloat(),
                                                               (range_y * unit).AsFloat());
}

void GizmoUtil::DrawEllipse(const Vector3Fix& center, fp range_x, fp range_y, bool isSemi, bool orientRight,
                            const LogicBattleManager& manager) {
  const RPGBattleManager* stage = RPGBattleManager::Instance();
  if (!stage || !stage->IsTest()) return;
  const fp unit = manager.GetUnitLength();
  GLRenderer::CreateGizmo<Gizmo::EllipseGizmo>(showTime).Set(center.ToVector3(), (range_x * unit).AsFloat(),
                                                             (range_y * unit).AsFloat(), isSemi, orientRight);
}

void GizmoTest::OnStart() {
  // A delay of 0 sets no timer, so the ellipse stays and OnFrame can keep moving it with the node.
  m_ellipse = &GLRenderer::CreateGizmo<Gizmo::EllipseGizmo>(0);
  OnFrame();
}

void GizmoTest::OnFrame() {
  if (m_ellipse) m_ellipse->Set(GetNode().Position(), range_x, range_y, false, false);
}

void GizmoTest::CreateRectangle() {
  // The rectangle is not remembered, so it stays where the node was at this moment.
  GLRenderer::CreateGizmo<Gizmo::RectangleGizmo>(0).Set(GetNode().Position(), range_x, range_y);
}
