/*
 * Runs one connection to the frame server on a thread of its own. Run connects, then Communicate
 * loops: wait for room, write what is outgoing, read what has come. The game's side only touches
 * the two buffers through Send and Receive, under one mutex. The status goes from Connecting to
 * Failed, or to Connected and then Ended; a link is not started again.
 */
#include "fightgame/client/connection/BattleLink.h"

#include <array>
#include <system_error>
#include <thread>

#include "engine/device/Log.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "fightgame/sim/stage/Enumerations.h"

namespace MavoGame {
namespace {

// Beyond it the socket is not read, so a server cannot fill the memory faster than the game parses.
constexpr size_t kMostIncoming = 1 << 16;

}  // namespace

void BattleLink::Start() {
  try {
    // The thread holds a shared pointer, so the object lives until Run returns even if the owner
    // has let go. The link must therefore already be owned by a shared_ptr.
    std::thread([self = shared_from_this()] { self->Run(); }).detach();
  } catch (const std::system_error& error) {
    Tell(std::string("战斗网络-客户端本地：连接异常:") + error.what());
    m_status = Status::Failed;
  }
}

void BattleLink::End() {
  // The socket is ended first, so that the woken WaitForRoom finds IsEnded true.
  m_socket.End();
  m_hasRoom.notify_one();
}

bool BattleLink::IsConnected() const {
  const std::scoped_lock lock(m_mutex);
  return m_status == Status::Connected || !m_incoming.empty();
}

bool BattleLink::IsSending() const {
  const std::scoped_lock lock(m_mutex);
  return !m_outgoing.empty();
}

void BattleLink::Send(std::span<const uint8_t> bytes) {
  const std::scoped_lock lock(m_mutex);
  m_outgoing.insert(m_outgoing.end(), bytes.begin(), bytes.end());
  // The thread may be waiting only for something to read, so it has to be woken to write.
  m_socket.Wake();
}

std::vector<uint8_t> BattleLink::Receive(size_t most) {
  const std::scoped_lock lock(m_mutex);
  // Asking for 4096 with 100 bytes waiting takes 100; an empty buffer gives an empty result.
  const auto end = m_incoming.begin() + std::min(most, m_incoming.size());
  std::vector<uint8_t> bytes(m_incoming.begin(), end);
  m_incoming.erase(m_incoming.begin(), end);
  m_hasRoom.notify_one();
  return bytes;
}

void BattleLink::Tell(std::string_view text) const {
  if (!m_socket.IsEnded()) Engine::Log::Info(text);
}

void BattleLink::Run() {
  const bool isConnected = Connect();
  if (isConnected) {
    m_status = Status::Connected;
    try {
      Communicate();
    } catch (const Engine::Error& error) {
      if (!m_socket.IsEnded()) Engine::Log::Warning(error.Message());
    }
  }
  m_socket.Close();
  // Failed means the connection never came about, Ended that it did and is over.
  m_status = isConnected ? Status::Ended : Status::Failed;
}

bool BattleLink::Connect() {
  const std::string place = Engine::Format("客户端本地，连接异常, ip:{0} port:{1}", m_host, m_port);
  std::vector<HostAddress> addresses;
  try {
    addresses = ResolveHost(m_host);
  } catch (const Engine::Error& error) {
    Tell(place + " " + error.Message());
    return false;
  }
  if (addresses.empty()) {
    Tell("战斗网络-" + place);
    return false;
  }
  Tell(addresses[0].isIPv4 ? "Connect InterNetworkV4" : "Connect InterNetworkV6");
  std::string failure = "timed out";
  try {
    // Only the first resolved address is tried.
    m_socket.Open(addresses[0], {.sendTimeout = EGameFSP::serverTimeout});
    if (m_socket.Connect(m_port, EGameFSP::serverTimeout)) {
      Tell("战斗网络-连接成功");
      return true;
    }
  } catch (const Engine::Error& error) {
    failure = error.Message();
  }
  Tell("战斗网络-客户端本地：连接异常:" + failure);
  return false;
}

void BattleLink::Communicate() {
  std::array<uint8_t, 8192> piece;
  while (!m_socket.IsEnded()) {
    const bool hasRoom = WaitForRoom();
    Write();
    // Without room the loop starts again without reading, but Write has already had its turn.
    if (!hasRoom || !m_socket.Wait(IsSending() ? Socket::ToReadAndWrite : Socket::ToRead).canRead) continue;
    const std::optional<size_t> count = m_socket.Read(piece);
    // Zero bytes mean the other side has closed. An empty optional is not equal to zero and
    // appends nothing below.
    if (count == size_t{0}) return;
    const std::scoped_lock lock(m_mutex);
    m_incoming.insert(m_incoming.end(), piece.begin(), piece.begin() + count.value_or(0));
  }
}

// Gives up after a fixed step, so that sending goes on meanwhile.
bool BattleLink::WaitForRoom() {
  std::unique_lock lock(m_mutex);
  return m_hasRoom.wait_for(lock, std::chrono::milliseconds(kFrameMs),
                            [this] { return m_incoming.size() < kMostIncoming || m_socket.IsEnded(); });
}

void BattleLink::Write() {
  std::unique_lock lock(m_mutex);
  if (m_outgoing.empty()) return;
  try {
    // The socket may take only part of the buffer; the rest stays in front for the next pass.
    m_outgoing.erase(m_outgoing.begin(), m_outgoing.begin() + m_socket.Write(m_outgoing));
  } catch (const Engine::Error& error) {
    // Reading goes on: what the server sent before the connection broke is still to be applied.
    m_outgoing.clear();
    lock.unlock();
    if (!m_socket.IsEnded()) Engine::Log::Error(error.Message());
  }
}

}  // namespace MavoGame
