/*
 * Starts the support service, opens its screens and keeps asking it for the number of unread
 * messages. A polling asked for too early is remembered in the shared state and begun by the
 * listener of the initialised signal. A poll only sends the question: the answer comes back as
 * text through messageArrived, where the count is cut out and posted to the scripts' callback.
 * That listener is added when a polling starts, so an earlier answer is not passed on.
 */
#include "services/device/AIHelpUtil.h"

#include <algorithm>

#include "core/account/UrlReplaceModel.h"
#include "core/bus/Manager.h"
#include "core/cipher/Secrets.h"
#include "core/json/JSONObject.h"
#include "engine/device/Log.h"
#include "engine/phone/Support.h"
#include "engine/scene/Node.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"

using Engine::Support;

namespace {

struct SupportState {
  bool isInit = false;
  AIHelpUtil::CountCallback msgCountCallback;
  // In seconds, so there are five minutes between two polls unless the scripts set another time.
  int32_t msgCountInvokeWaitTime = 300;
  std::string lastUid;                    // whom the polling has logged in
  std::optional<std::string> waitingUid;  // whose polling waits for the service's start
};

SupportState& Helpdesk() {
  return Engine::FreshState<SupportState>();
}

// The listeners are named functions, so that each is added once however often it is asked for.
void OnSupportUserLogin() {
  Engine::Log::Error("[AIHelper]: UserLogin Success");
}

void OnSupportLogin() {
  Engine::Log::Error("[AIHelper]: Login Success");
}

void OnSupportMessage(const std::string& text) {
  const int32_t count = AIHelpUtil::ExtractMsgCountRegex(text);
  Engine::Log::Error(Engine::Format("[AIHelper]:  New Message \"{0}\"", count));
  AIHelpUtil::MessageCountArrivedCallback(count);
}

// Begins the polling or begins it anew. The login is skipped when lastUid already holds this uid,
// so a restart with a new wait time doesn't log the player in again.
void RestartPolling(const std::string& uid) {
  if (std::exchange(Helpdesk().lastUid, uid) != uid) Support::Current().logIn(uid, {});
  Support::Current().messageArrived.AddOnce(&OnSupportMessage);

  Engine::Node* host = Manager::GetManagerObj();
  if (!host) return;
  auto* poller = host->GetOrAdd<AIHelpBehaviour>();
  // Without this a second start would leave the old schedule running beside the new one. The new
  // one polls at once and then at the interval set by now.
  poller->CancelCalls();
  poller->CallLater("UnreadMessageCountPolling", 0, Helpdesk().msgCountInvokeWaitTime);
}

// Sets isInit before it takes up the waiting uid, since StartUnreadMessageCountPolling would
// otherwise only store the uid again. The exchange empties waitingUid, so a repeated signal
// doesn't restart the polling.
void OnSupportInitialised() {
  Engine::Log::Error("[AIHelper]:Initialization Success");
  Helpdesk().isInit = true;
  if (const auto uid = std::exchange(Helpdesk().waitingUid, {})) AIHelpUtil::StartUnreadMessageCountPolling(*uid);
}

// The number of "\s*:\s*(-?\d+)" at the start of the text, or the empty text.
std::string_view NumberAfterColon(std::string_view text) {
  // The find gives npos when nothing but blanks is left; the min turns that into the whole length,
  // so the text becomes empty.
  const auto skipBlanks = [&] { text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size())); };
  skipBlanks();
  if (!text.starts_with(':')) return {};
  text.remove_prefix(1);
  skipBlanks();
  // 1 with a minus and 0 without, so the search for the end of the digits begins behind the minus.
  // For "-12}" it stops at 3 and gives "-12"; for "-}" it stops at 1, which is no longer than the
  // sign, and the result is empty.
  const size_t sign = text.starts_with('-');
  const std::string_view number = text.substr(0, text.find_first_not_of("0123456789", sign));
  return number.size() > sign ? number : std::string_view();
}

}  // namespace

// Leaves waitingUid as it is, so a polling that was asked for before this call still begins once
// the service has started.
void AIHelpUtil::InitAIHelp() {
  Helpdesk().msgCountCallback = {};
  Helpdesk().lastUid.clear();
  // First the listeners: the service may answer inside the call.
  Support& support = Support::Current();
  support.initialised.AddOnce(&OnSupportInitialised);
  support.loggedIn.AddOnce(&OnSupportUserLogin);
  support.initialise(Secrets::Get("addresses.supportService"), Secrets::Get("identifiers.support"));
}

bool AIHelpUtil::IsInitialized() {
  return Helpdesk().isInit;
}

void AIHelpUtil::OpenAIHelp(const std::string& playerName, const std::string& playerUid, const std::string& serverId,
                            const std::string& playerTagName, const std::string& entranceId,
                            const std::string& welcomeMessage) {
  if (!IsInitialized() || entranceId.empty()) return;
  const std::string playerServiceUrl =
      Secrets::Get("addresses.purchaseHistory") +
      Engine::Format("/sundrake-stat/index.php/Stat/iapuserlist/uid/{0}/sid/-1", playerUid);
  const JSONObject customData(JSONObject::Type::OBJECT);
  customData.AddField("GM", JSONObject::StringJson(playerServiceUrl));
  customData.AddField("env", JSONObject::StringJson(UrlReplaceModel::GetEnvName()));
  // The third field joins the player's tag and a tag for the server: "vip" on server 12 gives
  // "vip,k12".
  const Engine::SupportProfile profile{playerName, serverId, playerTagName + ",k" + serverId, customData.print()};

  Support& support = Support::Current();
  support.loggedIn.AddOnce(&OnSupportLogin);
  support.logIn(playerUid, profile);
  support.updateUser(profile);
  OpenAIHelpFAQ(entranceId, welcomeMessage);
}

void AIHelpUtil::OpenAIHelpFAQ(const std::string& entranceId, const std::string& welcomeMessage) {
  if (IsInitialized() && !entranceId.empty()) Support::Current().show(entranceId, welcomeMessage);
}

void AIHelpUtil::SetMsgCountCallback(CountCallback callback) {
  Helpdesk().msgCountCallback = std::move(callback);
}

void AIHelpUtil::SetMsgCountInvokeWaitTime(int32_t time) {
  // Zero and negative times become 1, so the repeating call has a positive interval.
  Helpdesk().msgCountInvokeWaitTime = std::max(time, 1);
}

void AIHelpUtil::StartUnreadMessageCountPolling(const std::string& uid) {
  // The lambda holds a copy of the uid, because the caller's string may be gone when the posted
  // call runs.
  if (IsInitialized()) return Engine::Post([uid] { RestartPolling(uid); });
  // Only the last uid waits. The listener is added here too, so the order of this call and
  // InitAIHelp doesn't matter.
  Helpdesk().waitingUid = uid;
  Support::Current().initialised.AddOnce(&OnSupportInitialised);
}

void AIHelpUtil::FetchUnreadMessageCount(const CountCallback& /*callback*/) {
  Support::Current().fetchUnreadCount();
}

// Tries each place where the name occurs until one is followed by a number. In
// "msgCount":"x","msgCount": 7 the first has a quote behind its colon and is passed over, and the
// second gives 7. A number that ReadInt32 can't read ends the search with 0.
int32_t AIHelpUtil::ExtractMsgCountRegex(std::string_view input) {
  constexpr std::string_view kName = "msgCount";
  for (size_t at = input.find(kName); at != input.npos; at = input.find(kName, at + 1)) {
    std::string_view rest = input.substr(at + kName.size());
    if (rest.starts_with('"') || rest.starts_with('\'')) rest.remove_prefix(1);
    const std::string_view number = NumberAfterColon(rest);
    if (!number.empty()) return Engine::ReadInt32(number).value_or(0);
  }
  return 0;
}

void AIHelpUtil::MessageCountArrivedCallback(int32_t msgCount) {
  // The callback is looked up when the posted call runs, so one that was set in the meantime gets
  // the count.
  Engine::Post([msgCount] { Helpdesk().msgCountCallback(msgCount); });
}

void AIHelpBehaviour::UnreadMessageCountPolling() {
  Support::Current().fetchUnreadCount();
}
