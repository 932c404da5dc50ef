/*
 * Checks the debugging overlays through the texts they put on the screen. The fixture sets the
 * memory figures and the tests move the clock in exact steps, because many of these tools refresh
 * at an interval, and a value is right only in the frame in which it was sampled. Some overlays
 * draw through the immediate GUI, read with GuiTexts; others fill labels in the scene.
 */
#include "core/settings/Const.h"
#include "devtools/ToolTest.h"
#include "devtools/overlays/GameInfo.h"
#include "devtools/overlays/MemoryPanels.h"
#include "devtools/overlays/ShowIDFA.h"
#include "devtools/overlays/StatusLines.h"
#include "engine/device/Application.h"
#include "engine/device/ApplicationControl.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"

using Engine::GuiControl;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

struct Overlays : ToolTest {
  // In megabytes: 1 used of a heap of 2, and 3000 allocated of 5000 reserved. The panels show
  // these same numbers again, and 5000 - 3000 = 2000 as unused.
  Overlays() { UseMegabytes(1, 2, 3000, 5000); }
  static void UseMegabytes(int64_t heapUsed, int64_t heapSize, int64_t allocated, int64_t reserved) {
    // Shifting by 20 turns megabytes into bytes: 2 becomes 2097152.
    Engine::ApplicationControl::SetMemoryUse(
        Engine::MemoryUse{heapUsed << 20, heapSize << 20, allocated << 20, reserved << 20});
  }
};

TEST_F(Overlays, TheFrameRateIsSampledAfterMoreThanHalfASecond) {
  Engine::RenderPipeline::SetCurrent(Engine::New<Engine::PipelineSettings>());
  Engine::Clock::SetTargetFrameRate(30);
  AddTool<ShowFPS>();
  // Five frames have gathered 4 * 0.125 = 0.5 seconds, which is not yet more than half a second,
  // so the starting values still stand.
  world.Step(5, 0.125);
  EXPECT_THAT(GuiTexts(), ElementsAre("FPS:0.00 T:30", ""));
  // The sixth frame brings the time to 0.625 seconds, and 6 / 0.625 = 9.6.
  world.Step(1, 0.125);
  EXPECT_THAT(GuiTexts(), ElementsAre("FPS:9.60 T:30", "1280*720"));  // the first frame counts without its time

  // The overlay has to bear the loss of the pipeline settings. Counting began anew after the last
  // sample: 3 frames in 0.75 seconds give 4.
  Engine::DestroyNow(Engine::RenderPipeline::Current());
  world.Step(3, 0.25);
  EXPECT_THAT(GuiTexts(), ElementsAre("FPS:4.00 T:30", "1280*720"));
  EXPECT_EQ(world.Run("return ShowFPS.GetInstance().f_Fps"), "4");
}

TEST_F(Overlays, TheScriptsMemoryIsReadInEveryThirtiethFrame) {
  AddTool<ShowLuaMemory>();
  // Stops right after a sampling frame, so the next sample is exactly 30 steps away. The 29 steps
  // below must still show the old 0, although the scripts are running by then.
  do world.Step();
  while (Engine::Clock::FrameNumber() % 30 != 0);
  world.StartScripts();
  world.Step(29);
  EXPECT_THAT(GuiTexts(), ElementsAre("LuaMem:0"));
  world.Step();
  EXPECT_THAT(GuiTexts(), ElementsAre(testing::MatchesRegex("LuaMem:[1-9][0-9]+")));
}

TEST_F(Overlays, TheNetworkLinesAreRedWhenSomethingIsDown) {
  AddTool<ShowNetwork>();
  using Engine::Reachability;
  for (const auto& [reachability, text] : {std::pair(Reachability::None, "网络：NULL"),
                                           {Reachability::MobileData, "网络：4G/5G"},
                                           {Reachability::LocalNetwork, "网络：WIFI"}}) {
    Engine::Application::current.reachability = reachability;
    world.Step();
    ASSERT_THAT(GuiTexts(), ElementsAre(text, "TCP：已断开"));
    // The first line is red without a network and in no other state; the connection's line below
    // is red because nothing is connected.
    EXPECT_EQ(GuiControl::Items()[0].style.colour == Engine::Colour::Red, reachability == Reachability::None);
  }
  const GuiControl::Item& connection = GuiControl::Items()[1];
  EXPECT_EQ(connection.style.colour, Engine::Colour::Red);
  EXPECT_EQ(connection.style.fontSize, 15);
  EXPECT_NEAR(connection.place.y, 108 + 18, 0.01);
}

TEST_F(Overlays, TheIdentifierPanelFillsTheLabelsThatItHas) {
  Engine::Application::current.platform = Engine::Platform::Desktop;
  Engine::Device::current.uniqueId = "abc";
  // There is no id_2, so its text is left out rather than shifted to another label. The bare node
  // further down shows that having no labels at all is allowed too.
  Engine::Node* panel = Build(R"(<Node name="panel"><ShowIDFA/>
    <Node name="close_btn"><KitButton/></Node>
    <Node name="id_1"><KitLabel/></Node><Node name="id_3"><KitLabel/></Node>
    <Node name="id_4" position="5 10 0"><KitLabel/></Node></Node>)");
  world.Step();
  std::vector<std::string> texts;
  for (const Engine::KitLabel* label : panel->GetAllBelow<Engine::KitLabel>()) texts.push_back(label->Text());
  EXPECT_THAT(texts, ElementsAre("Device.uniqueId：abc", "UDID：", StartsWith("Google App Id："),
                                 "Has DeviceId In Keychain : False"));
  // The fourth text has no label in the template. The tool adds one 40 below id_4, at 10 - 40 =
  // -30 with the same x.
  EXPECT_EQ(panel->Children().back()->LocalPosition(), Engine::Vector3(5, -30, 0));
  panel->GetBelow<Engine::KitButton>()->OnClick();
  EXPECT_FALSE(panel->IsActive());

  EXPECT_EQ(AddTool<ShowIDFA>()->GetNode().ChildCount(), 0);
  world.Step();
}

TEST_F(Overlays, ThreeFingersToggleTheMemoryPanelOncePerTouch) {
  world.UseResourcesOfGame();
  MemoryDebugger::CreateInstance();
  const auto isShown = [] { return Engine::Scene::Find("MemInfo") != nullptr; };
  // The three frames let a finger rest on the screen; resting must not count as a new touch.
  const auto touch = [this](int id, Engine::TouchPhase phase) {
    Engine::InputControl::SetTouch(id, phase, {});
    world.Step(3);
  };
  // Without PROFILE_REPORT the key has no effect.
  PressKey(world, Engine::Key::End);
  EXPECT_FALSE(isShown());
  Const::PROFILE_REPORT = true;
  for (const int id : {0, 1, 2}) touch(id, Engine::TouchPhase::Began);
  EXPECT_TRUE(isShown());
  // Lifting a finger changes nothing. The panel answers when the third finger comes down, so
  // putting it back closes the panel.
  touch(2, Engine::TouchPhase::Ended);
  EXPECT_TRUE(isShown());
  touch(2, Engine::TouchPhase::Began);
  EXPECT_FALSE(isShown());

  MemoryDebugger::DestoryInstance();
  // Neither the debugger nor its panel may leave a node behind.
  world.Step(2);
  EXPECT_THAT(Engine::Scene::Roots(), IsEmpty());
}

TEST_F(Overlays, TheMemoryPanelIsFilledAtOnceAndThenEveryTwoSeconds) {
  world.UseResourcesOfGame();
  Const::PROFILE_REPORT = true;
  MemoryDebugger::CreateInstance();
  // Sets the one figure that scripts supply, so its line in the text is known. TotalMem depends on
  // the machine and is matched as any number.
  world.Run("MemoryDebugger.instance.PSS_mem = 99999");
  Engine::InputControl::SetKey(Engine::Key::End, true);
  world.Step();
  const auto text = [] { return LabelText(Engine::Scene::Find("MemInfo"), ""); };
  EXPECT_THAT(text(),
              testing::MatchesRegex("PSS:99999MB \n TotalMem:[0-9]+MB \n LuaMem:0MB \n MonoHeapSize:2MB \n "
                                    "MonoUsedSize:1MB \n TotalAllocatedMemory:3000MB \n TotalReservedMemory:5000MB"
                                    " \n Stream总数量:0 \n Stream当前数量:0 \n Request数量:0"));
  world.StartScripts();
  world.Run("collectgarbage('setpause', 160)");
  // Seven steps make 1.75 seconds and the text is still the first one, without the scripts' line.
  // The eighth step completes the two seconds and fills the panel again.
  world.Step(7, 0.25);
  EXPECT_THAT(text(), Not(HasSubstr("GCPause")));
  world.Step(1, 0.25);
  EXPECT_THAT(text(), testing::EndsWith(" \n GCPause:160"));
}

TEST_F(Overlays, TheProfilerSkipsFramesWithoutTime) {
  AddTool<ProfilerPanel>();
  world.Step();
  EXPECT_THAT(GuiTexts(), IsEmpty());
  world.Run("ProfilerPanel.OpenProfile = true");
  world.Step(1, 0.125);
  // Frames of zero length would mean a division by zero. The other two run at 8 and 4 frames a
  // second, whose mean is 6, so the three in between left no trace.
  world.Step(3, 0.0);
  world.Step(1, 0.25);
  EXPECT_THAT(GuiTexts(), ElementsAre("fps:6",
                                      "TotalAllocatedMemory:3000MB\nTotalReservedMemory:5000MB\n"
                                      "TotalUnusedReservedMemory:2000MB\nMonoHeapSize:2MB\nMonoUsedSize:1MB"));
}

TEST_F(Overlays, TheDevelopersWindowOpensWithoutAFightAndCanBeDragged) {
  AddTool<GameInfo>();
  world.Step();
  EXPECT_THAT(GuiTexts(), ElementsAre("打开调试界面"));
  ClickGui(world, "打开调试界面");
  GuiControl::Drag({500, 300}, {30, 5});
  world.Step(4, 0.25);
  // The window has moved by exactly the drag, from (20, 20) to (50, 25), and stays there in later
  // frames.
  EXPECT_EQ(GuiControl::Find("开发者面板")->place, Engine::Rectangle(50, 25, 866, 600));
  EXPECT_THAT(GuiTexts(), testing::IsSupersetOf({"mono堆栈大小: 2MB", "mono游戏总内存: 5000.0MB",
                                                 "mono未分配(临时)的内存: 2000.0MB", "所有实体："}));
  // Lines about the fight, such as the frame number, are left out while there is no fight.
  EXPECT_THAT(GuiTexts(), Not(Contains(StartsWith("帧序号"))));
}

TEST_F(Overlays, TheDevelopersWindowScrollsThroughALongList) {
  world.SetGlobal("info", AddTool<GameInfo>());
  // Makes 41 lines, more than the window can show at once. The last one exists as an item but has
  // no visible height until the list is scrolled.
  world.Run(R"(info.m_openWin, info.m_curLoadRes = true, ("resource\n"):rep(40) .. "the last")");
  world.Step(2);
  ASSERT_NE(GuiControl::Find("the last"), nullptr);
  EXPECT_LE(GuiControl::Find("the last")->place.height, 0);
  // Far more than the length of the list, so the scrolling ends at its bottom.
  GuiControl::Scroll({500, 300}, {0, 5000});
  world.Step(2);
  EXPECT_GT(GuiControl::Find("the last")->place.height, 0);
}

TEST_F(Overlays, AnIdleDrawCallIsListedInEveryPassAndNeverInARelease) {
  Const::IS_RELEASE = true;
  // In a release the component is gone from its node as soon as it has been added.
  EXPECT_EQ(AddTool<DebugInfo>()->GetNode().Get<DebugInfo>(), nullptr);
  Const::IS_RELEASE = false;
  world.UseResourcesOfGame();
  AddTool<DebugInfo>();
  Engine::Node* panel = world.Make("panel");
  panel->Add<Engine::KitPanel>();
  world.Make("picture", panel)
      ->Add<Engine::KitTexture>()
      ->SetTexture(Engine::Resources::Load<Engine::Texture>("texture/white"));
  world.Step(2);
  EXPECT_THAT(GuiTexts(), IsEmpty());
  // While the picture is active its draw call is in use and nothing is listed. Hiding it leaves
  // the draw call idle, and it is listed once, however many frames pass.
  panel->Child(0)->SetActive(false);
  world.Step(5);
  ASSERT_EQ(GuiTexts().size(), 1u);
  EXPECT_EQ(GuiControl::Items()[0].place, Engine::Rectangle(100, 153, 100, 40));
}

TEST_F(Overlays, TheStopwatchLogsTheTimeSinceItsLastMark) {
  world.Run("watch = TimeCost('load')");
  world.Step(1, 0.5);
  world.Run("watch:LogCost('tables')");
  world.Step(1, 0.25);
  world.Run("watch:LogCost('map')");
  // The fields are the watch's name, the mark, a count from 0 and the seconds since the previous
  // mark: the second line says 0.25 and not 0.75.
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning), ElementsAre("load:  tables  0  0.5", "load:  map  1  0.25"));
}

}  // namespace
