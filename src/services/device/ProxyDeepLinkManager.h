#pragma once

#include "engine/values/TypeInfoFwd.h"

// Brings links that open the game to the scripts, as the message "user:action_deep_link_received" with
// {"action": ..., "msg_param": {...}}. The last link is kept in the settings and sent whenever a loading ends, also at
// later starts, until a newer one comes or the scripts change the setting.
class ProxyDeepLinkManager {
 public:
  static constexpr const char* KEY_ACTION = "action";
  static constexpr const char* KEY_NORMAL_DEEPLINK = "normal";
  static constexpr const char* TAG = "DeepLink.Manager";

  static void Init();
  static void UnInit();
  static void OnGameLoadFinished();

  static void Describe(Engine::TypeInfo<ProxyDeepLinkManager>& type);
};
