/*
 * Asks Java classes for the advertising id, for Google Play services and for the Google app id.
 * Questions to the proxy class go through AskPlayServices, which finds the activity and the class
 * and turns a failure into a default answer. The activity and the id stay in the shared state once
 * found, while an empty value there means that the next call has to look again.
 */
#include "services/device/AndroidSetting.h"

#include "core/cipher/CryptCompress.h"
#include "core/settings/ConfigUtil.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/phone/JavaObject.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Format.h"
#include "services/CaughtException.h"

using Engine::JavaObject;

namespace {

struct AndroidSettingState {
  JavaObject m_activityContext;
  std::string idfa;
};

// Null, with a line in the log, when there is none.
JavaObject FindActivity() {
  // A reference, so an activity found below stays for later calls. After a failure it is still
  // null and the next call tries again.
  JavaObject& activity = Engine::FreshState<AndroidSettingState>().m_activityContext;
  try {
    if (!activity) activity = JavaObject::Activity();
  } catch (const Engine::JavaError&) {
    Engine::Log::Error("Android Player Null!");
  }
  if (!activity) Engine::Log::Error("Android Context Null!");
  return activity;
}

JavaObject FindPlayServices() {
  try {
    return JavaObject::Class(std::string(AndroidSetting::LIB_NAME_PREFIX).append("GooglePlayServiceProxy"));
  } catch (const Engine::JavaError&) {
    Engine::Log::Error("Android GooglePlayServiceProxy NULL!");
    return nullptr;
  }
}

// The answer of `ask`, which gets the proxy class and the activity, or the default of its type after a failure.
template <class Ask>
auto AskPlayServices(const Ask& ask) -> decltype(ask(nullptr, nullptr)) {
  // The class is looked up only when there is an activity, since the questions need both. Without
  // either, the default below is returned: false for a bool, the empty text for a string.
  const JavaObject activity = FindActivity();
  const JavaObject proxy = activity ? FindPlayServices() : nullptr;
  try {
    if (proxy) return ask(proxy, activity);
  } catch (const std::exception& error) {
    Engine::Log::Error(std::string("AndroidJavaException:") + error.what());
  }
  return {};
}

bool HasPlayServices(const JavaObject& proxy, const JavaObject& activity) {
  // An answer that is not a bool counts as no.
  return proxy.Call("IsGooglePlayServicescEnable", {activity}).AsBool().value_or(false);
}

// Gives the device's own id when Play services are missing or the advertising id is INVALID_IDFA.
// A failure reported as text gives the empty text instead, so that GetIdfa stores nothing and asks
// again next time.
std::string AskIdfa(const JavaObject& proxy, const JavaObject& activity) {
  if (!HasPlayServices(proxy, activity)) return Engine::Device::current.uniqueId;
  const std::string id = proxy.Call("GetIdfa", {activity}).Text();
  if (id.find("Exception") != id.npos) return {};  // how the Java class reports a failure
  return id == AndroidSetting::INVALID_IDFA ? Engine::Device::current.uniqueId : id;
}

std::string StoredIdfa() {
  try {
    return CryptCompress::DecryptString(ConfigUtil::GetStringField(ConfigType::PU));
  } catch (const Engine::Error&) {
    return {};  // a damaged setting is replaced
  }
}

}  // namespace

// Looks in memory, then in the settings, then asks Java. The device's own id is stored like an
// advertising id, so it stays even if Play services become available later.
std::string AndroidSetting::GetIdfa() {
  std::string& idfa = Engine::FreshState<AndroidSettingState>().idfa;
  if (idfa.empty()) idfa = StoredIdfa();
  if (!idfa.empty()) return idfa;
  idfa = AskPlayServices(AskIdfa);
  if (!idfa.empty())
    ConfigUtil::ModifyField(ConfigType::PU, JSONObject::StringJson(CryptCompress::EncryptString(idfa)));
  return idfa;
}

bool AndroidSetting::IsGooglePlayServiceEnabled() {
  return AskPlayServices(HasPlayServices);
}

std::string AndroidSetting::GetGoogleAppId() {
  const JavaObject activity = FindActivity();
  if (!activity) return {};
  // Logs the line and gives the empty answer, so each failure below is a single return.
  const auto fail = [](const std::string& line) {
    Engine::Log::Error(line);
    return std::string();
  };
  try {
    const JavaObject resources = JavaObject::From(activity.Call("getResources"));
    if (!resources) return fail("getResources is NULL");
    const std::string package = activity.Call("getPackageName").Text();
    if (package.empty()) return fail("getPackageName is NULL");
    // Android answers 0 when the package has no string of this name; the log line below shows that
    // case.
    const Engine::Value id = resources.Call("getIdentifier", {"google_app_id", "string", package});
    Engine::Log::Error(Engine::Format("GetGoogleAppId, resource id={0}", id));
    return resources.Call("getString", {id}).Text();
  } catch (const std::exception& error) {
    return fail("Call GetGoogleAppId Exception : " + Services::StackOf(error));
  }
}
