/*
 * Queues text messages and sends them as UDP datagrams from worker threads. Init starts the lookup
 * of the collector and adds the component that calls RealSendMessage each frame. That call takes
 * the oldest message and hands it to a worker, which clears isSending when it is through. The
 * state is shared between threads: the mutex guards the queue, the device id and the client, while
 * the other members are atomic.
 */
#include "telemetry/UDPSender.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <system_error>

#include "base/runtime/Debuger.h"
#include "core/account/UtilUserData.h"
#include "core/bus/Manager.h"
#include "core/cipher/Secrets.h"
#include "core/clocks/TimerManager.h"
#include "core/device/DeviceTexts.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Log.h"
#include "engine/device/Work.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace {

constexpr const char* kPort = "15000";
constexpr size_t kMostMessages = 1000;

// A UDP socket with a fixed destination.
class Client {
 public:
  // Copies the address, because FindCollector frees the list it comes from.
  explicit Client(const addrinfo& address)
      : m_socket(socket(address.ai_family, SOCK_DGRAM | SOCK_CLOEXEC, 0)), m_length(address.ai_addrlen) {
    if (m_socket < 0) throw std::system_error(errno, std::generic_category());
    memcpy(&m_address, address.ai_addr, m_length);
  }
  ~Client() { close(m_socket); }
  Client(const Client&) = delete;
  Client& operator=(const Client&) = delete;

  ssize_t Send(const std::string& message) const {
    const auto* address = reinterpret_cast<const sockaddr*>(&m_address);
    const ssize_t sent = sendto(m_socket, message.data(), message.size(), 0, address, m_length);
    if (sent < 0) throw std::system_error(errno, std::generic_category());
    return sent;
  }

 private:
  int m_socket;
  sockaddr_storage m_address{};
  socklen_t m_length;
};

struct SenderState {
  std::mutex mutex;
  std::deque<std::string> messages;
  std::string deviceId;
  // Shared, so that a worker can finish its send after Init has dropped the client; the socket
  // closes with the last owner.
  std::shared_ptr<const Client> client;  // null until the collector was found

  std::atomic<bool> isSending = false;
  // As they were in the last frame, for messages of other threads.
  std::atomic<int64_t> gameTime = 0;
  std::atomic<int64_t> userId = 0;
};

SenderState& GetState() {
  return Engine::FreshState<SenderState>();
}

void NotePlayer() {
  // Other threads leave the values alone and make do with those that the main thread stored last.
  if (!Engine::IsMainThread()) return;
  GetState().gameTime = TimerManager::GameTime();
  GetState().userId = UtilUserData::NumberOnServer(UtilUserData::GetUserId());
}

const std::string& AppId() {
  static const std::string id = Const::APP_ID;
  return id;
}

// Runs on a worker because getaddrinfo may block for long. If it fails, the client stays null and
// messages wait; only another Init tries again.
void FindCollector(const std::string& host) {
  addrinfo wanted{};
  wanted.ai_socktype = SOCK_DGRAM;
  addrinfo* found = nullptr;
  if (const int error = getaddrinfo(host.c_str(), kPort, &wanted, &found)) {
    Debuger::Log(std::string("[Socket]udp get host:") + gai_strerror(error));
    return;
  }
  const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> addresses(found, &freeaddrinfo);
  try {
    // Uses the first address found. The socket is opened before the lock is taken, so other
    // threads don't wait for it.
    auto client = std::make_shared<const Client>(*found);
    Engine::Log::Info("[UDPSender]host suc");
    std::lock_guard lock(GetState().mutex);
    GetState().client = std::move(client);
  } catch (const std::exception& error) {
    Debuger::Log(std::string("[Socket]udp get host:") + error.what());
  }
}

void Send(const Client& client, const std::string& message) {
  try {
    Debuger::Log("[UDPSender]number of bytes sent:" + std::to_string(client.Send(message)));
  } catch (const std::exception& error) {
    Debuger::Log(std::string("[Socket]udp send call back, ") + error.what());
  }
  // Reached after a failure as well, since the errors are caught above. Otherwise one failed send
  // would hold up the queue for good. The failed message is not queued again.
  GetState().isSending = false;
}

// The fields that follow are "|name=value".
void Queue(std::string_view message, const std::string& fields) {
  SenderState& state = GetState();
  std::lock_guard lock(state.mutex);
  // Messages may be queued before Init has set the id.
  if (state.deviceId.empty()) state.deviceId = GetDeviceId();
  // The message "start" from device "d1" without further fields becomes "start|did=d1|appid=" and
  // the app's id.
  state.messages.push_back(std::string(message) + "|did=" + state.deviceId + fields + "|appid=" + AppId());
  if (state.messages.size() > kMostMessages) state.messages.pop_front();
}

}  // namespace

void UDPSender::Init() {
  const std::string host = Secrets::Get("addresses.tracking");
  Engine::Log::Info("[UDPSender]init");  // the collector's address is kept out of the log
  {
    std::lock_guard lock(GetState().mutex);
    GetState().deviceId = GetDeviceId();
    // Without a client nothing leaves until the new lookup has succeeded; the queued messages are
    // kept.
    GetState().client.reset();
  }
  Engine::RunOnWorker([host] { FindCollector(host); });
  Manager::GetManagerObj()->Add<UDPSenderHelper>();
}

void UDPSender::sendMessage(std::string_view message) {
  NotePlayer();
  const SenderState& state = GetState();
  // Time and player are fixed when the message is queued, not when it leaves.
  Queue(message, "|ts=" + std::to_string(state.gameTime) + "|uid=" + std::to_string(state.userId) +
                     "|platform=" + GetPlatform() + "|advs=" + Engine::Application::current.version);
}

void UDPSender::sendMessageOnlyDeviceid(std::string_view message) {
  Queue(message, "");
}

void UDPSender::RealSendMessage() {
  NotePlayer();
  SenderState& state = GetState();
  std::string message;
  std::shared_ptr<const Client> client;
  {
    std::lock_guard lock(state.mutex);
    // Checked before anything is taken, so a message that can't leave yet keeps its place.
    if (state.messages.empty() || state.isSending || !state.client) return;
    client = state.client;
    message = std::move(state.messages.front());
    state.messages.pop_front();
  }
  // Set before the worker starts. Set afterwards, it could overwrite the worker's false, and
  // nothing would be sent any more.
  state.isSending = true;
  Debuger::Log("[UDPSender]sending:" + message);
  // The worker gets its own copies of client and message, as this function returns before the send
  // is done.
  Engine::RunOnWorker([client, message] { Send(*client, message); });
}
