/*
 * Gathers small helpers that the providers use for random text, hashing, URL encoding and web
 * requests, and keeps the Google client id. Most of them pass on to the core; HttpGet is a routine
 * that has to be started, as FacebookLogin does through LoginManager.
 */
#include "services/signin/LoginUtils.h"

#include "core/cipher/Secrets.h"
#include "core/cipher/Sha256.h"
#include "core/cipher/StrongRandom.h"
#include "core/device/DeviceTexts.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"

namespace MVLoginService {
namespace {

struct LoginSettingState {
  std::optional<std::string> googleWebClientId;
};

}  // namespace

bool LoginUtils::IsAndroid() {
  return ::IsAndroid();
}

bool LoginUtils::IsIOS() {
  return ::IsIOS();
}

std::string LoginUtils::RandomString(int32_t length) {
  constexpr std::string_view kAlphabet = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";
  std::string text;
  while (std::ssize(text) < length) {
    uint8_t values[16];
    FillStrongRandom(values);
    for (const uint8_t value : values) {
      // A byte beyond the alphabet's 64 characters is dropped, so about a quarter of the bytes
      // count and 16 of them yield some four characters. A length of zero or less gives an empty
      // text.
      if (value < kAlphabet.size() && std::ssize(text) < length) text += kAlphabet[value];
    }
  }
  return text;
}

std::string LoginUtils::SHA256(std::string_view text) {
  return GetSha256(text);
}

std::string LoginUtils::UrlEncode(std::string_view value) {
  return EscapeUrl(value);
}

Engine::Routine LoginUtils::HttpGet(std::string url, Engine::Dictionary<std::string, std::string> args, int32_t timeout,
                                    Engine::Callback<void(bool, std::string)> callback) {
  std::vector<std::string> pairs;
  for (const auto& [key, value] : args) pairs.push_back(key + "=" + UrlEncode(value));
  // The URL mustn't hold arguments yet, since a "?" is added unless it already ends with one. Keys
  // go in unencoded.
  url += (url.ends_with('?') ? "" : "?") + Engine::Join(pairs, "&");

  Engine::WebRequest request(url);
  try {
    request.SetTimeout(timeout);
    request.Send();
  } catch (const std::exception& error) {
    callback(false, error.what());
    // Without this the routine would wait for a request that was never sent, and answer twice.
    co_return;
  }
  co_await request;
  callback(!request.HasFailed(), request.Text());
}

std::string LoginSettings::GoogleWebClientId() {
  // An empty id that was set still counts as a replacement; GoogleLogin::Init then refuses it.
  const std::optional<std::string>& replaced = Engine::FreshState<LoginSettingState>().googleWebClientId;
  return replaced ? *replaced : Secrets::Get("identifiers.signIn.googleWebClient");
}

void LoginSettings::SetGoogleWebClientId(std::string id) {
  Engine::FreshState<LoginSettingState>().googleWebClientId = std::move(id);
}

}  // namespace MVLoginService
