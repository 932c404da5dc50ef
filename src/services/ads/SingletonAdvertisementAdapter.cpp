/*
 * Follows advertisements by placement id from loading to loaded to performing, and passes a
 * network event to those in the matching stage. Load files an advertisement as loading, a success
 * moves it to loaded, and Show makes it the performing one of its placement. The result of the
 * show removes that entry, tells the advertisement and posts the reload of the queued requests.
 * The lists are changed before a listener is told, because a listener may call straight back into
 * Load, Show or Remove.
 */
#include "services/ads/SingletonAdvertisementAdapter.h"

#include <algorithm>
#include <ranges>
#include <typeinfo>

#include "engine/device/Log.h"
#include "engine/values/TypeInfo.h"
#include "services/ads/AdvertisementUtils.h"

namespace {

using SingletonPointer = std::shared_ptr<SingletonAdvertisement>;
using SingletonList = std::vector<std::weak_ptr<SingletonAdvertisement>>;

std::string AdapterLine(const std::string& text) {
  return "Advertisement.SingletonAdvertisementAdapter : " + text;
}

// Takes entries out of the list from its last to its first: the dead ones with the warning, the others when `only` is
// null or names them. The action may change the list; what it adds is left for the next walk.
void TakeFromList(SingletonList& list, const SingletonPointer& only, const std::string& deadWarning,
                  const std::function<void(const SingletonPointer&)>& action) {
  // The walk needs a copy, since the action may add to or erase from the live list and so
  // invalidate its iterators.
  const SingletonList before = list;
  for (const auto& entry : before | std::views::reverse) {
    const SingletonPointer advertisement = entry.lock();
    if (advertisement && only && advertisement != only) continue;
    // Looked up again in the live list, as an earlier action may have removed it. A dead entry
    // locks to null and so matches a dead one. With the list A, dead, B and `only` naming A, B is
    // passed over, the dead one goes with the warning, then A goes.
    const auto place = std::ranges::find(list, advertisement, &std::weak_ptr<SingletonAdvertisement>::lock);
    if (place == list.end()) continue;
    // Erased before the action runs, so an advertisement that the action files again keeps its new
    // entry.
    list.erase(place);
    if (!advertisement) {
      Engine::Log::Warning(AdapterLine(deadWarning));
    } else if (action) {
      action(advertisement);
    }
  }
}

void TakeAllFromList(SingletonList& list, const std::function<void(const SingletonPointer&)>& action) {
  TakeFromList(list, nullptr, "found a null item in list , the item maybe has been destroyed already", action);
}

void RemoveFromPlacement(Engine::Dictionary<std::string, SingletonList>& lists, const SingletonPointer& advertisement) {
  const std::string& id = advertisement->PlacementId();
  // Find, unlike the index operator, makes no empty list for a placement that has none.
  if (SingletonList* list = lists.Find(id)) {
    TakeFromList(*list, advertisement, "the reference is null , remove it from list which placement id is (" + id + ")",
                 {});
  }
}

}  // namespace

// ---- What advertisements ask ----

void SingletonAdvertisementAdapter::Load(const Advertisement& advertisement) {
  // The flag covers all placements: during a show of one, loads for the others wait too.
  if (mIsInShowing) return mShouldLoadAfterShowAdvertisementQueue.push_back(advertisement);
  const std::string& id = advertisement->PlacementId();
  // Filed before the network is asked, because an answer given inside the call looks for its
  // receivers here.
  mLoadingDictionary[id].push_back(advertisement);
  // A placement that is ready already is answered at once, and with it the others that still wait
  // in its loading list.
  IsLoaded(id) ? OnLoadSuccessfully(id) : Load(id);
}

void SingletonAdvertisementAdapter::Show(const Advertisement& advertisement) {
  const std::string& id = advertisement->PlacementId();
  // Once out of the loaded list, it is no longer told when the placement expires.
  RemoveFromPlacement(mLoadedDictionary, advertisement);
  if (const auto* previous = mPerformingDictionary.Find(id); previous && !previous->expired()) {
    const std::string message =
        "it is previous advertisement , and it not be removed before showing next advertisement , force remove it";
    Engine::Log::Error(AdapterLine(message));
    // Ends the earlier show: it removes that entry and clears mIsInShowing, so both must be set
    // after this and not before.
    OnAdvertisementPerformFailed(id, message);
  }
  mPerformingDictionary.Set(id, advertisement);
  // Entry and flag are in place before the network is asked to show, since it may give the result
  // inside that call.
  mIsInShowing = true;
  Show(id);
}

void SingletonAdvertisementAdapter::Remove(const Advertisement& advertisement) {
  // A performing entry is left alone, because EndShow needs it to clear mIsInShowing. A queued
  // request stays too, and is dropped at the reload if it is destroyed by then.
  RemoveFromPlacement(mLoadingDictionary, advertisement);
  RemoveFromPlacement(mLoadedDictionary, advertisement);
}

// ---- What the network tells ----

void SingletonAdvertisementAdapter::TakeLoading(const std::string& placementId, const Action& action) {
  // An emptied list stays in the dictionary, so the line below is logged only for a placement for
  // which nothing was ever filed.
  if (WeakList* loading = mLoadingDictionary.Find(placementId)) return TakeAllFromList(*loading, action);
  Engine::Log::Info(AdapterLine("has no advertisement which placement id is (" + placementId + ") in loading map"));
}

void SingletonAdvertisementAdapter::OnLoadSuccessfully(const std::string& placementId) {
  TakeLoading(placementId, [&](const Advertisement& advertisement) {
    // In the loaded list before it is told, so that a listener which shows or removes it at once
    // finds it there.
    mLoadedDictionary[placementId].push_back(advertisement);
    advertisement->OnLoadSuccessfully(placementId);
  });
}

void SingletonAdvertisementAdapter::OnLoadFailed(const std::string& placementId, const std::string& message) {
  TakeLoading(placementId,
              [&](const Advertisement& advertisement) { advertisement->OnLoadFailed(placementId, message); });
}

void SingletonAdvertisementAdapter::OnAdvertisementInvalid(const std::string& placementId) {
  WeakList* loaded = mLoadedDictionary.Find(placementId);
  if (!loaded)
    return Engine::Log::Error(AdapterLine("the placementId which value is (" + placementId + ") is not exit in map"));
  TakeAllFromList(*loaded,
                  [&](const Advertisement& advertisement) { advertisement->OnAdvertisementInvalid(placementId); });
}

void SingletonAdvertisementAdapter::OnAdvertisementPerformCompleted(const std::string& placementId) {
  EndShow(placementId, [&](const Advertisement& shown) { shown->OnAdvertisementPerformCompleted(placementId); });
}

void SingletonAdvertisementAdapter::OnAdvertisementPerformFailed(const std::string& placementId,
                                                                 const std::string& message) {
  EndShow(placementId, [&](const Advertisement& shown) { shown->OnAdvertisementPerformFailed(placementId, message); });
}

void SingletonAdvertisementAdapter::OnAdvertisementClicked(const std::string& placementId) {
  // After the result the entry is gone, so a late click leaves only a line in the log.
  if (const Advertisement shown = FindPerforming(placementId)) shown->OnAdvertisementClicked(placementId);
}

SingletonAdvertisementAdapter::Advertisement SingletonAdvertisementAdapter::FindPerforming(
    const std::string& placementId) {
  const auto* entry = mPerformingDictionary.Find(placementId);
  // Null for a missing entry as well as for a dead one; the log line tells the two apart.
  const Advertisement shown = entry ? entry->lock() : nullptr;
  if (!shown) {
    Engine::Log::Error(AdapterLine(
        "the advertisement which placement id is (" + placementId +
        (entry ? ") has been destroyed already in performing dictionary" : ") is not exist in performing dictionary")));
  }
  return shown;
}

// The show is over also when its advertisement is gone: else no load would ever start again.
void SingletonAdvertisementAdapter::EndShow(const std::string& placementId, const Action& tell) {
  const Advertisement shown = FindPerforming(placementId);
  // A second result for the same show finds no entry and ends here, so the advertisement is told
  // once.
  if (!mPerformingDictionary.Remove(placementId)) return;
  // Cleared before the advertisement is told, so that a load it asks for in reply goes to the
  // network and not into the queue.
  mIsInShowing = false;
  if (shown) tell(shown);
  // Held weakly, so that a pending reload does not keep the adapter alive.
  const auto reload = [self = weak_from_this()](const Engine::Value&) {
    if (const auto adapter = self.lock()) adapter->LoadNewAdvertisementAfterTheShowIfNecessary();
  };
  // Posting under one name replaces a pending reload: two shows that end within 100 ms give one
  // reload, which takes the whole queue.
  GetHelper().PostDelayed(100, "LoadNewAdvertisementAfterTheShowIfNecessary", reload, {});
}

// During a new show they are queued again, for the reload after that one.
void SingletonAdvertisementAdapter::LoadNewAdvertisementAfterTheShowIfNecessary() {
  // The member is emptied first: a load that has to wait again goes into the new queue, not into
  // the one being walked.
  for (const auto& queued : std::exchange(mShouldLoadAfterShowAdvertisementQueue, {})) {
    const Advertisement advertisement = queued.lock();
    if (advertisement && !advertisement->IsDestroyed()) Load(advertisement);
  }
}

// ---- Delayed tasks ----

SingletonAdvertisementAdapter::AdapterHelper& SingletonAdvertisementAdapter::GetHelper() {
  if (mHelperReference && !mHelperReference->IsDestroy()) return *mHelperReference.Get();
  const std::string name = Engine::ReadableName(typeid(*this).name());
  const std::vector<AdapterHelper*> present = AdvertisementUtils::GetSceneObject().GetAll<AdapterHelper>();
  // Searched by the adapter's type name, so a helper made earlier for the same type is taken up
  // again instead of adding another.
  const auto own = std::ranges::find(present, name, &AdapterHelper::Name);
  AdapterHelper& helper = own != present.end() ? **own : AdvertisementUtils::GetBehavior<AdapterHelper>(false);
  helper.Name = name;
  mHelperReference = &helper;
  return helper;
}

using AdapterHelper = SingletonAdvertisementAdapter::AdapterHelper;

void AdapterHelper::PostDelayed(int64_t delay, const std::string& taskName, Task callback, Engine::Value arguments) {
  // Without this the earlier routine would run on, and its handle would be overwritten and lost.
  CancelTask(taskName);
  mTaskDictionary.Set(taskName, StartRoutine(RunDelayed(delay, taskName, std::move(callback), std::move(arguments))));
}

// The parameters are values because the coroutine outlives the call; references would dangle after
// the wait.
Engine::Routine AdapterHelper::RunDelayed(int64_t delay, std::string taskName, Task callback, Engine::Value arguments) {
  // The cast keeps fractions: 100 gives 0.1 seconds, where whole-number division would give 0.
  co_await Engine::Seconds(static_cast<double>(delay) / 1000);
  mTaskDictionary.Remove(taskName);  // first: the callback may post the name again
  callback(arguments);
}

void AdapterHelper::CancelTask(const std::string& taskName) {
  if (const Engine::RoutineHandle* pending = mTaskDictionary.Find(taskName)) pending->Stop();
  mTaskDictionary.Remove(taskName);
}

void AdapterHelper::CancelAllTask() {
  mTaskDictionary.Clear();
  StopAllRoutines();
}

void AdapterHelper::OnDestroyed() {
  // GetHelper reads this mark, and looks for another helper once it is set.
  mIsDestroy = true;
  CancelAllTask();
}
