#pragma once

#include <string_view>

#include "services/signin/LoginProvider.h"

namespace MVLoginService {

// Signs in as Game Center's local player. Its progress goes to the behaviour log.
class GameCenterLogin : public LoginProvider {
 public:
  struct Result : LoginResult {
    static void Describe(Engine::TypeInfo<Result>& type);
  };

  static constexpr std::string_view UnavailableUserId = "Unavailable Player Identification";

  void Init(InitCallback callback) override;
  void Login(LoginCallback callback) override;
  bool IsRightUserId(std::string_view id) const { return !id.empty() && id != "0" && id != UnavailableUserId; }

  static void Describe(Engine::TypeInfo<GameCenterLogin>& type);

 private:
  void Finish(bool hasSucceeded, const std::string& error, const LoginCallback& callback);

  bool m_logined = false;
};

}  // namespace MVLoginService
