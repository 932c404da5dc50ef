/*
 * Lets code that knows only RootWidgets create and drive widgets without their concrete types. New
 * components come back as plain Component pointers, and the one from AddLifeLast is the handle to
 * pass to AddLateUpdate and RemoveLateUpdate.
 */
#pragma once

#include "ui/root/RootWidgets.h"

// The widgets that the UI root asks for.
class WidgetsOfRoot : public RootWidgets {
 public:
  Engine::Component* AddUpdateCamera(Engine::Node& cameraNode) override;
  Engine::Component* AddImgText(Engine::Node& node) override;
  Engine::Component* AddLifeLast(Engine::Node& root) override;
  void AddLateUpdate(Engine::Component& lifeLast, Engine::Component& object) override;
  void RemoveLateUpdate(Engine::Component& lifeLast, Engine::Component& object) override;
  Engine::Component* GetOrAddWindow(Engine::Node& window) override;
  void SortWithWindow(Engine::Node& window) override;
  void ShowByLayer(Engine::Node& window) override;
  Engine::Node* FindWindowAbove(Engine::Node& node) override;
  void AddEffectToClip(Engine::Node& maskNode, Engine::Node& effect) override;
};
