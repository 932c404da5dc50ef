// The JSON documents that travel with requests.

#include <map>
#include <variant>

#include "base/runtime/Debuger.h"
#include "core/account/AccountUtil.h"
#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "core/device/DeviceTexts.h"
#include "core/json/SecretMask.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/scene/FreshState.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"
#include "net/protocol/NetReq.h"
#include "net/protocol/ServiceTexts.h"
#include "net/protocol/client_netio_protocol.pb.h"

using Engine::Application;
using Engine::Device;
using Engine::Screen;

namespace {

using Text = std::optional<std::string>;

// Strings are parsed as JSON, so one of digits is sent as a number. A missing one is sent as null. What would arrive
// otherwise than it is written stays a string: the content version "3e444427" is no number, and neither is a long id.
JSONObject ToJsonValue(const Text& text) {
  if (!text) return JSONObject();
  const JSONObject value(*text);
  // The number is printed and compared with its text: "12" comes back as "12" and is sent as a
  // number, while a text that comes back in another form is sent as a string.
  return value.IsNumber() && value.print() != *text ? JSONObject::StringJson(*text) : value;
}
template <std::integral Number>
JSONObject ToJsonValue(Number number) {
  return number;
}

// Each call makes a document of its own. That matters because fields can be added even through a
// const JSONObject, so two users of one document would see each other's members.
JSONObject NewObject() {
  return JSONObject::Type::OBJECT;
}

// A string that seldom changes, with its cached parse result.
class ReadText {
 public:
  // Only the last text is remembered. It is noted after the parsing, so a text whose parsing
  // throws is not taken for known the next time. The reference shows another document once a
  // different text is read.
  const JSONObject& Read(const std::string& text) {
    if (text != m_text) {
      m_json = JSONObject(text);
      m_text = text;
    }
    return m_json;
  }

 private:
  std::string m_text;
  JSONObject m_json;
};

// Documents that live on from request to request, and what was put into the common header last.
struct HeaderCache {
  // Carries the members of one request's header over to the next, as ToHeaderJson merges into it
  // without emptying it.
  JSONObject header = NewObject();
  JSONObject commonHeader = NewObject();
  // One for each source: if they shared one, texts that take turns would be parsed again with
  // every request.
  ReadText headerParam, headerExtraParam, staticInfo;
  // These three maps describe what commonHeader holds and must be emptied together with it.
  // Otherwise an unchanged value would be taken for present and be missing from the new document.
  std::map<std::string, Text> texts;
  std::map<std::string, int32_t> ints;
  std::map<std::string, int64_t> longs;
};

struct HeaderState {
  HeaderCache cache;
  // Lies outside the cache, so that a new cache doesn't lose the device's facts.
  JSONObject deviceFacts = NewObject();
  std::string staticInfoText;
  int64_t lastCost = 0;  // milliseconds
};
HeaderState& Headers() {
  return Engine::FreshState<HeaderState>();
}

template <class Value>
void AddChanged(std::map<std::string, Value>& known, const JSONObject& json, const std::string& key,
                const Value& value) {
  // A new key is added even when its value is a missing text, which then goes out as null. For the
  // values 0, 0 and 1 under one key, the first and the third are written and the second is
  // skipped.
  const auto [entry, isNew] = known.try_emplace(key, value);
  if (!isNew && entry->second == value) return;
  entry->second = value;
  json.AddField(key, ToJsonValue(value));
}

// ---- Fields that all requests carry ----

struct Fact {
  const char* key;
  // The type held here also picks the map in which ToCommonHeaderJson remembers the value.
  std::variant<int32_t, int64_t, Text> value;
};

// This fact and the next stand apart from FactsOfPlayer because ToJson puts them between other
// members.
Fact LoginFact(const NetReq& request) {
  return {"lg", request.m_is_login};
}
Fact ContentFact() {
  return {"meta_ver", SvrMetaManager::MetaVersion()};
}
// Reads the values at the moment of the call, so a change of user or address shows in the next
// request.
std::vector<Fact> FactsOfPlayer(const NetReq& request) {
  // Written as text, but ToJsonValue parses it, so it arrives as the number 1 or 0.
  return {{"in_check", UtilUserData::HasAd() ? "1" : "0"},
          {"ad_from_id", UtilUserData::placement},
          {"ip", UtilUserData::ip},
          {"adjust_did", ServiceTexts::Current().GetAdjustDid()},
          {"firebase_id", ServiceTexts::Current().GetFirebaseId()},
          {"net_name", NetReq::m_net_name},
          {"uid", UtilUserData::NumberOnServer(BinDatabase::UserId())},
          {"sid", BinDatabase::ServerId()},
          {"rtype", request.m_refresh_type},
          {"rid", AccountUtil::AccountRid()},
          {"login_time", UtilUserData::LoginTime}};
}

// Adds the fact unconditionally. ToJson needs that, since its header starts empty and a value left
// out as unchanged would be missing.
void AddFact(const JSONObject& json, const Fact& fact) {
  std::visit([&](const auto& value) { json.AddField(fact.key, ToJsonValue(value)); }, fact.value);
}

// ---- The log ----

// Checked first, because building the log line is expensive.
bool IsLogged() {
  return !Debuger::s_logwarning_close;
}
void LogDocument(const NetReq& request, std::string_view name, const std::string& document) {
  Debuger::LogWarning("[MdNetParam ToUrl]:" + request.m_command + ":" + std::to_string(request.m_seq_num) + ":" +
                      Engine::ToText(Engine::Clock::RealTime()) + " \n" + std::string(name) +
                      MaskSecrets("", document));
}

// For the log, the parameters of an account request are replaced as a whole by "***"; those of
// other requests are left to the masking in LogDocument. The text that is sent must be built with
// isForLog false.
JSONObject CommandOf(const NetReq& request, bool isForLog) {
  // Shared by all commands without parameters, which send {} in their place. Nothing may add a
  // member to it, or all of them would carry it.
  static const JSONObject kNoParameters = NewObject();
  const bool isSecret = isForLog && request.m_service_type == client_netio_protocol::CLIENT__ACCOUNT_REQ;
  const JSONObject json = NewObject();
  // An empty command is sent as null and not as "".
  json.AddField("cmd", ToJsonValue(request.m_command.empty() ? Text() : request.m_command));
  json.AddField("param", isSecret                     ? JSONObject("***")
                         : request.json_param.empty() ? kNoParameters
                                                      : JSONObject(request.json_param));
  return json;
}

}  // namespace

// ---- The common header ----

void NetReq::Init() {
  Headers().staticInfoText.clear();
  InitStaticParamJson();
  InitCommonHeaderCache();
}

// The device's facts and the last cost stay; only the static text and the cached documents go.
void NetReq::UnInit() {
  Headers().staticInfoText.clear();
  ClearCommonHeaderCache();
}

void NetReq::InitCommonHeaderCache() {
  // Replaces the documents and the notes of what was added in one step, so the next common header
  // gets every fact anew. Members that earlier requests left in the request header go, too.
  Headers().cache = {};
}

void NetReq::ClearCommonHeaderCache() {
  Headers().cache = {};
}

void NetReq::InitStaticParamJson() {
  const Device& device = Device::current;
  const Screen& screen = Screen::current;
  char version[32];
  // One decimal place: 2.04 becomes "2.0". StringJson below keeps it a string, so the zero isn't
  // lost.
  std::snprintf(version, sizeof version, "%.1f", Const::CLIENT_VERSION);
  // The height comes first. A screen of 1920 by 1080 with the parts 4096, 8, 8192 and 2400 gives
  // "1080x1920_4096_8_8192_2400".
  std::string hardware = std::to_string(screen.height) + "x" + std::to_string(screen.width);
  for (const int32_t part :
       {device.graphicsMemorySize, device.processorCount, device.memorySize, device.processorFrequency}) {
    hardware += "_" + std::to_string(part);
  }
  const std::pair<const char*, JSONObject> facts[] = {
      {"vs", JSONObject::StringJson(version)},
      {"sy", ToJsonValue(GetOS())},
      {"dt", ToJsonValue(GetDevice())},
      {"gpu", ToJsonValue(GetGPU())},
      {"cpu", ToJsonValue(GetCPU())},
      {"cangpuinstance", CheckGpuInstance()},
      {"canhsr", CheckHSR()},
      {"apiversion", CheckAPIVersion()},
      {"did", ToJsonValue(GetDeviceId())},
      {"sys_did", ToJsonValue(device.uniqueId)},
      {"pid", ToJsonValue(Const::APP_ID)},
      {"rpid", ToJsonValue(Const::APP_STORE_ID)},
      {"idfa", ToJsonValue(GetAdvertiseId())},
      {"real_idfa", ToJsonValue(GetRealAdvertiseId())},
      {"platform", ToJsonValue(GetPlatform())},
      {"store", ToJsonValue(GetStore())},
      {"bundle_id", ToJsonValue(Application::current.packageId)},
      {"lang", ConfigUtil::GetIntField(ConfigType::LanguageId)},
      {"reppqno", Const::MAIL_NUM_PER_PAGE},
      {"syslang", Engine::NameOf(Application::current.systemLanguage)},
      {"ad_version", JSONObject::StringJson(Application::current.version)},
      {"country_code", ToJsonValue(ServiceTexts::Current().GetCountryCode().value_or("null"))},
      {"build_time", ToJsonValue(Const::BUILD_VERSION_TIME())},
      {"android_params", hardware},
  };
  // Starting from an empty document drops whatever UpdateStaticParamJson has set before, so such
  // changes have to be made again after this call.
  Headers().deviceFacts = NewObject();
  for (const auto& [key, value] : facts) Headers().deviceFacts.AddField(key, value);
}

void NetReq::UpdateStaticParamJson(std::string_view key, std::string_view value) {
  // Goes into the facts and not into the cached header; the next ToCommonHeaderJson merges it
  // there. Text of digits becomes a number here as well.
  Headers().deviceFacts.AddField(key, ToJsonValue(std::string(value)));
}

void NetReq::SetStaticInfo(std::string text) {
  // The text is parsed when a header is built, not here. An empty text ends the merging, but
  // members already merged stay in the common header until its cache is reset.
  Headers().staticInfoText = std::move(text);
}

void NetReq::SetLastNetCost(float seconds) {
  // Seconds come in and milliseconds are kept: 0.25 becomes 250, sent as "reqcost" with the
  // requests that follow.
  Headers().lastCost = Engine::ToInteger<int64_t>(seconds * 1000);
}

int64_t NetReq::GetLastNetCost() {
  return Headers().lastCost;
}

void NetReq::AddCommonHeaderFieldString(const JSONObject& json, const std::string& key, Text value) {
  AddChanged(Headers().cache.texts, json, key, value);
}
void NetReq::AddCommonHeaderFieldInt(const JSONObject& json, const std::string& key, int32_t value) {
  AddChanged(Headers().cache.ints, json, key, value);
}
void NetReq::AddCommonHeaderFieldLong(const JSONObject& json, const std::string& key, int64_t value) {
  AddChanged(Headers().cache.longs, json, key, value);
}

// Updates the one cached document and returns it without a copy. A caller that wants to compare it
// later has to keep its own, because the next call changes it.
JSONObject NetReq::ToCommonHeaderJson() {
  HeaderState& state = Headers();
  const JSONObject& json = state.cache.commonHeader;
  // Merged with every request, as a fact may have been updated since the last one.
  json.MergeTotalField(state.deviceFacts);
  // Each type has its own map of last values, so the value goes to the function for its type.
  const auto add = [&](const Fact& fact) {
    if (const auto* text = std::get_if<Text>(&fact.value)) {
      AddCommonHeaderFieldString(json, fact.key, *text);
    } else if (const auto* number = std::get_if<int32_t>(&fact.value)) {
      AddCommonHeaderFieldInt(json, fact.key, *number);
    } else {
      AddCommonHeaderFieldLong(json, fact.key, std::get<int64_t>(fact.value));
    }
  };
  add(LoginFact(*this));
  add(ContentFact());
  for (const Fact& fact : FactsOfPlayer(*this)) add(fact);
  if (!state.staticInfoText.empty()) json.MergeTotalField(state.cache.staticInfo.Read(state.staticInfoText));
  return json;
}

// ---- What belongs to one request ----

std::string NetReq::ToHeaderJson() {
  HeaderState& state = Headers();
  const JSONObject& json = state.cache.header;
  // SetField puts this request's values in place of the last one's, since the document is used
  // again. "reqno" and "sn" carry the same number.
  json.SetField("reqno", m_seq_num);
  json.SetField("reqcost", state.lastCost);
  json.SetField("sn", m_seq_num);
  json.SetField("time", TimerManager::GameTime());
  json.SetField("command", m_command);
  const auto merge = [&](const Text& text, ReadText& read) {
    // A missing or empty text adds nothing and removes nothing. After a request with {"x":1}, one
    // without a text still sends x.
    if (text && !text->empty()) json.MergeTotalField(read.Read(*text));
  };
  merge(m_json_header_param, state.cache.headerParam);
  merge(m_json_header_extra_param, state.cache.headerExtraParam);
  const std::string document = json.print();
  if (IsLogged()) LogDocument(*this, "header:", document);
  return document;
}

std::string NetReq::ToRequestJson() {
  // The command is built a second time for the log, with secrets hidden. The check comes first so
  // that a closed log doesn't cost that work.
  if (IsLogged()) LogDocument(*this, "", CommandOf(*this, true).print());
  return CommandOf(*this, false).print();
}

// Starts from a new header and carries every fact in full, because nothing here relies on what an
// earlier request has sent. The cached documents are neither read nor changed, so calls over HTTP
// don't disturb the differences on the socket.
std::string NetReq::ToJson() {
  HeaderState& state = Headers();
  const JSONObject header = NewObject();
  header.MergeTotalField(state.deviceFacts);
  header.AddField("reqno", m_seq_num);
  AddFact(header, LoginFact(*this));
  header.AddField("sn", m_seq_num);
  header.AddField("time", TimerManager::GameTime());
  header.AddField("reqcost", state.lastCost);
  AddFact(header, ContentFact());
  header.AddField("command", m_command);
  for (const Fact& fact : FactsOfPlayer(*this)) AddFact(header, fact);
  // The same order as on the socket: the static text first, then the request's own two. They are
  // parsed anew with each call.
  for (const Text& text : {Text(state.staticInfoText), m_json_header_param, m_json_header_extra_param}) {
    if (text && !text->empty()) header.MergeTotalField(*text);
  }
  // Both versions share the header and differ in the command, whose parameters may be hidden for
  // the log. Only the version built with false is returned.
  const auto document = [&](bool isForLog) {
    const JSONObject json = NewObject();
    json.AddField("header", header);
    json.AddField("request", CommandOf(*this, isForLog));
    return json.print();
  };
  if (IsLogged()) LogDocument(*this, "", document(true));
  return document(false);
}
