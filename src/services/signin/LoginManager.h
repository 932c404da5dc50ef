#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "services/signin/LoginProvider.h"

namespace MVLoginService {

// What the scripts learn of a sign-in: never a token.
struct AuthInfo {
  // The player's id with the service, and the name to show.
  std::string userId, displayName;
  // The service.
  AuthType type = AuthType::Google;

  static void Describe(Engine::TypeInfo<AuthInfo>& type);
};

// The scripts' door to the four sign-in providers. It lives on a node of its own for the whole run.
class LoginManager : public Engine::Component {
 public:
  using LoginCallback = Engine::Callback<void(AuthError, std::shared_ptr<AuthInfo>)>;

  LoginManager();

  static LoginManager& instance();  // made at the first use
  // Init has ended, and all supported services have started.
  static bool inited();
  // Whether Init starts a service: Google and Facebook, but not Apple and Game Center.
  static bool IsSupported(AuthType type);

  // Starts all supported providers, and answers true when every one succeeded. Those that did can be used in any case.
  // The answer may never come unless MVUtil.InitSdk starts "facebook".
  static void Init(LoginProvider::InitCallback callback);
  // Lets the player sign in with a service. The callback gets an MVLoginService.AuthError and, when that is None, who
  // it is.
  static void Login(AuthType type, LoginCallback callback);
  // Signs the player out of a service. Has no effect with Apple and Game Center.
  static void Logout(AuthType type);
  // Called with the service when the player has withdrawn the game's right to sign in. Only Apple tells that, whose
  // service Init doesn't start.
  static void SetAuthRevokedCallback(Engine::Callback<void(AuthType)> callback);

  static void Describe(Engine::TypeInfo<LoginManager>& type);

 private:
  LoginProvider* Find(AuthType type) const;

  std::array<std::shared_ptr<LoginProvider>, 4> m_providers;  // in the order of AuthType
  bool m_inited = false;
  Engine::Callback<void(AuthType)> m_revokedCallback;
};

}  // namespace MVLoginService
