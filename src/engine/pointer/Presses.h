#pragma once

namespace Engine {

class Node;

// What lists do about the presses on their rows, as a row can move, get another node or go while a finger is on it.
class Presses {
 public:
  // Whether a pointer that was pressed on the node, or below it, may still tap, hold or drag something there. No longer
  // while the handlers of its click run.
  static bool IsOn(const Node& node);
  static bool IsOnAny();
  // The node moves away under a pointer that rests: the click comes wherever in `area` that goes up.
  static void Keep(const Node& node, Node& area);
  // Ends them without a click. What they drag from outside of the node, such as the list, goes on.
  static void End(const Node& node);
};

}  // namespace Engine
