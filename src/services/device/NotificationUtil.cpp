/*
 * Hands the push token from FirebaseUtil to the caller's callback and resets the badge through the
 * notification service, which leaves the counter m_badge_num as it is.
 */
#include "services/device/NotificationUtil.h"

#include "engine/device/Log.h"
#include "engine/phone/Notifications.h"
#include "services/reports/FirebaseUtil.h"

void NotificationUtil::ServerNotificationFireBase(TokenCallback callback) {
  FirebaseUtil::GetTokenId([callback = std::move(callback)](const std::string& token) {
    Engine::Log::Error("NotificationUtil GetAndSendNotiToken success ");
    callback(token);
  });
}

void NotificationUtil::ResetBadgeNumber() {
  Engine::Notifications::Current().resetBadge();
}
