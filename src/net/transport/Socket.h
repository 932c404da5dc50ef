#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// An address of a host as a text: "127.0.0.1", "::1".
struct HostAddress {
  std::string text;
  bool isIPv4 = true;
};

// All addresses of a host, in the system's order. May take long, and cannot be cancelled: never call it on the main
// thread. Throws InputOutputError.
std::vector<HostAddress> ResolveHost(const std::string& host);
// For tests: the addresses of a host that the system doesn't know.
void SetAddresses(const std::string& host, std::vector<HostAddress> addresses);

// A TCP connection for one thread, which waits in it. Other threads may only wake that thread or end the socket, which
// ends all its waiting for good. What fails throws InputOutputError with the system's text.
//
//   Socket socket;
//   socket.Open(address, {});
//   if (!socket.Connect(port, 5000)) return;  // not in time, or ended
//   socket.Write(request);
//   while (!socket.IsEnded()) {
//     if (socket.Wait(Socket::ToRead).canRead) ...
//   }
class Socket {
 public:
  struct Options {
    int32_t receiveBufferSize = 0;  // 0 is the system's own
    int32_t sendBufferSize = 0;
    int32_t sendTimeout = 0;  // milliseconds that sent bytes may stay unacknowledged
  };
  enum Wish : uint8_t { ToBeWoken = 0, ToRead = 1, ToWrite = 2, ToReadAndWrite = 3 };
  static Wish WishTo(bool read, bool write) { return static_cast<Wish>((read ? ToRead : 0) | (write ? ToWrite : 0)); }
  struct Ready {
    bool canRead = false;  // also true when the connection is broken
    bool canWrite = false;
  };

  Socket();
  ~Socket();
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  void Open(const HostAddress& address, const Options& options);
  void Close();
  // False when it takes longer, or the socket was ended. A negative time is no limit, here and below.
  bool Connect(int32_t port, int32_t milliseconds);
  // Returns as soon as something can be done, the time is over, or somebody woke the thread.
  Ready Wait(Wish wish, int32_t milliseconds = -1);
  // The number of bytes read, 0 at the end of the stream; nothing when no data is available yet.
  std::optional<size_t> Read(std::span<uint8_t> buffer);
  // How much of it the system took, which may be nothing.
  size_t Write(std::span<const uint8_t> bytes);

  // For other threads.
  void Wake();
  void End();
  bool IsEnded() const { return m_isEnded; }
  // Whether bytes wait to be read. Not while the socket is being opened or closed.
  bool HasData() const;

 private:
  int m_socket = -1;
  int m_waker;
  std::atomic<bool> m_isEnded = false;
  std::string m_address;
};
