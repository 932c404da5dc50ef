#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/phone/Service.h"
#include "engine/render/Texture.h"

namespace Engine {

enum class GraphMethod : int32_t { Get, Delete };
enum class ShareDialog : int32_t { Automatic, Native, Web, Feed };

// The proof that the player has signed in to the social network.
struct AccessToken {
  std::string text{}, userId{};
  std::vector<std::string> permissions{};

  static void Describe(TypeInfo<AccessToken>& type);
};

// The result of a dialog or of a graph API request.
struct SocialAnswer {
  std::string error{};
  bool isCancelled = false;
  std::string text{};      // JSON, as the network sent it
  AccessToken token{};     // after a log-in; its text is empty when there is none
  Ref<Texture> picture{};  // when a picture was asked for

  static void Describe(TypeInfo<SocialAnswer>& type);
};

// A message from the player to friends, who may be playing or not.
struct AppRequest {
  std::string message{}, title{}, data{};
  std::vector<std::string> recipients{}, filters{};

  static void Describe(TypeInfo<AppRequest>& type);
};

struct SocialNetwork : OutsideService<SocialNetwork> {
  using Answer = Callback<void(std::optional<SocialAnswer>)>;  // nothing when the network gave none

  ServiceOperation<bool()> isInitialised{"SocialNetwork.isInitialised"};
  ServiceOperation<void(const Callback<void()>& done)> initialise{"SocialNetwork.initialise"};
  ServiceOperation<void()> activateApp{"SocialNetwork.activateApp"};

  ServiceOperation<bool()> isLoggedIn{"SocialNetwork.isLoggedIn"};
  ServiceOperation<std::optional<AccessToken>()> accessToken{"SocialNetwork.accessToken"};
  ServiceOperation<void(const std::vector<std::string>& readPermissions, const Answer&)> logIn{"SocialNetwork.logIn"};
  ServiceOperation<void()> logOut{"SocialNetwork.logOut"};
  ServiceOperation<void()> clearAccessToken{"SocialNetwork.clearAccessToken"};

  ServiceOperation<void(GraphMethod, const std::string& path, const Answer&)> askGraph{"SocialNetwork.askGraph"};
  ServiceOperation<void(const std::string& address, const Answer&)> shareLink{"SocialNetwork.shareLink"};
  ServiceOperation<ShareDialog()> shareDialog{"SocialNetwork.shareDialog"};
  ServiceOperation<void(ShareDialog)> setShareDialog{"SocialNetwork.setShareDialog"};
  ServiceOperation<void(const AppRequest&, const Answer&)> sendAppRequest{"SocialNetwork.sendAppRequest"};

  ServiceOperation<void(const std::string& name, std::optional<float> value)> logEvent{"SocialNetwork.logEvent"};
  ServiceOperation<void(float amount, const std::string& currency, const Table& parameters)> logPurchase{
      "SocialNetwork.logPurchase"};
};

}  // namespace Engine
