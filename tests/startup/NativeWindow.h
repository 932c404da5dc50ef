/*
 * Finds a plugin's window by name and lets a test read its nodes or touch them. The root is looked
 * up again on each use, so one object stays valid while the window is closed, removed and opened
 * again. Reading a label, visibility or place goes through operator[], which throws when the
 * window or the node is missing, whereas IsOpen just gives false.
 */
#pragma once

#include <stdexcept>
#include <string>

#include "core/scene/NodeSearch.h"
#include "engine/device/InputControl.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/SystemLayer.h"
#include "ui/widgets/layout/MVUIUtils.h"

// The window of a plugin as a player sees it.
struct NativeWindow {
  std::string plugin;

  Engine::Node* Root() const { return MVUIManager::GetWindow(plugin + "_uiwindow"); }
  bool IsOpen() const { return Root() && Root()->IsActive(); }
  Engine::Node& operator[](const std::string& name) const {
    Engine::Node* node = Root() ? GetTrans(Root(), name) : nullptr;
    if (!node) throw std::runtime_error(plugin + " has no node " + name);
    return *node;
  }
  // A node that is active itself still does not show while one of its parents is inactive.
  bool Shows(const std::string& name) const { return (*this)[name].IsActiveInHierarchy(); }
  std::string Text(const std::string& name) const { return MVUIUtils::GetLabel(&(*this)[name]); }

  // A finger on the screen, which the next frames take.
  void Touch(const std::string& name) const {
    const Engine::Node& node = (*this)[name];
    // Without a camera the node's position is taken as a screen position already.
    const Engine::Camera* camera = SystemLayer::CameraOf(node);
    const Engine::Vector2 place(camera ? camera->WorldToScreen(node.Position()) : node.Position());
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, place);
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, place);
  }
};
