/*
 * Opens bundles that lie inside larger installed files, by turning tag, pack and path into a file,
 * an offset and a size. Bundles are opened at the offset directly, while streams and byte reads
 * also get the size. Loads with callbacks share one routine for each key, and Finish answers all
 * who joined. A stream recorded with a bundle, or first with its request, stays in shared lists
 * until the bundle's unload event closes it; self must have run to listen for that.
 */
#include "assets/bundles/GoogleAssetMgr.h"

#include <algorithm>

#include "assets/bundles/CloseBundle.h"
#include "assets/bundles/GooglePackConfig.h"
#include "assets/bundles/PartialStream.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/settings/Const.h"
#include "engine/content/Bundle.h"
#include "engine/content/BundleHead.h"
#include "engine/content/LoadRequest.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"

using Engine::Bundle;
using Engine::FileRange;
using Engine::Log;
using MavoGame::FG_EventSystemMgr;

namespace {

// A stream recorded with a request waits in allABRequestList until the load is done, then moves to
// ab2StreamDic, where the unload event finds it by its bundle. streamsOpened only counts up;
// closing a stream doesn't lower it.
struct PackLoaderState {
  struct BundleStream {
    Engine::Ref<Bundle> bundle;
    GoogleAssetMgr::StreamPtr stream;
  };
  struct ABRequest2StreamData {
    std::shared_ptr<Engine::LoadRequest> request;
    GoogleAssetMgr::StreamPtr stream;
  };

  Engine::Ref<GoogleAssetMgr> m_instance;
  std::vector<BundleStream> ab2StreamDic;
  std::vector<ABRequest2StreamData> allABRequestList;
  int32_t streamsOpened = 0;
  bool isInitListener = false;
};

PackLoaderState& PackLoader() {
  return Engine::FreshState<PackLoaderState>();
}

constexpr auto kBundleUnload = MavoGame::FG_GameEvent::AssetBundle_Unload;

// Where an asset lies in the installed file. A range that the index gets wrong is logged behind the prefix.
std::optional<FileRange> FindInPack(std::string_view tag, std::string_view pack, std::string_view path,
                                    std::string_view prefix = "GoogleAssetMgr ") {
  GooglePackConfig::AssetInfo asset;
  FileRange location;
  if (!GooglePackConfig::GetAssetInfoAndLocation(tag, pack, path, asset, location)) return std::nullopt;
  // The asset's offset is relative to its pack: a pack at 1000 with an asset at 200 gives 1200.
  const FileRange range{location.path, location.offset + asset.offet, asset.size};
  // In a pack of 300 bytes an asset of 50 may start at 250 at the latest. Subtracting the size
  // avoids a sum that a very large offset could overflow. An empty asset is refused.
  if (asset.offet >= 0 && asset.size > 0 && asset.offet <= location.size - asset.size) return range;
  Log::Error(std::string(prefix) +
             Engine::Format("ReadAssetBytes Failed, Invalid argument, offset={0}, size={1}", range.offset, range.size));
  return std::nullopt;
}

std::optional<FileRange> FindBundleInPack(std::string_view tag, std::string_view pack, std::string_view path,
                                          const std::string& operation) {
  if (pack.empty() || path.empty()) {
    Log::Error("[GoogleAssetMgr] " + operation + " failed, assetPackName or assetBundlePath is nil");
    return std::nullopt;
  }
  const std::optional<FileRange> range = FindInPack(tag, pack, path);
  if (!range) Log::Error("[GoogleAssetMgr] LoadAssetBundle failed, GetAssetStream is nil");
  return range;
}

std::string PathOfStream(const GoogleAssetMgr::StreamPtr& stream, const std::string& otherwise) {
  const auto* partial = dynamic_cast<const PartialStream*>(stream.get());
  return partial ? partial->assetBundlePath : otherwise;
}

// The iterator is good only until the list changes.
auto FindBundleStream(const Bundle* bundle) {
  return std::ranges::find_if(PackLoader().ab2StreamDic,
                              [&](const auto& entry) { return entry.bundle.Get() == bundle; });
}

}  // namespace

GoogleAssetMgr* GoogleAssetMgr::self() {
  PackLoaderState& state = PackLoader();
  if (!state.m_instance) {
    Engine::Node* node = Engine::Node::Make("GoogleAssetMgr");
    Engine::Scene::KeepThroughScenes(*node);
    state.m_instance = node->Add<GoogleAssetMgr>();
  }
  // Checked apart from the instance, because OnReload removes the listener without removing the
  // manager.
  if (!std::exchange(state.isInitListener, true)) {
    FG_EventSystemMgr::Instance()->AddListener(kBundleUnload, &OnAssetBundleUnload);
  }
  return state.m_instance;
}

bool GoogleAssetMgr::HasPackage(Text tag, Text pkgName) {
  return GooglePackConfig::HasPackage(tag, pkgName);
}

Bundle* GoogleAssetMgr::LoadAssetBundle(Text tag, Text assetPackName, Text assetBundlePath) {
  const auto range = FindBundleInPack(tag, assetPackName, assetBundlePath, "LoadAssetBundle");
  return range ? Bundle::Open(range->path, range->offset) : nullptr;
}

std::shared_ptr<Engine::LoadRequest> GoogleAssetMgr::LoadAssetBundleAsync(Text tag, Text assetPackName,
                                                                          Text assetBundlePath) {
  const auto range = FindBundleInPack(tag, assetPackName, assetBundlePath, "LoadAssetBundleAsync");
  return range ? Bundle::OpenLater(range->path, range->offset) : nullptr;
}

void GoogleAssetMgr::LoadAssetBundle(Text tag, Text assetPackName, Text assetBundlePath,
                                     Engine::Callback<void(float)> onProgress,
                                     Engine::Callback<void(Bundle*)> onFinish) {
  if (assetPackName.empty() || assetBundlePath.empty()) return onFinish(nullptr);
  GoogleAssetMgr& manager = *self();
  const std::string key = std::string(tag).append("#").append(assetPackName).append("#").append(assetBundlePath);
  // Has to be asked before the next line, whose operator[] creates the entry. A second caller for
  // the same key only adds its callbacks and shares the running load.
  const bool isRunning = manager.m_loadingTask.Contains(key);
  AssetPkg& task = manager.m_loadingTask[key];
  task.onProgress.Add(std::move(onProgress));
  task.onFinish.Add(std::move(onFinish));
  if (isRunning) return;
  task.tag = tag;
  task.assetPackName = assetPackName;
  task.assetBundlePath = assetBundlePath;
  // Starts last, as the routine reads the names from the entry.
  manager.StartRoutine(manager.CoLoadAssetPack(key));
}

// The key is taken by value, because a reference could dangle once the routine is suspended and
// its caller has returned.
Engine::Routine GoogleAssetMgr::CoLoadAssetPack(std::string key) {
  // Used across frames in which other loads may add tasks, so it relies on entries keeping their
  // place in the dictionary. Finish removes this one, and nothing may read task after that.
  const AssetPkg& task = m_loadingTask.At(key);
  const std::optional<FileRange> range = Engine::Guarded(
      std::optional<FileRange>(), [&] { return FindInPack(task.tag, task.assetPackName, task.assetBundlePath); });
  if (!range) {
    Log::Error("[GoogleAssetMgr] CoLoadAssetPack failed, GetAssetStream is nil, key=" + key);
    Finish(key, nullptr);
    co_return;
  }
  const std::shared_ptr<Engine::LoadRequest> request = Bundle::OpenLater(range->path, range->offset);
  while (!request->IsDone()) {
    // The load fills the upper half of the scale: progress 0.4 is reported as 0.7.
    Engine::TellAll(task.onProgress, request->Progress() * 0.5f + 0.5f);
    co_await Engine::NextFrame();
  }
  Finish(key, Assets::BundleOf(request.get()));
}

// The key is free before anybody hears of the end, so that a callback may ask for it again.
void GoogleAssetMgr::Finish(const std::string& key, Bundle* bundle) {
  // Copied, since removing the task destroys its listeners.
  const Engine::Listeners<Bundle*> listeners = m_loadingTask.At(key).onFinish;
  m_loadingTask.Remove(key);
  Engine::TellAll(listeners, Engine::Ref<Bundle>(bundle));
}

int64_t GoogleAssetMgr::GetBundleOffset(Text tag, Text assetPackName, Text assetBundlePath, std::string& locationPath) {
  const std::optional<FileRange> range = FindInPack(tag, assetPackName, assetBundlePath);
  // On failure the path is cleared and the result is -1.
  locationPath = range ? range->path : std::string();
  return range ? range->offset : -1;
}

GoogleAssetMgr::StreamPtr GoogleAssetMgr::GetAssetStream(Text tag, Text assetPackName, Text assetBundlePath) {
  const std::optional<FileRange> range = FindInPack(tag, assetPackName, assetBundlePath);
  if (!range) return nullptr;
  try {
    auto stream =
        std::make_shared<PartialStream>(range->path, range->offset, range->size, std::string(assetBundlePath));
    // Counted after the stream is made, so an opening that throws doesn't count.
    ++PackLoader().streamsOpened;
    return stream;
  } catch (const Engine::Error& error) {
    Log::Error("GoogleAssetMgr GetAssetStream失败:" + error.Message());
    return nullptr;
  }
}

std::optional<std::vector<uint8_t>> GoogleAssetMgr::ReadAssetBytes(Text tag, Text assetPackName, Text assetBundlePath) {
  const std::optional<FileRange> range = FindInPack(tag, assetPackName, assetBundlePath, "");
  if (!range) return std::nullopt;
  try {
    return Engine::ReadRange(range->path, range->offset, range->size);
  } catch (const Engine::Error& error) {
    Log::Error("ReadAssetBytes Exception : " + error.TypeName() + ": " + error.Message());
    return std::nullopt;
  }
}

uint32_t GoogleAssetMgr::GetSuitBufferSize(int64_t fileSize) {
  // Both limits are inclusive: 512 KB gives 8192, 1 MB gives 16384, and anything above 2 MB gives
  // 32768.
  const uint32_t size = fileSize <= 512 << 10 ? 8192 : fileSize <= 2 << 20 ? 16384 : 32768;
  Log::Info(Engine::Format("[GoogleAssetMgr] GetSuitBufferSize fileSize:{0} bufferSize:{1}", fileSize, size));
  return size;
}

void GoogleAssetMgr::RecordAbWithStream(Bundle* bundle, StreamPtr stream) {
  if (!bundle || !stream) {
    return Log::Error("[GoogleAssetMgr] RecordAbWithStream Error: ab == null or stream == null  资源名为:" +
                      PathOfStream(stream, ""));
  }
  self();  // it listens for the bundle's end
  // A bundle keeps the first stream recorded for it; a second one is only logged and isn't kept
  // here.
  if (const auto known = FindBundleStream(bundle); known != PackLoader().ab2StreamDic.end()) {
    return Log::Error("[GoogleAssetMgr] RecordAbWithStream Error: Same ab record   isSameStream:" +
                      Engine::ToText(known->stream == stream));
  }
  PackLoader().ab2StreamDic.push_back({bundle, std::move(stream)});
}

void GoogleAssetMgr::RecordAbWithStream(std::shared_ptr<Engine::LoadRequest> request, StreamPtr stream) {
  self();
  // The sweep runs here and at each unload event, so finished requests are moved without a frame
  // update.
  MoveRequestFinishedAB();
  PackLoader().allABRequestList.push_back({std::move(request), std::move(stream)});
}

void GoogleAssetMgr::MoveRequestFinishedAB() {
  auto& loads = PackLoader().allABRequestList;
  for (size_t index = 0; index < loads.size();) {
    // Copies, because the slot is overwritten below and the stream is still needed.
    const auto [request, stream] = loads[index];
    if (!request) Log::Error("[GoogleAssetMgr] MoveRequestFinishedAB Error: AssetBundleCreateRequest is null");
    if (!request || !request->IsDone()) {
      ++index;
      continue;
    }
    // The last element fills the gap, and index stays, so that this element is examined next. The
    // order of the list doesn't matter.
    loads[index] = loads.back();
    loads.pop_back();
    // A load that brought no bundle ends in the null branch there: it is logged, and its stream is
    // no longer kept here.
    RecordAbWithStream(Assets::BundleOf(request.get()), stream);
  }
}

void GoogleAssetMgr::OnAssetBundleUnload(const Engine::Value& obj) {
  const auto* bundle = dynamic_cast<const Bundle*>(obj.AsObject());
  if (!bundle) return;
  // The bundle's request may be done but not yet moved, and the search below would then miss its
  // stream.
  MoveRequestFinishedAB();
  const auto known = FindBundleStream(bundle);
  if (known == PackLoader().ab2StreamDic.end()) return;
  known->stream->Close();
  PackLoader().ab2StreamDic.erase(known);
}

int32_t GoogleAssetMgr::TotalStreamCount() {
  return PackLoader().streamsOpened;
}

int32_t GoogleAssetMgr::GetTotalStreamCount() {
  // Streams whose request is still in allABRequestList aren't included.
  return static_cast<int32_t>(PackLoader().ab2StreamDic.size());
}

int32_t GoogleAssetMgr::GetTotalRequestCount() {
  return static_cast<int32_t>(PackLoader().allABRequestList.size());
}

void GoogleAssetMgr::OnReload() {
  // Lets the next call of self add the listener again. Unless IS_RELEASE is set, the rest logs
  // which bundles are still recorded or open, without closing them.
  PackLoader().isInitListener = false;
  FG_EventSystemMgr::Instance()->RemoveListener(kBundleUnload, &OnAssetBundleUnload);
  if (Const::IS_RELEASE) return;
  int32_t number = 0;
  for (const auto& [bundle, stream] : PackLoader().ab2StreamDic) {
    Log::Error(Engine::Format("[GoogleAssetMgr]AB包未释放:{0}  {1}", ++number,
                              PathOfStream(stream, bundle ? bundle->Name() : "")));
  }
  number = 0;
  for (const Bundle* bundle : Bundle::All()) {
    Log::Error(Engine::Format("[GoogleAssetMgr] 已加载AB包:{0}  {1}", ++number, bundle->Name()));
  }
}
