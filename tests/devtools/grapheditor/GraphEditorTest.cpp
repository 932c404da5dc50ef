
/*
 * Checks the walker graph's text format by itself and then the path editor that produces it. The
 * editor tests open the sample scene, turn places on the ground into mouse positions through the
 * tool's camera, and compare the points, the edges and the saved file. Points are numbered from 1
 * in the file but from 0 in WalkerGraph, so the pair (1, 0) is written as [2, 1].
 */
#include "city/input/SceneCamera.h"
#include "devtools/ToolTest.h"
#include "devtools/grapheditor/MainCityPersonPathEditTool.h"
#include "devtools/grapheditor/WalkerGraph.h"
#include "engine/device/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderRecord.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"

using DevTools::WalkerGraph;
using Engine::Files;
using Engine::InputControl;
using Engine::Vector3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

namespace {

// The settings of a graph in which nothing was changed, in the exact layout of the file. The
// vertex array follows directly.
constexpr const char* kGraphHead = "{\n\t\"max_people\": 15,\n\t\"max_speed\": 2.5,\n\t\"min_speed\": 1,\n\t";

TEST(WalkerGraphFile, AnEmptyGraphHasTwoEmptyArrays) {
  EXPECT_EQ(WalkerGraph().ToText(), std::string(kGraphHead) + "\"vertex\": [\n\t],\n\t\"edge\": [\n\t]\n}");
}

// Without a readable vertex array there is no graph, shown as -1 here. Otherwise reading stops at
// the first bad entry, keeps what came before and names the entry counted from 1. A bad second
// vertex thus leaves 1 vertex and no edges, although the edge list after it is well formed.
TEST(WalkerGraphFile, ReadingKeepsWhatCameBeforeTheFirstFault) {
  struct Case {
    std::string text;
    int vertices, edges;
    std::string error;
  };
  // Left open on purpose: a case appends its second edge and the closing brackets. The first edge
  // is good, so 1 edge remains, and with two vertices an end must be a whole number from 1 to 2.
  const std::string two = R"({"vertex": [[0,0,0],[1,1,1]], "edge": [[1,2],)";
  for (const Case& file :
       std::vector<Case>{{"", -1, 0, "config.json没有vertex字段"},
                         {R"({"vertex": [[1,2)", -1, 0, "config.json没有vertex字段"},
                         {R"({"vertex": 3})", -1, 0, "config.json没有vertex字段"},
                         {R"({"vertex": [[0,0,0]]})", 1, 0, "config.json没有edge字段"},
                         {R"({"vertex": [[0,0,0],[1,1],[2,2,2]], "edge": [[1,1]]})", 1, 0, "vertex 2"},
                         {R"({"vertex": [[0,"a",0]]})", 0, 0, "vertex 1"},
                         {R"({"vertex": [[0,1e300,0]]})", 0, 0, "vertex 1"},
                         {two + "[1,3],[2,1]]}", 2, 1, "edge 2"},
                         {two + "[0,1]]}", 2, 1, "edge 2"},
                         {two + "[1.5,1]]}", 2, 1, "edge 2"},
                         {two + "7]}", 2, 1, "edge 2"}}) {
    std::string error;
    const auto graph = WalkerGraph::Read(file.text, error);
    EXPECT_EQ(graph ? std::ssize(graph->vertices) : -1, file.vertices) << file.text;
    EXPECT_EQ(graph ? std::ssize(graph->edges) : 0, file.edges) << file.text;
    EXPECT_THAT(error, HasSubstr(file.error)) << file.text;
  }
}

// The sample scene, worked with the mouse.
struct GraphEditor : ToolTest {
  using Tool = MainCityPersonPathEditTool;

  GraphEditor() {
    world.UseResourcesOfGame();
    Open();
  }
  void Open() {
    // The old scene has to go first, as two tools would both answer the mouse. Opening again reads
    // the file that was last saved.
    if (tool) Engine::DestroyNow(tool->GetNode().Root());
    tool = OpenTemplate("DevTools/PathEditor")->GetBelow<Tool>();
    world.Step(1, 1.0);
  }
  // The place is in the space of point_list_root, the same space in which points are saved, so
  // tests need not know where the root or the camera stands.
  void PointAt(Vector3 place) {
    InputControl::MoveMouse(Engine::Vector2(tool->camera->WorldToScreen(tool->point_list_root->ToWorld(place))));
    world.Step();
  }
  void Button(bool isHeld) {
    InputControl::SetButton(0, isHeld);
    world.Step();
  }
  // The repeated presses follow one another within a few frames and count as a double click. The
  // half second afterwards keeps the next call from being joined to this one.
  void Click(Vector3 place, int times = 1) {
    PointAt(place);
    for (int click = 0; click < times; ++click) PressKey(world, Engine::Key::MouseLeft);
    world.Step(1, 0.5);
  }
  // Saves anew on each call, so the text shows the editor's present state.
  std::string SavedText() {
    tool->Save();
    return Files::ReadText(Tool::FilePath());
  }
  WalkerGraph Saved() {
    std::string error;
    // Throws if the file has no readable vertex array, which ends the test.
    return WalkerGraph::Read(SavedText(), error).value();
  }

  Engine::Ref<Tool> tool;
};

TEST_F(GraphEditor, TwoGroundClicksAndAControlClickGiveTwoEdges) {
  EXPECT_THAT(Errors(), ElementsAre("config.json没有vertex字段"));
  world.SetGlobal("tool", tool.Get());
  for (const Vector3 place : {Vector3(1, 0, 2), Vector3(3, 0, 4.5)}) {
    // OnClick takes the ground position from SceneCamera, which the mouse would normally have set,
    // so it is filled in by hand before the script's call.
    tool->GetNode().Get<SceneCamera>()->lastWorldPosition = tool->point_list_root->ToWorld(place);
    world.Run("tool:OnClick(Engine.Scene.Find('ground'))");
  }
  InputControl::SetKey(Engine::Key::Control, true);
  // Aimed 0.3 above the ground to hit the point's body. The clicked point comes first in an edge
  // and the one clicked before it second: the new point 2 gave [2, 1], and going back to point 1
  // adds [1, 2].
  Click({1, 0.3f, 2});
  EXPECT_THAT(GuiTexts(), ElementsAre("保存配置", "连接点模式"));
  ClickGui(world, "保存配置");
  EXPECT_EQ(Files::ReadText(Tool::FilePath()),
            std::string(kGraphHead) +
                "\"vertex\": [\n\t\t[1, 0, 2],\n\t\t[3, 0, 4.5]\n\t],\n\t\"edge\": [\n\t\t[2, 1],\n\t\t[1, 2]\n\t]\n}");
  // The message of success goes to the error log too, so a test has to tell it by its text.
  EXPECT_EQ(Errors().back(), "保存成功");
  // The point clicked last is shown at double size, and the one before it is back to normal.
  EXPECT_EQ(tool->vec_pos_list[0]->LocalScale(), Vector3(2, 2, 2));
  EXPECT_EQ(tool->vec_pos_list[1]->LocalScale(), Vector3::One);
  EXPECT_EQ(tool->vec_pos_list[1]->Child(0)->Layer(), 8);
}

TEST_F(GraphEditor, ASavedGraphIsReadAndSavedToTheSameBytes) {
  for (const float x : {-2.f, 0.f, 2.f}) Click({x, 0, 1.1f});
  // Very small, very large and inexact numbers, which come back unchanged only if they are written
  // with enough digits.
  tool->vec_pos_list[0]->SetLocalPosition({1.5e-5f, 1e15f, -0.1f});
  EXPECT_THAT(Saved().edges, ElementsAre(Pair(1, 0), Pair(2, 1)));
  const std::string text = SavedText();
  Open();
  // After loading, the last point counts as clicked, so the next ground click continues the path
  // from there.
  EXPECT_EQ(tool->last_click_go.Get(), tool->vec_pos_list.at(2).Get());
  EXPECT_EQ(SavedText(), text);
}

TEST_F(GraphEditor, ADoubleClickRemovesAPointWithItsEdges) {
  for (const float x : {-3.f, -1.f, 1.f, 3.f}) Click({x, 0, 0});
  Click({-1, 0.3f, 0}, 2);
  EXPECT_EQ(tool->last_click_go, nullptr);
  EXPECT_EQ(tool->point_list_root->ChildCount(), 3);
  // The path had the edges (1, 0), (2, 1) and (3, 2). Removing point 1 takes the first two along,
  // and the later points move down by one, which turns (3, 2) into (2, 1).
  EXPECT_THAT(Saved().edges, ElementsAre(Pair(2, 1)));

  Engine::RenderRecord::Begin();
  world.Step();
  ASSERT_EQ(Engine::Lines::Drawn().size(), 1u);
  EXPECT_NEAR(Engine::Lines::Drawn()[0].from.y, 0.5, 0.001);
  // The edge is drawn for the scene's own kind of camera; once the kind is Game, the same edge
  // yields no line.
  tool->camera->kind = Engine::CameraKind::Game;
  Engine::RenderRecord::Begin();
  world.Step();
  EXPECT_THAT(Engine::Lines::Drawn(), IsEmpty());
}

TEST_F(GraphEditor, DraggingMovesAPointOrTheCameraAndTheWheelZooms) {
  Click({0, 0, 0});
  PointAt({0, 0.3f, 0});
  Button(true);
  // Two moves with the button held: the point follows to the last place, and letting go there must
  // not add a second point.
  for (const float z : {1.f, 2.f}) PointAt({1, 0, z});
  Button(false);
  ASSERT_EQ(tool->vec_pos_list.size(), 1u);
  EXPECT_LT(Vector3::Distance(tool->vec_pos_list[0]->LocalPosition(), {1, 0, 2}), 0.01);

  const Vector3 before = tool->GetNode().LocalPosition();
  tool->OnDrag(tool->GetNode().Root(), {30, 0});  // a hit without a parent
  // The 30 pixels move the camera 2 units at an angle of 45 degrees, which is 1.41421 along x and
  // the same against z, with the height unchanged.
  EXPECT_LT(Vector3::Distance(tool->GetNode().LocalPosition() - before, {1.41421f, 0, -1.41421f}), 0.001);

  PointAt({-2, 0, 0});
  InputControl::Scroll(50);
  world.Step();
  EXPECT_EQ(tool->camera->fieldOfView, 30);
}

TEST_F(GraphEditor, AClickOnTheButtonAddsNoPoint) {
  // The mouse is over a GUI button, so the press must not reach the ground behind it as well.
  InputControl::MoveMouse({90, 690});
  PressKey(world, Engine::Key::MouseLeft);
  EXPECT_THAT(tool->vec_pos_list, IsEmpty());
}

TEST_F(GraphEditor, AnEdgeToAPointOfTheSceneIsLeftOut) {
  // A node below the list's root that the tool did not create. Clicking it makes it the start of
  // the next edge, so two lines exist, but the edge to it has no point number to be saved under.
  Engine::Node* stray = world.Make("body", world.Make("old point", tool->point_list_root));
  tool->OnClick(stray);
  for (const float x : {-2.f, 2.f}) Click({x, 0, 0});
  EXPECT_EQ(tool->line_pos1_list.size(), 2u);
  EXPECT_THAT(Saved().edges, ElementsAre(Pair(1, 0)));
}

TEST_F(GraphEditor, AFailedWriteIsNoSuccess) {
  // A folder now stands where the file should go, so the write has to fail.
  Files::CreateFolder(Tool::FilePath() + "/in the way");
  tool->Save();
  EXPECT_THAT(Errors().back(), HasSubstr("could not be written"));
  EXPECT_THAT(Errors(), testing::Not(testing::Contains("保存成功")));
  world.log.Clear();
}

}  // namespace
