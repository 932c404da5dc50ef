/*
 * Keeps the settings of a generator: the placement id of the running platform, test mode, and
 * whether it may be asked at the moment. Disable sets a mark, for a time or forever, and Enable
 * clears both. No timer runs: IsEnable itself lifts a temporary mark when it is asked after the
 * time is up. For a network that the build lacks, IsEnable is false whatever the marks say.
 */
#include "services/ads/VideoAdvertisementGenerator.h"

#include <typeinfo>

#include "core/device/DeviceTexts.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"
#include "services/ads/AdvertisementUtils.h"

namespace {

// Returns one of its own arguments by reference, so the caller has to copy it at once, as the
// constructors do. Only the id of the running platform is checked; the other may be empty.
const std::string& IdOfPlatform(const std::string& android, const std::string& ios, const char* errorWhenEmpty) {
  const std::string& id = IsIOS() ? ios : android;
  if (id.empty()) throw Engine::ArgumentError(errorWhenEmpty);
  return id;
}

}  // namespace

std::string IVideoAdvertisementGenerator::TypeName() const {
  return Engine::ReadableName(typeid(*this).name());
}

BaseVideoAdvertisementGenerator::BaseVideoAdvertisementGenerator(const std::string& androidPlacementId,
                                                                 const std::string& iOsPlacementId)
    : mPlacementId(IdOfPlatform(androidPlacementId, iOsPlacementId, "the placement ids is null or empty")) {}

IVideoAdvertisementGenerator* BaseVideoAdvertisementGenerator::SetAsTest() {
  // Sets the mark and reads the old one in one step. A second call leaves the id as it is, instead
  // of making a test id from a test id.
  if (std::exchange(mIsTest, true)) return this;
  mPlacementId = GetTestPlacementId(mPlacementId);
  Engine::Log::Info("Advertisement.BaseVideoAdvertisementGenerator : set as test, test placement id : " + mPlacementId +
                    " , generator : " + TypeName());
  return this;
}

IVideoAdvertisementGenerator* BaseVideoAdvertisementGenerator::Disable(bool forever) {
  mIsDisabled = true;
  if (forever) {
    // A later temporary Disable does not clear this, so forever wins.
    mIsDisabledForever = true;
  } else {
    // The setting is in milliseconds and the clock in seconds: 1500 ends the pause 1.5 seconds
    // from now. Another temporary Disable starts the time anew.
    mEnableTime = Engine::Clock::PreciseRealTime() +
                  AdvertisementAdvancedSettings::Instance().DisableIntervalWhileLoadFailed / 1000.0;
  }
  return this;
}

IVideoAdvertisementGenerator* BaseVideoAdvertisementGenerator::Enable() {
  // mEnableTime may still lie ahead, but it is read only to lift the mark, which is gone already.
  if (IsDefine()) mIsDisabled = mIsDisabledForever = false;
  return this;
}

bool BaseVideoAdvertisementGenerator::IsEnable() {
  // The permanent mark has to be tested before the time: mEnableTime starts at 0, so the next line
  // would lift mIsDisabled at once.
  if (!IsDefine() || mIsDisabledForever) return false;
  if (Engine::Clock::PreciseRealTime() >= mEnableTime) mIsDisabled = false;
  return !mIsDisabled;
}

FacebookVideoAdvertisementGenerator::FacebookVideoAdvertisementGenerator(const std::string& androidPlacementId,
                                                                         const std::string& iOsPlacementId,
                                                                         Engine::Node* sceneObject)
    : BaseVideoAdvertisementGenerator(androidPlacementId, iOsPlacementId),
      m_sceneObject(sceneObject ? sceneObject : &AdvertisementUtils::GetSceneObject()) {}

FacebookVideoAdvertisementGenerator* FacebookVideoAdvertisementGenerator::EnableServerVerification(
    std::string userId, std::string rewardId) {
  m_userId = std::move(userId);
  m_rewardId = std::move(rewardId);
  return this;
}

std::string FacebookVideoAdvertisementGenerator::GetTestPlacementId(const std::string& placementId) const {
  constexpr const char* kTestPrefix = "VID_HD_16_9_15S_APP_INSTALL#";
  // An id that has the prefix anywhere in it is returned unchanged, so the prefix is not put on
  // twice.
  if (placementId.find(kTestPrefix) == placementId.npos) return kTestPrefix + placementId;
  Engine::Log::Info("Advertisement.FacebookVideoAdvertisementGenerator : the placement id is test id already");
  return placementId;
}

GoogleVideoAdvertisementGenerator::GoogleVideoAdvertisementGenerator(const std::string& androidApplicationId,
                                                                     const std::string& iosApplicationId,
                                                                     const std::string& androidPlacementId,
                                                                     const std::string& iOsPlacementId)
    : BaseVideoAdvertisementGenerator(androidPlacementId, iOsPlacementId),
      m_applicationId(
          IdOfPlatform(androidApplicationId, iosApplicationId, "application id could not be a null or empty value")) {}

GoogleVideoAdvertisementGenerator* GoogleVideoAdvertisementGenerator::SetTestDeviceId(std::string deviceId) {
  m_testDeviceId = std::move(deviceId);
  return this;
}

GoogleVideoAdvertisementGenerator* GoogleVideoAdvertisementGenerator::EnableServerVerification(std::string userId,
                                                                                               std::string customData) {
  m_userId = std::move(userId);
  m_customData = std::move(customData);
  return this;
}
