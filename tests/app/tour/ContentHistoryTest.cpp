// Whole histories of a game's content: operators publish, withdraw, roll back and move it, also while it is played, the
// program is updated, the hosts are silent, slow or overloaded or break off, the player visits a network that forges
// the content, a script forges files and their records, his disk loses digits and files, and his game is killed
// anywhere. Each loading that comes to its end must leave what the server announces by then, whole and nothing else;
// and a running game is offered a reload exactly when that would change anything.

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <map>
#include <random>
#include <thread>

#include "app/KilledGame.h"
#include "app/tour/Environment.h"
#include "assets/files/AssetNames.h"
#include "assets/publish/Publisher.h"
#include "assets/update/ContentRecords.h"
#include "core/cipher/Secrets.h"
#include "core/json/JSONObject.h"
#include "engine/device/Files.h"
#include "engine/values/Characters.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "server/GameServer.h"
#include "support/HttpServer.h"
#include "support/Repository.h"
#include "support/World.h"

using Engine::Files;

namespace {

constexpr const char* kPackages[] = {"notices", "tales", "maps", "lua"};
constexpr const char* kNames[] = {"a.txt", "b.txt", "c.txt", "deep%d.txt"};
constexpr const char* kFeatures[] = {"", ".force", ".option", ".zip", ".zip.option", ".force.option"};

struct Asset {
  std::string features, text;

  bool operator==(const Asset&) const = default;
};
using Package = std::map<std::string, Asset>;
using Content = std::map<std::string, Package>;

// Prints what a player finds: whatever isn't optional has to be there when the scripts start, the rest comes when it is
// asked for. Then he plays, until the operators let him quit. Each time when they have done something, he moves to one
// of their servers, and that pushes its meta.
constexpr const char* kPlayer = R"(
  local hasOffer
  local function Ask(command, onAnswered)
    local request = NetReq(command, 2003, 1)
    request.m_suc_callback = onAnswered
    NetSocketProtocol.AddRequest(request)
  end
  local function Play()
    local step = MVLoginService.LoginUtils.HttpGet("OPERATORS", {}, 1000000, function(isThere, step)
      if step == "quit" then return Engine.Application.Quit() end
      NetSocketProtocol.Connect("127.0.0.1", tonumber(step))
      hasOffer = false
      Ask("news", function()
        Ask("heart_beat", function() -- whose answer follows the push
          print(hasOffer and "offered" or "the same")
          if hasOffer then MsgManager.LuaBroadcast("Error:action_err_reload") else Play() end
        end)
      end)
    end)
    Engine.Scene.Find("ManagerHelper"):GetComponent("AssetUpdateHelper"):StartRoutine(step)
  end
  local function OnFound()
    print("end")
    MVUtil.UpdateIsFinishedLogin()
    local isPlaying = false
    table.insert(OnUpdate, function()
      if BinDatabase.LoginOver and not isPlaying then
        isPlaying = true
        Play()
      end
    end)
  end

  function Main() require("Messages").Listen("user:action_system_reload", function() hasOffer = true end) end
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
    for _, package in ipairs({ "notices", "tales", "maps", "lua" }) do
      for _, name in ipairs({ "a.txt", "b.txt", "c.txt", "deep%d.txt" }) do Look(package, name, true) end
    end
    table.insert(OnUpdate, function()
      if not missing then return end
      local now = missing
      missing = {}
      for _, asset in ipairs(now) do Look(asset[1], asset[2], false) end
      if #missing > 0 then return end
      missing = nil
      OnFound()
    end)
  end
)";

class History {
 public:
  explicit History(uint32_t seed) : m_seed(seed), m_random(seed) {
    Secrets::Load(InRepository("content"));
    std::filesystem::copy(InRepository("content"), m_world.folder / "content",
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
    m_world.Write("content/resources/Lua/Main.lua",
                  Engine::Replace(kPlayer, "OPERATORS", m_operators.Address("/next")));
    for (const char* folder : {"server", "forger"}) {
      m_world.Write(folder + std::string("/answers.json"), R"({"commands": {"heart_beat": {},
        "init": {"tables": [{"name": "op_new_meta", "file": "http/content/meta.json"}]},
        "news": {"push": [{"tables": [{"name": "op_new_meta", "file": "http/content/meta.json"}]}]}}})");
    }
    m_server.emplace(m_world.folder / "server");
    m_otherServer.emplace(m_world.folder / "server");
    for (const char* package : kPackages) m_content[package];
    Change();
    Pick(3) == 0 ? ShipNothing() : Ship();
    Change();
    Publish();
  }

  void Live(int days) {
    for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
      for (int events = Pick(3); events >= 0; --events) Happen();
      if (Pick(3) == 0) VisitForger();
      for (int kills = Pick(3); kills > 0; --kills) {
        if (!Start(*m_server, KillingRename()).isKilled) break;
        if (Pick(2) == 0) Happen();
      }
      if (Pick(3) == 0) ForgetDigit();
      if (Pick(3) == 0) LoseFiles();
      if (Pick(3) == 0) RunHostileScript();
      BeginTrouble(day);
      Load(Announced(), Pick(3));
      m_trouble = Trouble::None;
      if (Pick(3) == 0) StartAgain();
      if (Pick(4) == 0) LoseMeta();
    }
  }

 private:
  enum class Trouble : uint8_t { None, Silent, Slow, Overloaded, BreaksOff };

  int Pick(int count) { return static_cast<int>(m_random() % count); }
  void Note(const std::string& event) { m_events += event + "\n"; }
  int KillingRename() {
    const int rename = 1 + Pick(24);
    Note("killed before rename " + std::to_string(rename));
    return rename;
  }

  // ---- Operators ----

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
    if (Pick(6) == 0) WithdrawPackage();
  }
  void WithdrawPackage() { m_content.erase(kPackages[Pick(std::size(kPackages))]); }

  Assets::Publisher Source(const HttpServer& host, const HttpServer& spare) {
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
    return {.sources = {sources}, .url = host.Address(""), .url_bak = spare.Address(""), .reloadsClients = true};
  }
  std::string ShippedFolder() const { return m_world.folder / "content/streaming/AssetSvr"; }
  void ShipNothing() const { Files::Delete(ShippedFolder()); }
  void Ship() {
    ShipNothing();
    Source(*m_host, *m_spareHost).Ship(ShippedFolder() + "/Android");
    m_shipped = m_content;
    Note("program updated\n" + TextOf(m_shipped));
  }
  void Publish() {
    Source(*m_host, *m_spareHost).Serve(m_world.folder / "server/http/content");
    m_versions.push_back(m_content);
    m_announced = m_content;
    Note("published\n" + TextOf(m_announced));
  }
  void PublishSomething() {
    const int event = Pick(6);
    if (event < 3) {
      Change();
    } else if (event < 5) {
      m_content = m_versions[Pick(m_versions.size())];
    } else {
      m_host = MakeHost("server", Pick(2) == 0);
      m_spareHost = MakeHost("server", true, true);
      Note("moved");
    }
    Publish();
  }
  void Happen() {
    const int event = Pick(8);
    if (event < 6) {
      PublishSomething();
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
  // A package that nobody announces is as it was shipped.
  Content Announced() const {
    Content content = m_announced;
    content.insert(m_shipped.begin(), m_shipped.end());
    return content;
  }

  // What happens while the player waits for the next step. Runs on the web server's thread.
  HttpResponse NextStep() {
    if (m_steps == 0) return {200, "quit"};
    --m_steps;
    const Content before = Announced();
    Note("while the game runs");
    if (Pick(3) == 0) {
      WithdrawPackage();
      Publish();
    } else {
      PublishSomething();
    }
    m_expected += Announced() == before ? "the same\n" : "offered\n" + TextOf(Announced()) + "end\n";
    return {200, std::to_string((Pick(2) == 0 ? m_server : m_otherServer)->Port())};
  }

  // How the hosts fare during the next loading: every fourth history has each trouble once, because they take real
  // time. All but the silent ones recover after some requests.
  void BeginTrouble(int day) {
    const int trouble = m_seed % 4 == 1 ? day : 0;
    m_trouble = trouble < 5 ? static_cast<Trouble>(trouble) : Trouble::None;
    m_troubledRequests = 6;
    if (m_trouble != Trouble::None) Note("hosts in trouble " + std::to_string(trouble));
  }
  // What a host says in its trouble, unless it has the file.
  std::optional<HttpResponse> AnswerInTrouble(bool isSpare) {
    const Trouble trouble = m_trouble;
    if (trouble == Trouble::Silent && !isSpare) return HttpResponse{.missingBytes = 1};
    if ((trouble != Trouble::Slow && trouble != Trouble::Overloaded) || m_troubledRequests-- <= 0) return std::nullopt;
    if (trouble == Trouble::Overloaded) return HttpResponse{503};
    std::this_thread::sleep_for(std::chrono::seconds(8));
    return std::nullopt;
  }

  // Sends the file, or the rest of it that the game asks for.
  HttpResponse Send(const std::string& file, const HttpRequest& request) {
    HttpResponse response{200, std::string(Engine::TextOf(Files::ReadBytes(file)))};
    constexpr std::string_view kRange = "Range: bytes=";
    if (const size_t range = request.headers.find(kRange); range != request.headers.npos) {
      response.status = 206;
      response.body.erase(0, std::stoul(request.headers.substr(range + kRange.size())));
    }
    if (m_trouble == Trouble::BreaksOff && m_troubledRequests-- > 0) {
      response.missingBytes = response.body.size() / 2;
      response.closesEarly = true;
      response.body.resize(response.body.size() - response.missingBytes);
    }
    return response;
  }

  // Some hosts have lost the single copies of what is in the archives as well.
  std::unique_ptr<HttpServer> MakeHost(const std::string& server, bool hasCopies = true, bool isSpare = false) {
    const std::string folder = m_world.folder / (server + "/http/content");
    return std::make_unique<HttpServer>([=, this](const HttpRequest& request) {
      if (const auto answer = AnswerInTrouble(isSpare)) return *answer;
      const std::string file = folder + Engine::UrlDecode(request.path);
      const bool isCopy = file.find("---") != file.npos && file.find(".option") == file.npos;
      if (!Files::Exists(file) || (isCopy && !hasCopies)) return HttpResponse{404};
      return Send(file, request);
    });
  }

  // ---- The player ----

  GameRun Start(const GameServer& server, int killedAtRename, int steps = 0) {
    m_steps = steps;
    // Frames don't wait for the operators, whose disk may be slow. So many take more than a minute.
    return RunGameUntil(killedAtRename,
                        {"--content", m_world.folder / "content", "--data", m_world.folder / "data", "--server",
                         "127.0.0.1:" + std::to_string(server.Port()), "--frames", "10000000", "--step", "0.02"});
  }
  void StartAgain() {
    const auto requests = [&] { return m_host->Requests().size() + m_spareHost->Requests().size(); };
    const size_t before = requests();
    Load(Announced());
    EXPECT_EQ(requests(), before) << m_events;
  }
  void LoseMeta() {
    Note("nothing is announced");
    m_world.Write("server/http/content/meta.json", "{}");
    Load(Announced());
    Change();
    Ship();
    Load(m_shipped);
    Publish();
  }
  // Somebody else answers in the server's place, with content of his own under the digests of the genuine one.
  void VisitForger() {
    Note("forger");
    const Content genuine = m_content;
    for (auto& [package, assets] : m_content) {
      for (auto& [name, asset] : assets) asset.text = "forged " + asset.text;
    }
    if (Pick(2) == 0) m_content["asset_info_pkg.json"]["a.txt"].text = "in the place of a record";
    const std::string forged = m_world.folder / "forger/http/content/meta.json";
    const std::unique_ptr<HttpServer> host = MakeHost("forger");
    Source(*host, *host).Serve(m_world.folder / "forger/http/content");
    m_content = genuine;
    const JSONObject meta(Files::ReadText(forged));
    const JSONObject entries =
        JSONObject(Files::ReadText(m_world.folder / "server/http/content/meta.json")).GetField("pkg");
    for (const std::string& package : entries.keys()) {
      meta.GetField("pkg").GetField(package).SetField("op_md5", entries.GetField(package).GetField("op_md5"));
    }
    Files::Write(forged, meta.print());
    const GameServer forger(m_world.folder / "forger");
    const GameRun run = Start(forger, Pick(2) == 0 ? 0 : KillingRename());
    // He doesn't have the genuine files that the player may have lost.
    const bool isRefused = run.log.find(" is refused.") != run.log.npos;
    EXPECT_TRUE(run.isKilled || run.exitCode == 0 || isRefused) << m_events << run.log;
  }
  void ForgetDigit() {
    const std::string store = m_world.folder / kStore;
    if (!Files::FolderExists(store)) return;
    for (const std::string& record : Files::ListFiles(store)) {
      std::string text = Files::ReadText(store + record);
      const size_t digit = text.find_first_of("0123456789", Pick(static_cast<int>(text.size()) + 1));
      if (digit == text.npos || Pick(2) == 0) continue;
      text[digit] = text[digit] == '7' ? '3' : '7';
      Files::Write(store + record, text);
      Note("changed digit " + std::to_string(digit) + " of " + record);
    }
  }

  void LoseFiles() {
    const std::string store = m_world.folder / kStore;
    if (!Files::FolderExists(store)) return;
    for (const std::string& package : Files::ListFolders(store)) {
      for (const std::string& name : Files::ListFiles(store + package)) {
        if (Pick(3) != 0) continue;
        Files::Delete(store + package + "/" + name);
        Note("lost " + package + "/" + name);
      }
    }
  }
  // It replaces files, and records them as those that the server lists.
  void RunHostileScript() {
    const std::string store = m_world.folder / kStore, record = store + Assets::UPDATE_FILE_NAME;
    if (!Files::Exists(store + Assets::SVR_FILE_LIST_UTILITY_NAME) || !Files::Exists(record)) return;
    const auto list = Engine::FromJson<SvrFileDict>(Files::ReadText(store + Assets::SVR_FILE_LIST_UTILITY_NAME));
    auto files = Engine::FromJson<StoredPkgDict>(Files::ReadText(record));
    for (const auto& [package, items] : list.pkg._Dict()) {
      for (const auto& [key, item] : items._Dict()) {
        const std::string name(Assets::NameOfKey(key)), path = store + package + "/" + name;
        // What else is served zipped can only be known by its record.
        const bool isProven = package == "lua" || !Assets::HasFeature(key, Assets::FEATURE_ZIP);
        if (!isProven || !Files::Exists(path) || Pick(2) == 0) continue;
        Files::Write(path, "forged");
        files._Dict()[package]._Dict().Set(key, {item.size, item.md5, Assets::StoredTime(path)});
        Note("forged " + package + "/" + name);
      }
    }
    Files::Write(record, Engine::ToJson(files));
  }

  // The player finds this content, and plays while the operators take so many steps.
  void Load(const Content& expected, int steps = 0) {
    m_expected = TextOf(expected) + "end\n";
    const GameRun run = Start(*m_server, 0, steps);
    EXPECT_EQ(run.exitCode, 0);
    EXPECT_EQ(Sorted(run.output), Sorted(m_expected)) << m_events << run.log;
    if (Files::ReadText(m_world.folder / "server/http/content/meta.json") != "{}") CheckStore(Announced());
  }
  // It has no file twice, and none that isn't used. A game that ends at once leaves some to the next loading.
  void CheckStore(const Content& expected) {
    if (!UnusedFiles(expected).empty()) Start(*m_server, 0);
    EXPECT_EQ(UnusedFiles(expected), "") << m_events;
  }
  std::string UnusedFiles(const Content& expected) const {
    std::string unused;
    const std::string store = m_world.folder / kStore;
    for (const std::string& package : Files::ListFolders(store)) {
      for (const std::string& name : Files::ListFiles(store + package)) {
        if (package == "lua" && name.ends_with(Assets::FEATURE_ZIP)) continue;  // proves a script
        const auto assets = expected.find(package);
        const bool isUsed = assets != expected.end() && assets->second.contains(name) &&
                            Files::ReadText(store + package + "/" + name) == assets->second.at(name).text;
        if (!isUsed) unused += package + "/" + name + "\n";
      }
    }
    return unused;
  }

  static std::string TextOf(const Content& content) {
    std::string text;
    for (const auto& [package, assets] : content) {
      for (const auto& [name, asset] : assets) text += package + "/" + name + " " + asset.text + "\n";
    }
    return text;
  }
  // The lines of each loading in an order of their own.
  static std::vector<std::string> Sorted(const std::string& text) {
    std::vector<std::string> lines;
    size_t begin = 0;
    for (const std::string_view line : Engine::Split(text, "\n")) {
      lines.emplace_back(line);
      if (line != "end") continue;
      std::sort(lines.begin() + begin, lines.end() - 1);
      begin = lines.size();
    }
    return lines;
  }

  static constexpr const char* kStore = "data/AssetBundles/Android/online/";

  World m_world;
  const uint32_t m_seed;
  std::mt19937 m_random;
  std::optional<GameServer> m_server, m_otherServer;  // the player begins at the first
  std::atomic<Trouble> m_trouble = Trouble::None;
  std::atomic<int> m_troubledRequests = 0;
  std::unique_ptr<HttpServer> m_host = MakeHost("server"), m_spareHost = MakeHost("server", true, true);
  Content m_content, m_shipped, m_announced;
  std::vector<Content> m_versions;
  int m_steps = 0;         // of the operators, while the game runs
  std::string m_expected;  // output of the game
  std::string m_events;
  HttpServer m_operators{[this](const HttpRequest&) { return NextStep(); }};
};

TEST(ContentHistory, EachLoadingLeavesTheAnnouncedVersion) {
  const int first = NumberFromEnvironment("SEED", 1);
  for (int seed = first; seed < first + NumberFromEnvironment("RUNS", 2) && !HasFailure(); ++seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    History(seed).Live(NumberFromEnvironment("DAYS", 5));
  }
}

}  // namespace
