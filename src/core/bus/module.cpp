/*
 * Describes the classes of the bus to the engine's registry. Each Describe lists the methods under
 * the names they are offered by, which can differ from those in C++, and DescribeBus adds the
 * classes.
 */
#include "core/module.h"
#include "core/bus/LuaReturn.h"
#include "core/bus/Manager.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgManager.h"
#include "core/bus/PluginManager.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

void LuaReturn::Describe(Engine::TypeInfo<LuaReturn>& type) {
  using R = LuaReturn;
  type.Constructor<>().Constructor<bool, bool>();
  Engine::DescribeFields<&R::m_is_handled, &R::m_is_cut, &R::m_ret>(type);
}

void Manager::Describe(Engine::TypeInfo<Manager>& type) {
  type.Base<Engine::Component>()
      .Method<&GetManagerObj>("GetManagerObj")
      .Method<&ManagerInit>("ManagerInit")
      .Method<&ManagerUnInit>("ManagerUnInit")
      .Method<&RegistPlugin>("RegistPlugin")
      .Method<&PluginRegister>("PluginRegister")
      .Method<&ResetLua>("ResetLua");
}

// Only the base is described, none of the static methods for sending and listening; those are
// offered by MsgManager.
void Messenger::Describe(Engine::TypeInfo<Messenger>& type) {
  type.Base<Manager>();
}

// AddScriptListener shares the name "AddListener" with the overload for links, and the parameters
// tell them apart. Pick chooses that overload by its signature, as the bare name would be
// ambiguous. The overloads for C++ listeners aren't described.
void MsgManager::Describe(Engine::TypeInfo<MsgManager>& type) {
  type.Method<&AddScriptListener>("AddListener")
      .Method<Engine::Pick<void(std::string_view, std::string_view, bool)>(&AddListener)>("AddListener")
      .Method<&LuaRemoveListener>("LuaRemoveListener")
      .Method<&LuaBroadcast>("LuaBroadcast")
      .Defaults(nullptr)
      .Method<&SetMsgToLuaCbk>("SetMsgToLuaCbk")
      .Method<&CheckParam>("CheckParam");
}

// No constructor is listed; PluginManager's GetPlugin hands out plugins.
void Plugin::Describe(Engine::TypeInfo<Plugin>& type) {
  type.Method<&Plugin::GetPluginName>("GetPluginName")
      .Method<&Plugin::GetPluginType>("GetPluginType")
      .Method<&Plugin::GetController>("GetController");
}

void PluginManager::Describe(Engine::TypeInfo<PluginManager>& type) {
  type.Base<Manager>()
      .Method<&RegistPlugin>("RegistPlugin")
      .Method<&UnregisterPlugin>("UnregisterPlugin")
      .Method<&GetPlugin>("GetPlugin");
}

// A new class of the bus needs its line here besides its Describe.
void DescribeBus(Engine::ClassRegistry& registry) {
  registry.Add<LuaReturn>();
  registry.Add<Manager>();
  registry.Add<Messenger>();
  registry.Add<MsgManager>();
  registry.Add<Plugin>();
  registry.Add<Plugin::EnumPluginType>();
  registry.Add<PluginManager>();
}
