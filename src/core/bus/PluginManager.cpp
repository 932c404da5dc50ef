/*
 * Keeps the plugins by name and finds what answers for each. RegistPlugin makes a Plugin, whose
 * constructor looks up the class, creates the object of a SYSTEM plugin and runs the static Init,
 * and then files it by type. GetPlugin takes the first of the name's list, and its GetController
 * gives a window's component, the object or a script table. Init empties the table, so plugins
 * have to be registered after it.
 */
#include "core/bus/PluginManager.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "base/runtime/Debuger.h"
#include "core/bus/PluginWindows.h"
#include "core/lua/LuaManager.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/Call.h"
#include "engine/values/Dictionary.h"

using Engine::ClassInfo;
using Engine::Value;

namespace {

// The plugins of each name, the highest type first.
using PluginTable = Engine::Dictionary<std::string, std::vector<std::shared_ptr<Plugin>>>;

PluginTable& Registrations() {
  struct Registered {
    PluginTable table;
  };
  return Engine::FreshState<Registered>().table;
}

// Runs the first static Init without parameters and passes over other overloads. A class without
// one is accepted silently.
void CallStaticInit(const ClassInfo& info) {
  for (const Engine::MethodInfo& method : info.FindMethods("Init")) {
    if (!method.isStatic || !method.parameters.empty()) continue;
    return Engine::ValueCall({}).Run(method, nullptr);
  }
}

// Components are made by their nodes alone.
Value MakeObject(const ClassInfo& info) {
  if (!info.create || info.asObject) return {};
  // The class's own `destroy` is the deleter, so it runs when the last owner of the object is
  // gone.
  return Engine::Record{&info, std::shared_ptr<void>(info.create(), info.destroy)};
}

// ViewBase is looked for only when the window has no BaseController.
Value WindowController(std::string_view plugin, bool force) {
  const Engine::Node* window = PluginWindows::Current().CreateWindow(plugin, force);
  if (!window) return {};
  Engine::Component* controller = window->Get("BaseController");
  return controller ? controller : window->Get("ViewBase");
}

}  // namespace

Plugin::Plugin(std::string_view plugin_name, int32_t type) : m_plugin_name(plugin_name), m_plugin_type(type) {
  // A LUA plugin needs no class; its table is looked up when GetController is called.
  if (type != UI && type != SYSTEM && type != SCENE) return;
  const ClassInfo* info = Engine::ClassRegistry::Instance().Find(m_plugin_name + CONTROLLER_END);
  if (info && type == SYSTEM) {
    m_plugin_obj = MakeObject(*info);
    if (m_plugin_obj.IsNull()) info = nullptr;
  }
  if (!info) {
    Debuger::LogError("[Plugin System not exist.]: " + m_plugin_name);
    // With -1, GetController falls through to a script table of the same name, and a later
    // registration as SYSTEM isn't taken for a duplicate. UI and SCENE plugins keep their type
    // without a class.
    if (type == SYSTEM) m_plugin_type = -1;
    return;
  }
  CallStaticInit(*info);
}

Value Plugin::GetController(bool force) {
  if (m_plugin_type == SCENE) return {};
  if (m_plugin_type == UI) return WindowController(m_plugin_name, force);
  if (!m_plugin_obj.IsNull()) return m_plugin_obj;
  const Engine::ScriptTable table = LuaManager::GetLuaTable(m_plugin_name);
  // An empty table isn't kept, so one that the scripts fill later is still found by the next call.
  if (!table.IsEmpty()) m_plugin_obj = table;
  return m_plugin_obj;
}

void PluginManager::Init() {
  Registrations().Clear();
}

void PluginManager::UnInit() {
  Registrations().Clear();
}

void PluginManager::RegistPlugin(std::string_view plg_name, int32_t type) {
  const auto isOfType = [type](const auto& plugin) { return plugin->GetPluginType() == type; };
  // Checked before the plugin is made, so a duplicate doesn't run Init again.
  if (const auto* plugins = Registrations().Find(plg_name); plugins && std::ranges::any_of(*plugins, isOfType)) {
    return Debuger::LogError("[RegistPlugin]: plugin of this type has exist. " + std::string(plg_name) + " , " +
                             Engine::EnumOf<Plugin::EnumPluginType>().NameOf(type));
  }
  // Its class's Init may register other plugins meanwhile.
  auto plugin = std::make_shared<Plugin>(plg_name, type);
  auto& plugins = Registrations()[plg_name];
  const auto isLower = [&](const auto& other) { return other->GetPluginType() < plugin->GetPluginType(); };
  // Inserting before the first lower type keeps the list descending: 1 goes into {2, 0} as {2, 1,
  // 0}. The type is read from the plugin, since its constructor may have changed it to -1.
  const auto place = std::ranges::find_if(plugins, isLower);
  plugins.insert(place, std::move(plugin));
}

void PluginManager::UnregisterPlugin(std::string_view plugin_name, int32_t type) {
  if (type == -1) {
    Registrations().Remove(plugin_name);
  } else if (auto* plugins = Registrations().Find(plugin_name)) {
    const auto isOfType = [type](const auto& plugin) { return plugin->GetPluginType() == type; };
    // This may leave an empty list under the name, which is why GetPlugin tests for one.
    if (const auto found = std::ranges::find_if(*plugins, isOfType); found != plugins->end()) plugins->erase(found);
  }
}

std::shared_ptr<Plugin> PluginManager::GetPlugin(std::string_view plugin_name) {
  const auto* plugins = Registrations().Find(plugin_name);
  return plugins && !plugins->empty() ? plugins->front() : nullptr;
}
