#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/bus/Manager.h"

class WindowCache;

// The windows of the older kit: they have a root and a cache of their own beside those of MVUIManager, with the same
// rules (WindowCache). Only scripts start this manager.
class WindowManager : public Manager {
 public:
  static constexpr std::string_view WINDOW_END = "_uiwindow", SCENE_END = "_scene";

  static void Describe(Engine::TypeInfo<WindowManager>& type);

  // The windows that are loaded; nil until Init.
  static inline std::shared_ptr<WindowCache> s_window_pool;
  // The node below which the windows lie; nil until Init.
  static inline Engine::Ref<Engine::Node> s_root;
  static inline int32_t MAX_WINDOW_NUM = 7;  // of the cache that the next Init makes
  // The asset that Init makes the root from.
  static inline std::string s_root_name = "prefab/ui/UI_root";
  // Where the windows' assets are.
  static inline std::string s_window_path = "prefab/ui/ui_window/";
  // Where the templates for squat screens are, whose height is below 1.45 widths, as that of all landscape ones is.
  // They are tried first there.
  static inline std::string s_window_ipad_path = "prefab/ui/ui_window_ipad/";
  // Where the templates for tall screens are, whose height is above 1.78 widths. They are tried first there.
  static inline std::string s_window_other_path = "prefab/ui/ui_window_other/";

  // Makes the root and the cache. Only scripts call it.
  static void Init();
  static void UnInit();  // each cached window's plugin hears "action_uninit"

  // The cached window. With `force` a missing one is loaded, hidden and announced to its plugin by "action_init". An
  // empty key is the plugin's name with "_uiwindow" behind it.
  static Engine::Node* GetPluginTrans(std::string_view plugin, bool force = false, std::string_view key = {});
  // Destroys the cached window of that key.
  static void RemoveWindow(std::string_view key);
  static std::string GetWindowName(Engine::Node* node);  // the plugin of the window at or above it; empty without one
};
