#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "core/bus/Manager.h"
#include "engine/values/Value.h"

// An addressee of the message bus: what receives the actions under its name. Its class has the plugin's name with the
// suffix "Ctl"; a static method Init of that class runs when the plugin is registered.
class Plugin {
 public:
  // What answers for a plugin.
  enum EnumPluginType : int32_t {
    UI = 0,      // a window
    SYSTEM = 1,  // an object of a described class
    LUA = 2,     // a global table of the scripts
    SCENE = 3    // known, but it receives nothing
  };
  static constexpr const char* CONTROLLER_END = "Ctl";

  Plugin(std::string_view plugin_name, int32_t type);

  // The name under which messages reach it.
  const std::string& GetPluginName() const { return m_plugin_name; }
  int32_t GetPluginType() const { return m_plugin_type; }  // -1 when a SYSTEM plugin's class is missing
  // A component, an object or a script table; null when there is none. With `force` a window that isn't there yet is
  // loaded.
  Engine::Value GetController(bool force);

  static void Describe(Engine::TypeInfo<Plugin>& type);

 private:
  std::string m_plugin_name;
  int32_t m_plugin_type;
  Engine::Value m_plugin_obj;
};

// Which plugins there are. A name may have one of each type; the one with the highest type answers for it.
class PluginManager : public Manager {
 public:
  static void Init();
  static void UnInit();
  // Lets a plugin receive the messages under its name. Type 0 is a window, 1 an object of the program, 2 a global table
  // of the scripts, 3 a scene, which receives nothing.
  static void RegistPlugin(std::string_view plg_name, int32_t type);
  static void UnregisterPlugin(std::string_view plugin_name, int32_t type);  // -1 is all of them
  // The plugin that answers for the name; nil when there is none.
  static std::shared_ptr<Plugin> GetPlugin(std::string_view plugin_name);

  static void Describe(Engine::TypeInfo<PluginManager>& type);
};
