// How MVUIManager makes, finds and removes windows.

#include <algorithm>

#include "assets/legacy/ResourceManager.h"
#include "base/runtime/GameMistakes.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/scene/NodeWork.h"
#include "engine/content/UsedAssets.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "ui/root/RootWidgets.h"
#include "ui/root/windows/KeptWindows.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/WindowCache.h"

using Engine::Node;
using Engine::Ref;

namespace {

// What a window was made of. One that outlives a reload is made anew when some of it was closed or has changed.
struct WindowContent {
  Ref<Node> window;
  Ref<Engine::Asset> original;
  std::vector<Ref<Engine::Asset>> shown;  // at the last reload
  enum class Check : uint8_t { None, InNextSession, Due } check = Check::None;
};

struct WindowState {
  std::shared_ptr<WindowCache> cache;
  Engine::Dictionary<std::string, WindowContent> contents;  // by the window's key
};

Engine::Dictionary<std::string, WindowContent>& Contents() {
  return Engine::FreshState<WindowState>().contents;
}

std::string TemplateOf(std::string_view key) {
  return std::string("prefab/ui/ui_window/").append(key);
}

// A share of its own keeps the cache alive while hooks run that may replace it.
std::shared_ptr<WindowCache> CurrentCache() {
  return MVUIManager::s_window_pool();
}

// Null when there is no such template, and when a hook or the plugin has destroyed the new window.
Node* LoadWindow(std::string_view plugin, const std::string& key, int32_t layer, Node* layerNode) {
  const std::shared_ptr<WindowCache> cache = CurrentCache();
  if (!cache) throw Engine::NullReference("There is no window cache before MVUIManager.Init.");
  const Ref<Node> window = ResourceManager::LoadInstantiate(TemplateOf(key), layerNode);
  if (!window) {
    LogMistake("[GetPluginTrans]: window not exist! : " + std::string(plugin));
    return nullptr;
  }
  Contents().Set(key, {window, ResourceManager::Load(TemplateOf(key)), {}});
  RootWidgets::Current().GetOrAddWindow(*window);  // first, because it brings the canvas that lies in the view layer
  MVUIManager::SetViewLayer(window, layer);
  window->SetLocalScale({1, 1, 1});
  window->SetLocalPosition({});
  cache->AddObject(key, window);
  SetActiveSelf(window, false);
  if (window) MsgManager::Broadcast(MsgHelper::Action(plugin, "action_init"), {{"trans", window}});
  return window;
}

// Of a window from the session before, at its first use in this one.
bool IsOutdated(const std::string& key, const Node& window) {
  WindowContent* content = Contents().Find(key);
  if (!content || content->window != &window || window.IsActive()) return false;
  if (content->check != WindowContent::Check::Due) return false;
  content->check = WindowContent::Check::None;
  const auto isClosed = [](const Ref<Engine::Asset>& asset) { return !asset; };
  return !content->original || std::ranges::any_of(content->shown, isClosed) ||
         ResourceManager::Load(TemplateOf(key)) != content->original;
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
  const std::shared_ptr<WindowCache> cache = CurrentCache();
  Node* window = cache ? cache->Find(key) : nullptr;
  if (!window || !IsOutdated(std::string(key), *window)) return window;
  cache->Remove(key);
  return nullptr;
}

void KeptWindows::NoteContent() {
  for (const std::string& key : Contents().Keys()) {
    WindowContent& content = Contents().At(key);
    if (!content.window) {
      Contents().Remove(key);
      continue;
    }
    content.shown = Engine::UsedAssets(*content.window);
    content.check = WindowContent::Check::InNextSession;
  }
}

void KeptWindows::CheckContent() {
  for (auto& [key, content] : Contents()) {
    if (content.check == WindowContent::Check::InNextSession) content.check = WindowContent::Check::Due;
  }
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
