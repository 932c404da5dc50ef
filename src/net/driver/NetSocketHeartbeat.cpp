/*
 * Queues a heartbeat request once the interval has passed since the last one; the two classes
 * differ only in command, service and request type.
 */
#include "net/driver/NetSocketHeartbeat.h"

#include "net/driver/NetSocketProtocol.h"
#include "net/protocol/client_netio_protocol.pb.h"

using namespace client_netio_protocol;

void NetSocketHeartbeat::Init(float interval) {
  m_interval = interval;
  // Lies so far back that the first check after CanSend is set is due at once.
  m_last_send_time = kNever;
  CanSend = false;
}

void NetSocketHeartbeat::Check(float time, const char* command, int32_t service, int32_t requestType) {
  if (!CanSend || time < m_last_send_time + m_interval) return;
  m_last_send_time = time;
  NetSocketProtocol::AddRequest(std::make_shared<NetReq>(command, service, requestType));
}

void NetSocketHeartbeat::CheckSendHeartBeat(float time) {
  Check(time, "heart_beat", CLIENT__HEARTBEAT_REQ, 10000);
}

void NetSocketPushHeartbeat::CheckSendHeartBeat(float time) {
  Check(time, "heart_beat_push", CLIENT__PUSH_HEARTBEAT_REQ, 10001);
}
