/*
 * Checks how calls are counted and reported, and how overdraw is measured and drawn. The counter
 * is first fed by hand, then through a panel that counts what scripts call on engine objects and
 * saves the result as JSON. Counts gather until a snapshot assigns them to a frame, and a report
 * covers the frames since its period began. The remaining tests read a text file, turn a report
 * into JSON and render with the overdraw pipeline while recording every draw.
 */
#include "devtools/ToolTest.h"
#include "devtools/statistics/CallStatistics.h"
#include "devtools/statistics/EffectCheck.h"
#include "devtools/statistics/ShowLuaCFuncCall.h"
#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/Renderer.h"
#include "engine/values/Format.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"
#include "support/ScopedPort.h"

using Engine::Files;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

TEST(CallStatistics, RanksTheCallsOfEachFrameAndOfThePeriod) {
  DevTools::CallStatistics statistics;
  // Each letter stands for one call of a function with that name, and the snapshot then closes the
  // frame.
  const auto play = [&](int frame, std::string_view calls) {
    for (const char& name : calls) statistics.Count(statistics.IdOf({&name, 1}));
    statistics.TakeSnapshot(frame);
  };
  play(10, "fgg");
  play(11, "");
  play(12, "ffh");
  // The averages divide by the 20 frames since the period began at 0: three calls of f give 0.15.
  // The last number is all calls per frame as a whole number, so 6 / 20 gives 0. Frame 11 had no
  // calls and is left out.
  EXPECT_EQ(statistics.ToJson(20, true),
            R"({"total":{"f":3,"g":2,"h":1},"general":{"f":0.15,"g":0.1,"h":0.05},)"
            R"("frame_call":{"10":{"g":2,"f":1},"12":{"f":2,"h":1}},"general_func_call":0})");

  // Ties keep the order of this period's first calls, and a period without frames has no averages.
  statistics.BeginPeriod(20);
  // A second snapshot with the same frame number doesn't add to that frame. The two calls of g
  // wait and appear under 21, the next frame that is new.
  play(20, "hf");
  play(20, "gg");
  // The pattern accepts 0 as well as 0.0, because only the absence of an average matters here.
  EXPECT_THAT(statistics.ToJson(20, true), testing::ContainsRegex(R"("general":\{"g":0(\.0)?,.*_call":0\})"));
  play(21, "");
  // Two frames have passed since 20, so four calls give 2 a frame. Without the flag the "general"
  // part is missing.
  EXPECT_EQ(statistics.ToJson(22, false),
            R"({"total":{"g":2,"h":1,"f":1},"frame_call":{"20":{"h":1,"f":1},"21":{"g":2}},"general_func_call":2})");
}

// Offers scripts a global node to call and keeps one counting panel. The panel's initialiser runs
// before the constructor's body, so the panel exists before the node is made.
struct CountedCalls : ToolTest {
  CountedCalls() { world.SetGlobal("node", world.Make("node")); }
  void CallFind(int times) { world.Run(Engine::Format("for i = 1, {0} do node:Find('x') end", times)); }
  ShowLuaCFuncCall* panel = AddTool<ShowLuaCFuncCall>();
};

TEST_F(CountedCalls, TheButtonSavesTheCallsOfTheScriptsUnderTheTypedName) {
  // Leaves the averages out of the file, which is why "frame_call" directly follows "total" below.
  panel->show_general = false;
  CallFind(3);
  world.Run("return node.name");
  world.Step();
  // The calls made before the step belong to the frame just finished. Its number has to be read
  // now, since the typing and the click let more frames pass.
  const int frame = Engine::Clock::FrameNumber();
  // The typed text lands in the field at this position and becomes the name of the saved file.
  Engine::GuiControl::Type({50, 120}, "city");
  world.Step();
  ClickGui(world, "save");
  // The same counts appear twice, as the total and under their one frame. Doubled braces are
  // literal ones for Format.
  EXPECT_THAT(Files::ReadText(world.folder / "city.json"),
              testing::StartsWith(Engine::Format(R"({{"total":{0},"frame_call":{{"{1}":{0}}},)",
                                                 R"({"Engine.Node.Find":3,"Engine.Node.name":1})", frame)));
  // A successful save begins a new period, so saving again at once finds nothing to report.
  EXPECT_EQ(Files::ReadText(panel->Save()), "{\"total\":{},\"frame_call\":{},\"general_func_call\":0}\n");
}

TEST_F(CountedCalls, DisablingAnyPanelEndsTheCountingAndKeepsTheCounts) {
  CallFind(2);
  // Counting is shared by the panels: disabling this second one ends it although the first stays
  // enabled. Neither the five script calls nor the one added by hand is counted afterwards.
  AddTool<ShowLuaCFuncCall>()->SetEnabled(false);
  CallFind(5);
  ShowLuaCFuncCall::AddNewLuaCallFunc("by hand");
  const std::string path = panel->Save();
  EXPECT_EQ(path, world.folder / ".json");
  EXPECT_THAT(Files::ReadText(path), HasSubstr(R"("total":{"Engine.Node.Find":2},)"));
}

TEST_F(CountedCalls, AFailedSaveIsLoggedAndLosesNothing) {
  CallFind(2);
  // A folder already has the name the last case would write to, so opening that file must fail.
  Files::CreateFolder(world.folder / "folder.json/inside");
  // The names lead out of the folder, hold a backslash, hold a zero byte or meet the folder made
  // above. The explicit length is needed because a plain literal would end at the zero byte.
  for (const std::string& name :
       {std::string("../out"), std::string("a\\b"), std::string("a\0b", 3), std::string("folder")}) {
    world.log.Clear();
    panel->scene_name = name;
    EXPECT_EQ(panel->Save(), "");
    EXPECT_THAT(Errors(), testing::Contains(HasSubstr("The call statistics")));
  }
  world.log.Clear();
  panel->scene_name = "fine";
  // The two calls are still there after four failures, since a failed save doesn't begin a new
  // period.
  EXPECT_THAT(Files::ReadText(panel->Save()), HasSubstr(R"("total":{"Engine.Node.Find":2},)"));
}

using EffectCheck = ToolTest;

TEST_F(EffectCheck, ReadsTheLinesOfAFile) {
  // Both kinds of line ending are removed, the blank line is kept, and the final line break
  // doesn't add a fourth entry.
  world.Write("list.txt", "a\r\n\nb\n");
  EXPECT_THAT(EditorCheckController::ReadToTxt(world.folder / "list.txt"), ElementsAre("a", "", "b"));
  EXPECT_THAT(EditorCheckController::ReadToTxt("nowhere"), IsEmpty());
  EXPECT_THAT(Errors(), ElementsAre("不存在当前文件：nowhere"));
}

TEST_F(EffectCheck, ScriptsStoreCopiesAndTheReportIsJson) {
  EXPECT_EQ(world.Run("EditorCheckData.AddList({maxOverdraw = 4}) return EditorCheckData.GetList()[0].maxOverdraw"),
            "4");
  profilerdataeffcet report;
  report.outputdataeffcet.emplace_back().maxoverdraw.value = "4";
  // Compares just the beginning, up to the value that was set; fields nobody set are written as
  // well.
  EXPECT_THAT(Engine::ToJson(report),
              testing::StartsWith(R"({"profilerdata":{"productname":"","resulttype":0,"svnrevision":0,"time":""},)"
                                  R"("outputdataeffcet":[{"cname":"","prefabname":"","timer":"",)"
                                  R"("averageoverdraw":{"value":"","errorflag":""},"maxoverdraw":{"value":"4",)"));
}

// Counts the draws that go through the plugged device, so that a zero shows the pipeline used its
// own passes instead.
struct SceneDrawCounter : Engine::RenderDevice {
  void DrawOpaque(const Engine::RenderingData&) override { ++draws; }
  void DrawTransparent(const Engine::RenderingData&) override { ++draws; }
  int draws = 0;
};

using Overdraw = ToolTest;

TEST_F(Overdraw, ReplacesThePictureOfGameCamerasButNotTheMaterialsOfTheSceneView) {
  world.UseResourcesOfGame();
  Plugged<SceneDrawCounter> device;
  Engine::RenderPipeline::SetCurrent(Engine::Resources::Load<Engine::RenderPipeline>("DevTools/Overdraw"));
  Engine::Node* point = OpenTemplate("DevTools/PathPoint");
  Engine::Node* camera = world.Make("camera");
  camera->SetPosition({0, 0, -5});
  // The second round reuses the camera component: the operator without a middle part yields what
  // Get found and adds a camera only when that is null.
  for (const auto kind : {Engine::CameraKind::Game, Engine::CameraKind::SceneView}) {
    (camera->Get<Engine::Camera>() ?: camera->Add<Engine::Camera>())->kind = kind;
    Engine::RenderRecord::Begin();
    world.Step();
    const auto& entries = Engine::RenderRecord::Entries();
    ASSERT_THAT(entries, SizeIs(6));  // each draw within its scope
    // Each of the two draws sits between the start and the end of its scope, so they are entries 1
    // and 4. The point is drawn with the opaque ones, and the transparent draw has nothing to
    // show.
    EXPECT_THAT(entries[1].drawn, ElementsAre(point->GetBelow<Engine::Renderer>()));
    EXPECT_THAT(entries[4].drawn, IsEmpty());
    // Gives the override that is expected: the overdraw material for a game camera, and null for
    // the scene view, whose objects keep their own.
    const auto material = [kind](const char* path) {
      return kind == Engine::CameraKind::Game ? Engine::Resources::Load<Engine::Material>(path) : nullptr;
    };
    EXPECT_EQ(entries[1].settings.overrideMaterial.Get(), material("DevTools/OverdrawOpaque"));
    EXPECT_EQ(entries[4].settings.overrideMaterial.Get(), material("DevTools/OverdrawTransparent"));
  }
  EXPECT_EQ(device.draws, 0);
  EXPECT_THAT(Errors(), IsEmpty());
}

}  // namespace
