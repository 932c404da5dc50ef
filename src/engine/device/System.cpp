// What the program learns from the system it runs on, and hands to it.

#include <nettle/sha2.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <iterator>
#include <sstream>
#include <thread>

#include "engine/device/ApplicationControl.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/device/Programs.h"
#include "engine/device/Work.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

// A file of the system, or nothing.
std::string TextOf(const std::string& path) {
  try {
    return Files::ReadText(path);
  } catch (const Error&) {
    return {};
  }
}
// None where the program may not look.
std::vector<std::string> FoldersIn(const std::string& path) {
  try {
    return Files::FolderExists(path) ? Files::ListFolders(path) : std::vector<std::string>();
  } catch (const Error&) {
    return {};
  }
}
std::string FirstLine(const std::string& path) {
  const std::string text = TextOf(path);
  return text.substr(0, text.find('\n'));
}

// The value of "name   : value" in /proc/cpuinfo and /proc/meminfo.
std::string ValueOf(std::string_view text, std::string_view name) {
  size_t start = text.find(name);
  if (start == text.npos) return {};
  start = text.find_first_not_of(" \t:", start + name.size());
  return std::string(text.substr(start, text.find('\n', start) - start));
}

// The same on each start, and different for each application: the machine id itself must not be exposed.
std::string UniqueId(const std::string& packageId) {
  const std::string source = packageId + FirstLine("/etc/machine-id");
  std::array<uint8_t, SHA256_DIGEST_SIZE> digest;
  sha256_ctx context;
  sha256_init(&context);
  sha256_update(&context, source.size(), reinterpret_cast<const uint8_t*>(source.data()));
  sha256_digest(&context, digest.size(), digest.data());
  return ToHexadecimal({digest.data(), 16});
}

void ReadProcessor(Device& device) {
  const std::string cpu = Files::ReadText("/proc/cpuinfo");
  device.processor = ValueOf(cpu, "model name");
  device.processorCount = std::max(1u, std::thread::hardware_concurrency());
  const std::string most = FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");  // in kHz
  const double megahertz =
      most.empty() ? ReadDouble(ValueOf(cpu, "cpu MHz")).value_or(0) : std::atof(most.c_str()) / 1000;
  device.processorFrequency = ToInteger(megahertz);
}

// A card without memory of its own uses the computer's, of which Linux lends it half. Not every driver tells what a
// card has itself.
int32_t GraphicsMemorySize(int32_t memorySize) {
  const std::string cards = "/sys/class/drm";
  int64_t most = memorySize / 2;
  for (const std::string& name : FoldersIn(cards)) {
    const auto bytes = ReadInt64(FirstLine(cards + "/" + name + "/device/mem_info_vram_total"));
    most = std::max(most, bytes.value_or(0) / (1 << 20));
  }
  return static_cast<int32_t>(most);
}

// What changes while the program runs.
struct Surroundings {
  float batteryLevel = 1;
  BatteryStatus batteryStatus = BatteryStatus::None;
  Reachability reachability = Reachability::None;

  static Surroundings Read();
  void Tell() const {
    Device::current.batteryLevel = batteryLevel;
    Device::current.batteryStatus = batteryStatus;
    Application::current.reachability = reachability;
  }
};

void ReadBattery(Surroundings& now) {
  constexpr std::pair<std::string_view, BatteryStatus> kNames[] = {{"Charging", BatteryStatus::Charging},
                                                                   {"Discharging", BatteryStatus::Discharging},
                                                                   {"Not charging", BatteryStatus::NotCharging},
                                                                   {"Full", BatteryStatus::Full}};
  const std::string supplies = "/sys/class/power_supply";
  for (const std::string& name : FoldersIn(supplies)) {
    const std::string supply = supplies + "/" + name;
    const auto percent = ReadInt32(FirstLine(supply + "/capacity"));
    if (FirstLine(supply + "/type") != "Battery" || !percent) continue;
    now.batteryLevel = *percent / 100.0f;
    const std::string status = FirstLine(supply + "/status");
    for (const auto& [text, value] : kNames) {
      if (text == status) now.batteryStatus = value;
    }
    return;
  }
}

// The interfaces of the default routes, which lead to the internet.
std::vector<std::string> InterfacesToInternet() {
  struct RouteTable {
    const char* path;
    size_t interface, mask;  // columns
  };
  constexpr RouteTable kTables[] = {{"/proc/net/route", 0, 7}, {"/proc/net/ipv6_route", 9, 1}};
  std::vector<std::string> interfaces;
  for (const RouteTable& table : kTables) {
    std::istringstream rows(TextOf(table.path));
    for (std::string row; std::getline(rows, row);) {
      std::istringstream words(row);
      const std::vector<std::string> columns(std::istream_iterator<std::string>(words), {});
      const bool isDefault = columns.size() > std::max(table.interface, table.mask) &&
                             columns[table.mask].find_first_not_of('0') == std::string::npos;
      // Linux refuses what no other route takes by one on the loopback interface.
      if (isDefault && columns[table.interface] != "lo") interfaces.push_back(columns[table.interface]);
    }
  }
  return interfaces;
}

Reachability ReadReachability() {
  if (TextOf("/proc/net/route").empty()) return Reachability::LocalNetwork;  // the program may not look
  const std::vector<std::string> interfaces = InterfacesToInternet();
  if (interfaces.empty()) return Reachability::None;
  // The system prefers any other interface to a modem.
  const auto isModem = [](const std::string& name) {
    return TextOf("/sys/class/net/" + name + "/uevent").find("DEVTYPE=wwan") != std::string::npos;
  };
  return std::ranges::all_of(interfaces, isModem) ? Reachability::MobileData : Reachability::LocalNetwork;
}

Surroundings Surroundings::Read() {
  Surroundings now;
  ReadBattery(now);
  now.reachability = ReadReachability();
  return now;
}

std::string LocaleName() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (value && *value) return value;
  }
  return {};
}

// Web pages, messages, calls and stores. An address of another kind can lead to a file, and some desktops then run a
// program, which scripts may not. `xdg-open` looks at each line of an address by itself.
bool LeadsOutside(std::string_view address) {
  constexpr std::string_view kSchemes[] = {"http", "https", "mailto", "tel", "sms", "market"};
  const std::string scheme = ToLower(address.substr(0, address.find(':')));
  const bool hasLines = address.find_first_of("\r\n") != address.npos;
  return scheme.size() < address.size() && !hasLines && std::ranges::count(kSchemes, scheme) > 0;
}

// The opened program outlives the game and its terminal.
void OpenWithSystem(const std::string& address) {
  const bool isHandedOn = LeadsOutside(address) && StartProgram("setsid", {"--fork", "xdg-open", address});
  if (!isHandedOn) Log::Warning("The system opens no such address.");
}

}  // namespace

void ReadSystem() {
  Device& device = Device::current;
  device.model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  device.uniqueId = UniqueId(Application::current.packageId);
  utsname names;
  if (uname(&names) == 0) device.operatingSystem = std::string(names.sysname) + " " + names.release;
  ReadProcessor(device);
  device.memorySize = static_cast<int32_t>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
  device.graphicsMemorySize = GraphicsMemorySize(device.memorySize);
  Surroundings::Read().Tell();
  Application::current.systemLanguage = LanguageOfLocale(LocaleName());
  ApplicationControl::SetOpener(OpenWithSystem);
}

void FollowSystem() {
  constexpr std::chrono::seconds kPeriod(3);
  struct Look {
    std::chrono::steady_clock::time_point last;
    bool isUnderWay = false;  // nobody takes its result while the game is minimised
  };
  Look& look = FreshState<Look>();
  const auto now = std::chrono::steady_clock::now();
  if (look.isUnderWay || now - look.last < kPeriod) return;
  look = {now, true};
  RunOnWorker([] {
    Post([found = Surroundings::Read()] {
      found.Tell();
      FreshState<Look>().isUnderWay = false;
    });
  });
}

}  // namespace Engine
