#pragma once

#include "engine/scene/Node.h"
#include "services/ads/IVideoAdvertisement.h"

// Makes the advertisements of one placement of one ad network. Always held by a shared_ptr.
class IVideoAdvertisementGenerator : public std::enable_shared_from_this<IVideoAdvertisementGenerator> {
 public:
  virtual ~IVideoAdvertisementGenerator() = default;

  virtual std::shared_ptr<IVideoAdvertisement> Generate() = 0;
  // Shows test advertisements. Returns itself, for a chain of calls.
  virtual IVideoAdvertisementGenerator* SetAsTest() = 0;
  // A VideoAdvertisementManager passes over it, until Enable or for the time of the advanced settings. Returns itself.
  virtual IVideoAdvertisementGenerator* Disable(bool forever) = 0;
  // Ends Disable, unless this build lacks the ad network. Returns itself.
  virtual IVideoAdvertisementGenerator* Enable() = 0;
  virtual bool IsEnable() = 0;

  std::string TypeName() const;  // for log lines

  static void Describe(Engine::TypeInfo<IVideoAdvertisementGenerator>& type);
};

// Base of the generators: the placement, and whether it may be asked now.
class BaseVideoAdvertisementGenerator : public IVideoAdvertisementGenerator {
 public:
  // Throws ArgumentError when the running platform's is empty.
  BaseVideoAdvertisementGenerator(const std::string& androidPlacementId, const std::string& iOsPlacementId);

  IVideoAdvertisementGenerator* SetAsTest() override;
  IVideoAdvertisementGenerator* Disable(bool forever) override;
  IVideoAdvertisementGenerator* Enable() override;
  bool IsEnable() override;

  virtual std::string GetTestPlacementId(const std::string& placementId) const = 0;
  virtual bool IsDefine() const = 0;  // whether this build has the ad network
  const std::string& GetPlacementId() const { return mPlacementId; }
  bool IsTest() const { return mIsTest; }

  static void Describe(Engine::TypeInfo<BaseVideoAdvertisementGenerator>& type);

 private:
  std::string mPlacementId;
  bool mIsTest = false;
  bool mIsDisabled = false, mIsDisabledForever = false;
  double mEnableTime = 0;  // real time at which a temporary disable ends
};

// Of an ad network that this build doesn't have: it keeps its settings and is never enabled.
class FacebookVideoAdvertisementGenerator : public BaseVideoAdvertisementGenerator {
 public:
  FacebookVideoAdvertisementGenerator(const std::string& androidPlacementId, const std::string& iOsPlacementId,
                                      Engine::Node* sceneObject);

  FacebookVideoAdvertisementGenerator* EnableServerVerification(std::string userId, std::string rewardId);
  std::shared_ptr<IVideoAdvertisement> Generate() override { return std::make_shared<InvalidAdvertisement>(); }
  std::string GetTestPlacementId(const std::string& placementId) const override;
  bool IsDefine() const override { return false; }

  static void Describe(Engine::TypeInfo<FacebookVideoAdvertisementGenerator>& type);

 private:
  Engine::Ref<Engine::Node> m_sceneObject;
  std::string m_userId, m_rewardId;
};

// Of an ad network that this build doesn't have: it keeps its settings and is never enabled.
class GoogleVideoAdvertisementGenerator : public BaseVideoAdvertisementGenerator {
 public:
  GoogleVideoAdvertisementGenerator(const std::string& androidApplicationId, const std::string& iosApplicationId,
                                    const std::string& androidPlacementId, const std::string& iOsPlacementId);
  GoogleVideoAdvertisementGenerator(const std::string& androidPlacementIds, const std::string& iOSPlacementIds)
      : GoogleVideoAdvertisementGenerator("invalid application id", "invalid application id", androidPlacementIds,
                                          iOSPlacementIds) {}

  GoogleVideoAdvertisementGenerator* SetTestDeviceId(std::string deviceId);
  GoogleVideoAdvertisementGenerator* EnableServerVerification(std::string userId, std::string customData);
  std::shared_ptr<IVideoAdvertisement> Generate() override { return std::make_shared<InvalidAdvertisement>(); }
  std::string GetTestPlacementId(const std::string& /*placementId*/) const override { return "invalid placement id"; }
  bool IsDefine() const override { return false; }

  static void Describe(Engine::TypeInfo<GoogleVideoAdvertisementGenerator>& type);

 private:
  std::string m_applicationId, m_testDeviceId, m_userId, m_customData;
};
