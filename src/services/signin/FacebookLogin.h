#pragma once

#include "engine/phone/SocialNetwork.h"
#include "services/signin/LoginProvider.h"

namespace MVLoginService {

// Signs in with the social network and reads the player's name from its graph. Without the name the sign-in still
// succeeds.
class FacebookLogin : public LoginProvider {
 public:
  struct Result : LoginResult {
    std::string accessToken;

    static void Describe(Engine::TypeInfo<Result>& type);
  };
  // The graph's answer.
  struct FacebookUser {
    std::string name;

    static void Describe(Engine::TypeInfo<FacebookUser>& type);
  };

  void Init(InitCallback callback) override;  // waits until StatFacebook::Init has ended
  void Login(LoginCallback callback) override;
  void Logout() override;

  void FBInitCallback(const InitCallback& callback);
  // The name is empty when all attempts fail.
  void RequestUserName(const Engine::SocialAnswer& result, int32_t maxRetryCount,
                       Engine::Callback<void(std::string)> callback);

  static void Describe(Engine::TypeInfo<FacebookLogin>& type);

 private:
  void Finish(const std::optional<Engine::SocialAnswer>& answer, const LoginCallback& callback);
};

}  // namespace MVLoginService
