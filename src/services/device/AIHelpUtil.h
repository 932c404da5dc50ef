#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// The customer-support service: opens its screens for the player, and polls how many of its messages he has not read.
class AIHelpUtil {
 public:
  using CountCallback = Engine::Callback<void(int32_t)>;

  // Starts the service. Forgets the scripts' callback and who was logged in for polling.
  static void InitAIHelp();
  static bool IsInitialized();

  // Logs the player in and opens the help screen of that entrance. Does nothing before the service is initialised.
  static void OpenAIHelp(const std::string& playerName, const std::string& playerUid, const std::string& serverId,
                         const std::string& playerTagName, const std::string& entranceId,
                         const std::string& welcomeMessage);
  // Opens the list of questions and answers of that entrance, without a login. Does nothing before the service is
  // initialised.
  static void OpenAIHelpFAQ(const std::string& entranceId, const std::string& welcomeMessage);

  static void SetMsgCountCallback(CountCallback callback);
  static void SetMsgCountInvokeWaitTime(int32_t time);  // seconds, at least 1; holds from the next start of the polling
  static void StartUnreadMessageCountPolling(const std::string& uid);  // waits for the service's start
  // The count goes to the callback of SetMsgCountCallback, not to this one, and only once the polling has begun.
  static void FetchUnreadMessageCount(const CountCallback& callback);
  static int32_t ExtractMsgCountRegex(std::string_view input);  // 0 when the text has none
  static void MessageCountArrivedCallback(int32_t msgCount);

  static void Describe(Engine::TypeInfo<AIHelpUtil>& type);
};

// Carries the repeating poll, which ends with it.
class AIHelpBehaviour : public Engine::Component {
 public:
  void UnreadMessageCountPolling();

  static void Describe(Engine::TypeInfo<AIHelpBehaviour>& type);
};
