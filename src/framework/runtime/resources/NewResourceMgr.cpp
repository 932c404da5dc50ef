/*
 * Keeps resources by name in two maps, one for those in use and one for those parked until their
 * cache time is over. LoadResource puts a new resource into one of two queues, each with its own
 * helper. Update starts the loads, tells the listeners of finished ones, answers those who asked
 * later and destroys what has expired. UnLoadResource parks a resource without users, and
 * GetResource brings it back. Init must run first, because a queue without a helper only waits.
 */
#include "framework/runtime/resources/NewResourceMgr.h"

#include "assets/bundles/GoogleAssetMgr.h"
#include "base/runtime/GlobleConfig.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/resources/DownLoadHelper.h"
#include "framework/runtime/resources/ResourceKinds.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {
namespace {

// A failed resource whose listeners haven't been told yet doesn't count, so it isn't destroyed
// before they hear of it.
bool HasFailedForGood(const Resource& res) {
  return res.GetState() == eResourceState::eRS_NoFile && res.IsNotified();
}

// Scripts can rename a description, so a resource that its name does not find is looked for in the whole map.
const std::string* KeyOfResource(const NewResourceMgr::Resources& map, const std::shared_ptr<Resource>& res) {
  const std::string& name = res->GetResInfo()->strName;
  if (const std::shared_ptr<Resource>* found = map.Find(name); found && *found == res) return &name;
  for (const auto& [key, other] : map) {
    if (other == res) return &key;
  }
  return nullptr;
}

}  // namespace

// A waiting entity and its resource hold each other.
NewResourceMgr::~NewResourceMgr() {
  for (const Resources* map : {&m_mapResource, &m_mapUnLoad}) {
    for (const auto& [name, res] : *map) res->m_loadedEvent.Clear();
  }
}

void NewResourceMgr::Init() {
  // When either helper is gone, both are made anew on a fresh node.
  if (m_DelayQuestDownLoader.helper && m_DelayHasDownloadLoad.helper) return;
  Engine::Node* node = Engine::Node::Make("downLoadHelper");
  Engine::Scene::KeepThroughScenes(*node);
  m_DelayQuestDownLoader.helper = node->Add<DownLoadHelper>();
  m_DelayHasDownloadLoad.helper = node->Add<DownLoadHelper>();
}

std::shared_ptr<Resource> NewResourceMgr::NewResource(std::shared_ptr<ResInfo> info) {
  return MakeResourceOfKind(std::move(info));
}

std::shared_ptr<Resource> NewResourceMgr::LoadResource(const std::shared_ptr<ResInfo>& info,
                                                       ResourceCallback callback) {
  if (!info) throw Engine::NullReference("a resource needs a description");
  std::shared_ptr<Resource> res = GetResource(info->strName);
  if (!res) {
    res = NewResource(info);
    if (!res) {
      Engine::Log::Error("res is null:" + info->strName);
      return nullptr;
    }
    // GetResource counts a user for a resource it finds; this does the same for a new one, so each
    // successful LoadResource owes one UnLoadResource.
    res->AddRef();
    m_mapResource.Add(info->strName, res);
    bool hasAssetInfo = false;
    // Separate queues let bundles that are already on the device load while another waits for its
    // download. A resource without an asset record joins those on the device.
    const bool needsDownload = DownLoadHelper::CheckResNeedDownload(*res, hasAssetInfo);
    (needsDownload ? m_DelayQuestDownLoader : m_DelayHasDownloadLoad).waiting.push_back(res);
  }
  if (res->IsNotified()) {
    // Its event has already been raised, so a listener added now would wait in vain. Update calls
    // it instead, so the callback doesn't run inside LoadResource.
    m_listResLoaded.push_back({std::move(callback), res});
  } else {
    res->m_loadedEvent.Add(std::move(callback));
  }
  return res;
}

std::shared_ptr<Resource> NewResourceMgr::GetResource(std::string_view name) {
  if (const std::shared_ptr<Resource> parked = FindRecord(&m_mapUnLoad, name)) {
    // A parked resource returns without users and gets its first one below.
    m_mapResource.Set(std::string(name), parked);
    m_mapUnLoad.Remove(name);
  }
  std::shared_ptr<Resource> res = FindRecord(&m_mapResource, name);
  if (res && res->IsDestroyed()) {  // by a script, behind the manager's back
    m_mapResource.Remove(name);
    // With null, LoadResource makes a new resource under the same name.
    return nullptr;
  }
  if (res) res->AddRef();
  return res;
}

bool NewResourceMgr::UnLoadResource(std::shared_ptr<Resource> res, bool atOnce) {
  const std::string* key = res ? KeyOfResource(m_mapResource, res) : nullptr;
  // Only resources in use are counted down; for a parked or unknown one nothing changes.
  if (!key || res->SubRef() > 0) return false;
  // The key may lie inside the map entry that is removed next, so it is copied.
  const std::string name = *key;
  m_mapResource.Remove(name);
  // A failed resource isn't parked, so the next load of that name tries again instead of finding
  // the old failure.
  if (atOnce || HasFailedForGood(*res)) {
    res->Destroy();
  } else {
    m_mapUnLoad.Set(name, std::move(res));
  }
  return false;
}

void NewResourceMgr::LoadQueue::Step(NewResourceMgr& manager) {
  if (waiting.empty()) return;
  const std::shared_ptr<Resource> res = waiting.front();
  // The resource stays at the front while it loads and leaves in a later step, when its state
  // shows the end. Its successor starts one step after that at the earliest.
  if (res->GetState() != eResourceState::eRS_None && res->GetState() != eResourceState::eRS_Loading)
    return waiting.pop_front();
  // One that is loading without a busy helper has lost its helper, and starts again on the new one.
  if (!helper || helper->IsBusy()) return;
  // Set before the load starts, so that it can't overwrite the result of one that ends at once.
  res->SetState(eResourceState::eRS_Loading);
  helper->InitNewDownLoad(res, {&manager, &NewResourceMgr::OnDownLoadend});
  const SceneMgr* scene = SceneMgr::Instance();
  if (scene && scene->IsLoaded()) FightSession::Current().StatisticResId(res->GetResInfo()->nResID);
}

void NewResourceMgr::Update(float /*fTime*/, float fDTime) {
  m_DelayQuestDownLoader.Step(*this);
  m_DelayHasDownloadLoad.Step(*this);
  NotifyOne();
  // A callback may load more and add to the list. Taking the list out first keeps the loop valid,
  // and the new requests wait for the next Update.
  for (const AsynResLoaded& request : std::exchange(m_listResLoaded, {}))
    Engine::Guarded([&] { request.call(request.res); });
  DestroyExpired(fDTime);
}

// Handles a single resource in each Update, which spreads the work of many finished loads over
// several frames.
void NewResourceMgr::NotifyOne() {
  if (m_DelayNotifyDownLoaded.empty()) return;
  const std::shared_ptr<Resource> res = std::move(m_DelayNotifyDownLoaded.front());
  m_DelayNotifyDownLoaded.pop_front();
  // The resource's own work comes before the event, so listeners find it done. Outside the game
  // state, or after a failure, it is skipped, but the event is still raised.
  if (GlobleConfig::m_gameState == eGameState::Game && res->IsLoaded() && res->HasAssets())
    Engine::Guarded([&] { res->OnLoadedLogic(); });
  res->OnLoadedEvent();
}

void NewResourceMgr::DestroyExpired(float seconds) {
  RecordList<Resource> expired;
  for (const auto& [name, res] : m_mapUnLoad) {
    // UpdatingCacheTime stands first so that time runs for each parked resource, whatever the
    // other conditions say.
    if (!res->UpdatingCacheTime(seconds) && !HasFailedForGood(*res) && !res->IsDestroyed()) continue;
    expired.push_back(res);
    m_mapUnLoad.Remove(name);
  }
  // Destroyed only after the loop, when the map no longer holds them.
  for (const std::shared_ptr<Resource>& res : expired) res->Destroy();
}

void NewResourceMgr::Destroy() {
  // The queues are emptied first, so no load or notice is left for a resource that is destroyed
  // below.
  m_DelayQuestDownLoader.waiting.clear();
  m_DelayHasDownloadLoad.waiting.clear();
  m_DelayNotifyDownLoaded.clear();
  m_listResLoaded.clear();
  for (Resources* map : {&m_mapResource, &m_mapUnLoad}) {
    for (const auto& [name, res] : std::exchange(*map, {})) res->Destroy();
  }
}

// False means that nothing was started and onLoaded won't be called. Otherwise onLoaded hears of a
// failure too: a null bundle gives eRS_NoFile, with the progress at 1 all the same.
bool NewResourceMgr::DownloadGoogleResource(std::shared_ptr<Resource> res, ResourceCallback onLoaded) {
  if (!GoogleAssetMgr::HasPackage("", ResInfo::PKG_NAME)) return false;
  // The package is asked for flat names: "a/b" becomes "a@b".
  const std::string path = Engine::Replace(res->GetResInfo()->GetAssetPath(), "/", "@");
  GoogleAssetMgr::LoadAssetBundle("", ResInfo::PKG_NAME, path, nullptr, [res, onLoaded](Engine::Bundle* bundle) {
    res->SetResourceWithAssetBundle(bundle);
    res->SetState(bundle ? eResourceState::eRS_Loaded : eResourceState::eRS_NoFile);
    res->SetDownLoadProcess(1);
    onLoaded(res);
  });
  return true;
}

}  // namespace MavoGame
