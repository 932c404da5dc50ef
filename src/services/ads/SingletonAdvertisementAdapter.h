#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Value.h"
#include "services/ads/SingletonAdvertisement.h"

// Turns an ad network's events for a placement into events of the advertisements that wait for it. The class for a real
// network supplies the three calls by placement id, and calls the listener's methods on the main thread.
//
// It holds advertisements weakly. Loads that are asked for during a show wait until 100 ms after its result.
class SingletonAdvertisementAdapter : public ISingletonAdvertisementListener,
                                      public std::enable_shared_from_this<SingletonAdvertisementAdapter> {
 public:
  using Advertisement = std::shared_ptr<SingletonAdvertisement>;

  // Runs delayed tasks by name.
  class AdapterHelper : public Engine::Component {
   public:
    using Task = Engine::Callback<void(Engine::Value)>;

    // After milliseconds of game time, in place of a pending task of that name.
    void PostDelayed(int64_t delay, const std::string& taskName, Task callback, Engine::Value arguments);
    void CancelTask(const std::string& taskName);
    void CancelAllTask();
    bool IsDestroy() const { return mIsDestroy; }
    void OnDestroyed() override;

    std::string Name;  // the type of its adapter

    static void Describe(Engine::TypeInfo<AdapterHelper>& type);

   private:
    Engine::Routine RunDelayed(int64_t delay, std::string taskName, Task callback, Engine::Value arguments);

    bool mIsDestroy = false;
    Engine::Dictionary<std::string, Engine::RoutineHandle> mTaskDictionary;
  };

  void Load(const Advertisement& advertisement);
  void Show(const Advertisement& advertisement);
  bool IsLoaded(const Advertisement& advertisement) { return IsLoaded(advertisement->PlacementId()); }
  void Remove(const Advertisement& advertisement);

  void OnLoadSuccessfully(const std::string& placementId) override;
  void OnLoadFailed(const std::string& placementId, const std::string& message) override;
  void OnAdvertisementPerformCompleted(const std::string& placementId) override;
  void OnAdvertisementPerformFailed(const std::string& placementId, const std::string& message) override;
  void OnAdvertisementInvalid(const std::string& placementId) override;
  void OnAdvertisementClicked(const std::string& placementId) override;

  static void Describe(Engine::TypeInfo<SingletonAdvertisementAdapter>& type);

 protected:
  virtual void Load(const std::string& placementId) = 0;
  virtual void Show(const std::string& placementId) = 0;
  virtual bool IsLoaded(const std::string& placementId) = 0;

 private:
  using WeakList = std::vector<std::weak_ptr<SingletonAdvertisement>>;
  using Action = std::function<void(const Advertisement&)>;

  void TakeLoading(const std::string& placementId, const Action& action);
  Advertisement FindPerforming(const std::string& placementId);
  void EndShow(const std::string& placementId, const Action& tell);
  void LoadNewAdvertisementAfterTheShowIfNecessary();
  AdapterHelper& GetHelper();

  // By placement id.
  Engine::Dictionary<std::string, std::weak_ptr<SingletonAdvertisement>> mPerformingDictionary;
  Engine::Dictionary<std::string, WeakList> mLoadingDictionary, mLoadedDictionary;

  Engine::Ref<AdapterHelper> mHelperReference;
  bool mIsInShowing = false;
  WeakList mShouldLoadAfterShowAdvertisementQueue;
};
