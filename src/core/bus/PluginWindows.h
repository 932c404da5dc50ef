#pragma once

#include <string_view>

#include "base/runtime/PluggedIn.h"
#include "engine/scene/Node.h"

// The windows of plugins, as far as the message bus needs them.
class PluginWindows : public PluggedIn<PluginWindows> {
 public:
  virtual ~PluginWindows() = default;
  // The node of the plugin's window, on the layer of the loading screen. One that isn't there is loaded only by force.
  virtual Engine::Node* CreateWindow(std::string_view /*plugin*/, bool /*force*/) { return nullptr; }
};
