/*
 * Signs the player in with the social network, then asks the graph for his name. Login hands the
 * network's answer to Finish, which turns away a missing, faulty, cancelled or tokenless one and
 * passes a usable one to RequestUserName. The caller hears of success after that request has
 * ended, with or without a name. Until Init or FBInitCallback has found the network initialised
 * and set m_inited, Login answers Uninitialized.
 */
#include "services/signin/FacebookLogin.h"

#include "base/runtime/Debuger.h"
#include "core/cipher/Secrets.h"
#include "core/json/SecretMask.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "services/CaughtException.h"
#include "services/Once.h"
#include "services/reports/StatFacebook.h"
#include "services/signin/LoginManager.h"
#include "services/signin/LoginUtils.h"

namespace MVLoginService {
namespace {

using Engine::SocialNetwork;

// A body that can't be parsed gives an empty name, which Finish's callback accepts, so a malformed
// reply doesn't undo the sign-in.
std::string ReadUserName(const std::string& body) {
  try {
    return Engine::FromJson<FacebookLogin::FacebookUser>(body).name;
  } catch (const Engine::Error&) {
    Debuger::LogError("[FacebookLogin] RequestUserName failed, parse json failed");
    return {};
  }
}

}  // namespace

void FacebookLogin::Init(InitCallback callback) {
  const InitCallback once = Services::Once<bool>(std::move(callback));
  try {
    if (!m_inited && SocialNetwork::Current().isInitialised()) {
      Debuger::Log("[FacebookLogin] Init success !");
      m_inited = true;
    }
    if (!m_inited) {
      // Returning here leaves the answer to FBInitCallback. Falling through would report false
      // while the network may still be starting.
      return StatFacebook::SetFBLoginCallback([self = Share(this), once] { self->FBInitCallback(once); });
    }
  } catch (const std::exception& error) {
    Debuger::LogError("[FacebookLogin] facebook init exception : " + Services::StackOf(error));
  }
  once(m_inited);
}

void FacebookLogin::FBInitCallback(const InitCallback& callback) {
  const bool isReady = SocialNetwork::Current().isInitialised();
  if (isReady) {
    Debuger::Log("[FacebookLogin] Init succeed !");
    m_inited = true;
  }
  callback(isReady);
}

void FacebookLogin::Login(LoginCallback callback) {
  if (!m_inited) return Fail(callback, "[FacebookLogin] Login failed, not inited !", AuthError::Uninitialized);
  Debuger::Log("[FacebookLogin] start login ...");
  using Answer = std::optional<Engine::SocialAnswer>;
  const auto finish =
      Services::Once<Answer>([self = Share(this), callback](const Answer& answer) { self->Finish(answer, callback); });
  try {
    SocialNetwork& network = SocialNetwork::Current();
    if (network.isLoggedIn() && network.accessToken()) Logout();
    network.logIn({}, finish);
  } catch (const std::exception& error) {
    Debuger::LogError("[FacebookLogin] login failed, Exception=" + Services::StackOf(error));
    // Takes the same way as a missing answer: Finish sees nullopt and answers Unknown.
    finish(std::nullopt);
  }
}

void FacebookLogin::Finish(const std::optional<Engine::SocialAnswer>& answer, const LoginCallback& callback) {
  // This test has to come first, since the ones below dereference the answer.
  if (!answer) return Fail(callback, "[FacebookLogin] login failed, result is null");
  if (!answer->error.empty()) return Fail(callback, "[FacebookLogin] login error : " + answer->error);
  if (answer->isCancelled) return Fail(callback, "[FacebookLogin] login cancelled");
  if (answer->token.text.empty()) return Fail(callback, "[FacebookLogin] login failed, AccessToken is null");
  // One retry means two requests at most. The lambda copies the token, because the answer is a
  // reference that may be gone when the name arrives.
  RequestUserName(*answer, 1, [token = answer->token, callback](const std::string& name) {
    const auto result = std::make_shared<Result>();
    result->userId = token.userId;
    result->displayName = name;
    result->accessToken = token.text;
    callback(AuthError::None, result);
  });
}

void FacebookLogin::RequestUserName(const Engine::SocialAnswer& result, int32_t maxRetryCount,
                                    Engine::Callback<void(std::string)> callback) {
  constexpr int32_t kSeconds = 10;
  const auto finish = [self = Share(this), result, maxRetryCount, callback](bool hasSucceeded,
                                                                            const std::string& body) {
    // An error page may quote the request.
    const std::string shown = result.token.text.empty() ? body : Engine::Replace(body, result.token.text, "***");
    Debuger::Log(Engine::Format("[FacebookLogin] RequestUserName finish, success={0}, data={1}", hasSucceeded,
                                MaskSecrets("", shown)));
    // Counts down: a start value of 1 allows a second request with 0 left, whose failure falls
    // through to the empty name. A reply that arrived but can't be parsed isn't requested again.
    if (!hasSucceeded && maxRetryCount > 0) return self->RequestUserName(result, maxRetryCount - 1, callback);
    callback(hasSucceeded ? ReadUserName(body) : "");
  };
  // HttpGet encodes the argument values itself, so just the id, which becomes part of the path, is
  // encoded here.
  LoginManager::instance().StartRoutine(
      LoginUtils::HttpGet(Secrets::Get("addresses.graph") + LoginUtils::UrlEncode(result.token.userId),
                          {{"fields", "name"}, {"access_token", result.token.text}}, kSeconds, finish));
}

void FacebookLogin::Logout() {
  SocialNetwork::Current().logOut();
}

}  // namespace MVLoginService
