/*
 * Keeps a stock of loaded advertisements, filled from generators in order of priority, with 0
 * asked first. A pass starts in LoadNewAdvertisement and moves to the next generator after a
 * failure; at the end of the list it has failed, and may be retried after a wait. Show takes the
 * front of the stock, and the result of the show starts the next pass. Advertisements report
 * through Handle, and scripts are told through TellLater, after a delay. Stop empties the stock
 * and refuses further work until Load.
 */
#include "services/ads/VideoAdvertisementManager.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "services/ads/AdvertisementUtils.h"

namespace {

constexpr int64_t kCallbackDelay = 500;  // milliseconds

void WaterfallInfo(const std::string& text) {
  Engine::Log::Info("Advertisement.VideoAdvertisementManager : " + text);
}
void WaterfallWarning(const std::string& text) {
  Engine::Log::Warning("Advertisement.VideoAdvertisementManager : " + text);
}
void WaterfallError(const std::string& text) {
  Engine::Log::Error("Advertisement.VideoAdvertisementManager : " + text);
}

// Decides when a performed advertisement is let go: at its result, or, when this is true, at the
// server's verdict.
bool WaitsForServer(const IVideoAdvertisement& advertisement) {
  return advertisement.HaveServerCallback() && advertisement.IsServerVerificationEnable();
}

// Milliseconds until it is to be replaced; nothing for one that never expires.
std::optional<int64_t> TimeUntilReplaced(const IVideoAdvertisement& advertisement) {
  const int64_t expiry = advertisement.GetInvalidTime();
  if (expiry == BaseVideoAdvertisement::VALID_TIME_INFINITE) return {};
  // Zero or less once the expiry is no further away than CHECK_OFFSET.
  return expiry - AdvertisementUtils::GetCurrentTimestamp() - VideoAdvertisementManager::CHECK_OFFSET;
}

}  // namespace

// ---- Waits ----

Engine::RoutineHandle VideoAdvertisementManager::HelpBehavior::After(int64_t milliseconds, Work work) {
  return StartRoutine(Wait(milliseconds, std::move(work)));
}

Engine::Routine VideoAdvertisementManager::HelpBehavior::Wait(int64_t milliseconds, Work work) {
  co_await Engine::Seconds(static_cast<double>(milliseconds) / 1000);
  // The work gets null when the manager is gone, and has to check for it. The temporary from
  // lock() lives until the statement ends, so the manager cannot be destroyed while the work runs.
  work(mManagerReference.lock().get());
}

VideoAdvertisementManager::HelpBehavior* VideoAdvertisementManager::GetHelpBehavior() {
  if (mIsStopped) {
    WaterfallWarning("manager is stopped , get help behavior failed");
    return nullptr;
  }
  // Made at first need and not in the constructor, where weak_from_this would still be empty.
  if (!mHelpBehaviorReference.WasSet() && mSceneObject) {
    mHelpBehaviorReference = mSceneObject->Add<HelpBehavior>();
    mHelpBehaviorReference->mManagerReference = weak_from_this();
  }
  return mHelpBehaviorReference;
}

// The argument types are deduced from the callback alone, so that a text literal, for example,
// converts to the string that the callback takes. An empty callback returns before a helper is
// made.
template <class... Args>
void VideoAdvertisementManager::TellLater(const Engine::Callback<void(Args...)>& callback,
                                          std::type_identity_t<Args>... args) {
  if (callback.IsEmpty()) return;
  HelpBehavior* helper = GetHelpBehavior();
  if (!helper) return WaterfallError("call function failed , help behavior is null");
  // Callback and arguments are copied, because the caller's are gone when the wait ends.
  helper->After(kCallbackDelay, [callback, args...](const VideoAdvertisementManager* manager) {
    if (!manager || manager->mIsStopped) return WaterfallWarning("manager is stopped , skip the callback");
    AdvertisementUtils::AvoidLuaException(callback, args...);
  });
}

// ---- What scripts call ----

VideoAdvertisementManager::VideoAdvertisementManager(std::vector<Generator> generators, Engine::Node* sceneObject,
                                                     int32_t cacheCount)
    : mCacheCount(std::max(cacheCount, 0)),
      mSceneObject(sceneObject ? sceneObject : &AdvertisementUtils::GetSceneObject()),
      mPriorityGeneratorList(std::move(generators)) {
  // FindGenerator answers null for the end of the list, so a nil generator would cut a pass short
  // and hide those after it.
  if (std::ranges::count(mPriorityGeneratorList, nullptr) > 0)
    throw Engine::ArgumentError("A generator of the list is nil.");
}

VideoAdvertisementManager::~VideoAdvertisementManager() {
  // The weak references to this manager have expired by now, so an event that a ForceDestroy
  // raises in here no longer reaches Handle.
  Stop();
  // The helper sits on a scene object that the manager does not own, and would otherwise stay
  // there.
  Engine::Destroy(mHelpBehaviorReference);
}

std::shared_ptr<VideoAdvertisementManager>& VideoAdvertisementManager::Instance() {
  struct Slot {
    std::shared_ptr<VideoAdvertisementManager> manager;
  };
  // Returned by reference, so that a caller can set the manager; it is null until one does.
  return Engine::FreshState<Slot>().manager;
}

void VideoAdvertisementManager::Load(bool reset) {
  // Retry passes false, as a refill at this point would let the retries go on without end.
  if (reset) RestoreRetries();
  // Has to come before the next call, which refuses to load while the manager is stopped.
  mIsStopped = mHasAdvertisementInLoadingAfterStopped = false;
  LoadNewAdvertisement(false);
}

bool VideoAdvertisementManager::IsLoaded() {
  if (mLoadedAdvertisementList.empty()) return false;
  // A copy, since DropLoaded takes the entry out of the list that it came from.
  const Advertisement first = mLoadedAdvertisementList.front();
  if (first->IsLoaded()) return true;
  WaterfallError("has an advertisement is not loaded in loaded advertisement list , advertisement name : " +
                 first->GetName());
  // Only the front is looked at, so the answer is false even when a good one stands behind it; the
  // next call sees that one.
  DropLoaded(first);
  if (LoadNewAdvertisementIfNecessary()) {
    WaterfallInfo("try to load a new one");
  } else {
    WaterfallWarning("after remove a invalid advertisement , it still don't need load a new advertisement");
  }
  return false;
}

int32_t VideoAdvertisementManager::GetCurrentLoadedAdvertisementPriority() {
  // IsLoaded may drop the front and start a pass, so asking for the priority can change the stock.
  return IsLoaded() ? mLoadedAdvertisementList.front()->GetIntTag() : -1;
}

bool VideoAdvertisementManager::Show() {
  if (IsShowing()) {
    WaterfallWarning("has an advertisement is in showing");
    return false;
  }
  if (mLoadedAdvertisementList.empty()) {
    WaterfallError("show failed caused by the count of loaded advertisement is zero");
    return false;
  }
  const Advertisement first = mLoadedAdvertisementList.front();
  // Takes out all entries of this advertisement. One of a singleton network may fill several
  // places, so showing it can empty the stock.
  RemoveLoaded(first);
  mPerformedAdvertisementList.push_back(first);
  if (!first->IsLoaded()) {
    WaterfallError("the advertisement is unloaded or invalid, but has been add to the loaded list");
    LoadNewAdvertisement(false);
    return false;
  }
  // Set before the show starts: OnPerformed accepts a result only from the advertisement named
  // here, and the result may come inside Show.
  m_showing = first;
  first->Show();
  return true;
}

void VideoAdvertisementManager::Stop() {
  // Set first, so that nothing the destruction below sets off can start a new pass.
  mIsStopped = true;
  // Read before the loop empties the list. It makes late answers to these loads be discarded.
  if (!mInLoadingAdvertisementList.empty()) mHasAdvertisementInLoadingAfterStopped = true;
  for (auto* list : {&mLoadedAdvertisementList, &mInLoadingAdvertisementList}) {
    // The list is emptied before the walk, so that events raised by ForceDestroy do not change
    // what is being walked.
    for (const Advertisement& advertisement : std::exchange(*list, {})) {
      // A singleton advertisement may stand in the list more than once; the check keeps it from
      // being destroyed again.
      if (!advertisement->IsDestroyed()) advertisement->ForceDestroy();
    }
  }
  // The one in show stays, so that it is still held when its result comes.
  std::erase_if(mPerformedAdvertisementList, [this](const Advertisement& each) { return each != m_showing; });
  if (mHelpBehaviorReference) mHelpBehaviorReference->StopAllRoutines();
}

// The increasing waits come first, then the fixed ones. EnableRetry(2, 5000, 3, 1000) allows 5
// retries, after 1000, 2000, 3000, 5000 and 5000 milliseconds.
VideoAdvertisementManager* VideoAdvertisementManager::EnableRetry(int32_t fixedRetryCount, int32_t fixedRetryInterval,
                                                                  int32_t increaseCount, int32_t increaseInterval) {
  mIsRetryEnable = true;
  mFixedRetryInterval = fixedRetryInterval;
  mRetryCount = fixedRetryCount + increaseCount;
  mIncreaseInterval = increaseInterval;
  mIncreaseCount = increaseCount;
  RestoreRetries();
  return this;
}

IVideoAdvertisementGenerator* VideoAdvertisementManager::FindGenerator(int32_t priority) const {
  // A priority outside the list gives null without a log line, since a pass uses that to find its
  // end.
  return priority >= 0 && priority < std::ssize(mPriorityGeneratorList) ? mPriorityGeneratorList[priority].get()
                                                                        : nullptr;
}

IVideoAdvertisementGenerator* VideoAdvertisementManager::LegalGenerator(int32_t priority) const {
  IVideoAdvertisementGenerator* generator = FindGenerator(priority);
  if (!generator) {
    WaterfallError("priority is illegal , priority : " + std::to_string(priority) +
                   " , generator size : " + std::to_string(mPriorityGeneratorList.size()));
  }
  return generator;
}

void VideoAdvertisementManager::DisableGeneratorByPriority(int32_t priority) {
  IVideoAdvertisementGenerator* generator = LegalGenerator(priority);
  if (!generator) return;
  // Disabled before the stock is refilled below, so that the new pass skips this generator.
  generator->Disable(true);
  // Walks a copy, as DropLoaded erases from the list itself, and for a singleton several entries
  // at once.
  for (const Advertisement& advertisement : std::vector(mLoadedAdvertisementList)) {
    if (advertisement->GetIntTag() == priority && !advertisement->IsDestroyed()) DropLoaded(advertisement);
  }
  for (const Advertisement& advertisement : std::vector(mInLoadingAdvertisementList)) {
    if (advertisement->GetIntTag() != priority) continue;
    std::erase(mInLoadingAdvertisementList, advertisement);
    advertisement->ForceDestroy();
  }
  LoadNewAdvertisementIfNecessary();
}

void VideoAdvertisementManager::EnableGeneratorByPriority(int32_t priority) {
  // Starts no load; the generator is asked again when a pass next reaches it.
  if (IVideoAdvertisementGenerator* generator = LegalGenerator(priority)) generator->Enable();
}

bool VideoAdvertisementManager::IsGeneratorEnable(int32_t priority) {
  IVideoAdvertisementGenerator* generator = LegalGenerator(priority);
  return generator && generator->IsEnable();
}

// ---- Passes and retries ----

int64_t VideoAdvertisementManager::Shortfall() const {
  // The stock aims at one more than the cache count, and loads under way count as stock. With a
  // cache count of 2, one loading and one loaded, 1 is missing. Below zero after a forced pass has
  // brought in one too many.
  return int64_t{mCacheCount} + 1 - std::ssize(mInLoadingAdvertisementList) - std::ssize(mLoadedAdvertisementList);
}

void VideoAdvertisementManager::LoadNewAdvertisement(bool force) {
  if (mIsStopped) {
    // Comes before `force` is looked at, so a stopped manager loads nothing even then.
    WaterfallInfo("manager is stopped , do not load a new one");
  } else if (force || Shortfall() > 0) {
    // One step before the first generator, because LoadNextPriorityAdvertisement counts up before
    // it looks.
    mCurrentPriority = -1;
    LoadNextPriorityAdvertisement();
  } else if (mLoadedAdvertisementList.empty()) {
    WaterfallInfo("advertisements are in loading , unnecessary to load a new one");
  } else {
    WaterfallInfo("advertisements are enough , unnecessary to load a new one");
    // Nothing was loaded, but the scripts asked and have a full stock, so they are told of a
    // success.
    NotifyLoaded();
  }
}

bool VideoAdvertisementManager::LoadNewAdvertisementIfNecessary() {
  if (mIsStopped || Shortfall() <= 0) return false;
  // The shortfall was tested above, so the pass is forced instead of testing it again.
  LoadNewAdvertisement(true);
  return true;
}

void VideoAdvertisementManager::LoadNextPriorityAdvertisement() {
  IVideoAdvertisementGenerator* generator = FindGenerator(++mCurrentPriority);
  // Disabled generators are skipped without being reported to the scripts as failures. When none
  // is left, the pass as a whole has failed.
  for (; generator && !generator->IsEnable(); generator = FindGenerator(++mCurrentPriority)) {
    WaterfallInfo("generator is disabled , skip it , generator : " + generator->TypeName());
  }
  if (!generator) {
    const std::string message = "can not load next priority advertisement , because has no available generator";
    WaterfallError(message);
    return OnLoadAdvertisementFailed(message);
  }

  const int32_t priority = mCurrentPriority;  // which moves on when Load answers at once
  const Advertisement advertisement = generator->Generate();
  advertisement->SetIntTag(priority);
  for (size_t index = 0; index < IVideoAdvertisement::kEventCount; ++index) {
    const auto event = static_cast<Event>(index);
    // The listener holds the manager weakly: the manager holds the advertisement, so a shared
    // pointer back would make a cycle that keeps both alive.
    advertisement->SetListener(
        event, [self = weak_from_this(), event](const Advertisement& source, const std::string& message) {
          if (const auto manager = self.lock()) manager->Handle(event, source, message);
        });
  }
  // Listeners and entry are in place before Load, which may answer at once.
  mInLoadingAdvertisementList.push_back(advertisement);
  advertisement->Load();
  WaterfallInfo("current priority : " + std::to_string(priority) +
                " , advertisement provider : " + generator->TypeName());
}

void VideoAdvertisementManager::OnLoadAdvertisementFailed(const std::string& message) {
  // A forced pass to replace an expiring advertisement may end here without a successor; the old
  // one is then dropped once it is due.
  RemoveOneWillInvalidAdvertisement();
  // The true marks the end of a whole pass, where OnLoadFailed passes false for a step. The count
  // of retries still includes the one scheduled next.
  TellLater(mOnLoadAdvertisementFailedListener, mLeftRetryCount, true, mCurrentPriority, message);
  if (mIsRetryEnable && mLeftRetryCount > 0) ScheduleRetry();
}

void VideoAdvertisementManager::ScheduleRetry() {
  HelpBehavior* helper = GetHelpBehavior();
  if (!helper) return WaterfallInfo("the help behavior is a null value , retry failed");
  --mIncreaseLeftRetryCount;
  // Below zero the increasing waits are used up. With a count of 3 and an interval of 1000, the
  // counter goes to 2, 1 and 0, which gives 1000, 2000 and 3000.
  const int64_t wait = mIncreaseLeftRetryCount < 0
                           ? mFixedRetryInterval
                           : int64_t{mIncreaseInterval} * (mIncreaseCount - mIncreaseLeftRetryCount);
  // At most one retry is pending, so two failed passes do not each bring a retry of their own.
  helper->mRetry.Stop();
  helper->mRetry = helper->After(wait, [](VideoAdvertisementManager* manager) {
    if (manager) manager->Retry();
  });
}

void VideoAdvertisementManager::Retry() {
  if (mLeftRetryCount > 0) {
    // Counted when the wait is over, not when it is scheduled, so a retry that is stopped while
    // waiting costs nothing.
    --mLeftRetryCount;
    return Load(false);
  }
  TellLater(mOnLoadAdvertisementFailedListener, mLeftRetryCount, true, mCurrentPriority,
            "try to get advertisement failed for " + std::to_string(mRetryCount) + " times , do not retry again");
}

void VideoAdvertisementManager::RestoreRetries() {
  mLeftRetryCount = mRetryCount;
  mIncreaseLeftRetryCount = mIncreaseCount;
}

void VideoAdvertisementManager::NotifyLoaded() {
  // A success gives back the full number of retries and starts the increasing waits again from the
  // shortest.
  RestoreRetries();
  // Counts places in the stock, so a singleton advertisement that fills three of them counts as
  // three.
  TellLater(mOnLoadAdvertisementSuccessfullyListener, static_cast<int32_t>(mLoadedAdvertisementList.size()),
            mCurrentPriority);
}

// ---- What advertisements tell ----

void VideoAdvertisementManager::Handle(Event event, const Advertisement& advertisement, const std::string& message) {
  switch (event) {
    case Event::LoadSucceeded:
      return OnLoadSucceeded(advertisement);
    case Event::LoadFailed:
      return OnLoadFailed(advertisement, message);
    case Event::PerformCompleted:
      return OnPerformed(advertisement, mOnAdvertisementPerformCompleteListener);
    case Event::PerformFailed:
      return OnPerformed(advertisement, mOnAdvertisementPerformFailedListener);
    case Event::ServerVerifySucceeded:
      return OnVerified(advertisement, "OnServerVerifySuccessfully", "remove verify successfully advertisement failed");
    case Event::ServerVerifyFailed:
      return OnVerified(advertisement, "OnServerVerifyFailed", "remove verify failed advertisement failed");
    case Event::Clicked:
      WaterfallInfo("OnAdvertisementClick");
      return TellLater(mOnAdvertisementClickListener, advertisement->GetIntTag());
    case Event::Invalid:
      return OnInvalid(advertisement);
  }
}

void VideoAdvertisementManager::OnLoadSucceeded(const Advertisement& advertisement) {
  if (advertisement->IsDestroyed()) {
    return WaterfallWarning("advertisement is mark as destroyed , skip it in load successfully callback");
  }
  // A load that was open at the stop may still answer; what it brings is destroyed instead of
  // stocked.
  if (mIsStopped && mHasAdvertisementInLoadingAfterStopped) {
    WaterfallWarning("state is stopped , discard the new advertisement");
    std::erase(mInLoadingAdvertisementList, advertisement);
    return advertisement->ForceDestroy();
  }
  if (std::erase(mInLoadingAdvertisementList, advertisement) == 0) {
    // Only logged: the advertisement is loaded and joins the stock all the same.
    Engine::Log::Error(
        "Advertisement.VideoAdvertisementManager ; remove loading failed advertisement failed , the advertisement may "
        "not add to mInLoadingAdvertisementList");
  }
  // A singleton network has one advertisement for a placement, so the same one fills the places
  // still free. With a cache count of 2 and nothing else loaded or loading, it is entered three
  // times.
  mLoadedAdvertisementList.push_back(advertisement);
  while (advertisement->IsSingleton() && Shortfall() > 0) mLoadedAdvertisementList.push_back(advertisement);
  ReplaceInvalidAdvertisementLater(advertisement);
  // Happens after a forced pass: with a cache count of 0, the expiring advertisement and its
  // successor make a shortfall of -1, and the one that is due is dropped.
  if (Shortfall() < 0) RemoveOneWillInvalidAdvertisement();
  if (!LoadNewAdvertisementIfNecessary()) WaterfallInfo("load finished");
  NotifyLoaded();
}

void VideoAdvertisementManager::OnLoadFailed(const Advertisement& advertisement, const std::string& message) {
  const IVideoAdvertisement& failed = *advertisement;
  WaterfallError("advertisement load failed , error message : " + message +
                 " , advertisement provider : " + Engine::ReadableName(typeid(failed).name()));
  if (failed.IsDestroyed())
    return WaterfallWarning("advertisement is mark as destroyed , skip it in load failed callback");
  advertisement->ForceDestroy();
  // Remembered here, so that the entry is gone before the early return for a stopped manager.
  const bool wasLoading = std::erase(mInLoadingAdvertisementList, advertisement) > 0;
  if (mIsStopped && mHasAdvertisementInLoadingAfterStopped) {
    return WaterfallWarning(
        "state is stopped , discard the failed advertisement and do not load a new advertisement again");
  }
  if (!wasLoading) {
    Engine::Log::Error(
        "Advertisement.VideoAdvertisementManager ; remote loading failed advertisement failed , the advertisement may "
        "not add to mInLoadingAdvertisementList");
  }
  IVideoAdvertisementGenerator* generator = FindGenerator(mCurrentPriority);
  if (!generator) {
    WaterfallError("current generator is a null value , priority : " + std::to_string(mCurrentPriority));
  } else if (AdvertisementAdvancedSettings::Instance().IsDisableGeneratorIfLoadFailed) {
    // A temporary disable, so passes skip this generator until its time is up, and the next pass
    // does not wait on it again.
    generator->Disable(false);
  }
  // With three generators, a failure at 0 or 1 goes on to the next, and one at 2 ends the pass
  // with the network's own message.
  if (mCurrentPriority >= std::ssize(mPriorityGeneratorList) - 1) return OnLoadAdvertisementFailed(message);
  TellLater(mOnLoadAdvertisementFailedListener, mLeftRetryCount, false, mCurrentPriority, message);
  LoadNextPriorityAdvertisement();
}

void VideoAdvertisementManager::OnPerformed(const Advertisement& advertisement, const PriorityListener& listener) {
  // A network may tell a result twice, and the scripts would reward the player twice.
  const bool isResult = advertisement == m_showing;
  // Cleared at the first result, so a repeat no longer counts as one and stops before the load and
  // the callback.
  if (isResult) m_showing = nullptr;
  // One that waits for the server stays in the list, and thereby alive, until OnVerified takes it
  // out.
  if (!WaitsForServer(*advertisement) && std::erase(mPerformedAdvertisementList, advertisement) == 0) {
    WaterfallWarning(
        "remove performed advertisement failed , the advertisement may not add to mPerformedAdvertisementList");
  }
  if (!isResult) return;
  // The replacement is asked for only now, after the show, and not when Show takes the
  // advertisement from the stock.
  LoadNewAdvertisement(false);
  TellLater(listener, advertisement->GetIntTag());
}

void VideoAdvertisementManager::OnVerified(const Advertisement& advertisement, const char* line,
                                           const char* warningWhenAbsent) {
  WaterfallInfo(line);
  // The other half of the release in OnPerformed. The verdict goes to the log and is not passed on
  // to the scripts.
  if (WaitsForServer(*advertisement) && std::erase(mPerformedAdvertisementList, advertisement) == 0) {
    WaterfallWarning(warningWhenAbsent);
  }
}

void VideoAdvertisementManager::OnInvalid(const Advertisement& advertisement) {
  // Does nothing to an advertisement in show, which has left the stock already, so a late expiry
  // does not destroy it under the player.
  DropLoaded(advertisement);
  if (!LoadNewAdvertisementIfNecessary()) {
    WaterfallWarning("after remove invalid advertisement , there are still do not need load new advertisement");
  }
}

// ---- The stock ----

void VideoAdvertisementManager::ReplaceInvalidAdvertisementLater(const Advertisement& advertisement) {
  const std::optional<int64_t> wait = TimeUntilReplaced(*advertisement);
  if (!wait) return;
  HelpBehavior* helper = GetHelpBehavior();
  if (!helper) {
    return Engine::Log::Error(
        "Advertisement.VideoAdvertisementManager help behavior is a null value , ReplaceInvalidAdvertisementLater "
        "failed");
  }
  // No wait is started for one that is due already. It stays in the stock until
  // RemoveOneWillInvalidAdvertisement, or an IsLoaded that finds it unloaded, takes it out.
  if (*wait < 0) {
    return WaterfallError("CheckAdvertisementIsValid failed , invalid time may is zero , interval time value : " +
                          std::to_string(*wait));
  }
  // Held weakly, so the wait does not keep a shown or dropped advertisement alive. If it is gone,
  // lock() gives null, which matches no entry, and nothing is loaded.
  helper->After(*wait, [expiring = std::weak_ptr(advertisement)](VideoAdvertisementManager* manager) {
    if (manager && std::ranges::count(manager->mLoadedAdvertisementList, expiring.lock()) > 0) {
      // Forced, because the expiring one still counts as stock. It can be shown until its
      // successor arrives.
      manager->LoadNewAdvertisement(true);
    }
  });
}

void VideoAdvertisementManager::RemoveOneWillInvalidAdvertisement() {
  std::vector<Advertisement>& loaded = mLoadedAdvertisementList;
  // A removal may take several entries.
  for (size_t end = loaded.size(); end > 0; end = std::min(end - 1, loaded.size())) {
    // Goes from the back, and the loop cuts its index to the new size after a removal. In S, A, S,
    // S with S unloaded, the first step removes all three S; the index then falls from 4 to 1, and
    // A is looked at next.
    if (loaded[end - 1]->IsLoaded()) continue;
    WaterfallWarning("advertisement is invalid , remove it from loaded list , index : " + std::to_string(end - 1));
    DropLoaded(loaded[end - 1]);
  }
  // At most one that is due is taken, besides the unloaded ones above. An advertisement without
  // expiry counts as 1 and so never matches.
  const auto expiring =
      std::ranges::find_if(loaded, [](const Advertisement& each) { return TimeUntilReplaced(*each).value_or(1) <= 0; });
  if (expiring != loaded.end()) DropLoaded(*expiring);
}

// By value: the caller's may be an entry of the list.
bool VideoAdvertisementManager::RemoveLoaded(Advertisement advertisement) {
  const bool wasLoaded = std::erase(mLoadedAdvertisementList, advertisement) > 0;
  // Goes by the stock being empty, not by what was removed, so it is told even when the
  // advertisement was not in the list.
  if (mLoadedAdvertisementList.empty()) TellLater(mOnNoAdvertisementAvailableListener);
  return wasLoaded;
}

void VideoAdvertisementManager::DropLoaded(Advertisement advertisement) {
  // Destroys only what was still in stock, which spares one that Show has taken out.
  if (RemoveLoaded(advertisement)) advertisement->ForceDestroy();
}
