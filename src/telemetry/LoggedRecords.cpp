// The behaviour records that go through the loggers. They are numbered by themselves, and within their kind.

#include <map>

#include "core/json/JsonText.h"
#include "core/settings/Const.h"
#include "engine/device/Work.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/RandomId.h"
#include "engine/values/Text.h"
#include "engine/values/TextBuilder.h"
#include "telemetry/BehaviourRecords.h"
#include "telemetry/Log4NetManager.h"

namespace {

// Built on first use and kept for the whole run, so that finished records and bare headers draw on
// the same state.
BehaviourRecords& GetRecords() {
  static BehaviourRecords records;
  return records;
}

}  // namespace

void Log4NetManager::CBLog4Net(LOG4Net_CB_TYPE kind, std::string_view content, std::string_view parameters, bool,
                               bool isDeviceIdOnly) {
  // The texts are copied into the task, because the callers' views may be gone by the time it
  // runs. The record is also built and numbered there, so the numbers follow the order in which
  // the tasks run.
  Engine::Post([=, content = std::string(content), parameters = std::string(parameters)] {
    const std::string list = AppendAsList(GenCBLogString(kind, content, parameters, isDeviceIdOnly));
    Const::IS_RELEASE ? CBFatal(list) : CBFatalOffline(list);
  });
}

std::string Log4NetManager::GenCBLogString(LOG4Net_CB_TYPE kind, std::string_view content, std::string_view parameters,
                                           bool isDeviceIdOnly) {
  CBTypeInfo& info = GetCbTypeInfo(kind);
  std::string record = GetRecords().Begin(isDeviceIdOnly);
  AddJsonString(record, "cb_prefix", GetCBRandomID());
  AddJsonString(record, "log_type", info.StrValue);
  // Counts up before it writes: the first record of a kind gets 1, and each kind has its own
  // sequence.
  AddJsonInt(record, "cb_index", ++info.Index);
  AddJsonStringBetter(record, "operate", content);
  BehaviourRecords::End(record, parameters);
  return BehaviourRecords::Seal(record);
}

void Log4NetManager::InitCbLogCommonData(Engine::TextBuilder& record, bool isDeviceIdOnly) {
  GetRecords().AddHeader(record.Text(), isDeviceIdOnly);
}

// Made once, so every record of this run carries the same id.
const std::string& Log4NetManager::GetCBRandomID() {
  static const std::string id = Engine::MakeRandomId();
  return id;
}

CBTypeInfo& Log4NetManager::GetCbTypeInfo(LOG4Net_CB_TYPE kind) {
  static std::map<LOG4Net_CB_TYPE, CBTypeInfo> infos;
  // The first use of a kind creates its entry. References into a map stay valid when others are
  // added, so the caller can raise the index through this one.
  CBTypeInfo& info = infos[kind];
  // An empty name marks a new entry; the name is looked up and lowered then.
  if (info.StrValue.empty()) {
    info.StrValue = Engine::ToLower(Engine::NameOf(kind));
  }
  return info;
}
