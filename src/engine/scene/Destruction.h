#pragma once

#include "engine/scene/Ref.h"

namespace Engine {

class Component;
class Node;

// How objects end. See Destroy and DestroyNow in Scene.h.
class Destruction {
 public:
  static void Ask(Object& object, double seconds);
  static bool IsAsked(const Object& object);
  // For walks from the top: those above it are known not to be.
  static bool IsAskedItself(const Object& object) { return object.m_doomed; }
  static void EndNow(Object& object);
  // The last stage of a frame: ends what was asked for before it began, then lets go of all ended memory.
  static void Run();
  static void Reset();

 private:
  static void FreeMemory();
  static void EndNode(Node& node);
  static void EndComponent(Component& component);
  static void Remove(Component& component);
};

}  // namespace Engine
