#pragma once

#include <cstdint>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Starts and shuts down all managers of the game, and has the one node to which they attach the components that need
// frames. Every teardown destroys that node and its components. Also the base of the managers that are components.
//
//   Manager::GetManagerObj()->Add<NetHttpHelper>();
class Manager : public Engine::Component {
 public:
  // "ManagerHelper"; none before the first Init and after a teardown.
  static Engine::Node* GetManagerObj();
  static void MakeManagerObj();
  static void DestroyManagerObj();

  // The orders themselves are with the program's start, which knows all managers. The second pair is a smaller one that
  // only scripts ask for.
  static void Init();
  static void UnInit();
  // Starts the older windows and their music, and the plugins, timers, resources and reports anew.
  static void ManagerInit();
  // Ends the message bus, timers, resources, older windows, ads and statistics, and destroys the node of GetManagerObj
  // with all that is on it.
  static void ManagerUnInit();

  // Plugins are collected here and join the bus together, in PluginRegister. The last registration of a name holds.
  static void RegistPlugin(std::string_view plugin, int32_t type);
  // Lets all plugins that RegistPlugin was given join the bus.
  static void PluginRegister();
  static void ClearPlugins();
  // Has no effect.
  static void ResetLua() {}

  static void Describe(Engine::TypeInfo<Manager>& type);
};

// The plugins that the game has before its scripts run.
class GamePlugin {
 public:
  static void PluginRegister();
};
