#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Routine.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"

namespace MVLoginService {

// Helpers for signing in.
class LoginUtils {
 public:
  static bool IsAndroid();
  static bool IsIOS();
  static std::string RandomString(int32_t length);  // strong enough for a nonce
  // The SHA-256 digest of a text, in hexadecimal digits.
  static std::string SHA256(std::string_view text);
  // The text as a part of a URL.
  static std::string UrlEncode(std::string_view value);
  // The callback gets the body, also that of a failure. The address is never logged: its arguments may be tokens.
  static Engine::Routine HttpGet(std::string url, Engine::Dictionary<std::string, std::string> args, int32_t timeout,
                                 Engine::Callback<void(bool success, std::string body)> callback);

  static void Describe(Engine::TypeInfo<LoginUtils>& type);
};

// What the services have to know of the game.
class LoginSettings {
 public:
  // From the secrets, unless a script has replaced it.
  static std::string GoogleWebClientId();
  static void SetGoogleWebClientId(std::string id);

  static void Describe(Engine::TypeInfo<LoginSettings>& type);
};

}  // namespace MVLoginService
