#pragma once

#include "engine/values/PluggedIn.h"

namespace Engine {
class Component;
class Node;
}  // namespace Engine

// The widgets that the UI root puts on its own nodes and on windows. They live in ui/widgets/, which fills this port.
class RootWidgets : public Engine::PluggedIn<RootWidgets> {
 public:
  virtual ~RootWidgets() = default;

  // Each adds its component to the node and returns it.
  virtual Engine::Component* AddUpdateCamera(Engine::Node& /*cameraNode*/) { return nullptr; }
  virtual Engine::Component* AddImgText(Engine::Node& /*node*/) { return nullptr; }
  virtual Engine::Component* AddLifeLast(Engine::Node& /*root*/) { return nullptr; }

  // `lifeLast` is what AddLifeLast returned; `object` is known to be an ILoadLateUpdate.
  virtual void AddLateUpdate(Engine::Component& /*lifeLast*/, Engine::Component& /*object*/) {}
  virtual void RemoveLateUpdate(Engine::Component& /*lifeLast*/, Engine::Component& /*object*/) {}

  // The node's MVUIWindow, which is added when the node has none.
  virtual Engine::Component* GetOrAddWindow(Engine::Node& /*window*/) { return nullptr; }
  // Sorts the canvases and effects inside a window with its own canvas, now and whenever its depth changes.
  virtual void SortWithWindow(Engine::Node& /*window*/) {}
  // Undoes hiding by layer, for those who don't know of it.
  virtual void ShowByLayer(Engine::Node& /*window*/) {}
  // The nearest active node with an MVUIWindow, from this one upward.
  virtual Engine::Node* FindWindowAbove(Engine::Node& /*node*/) { return nullptr; }

  // When the mask's node has a scroll view, that keeps the effect clipped while it scrolls.
  virtual void AddEffectToClip(Engine::Node& /*maskNode*/, Engine::Node& /*effect*/) {}
};
