#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "net/transport/Socket.h"

namespace MavoGame {

// One attempt to connect to the frame server, and the connection that comes of it. Its thread resolves, connects and
// then only moves bytes between the socket and two buffers.
//
// That thread keeps this object and touches nothing else: a lookup cannot be cancelled, so the owner calls End and lets
// go.
class BattleLink : public std::enable_shared_from_this<BattleLink> {
 public:
  enum class Status { Connecting, Failed, Connected, Ended };

  BattleLink(std::string host, int32_t port) : m_host(std::move(host)), m_port(port) {}
  void Start();
  void End();

  Status GetStatus() const { return m_status; }
  // Also after its end, as long as received bytes wait.
  bool IsConnected() const;

  bool IsSending() const;
  void Send(std::span<const uint8_t> bytes);
  std::vector<uint8_t> Receive(size_t most);

 private:
  void Run();
  bool Connect();
  void Communicate();
  bool WaitForRoom();
  void Write();
  void Tell(std::string_view text) const;

  const std::string m_host;
  const int32_t m_port;
  Socket m_socket;
  std::atomic<Status> m_status = Status::Connecting;

  mutable std::mutex m_mutex;  // guards the two buffers
  std::deque<uint8_t> m_incoming;
  std::vector<uint8_t> m_outgoing;
  std::condition_variable m_hasRoom;
};

}  // namespace MavoGame
