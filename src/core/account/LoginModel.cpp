/*
 * Turns the game's language number into names, and looks up the built-in texts for login and
 * errors in that language. The number is asked of the LanguageId setting at each lookup, while the
 * two JSON documents are kept after their first reading. Both label methods go through LabelOf and
 * differ only in document and fallback text.
 */
#include "core/account/LoginModel.h"

#include "core/settings/BuiltInJson.h"
#include "core/settings/ConfigUtil.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"

using Engine::SystemLanguage;

namespace {

// By their numbers in the game.
constexpr const char* kLanguages[] = {
    "english",    "german",     "french", "portugal",  "spain",  "russian", "chinese", "traditional_chinese",
    "indonesian", "vietnamese", "thai",   "ukrainian", "korean", "turkish", "italian", "japanese",
    "malay",      "polish",     "dutch",  "romanian",  "czech",
};

struct DeviceLanguage {
  SystemLanguage language;
  int32_t id;
};
// The ids are indexes into kLanguages, so the two tables must stay in step: Korean is 12, and
// kLanguages[12] is "korean".
constexpr DeviceLanguage kDeviceLanguages[] = {
    {SystemLanguage::Chinese, 6},
    {SystemLanguage::French, 2},
    {SystemLanguage::German, 1},
    {SystemLanguage::Italian, 14},
    {SystemLanguage::Japanese, 15},
    {SystemLanguage::Korean, 12},
    {SystemLanguage::Portuguese, 3},
    {SystemLanguage::Spanish, 4},
    {SystemLanguage::ChineseSimplified, 6},
    {SystemLanguage::ChineseTraditional, 7},
};

// Read once.
struct Documents {
  JSONObject account = nullptr, error = nullptr;
};

// Fills the caller's slot at the first request. If the slot is still null afterwards, the next
// call reads again.
const JSONObject& Read(JSONObject& document, std::string_view resource) {
  if (!document) document = ReadBuiltInJson(resource);
  return document;
}

// The text in the language that is set. Such documents hold, for each language, objects by the number of the text.
std::string LabelOf(const JSONObject& document, int32_t id, const char* missing) {
  // The language number is a position in "data", so that list must have the order of kLanguages.
  // The id of the text is a key instead, 12 becoming "12".
  const JSONObject texts = document.GetField("data").GetListAt(ConfigUtil::GetIntField(ConfigType::LanguageId));
  return texts.GetField(Engine::ToText(id)).GetField("info").TextOr(missing);
}

}  // namespace

std::string GetCurLanguageString(int32_t id) {
  // Numbers outside 0 to 20, such as -1 or 21, take index 0.
  const bool isKnown = id >= 0 && id < static_cast<int32_t>(std::size(kLanguages));
  return kLanguages[isKnown ? id : 0];
}

std::string LoginModel::GetCurLanguageString(int32_t) {
  // The :: reaches the free function; without it the name would mean this method, which would call
  // itself without end.
  return ::GetCurLanguageString(ConfigUtil::GetIntField(ConfigType::LanguageId));
}

std::string LoginModel::GetCurDocName() {
  // With German set this is "document_german.bytes.txt".
  return "document_" + GetCurLanguageString() + ".bytes.txt";
}

std::string LoginModel::GetCurSubDocName() {
  return "sub_" + GetCurDocName();
}

int32_t LoginModel::GetLangId(SystemLanguage language) {
  for (const DeviceLanguage& each : kDeviceLanguages) {
    if (each.language == language) return each.id;
  }
  return 0;
}

JSONObject LoginModel::GetLoginAccountJson() {
  return Read(Engine::FreshState<Documents>().account, "Config/doc_account");
}

JSONObject LoginModel::GetAccountErrJson() {
  return Read(Engine::FreshState<Documents>().error, "Config/doc_loading_err");
}

std::string LoginModel::GetLoginAccountLabel(int32_t id) {
  return LabelOf(GetLoginAccountJson(), id, "");
}

std::string LoginModel::GetAccountErrLabel(int32_t id) {
  return LabelOf(GetAccountErrJson(), id, "Network Error!\nPlease try later");
}

bool LoginModel::IsNewInstallAccount() {
  return !Engine::Files::FolderExists(Engine::Application::current.persistentDataPath + "/MailCache");
}
