/*
 * Loads windows of the older kit on demand, keeps them in a cache and broadcasts to their plugins
 * when a window is loaded and when the manager shuts down. Init has to run first, as it makes the
 * cache and the root that GetPluginTrans works with. A lookup goes to the cache, and only a forced
 * one loads an asset. Functions that use the cache hold their own shared pointer to it, so it
 * outlives a handler that calls Init again meanwhile.
 */
#include "ui/widgets/older/WindowManager.h"

#include "assets/legacy/ResourceManager.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "engine/device/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "ui/root/windows/WindowCache.h"
#include "ui/widgets/older/UICameraManeger.h"

using Engine::Node;

namespace {

constexpr double kSquatScreen = 1.45, kTallScreen = 1.78;  // height over width

// Picks the folder by height over width: 2048 over 1536 is 1.33 and takes the ipad one, 2400 over
// 1080 is 2.22 and takes the other one, 1920 over 1080 is 1.778 and takes neither. A template that
// is missing there comes from the ordinary folder.
Node* LoadOlderWindow(const std::string& key) {
  const double ratio = static_cast<double>(Engine::Screen::current.height) / Engine::Screen::current.width;
  Node* window = nullptr;
  if (ratio < kSquatScreen) {
    Debuger::LogWarning("Load ipad window:" + key);
    window = ResourceManager::LoadInstantiate(WindowManager::s_window_ipad_path + key);
  } else if (ratio > kTallScreen) {
    Debuger::LogWarning("Load other window" + key);
    window = ResourceManager::LoadInstantiate(WindowManager::s_window_other_path + key);
  }
  return window ? window : ResourceManager::LoadInstantiate(WindowManager::s_window_path + key);
}

std::string PluginOfOlderWindow(std::string_view key) {
  return Engine::Replace(key, WindowManager::WINDOW_END, "");
}

}  // namespace

void WindowManager::Init() {
  const auto report = [](const std::string& key) { Debuger::LogError("PREFAB_ERROR_NO_WindowBaseView:" + key); };
  s_window_pool = std::make_shared<WindowCache>(report, MAX_WINDOW_NUM);
  s_root = ResourceManager::LoadInstantiate(s_root_name);
  if (!s_root) return LogMistake("WindowManager: there is no template \"" + s_root_name + "\".");
  s_root->SetLocalPosition(s_root->LocalPosition() + Engine::Vector3(0, 100, 0));
  UICameraManeger::GetInstance().Init(*s_root);
}

void WindowManager::UnInit() {
  if (const std::shared_ptr<WindowCache> cache = s_window_pool) {
    for (const std::string& key : cache->GetObjectHash().Keys()) {
      // Sent before Clear, while the windows are still in the cache.
      MsgManager::Broadcast(MsgHelper::Action(PluginOfOlderWindow(key), "action_uninit"));
    }
    cache->Clear();
  }
  Engine::DestroyNow(s_root);
}

Node* WindowManager::GetPluginTrans(std::string_view plugin, bool force, std::string_view key) {
  // Hooks and "action_init" may start the manager anew.
  const std::shared_ptr<WindowCache> cache = s_window_pool;
  if (!cache) {
    if (force) Debuger::LogError("[GetPluginTrans]: WindowManager.Init has not run.");
    return nullptr;
  }
  const std::string windowKey = key.empty() ? std::string(plugin).append(WINDOW_END) : std::string(key);
  if (Node* cached = cache->Find(windowKey); cached || !force) return cached;
  const Engine::Ref<Node> window = LoadOlderWindow(windowKey);
  if (!window) {
    LogMistake("[GetPluginTrans]: window not exist! : " + std::string(plugin));
    return nullptr;
  }
  window->SetParent(s_root);
  window->SetLocalScale({1, 1, 1});
  window->SetLocalPosition({});
  // Cached before the announcement, so that a handler of "action_init" that asks for this window
  // finds it instead of loading it again. The Ref is tested anew after this step, because hooks
  // may have destroyed the window.
  cache->AddObject(windowKey, window);
  if (window) window->SetActive(false);
  if (window) MsgManager::Broadcast(MsgHelper::Action(plugin, "action_init"), {{"trans", window}});
  return window;
}

void WindowManager::RemoveWindow(std::string_view key) {
  if (const std::shared_ptr<WindowCache> cache = s_window_pool) cache->Remove(key);
}

// Takes the nearest match going upwards, the node itself included: below "shop_uiwindow" the
// result is "shop".
std::string WindowManager::GetWindowName(Node* node) {
  while (node && !node->Name().ends_with(WINDOW_END)) node = node->Parent();
  return node ? PluginOfOlderWindow(node->Name()) : "";
}
