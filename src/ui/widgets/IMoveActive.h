#pragma once

#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}

// A widget that hides nodes in the way that its window has chosen: by deactivating them, or by moving them off the
// screen, which spares their hooks and meshes.
class IMoveActive {
 public:
  // True hides nodes by moving them off the screen, false by deactivating them. A window's ViewBase decides it at the
  // first use.
  bool UseMoveActive = false;

 protected:
  // The first call takes the choice of the view at or above the node. Without a view the value stays.
  void EnsureInitUseMoveActive(const Engine::Node& node);

 private:
  bool m_hasInitUseMoveActive = false;
};

namespace Widgets {

inline constexpr Engine::Vector3 HIDE_POS{-100, -100, 0};  // in the world

// Puts the node at its local position `home`, or moves it away.
void ShowByMoving(Engine::Node& node, bool isShown, Engine::Vector3 home);

}  // namespace Widgets
