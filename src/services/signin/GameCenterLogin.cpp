/*
 * Signs in by asking Game Center to authenticate the local player of the phone. Init needs no more
 * than that such a player exists; Login starts the authentication, and Finish reads the player
 * anew, because the answer carries just a flag and an error text. m_logined keeps a success
 * between calls, so that Login can tell a player who has lost his authentication from one who
 * never had it.
 */
#include "services/signin/GameCenterLogin.h"

#include "base/runtime/Debuger.h"
#include "engine/phone/AppleServices.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "services/CaughtException.h"
#include "services/Once.h"
#include "telemetry/LogManager.h"

namespace MVLoginService {
namespace {

using Engine::GameCentre;

void RecordGameCenter(const std::string& line) {
  LogManager::CBLog(CB_LOG_TYPE::OTHER, line);
}

void FailRecorded(const LoginProvider::LoginCallback& callback, const std::string& line,
                  AuthError error = AuthError::Unknown) {
  RecordGameCenter(line);
  callback(error, nullptr);
}

}  // namespace

void GameCenterLogin::Init(InitCallback callback) {
  if (m_inited) return callback(true);
  m_inited = GameCentre::Current().localPlayer().has_value();
  if (m_inited) {
    Debuger::Log("[GameCenterLogin] Init succeed !");
  } else {
    Debuger::LogError("[GameCenterLogin] Init failed, there is no local player");
  }
  callback(m_inited);
}

void GameCenterLogin::Login(LoginCallback callback) {
  if (!m_inited)
    return FailRecorded(callback, "[GameCenterLogin] Login failed, not inited !", AuthError::Uninitialized);
  RecordGameCenter("[GameCenterLogin] start login ...");
  GameCentre& centre = GameCentre::Current();
  // An empty player stands in when there is none, so that the log line and the test below can read
  // its fields.
  const Engine::LocalPlayer player = centre.localPlayer().value_or(Engine::LocalPlayer());
  Debuger::Log(Engine::Format("[GameCenterLogin] authenticated={0}, Actived={1}, UserId={2}, UserName={3}",
                              player.isAuthenticated, centre.isActive(), player.id, player.userName));
  // m_logined stays true here, so further calls get the same answer until the player is
  // authenticated again.
  if (m_logined && !player.isAuthenticated) return callback(AuthError::GameCenterDisable, nullptr);

  // Cleared before the attempt: if it fails, the next Login authenticates again instead of
  // answering GameCenterDisable.
  m_logined = false;
  const LoginCallback once = Services::Once<AuthError, std::shared_ptr<LoginResult>>(std::move(callback));
  try {
    centre.authenticate(
        Services::Once<bool, std::string>([self = Share(this), once](bool hasSucceeded, const std::string& error) {
          self->Finish(hasSucceeded, error, once);
        }));
  } catch (const std::exception& error) {
    FailRecorded(once, "[GameCenterLogin] Login failed, Exception=" + Services::StackOf(error));
  }
}

void GameCenterLogin::Finish(bool hasSucceeded, const std::string& error, const LoginCallback& callback) {
  RecordGameCenter(Engine::Format("[GameCenterLogin] Authenticate success={0}", hasSucceeded));
  if (!hasSucceeded) return FailRecorded(callback, "[GameCenterLogin] Login failed, error=" + error);
  const std::optional<Engine::LocalPlayer> player = GameCentre::Current().localPlayer();
  if (!player || !player->isAuthenticated) {
    return FailRecorded(callback, "[GameCenterLogin] Login failed, the player is not authenticated");
  }
  // Game Center can report success with an id that identifies nobody, such as "0" or the
  // placeholder text. Passing it on would give different players the same userId.
  if (!IsRightUserId(player->id)) {
    return FailRecorded(callback, "[GameCenterLogin] Login failed, user id not right, id=" + player->id);
  }
  m_logined = true;
  const auto result = std::make_shared<Result>();
  result->userId = player->id;
  result->displayName = player->userName;
  callback(AuthError::None, result);
}

}  // namespace MVLoginService
