/*
 * Sends the waiting HTTP packages and asks for the player's public address, both as routines that
 * poll a Transfer once a frame. A package goes from the waiting list through SendRequest,
 * TakeAnswer and ParseData to the receive callback, which gets failures as well. Init has to come
 * first, because the NetHttpHelper that it creates starts these routines. The waiting list, the
 * helper and the callback are static and shared by all requests.
 */
#include "net/http/NetHttp.h"

#include <utility>

#include "base/runtime/Debuger.h"
#include "core/account/UtilUserData.h"
#include "core/bus/Manager.h"
#include "core/cipher/Secrets.h"
#include "core/json/SecretMask.h"
#include "engine/device/Clock.h"
#include "engine/device/WaitingTime.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "net/driver/NetSocketProtocol.h"
#include "net/http/NetHttpHelper.h"

using Engine::Clock;
using Engine::Routine;
using Engine::ToText;

namespace {

constexpr float kAddressInterval = 300;  // seconds
constexpr float kAddressTimeOut = 5;
// In bytes; 16 << 20 is 16777216. That also keeps the positions in an answer within the int32_t
// that StringSplit takes as its start.
constexpr int64_t kLongestAnswer = 16 << 20, kLongestAddress = 4096;

// The query string may contain personal data.
std::string MaskAddress(const std::string& address) {
  const size_t end = address.find('?');
  return MaskSecrets("", address.substr(0, end)) + (end == address.npos ? "" : "?***");
}

// Other URL schemes could read the device's own files.
bool IsWebAddress(std::string_view address) {
  const std::string begin = Engine::ToLower(address.substr(0, 8));
  return begin.starts_with("http://") || begin.starts_with("https://");
}

// A request that is polled once a frame, and given up when it takes too long:
//   while (transfer.GoesOn()) co_await Engine::NextFrame();
class Transfer {
 public:
  // The text behind `lateText` isn't copied and must outlive the transfer; the callers pass
  // literals. An address that isn't for the web is never sent and counts as done at once, with an
  // error.
  Transfer(const std::string& address, float longest, const char* lateText, int64_t longestAnswer,
           bool logsFailure = true)
      : m_address(address), m_longest(longest), m_lateText(lateText), m_logsFailure(logsFailure), m_request(address) {
    m_request.SetLongestAnswer(longestAnswer);
    if (m_isWeb) m_request.Send();
  }

  bool GoesOn() {
    // The call that notices the delay still returns true, and the next one ends the loop. As
    // m_isLate stays set, an answer that arrives in between still counts as failed.
    if (m_isLate || IsDone()) return false;
    const auto elapsed = static_cast<float>(m_waited.Seconds());
    if (elapsed > m_longest) {
      if (m_logsFailure) Debuger::LogError(m_lateText + ToText(elapsed));
      m_isLate = true;
    }
    return true;
  }
  bool IsLate() const { return m_isLate; }
  std::string Error() const {
    if (!m_isWeb) return "Unsupported protocol";
    // Empty while the request runs, so a timeout has no error text of its own. HasFailed therefore
    // checks m_isLate as well.
    return IsDone() ? m_request.ErrorText() : "";
  }
  // Logs the failure, unless the caller does without.
  bool HasFailed() const {
    const std::string error = Error();
    if (error.empty() && !m_isLate) return false;
    if (!m_logsFailure) return true;
    Debuger::LogError(ToText(Clock::RealTime()) + ":[Net error]: " + MaskAddress(m_address) + " , err= " + error +
                      " , time_out= " + ToText(m_isLate));
    return true;
  }
  const Engine::WebRequest& Request() const { return m_request; }

 private:
  bool IsDone() const { return !m_isWeb || m_request.IsDone(); }

  const std::string m_address;
  const float m_longest;
  const char* const m_lateText;
  const bool m_logsFailure;
  Engine::WaitingTime m_waited;
  // Members are initialized in the order of their declaration, so this must stay below m_address,
  // which it reads.
  const bool m_isWeb = IsWebAddress(m_address);
  bool m_isLate = false;
  Engine::WebRequest m_request;
};

// The service that tells the player's public address. It is asked every five minutes for as long as the game runs, so
// an outage is logged only when it begins and when it ends.
struct AddressService {
  bool isAway = false;
};

void Fail(HttpPackage& package, std::string error) {
  package.m_error = std::move(error);
  package.m_ret_code = NetSocketProtocol::NET_ERR;
}

void TakeAnswer(const Transfer& transfer, HttpPackage& package) {
  // Comes before parsing, since only a finished request without an error has data to parse. After
  // a timeout m_error can be empty, and m_is_time_out tells the reason.
  if (transfer.HasFailed()) {
    package.m_is_time_out = transfer.IsLate();
    return Fail(package, transfer.Error());
  }
  const int32_t result = NetHttp::ParseData(transfer.Request().Data(), package);
  if (result >= 0) {
    package.m_ret_code = result;
  } else {
    Fail(package, Engine::EnumOf<NetHttp::DATA_ERROR>().NameOf(result));
    Debuger::LogError("parse http data error:" + package.m_error);
  }
}

}  // namespace

void NetHttp::Init() {
  // Does nothing once the helper exists. Without a manager object none is made, and a later call
  // can try again.
  if (Engine::Node* host = Manager::GetManagerObj(); host && !m_netHelper) m_netHelper = host->Add<NetHttpHelper>();
}

void NetHttp::AddPackage(std::shared_ptr<HttpPackage> package) {
  // Refused here because SendRequest dereferences the package without a check.
  if (!package) throw Engine::NullReference("no package");
  m_waiting_list.push_back(std::move(package));
}

void NetHttp::ClearPackage() {
  m_waiting_list.clear();
  // Stops all of the helper's routines, so an address query under way ends too.
  if (m_netHelper) m_netHelper->StopAll();
}

std::string NetHttp::GetLastNetCost() {
  return std::to_string(m_last_request_cost * 1000);
}

Routine NetHttp::SendRequest() {
  if (m_waiting_list.empty()) co_return;
  const std::shared_ptr<HttpPackage> package = m_waiting_list.front();
  // Taken out before the first wait, so that a routine started in a later frame gets the next
  // package and not this one again.
  m_waiting_list.pop_front();
  const double begin = Clock::AwakeTime();
  // Fails without a transfer, but still reaches the callback below like any other package.
  if (package->m_url.empty()) {
    Debuger::LogError("[Net error]: request_url null or empty");
    Fail(*package, "request url empty.");
  } else {
    Transfer transfer(package->m_url, package->m_time_out, "async request time out, cost: ", kLongestAnswer);
    while (transfer.GoesOn()) co_await Engine::NextFrame();
    TakeAnswer(transfer, *package);
  }
  package->m_time_cost = static_cast<float>(Clock::AwakeTime() - begin);
  NetReq::SetLastNetCost(package->m_time_cost);
  m_receive_call_back(package->m_seq, package);
}

Routine NetHttp::SendUrlReq() {
  // Outlives this routine: the result of one query decides whether the next one logs its failure.
  bool& isAway = Engine::FreshState<AddressService>().isAway;
  Transfer transfer(Secrets::Get("addresses.publicAddress") + "/get_ip", kAddressTimeOut,
                    " request get url time out, cost: ", kLongestAddress, !isAway);
  while (transfer.GoesOn()) co_await Engine::NextFrame();
  // The first failure is logged and sets the flag, further ones are silent, and the first success
  // after them logs the return.
  const bool wasAway = std::exchange(isAway, transfer.HasFailed());
  if (isAway) co_return;
  if (wasAway) Debuger::Log("The service for the player's public address is back.");
  const JSONObject address = JSONObject(transfer.Request().Text()).GetField("ip");
  // An answer without a text under "ip" leaves the address known so far in place.
  if (address.IsString()) UtilUserData::ip = address.str();
}

void NetHttpHelper::OnStart() {
  // Cancelled first, so that a second start doesn't leave two repeating calls.
  CancelCalls("StartGetIp");
  CallLater("StartGetIp", 0, kAddressInterval);
}
