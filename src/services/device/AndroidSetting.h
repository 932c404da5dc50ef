#pragma once

#include <string>

#include "engine/values/TypeInfoFwd.h"

// What the phone's Java side knows of the device and the app. A failure is a line in the log and an empty answer.
class AndroidSetting {
 public:
  static constexpr const char* LIB_NAME_PREFIX = "mavo.android.notification.";
  static constexpr const char* INVALID_IDFA = "00000000-0000-0000-0000-000000000000";  // ad tracking is limited

  // The advertising id, which is the game's device id; without one the device's own. The first answer is kept in the
  // settings and stays, also when the player resets his advertising id.
  static std::string GetIdfa();
  static bool IsGooglePlayServiceEnabled();
  static std::string GetGoogleAppId();

  static void Describe(Engine::TypeInfo<AndroidSetting>& type);
};
