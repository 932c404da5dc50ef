/*
 * Runs the developers' tools in the whole program: an example that writes a count of calls, the
 * debug menu with its overlays, and a script reload with the tools switched on. The menu tests
 * work on a changed copy of the content, while DevToolsInGame builds on BattleGame. Effects are
 * read from outside, such as texts on the screen, nodes of the scene and the number of camera
 * listeners, so the world is stepped before a test looks at them.
 */
#include <filesystem>

#include "app/GameProgram.h"
#include "app/ProgramRun.h"
#include "app/cardbattle/BattleGame.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/account/UrlReplaceModel.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Secrets.h"
#include "core/json/JSONObject.h"
#include "devtools/ToolTest.h"
#include "engine/device/Files.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "server/GameServer.h"
#include "startup/NativeWindow.h"
#include "support/Repository.h"

using testing::Contains;
using testing::IsEmpty;

namespace {

TEST(DevToolsExample, LeavesAFileThatNamesItsCalls) {
  World world;
  Options options = OfflineOptions(world, 300);
  options.script = InRepository("content/examples/devtools.lua");
  const std::string output = RunProgram(options).output;
  const std::string path = AssetUpdateManager::GetAssetPath() + "devtools_example.json";
  ASSERT_EQ(output, path + "\n");
  EXPECT_THAT(Engine::Files::ReadText(path), testing::StartsWith(R"({"total":{"Engine.Node.Find":100,)"));
}

// A development build that opens its debug menu.
Options BuildWithMenu(World& world, const std::string& entry = "") {
  namespace fs = std::filesystem;
  Options options;
  options.content = world.folder / "content";
  options.data = world.folder / "data";
  options.server = "127.0.0.1:1";  // nothing connects before the tester has chosen
  // The copy has to come first, as two of its files are written anew below. Links are copied as
  // links, so what they lead to is not duplicated.
  fs::copy(InRepository("content"), options.content, fs::copy_options::recursive | fs::copy_options::copy_symlinks);
  Secrets::Load(options.content);
  world.Write("content/streaming/config/game_config.txt", CryptCompress::EncryptString("dev"));
  const JSONObject config(Engine::Files::ReadText(options.content + "/resources/Config/game_config.json"));
  // Removed in any case, so the copy has this entry just when the caller asks for one. Without it
  // the menu waits for a choice.
  config.GetField("common").RemoveField("ENTER_DEBUG_ENV");
  if (!entry.empty()) config.GetField("common").AddField("ENTER_DEBUG_ENV", JSONObject::StringJson(entry));
  world.Write("content/resources/Config/game_config.json", config.print());
  return options;
}

void StartInDebugMenu(World& world) {
  GameProgram::Start(BuildWithMenu(world));
  world.Step(20);
  UrlReplaceModel::GivenAddress.clear();
}

TEST(DevToolsInMenu, AnUnattendedRunWaitsThereOnlyForAChoice) {
  // With an environment it goes on to the server, which isn't there.
  for (const auto& [entry, dialog] : {std::pair("", "the debug menu waits for a choice"), {"dev", "Network error"}}) {
    World world;
    Options options = BuildWithMenu(world, entry);
    options.step = 0.02;
    options.frames = 100;
    testing::internal::CaptureStderr();
    // A dialog that nobody answers makes the run fail, hence the 1 in both cases.
    const int code = GameProgram::Run(options);
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                testing::HasSubstr("stopped at a dialog: " + std::string(dialog)));
    EXPECT_EQ(code, 1);
  }
}

TEST(DevToolsInMenu, EachBoxShowsAndHidesItsOverlay) {
  World world;
  StartInDebugMenu(world);
  const NativeWindow menu{"AMeau"};
  const auto tap = [&](const std::string& name) {
    menu.Touch(name);
    world.Step(30);
  };

  for (const auto& [box, text] : {std::pair("fps", "FPS:"), {"luamemory", "LuaMem:"}, {"netstatus", "TCP："}}) {
    // The second round shows that a box works again after it was off, and Times(1) that no second
    // copy of the overlay has appeared.
    for (int round = 0; round < 2; ++round) {
      tap(std::string(box) + "_checkbox");
      EXPECT_THAT(GuiTexts(), Contains(testing::StartsWith(text)).Times(1));
      tap(std::string(box) + "_checkbox");
      EXPECT_THAT(GuiTexts(), IsEmpty());
    }
  }

  tap("report_checkbox");
  PressKey(world, Engine::Key::End);
  // Asserted here because the later check for null would also pass if the node had not been made
  // at all.
  ASSERT_NE(Engine::Scene::Find("MemInfo"), nullptr);
  tap("report_checkbox");
  EXPECT_EQ(Engine::Scene::Find("MemInfo"), nullptr);

  for (int round = 0; round < 2; ++round) {
    tap("idfa_btn");
    EXPECT_THAT(menu.Text("id_1"), testing::StartsWith("Device.uniqueId："));
    // Has to be 6 in the second round too, so opening the panel again must not add its lines once
    // more.
    EXPECT_EQ(menu["idfa_panel"].ChildCount(), 6);
    tap("close_btn");
    EXPECT_FALSE(menu.Shows("idfa_panel"));
  }
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), IsEmpty());
}

// The real program, with the scripts running.
struct DevToolsInGame : BattleGame {
  // The error lines of a reload, without their figures.
  std::vector<std::string> Reload() {
    world.log.Clear();
    Lua("MVUINew.Reload()");
    world.Step(30);
    std::vector<std::string> errors = Errors();
    // Without digits, a line that reports 12 of something equals one that reports 15, so the
    // errors of two reloads can be compared.
    for (std::string& line : errors) std::erase_if(line, [](char c) { return c >= '0' && c <= '9'; });
    EXPECT_THAT(Exceptions(), IsEmpty());
    WaitForScripts();
    return errors;
  }
};

TEST_F(DevToolsInGame, AReloadWithEveryToolOnLeavesNoListenerAndNoErrorOfTheirs) {
  const std::vector<std::string> usualErrors = Reload();
  // The baseline, taken before the tools exist: at the end the count has to be back at exactly
  // this number.
  const int listeners = Engine::Camera::FinishedRendering().Count();
  const Input input = Read("two_waves");
  input->is_test = true;
  Play(input);
  // IS_RELEASE is false while the tools are added, and true again before MemoryDebugger and the
  // path editor are made. The names are split at white space, so the line break in the list does
  // no harm.
  Lua(R"(Const.IS_RELEASE, Const.PROFILE_REPORT, ProfilerPanel.OpenProfile = false, true, true
    local tools = Engine.Scene.MakeNode("tools")
    for name in ([[ShowFPS ShowLuaMemory ShowNetwork ShowLuaCFuncCall ProfilerPanel DebugInfo GizmoTest WaypointCam
                   ChangeSkillSpeed]]):gmatch("%S+") do tools:AddComponent(name) end
    tools:AddComponent("GameInfo").m_openWin = true
    Const.IS_RELEASE = true
    MemoryDebugger.CreateInstance()
    Engine.Resources.Instantiate(Engine.Resources.Load("DevTools/PathEditor"), tools))");
  world.Step(2);
  PressKey(world, Engine::Key::End);
  world.Step(20);
  const int withTools = Engine::Camera::FinishedRendering().Count();

  // The reload may log fewer of the usual errors, but none that is new.
  for (const std::string& line : Reload()) EXPECT_THAT(usualErrors, Contains(line));
  EXPECT_LE(Engine::Camera::FinishedRendering().Count(), withTools);
  // Reading the counter is itself counted, so the second read gives one more than the first. Once
  // the tools are gone, the same two reads have to be equal.
  Lua("local before = ShowLuaCFuncCall.call_total_num assert(ShowLuaCFuncCall.call_total_num == before + 1)");

  // GLRenderer is looked up after tools has been destroyed, so it isn't below that node and needs
  // a call of its own.
  for (const char* name : {"tools", "GLRenderer"}) Engine::DestroyNow(Engine::Scene::Find(name));
  EXPECT_EQ(Engine::Camera::FinishedRendering().Count(), listeners);
  Lua("local before = ShowLuaCFuncCall.call_total_num assert(ShowLuaCFuncCall.call_total_num == before)");
}

}  // namespace
