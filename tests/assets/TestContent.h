#pragma once

#include <gmock/gmock.h>

#include <chrono>
#include <mutex>
#include <thread>

#include "assets/bundles/GooglePackConfig.h"
#include "assets/publish/Publisher.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/UpdateFlow.h"
#include "core/account/UrlReplaceModel.h"
#include "data/servertables/BinDatabase.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/content/Bundle.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "support/GameWorld.h"
#include "support/HttpServer.h"
#include "support/Repository.h"

// Content packages for one test, published as `pack content` does it and served from two addresses on loopback. Tests
// of later folders may use it too.
//
//   GameWorld world;
//   TestContent content{world};
//   content.Ship("ui/UI/Shop.assetbundle/Shop.template", R"(<Node name="Shop"/>)");
//   content.Start();
class TestContent {
 public:
  // May change an answer. It runs on the servers' threads.
  using Fault = std::function<void(const std::string& path, HttpResponse& response)>;

  explicit TestContent(GameWorld& world) : m_world(world) {
    UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::online;
    Engine::Application::current.streamingAssetsPath = world.folder / "streaming";
    GooglePackConfig::UsePackIfInstalled();
    Engine::Files::CreateFolder(world.folder / "packages");
    Engine::Files::CreateFolder(world.folder / "updates");
  }
  ~TestContent() {
    AssetUpdateManager::UnInit();
    AssetUpdateClient::Stop();
  }

  // Sources, by their path with the package's folder: shipped and served, or served alone.
  void Ship(const std::string& path, std::string_view text) const { m_world.Write("packages/" + path, text); }
  void Serve(const std::string& path, std::string_view text) const { m_world.Write("updates/" + path, text); }
  // A bundle at "package/Folder/Name" with one template of that name.
  static std::string TemplateAt(const std::string& path, const std::string& features = "") {
    return path + ".assetbundle" + features + path.substr(path.rfind('/')) + ".template";
  }

  // Publishes both, and hands the meta to the game.
  void Publish() {
    Assets::Publisher publisher{{m_world.folder / "packages"}, url, backup.Address("")};
    publisher.Ship(AssetUpdateManager::ASSETS_RELEASE_PATH());
    publisher.sources.push_back(m_world.folder / "updates");
    publisher.Serve(m_world.folder / "served");
    SvrMetaManager::SetMetaData(Engine::Files::ReadBytes(m_world.folder / "served/meta.json"));
  }
  // The phases of the loading sequence.
  void Update() {
    Restart();
    AssetUpdateManager::LoadMeta();
    StepUntil(AssetUpdateManager::IsFinishedBaseUpdate);
    AssetUpdateManager::InitDownLoadSize();
    AssetUpdateManager::CheckBaseFile();
    StepUntil(AssetUpdateManager::IsFinishedBaseUpdate);
  }
  void Start() {
    Publish();
    Update();
    BinDatabase::SetLoginOver(true);
  }
  static void Restart() {
    AssetUpdateManager::UnInit();
    AssetUpdateManager::Init();
  }

  // Frames in which no time passes while transfers or checks are at work, so that none stalls on a busy machine. Throws
  // when it takes too long.
  void StepUntil(const std::function<bool()>& isDone) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > limit) throw std::runtime_error("The content's test waits in vain.");
      const auto& flow = Assets::UpdateFlow::Current();
      m_world.Step(1, flow.HasPending() && !flow.IsBusy() ? 0.1 : 0);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
  }
  // Until nothing is pending, and the loads that waited have gone on.
  void FinishDownloads() {
    StepUntil([] { return !Assets::UpdateFlow::Current().HasPending(); });
    m_world.Step(12);
  }

  void SetFault(Fault fault) {
    const std::lock_guard lock(m_mutex);
    m_fault = std::move(fault);
  }
  static std::vector<std::string> OpenBundles() {
    std::vector<std::string> names;
    for (const Engine::Bundle* bundle : Engine::Bundle::All()) names.push_back(bundle->Name());
    return names;
  }

 private:
  HttpResponse Answer(const HttpRequest& request) {
    const std::string file = m_world.folder / ("served" + Engine::UrlDecode(request.path));
    HttpResponse response{404};
    if (Engine::Files::Exists(file)) response = {200, std::string(Engine::TextOf(Engine::Files::ReadBytes(file)))};
    const std::lock_guard lock(m_mutex);
    if (m_fault) m_fault(request.path, response);
    return response;
  }

  GameWorld& m_world;
  std::mutex m_mutex;
  Fault m_fault;

 public:
  HttpServer primary{[this](const HttpRequest& request) { return Answer(request); }};
  HttpServer backup{[this](const HttpRequest& request) { return Answer(request); }};
  std::string url = primary.Address("");  // that Publish announces
};

// How many lines of the log hold the words.
inline int CountLines(const World& world, std::string_view words) {
  int count = 0;
  for (const std::string& line : world.log.Texts()) count += line.find(words) != line.npos;
  return count;
}

// A silent sound file.
inline std::string WaveOf(double seconds) {
  const auto number = [](uint32_t value, int size) { return std::string(reinterpret_cast<const char*>(&value), size); };
  const auto samples = static_cast<uint32_t>(seconds * 1000);
  return "RIFF" + number(36 + samples, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(1000, 4) +
         number(1000, 4) + number(1, 2) + number(8, 2) + "data" + number(samples, 4) + std::string(samples, '\x80');
}

inline std::string SamplePicture() {
  return std::string(Engine::TextOf(Engine::Files::ReadBytes(InRepository("content/resources/ugui_empty_sprite.png"))));
}
