/*
 * Sends each event of an advertisement to the handler stored for it, by way of AdvertisementUtils.
 */
#include "services/ads/IVideoAdvertisement.h"

#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "services/ads/AdvertisementUtils.h"

void BaseVideoAdvertisement::ForceDestroy() {
  // Set before the cleanup, so that an event raised during OnForceDestroy already calls no
  // handler.
  mIsDestroyed = true;
  OnForceDestroy();
}

void BaseVideoAdvertisement::Call(Event event, const std::string& message) {
  AdvertisementUtils::CheckAndInvokeCallback(m_listeners[static_cast<size_t>(event)], shared_from_this(), message);
}

void BaseVideoAdvertisement::CallFailure(Event event, const Message& message, const char* step) {
  if (!message) {
    Engine::Log::Warning(
        Engine::Format("Advertisement.BaseVideoAdvertisement , get a null error message in {0} failed listener", step));
  }
  // A failure without a message is still told, with an empty text.
  Call(event, message.value_or(""));
}
