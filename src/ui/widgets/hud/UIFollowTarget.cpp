/*
 * Projects the target through the game camera into viewport coordinates and out again through the
 * UI camera each late frame, then passes the resulting visibility to the derived class's OnUpdate.
 */
#include "ui/widgets/hud/UIFollowTarget.h"

#include "core/scene/NodeWork.h"
#include "engine/device/Log.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"

void UIFollowTarget::SetVisible(bool visible) {
  m_isVisible = visible;
  SetActiveChildren(&GetNode(), visible);
}

void UIFollowTarget::OnStart() {
  if (!target) {
    Engine::Log::Error("Expected to have 'target' set to a valid transform");
    SetEnabled(false);
  } else if (!uiCamera) {
    uiCamera = Engine::KitEventCamera::ForLayer(GetNode().Layer());
  }
}

void UIFollowTarget::OnLateFrame() {
  if (!target || !m_missing.Check(gameCamera, *this, "gameCamera") || !m_missing.Check(uiCamera, *this, "uiCamera")) {
    return;
  }
  const Engine::Vector3 point = gameCamera->WorldToViewport(target->Position());
  // A perspective projection can also put a point behind the camera between 0 and 1, so the sign
  // of its depth has to be checked as well.
  const bool isInFront = gameCamera->isOrthographic || point.z > 0;
  const bool isInside = point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
  Engine::Node& node = GetNode();
  node.SetPosition(uiCamera->ViewportToWorld(point));
  // Drops the depth that the point brought through both cameras.
  node.SetLocalPosition({node.LocalPosition().x, node.LocalPosition().y, 0});
  OnUpdate(isInFront && (isInside || !disableIfInvisible));
}
