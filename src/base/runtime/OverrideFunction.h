#pragma once

namespace Engine {
class Component;
class Node;
}  // namespace Engine

namespace MavoGame {

// Hides objects by their scale, so that their components keep running.
class OverrideFunction {
 public:
  static void SetActiveNew(Engine::Node* go, bool bShow);
  static void SetActiveNew(Engine::Component* component, bool bShow);  // nothing for a missing one
  static bool ActiveSelfNew(const Engine::Node* go);
  static void AppQuit() {}
};

}  // namespace MavoGame
