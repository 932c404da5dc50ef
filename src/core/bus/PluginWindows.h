#pragma once

#include <string_view>

#include "engine/scene/Node.h"
#include "engine/values/PluggedIn.h"

// The windows of plugins, as far as the message bus needs them.
class PluginWindows : public Engine::PluggedIn<PluginWindows> {
 public:
  virtual ~PluginWindows() = default;
  // The node of the plugin's window, on the layer of the loading screen. One that isn't there is loaded only with
  // `force`.
  virtual Engine::Node* CreateWindow(std::string_view /*plugin*/, bool /*force*/) { return nullptr; }
};
