#pragma once

#include "services/ads/IVideoAdvertisement.h"

class SingletonAdvertisementAdapter;

// The events of an ad network that holds one ad for each placement, and names it only by that.
class ISingletonAdvertisementListener {
 public:
  virtual ~ISingletonAdvertisementListener() = default;

  // It can be shown.
  virtual void OnLoadSuccessfully(const std::string& placementId) = 0;
  // It could not be loaded.
  virtual void OnLoadFailed(const std::string& placementId, const std::string& message) = 0;
  // The player has seen it.
  virtual void OnAdvertisementPerformCompleted(const std::string& placementId) = 0;
  // It could not be shown.
  virtual void OnAdvertisementPerformFailed(const std::string& placementId, const std::string& message) = 0;
  // It has expired.
  virtual void OnAdvertisementInvalid(const std::string& placementId) = 0;
  // The player has tapped it.
  virtual void OnAdvertisementClicked(const std::string& placementId) = 0;

  static void Describe(Engine::TypeInfo<ISingletonAdvertisementListener>& type);
};

// One request for the ad of such a placement. All advertisements of a class share the adapter that the first of them
// made.
class SingletonAdvertisement : public BaseVideoAdvertisement, public ISingletonAdvertisementListener {
 public:
  explicit SingletonAdvertisement(std::string placementId) : mPlacementId(std::move(placementId)) {}

  const std::string& PlacementId() const { return mPlacementId; }

  void Load() override;
  void Show() override;
  bool IsLoaded() override;
  bool IsPerformed() const override { return mPerformed; }
  bool IsSingleton() const override { return true; }
  int64_t GetInvalidTime() const override { return VALID_TIME_INFINITE; }

  void OnLoadSuccessfully(const std::string&) override { CallOnLoadSuccessfullyListener(); }
  void OnLoadFailed(const std::string&, const std::string& message) override { CallOnLoadFailedListener(message); }
  void OnAdvertisementPerformCompleted(const std::string&) override { CallOnAdvertisementPerformCompletedListener(); }
  void OnAdvertisementPerformFailed(const std::string&, const std::string& message) override {
    CallOnAdvertisementPerformFailedListener(message);
  }
  void OnAdvertisementInvalid(const std::string&) override { CallOnAdvertisementInvalidListener(); }
  void OnAdvertisementClicked(const std::string&) override { CallOnAdvertisementClickListener(); }

  static void Describe(Engine::TypeInfo<SingletonAdvertisement>& type);

 protected:
  virtual std::shared_ptr<SingletonAdvertisementAdapter> GetAdapter() = 0;  // makes one
  void OnForceDestroy() override;

 private:
  std::shared_ptr<SingletonAdvertisementAdapter> SharedAdapter();
  std::shared_ptr<SingletonAdvertisement> Self();

  const std::string mPlacementId;
  bool mPerformed = false;
};
