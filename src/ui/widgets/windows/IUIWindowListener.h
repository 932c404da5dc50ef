#pragma once

namespace Engine {
class Component;
class Node;
}  // namespace Engine

// A component inside a window that hears when the window is shown or hidden by its layer: its node stays active then.
// An error in one ends the round and reaches whoever shows the window, whose next showing then counts as the first
// again.
class IUIWindowListener {
 public:
  virtual void OnWindowOpen(bool isFirstOpen) = 0;
  virtual void OnWindowClose() = 0;

 protected:
  ~IUIWindowListener() = default;
};

namespace Widgets {

// With the nearest ViewBase at or above the node; nothing without one. The component must be an IUIWindowListener.
void RegisterUIWindowListener(Engine::Node& node, Engine::Component& listener);
void UnRegisterUIWindowListener(Engine::Node& node, Engine::Component& listener);

}  // namespace Widgets
