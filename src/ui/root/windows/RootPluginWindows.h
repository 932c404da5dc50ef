#pragma once

#include "core/bus/PluginWindows.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/SystemLayer.h"

// Gives the message bus the windows of the UI root. They belong to the program itself; scripts make their own.
class RootPluginWindows final : public PluginWindows {
 public:
  Engine::Node* CreateWindow(std::string_view plugin, bool force) override {
    const Engine::Component* window = MVUIManager::CreateWindow(plugin, force, {}, SystemLayer::kIndex);
    return window ? &window->GetNode() : nullptr;
  }
};
