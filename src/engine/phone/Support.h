#pragma once

#include <string>

#include "engine/phone/Service.h"

namespace Engine {

// What the support staff see of the player.
struct SupportProfile {
  std::string userName{}, serverId{}, tags{};
  std::string customData{};  // JSON

  static void Describe(TypeInfo<SupportProfile>& type);
};

// Where the player asks for help.
struct Support : OutsideService<Support> {
  ServiceOperation<void(const std::string& domain, const std::string& appId)> initialise{"Support.initialise"};
  ServiceOperation<void(const std::string& userId, const SupportProfile&)> logIn{"Support.logIn"};
  ServiceOperation<void(const SupportProfile&)> updateUser{"Support.updateUser"};
  // The welcome message may be empty.
  ServiceOperation<void(const std::string& entrance, const std::string& welcome)> show{"Support.show"};
  ServiceOperation<void(const std::string& language)> setLanguage{"Support.setLanguage"};
  ServiceOperation<void()> fetchUnreadCount{"Support.fetchUnreadCount"};  // ends in messageArrived

  ServiceEvent<> initialised, loggedIn;
  ServiceEvent<std::string> messageArrived;  // its text tells how many are unread
};

}  // namespace Engine
