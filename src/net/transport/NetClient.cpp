/*
 * Keeps the connections by number, passes their events on to the client's own callbacks, and runs
 * timers. CreateConnection ties a connection to the client; from then on Update lets each one
 * deliver what has come and checks the timers afterwards. m_attempts counts the attempts to
 * connect since the last packet, and decides which events and log lines are tracked. There are no
 * locks, so all calls belong on one thread.
 */
#include "net/transport/NetClient.h"

#include <algorithm>
#include <bit>

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Format.h"
#include "net/transport/TCPConnection.h"
#include "net/transport/TrackNet.h"

namespace {

// The duration of timers without an end. Floats just below this value are 128 apart, so
// subtracting a frame's time of less than 64 seconds rounds back to the same number, and the
// duration never runs out.
constexpr float kForever = 2147483648.0f;

}  // namespace

// ---- Connections ----

bool NetClient::CreateConnection(EConnType type, int32_t id) {
  if (type != EConnType::TCP || m_connDict.Contains(id)) return false;
  using Connection = std::shared_ptr<TCPConnection>;
  const auto connection = std::make_shared<TCPConnection>(id);
  connection->onConnected = {this, [this](const Connection& connection) {
                               Track("OnConnected", *connection);
                               onConnected(connection->Id);
                             }};
  connection->onDisconnected = {this, [this](const Connection& connection) {
                                  Track("OnDisconnected", *connection);
                                  onDisconnected(connection->Id);
                                }};
  connection->onReceived = {this, [this](const Connection& connection, std::shared_ptr<NetPacket> packet) {
                              // The count is reset before the owner's callback runs, so that a
                              // Connect made in there counts as attempt 1 and isn't wiped
                              // afterwards.
                              NotePacket(connection->Id);
                              onReceived(connection->Id, std::move(packet));
                            }};
  connection->onLog = {this, [this](const Connection& connection, const std::string& line) {
                         if (IsTracked(connection->Id)) TrackNet(line);
                       }};
  m_connDict.Add(id, connection);
  return true;
}

bool NetClient::IsTracked(int32_t id) const {
  const uint32_t* attempts = m_attempts.Find(id);
  // 0 needs its own test, as it has no bit set: after a packet the connection is tracked again
  // until attempts pile up.
  return !attempts || *attempts == 0 || std::has_single_bit(*attempts);
}

void NetClient::NoteAttempt(int32_t id) {
  const uint32_t attempt = ++m_attempts[id];
  if (attempt < 4 || !IsTracked(id)) return;
  // Attempt 8 reports 8 / 2 - 1 = 3 silent ones: 5, 6 and 7. Attempts 1 and 2 have none before
  // them, and 3 is itself silent, so the first such line comes at 4.
  TrackNet(id, Engine::Format("[NET_TRACK]: attempt {0} to connect, after {1} that failed without a line", attempt,
                              attempt / 2 - 1));
}

void NetClient::NotePacket(int32_t id) {
  // Only a packet resets the count, not the connection alone: a server that accepts and then drops
  // the game without a word keeps it growing. Attempts 1 and 2 were tracked as they happened and
  // need no summary.
  const uint32_t attempts = std::exchange(m_attempts[id], 0);
  if (attempts > 2) TrackNet(id, Engine::Format("[NET_TRACK]: connected at attempt {0}", attempts));
}

void NetClient::Track(const char* event, const TCPConnection& connection) const {
  if (!IsTracked(connection.Id)) return;
  const std::string type = Engine::NameOf(connection.Type);
  TrackNet(connection.Id,
           Engine::Format("[NET_TRACK]: NetSocketProtocol.{0}, Id=[{1}], Type=[{2}], Host=[{3}], Port=[{4}]", event,
                          connection.Id, type, connection.Host, connection.Port));
}

BaseConnection* NetClient::Find(int32_t id) const {
  const auto* connection = m_connDict.Find(id);
  return connection ? connection->get() : nullptr;
}

bool NetClient::Connect(int32_t id, const std::string& host, int32_t port) {
  BaseConnection* connection = Find(id);
  // Only an attempt that has really begun is counted.
  if (!connection || !connection->Connect(host, port)) return false;
  NoteAttempt(id);
  return true;
}

bool NetClient::IsConnected(int32_t id) const {
  const BaseConnection* connection = Find(id);
  return connection && connection->IsConnected();
}

bool NetClient::Send(int32_t id, std::shared_ptr<NetPacket> packet) {
  BaseConnection* connection = Find(id);
  return connection && connection->Send(std::move(packet));
}

std::shared_ptr<NetPacket> NetClient::NewPacket(int32_t id) {
  // A dynamic_cast of null gives null, so an unknown number and another kind of connection end
  // alike.
  auto* connection = dynamic_cast<TCPConnection*>(Find(id));
  return connection ? connection->NewPacket() : nullptr;
}

bool NetClient::GetHostAndPort(int32_t id, std::string& host, int32_t& port) const {
  const BaseConnection* connection = Find(id);
  // Both outputs are overwritten even without such a connection: with an empty host and port 0.
  host = connection ? connection->Host : "";
  port = GetPort(id);
  return connection;
}

int32_t NetClient::GetPort(int32_t id) const {
  const BaseConnection* connection = Find(id);
  return connection ? connection->Port : 0;
}

void NetClient::DisconnectAll() {
  for (const auto& [id, connection] : m_connDict) connection->Disconnect();
  m_waitEvents.clear();
}

void NetClient::Cleanup() {
  DisconnectAll();
  m_connDict.Clear();
  // A connection created later under an old number is thus tracked from its first attempt.
  m_attempts.Clear();
}

// ---- Timers ----

void NetClient::WaitTime(float seconds, Engine::Callback<void()> callback, const std::string& tag) {
  // Interval 0 has the timer checked in each frame, so it is due in the first frame that uses up
  // its duration.
  Wait({0, seconds, {}, std::move(callback), tag});
}

void NetClient::WaitUntil(float interval, Engine::Callback<bool()> condition, Engine::Callback<void()> callback,
                          const std::string& tag) {
  Wait({std::max(0.0f, interval), kForever, std::move(condition), std::move(callback), tag});
}

void NetClient::Wait(WaitEnent timer) {
  // A replaced timer keeps its place in the list but starts anew, with its full duration and a
  // ticker of 0.
  const auto same = std::ranges::find_if(
      m_waitEvents, [&](const auto& running) { return !timer.tag.empty() && running->tag == timer.tag; });
  if (same != m_waitEvents.end()) {
    **same = std::move(timer);
  } else {
    m_waitEvents.push_back(std::make_shared<WaitEnent>(std::move(timer)));
  }
}

void NetClient::CheckTimers() {
  const float delta = Engine::Clock::UnscaledDelta();
  for (size_t place = 0; place < m_waitEvents.size();) {
    // A copy of the pointer, because the condition may empty the list while the timer is still in
    // use.
    const std::shared_ptr<WaitEnent> timer = m_waitEvents[place];
    timer->ticker += delta;
    timer->duration -= delta;
    bool isDue = false;
    if (timer->ticker >= timer->interval) {
      // Starts from 0 and drops the excess: with an interval of 0.5 and frames of 0.2 seconds the
      // checks come after about 0.6 and 1.2 seconds.
      timer->ticker = 0;
      Engine::Guarded([&] { isDue = timer->duration <= 0 || timer->condition(); });
    }
    // A condition or callback may have changed the list.
    const auto now = std::ranges::find(m_waitEvents, timer);
    // The timer was cancelled during its own check, as by DisconnectAll, so its callback must not
    // run. `place` stays, since the list may hold new timers by now.
    if (now == m_waitEvents.end()) continue;
    place = now - m_waitEvents.begin();
    if (!isDue) {
      ++place;
      continue;
    }
    // Removed before the callback runs. A callback that waits again under the same tag thus adds a
    // new timer, instead of refilling this one just before its removal.
    m_waitEvents.erase(now);
    Engine::Guarded([&] { timer->callback(); });
  }
}

bool NetClient::HasUnread() const {
  return std::ranges::any_of(m_connDict, [](const auto& entry) { return entry.value->HasUnread(); });
}

void NetClient::Update() {
  for (const auto& connection : m_connDict.Values()) {
    // A callback of an earlier connection may have called Cleanup, and even created a new
    // connection under this number. Comparing the pointers skips one that is no longer registered.
    if (Find(connection->Id) == connection.get()) connection->Update();
  }
  // After the connections, so that the conditions see what this frame has delivered.
  CheckTimers();
}
