/*
 * Runs one load as a chain of routines: wait for the content update, fetch the dependencies, get
 * the bundle, report. The steps share nothing but the Resource. Each looks after its waits whether
 * the resource was destroyed, and success shows only in the state eRS_Loaded, which
 * DownloadAssetBundle reads at the end to tell a loaded resource from a failed one.
 */
#include "framework/runtime/resources/DownLoadHelper.h"

#include "assets/bundles/DPResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/settings/Const.h"
#include "engine/content/Manifest.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/device/WebRequest.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/resources/DPResourceMgr.h"
#include "framework/runtime/resources/NewResourceMgr.h"

namespace MavoGame {
namespace {

constexpr int32_t kFightDownloadPriority = 10;
constexpr double kDownloadPollSeconds = 0.5;

// A shipped asset counts as present, zipped or not, and is never asked for as a download.
bool IsShippedAsset(const AssetInfo& asset) {
  return asset.m_is_local == AssetInfo::kShipped || asset.m_is_local == AssetInfo::kShippedZipped;
}

bool IsBundleDownloaded(const std::string& key, bool startsDownload) {
  return AssetUpdateManager::IsAssetDownloaded(ResInfo::PKG_NAME, key, startsDownload, kFightDownloadPriority);
}

// Opens the bundle of a finished request with `open`; the reason when the request or the bundle is bad.
template <class Open>
std::string TakeBundleAnswer(const Engine::WebRequest& request, Open open) {
  // An empty text means success. A failed request is caught first, so `open` never gets its data;
  // of the errors in `open`, only a bad format becomes text, and others pass on to the caller.
  if (request.HasFailed()) return request.ErrorText();
  try {
    open();
    return "";
  } catch (const Engine::FormatError& error) {
    return error.Message();
  }
}

void MarkResourceLoaded(Resource& res) {
  res.SetState(eResourceState::eRS_Loaded);
  // The last progress polled may be below 1, so it is completed here.
  res.SetDownLoadProcess(1);
}

// A reload cancels the download and makes the catalogue's records anew, so each record is asked for once.
Engine::Routine WaitForDownload(Resource& res) {
  const std::string key = res.GetResInfo()->GetAssetBundlePath();
  for (AssetInfoPtr requested; !res.IsDestroyed();) {
    if (AssetUpdateManager::AwaitsBaseCheck()) {
      co_await Engine::NextFrame();
      continue;
    }
    const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo(ResInfo::PKG_NAME, key);
    if (!asset) Engine::ReportMistake("[DownloadHelper.DownloadAssetBundle] Resource not exist:" + key);
    // The first round starts the download, because `requested` is still null. Later rounds find
    // the same record and only ask; after a reload the record differs and the download starts
    // again. Without a record there is nothing to wait for, and the load goes on to the next step.
    if (!asset || IsShippedAsset(*asset) || IsBundleDownloaded(key, asset != requested)) co_return;
    requested = asset;
    co_await Engine::Seconds(kDownloadPollSeconds);
  }
}

// The names are taken by value, because the routine outlives the expression that made the list.
Engine::Routine LoadDependencies(Resource& res, std::vector<std::string> names) {
  for (const std::string& name : names) {
    if (const std::shared_ptr<DPResource> held = DPResourceMgr::Required().GetResource(name)) {
      // A dependency that is already open only gains a user.
      held->AddRef();
      continue;
    }
    if (NewResourceMgr::Required().HasResource(name)) {
      Engine::Log::Error("加载依赖资源时有Resource资源");
      continue;
    }
    const std::string url = DeviceUrlOf(name);
    Engine::WebRequest request(url);
    request.Send();
    while (!request.IsDone() && !res.IsDestroyed()) co_await Engine::NextFrame();
    if (res.IsDestroyed()) co_return;
    const auto store = [&] { DPResourceMgr::Required().Add(name, Engine::Bundle::FromBytes(request.Data())); };
    // A dependency that fails is logged, and the remaining ones and the resource itself are still
    // loaded.
    if (!TakeBundleAnswer(request, store).empty()) Engine::Log::Error("依赖资源加载出错：" + name + "  " + url);
  }
}

Engine::Routine LoadLocalAssetBundle(Resource& res) {
  Engine::WebRequest request(res.GetFullUrl());
  request.Send();
  while (!request.IsDone() && !res.IsDestroyed()) {
    res.SetDownLoadProcess(request.Progress());
    co_await Engine::NextFrame();
  }
  if (res.IsDestroyed()) co_return;
  const std::string error = TakeBundleAnswer(request, [&] { res.SetResource(&request); });
  if (error.empty()) {
    MarkResourceLoaded(res);
  } else {
    // The state stays eRS_Loading here; DownloadAssetBundle turns it into eRS_NoFile.
    Engine::Log::Error("下载AssetBundle出错！地址：" + res.GetFullUrl() + "  " + error);
  }
}

// The loader would keep a bundle that is given back while it is on its way.
Engine::Routine GiveBackWhenDone(std::shared_ptr<ABDPCreateRequest> request, std::string path, std::string key) {
  while (!request->isDone()) co_await Engine::NextFrame();
  // After a reload the same key may belong to a newer load.
  if (!request->GetPackageInfo()->isDestoryed) DPResMgr::GetInstance()->UnLoadInFightGame(path, key);
}

Engine::Routine LoadAsset(Resource& res) {
  const std::string path = res.GetResInfo()->GetAssetPath(), key = res.GetResInfo()->GetAssetBundlePath();
  std::shared_ptr<ABDPCreateRequest> request;
  while (!(request = DPResMgr::GetInstance()->LoadInFightgame(ResInfo::PKG_NAME, path, key, false))) {
    // Until the content is complete the loader refuses everything; after that, only what its tables cannot find.
    if (Const::IS_DOWNLOAD_FINISH) co_return;
    co_await Engine::NextFrame();
    if (res.IsDestroyed()) co_return;
  }
  while (!request->isDone() && !res.IsDestroyed()) co_await Engine::NextFrame();
  if (Engine::Bundle* bundle = res.IsDestroyed() ? nullptr : request->GetAssetBundle()) {
    // The bundle is set before the state, so whoever sees eRS_Loaded finds the bundle too.
    res.SetResourceWithAssetBundle(bundle);
    MarkResourceLoaded(res);
  } else {
    // This branch serves a destroyed resource as well as a request without a bundle. The routine
    // runs on DPResMgr, so this helper is free for its next load meanwhile.
    DPResMgr::GetInstance()->StartRoutine(GiveBackWhenDone(request, path, key));
  }
}

// The shared pointer keeps the resource alive through all waits; the inner routines hold only
// references to it, and `info` refers to its description.
Engine::Routine DownloadAssetBundle(std::shared_ptr<Resource> res, ResourceCallback loaded) {
  const ResInfo& info = *res->GetResInfo();
  co_await WaitForDownload(*res);
  if (!res->IsDestroyed() && info.m_bDepend && NewResourceMgr::ABManifest) {
    const Engine::Routine dependencies =
        LoadDependencies(*res, NewResourceMgr::ABManifest->DependenciesOf(info.strUrl));
    co_await dependencies;
  }
  // Read once, so that the way of loading and the address in the log below agree.
  const bool isLocal = FightSession::Current().UseLocalAB();
  if (!res->IsDestroyed()) {
    const Engine::Routine bundle = isLocal ? LoadLocalAssetBundle(*res) : LoadAsset(*res);
    co_await bundle;
  }
  if (res->IsDestroyed()) {
    Engine::Log::Error("下次完成了，但是之前调用了销毁，此时不执行：" + (isLocal ? res->GetFullUrl() : info.strUrl));
    co_return;
  }
  // Whatever ended without eRS_Loaded has failed. The state is set before `loaded` is called, so
  // the callback can read the result.
  if (!res->IsLoaded()) res->SetState(eResourceState::eRS_NoFile);
  loaded(res);
}

}  // namespace

void DownLoadHelper::InitNewDownLoad(std::shared_ptr<Resource> res, ResourceCallback loaded) {
  // The handle of the previous load is replaced, so ask IsBusy before calling this.
  m_load = StartRoutine(DownloadAssetBundle(std::move(res), std::move(loaded)), RoutineOptions::KeepWhileHidden);
}

bool DownLoadHelper::CheckResNeedDownload(const Resource& res, bool& has_asset_info) {
  const std::string key = res.GetResInfo()->GetAssetBundlePath();
  const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo(ResInfo::PKG_NAME, key);
  has_asset_info = asset != nullptr;
  // Passing false only asks and starts no download. Without a record the answer is false too;
  // has_asset_info tells the two cases apart.
  return asset && !IsShippedAsset(*asset) && !IsBundleDownloaded(key, false);
}

}  // namespace MavoGame
