#pragma once

#include <atomic>
#include <deque>
#include <mutex>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Listeners.h"
#include "services/ads/IVideoAdvertisement.h"

// What the video advertisements share: their node in the scene, and the way from an ad network's thread to the main
// one.
class AdvertisementUtils {
 public:
  // Runs what was posted to it, once a frame.
  class AdvertisementHelper : public Engine::Component {
   public:
    using PauseListener = Engine::Callback<void(bool)>;

    void Post(Engine::Callback<void()> callback);  // any thread may call; the callback runs on the main one
    bool IsRunInMainThread() const;                // false until this has started

    void AddOnApplicationPauseEvent(PauseListener listener) { mOnApplicationPauseEvent.AddOnce(std::move(listener)); }
    void RemoveOnApplicationPauseEvent(const PauseListener& listener) { mOnApplicationPauseEvent.Remove(listener); }

    void OnStart() override { mIsStart = true; }
    void OnFrame() override;
    void OnPaused(bool isPaused) override;

    static void Describe(Engine::TypeInfo<AdvertisementHelper>& type);

   private:
    Engine::Callback<void()> TakeTask();

    std::mutex m_mutex;  // guards the queue
    std::deque<Engine::Callback<void()>> mTaskQueue;
    std::atomic<bool> mQueueEmpty = true;  // lets an idle frame do without the lock
    std::atomic<bool> mIsStart = false;
    Engine::Listeners<bool> mOnApplicationPauseEvent;
  };

  static int64_t GetCurrentTimestamp();  // Unix milliseconds

  // The node of the advertisements, or the scene's node with that name. It is made when it is missing.
  static Engine::Node& GetSceneObject(const std::optional<std::string>& name = {});
  // The component that calls the advertisements' functions later. It is made when it is missing.
  static AdvertisementHelper& GetHelper();
  template <class T>
  static T& GetBehavior(bool singleton) {
    Engine::Node& node = GetSceneObject();
    T* present = singleton ? node.Get<T>() : nullptr;
    return present ? *present : *node.Add<T>();
  }

  // Calls the handler now, or on the main thread in the next frame; not for a destroyed advertisement. Any thread may
  // call.
  static void CheckAndInvokeCallback(const IVideoAdvertisement::Handler& handler,
                                     std::shared_ptr<IVideoAdvertisement> advertisement, const std::string& message);

  // A script's callback whose script state has ended leaves a warning instead.
  template <class... Args>
  static void AvoidLuaException(const Engine::Callback<void(Args...)>& callback, std::type_identity_t<Args>... args) {
    callback.IsDead() ? WarnOfDeadCallback() : callback(args...);
  }

  static void Describe(Engine::TypeInfo<AdvertisementUtils>& type);

 private:
  static void WarnOfDeadCallback();
};

// How long an advertisement may load, and what happens to a network that has none.
class AdvertisementAdvancedSettings {
 public:
  static AdvertisementAdvancedSettings& Instance();

  int64_t LoadTimeoutInterval = 30'000;  // milliseconds; no generator of this build reads it
  // Whether a generator whose advertisement failed to load is passed over for a while.
  bool IsDisableGeneratorIfLoadFailed = false;
  // For how many milliseconds a generator is passed over after a failed load.
  int64_t DisableIntervalWhileLoadFailed = 300'000;

  static void Describe(Engine::TypeInfo<AdvertisementAdvancedSettings>& type);
};
