/*
 * Brings the handlers of advertisements to the main thread and keeps the node and helper component
 * that this needs. An event enters through CheckAndInvokeCallback, which calls the handler at once
 * or queues it with Post; OnFrame then empties the queue. The queue is shared between threads
 * under a mutex, with an atomic flag beside it.
 */
#include "services/ads/AdvertisementUtils.h"

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/device/Work.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"

using AdvertisementHelper = AdvertisementUtils::AdvertisementHelper;

void AdvertisementHelper::Post(Engine::Callback<void()> callback) {
  const std::scoped_lock lock(m_mutex);
  mTaskQueue.push_back(std::move(callback));
  // Changed under the same lock as the queue, so that flag and queue agree whenever the lock is
  // free.
  mQueueEmpty = false;
}

// Before OnStart the answer is false even on the main thread, which makes CheckAndInvokeCallback
// queue the handler.
bool AdvertisementHelper::IsRunInMainThread() const {
  if (mIsStart) return Engine::IsMainThread();
  Engine::Log::Warning("Advertisement.AdvertisementUtils : can not call IsRunInMainThread while helper not started");
  return false;
}

// What a task posts runs in the same frame.
void AdvertisementHelper::OnFrame() {
  while (!mQueueEmpty) Engine::Guarded(TakeTask());
}

// The queue must not be empty, which OnFrame makes sure of through the flag. The task is returned
// rather than run here, because a task that posts another would lock the same mutex again while it
// is held.
Engine::Callback<void()> AdvertisementHelper::TakeTask() {
  const std::scoped_lock lock(m_mutex);
  Engine::Callback<void()> task = std::move(mTaskQueue.front());
  mTaskQueue.pop_front();
  mQueueEmpty = mTaskQueue.empty();
  return task;
}

void AdvertisementHelper::OnPaused(bool isPaused) {
  Engine::TellAll(mOnApplicationPauseEvent, isPaused);
}

int64_t AdvertisementUtils::GetCurrentTimestamp() {
  return Engine::Clock::UtcMilliseconds();
}

// Without a name it looks for "Advertisement". Only a node made here is marked to be kept through
// scene changes; one that is found is returned as it is.
Engine::Node& AdvertisementUtils::GetSceneObject(const std::optional<std::string>& name) {
  const std::string wanted = name.value_or("Advertisement");
  if (Engine::Node* present = Engine::Scene::Find(wanted)) return *present;
  Engine::Node& made = *Engine::Node::Make(wanted);
  Engine::Scene::KeepThroughScenes(made);
  return made;
}

AdvertisementHelper& AdvertisementUtils::GetHelper() {
  struct Cached {
    Engine::Ref<AdvertisementHelper> sHelperReference;
  };
  Engine::Ref<AdvertisementHelper>& helper = Engine::FreshState<Cached>().sHelperReference;
  if (!helper) helper = &GetBehavior<AdvertisementHelper>(true);
  return *helper.Get();
}

void AdvertisementUtils::CheckAndInvokeCallback(const IVideoAdvertisement::Handler& handler,
                                                std::shared_ptr<IVideoAdvertisement> advertisement,
                                                const std::string& message) {
  if (handler.IsEmpty()) return;
  if (advertisement->IsDestroyed()) {
    return Engine::Log::Warning("Advertisement.AdvertisementUtils : advertisement(" + advertisement->GetName() +
                                ") is destroyed , skip the callback");
  }
  // Holds copies of the handler and the message, and shares ownership of the advertisement, so all
  // three still exist when the call runs later.
  auto call = [handler, advertisement = std::move(advertisement), message] { handler(advertisement, message); };
  if (!Engine::IsMainThread()) {
    // Only the main thread may look for the helper. Posted work runs before the helper's frame.
    Engine::Post([call = std::move(call)] { GetHelper().Post(call); });
  } else if (GetHelper().IsRunInMainThread()) {
    call();
  } else {
    // The main thread, but the helper has not started: the call waits for its OnFrame.
    GetHelper().Post(std::move(call));
  }
}

void AdvertisementUtils::WarnOfDeadCallback() {
  Engine::Log::Warning(
      "Advertisement.AdvertisementUtils : lua state is destroyed , execute callback failed , exception info : "
      "LuaFunction has been disposed");
}

AdvertisementAdvancedSettings& AdvertisementAdvancedSettings::Instance() {
  struct Single {
    AdvertisementAdvancedSettings settings;
  };
  return Engine::FreshState<Single>().settings;
}
