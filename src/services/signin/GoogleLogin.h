#pragma once

#include "engine/phone/AccountSignIn.h"
#include "services/signin/LoginProvider.h"

namespace MVLoginService {

// Signs in with the account that the player has on his phone. The service's answer comes in a later frame, but a login
// that cannot begin fails inside the call.
class GoogleLogin : public LoginProvider {
 public:
  struct Result : LoginResult {
    std::string idToken, accessToken;

    static void Describe(Engine::TypeInfo<Result>& type);
  };

  static inline EmailCallback EmailGetCallback;

  void Init(InitCallback callback) override;
  void Login(LoginCallback callback) override;
  void Logout() override;
  void BindConfiguration();
  // In the next frame. Any thread may call.
  void RunOnMainThread(Engine::Callback<void(Engine::Value)> action, Engine::Value value);

  static void Describe(Engine::TypeInfo<GoogleLogin>& type);

 private:
  void Finish(const std::optional<Engine::SignInTask>& task, const LoginCallback& callback);

  bool m_logined = false;
};

}  // namespace MVLoginService
