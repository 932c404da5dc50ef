#pragma once

#include <cstdint>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Apple's question whether the app may track the player. This platform never asks it, so nobody may wait for an answer.
class AppTrackingTransparency {
 public:
  // What the player has answered to the system's question whether he may be tracked.
  enum class AuthorizationStatus : int32_t { notDetermined, restricted, denied, authorized };

  // The player's answer as the system gives it.
  struct AppTrackingCallBackData {
    int32_t statusCode = 0;

    static void Describe(Engine::TypeInfo<AppTrackingCallBackData>& type);
  };

  static AuthorizationStatus status() { return AuthorizationStatus::notDetermined; }
  static void RequestAppTrackingAuthorization(Engine::Callback<void(int32_t)> requestCallback) {
    _requestCallback = std::move(requestCallback);
  }
  static bool CanAppTrack() { return false; }  // never on this platform

  static void Describe(Engine::TypeInfo<AppTrackingTransparency>& type);

 private:
  static inline Engine::Callback<void(int32_t)> _requestCallback;
};
