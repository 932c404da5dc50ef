/*
 * Measures what the asset system costs beside simpler work: taking a published package over
 * loopback, checking a store of forced files, and making nodes from a pooled template. Each
 * benchmark first builds an EmptyDevice, which resets the scene and points the process-wide
 * application paths into a temporary folder. The update benchmarks then move the data path and
 * restart AssetUpdateManager with UnInit and Init, because its state is static and would otherwise
 * carry over from the round before. They hand both ways of working to Compare, while the prefab
 * benchmark keeps its own best times.
 */
#include <benchmark/benchmark.h>
#include <curl/curl.h>
#include <fcntl.h>
#include <nettle/md5.h>
#include <rapidjson/document.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <filesystem>
#include <random>
#include <thread>

#include "app/SetUp.h"
#include "assets/files/AssetNames.h"
#include "assets/publish/Publisher.h"
#include "assets/resources/ResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/ContentRecords.h"
#include "core/account/UrlReplaceModel.h"
#include "core/cipher/Digests.h"
#include "core/cipher/Secrets.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"
#include "server/GameServer.h"
#include "support/Compare.h"

using Engine::Files;

namespace {

// A game without content, in a folder that disappears.
struct EmptyDevice {
  // Secrets are loaded from the relative folder "content", so the benchmark has to run from the
  // folder that holds it. The paths set here are process-wide, so two devices at once would
  // overwrite each other's.
  EmptyDevice() {
    SetUpGame();
    Engine::SceneControl::Reset();
    Engine::Log::SetEnabled(false);
    Secrets::Load("content");
    Files::CreateFolder(folder);
    Engine::Application::current.persistentDataPath = folder + "/data";
    Engine::Application::current.streamingAssetsPath = folder + "/streaming";
    UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::online;
  }
  ~EmptyDevice() {
    Engine::SceneControl::Reset();
    Files::Delete(folder);
  }

  // The process id keeps two runs at the same time out of each other's folder. As a member with an
  // initializer it is ready before the constructor's body uses it, although it is declared below.
  const std::string folder = std::filesystem::temp_directory_path() / ("assets-bench-" + std::to_string(getpid()));
};

// The digest goes to DoNotOptimize because nothing else reads it, and the compiler could otherwise
// drop the work.
void DigestWithNettle(const std::vector<uint8_t>& bytes) {
  md5_ctx context;
  md5_init(&context);
  md5_update(&context, bytes.size(), bytes.data());
  uint8_t digest[MD5_DIGEST_SIZE];
  md5_digest(&context, sizeof digest, digest);
  benchmark::DoNotOptimize(digest);
}

// The least that taking a package can cost: download to disk, digest the archive, unpack and
// digest each entry, write it and flush. It gives the update a baseline that does comparable work
// without records or frames.
void TakeWithBareLibraries(const std::string& url, const std::string& folder) {
  Files::CreateFolder(folder);
  const std::string path = folder + "/archive";
  FILE* file = fopen(path.c_str(), "wb");
  CURL* request = curl_easy_init();
  curl_easy_setopt(request, CURLOPT_URL, url.c_str());
  // No write function is set, so libcurl's default one passes the data to fwrite with this FILE*.
  curl_easy_setopt(request, CURLOPT_WRITEDATA, file);
  curl_easy_perform(request);
  curl_easy_cleanup(request);
  // Closing flushes what stdio still buffers. The digest and zip_open below read the file by its
  // path and would miss the tail if it were still open.
  fclose(file);
  DigestWithNettle(Files::ReadBytes(path));

  zip_t* archive = zip_open(path.c_str(), ZIP_RDONLY, nullptr);
  for (zip_int64_t index = 0; index < zip_get_num_entries(archive, 0); ++index) {
    zip_stat_t entry;
    zip_stat_index(archive, index, 0, &entry);
    // The entry's size is its unpacked size, so one read has room for the whole content.
    std::vector<uint8_t> bytes(entry.size);
    zip_file_t* source = zip_fopen_index(archive, index, 0);
    zip_fread(source, bytes.data(), bytes.size());
    zip_fclose(source);
    DigestWithNettle(bytes);
    Files::Write(folder + "/" + entry.name, bytes);
  }
  zip_discard(archive);
  // syncfs needs a descriptor on the file system it should flush, and the folder itself can
  // provide one. The flush puts the cost of reaching the disk into the measured time.
  const int handle = open(folder.c_str(), O_RDONLY);
  syncfs(handle);
  close(handle);
}

// 2,000 files and 40 MB from loopback, until the package is taken.
void TakePackage(benchmark::State& state) {
  const EmptyDevice device;
  // The generator keeps its default seed, so the same files are made in every run and times stay
  // comparable.
  std::minstd_rand random;
  Files::CreateFolder(device.folder + "/source/big");
  for (int index = 0; index < 2000; ++index) {
    std::string text(20'000, ' ');
    // 64 characters, from '0' (48) to 'o' (111), carry 6 bits of chance in each 8-bit byte. The
    // archive therefore shrinks to about three quarters at best, and unpacking has real work to
    // do.
    for (char& character : text) character = static_cast<char>('0' + random() % 64);
    Files::Write(device.folder + "/source/big/file" + std::to_string(index) + ".bytes", text);
  }
  Files::Write(device.folder + "/answers.json", R"({"commands": {}})");
  // Declared after the device, so the server is destroyed before the device deletes the folder it
  // was given.
  const GameServer server(device.folder);
  const std::string url = "http://127.0.0.1:" + std::to_string(server.Port());
  Assets::Publisher{{device.folder + "/source"}, url, url}.Serve(device.folder + "/http");
  SvrMetaManager::SetMetaData(Files::ReadBytes(device.folder + "/http/meta.json"));
  // The stamp is the last part of the archive's name, and the bare download below needs it to ask
  // for the same archive.
  const std::string stamp = SvrMetaManager::GetMetaData().GetField("pkg").GetField("big").GetField("ts").str();
  // Writes the source and published files out now, so that the first flush inside a measured round
  // does not pay for them.
  sync();

  int round = 0;
  const auto update = [&] {
    // A new data folder for each round keeps the update from finding what an earlier round took.
    // The bare side reads the same counter without raising it.
    Engine::Application::current.persistentDataPath = device.folder + "/data" + std::to_string(++round);
    AssetUpdateManager::UnInit();
    AssetUpdateManager::Init();
    AssetUpdateManager::LoadMeta();
    // Nothing else runs the frame loop here, so the update gets its frames from this loop. The
    // pause keeps it from spinning, at the price of about a millisecond of resolution.
    while (!AssetUpdateManager::IsFinishedBaseUpdate()) {
      Engine::FrameLoop::Run(0, 0);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    AssetUpdateManager::CheckBaseFile();
  };
  Compare(state, "x bare libraries", update, [&] {
    TakeWithBareLibraries(url + "/big/big.1.zip." + stamp, device.folder + "/bare" + std::to_string(round));
  });
}
BENCHMARK(TakePackage)->UseManualTime()->Iterations(4)->Unit(benchmark::kMillisecond);

// A store whose records list so many forced files. Gives their paths.
std::vector<std::string> MakeStore(const std::string& data, int count, bool arePresent) {
  // This layout belongs below the data path, so CheckStore has to be called with the same folder
  // that was given here.
  const std::string root = data + "/AssetBundles/Android/online/";
  Files::CreateFolder(root + "ui");
  SvrFileDict list;
  LocalPkgDict downloaded;
  std::vector<std::string> paths;
  for (int index = 0; index < count; ++index) {
    const std::string name = "ui%prefab%window" + std::to_string(index) + ".assetbundle", md5 = GetMd5(name);
    // Both records carry the same md5, so the server's list and the downloaded list agree on each
    // file. The first number runs from 1 to 977 and starts over: index 976 gives 977, index 977
    // gives 1. The record keys end in "---.force", but the paths on disk do not.
    list.pkg._Dict()["ui"]._Dict().Add(name + "---.force", {1 + index % 977, 1'700'000'000, md5});
    downloaded._Dict()["ui"]._Dict().Add(name + "---.force", {1, md5});
    paths.push_back(root + "ui/" + name);
    // A path is returned even when its file is left out, so the caller gets the same list in both
    // cases.
    if (arePresent) Files::Write(paths.back(), "x");
  }
  Files::Write(root + Assets::ASSET_PKG_NAME, R"({"pkg":{}})");
  Files::Write(root + Assets::SVR_FILE_LIST_UTILITY_NAME, Engine::ToJson(list));
  Files::Write(root + Assets::ASSET_FILE_NAME, Engine::ToJson(downloaded));
  return paths;
}

// Points the process at one store and restarts the manager there, which lets a benchmark check
// several stores by turns.
void CheckStore(const std::string& data) {
  Engine::Application::current.persistentDataPath = data;
  AssetUpdateManager::UnInit();
  AssetUpdateManager::Init();
  AssetUpdateManager::CheckBaseFile();
}

void BaseCheck(benchmark::State& state) {
  const EmptyDevice device;
  const std::vector<std::string> paths = MakeStore(device.folder, 20'000, true);
  // The floor for a check: parse the same two record files and ask the file system once about each
  // file, without comparing anything.
  const auto bare = [&] {
    for (const char* record : {Assets::SVR_FILE_LIST_UTILITY_NAME, Assets::ASSET_FILE_NAME}) {
      rapidjson::Document().Parse(Files::ReadText(AssetUpdateManager::GetAssetPath() + record).c_str());
    }
    struct stat status;
    for (const std::string& path : paths) stat(path.c_str(), &status);
  };
  Compare(
      state, "x parse and stat", [&] { CheckStore(device.folder); }, bare);
}
BENCHMARK(BaseCheck)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

// With the argument 0 all files are missing and queued.
void BaseCheckOfTenTimesTheFiles(benchmark::State& state) {
  const EmptyDevice device;
  const std::string many = device.folder + "/many", few = device.folder + "/few";
  MakeStore(many, 20'000, state.range(0));
  MakeStore(few, 2'000, state.range(0));
  const auto check = [](const std::string& data) {
    CheckStore(data);
    AssetUpdateManager::UnInit();
    AssetUpdateManager::GetSvrFileList().Clear();  // or the next check would pay for the end of this one's records
  };
  Compare(
      state, "x a tenth", [&] { check(many); }, [&] { check(few); });
}
BENCHMARK(BaseCheckOfTenTimesTheFiles)->Arg(1)->Arg(0)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

// A pooled template of 20 nodes, after so many instances have come and gone.
void LoadPooledPrefab(benchmark::State& state) {
  const EmptyDevice device;
  std::string rows;
  // Counting from 1 gives 19 rows, which make 20 nodes together with the root.
  for (int index = 1; index < 20; ++index) rows += R"(<Node name="row" size="10 10"><Image/></Node>)";
  Files::CreateFolder(device.folder + "/resources/UI/Shop");
  Files::Write(device.folder + "/resources/UI/Shop/Item.template", "<Node>" + rows + "</Node>");
  Engine::Resources::SetFolder(device.folder + "/resources");
  ResMgr::Init();
  // Looked up once and outside the clock, so the baseline pays for copying alone and not for
  // finding the template.
  const Engine::Template& original = *ResMgr::GetPrefab("UI/Shop/Item");
  const ResMgr::NodeCallback callback = [](Engine::Value, Engine::Node* item) { benchmark::DoNotOptimize(item); };
  // The clock covers only the hundred calls. Taking the instances down and the frame after that
  // come later, so they shape the state for the next batch without counting in this one.
  const auto secondsOfHundred = [](const auto& make) {
    Engine::Node* parent = Engine::Node::Make("list");
    const auto start = std::chrono::steady_clock::now();
    for (int count = 0; count < 100; ++count) make(parent);
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    Engine::DestroyNow(parent);
    Engine::FrameLoop::Run(0, 0);
    return seconds.count();
  };
  const auto load = [&](Engine::Node* parent) { ResMgr::LoadPrefab("UI/Shop/Item", callback, {}, parent); };
  // Ages the pool before anything is measured: 100,000 means a thousand batches that come and go,
  // 0 means none. A cost that grows with past instances shows up as a difference between the two
  // arguments.
  for (int64_t made = 0; made < state.range(0); made += 100) secondsOfHundred(load);

  // Starts far above any real time, so the first measurement replaces it. Keeping the smallest
  // value drops rounds that the machine disturbed.
  double own = 1e9, bare = 1e9;
  for (auto _ : state) {
    const double seconds = secondsOfHundred(load);
    // The reported time is that of a hundred instances, not of one.
    state.SetIterationTime(seconds);
    own = std::min(own, seconds);
    bare = std::min(bare, secondsOfHundred([&](Engine::Node* parent) { Engine::Instantiate(original, parent); }));
  }
  state.counters["x Instantiate"] = own / bare;
}
BENCHMARK(LoadPooledPrefab)->Arg(0)->Arg(100'000)->UseManualTime()->Iterations(200)->Unit(benchmark::kMicrosecond);

}  // namespace
