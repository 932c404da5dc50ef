#pragma once

#include <cstdint>

namespace Engine {

class Node;
struct PointerEvent;

// Scripts pass these numbers.
enum class PointerKind : int32_t {
  Enter,
  Exit,
  Down,
  Up,
  Click,
  BeginDrag,
  Drag,
  EndDrag,
  Scroll,
  Select,
  Deselect,
  Submit,
  Cancel = 16
};

// Whether an enabled component of the active node handles that kind.
bool Handles(const Node& node, PointerKind kind);
// The nearest node upward that handles that kind, or nil.
Node* FindHandler(Node* node, PointerKind kind);

// Runs a kind of event on this node alone, without going up. All its handlers get it; an error in one is logged.
// Handlers may destroy the node. False when nobody handles it, also for no node.
bool RunEvent(Node* node, PointerKind kind, PointerEvent& event);

}  // namespace Engine
