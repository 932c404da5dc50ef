/*
 * Signs in with a Google account in three steps: Init checks the web client id and configures the
 * service, Login starts the sign-in, and Finish turns the service's task into a result. The task
 * is posted before Finish sees it, so m_logined and the callbacks are handled with the frame's
 * posted work and not inside the service's own call.
 */
#include "services/signin/GoogleLogin.h"

#include "base/runtime/Debuger.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "services/CaughtException.h"
#include "services/Once.h"
#include "services/signin/LoginUtils.h"

namespace MVLoginService {

using Engine::AccountSignIn;

void GoogleLogin::Init(InitCallback callback) {
  if (m_inited) return callback(true);
  try {
    // A missing id leaves m_inited false, so Init can be called again once LoginSettings has one.
    if (LoginSettings::GoogleWebClientId().empty()) {
      Debuger::LogError("[GoogleLogin] Init failed, GoogleWebClientId is null, please set in LoginSettings");
    } else {
      BindConfiguration();
      Debuger::Log("[GoogleLogin] Init succeed !");
      m_inited = true;
    }
  } catch (const std::exception& error) {
    Debuger::LogError(std::string("[GoogleLogin] Init failed, error=") + error.what());
  }
  callback(m_inited);
}

void GoogleLogin::BindConfiguration() {
  // The first configuration stays: an id set through LoginSettings later isn't passed on from
  // here.
  if (AccountSignIn::Current().isConfigured()) return;
  AccountSignIn::Current().configure(
      {.webClientId = LoginSettings::GoogleWebClientId(), .asksEmail = true, .asksIdToken = true});
}

void GoogleLogin::Login(LoginCallback callback) {
  if (!m_inited) return Fail(callback, "[GoogleLogin] Login failed, not inited", AuthError::Uninitialized);
  Debuger::Log("[GoogleLogin] start login ...");
  // Logout catches the service's exceptions itself, so a failed sign-out doesn't keep the new
  // sign-in from starting.
  if (m_logined) Logout();
  const LoginCallback once = Services::Once<AuthError, std::shared_ptr<LoginResult>>(std::move(callback));
  try {
    BindConfiguration();
    using Task = std::optional<Engine::SignInTask>;
    // The copies of self and once keep the provider and the callback alive through both waits, for
    // the service and for the posted call.
    AccountSignIn::Current().signIn(Services::Once<Task>([self = Share(this), once](const Task& task) {
      Engine::Post([self, once, task] { self->Finish(task, once); });
    }));
  } catch (const std::exception& error) {
    Fail(once, "[GoogleLogin] Call SignIn failed, Exception=" + Services::StackOf(error));
  }
}

void GoogleLogin::Finish(const std::optional<Engine::SignInTask>& task, const LoginCallback& callback) {
  if (!task) return Fail(callback, "[GoogleLogin] Login failed, task is null.");
  Debuger::Log(Engine::Format("[GoogleLogin] IsCompleted={0}, IsCanceled={1}, IsFaulted={2}", task->isCompleted,
                              task->isCancelled, task->isFaulted));
  if (task->isCancelled || task->isFaulted)
    return Fail(callback, "[GoogleLogin] Login failed, Exception=" + task->error);
  const Engine::AccountUser& user = task->user;
  if (user.id.empty()) return Fail(callback, "[GoogleLogin] Login failed, user id is null.");

  Debuger::LogError("login google success, userId=" + user.id + ", displayName=" + user.displayName);
  // Set before the hook and the callback run, so that a Login started from either signs this
  // account out first.
  m_logined = true;
  TellEmail(EmailGetCallback, user.email, "Google");
  const auto result = std::make_shared<Result>();
  result->userId = user.id;
  result->displayName = user.displayName;
  result->idToken = user.idToken;
  // What travels as accessToken is the service's authCode.
  result->accessToken = user.authCode;
  callback(AuthError::None, result);
}

void GoogleLogin::Logout() {
  if (!m_inited) return;
  Debuger::Log("[GoogleLogin] Call Logout");
  m_logined = false;
  try {
    AccountSignIn::Current().signOut();
  } catch (const std::exception& error) {
    Debuger::LogError("[GoogleLogin] Logout Exception ：" + Services::StackOf(error));
  }
}

void GoogleLogin::RunOnMainThread(Engine::Callback<void(Engine::Value)> action, Engine::Value value) {
  // The closure owns the action and its value, so the caller's copies may be gone when it runs.
  Engine::Post([action = std::move(action), value = std::move(value)] { action(value); });
}

}  // namespace MVLoginService
