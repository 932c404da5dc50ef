#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// Game Center's leaderboard and achievements, for scripts. It knows one pending operation: when a second begins before the
// first has been answered, that answer is taken for the second's.
class CGameCenter {
 public:
  // From the secrets, unless a script has replaced it.
  static std::string LeaderboardId();
  static void SetLeaderboardId(std::string id);

  // These return true; how they ended is in the log.
  static bool LogIn();
  static bool OpenLeaderBoard();
  static bool FinishAchievement(const std::string& achievementId);
  static bool ReportScore(int64_t score);
  static bool ResetAchiement() { return true; }

  static bool OpenAchievement();  // false unless the player is authenticated
  static bool IsLogInDone();      // also after a failure
  static std::string GetLocalUser();
  static void SetLastUser();
  static bool IsUserChanged();  // the first call after the start or a log-in only notes the player

  // Ends the pending operation. Game Center's screens may have turned the device, so it allows portrait only.
  static void GameCenterCallBack(bool success);
  static void PrintAuthenticate(bool success);

  static void Describe(Engine::TypeInfo<CGameCenter>& type);
};
