#pragma once

#include "engine/scene/Ref.h"

namespace Engine {

class Component;
class Node;

// How objects are destroyed. See Destroy and DestroyNow in Scene.h.
class Destruction {
 public:
  static void Ask(Object& object, double seconds);
  static bool IsAsked(const Object& object);
  // Tests the object's own flag only, for top-down walks that have already tested its ancestors.
  static bool IsAskedItself(const Object& object) { return object.m_doomed; }
  static void EndNow(Object& object);
  // Call when something has come into view that is drawn.
  static void NoteArrival();
  // Before the frame is laid out and drawn. What is to be destroyed at its end is hidden when something new is there:
  // the two would be seen together. Otherwise it stays, because what replaces it may only come with the next frame.
  static void HideReplaced();
  // The last stage of a frame: destroys what was marked before it began, then frees all destroyed objects.
  static void Run();
  static void Reset();

 private:
  static void FreeMemory();
  static void Hide(Object* object);
  static void EndNode(Node& node);
  static void EndComponent(Component& component);
  static void Remove(Component& component);
};

}  // namespace Engine
