#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Push messages. The scripts get the device's token here and send it to the game server.
class NotificationUtil {
 public:
  using TokenCallback = Engine::Callback<void(std::string)>;

  static inline int32_t m_badge_num = 0;

  // At once when the token is known, else when it comes; only the last one that waits. Never without the service.
  static void ServerNotification(TokenCallback callback) { ServerNotificationFireBase(std::move(callback)); }
  static void ServerNotificationFireBase(TokenCallback callback);
  // This platform has no local notifications.
  static void Notification(int64_t /*time*/, const std::string& /*str_notify*/, const std::string& /*alertAction*/) {}
  static void ResetBadgeNumber();
  static void ResetBadgeCount() { m_badge_num = 0; }

  static void Describe(Engine::TypeInfo<NotificationUtil>& type);
};

// Has no behaviour on this platform; templates may name it.
class NotiHelper : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<NotiHelper>& type);
};
