/*
 * Checks how the city's people choose their paths and how the manager hands them out and takes
 * them back. The path tests ask a PathFinder for many random choices and compare the set of end
 * points. The others use a fixture that talks to the manager through broadcast messages, as the
 * game does, then steps the world and looks at the nodes under `root`. Each person is a pooled
 * model whose controller is enabled while it walks, so the number of nodes and the number of
 * walkers differ.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "assets/resources/ResMgr.h"
#include "city/people/MainCityPeopleCtl.h"
#include "city/people/MainCityPeopleManager.h"
#include "city/people/PathFinder.h"
#include "core/bus/MsgManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/Renderer.h"
#include "engine/values/Numbers.h"
#include "support/GameWorld.h"

namespace {

using Ends = std::set<int32_t>;

// From point 1 one path each leads to 2, 3, the building at 4, and 11 across the train line.
PathFinder StarGraph() {
  // Points are numbered from 1, paths from 0: path 0 leads to 11, path 1 to 2, path 2 to 3 and
  // path 3 to 4.
  SceneConfig scene;
  scene.vertex_list.resize(11);
  scene.build_pos_point_idx = {{101, 4}};
  scene.total_path_list = {{{1, 11}}, {{1, 2}}, {{1, 3}}, {{1, 4}}};
  scene.point_idx_path_idx_list = {{1, {0, 1, 2, 3}}};
  return PathFinder(scene);
}

// Each draw works on a copy, so that a choice can't leave a path occupied for the next one. The
// random source is shared by the draws; a fresh one each time would repeat the same choice.
Ends ChosenEnds(const PathFinder& finder, const PathFinder::Request& request) {
  Engine::Random random(1);
  Ends ends;
  for (int draw = 0; draw < 100; ++draw) ends.insert(PathFinder(finder).GetPathList(request, random).endPoint);
  return ends;
}

TEST(PeoplePaths, PrefersFreePathsAndSeeksOpenBuildings) {
  PathFinder finder = StarGraph();
  // The building at 4 is left out as long as other paths are free and nobody seeks it.
  EXPECT_EQ(ChosenEnds(finder, {.from = 1}), (Ends{2, 3, 11}));
  EXPECT_EQ(ChosenEnds(finder, {.from = 1, .avoided = 2, .mayCrossTrain = false}), Ends{3});
  EXPECT_EQ(ChosenEnds(finder, {.from = 1, .seeksBuilding = true}), Ends{4});

  // Path 2, the one to point 3, is now taken by object 7. If avoiding 2 and the train line leaves
  // nothing free, the choice widens to everything except the train line.
  finder.SetObjOccupyPath(7, 2);
  EXPECT_EQ(ChosenEnds(finder, {.from = 1}), (Ends{2, 11}));
  EXPECT_EQ(ChosenEnds(finder, {.from = 1, .avoided = 2, .mayCrossTrain = false}), (Ends{2, 3, 4}));
  // Building 101 is no longer open, so seeking one falls back on any free path. Point 5 has no
  // paths of its own, and the answer is point 1.
  finder.SetAvailableBuildingList({999});
  EXPECT_EQ(ChosenEnds(finder, {.from = 1, .seeksBuilding = true}), (Ends{2, 4, 11}));
  EXPECT_EQ(ChosenEnds(finder, {.from = 5}), Ends{1});
}

TEST(PeoplePaths, ScriptsMakeOneAndGetThreeResults) {
  GameWorld world;
  // Of the path numbers 0, 1 and 6, path 0 ends at point 9, which has no position, and 6 is past
  // the end of the list. That leaves path 1, so the result is certain despite the random choice.
  EXPECT_EQ(world.Run(R"(
    local finder = PathFinder()
    finder.point_pos = {Engine.Vector3(0, 0, 0), Engine.Vector3(5, 0, 0)}
    finder.path_list = {{1, 9}, {1, 2}}
    finder.point_idx_2_path_idx = {[1] = {0, 1, 6}}
    finder.building_point_idx = {[2] = true}
    local points, isFound, last = finder:GetPathList(1, 1, -1, true)
    return points[1].x .. " " .. tostring(isFound) .. " " .. last
  )"),
            "5.0 true 2");
}

class CityPeople : public testing::Test {
 protected:
  CityPeople() {
    world.UseResourcesOfGame();
    ResMgr::StaticInit();
    manager = root->Parent()->Add<MainCityPeopleManager>();
  }

  static void Tell(const std::string& action, const std::string& text) {
    MsgManager::Broadcast("MainCityPeople:" + action, {{"str", text}});
  }
  static void Want(int count) {
    // The building ids mix a text and a number, and the manager has to read both.
    Tell("action_scene_info",
         R"({"scene_id": 1, "build_pos_list": ["101", 7], "people_num": )" + std::to_string(count) + "}");
  }
  int Walking() const {
    return static_cast<int>(
        std::ranges::count_if(root->GetAllBelow<MainCityPeopleCtl>(), &Engine::Component::IsEnabled));
  }
  MainCityPeopleCtl& First() const { return *root->Child(0)->Get<MainCityPeopleCtl>(); }
  bool FirstPlays(std::string_view state) const {
    return root->Child(0)->Get<Engine::Animator>()->CurrentState().IsName(state);
  }

  // Declared first, so that the world exists before the nodes are made and outlives them.
  GameWorld world;
  Engine::Node* root = World::Make("model_root", World::Make("people"));
  MainCityPeopleManager* manager;
};

// Switching the manager off and on first shows that its listeners aren't registered twice. The
// pool makes three models more than there are people: 7 for 4 and 11 for 8.
TEST_F(CityPeople, FourPeopleTakeSevenModelsAndComeOutOfTheOpenBuilding) {
  manager->SetEnabled(false);
  manager->SetEnabled(true);
  Want(4);
  ASSERT_EQ(root->ChildCount(), 7);
  EXPECT_EQ(root->Child(6)->Name(), "villager[1][6]");
  EXPECT_EQ(root->Child(6)->Layer(), 8);
  EXPECT_EQ(Walking(), 4);
  EXPECT_EQ(root->Child(3)->LocalPosition(), Engine::Vector3(125, 325, 0));
  EXPECT_TRUE(FirstPlays("Show"));

  Want(8);
  EXPECT_EQ(root->ChildCount(), 11);
  EXPECT_EQ(Walking(), 8);
  EXPECT_EQ(world.log.Texts(Engine::LogType::Error), std::vector<std::string>());
}

TEST_F(CityPeople, ALegOfAHundredUnitsTakesTwoSecondsAndATapInterruptsIt) {
  Want(1);
  First().speed = 1;
  First().SetNavPointList({{0, 0}, {-100, 0}, {-100, 900}});
  // Sends the person to the first point of the new list. The Show animation has to end before the
  // walk begins, hence the loop.
  First().Relocate(0);
  while (FirstPlays("Show")) world.Step();
  EXPECT_TRUE(FirstPlays("Walk_3"));
  world.Step(49);
  // The tolerance covers about one frame of walking, a little over one unit.
  EXPECT_NEAR(root->Child(0)->LocalPosition().x, -50, 1.1);
  EXPECT_EQ(root->Child(0)->Forward(), Engine::Vector3(0, 0, -1));

  // Back at the start, 50 frames lead to -50 again; without the jump the person would be at the
  // end of the leg.
  First().Relocate(0);
  world.Step(50);
  EXPECT_NEAR(root->Child(0)->LocalPosition().x, -50, 1.1) << "it walks on from its new place";

  Tell("action_click", "villager[1][0]");
  world.Step(25);
  EXPECT_TRUE(FirstPlays("Feedback"));
  EXPECT_NEAR(root->Child(0)->LocalPosition().x, -50, 1.1);
  world.Step(100);
  // The walk goes on after the feedback and has reached the second leg, which leads upwards and
  // has its own animation.
  EXPECT_TRUE(FirstPlays("Walk_1"));
  EXPECT_LT(root->GetBelow<Engine::Renderer>()->SortingOrder(), -10);
}

TEST_F(CityPeople, ThoseWhoAreTooManyStayInThePoolAndTheOthersComeOutAgain) {
  Want(3);
  Want(1);
  int disappearances = 0;
  for (int step = 0; step < 6000; ++step) {
    const bool wasDisappearing = FirstPlays("Disappear");
    world.Step(1, 0.1);
    // Counts just the frames in which the state begins, not each frame that it lasts.
    disappearances += !wasDisappearing && FirstPlays("Disappear");
  }
  EXPECT_GE(disappearances, 1);
  world.SetGlobal("manager", manager);
  // Someone who is out of sight between two walks still counts as used, otherwise the pool could
  // give the model away.
  EXPECT_EQ(world.Run("return manager.m_peopleResourceManager:GetUsedItemCount(1)"), "1");
  while (Walking() == 0) world.Step(1, 0.1);
  Want(3);
  EXPECT_EQ(root->GetAllBelow<MainCityPeopleCtl>().size(), 3u);
}

TEST_F(CityPeople, TheTeardownEndsThoseWhoWaitAndKeepsTheNumbers) {
  Want(2);
  First().Terminate();
  world.Step(40);
  EXPECT_EQ(Walking(), 1);
  // The teardown also removes whoever waits to come out again. The train message after it finds no
  // listener, so crossing stays allowed.
  Tell("main_city_uninit", "");
  Tell("action_train", "forbid");
  world.Step(20, 0.5);
  EXPECT_EQ(root->ChildCount(), 0);
  EXPECT_TRUE(MainCityPeopleManager::s_can_cross_train);

  // Enabling brings back the wanted number, 2, and its 2 + 3 models, but nobody walks yet. The
  // word "forbid" is recognised inside a longer text.
  manager->SetEnabled(false);
  manager->SetEnabled(true);
  Tell("action_train", "please forbid it");
  EXPECT_EQ(root->ChildCount(), 5);
  EXPECT_EQ(Walking(), 0);
  EXPECT_FALSE(MainCityPeopleManager::s_can_cross_train);
}

TEST_F(CityPeople, APersonWithoutAPathIsReportedOnce) {
  auto* person = World::Make("lost")->Add<MainCityPeopleCtl>();
  int reports = 0;
  person->SetEndListener([&](int32_t, MainCityPeopleCtl*) { ++reports; });
  world.Step(10);
  EXPECT_EQ(reports, 1);
}

}  // namespace
