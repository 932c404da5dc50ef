// Whole histories of a game's content: operators publish, withdraw, roll back and move it, the program is updated, and
// the player's game is killed anywhere. Each loading that comes to its end must leave what the server announces by
// then, whole and nothing else.

#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <random>

#include "app/KilledGame.h"
#include "app/tour/Environment.h"
#include "assets/publish/Publisher.h"
#include "core/cipher/Secrets.h"
#include "engine/device/Files.h"
#include "engine/values/Characters.h"
#include "engine/values/Text.h"
#include "server/GameServer.h"
#include "support/HttpServer.h"
#include "support/Repository.h"
#include "support/World.h"

using Engine::Files;

namespace {

constexpr const char* kPackages[] = {"notices", "tales", "maps"};
constexpr const char* kNames[] = {"a.txt", "b.txt", "c.txt", "deep%d.txt"};
constexpr const char* kFeatures[] = {"", ".force", ".option", ".zip", ".zip.option", ".force.option"};

struct Asset {
  std::string features, text;
};
using Package = std::map<std::string, Asset>;
using Content = std::map<std::string, Package>;

// Prints what a player finds: whatever isn't optional has to be there when the scripts start, the rest comes when it is
// asked for.
constexpr const char* kLook = R"(
  function Main() end
  function MainInit()
    local missing = {}
    local function Look(package, name, isFirst)
      local load = Load(package, name, true)
      local info = AssetUpdateManager.GetAssetInfo(package, name)
      if not load.error then return print(package .. "/" .. name .. " " .. load.text) end
      if not info then return end
      if isFirst and not info.m_param:find(".option", 1, true) then print(package .. "/" .. name .. " is late") end
      table.insert(missing, { package, name })
    end
    for _, package in ipairs({ "notices", "tales", "maps" }) do
      for _, name in ipairs({ "a.txt", "b.txt", "c.txt", "deep%d.txt" }) do Look(package, name, true) end
    end
    table.insert(OnUpdate, function()
      if not missing then return end
      local now = missing
      missing = {}
      for _, asset in ipairs(now) do Look(asset[1], asset[2], false) end
      if #missing > 0 then return end
      missing = nil
      print("end")
      Engine.Application.Quit()
    end)
  end
)";

class History {
 public:
  explicit History(uint32_t seed) : m_random(seed) {
    Secrets::Load(InRepository("content"));
    std::filesystem::copy(InRepository("content"), m_world.folder / "content",
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
    m_world.Write("content/resources/Lua/Main.lua", kLook);
    m_world.Write("server/answers.json", R"({"commands": {"init": {"tables": [
      {"name": "op_new_meta", "file": "http/content/meta.json"}]}, "heart_beat": {}}})");
    m_server.emplace(m_world.folder / "server");
    for (const char* package : kPackages) m_content[package];
    Change();
    Ship();
    Change();
    Publish();
  }

  void Live(int days) {
    for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
      for (int events = Pick(3); events >= 0; --events) Happen();
      for (int kills = Pick(3); kills > 0; --kills) {
        const int rename = 1 + Pick(24);
        Note("killed before rename " + std::to_string(rename));
        if (!Start(rename).isKilled) break;
        if (Pick(2) == 0) Happen();
      }
      Content expected = m_shipped;  // a package that nobody announces is as it was shipped
      for (const auto& [package, assets] : m_announced) expected[package] = assets;
      Load(expected);
      if (Pick(3) == 0) StartAgain(expected);
      if (Pick(4) == 0) LoseMeta(expected);
    }
  }

 private:
  int Pick(int count) { return static_cast<int>(m_random() % count); }
  void Note(const std::string& event) { m_events += event + "\n"; }

  void Change() {
    for (int changes = 1 + Pick(4); changes > 0; --changes) {
      Package& package = m_content[kPackages[Pick(std::size(kPackages))]];
      const std::string name = kNames[Pick(std::size(kNames))];
      if (Pick(4) == 0) {
        package.erase(name);
      } else {
        // Few texts, so that versions share some.
        package[name] = {kFeatures[Pick(std::size(kFeatures))], "text " + std::to_string(Pick(4))};
      }
    }
    if (Pick(6) == 0) m_content.erase(kPackages[Pick(std::size(kPackages))]);
  }

  Assets::Publisher Source() {
    const std::string sources = m_world.folder / "sources";
    Files::Delete(sources);
    Files::CreateFolder(sources);
    for (const auto& [package, assets] : m_content) {
      Files::CreateFolder(sources + "/" + package);
      for (const auto& [name, asset] : assets) {
        m_world.Write("sources/" + package + "/" + Engine::Replace(name, "%", "/") + "---" + asset.features,
                      asset.text);
      }
    }
    return {{sources}, m_host->Address(""), m_host->Address("")};
  }
  void Ship() {
    const std::string shipped = m_world.folder / "content/streaming/AssetSvr";
    Files::Delete(shipped);
    Source().Ship(shipped + "/Android");
    m_shipped = m_content;
    Note("program updated\n" + TextOf(m_shipped));
  }
  void Publish() {
    Source().Serve(m_world.folder / "server/http/content");
    m_versions.push_back(m_content);
    m_announced = m_content;
    Note("published\n" + TextOf(m_announced));
  }
  void Happen() {
    const int event = Pick(8);
    if (event < 3) {
      Change();
      Publish();
    } else if (event < 5) {
      m_content = m_versions[Pick(m_versions.size())];
      Publish();
    } else if (event == 5) {
      m_host = MakeHost();
      Note("moved");
      Publish();
    } else if (event == 6) {
      const Content served = m_content;
      if (Pick(2) == 0) Change();
      if (Pick(2) == 0) m_content = m_versions[Pick(m_versions.size())];
      Ship();
      m_content = served;
    } else {
      m_server.reset();
      m_server.emplace(m_world.folder / "server");
      Note("server restarted");
    }
  }

  std::unique_ptr<HttpServer> MakeHost() {
    return std::make_unique<HttpServer>([this](const HttpRequest& request) {
      const std::string file = m_world.folder / ("server/http/content" + Engine::UrlDecode(request.path));
      if (!Files::Exists(file)) return HttpResponse{404};
      return HttpResponse{200, std::string(Engine::TextOf(Files::ReadBytes(file)))};
    });
  }

  GameRun Start(int killedAtRename) {
    return RunGameUntil(killedAtRename,
                        {"--content", m_world.folder / "content", "--data", m_world.folder / "data", "--server",
                         "127.0.0.1:" + std::to_string(m_server->Port()), "--frames", "10000", "--step", "0.02"});
  }
  void StartAgain(const Content& expected) {
    const size_t requests = m_host->Requests().size();
    Load(expected);
    EXPECT_EQ(m_host->Requests().size(), requests) << m_events;
  }
  void LoseMeta(const Content& last) {
    Note("nothing is announced");
    m_world.Write("server/http/content/meta.json", "{}");
    Load(last);
    Change();
    Ship();
    Load(m_shipped);
    Publish();
  }
  void Load(const Content& expected) {
    const GameRun run = Start(0);
    EXPECT_EQ(run.exitCode, 0);
    EXPECT_EQ(Sorted(run.output), Sorted(TextOf(expected) + "end\n")) << m_events << run.log;
  }

  static std::string TextOf(const Content& content) {
    std::string text;
    for (const auto& [package, assets] : content) {
      for (const auto& [name, asset] : assets) text += package + "/" + name + " " + asset.text + "\n";
    }
    return text;
  }
  static std::vector<std::string> Sorted(const std::string& text) {
    std::vector<std::string> lines;
    for (const std::string_view line : Engine::Split(text, "\n")) lines.emplace_back(line);
    std::ranges::sort(lines);
    return lines;
  }

  World m_world;
  std::mt19937 m_random;
  std::optional<GameServer> m_server;
  std::unique_ptr<HttpServer> m_host = MakeHost();
  Content m_content, m_shipped, m_announced;
  std::vector<Content> m_versions;
  std::string m_events;
};

TEST(ContentHistory, EachLoadingLeavesTheAnnouncedVersion) {
  const int first = NumberFromEnvironment("SEED", 1);
  for (int seed = first; seed < first + NumberFromEnvironment("RUNS", 2) && !HasFailure(); ++seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    History(seed).Live(NumberFromEnvironment("DAYS", 5));
  }
}

}  // namespace
