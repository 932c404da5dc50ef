/*
 * Fills the protobuf message for one request and keeps track of which JSON documents the server
 * already has. ParseNetReq copies the plain fields, then lets FillExtraInfo and FillCommonHeader
 * choose between a whole document and a difference, and last adds the command itself. The copies,
 * versions and flags behind that choice are shared by all packages, so filling a package changes
 * what the next one will contain, even if the first is never sent. Packages must therefore be
 * filled in the order in which they go out.
 */
#include "net/protocol/Package.h"

#include <utility>

#include "base/runtime/Debuger.h"
#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "core/device/DeviceTexts.h"
#include "core/json/SecretMask.h"
#include "data/servertables/BinDatabase.h"
#include "engine/scene/FreshState.h"
#include "net/protocol/Messages.h"

namespace {

// A document as the server has it.
struct ServerCopy {
  // Null means that there is nothing to compare with, so the next document goes out whole.
  JSONObject json = nullptr;
  int32_t version = 0;

  // Returns the changed members as text and updates the server's copy. Removed members stay with the server.
  std::string TakeDifference(const JSONObject& current) {
    // Stays null until a member differs, which tells "nothing changed" from a real difference.
    // With {"a":1,"b":2} known at version 4, {"a":1,"b":3} gives {"b":3} and version 5. The same
    // document once more gives "" and leaves the version at 5.
    JSONObject difference = nullptr;
    for (const std::string& key : current.keys()) {
      const JSONObject value = current.GetField(key);
      if (const JSONObject known = json.GetField(key); known && known.ValueEquals(value)) continue;
      json.SetField(key, value);
      if (!difference) difference = JSONObject(JSONObject::Type::OBJECT);
      difference.AddField(key, value);
    }
    if (!difference) return "";
    ++version;
    return difference.print();
  }
};

struct PackageState {
  ServerCopy commonHeader, extraInfo;
  // The user of the last filled request; another one makes both documents go out whole.
  uint32_t lastUser = 0;
  // The next request carries it whole.
  bool m_need_full_header = false, m_need_full_extra_info = false;
  Package temporary;
};
PackageState& State() {
  return Engine::FreshState<PackageState>();
}

// The flag is 1 for a difference and 0 for a whole document. Secrets are masked before the text
// reaches the log.
void LogDocument(const char* name, const std::string& text, int32_t flag, int32_t version) {
  if (Debuger::s_logwarning_close) return;
  Debuger::LogWarning("[NetSocketProtocol Package] inc_flag:" + std::to_string(flag) +
                      " version:" + std::to_string(version) + " " + name + ":" + MaskSecrets("", text));
}

}  // namespace

Package& Package::GetTemporary(NetReq& request) {
  // The package keeps its message between calls, so a caller must be done with it, or have encoded
  // it, before the next call.
  Package& package = State().temporary;
  package.ParseNetReq(request);
  return package;
}

void Package::SetSendFullCommonHeader() {
  // The flag stays set until FillCommonHeader has written a whole header, which clears it.
  State().m_need_full_header = true;
}

void Package::SetSendFullExtraInfo() {
  State().m_need_full_extra_info = true;
}

void Package::ClearRequestCaches() {
  // Both copies become null and both versions 0, so the next documents are whole and count from 1
  // again. The last user and the two flags stay as they are.
  State().commonHeader = State().extraInfo = {};
}

void Package::ParseNetReq(NetReq& request) {
  const bool isInit = request.m_command == "init";
  const uint32_t user = isInit ? 0 : static_cast<uint32_t>(BinDatabase::UserId());
  if (!m_request) m_request = std::make_shared<client_netio_protocol::ClientRequest>();
  m_request->set_seq(request.m_seq_num);
  m_request->set_time(static_cast<uint32_t>(TimerManager::GameTime()));
  m_request->set_uid(user);
  m_request->set_login_time(UtilUserData::LoginTime);
  m_request->set_did(GetDeviceId());
  m_request->set_ip(UtilUserData::ip);

  PackageState& state = State();
  // The exchange comes first because || stops at the first true part, and the user must be noted
  // with every request. After user 0, a request of user 7 is a first one; the next of user 7 is
  // not, unless it is "login_get".
  const bool isFirst = user != std::exchange(state.lastUser, user) || user == 0 || request.m_command == "login_get";
  if (isInit) {
    // The player is not known yet.
    m_request->set_extra_info("{}");
    m_request->set_extra_info_inc_flag(0);
    m_request->set_extra_info_version(++state.extraInfo.version);
  } else {
    FillExtraInfo(isFirst || state.m_need_full_extra_info);
  }
  FillCommonHeader(request, isFirst || state.m_need_full_header);

  // A message that is used again already has its entry, which is overwritten. A packet thus
  // carries one request.
  if (m_request->request_list().empty()) m_request->add_request_list();
  client_netio_protocol::RequestData& data = *m_request->mutable_request_list(0);
  data.set_service_type(request.m_service_type);
  data.set_seq(request.m_seq_num);
  data.set_header(request.ToHeaderJson());
  data.set_cmd(request.m_command);
  data.set_request(request.ToRequestJson());
  // This has to follow FillCommonHeader, which clears its flag after a whole header. Set earlier,
  // the flag would be lost, and the request after "init" could carry a mere difference.
  if (isInit) state.m_need_full_header = state.m_need_full_extra_info = true;
}

void Package::FillExtraInfo(bool isWhole) {
  ServerCopy& extraInfo = State().extraInfo;
  const std::string text = UtilUserData::ExtraInfo.value_or("");
  if (text.empty()) {
    extraInfo.json = nullptr;  // the next one is whole, too
    m_request->set_extra_info("{}");
    m_request->set_extra_info_inc_flag(0);
  } else {
    const JSONObject current(text);
    // A difference needs an object on the server's side to apply to; a copy that is null or of
    // another JSON type makes the text go out whole.
    const bool isDifference = JSONObject::IsObject(extraInfo.json) && !isWhole;
    if (isDifference) {
      m_request->set_extra_info(extraInfo.TakeDifference(current));
    } else {
      // The copy may hold this document itself, since it was parsed just now and nobody else
      // changes it.
      extraInfo = {current, extraInfo.version + 1};
      m_request->set_extra_info(current.print());
      State().m_need_full_extra_info = false;
    }
    m_request->set_extra_info_inc_flag(isDifference);
    m_request->set_extra_info_version(extraInfo.version);
  }
  LogDocument("extra_info", m_request->extra_info(), m_request->extra_info_inc_flag(), m_request->extra_info_version());
}

void Package::FillCommonHeader(NetReq& request, bool isWhole) {
  ServerCopy& commonHeader = State().commonHeader;
  const JSONObject current = request.ToCommonHeaderJson();
  // The first header after ClearRequestCaches is whole even when no flag asks for it, because the
  // copy is null then.
  const bool isDifference = commonHeader.json && !isWhole;
  if (isDifference) {
    m_request->set_common_header(commonHeader.TakeDifference(current));
  } else {
    // The request's own document changes with the next request.
    commonHeader = {JSONObject(JSONObject::Type::OBJECT), commonHeader.version + 1};
    commonHeader.json.MergeTotalField(current);
    m_request->set_common_header(commonHeader.json.print());
    State().m_need_full_header = false;
  }
  m_request->set_common_header_inc_flag(isDifference);
  m_request->set_common_header_version(commonHeader.version);
  LogDocument("common_header", m_request->common_header(), isDifference, commonHeader.version);
}
