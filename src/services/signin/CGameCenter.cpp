/*
 * Sends requests to Game Center and handles their answers in one place. A request that waits for
 * an answer first notes its kind in the shared state, with the achievement or score for the log,
 * and GameCenterCallBack reads that kind to know what has ended. The kind must be set before the
 * request goes out, as the answer itself does not carry it. The same state remembers the last
 * player, against whom IsUserChanged compares.
 */
#include "services/signin/CGameCenter.h"

#include "base/runtime/Debuger.h"
#include "core/cipher/Secrets.h"
#include "engine/device/Screen.h"
#include "engine/phone/AppleServices.h"
#include "engine/values/TypeInfo.h"

namespace {

// The values run 0, 2, 3, 4, 5; 1 is not used.
enum class CentreOperation { OpenLeaderboard = 0, LogIn = 2, FinishAchievement, ReportScore, None };

// m_app_starting begins as true, so the first IsUserChanged has somebody to note. An absent
// m_leaderboard_id means the one from the secrets.
struct CentreState {
  CentreOperation m_operator = CentreOperation::None;
  std::string m_achievement_id;
  int64_t m_leaderboard_score = 0;
  bool m_is_authencated = false;
  std::string m_last_user;
  bool m_app_starting = true;
  std::optional<std::string> m_leaderboard_id;
};

CentreState& Centre() {
  return Engine::FreshState<CentreState>();
}

void AuthenticateFor(CentreOperation operation) {
  Centre().m_operator = operation;
  Engine::GameCentre::Current().authenticate(
      [](bool success, const std::string&) { CGameCenter::GameCenterCallBack(success); });
}

// Without a local player this gives a default one, so callers can read its fields without a test.
Engine::LocalPlayer CentrePlayer() {
  return Engine::GameCentre::Current().localPlayer().value_or(Engine::LocalPlayer());
}

}  // namespace

std::string CGameCenter::LeaderboardId() {
  // Tests whether an id was set and not whether it has text: an empty id set by a script also
  // replaces the secret.
  return Centre().m_leaderboard_id ? *Centre().m_leaderboard_id : Secrets::Get("identifiers.signIn.leaderboard");
}

void CGameCenter::SetLeaderboardId(std::string id) {
  Centre().m_leaderboard_id = std::move(id);
}

bool CGameCenter::LogIn() {
  // Makes the next IsUserChanged take the player of that moment as the new starting point.
  Centre().m_app_starting = true;
  Centre().m_is_authencated = false;
  AuthenticateFor(CentreOperation::LogIn);
  return true;
}

bool CGameCenter::OpenLeaderBoard() {
  // Only authenticates; the ranking is shown by GameCenterCallBack once that has succeeded.
  AuthenticateFor(CentreOperation::OpenLeaderboard);
  return true;
}

bool CGameCenter::FinishAchievement(const std::string& achievementId) {
  Centre().m_operator = CentreOperation::FinishAchievement;
  Centre().m_achievement_id = achievementId;
  Engine::GameCentre::Current().reportProgress(achievementId, 100, &GameCenterCallBack);
  return true;
}

bool CGameCenter::ReportScore(int64_t score) {
  Centre().m_operator = CentreOperation::ReportScore;
  Centre().m_leaderboard_score = score;
  Engine::GameCentre::Current().reportScore(score, LeaderboardId(), &GameCenterCallBack);
  return true;
}

// Leaves the pending operation alone, since it reads the player's present state and waits for no
// answer.
bool CGameCenter::OpenAchievement() {
  const bool isAuthenticated = CentrePlayer().isAuthenticated;
  if (isAuthenticated) Engine::GameCentre::Current().showAchievements();
  return isAuthenticated;
}

bool CGameCenter::IsLogInDone() {
  return Centre().m_is_authencated;
}

std::string CGameCenter::GetLocalUser() {
  return CentrePlayer().id;
}

void CGameCenter::SetLastUser() {
  Centre().m_last_user = GetLocalUser();
}

bool CGameCenter::IsUserChanged() {
  // After a log-in as A the first call notes A and gives false. If the player is B later, calls
  // give true until SetLastUser or another LogIn, because the comparison does not update the noted
  // player.
  if (std::exchange(Centre().m_app_starting, false)) SetLastUser();
  return GetLocalUser() != Centre().m_last_user;
}

void CGameCenter::PrintAuthenticate(bool success) {
  Debuger::Log(success ? "Authenticate ok" : "Authenticate fail");
}

void CGameCenter::GameCenterCallBack(bool success) {
  CentreState& state = Centre();
  const char* outcome = success ? " ok" : " fail";
  // Taking the operation also clears it, so a further answer without a new request falls to None
  // and only sets the screen.
  switch (std::exchange(state.m_operator, CentreOperation::None)) {
    case CentreOperation::OpenLeaderboard:
      PrintAuthenticate(success);
      if (success) Engine::GameCentre::Current().showLeaderboards();
      break;
    case CentreOperation::LogIn:
      // Set on failure too: it says that the sign-in has ended, not that it succeeded.
      state.m_is_authencated = true;
      PrintAuthenticate(success);
      if (success) Debuger::Log("local user id:" + GetLocalUser());
      break;
    case CentreOperation::FinishAchievement:
      Debuger::Log("finish achievement " + state.m_achievement_id + outcome);
      break;
    case CentreOperation::ReportScore:
      if (!success) Debuger::Log("report score fail");
      Debuger::Log("report score " + std::to_string(state.m_leaderboard_score) + " of " + LeaderboardId() + outcome);
      break;
    case CentreOperation::None:
      break;
  }
  // Runs after every case, None and failures included.
  Engine::Screen& screen = Engine::Screen::current;
  screen.canTurnToPortrait = screen.canTurnToPortraitUpsideDown = true;
  screen.canTurnToLandscapeLeft = screen.canTurnToLandscapeRight = false;
}
