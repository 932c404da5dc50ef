#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace MVLoginService {

// The services by which a player can sign in.
enum class AuthType : int32_t { Google = 1, Facebook, Apple, GameCenter };

// Why a sign-in has failed.
enum class AuthError : int32_t {
  None,
  Unknown,  // failed, cancelled or without an identity; the log says which
  Uninitialized,
  GameCenterDisable  // the player who signed in earlier in this run is no longer authenticated
};

// Who has signed in. Each provider adds its tokens, which never go to a log.
struct LoginResult {
  virtual ~LoginResult() = default;

  std::string userId, displayName;

  static void Describe(Engine::TypeInfo<LoginResult>& type);
};

// One way to sign in. Always held by a shared_ptr, which an attempt keeps until its answer. A callback runs at most
// once, on the main thread; the errors of a service are logged and answered, not thrown.
class LoginProvider : public std::enable_shared_from_this<LoginProvider> {
 public:
  using InitCallback = Engine::Callback<void(bool hasSucceeded)>;
  using LoginCallback = Engine::Callback<void(AuthError, std::shared_ptr<LoginResult>)>;  // no result with an error
  using EmailCallback = Engine::Callback<void(std::string email, std::string typeName)>;

  virtual ~LoginProvider() = default;

  // Starts the service, and tells whether that worked.
  virtual void Init(InitCallback callback) = 0;
  // Lets the player sign in.
  virtual void Login(LoginCallback callback) = 0;
  // Signs the player out. Has no effect with Apple and Game Center.
  virtual void Logout() {}
  // For scripts that drive a provider themselves. Nothing is left to do here: the services' answers come with the
  // frame's posted work.
  void Update() {}

  static void Describe(Engine::TypeInfo<LoginProvider>& type);

 protected:
  // Logs the line as an error and answers.
  static void Fail(const LoginCallback& callback, const std::string& line, AuthError error = AuthError::Unknown);
  // An error in the hook must not cost the player his sign-in.
  static void TellEmail(const EmailCallback& hook, const std::string& email, const char* typeName);

  template <class Provider>
  std::shared_ptr<Provider> Share(Provider*) {
    return std::static_pointer_cast<Provider>(shared_from_this());
  }

  bool m_inited = false;
};

}  // namespace MVLoginService
