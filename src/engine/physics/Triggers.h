#pragma once

namespace Engine {

class Node;

// A component that also derives from this hears when a collider comes into a trigger: on the trigger's node with the
// other's node, and the other way round. Staying inside raises no event. A collider that is hidden or switched off has
// left; one that was destroyed has left without an event.
class TriggerListener {
 public:
  virtual void OnTriggerEntered(Node& /*other*/) {}
  virtual void OnTriggerLeft(Node& /*other*/) {}

 protected:
  TriggerListener();
  TriggerListener(const TriggerListener&) = delete;
  TriggerListener& operator=(const TriggerListener&) = delete;
  virtual ~TriggerListener();
};

class Triggers {
 public:
  // Compares the overlaps with those of the last frame and tells what has changed.
  static void Compare();
};

}  // namespace Engine
