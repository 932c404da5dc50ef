#pragma once

#include "engine/phone/AppleServices.h"
#include "services/signin/LoginProvider.h"

namespace MVLoginService {

// Sign in with Apple, which only Apple's phones support.
class AppleLogin : public LoginProvider {
 public:
  struct Result : LoginResult {
    std::string rawNonce, idToken;

    static void Describe(Engine::TypeInfo<Result>& type);
  };

  static inline EmailCallback EmailGetCallback;

  ~AppleLogin() override;

  static bool IsSupported();
  void Init(InitCallback callback) override;
  void Login(LoginCallback callback) override;

  void SetAuthRevokedCallback(Engine::Callback<void(AuthType)> callback) { m_revokedCallback = std::move(callback); }
  void CheckCredentialRevoked(const std::string& userId, Engine::Callback<void(bool revoked)> callback);
  void OnCredentialsRevoked(std::string error);
  // Apple tells the name only at the first sign-in, so it is kept in the preferences. "****" when it was never told.
  std::string GetDisplayName(const Engine::AppleAnswer* credential);

  static void Describe(Engine::TypeInfo<AppleLogin>& type);

 private:
  void Finish(const Engine::AppleAnswer& answer, const std::string& rawNonce, const LoginCallback& callback);

  Engine::Callback<void(AuthType)> m_revokedCallback;
};

}  // namespace MVLoginService
