/*
 * Settles once per widget whether nodes are hidden by moving, and does the moving: hiding sets a
 * world position, so showing again needs the local home from the caller.
 */
#include "ui/widgets/IMoveActive.h"

#include <utility>

#include "engine/scene/Node.h"
#include "ui/widgets/windows/ViewBase.h"

void IMoveActive::EnsureInitUseMoveActive(const Engine::Node& node) {
  if (std::exchange(m_hasInitUseMoveActive, true)) return;
  if (const auto* view = node.GetAbove<ViewBase>(true)) UseMoveActive = view->UseGameObjectActive;
}

void Widgets::ShowByMoving(Engine::Node& node, bool isShown, Engine::Vector3 home) {
  if (isShown) {
    node.SetLocalPosition(home);
  } else {
    node.SetPosition(HIDE_POS);
  }
}
