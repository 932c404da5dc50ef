/*
 * Fills the program-wide values from the build's files, a built-in JSON resource and Secrets.
 * SetContent has to run before SetAppID, SetPackType and BUGLY_APP_ID, because it sets IS_RELEASE,
 * by which they choose, and the store id that a release uses. The crash report id and the build
 * time are read when first asked for and then kept.
 */
#include "core/settings/Const.h"

#include "core/account/UrlReplaceModel.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Secrets.h"
#include "core/device/DeviceManager.h"
#include "core/files/GuardedFiles.h"
#include "core/settings/BuiltInJson.h"
#include "engine/device/Application.h"
#include "engine/device/Guarded.h"
#include "engine/device/Log.h"
#include "engine/values/Numbers.h"

using Engine::Application;

namespace {

std::string ReadBuildFile(const std::string& name) {
  return GuardedFiles::LoadDecryptString(Application::current.streamingAssetsPath + "/config/" + name);
}

// A build that doesn't name its environment runs with the switches as they are.
std::string EnvironmentName() {
  std::string name;
  Engine::Guarded([&] { name = CryptCompress::DecryptString(ReadBuildFile("game_config.txt")); });
  return name;
}

// Major and minor version as a number: "1.2.3" gives 1.2.
float ReadVersion(const std::string& version, float unreadable) {
  // Cuts at the last dot, so "1.2" gives 1; a text without a dot is read whole, "12" as 12.
  return Engine::ReadFloat(version.substr(0, version.rfind('.'))).value_or(unreadable);
}

// Fills in the addresses that are still unset.
void ReadSecrets() {
  const std::pair<std::string*, const char*> fields[] = {
      {&Const::APP_STORE_ID, "identifiers.appStore"},       {&Const::s_translator_url, "addresses.translationService"},
      {&Const::s_init_host, "addresses.gameServer"},        {&Const::s_blog_url, "addresses.accountService"},
      {&Const::SUPPORT_EMAIL_ADDRESS, "addresses.support"}, {&Const::s_local_debug_host, "addresses.developerServer"},
  };
  for (const auto& [field, name] : fields) {
    // A value that is already set wins over the stored one.
    if (field->empty()) *field = Secrets::Get(name);
  }
  // Comes after the loop, which may just have filled APP_STORE_ID. SetAppID replaces this value
  // later.
  if (Const::APP_ID.empty()) Const::APP_ID = Const::APP_STORE_ID;
}

}  // namespace

void Const::SetContent() {
  ReadSecrets();
  const JSONObject config = ReadBuiltInJson("Config/game_config");
  // IS_RELEASE comes from the section named after the environment; the other switches come from
  // the common one.
  SetBoolValue(config.GetField(EnvironmentName()), IS_RELEASE, "IS_RELEASE");

  const JSONObject common = config.GetField("common");
  const std::pair<bool*, const char*> switches[] = {
      {&LOG_CLOSE, "LOG_CLOSE"},
      {&WRITE_PROTOCOL, "WRITE_PROTOCOL"},
      {&IS_ASSETS_RELEASE, "IS_ASSETS_RELEASE"},
      {&EDITOR_BG_IAP, "EDITOR_BG_IAP"},
      {&IS_IPAD, "IS_IPAD"},
      {&IS_EDITOR_ASSETS, "IS_EDITOR_ASSETS"},
      {&IS_RES_VIEW, "IS_RES_VIEW"},
      {&IS_EDITOR_LUA, "IS_EDITOR_LUA"},
      {&IS_LOCAL_ICON, "IS_LOCAL_ICON"},
      {&IS_LOCAL_DOC, "IS_LOCAL_DOC"},
  };
  for (const auto& [value, name] : switches) SetBoolValue(common, *value, name);

  // The present value serves as the fallback, so an unreadable version changes nothing.
  CLIENT_VERSION = ReadVersion(Application::current.version, CLIENT_VERSION);
  // Only a text is accepted; a number would have lost the final zero of 1.10.
  if (const JSONObject version = common.GetField("META_VERSION"); version.IsString()) META_VERSION = version.str();
  GAME_START = true;
}

void Const::SetBoolValue(const JSONObject& json, bool& value, const std::string& f_name) {
  // An absent field leaves the switch at its present value.
  if (json.HasField(f_name)) value = json.GetField(f_name).b();
}

void Const::InitFrameRate() {
  FrameRate = DeviceManager::IsHighLevel() ? 60 : 30;
}

void Const::SetAppID() {
  APP_ID = IS_RELEASE ? APP_STORE_ID : Secrets::Get("identifiers.applications." + UrlReplaceModel::GetEnvName());
}

void Const::SetPackType() {
  // Other builds keep the PackType they have; the flag below is derived from it in either case.
  if (IS_RELEASE) PackType = BetaHasRegist ? "Beta" : "Alpha";
  isBVersion = PackType == "Beta";
}

std::string Const::BUGLY_APP_ID() {
  if (S_BUGLY_APP_ID.empty()) {
    const bool isAndroid = Application::current.platform == Engine::Platform::Android;
    // A release on Android asks for "identifiers.crashReports.releaseAndroid". The result is kept,
    // so IS_RELEASE must be final before the first call.
    S_BUGLY_APP_ID = Secrets::Get(std::string("identifiers.crashReports.") + (IS_RELEASE ? "release" : "debug") +
                                  (isAndroid ? "Android" : "Other"));
  }
  return S_BUGLY_APP_ID;
}

int64_t Const::BUILD_VERSION_TIME() {
  // 0 stands for not read yet. A missing or unreadable time therefore stays 0, and the next call
  // reads the file again.
  if (S_BUILD_VERSION_TIME != 0) return S_BUILD_VERSION_TIME;
  const std::string text = ReadBuildFile("build_time_config.txt");
  if (text.empty()) return 0;
  Engine::Log::Error("RecordBuildTime:" + text.substr(0, 1));
  constexpr int64_t kEightHours = 28800;
  // Only the first line counts, as whole seconds: 1000 there gives 29800 with the eight hours
  // added.
  if (const auto seconds = Engine::ReadInt64(text.substr(0, text.find('\n')))) {
    S_BUILD_VERSION_TIME = *seconds + kEightHours;
  }
  return S_BUILD_VERSION_TIME;
}
