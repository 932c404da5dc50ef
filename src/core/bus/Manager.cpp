/*
 * Forwards the start and end of all managers to BootOrders, owns the shared node for their
 * components, and collects plugins before they join the bus. Registration has two steps:
 * RegistPlugin only notes a name and its type, and PluginRegister then hands all of them to
 * PluginManager.
 */
#include "core/bus/Manager.h"

#include "core/bus/BootOrders.h"
#include "core/bus/PluginManager.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Dictionary.h"

namespace {

Engine::Ref<Engine::Node> managerHelper;

Engine::Dictionary<std::string, int32_t>& Plugins() {
  struct PluginList {
    Engine::Dictionary<std::string, int32_t> entries;
  };
  return Engine::FreshState<PluginList>().entries;
}

}  // namespace

Engine::Node* Manager::GetManagerObj() {
  return managerHelper;
}

void Manager::MakeManagerObj() {
  // A second call keeps the existing node, and with it the components already attached.
  if (managerHelper) return;
  managerHelper = Engine::Node::Make("ManagerHelper");
  Engine::Scene::KeepThroughScenes(*managerHelper);
}

void Manager::DestroyManagerObj() {
  Engine::DestroyNow(managerHelper);
  // Cleared so that the next MakeManagerObj builds a new node instead of taking the destroyed one
  // for a live one.
  managerHelper = nullptr;
}

void Manager::Init() {
  BootOrders::Current().Init();
}

void Manager::UnInit() {
  BootOrders::Current().UnInit();
}

void Manager::ManagerInit() {
  BootOrders::Current().ManagerInit();
}

void Manager::ManagerUnInit() {
  BootOrders::Current().ManagerUnInit();
}

void Manager::RegistPlugin(std::string_view plugin, int32_t type) {
  // Remove tells whether the name was there. Registering "Error" twice logs an error, and the
  // later type replaces the earlier.
  if (Plugins().Remove(plugin)) Engine::Log::Error("[plugin: " + std::string(plugin) + " is exist!!");
  Plugins().Add(std::string(plugin), type);
}

void Manager::PluginRegister() {
  for (const auto& [plugin, type] : Plugins()) PluginManager::RegistPlugin(plugin, type);
}

void Manager::ClearPlugins() {
  Plugins().Clear();
}

void GamePlugin::PluginRegister() {
  // These are only collected; they join the bus when Manager::PluginRegister runs.
  Manager::RegistPlugin("LogUtil", Plugin::SYSTEM);
  for (const char* window : {"Error", "AMeau", "Loading", "PrivacyAsk"}) Manager::RegistPlugin(window, Plugin::UI);
}
