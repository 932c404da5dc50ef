#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// Game Center's leaderboard and achievements, for scripts. It knows one pending operation: when a second begins before
// the first has been answered, that answer is taken for the second's.
class CGameCenter {
 public:
  // From the secrets, unless a script has replaced it.
  static std::string LeaderboardId();
  static void SetLeaderboardId(std::string id);

  // Signs the player in. Always true: how it ended is in the log.
  static bool LogIn();
  // Opens the game centre's ranking. Always true.
  static bool OpenLeaderBoard();
  // Reports that the player has reached an achievement. Always true.
  static bool FinishAchievement(const std::string& achievementId);
  // Reports a score for the ranking. Always true.
  static bool ReportScore(int64_t score);
  // Has no effect.
  static bool ResetAchiement() { return true; }

  static bool OpenAchievement();  // false unless the player is authenticated
  // The sign-in has ended, well or not.
  static bool IsLogInDone();
  static std::string GetLocalUser();
  static void SetLastUser();
  static bool IsUserChanged();  // the first call after the start or a log-in only notes the player

  // Ends the pending operation. Game Center's screens may have turned the device, so it allows portrait only.
  static void GameCenterCallBack(bool success);
  static void PrintAuthenticate(bool success);

  static void Describe(Engine::TypeInfo<CGameCenter>& type);
};
