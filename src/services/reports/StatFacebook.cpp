/*
 * Starts the social network's library, tells those who wait for it, and passes on events and
 * purchases. Init either starts the library and leaves the rest to OnFacebookInitialised, or finds
 * it running and goes on directly; both ways activate the app, record step 200 and then run the
 * waiting callbacks. In the editor Init returns at once, and callbacks stay in the list.
 */
#include "services/reports/StatFacebook.h"

#include "core/cipher/Secrets.h"
#include "engine/device/Application.h"
#include "engine/device/Guarded.h"
#include "engine/device/Log.h"
#include "engine/phone/SocialNetwork.h"
#include "engine/values/Listeners.h"
#include "engine/values/Numbers.h"
#include "services/ProcessRecord.h"
#include "telemetry/LogUtil.h"

using Engine::SocialNetwork;

namespace {

struct FacebookEventState {
  Engine::Listeners<> fbLoginCallbacks;  // until the library is initialised
};

// The list is swapped for an empty one before anyone is told. A callback that registers another
// thus adds to the new list and not to the one being walked, and a later round does not run the
// old ones again.
void TellLoginCallbacks() {
  Engine::TellAll(std::exchange(Engine::FreshState<FacebookEventState>().fbLoginCallbacks, {}));
}

// Follows step 0 from Init: 100 means that the library is up, 200 that the app has been activated
// as well.
void OnFacebookInitialised() {
  Engine::Log::Error("[SDKINFO][Facebook] FB.AppId = " + StatFacebook::GetFacebookAppId());
  Engine::Log::Info("init facebook suc");
  Services::RecordStep(SDK_LOG_PROCESS::FACEBOOK_INIT, 100);
  SocialNetwork::Current().activateApp();
  Engine::Log::Info("ActivateApp facebook suc");
  Services::RecordStep(SDK_LOG_PROCESS::FACEBOOK_INIT, 200);
  TellLoginCallbacks();
}

}  // namespace

void StatFacebook::Init() {
  if (Engine::Application::current.isEditor) return;
  Services::RecordStep(SDK_LOG_PROCESS::FACEBOOK_INIT, 0);
  if (!SocialNetwork::Current().isInitialised()) {
    Engine::Log::Info("start init facebook");
    // The steps from 100 on happen in the handler, so nothing below may run on this path.
    return SocialNetwork::Current().initialise(&OnFacebookInitialised);
  }
  Services::RecordFailure(SDK_LOG_PROCESS::FACEBOOK_INIT, 1);
  Engine::Log::Info("send facebook activate app");
  SocialNetwork::Current().activateApp();
  Services::RecordStep(SDK_LOG_PROCESS::FACEBOOK_INIT, 200);
  TellLoginCallbacks();  // somebody else may have initialised it, such as FacebookSDKManager
}

void StatFacebook::SetFBLoginCallback(Engine::Callback<void()> callback) {
  if (SocialNetwork::Current().isInitialised()) return callback();
  Engine::FreshState<FacebookEventState>().fbLoginCallbacks.Add(std::move(callback));
}

std::string StatFacebook::GetFacebookAppId() {
  return Secrets::Get("identifiers.social.appId");
}

std::string StatFacebook::GetFacebookClientToken() {
  return Secrets::Get("identifiers.social.clientToken");
}

void StatFacebook::LogEvent(const std::string& name, std::optional<float> valueToSum) {
  if (!SocialNetwork::Current().isInitialised()) return;
  SocialNetwork::Current().logEvent(name, valueToSum);
  LogUtil::OperateLog("TrackMATAction[Facebook]:" + name);
}

void StatFacebook::LogPurchase(float logPurchase, const std::string& currency, const Engine::Table& param) {
  if (!SocialNetwork::Current().isInitialised()) return;
  SocialNetwork::Current().logPurchase(logPurchase, currency, param);
  LogUtil::OperateLog("TrackMATAction[Facebook]:Purchase:" + Engine::ToText(logPurchase));
}
