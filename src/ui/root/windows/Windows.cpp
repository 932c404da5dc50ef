// How MVUIManager makes, finds and removes windows.

#include "assets/legacy/ResourceManager.h"
#include "base/runtime/Debuger.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/scene/NodeWork.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "ui/root/RootWidgets.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/WindowCache.h"

using Engine::Node;
using Engine::Ref;

namespace {

struct WindowState {
  std::shared_ptr<WindowCache> cache;
};

// A share of its own keeps the cache alive while hooks run that may replace it.
std::shared_ptr<WindowCache> CurrentCache() {
  return MVUIManager::s_window_pool();
}

// Null when there is no such template, and when a hook or the plugin has destroyed the new window.
Node* LoadWindow(std::string_view plugin, const std::string& key, int32_t layer, Node* layerNode) {
  const std::shared_ptr<WindowCache> cache = CurrentCache();
  if (!cache) throw Engine::NullReference("There is no window cache before MVUIManager.Init.");
  const Ref<Node> window = ResourceManager::LoadInstantiate("prefab/ui/ui_window/" + key, layerNode);
  if (!window) {
    Debuger::LogError("[GetPluginTrans]: window not exist! : " + std::string(plugin));
    return nullptr;
  }
  MVUIManager::SetViewLayer(window, layer);
  window->SetLocalScale({1, 1, 1});
  window->SetLocalPosition({});
  cache->AddObject(key, window);
  SetActiveSelf(window, false);
  if (window) MsgManager::Broadcast(MsgHelper::Action(plugin, "action_init"), {{"trans", window}});
  return window;
}

}  // namespace

std::shared_ptr<WindowCache>& MVUIManager::s_window_pool() {
  return Engine::FreshState<WindowState>().cache;
}

Engine::Component* MVUIManager::CreateWindow(std::string_view plugin, bool force, std::string_view key, int32_t layer) {
  const std::string windowKey = key.empty() ? std::string(plugin) + std::string(WINDOW_END) : std::string(key);
  Node* window = GetWindow(windowKey);
  if (!window && force) window = LoadWindow(plugin, windowKey, layer, LayerNode(layer));
  if (!window) return nullptr;
  Engine::Component* handle = RootWidgets::Current().GetOrAddWindow(*window);
  window->SetSiblingIndex(-1);
  return handle;
}

Node* MVUIManager::GetWindow(std::string_view key) {
  return CurrentCache() ? CurrentCache()->Find(key) : nullptr;
}

void MVUIManager::RemoveWindow(std::string_view key) {
  if (const auto cache = CurrentCache()) cache->Remove(key);
}

void MVUIManager::WindowPoolInit() {
  s_window_pool() = std::make_shared<WindowCache>(
      [](const std::string& key) { Engine::Log::Error("[ERROR]NO WindowBaseView: " + key); });
}

void MVUIManager::WindowPreAddCallback() {
  if (const auto cache = CurrentCache()) cache->Evict();
}

bool MVUIManager::WindowCanRemove(std::string_view key, Node* window) {
  return WindowCache::CanEvict(key, window);
}

bool MVUIManager::IsWhiteListWindow(std::string_view key) {
  return WindowCache::IsWhiteListed(key);
}

void MVUIManager::WindowRemove(std::string_view key, Node* window) {
  if (const auto cache = CurrentCache()) cache->Release(key, window);
}
