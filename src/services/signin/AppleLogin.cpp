/*
 * Signs a player in with Apple and turns the service's answer into a login result. Init must have
 * succeeded first: it sets m_inited, which Login and CheckCredentialRevoked test and which tells
 * the destructor that a listener has to be removed. Login sends the hash of a fresh nonce, and
 * Finish checks the answer and hands out the raw nonce with the id token. Standard exceptions from
 * the service are caught and logged, and reach the caller as an error code or false.
 */
#include "services/signin/AppleLogin.h"

#include "base/runtime/Debuger.h"
#include "engine/device/Preferences.h"
#include "engine/values/TypeInfo.h"
#include "services/CaughtException.h"
#include "services/Once.h"
#include "services/signin/LoginUtils.h"

namespace MVLoginService {

using Engine::AppleSignIn;

// The service's list outlives this object, so the listener must go before the object does.
// m_inited is set only after the listener was added.
AppleLogin::~AppleLogin() {
  if (m_inited) AppleSignIn::Current().revoked.Remove(this, &AppleLogin::OnCredentialsRevoked);
}

bool AppleLogin::IsSupported() {
  return AppleSignIn::Current().isSupported();
}

void AppleLogin::Init(InitCallback callback) {
  // A repeated Init must not add the listener again, or one revocation would be told twice.
  if (m_inited) return callback(true);
  try {
    if (IsSupported()) {
      AppleSignIn::Current().revoked.Add(this, &AppleLogin::OnCredentialsRevoked);
      Debuger::Log("[AppleLogin] Init succeed !");
      // Set last, so an exception on the way leaves it false and the callback below hears of the
      // failure.
      m_inited = true;
    } else {
      Debuger::LogError("[AppleLogin] Init failed, unsupported the platform");
    }
  } catch (const std::exception& error) {
    Debuger::LogError("[AppleLogin] Init failed, Exception=" + Services::StackOf(error));
  }
  // Stands outside the try, so an exception thrown by the callback is not logged as a failed
  // start.
  callback(m_inited);
}

void AppleLogin::Login(LoginCallback callback) {
  if (!m_inited) return Fail(callback, "[AppleLogin] Login failed, not inited !", AuthError::Uninitialized);
  Debuger::Log("[AppleLogin] start login ...");
  // Both the answer and the catch below can end the login, so both use this one wrapper.
  const LoginCallback once = Services::Once<AuthError, std::shared_ptr<LoginResult>>(std::move(callback));
  try {
    const std::string rawNonce = LoginUtils::RandomString(32);
    // The answer may come after Login has returned, so the provider is held through `self` and not
    // through a bare `this`.
    const auto finish = [self = Share(this), rawNonce, once](const Engine::AppleAnswer& answer) {
      self->Finish(answer, rawNonce, once);
    };
    // Apple gets only the hash and puts it into the id token. Whoever checks the token hashes the
    // raw nonce from the result and compares the two.
    AppleSignIn::Current().logIn(LoginUtils::SHA256(rawNonce), Services::Once<Engine::AppleAnswer>(finish));
  } catch (const std::exception& error) {
    Debuger::Log("[AppleLogin] login failed, Exception=" + Services::StackOf(error));
    once(AuthError::Unknown, nullptr);
  }
}

// The order of the checks matters: reported errors first, then a missing credential, then one of
// the wrong kind or without a user id. Below them the id is known not to be empty, as the
// preference key needs.
void AppleLogin::Finish(const Engine::AppleAnswer& answer, const std::string& rawNonce, const LoginCallback& callback) {
  if (!answer.errorCode.empty() || !answer.error.empty()) {
    return Fail(callback, "[AppleLogin] login failed, errorCode=" + answer.errorCode + ", error=" + answer.error);
  }
  if (answer.credential == Engine::CredentialKind::None)
    return Fail(callback, "[AppleLogin] login failed, there is no credential");
  if (answer.credential != Engine::CredentialKind::AppleId || answer.userId.empty()) {
    return Fail(callback, "[AppleLogin] login failed, the credential is not that of an Apple ID");
  }
  Debuger::Log("[AppleLogin] login succeed, userId=" + answer.userId + ", givenName=" + answer.givenName +
               ", email=***");
  // The address goes to its own callback, before the login's, and is not put into the result here.
  TellEmail(EmailGetCallback, answer.email, "Apple");
  const auto result = std::make_shared<Result>();
  result->userId = answer.userId;
  result->displayName = GetDisplayName(&answer);
  result->rawNonce = rawNonce;
  result->idToken = answer.idToken;
  callback(AuthError::None, result);
}

// The name is kept per user: if "u1" signs in as "Ann", "Ann" is stored under "AppleUserName_u1",
// and a later answer with an empty name reads it back. A newly told name replaces the stored one.
std::string AppleLogin::GetDisplayName(const Engine::AppleAnswer* credential) {
  if (!credential) return {};
  const std::string key = "AppleUserName_" + credential->userId;
  if (!credential->givenName.empty()) {
    Engine::Preferences::SetText(key, credential->givenName);
    return credential->givenName;
  }
  const std::string stored = Engine::Preferences::GetText(key);
  return stored.empty() ? "****" : stored;
}

// False means "not known to be revoked": it is also the answer before Init, for an empty id, and
// after an error or exception. Only a clear Revoked state gives true.
void AppleLogin::CheckCredentialRevoked(const std::string& userId, Engine::Callback<void(bool)> callback) {
  if (!m_inited || userId.empty()) return callback(false);
  const auto once = Services::Once<bool>(std::move(callback));
  try {
    AppleSignIn::Current().askCredential(userId, [once](const Engine::CredentialAnswer& answer) {
      const bool hasFailed = !answer.errorCode.empty() || !answer.error.empty();
      if (hasFailed) {
        Debuger::LogError("[AppleLogin] Error while trying to get credential state, ErrorCode=" + answer.errorCode +
                          ", Error=" + answer.error);
      }
      once(!hasFailed && answer.state == Engine::CredentialState::Revoked);
    });
  } catch (const std::exception& error) {
    Debuger::LogError("[AppleLogin] CheckCredentialRevoked failed, Exception=" + Services::StackOf(error));
    once(false);
  }
}

// The error text ends in the log; the callback learns only which kind of login was revoked.
void AppleLogin::OnCredentialsRevoked(std::string error) {
  Debuger::LogError("[AppleLogin] OnCredentialsRevoked, error=" + error);
  m_revokedCallback(AuthType::Apple);
}

}  // namespace MVLoginService
