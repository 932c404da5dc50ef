/*
 * Gives each request its number, its times and its service, and later settles how it ended. The
 * constructors do the first part; until the answer comes, other code changes the status fields of
 * the same object. SetIsDone then runs the callbacks and logs the durations, while the listeners
 * hear of it from Finish, a separate call. StartAfresh clears the outcome so that the same object
 * can go through all this again.
 */
#include "net/protocol/NetReq.h"

#include <cmath>

#include "core/clocks/TimerManager.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "net/protocol/client_netio_protocol.pb.h"
#include "telemetry/MonitorLogManager.h"

using namespace client_netio_protocol;

namespace {

constexpr int32_t kLastNumber = 10'000'000;

int32_t NextNumber() {
  struct State {
    int32_t lastNumber = 0;
  };
  int32_t& number = Engine::FreshState<State>().lastNumber;
  // The first number is 1. After 10'000'000 comes 0 and then 1 again, so a number returns after
  // 10'000'001 requests.
  number = number < kLastNumber ? number + 1 : 0;
  return number;
}

// The service of a command that goes to the game server itself.
PackageType ServiceOf(std::string_view command) {
  struct Special {
    std::string_view command;
    PackageType service;
    bool needsUser = false;  // only for a user whom the server doesn't know yet
  };
  static constexpr Special kSpecials[] = {
      {"guide_finish", CLIENT__CREATE_NEW_PLAYER_REQ},
      {"heart_beat", CLIENT__HEARTBEAT_REQ},
      {"login_get", CLIENT__CREATE_NEW_PLAYER_REQ, true},
      {"operate_log", CLIENT__CREATE_NEW_PLAYER_REQ, true},
      {"login", CLIENT__ACCOUNT_REQ},
      {"register", CLIENT__ACCOUNT_REQ},
      {"forget_passwd", CLIENT__ACCOUNT_REQ},
      {"change_passwd", CLIENT__ACCOUNT_REQ},
      {"check_account_status", CLIENT__ACCOUNT_REQ},
  };
  for (const Special& special : kSpecials) {
    // With user 0, "login_get" becomes CLIENT__CREATE_NEW_PLAYER_REQ. With user 5 its row is
    // passed over, no other row matches, and it ends as CLIENT__COMMAND_REQ.
    if (special.command == command && !(special.needsUser && BinDatabase::UserId() != 0)) return special.service;
  }
  return CLIENT__COMMAND_REQ;
}

}  // namespace

// The priority is looked up once, here: a command that joins the set later doesn't change requests
// already made. The lookup reads m_command after the move, which works because m_command is
// declared before m_is_low_priority.
NetReq::NetReq(std::string command, int32_t service_type, int32_t request_type)
    : m_command(std::move(command)),
      m_request_type(request_type),
      m_seq_num(NextNumber()),
      m_is_low_priority(m_low_priority_command_set.contains(m_command)),
      m_add_time(TimerManager::AccUnixTime()),
      m_addedAt(Engine::Clock::PreciseRealTime()),
      m_service_type(service_type),
      m_is_socket(true) {}

NetReq::NetReq(std::string host, std::string command, int32_t request_type)
    : m_host(std::move(host)),
      m_command(std::move(command)),
      m_request_type(request_type),
      m_seq_num(NextNumber()),
      m_add_time(TimerManager::AccUnixTime()),
      m_addedAt(Engine::Clock::PreciseRealTime()) {
  const std::pair<const std::string&, PackageType> services[] = {{Const::s_server_url, ServiceOf(m_command)},
                                                                 {Const::m_rank_url, CLIENT__RANK_REQ},
                                                                 {Const::s_chat_url, CLIENT__NEW_CHAT_REQ},
                                                                 {Const::s_static_url, CLIENT__LOGIN_REQ},
                                                                 {Const::s_iap_url, CLIENT__COMMAND_REQ}};
  for (const auto& [address, service] : services) {
    // The first equal address wins. A host that equals none of them leaves the service at 2003 and
    // m_is_socket false.
    if (m_host != address) continue;
    m_service_type = service;
    m_is_socket = true;
    break;
  }
}

// The number, the parameters, the callbacks and the noted times stay, so a request sent again has
// the same m_seq_num.
void NetReq::StartAfresh() {
  m_status = 0;
  m_err_code = 0;
  m_err_msg.reset();
  m_socket_response_list.clear();
  m_received_tables.clear();
  m_time_cost = 0;
  m_isDone = m_is_time_out = false;
}

void NetReq::SetIsDone(bool isDone) {
  // Keeps the request alive even when a callback drops the last other reference. It throws when no
  // shared_ptr holds the request.
  const std::shared_ptr<NetReq> self = shared_from_this();
  m_isDone = isDone;
  // The first callback may change how the request ended, and either may take it back.
  if (m_isDone && m_err_code == 0) Engine::Guarded([&] { m_suc_callback(self); });
  // Both fields are read again here. When the success callback sets m_err_code from 0 to 7, this
  // one runs as well; the reverse doesn't happen, because success was tested before.
  if (m_isDone && m_err_code != 0) Engine::Guarded([&] { m_fail_callback(self); });
  // A request that a callback has taken back is not logged, for it has not ended.
  if (!m_isDone) return;
  // Seconds become whole milliseconds: 0.2504 s gives 250.
  const auto since = [](double moment) { return std::llround((Engine::Clock::PreciseRealTime() - moment) * 1000); };
  const Engine::Value values[] = {
      m_command,       m_seq_num, TimerManager::UnixTime(), TimerManager::GameTime(), since(m_addedAt),
      since(m_sentAt), m_err_code};
  MonitorLogManager::RecordLog(m_is_time_out ? MonitorLogType::ReqTimedOut : MonitorLogType::NetRspSpd, values);
}

void NetReq::Finish() {
  Engine::TellAll(onFinished, shared_from_this());
}
