#pragma once

#include "core/bus/PluginWindows.h"
#include "ui/root/windows/MVUIManager.h"

// Gives the message bus the windows of the UI root.
class RootPluginWindows final : public PluginWindows {
 public:
  Engine::Node* CreateWindow(std::string_view plugin, bool force) override {
    const Engine::Component* window =
        MVUIManager::CreateWindow(plugin, force, {}, MVUIManager::GetViewLayerByName("Loading"));
    return window ? &window->GetNode() : nullptr;
  }
};
