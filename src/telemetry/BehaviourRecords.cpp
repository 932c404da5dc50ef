/*
 * Builds the text of behaviour records and wraps them for sending. Begin opens a JSON object with
 * the common members, End adds the event's own members and closes it, and Seal enciphers the
 * finished text into an envelope. Between Begin and End the record is left open with a trailing
 * comma, so it is no valid JSON until End has run.
 */
#include "telemetry/BehaviourRecords.h"

#include "core/account/ServerState.h"
#include "core/account/UtilUserData.h"
#include "core/cipher/CryptCompress.h"
#include "core/clocks/TimerManager.h"
#include "core/device/DeviceTexts.h"
#include "core/json/JsonText.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

std::string BehaviourRecords::Begin(bool isDeviceIdOnly) {
  std::string record = "{";
  AddHeader(record, isDeviceIdOnly);
  return record;
}

void BehaviourRecords::AddHeader(std::string& record, bool isDeviceIdOnly) {
  const int64_t now = TimerManager::GameTime();
  const std::string number = NextNumber(now);
  const std::string meta = ServerState::Current().MetaVersion();
  // With isDeviceIdOnly the four ids are replaced by 0, but their members stay, so the record has
  // the same shape either way.
  const auto player = [&](int32_t id) { return isDeviceIdOnly ? 0 : id; };

  AddJsonInt(record, "ksid", player(UtilUserData::GetKindomId()));
  AddJsonInt(record, "active_sid", player(UtilUserData::GetServerId()));
  AddJsonLong(record, "uid", UtilUserData::NumberOnServer(player(UtilUserData::GetUserId())));
  AddJsonInt(record, "aid", player(UtilUserData::GetAllianceId()));
  AddJsonLong(record, "timestamp", now);
  AddJsonString(record, "did", GetAdvertiseId());
  AddJsonString(record, "os", GetOS());
  AddJsonString(record, "device", GetDevice());
  AddJsonString(record, "app_id", Const::APP_ID);
  AddJsonString(record, "client_version", Engine::ToText(Const::CLIENT_VERSION));
  AddJsonString(record, "platform", GetPlatform());
  AddJsonString(record, "app_version", Engine::Application::current.version);
  AddJsonString(record, "meta_ver", meta.empty() ? "1.0.0" : meta);
  AddJsonString(record, "cb_count", number);
}

std::string BehaviourRecords::NextNumber(int64_t second) {
  // Calls at seconds 100, 100 and 101 give "000", "001" and "000". If the clock steps back, the
  // count goes on, so no number is repeated for the later second. After "999" comes "1000", since
  // D3 only sets the least number of digits.
  if (m_lastSecond < second) {
    m_count = 0;
    m_lastSecond = second;
  } else {
    ++m_count;
  }
  return Engine::FormatNumber(m_count, "D3");
}

void BehaviourRecords::End(std::string& record, std::string_view parameters) {
  // Cuts off the outer braces: {"a":1} becomes "a":1, which follows the comma left by the header.
  // For {} or an empty text nothing follows, so that comma has to go.
  const std::string_view members = parameters.size() < 2 ? "" : parameters.substr(1, parameters.size() - 2);
  if (Engine::Trim(members).empty()) {
    DropLastComma(record);
  } else {
    record += members;
  }
  record += '}';
}

std::string BehaviourRecords::Seal(std::string_view record) {
  std::string body;
  CryptCompress::EncryptUrl(record, body);
  std::string envelope = "{";
  AddJsonString(envelope, "headers", "{}");
  AddJsonString(envelope, "body", body);
  End(envelope, {});
  return envelope;
}
