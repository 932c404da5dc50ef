/*
 * Wraps a non-blocking TCP socket together with an eventfd, so that one thread can sleep in poll
 * while others interrupt it. Open creates the socket, Connect finishes the handshake within a time
 * limit, and then Wait alternates with Read and Write. End sets a flag that Wait checks before and
 * after its poll; nothing clears it, so reopening doesn't revive an ended socket.
 */
#include "net/transport/Socket.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <map>
#include <memory>
#include <mutex>

#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace {

[[noreturn]] void Fail(int error) {
  throw Engine::InputOutputError(std::strerror(error));
}

void Check(int result) {
  if (result < 0) Fail(errno);
}

// Consulted before the system's resolver. The mutex is needed because hosts are resolved away from
// the main thread.
struct MadeUpHosts {
  std::mutex mutex;
  std::map<std::string, std::vector<HostAddress>> addresses;

  void ResetForTests() {
    const std::scoped_lock lock(mutex);
    addresses.clear();
  }
};
MadeUpHosts& Hosts() {
  return Engine::FreshState<MadeUpHosts>();
}

using AddressList = std::unique_ptr<addrinfo, decltype(&freeaddrinfo)>;

// The deleter frees the list even when a caller throws. Without SOCK_STREAM the system could list
// the same address once per socket type.
AddressList Look(const std::string& host, const char* port, int flags) {
  addrinfo wanted{};
  wanted.ai_flags = flags;
  wanted.ai_family = AF_UNSPEC;
  wanted.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  const int error = getaddrinfo(host.c_str(), port, &wanted, &found);
  // These codes are not errno values, so Fail would give the wrong text.
  if (error != 0) throw Engine::InputOutputError(gai_strerror(error));
  return {found, &freeaddrinfo};
}

}  // namespace

void SetAddresses(const std::string& host, std::vector<HostAddress> addresses) {
  const std::scoped_lock lock(Hosts().mutex);
  Hosts().addresses[host] = std::move(addresses);
}

std::vector<HostAddress> ResolveHost(const std::string& host) {
  {
    // The lock ends with this block, so that a slow lookup below doesn't hold up other threads.
    const std::scoped_lock lock(Hosts().mutex);
    const auto madeUp = Hosts().addresses.find(host);
    if (madeUp != Hosts().addresses.end()) return madeUp->second;
  }
  const AddressList list = Look(host, nullptr, 0);
  std::vector<HostAddress> addresses;
  for (const addrinfo* entry = list.get(); entry; entry = entry->ai_next) {
    char text[NI_MAXHOST];
    if (entry->ai_family != AF_INET && entry->ai_family != AF_INET6) continue;
    // Numeric form only, which avoids a reverse lookup. An entry that can't be written as text is
    // skipped, so the result may be empty.
    if (getnameinfo(entry->ai_addr, entry->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) != 0) continue;
    addresses.push_back({text, entry->ai_family == AF_INET});
  }
  return addresses;
}

Socket::Socket() : m_waker(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}

Socket::~Socket() {
  Close();
  if (m_waker >= 0) close(m_waker);
}

void Socket::Open(const HostAddress& address, const Options& options) {
  Close();
  // The constructor doesn't throw when eventfd fails; the -1 it leaves is reported here.
  if (m_waker < 0) Fail(EMFILE);
  m_address = address.text;
  m_socket = socket(address.isIPv4 ? AF_INET : AF_INET6, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  Check(m_socket);
  const struct {
    int level, name, value;
  } settings[] = {{IPPROTO_TCP, TCP_NODELAY, 1},
                  {SOL_SOCKET, SO_RCVBUF, options.receiveBufferSize},
                  {SOL_SOCKET, SO_SNDBUF, options.sendBufferSize},
                  {IPPROTO_TCP, TCP_USER_TIMEOUT, options.sendTimeout}};
  for (const auto& [level, name, value] : settings) {
    // An option of 0 leaves the system's setting alone. Buffer sizes have to be set before
    // connecting, because the TCP window scale is agreed in the handshake.
    if (value > 0) Check(setsockopt(m_socket, level, name, &value, sizeof value));
  }
}

void Socket::Close() {
  if (m_socket >= 0) close(m_socket);
  // Open and the destructor call Close again; without the -1 they would close a number that may by
  // then belong to another descriptor.
  m_socket = -1;
}

bool Socket::Connect(int32_t port, int32_t milliseconds) {
  if (port < 1 || port > 65535) Fail(EINVAL);
  const AddressList list = Look(m_address, std::to_string(port).c_str(), AI_NUMERICHOST | AI_NUMERICSERV);
  // On a non-blocking socket EINPROGRESS is the normal answer: the handshake goes on while Wait
  // sleeps.
  if (connect(m_socket, list->ai_addr, list->ai_addrlen) != 0 && errno != EINPROGRESS) Fail(errno);
  if (!Wait(ToReadAndWrite, milliseconds).canWrite) return false;
  int error = 0;
  socklen_t size = sizeof error;
  // A refused connection also counts as writable, so only SO_ERROR tells success from failure.
  Check(getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &size));
  if (error != 0) Fail(error);
  return true;
}

Socket::Ready Socket::Wait(Wish wish, int32_t milliseconds) {
  if (m_isEnded) return {};
  const short events = static_cast<short>((wish & ToRead ? POLLIN : 0) | (wish & ToWrite ? POLLOUT : 0));
  // The waker is watched under every wish. With ToBeWoken no socket events are requested, but poll
  // still reports errors and hang-ups.
  pollfd watched[] = {{m_waker, POLLIN, 0}, {m_socket, events, 0}};
  // An interrupted wait counts as a timeout.
  if (poll(watched, std::size(watched), milliseconds) <= 0) return {};
  uint64_t count;
  // Reading sets the counter back to 0, so several wakes merge into one. Left unread, it would
  // make each later poll return at once.
  if (watched[0].revents) static_cast<void>(!read(m_waker, &count, sizeof count));
  if (m_isEnded) return {};
  const short found = watched[1].revents;
  // Errors and hang-ups set both flags, so that the next Read or Write meets the failure: POLLHUP
  // alone gives canRead and canWrite, POLLOUT alone only canWrite.
  return {(found & ~POLLOUT) != 0, (found & (POLLOUT | POLLERR | POLLHUP)) != 0};
}

std::optional<size_t> Socket::Read(std::span<uint8_t> buffer) {
  const ssize_t count = recv(m_socket, buffer.data(), buffer.size(), 0);
  if (count >= 0) return count;
  if (errno == EAGAIN || errno == EINTR) return std::nullopt;
  Fail(errno);
}

size_t Socket::Write(std::span<const uint8_t> bytes) {
  // Without MSG_NOSIGNAL, writing to a connection that the peer has closed would raise SIGPIPE,
  // which by default ends the process.
  const ssize_t count = send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
  if (count >= 0) return count;
  if (errno == EAGAIN || errno == EINTR) return 0;
  Fail(errno);
}

void Socket::Wake() {
  const uint64_t one = 1;
  // The result can be ignored: when the counter is too full to add to, the waker is readable
  // anyway.
  static_cast<void>(!write(m_waker, &one, sizeof one));
}

void Socket::End() {
  // The flag comes first; otherwise the thread could wake, find it unset and go back to sleep.
  m_isEnded = true;
  Wake();
}

bool Socket::HasData() const {
  int count = 0;
  return ioctl(m_socket, FIONREAD, &count) == 0 && count > 0;
}
