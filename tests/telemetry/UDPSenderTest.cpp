/*
 * Sends messages through UDPSender to a real loopback socket and compares the datagrams as text.
 * The fixture writes the socket's address into a secrets file and loads it, which is how the
 * sender learns where to send. Messages may be queued before Init, but they leave only after it
 * and one for each step of the world, so the tests alternate Step and Take.
 */
#include "telemetry/UDPSender.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "TelemetryWorld.h"
#include "core/account/UtilUserData.h"
#include "core/bus/Manager.h"
#include "core/cipher/Secrets.h"
#include "core/clocks/TimerManager.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/device/WorkControl.h"
#include "support/Repository.h"

namespace {

// Takes datagrams on the port of the tracking. Each run has an address of loopback of its own.
class Collector {
 public:
  Collector() : m_socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
    const int run = getpid();
    // Keeps runs at the same time from competing for the fixed port. Process 12345 gives 1 + 145
    // and 61, hence 127.146.61.9.
    address = "127." + std::to_string(1 + run % 200) + "." + std::to_string(run / 200 % 250) + ".9";
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(15000);
    inet_pton(AF_INET, address.c_str(), &place.sin_addr);
    EXPECT_EQ(bind(m_socket, reinterpret_cast<sockaddr*>(&place), sizeof(place)), 0);
  }
  ~Collector() { close(m_socket); }
  // The next datagram, or nothing.
  std::string Take() const {
    char text[2000];
    // Without waiting, recv fails when nothing has arrived, and that failure becomes the empty
    // text.
    const ssize_t size = recv(m_socket, text, sizeof(text), MSG_DONTWAIT);
    return size < 0 ? "" : std::string(text, size);
  }

  std::string address;

 private:
  int m_socket;
};

struct UDPTracking : TelemetryWorld {
  UDPTracking() {
    // Work meant for workers is then done by the calling thread, so Take can look right after a
    // step.
    Engine::WorkControl::SetWorkersInline(true);
    world.Write("content/secrets.json", "{\"addresses\":{\"tracking\":\"" + collector.address + "\"}}");
    Secrets::Load(world.folder / "content");
    Engine::Device::current.uniqueId = "device-1";
    Engine::Application::current.version = "1.2.3";
    Manager::MakeManagerObj();
  }
  // The secrets are static and outlive this world, so the repository's own are loaded again for
  // later tests.
  ~UDPTracking() override { Secrets::Load(InRepository("content")); }

  Collector collector;
};

TEST_F(UDPTracking, OneMessageLeavesInAFrame) {
  TimerManager::SetGameTime(1'700'000'000'000);
  UtilUserData::SetUserId(5);
  UDPSender::sendMessage("early");  // keeps the time at which it was queued
  UDPSender::sendMessageOnlyDeviceid("short");
  world.Step();
  UDPSender::Init();
  EXPECT_EQ(collector.Take(), "");
  // The clock moves on between queueing and sending, so the expected ts of 1700000000 can only be
  // the time of queueing, in seconds.
  TimerManager::SetGameTime(1'800'000'000'000);
  world.Step();
  const std::string app = "|appid=" + Const::APP_ID;
  EXPECT_EQ(collector.Take(), "early|did=device-1|ts=1700000000|uid=5|platform=android|advs=1.2.3" + app);
  EXPECT_EQ(collector.Take(), "");
  world.Step();
  EXPECT_EQ(collector.Take(), "short|did=device-1" + app);

  // The join makes sure that the message is queued before the next step.
  std::thread([] { UDPSender::sendMessage("elsewhere"); }).join();
  world.Step();
  EXPECT_EQ(collector.Take(), "elsewhere|did=device-1|ts=1800000000|uid=5|platform=android|advs=1.2.3" + app);
  UtilUserData::SetUserId(0);
}

TEST_F(UDPTracking, AFailureLosesOneMessageAndTheOldestGoWhenTooManyWait) {
  // Of the messages 0 to 1000 the first to arrive is 1, so 0 was dropped and 1000 were kept. One
  // step here and 999 in the loop below empty the queue.
  for (int i = 0; i < 1001; ++i) UDPSender::sendMessageOnlyDeviceid(std::to_string(i));
  UDPSender::Init();
  world.Step();
  EXPECT_TRUE(collector.Take().starts_with("1|"));
  for (int i = 0; i < 999; ++i) {
    world.Step();
    collector.Take();
  }
  // A UDP datagram over IPv4 carries at most 65507 bytes, so this one can't be sent. It uses up
  // one of the two steps, and "next" leaves in the other.
  UDPSender::sendMessageOnlyDeviceid(std::string(70000, 'x'));
  UDPSender::sendMessageOnlyDeviceid("next");
  world.Step(2);
  EXPECT_TRUE(world.log.Has(Engine::LogType::Log, "[Socket]udp send call back, Message too long"));
  EXPECT_TRUE(collector.Take().starts_with("next|"));
}

}  // namespace
