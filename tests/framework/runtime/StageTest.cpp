/*
 * Runs stage loading, the hero portraits, the screen mask and the opening videos in a simulated
 * world whose frames the tests step by hand. Where the code under test calls back into the fight,
 * the fixture is that interface itself and hands itself over through a ScopedPort. A test first
 * changes table rows or resources, then starts the work, steps frames and compares progress,
 * nodes, log lines or notes in the trace. Counters and notes show that a callback ran once, or not
 * at all.
 */
#include <gmock/gmock.h>

#include <cstring>

#include "assets/update/AssetUpdateManager.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/device/DeviceManager.h"
#include "engine/canvas/Image.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneSettings.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/bridge/FightPresentation.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/stage/HeroPhotoMgr.h"
#include "framework/runtime/stage/MaskMgr.h"
#include "framework/runtime/stage/SceneMgr.h"
#include "framework/runtime/stage/StageResources.h"
#include "framework/runtime/stage/VideoMgr.h"
#include "support/fight/FightWorld.h"

namespace MavoGame {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class FightScene : public testing::Test, public FightSession {
 protected:
  // Counts the ends instead of setting a flag, so that a second call of the end callback shows up
  // as 2.
  void Load(uint32_t id = 1) {
    scenes.LoadScene(
        id, [this] { ++ends; }, {}, SceneMgr::Ids());
  }
  float Progress() { return scenes.GetMapLoadProcess().fPercent; }
  void StatisticResId(int32_t resId) override { lateIds.push_back(resId); }
  // A bundle that waits for a download which never ends.
  static AssetInfoPtr Withhold(const std::string& key) {
    const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo("fightgame", "fightgame%" + key + ".assetbundle");
    // The load waits while the asset counts as missing; the caller keeps the pointer to set
    // kShipped later and let it go on.
    asset->m_is_local = AssetInfo::kMissing;
    return asset;
  }

  FightWorld world;
  SceneMgr& scenes = *SceneMgr::Instance();
  // Declared after world, so it is destroyed first and no longer offers this fixture while the
  // world is torn down.
  ScopedPort<FightSession> session{this};
  int ends = 0;
  std::vector<int32_t> lateIds;
};

TEST_F(FightScene, LoadsWithARisingProgressAndGivesEverythingBack) {
  DeviceManager::Devicelevel = DeviceManager::High;
  world.SetTable(eAC_CsvSceneCfg,
                 "1,211001,,600001,1_0_0_1,40;160,400001,0,220001,220002,,,,300001;100001;212001,400002;21;22");
  const size_t openBefore = Engine::Bundle::All().size();
  Load();
  std::vector<int> percents;
  world.StepUntil([&] {
    const int percent = static_cast<int>(std::lround(Progress() * 100));
    // Keeps a value only when it changes, so frames spent waiting do not matter, but a step
    // backwards would appear in the list.
    if (percents.empty() || percents.back() != percent) percents.push_back(percent);
    return ends > 0;
  });
  // The 40 is the stretch from 30 to 70 with two of eight preloads present: 30 + 40 * 2 / 8.
  EXPECT_THAT(percents, ElementsAre(0, 30, 40, 70, 75, 80, 85, 90, 95, 100)) << "two of eight preloads were there";
  EXPECT_TRUE(scenes.IsLoaded() && scenes.GetStaticData() && scenes.GetHeightData());
  EXPECT_GT(scenes.GetMapLoadProcess().fPercentSize, 0);
  EXPECT_TRUE(Engine::SceneSettings::current.fog && Engine::SceneSettings::current.fogEnd == 160);
  const Engine::Node* floor = Engine::Scene::Find("Floor");
  EXPECT_TRUE(floor->Layer() == eEL_Floor && floor->Get<Engine::Renderer>()->IsBatched());

  ResourceFactory::Instance()->UnLoadResource(world.Loaded(FightWorld::kKnight));
  EXPECT_THAT(lateIds, IsEmpty());
  scenes.UnLoadScene(true);
  world.Step(2);
  EXPECT_EQ(Engine::Bundle::All().size(), openBefore);
  EXPECT_FALSE(Engine::Scene::Find("Floor"));
  EXPECT_EQ(ends, 1);
  EXPECT_THAT(world.Errors(), IsEmpty());
}

TEST_F(FightScene, ReportsWhatIsLoadedTooLate) {
  Load();
  world.StepUntil([&] { return ends > 0; });
  world.Loaded(600001);
  EXPECT_THAT(lateIds, ElementsAre(600001));
}

TEST_F(FightScene, WhatIsUnknownOrFailsCountsAsDone) {
  world.ListResource(1, "missing");
  world.ListResource(2, "cfg_a", ResType::SceneCfgResource);
  world.SetTable(eAC_CsvSoundCfg, "1,3,1\n2,3,2\n7,3,7");
  // The bad numbers: 7 is given no resource in this test, 1 is listed under the name "missing",
  // and 2 is listed as a scene config.
  for (const std::string row :
       {"1,7,,7,,,7,0,7,7", "1,0,,0,,,0,0,0,0", "1,1,,1,,,1,0,1,1,,,,1;2;7", "1,2,,2,,,2,0,2,2"}) {
    world.SetTable(eAC_CsvSceneCfg, row);
    world.log.Clear();
    ends = 0;
    Load();
    world.Step(60);
    EXPECT_TRUE(ends == 1 && Progress() == 1) << row;
    EXPECT_THAT(world.Errors(), Contains(HasSubstr("without its model"))) << row;
  }
  world.log.Clear();
  // Scene 9 has no row: one error is logged and no scene data is kept, but the end still comes, so
  // the caller is not left waiting.
  Load(9);
  world.Step(5);
  EXPECT_THAT(world.Errors(), ElementsAre("获取无效场景数据：9"));
  EXPECT_TRUE(ends == 1 && !scenes.GetSceneData());
}

TEST_F(FightScene, AnswersToAnOvertakenLoadDoNotCount) {
  // Interrupts the first load after 1, 4, 7 and so on up to 37 frames, to catch it at different
  // stages.
  for (int frames = 1; frames < 40; frames += 3) {
    scenes.LoadScene(1, [] { FAIL() << "it was overtaken"; }, {}, {});
    // Stops at 80 percent, before the first load can end by itself and run into its FAIL.
    for (int frame = 0; frame < frames && Progress() < 0.8f; ++frame) world.Step();
    ends = 0;
    Load();
    world.StepUntil([&] { return ends > 0; });
    EXPECT_TRUE(world.IsOpen("panel_force_guide") && scenes.GetHeightData()) << frames;
    scenes.UnLoadScene(true);
    world.Step(5);
    EXPECT_EQ(ends, 1);
  }
  for (const int expected : {2, 3}) {
    scenes.LoadRescoue(1, [this] { ++ends; });
    EXPECT_FALSE(scenes.IsLoaded());
    world.StepUntil([&] { return ends == expected; });
  }
  scenes.UnLoadScene(true);
  world.Step(2);
  EXPECT_FALSE(world.IsOpen("mo_coin") || world.IsOpen("scene_arena"));
}

TEST_F(FightScene, TheEndWaitsForTheHeights) {
  const AssetInfoPtr heights = Withhold("data%sd_arena_height");
  Load();
  world.Step(80);
  EXPECT_TRUE(ends == 0 && Progress() > 0.9f && Progress() < 1);
  heights->m_is_local = AssetInfo::kShipped;
  world.StepUntil([&] { return ends > 0; });
  EXPECT_TRUE(scenes.GetHeightData());
}

TEST_F(FightScene, ThePreloadAndTheDownloadListFollowTheTables) {
  // Bridges the gap between two columns that matter: columns(8) is eight commas, which leaves
  // seven fields empty.
  const auto columns = [](int count) { return std::string(count, ','); };
  world.SetTable(eAC_CsvMapCfg, "50,1");
  world.SetTable(eAC_CsvSceneCfg, "1,10,,0,,,0,0,0,0,,2;0,11,12,13");
  world.SetTable(eAC_CsvMapMonCfg, "50,1,130000\n50,2,3\n50,3,2");
  world.SetTable(eAC_CsvPlayerCfg, "1,,0,20\n2,,0,20");
  world.SetTable(eAC_CsvPlayerInitSkillCfg, "1,100\n2,100");
  world.SetTable(eAC_CsvMonsterCfg, "2,,,,,,,30,,,101" + columns(8) + "102\n3,,,,,,,31,,,101" + columns(8) +
                                        "\n130000,,,,,,,32,,,101" + columns(8));
  world.SetTable(eAC_CsvSkillShowStepCfg, "100,,,1,,1\n101,,,1,,2\n102,,,1,,9");
  world.SetTable(eAC_CsvSkillCfg, "100,,,,,3" + columns(21) + "200");
  world.SetTable(eAC_CsvSkillDataCfg, "200" + columns(13) + "300");
  world.SetTable(eAC_CsvStdImpactCfg, "300,,18,,,,,,4" + columns(9) + "5");
  world.SetTable(eAC_CsvEffectCfg, "1,41,,0,51\n2,42,,0,0\n3,43,,0,0\n4,44,,0,0\n5,45,,0,0");

  const auto scene = FightTable<CsvSceneCfg>(eAC_CsvSceneCfg)->GetSceneInfo(1);
  // Player 1 has skill 100, whose step shows effect 1, which brings 41 and 51. Both players use
  // 20, which is listed once. Without a monster list, the 2 in the scene row adds nothing. Effects
  // 3, 4 and 5 appear only in the download list below.
  EXPECT_THAT(PreloadIdsOfStage(*scene, std::vector{1, 2}, std::nullopt),
              ElementsAre(11, 41, 51, 20, 12, 13, 150001, 992));
  // Monster 3 brings 42 through skill 101 and then 31, and now monster 2 of the scene row adds 30.
  // The 0 is passed over silently, while monster 8 and effect 9 of skill 102 have no row and are
  // logged.
  EXPECT_THAT(PreloadIdsOfStage(*scene, {}, std::vector{3, 0, 8}), ElementsAre(11, 42, 31, 30, 12, 13, 150001, 992));
  EXPECT_THAT(world.log.Texts(),
              ElementsAre("地图NPC表中所填的怪物信息为空，请检查：8", "技能表配了特效id，但是特效表没有：9"));

  // Ids from 10 to 49 get a path made of their own number; 51 gets none, so it is absent from the
  // paths below although effect 1 names it.
  for (int32_t id = 10; id < 50; ++id) world.ListResource(id, std::to_string(id));
  std::string paths;
  for (const std::string& path : SceneMgr::GetDownloadAssetListBySceneId(50, {1, 2}))
    paths += path.substr(std::strlen("fightgame/")) + ' ';
  // Map 50 leads to scene 1. The impacts of skill 100 now add 44 and 45, each path comes once, and
  // the 32 of monster 130000 is left out.
  EXPECT_EQ(paths, "20 41 43 44 45 10 30 42 31 11 12 13 model/mo_coin ui/panel_force_guide ");
}

// ---- Portraits ----

class HeroPortraits : public testing::Test, public FightPresentation {
 protected:
  HeroPortraits() { photos.SetRawImage(image); }
  static Engine::Node* Root() { return Engine::Scene::Find("photo_100001"); }
  static float Dissolve() { return Root()->GetBelow<Engine::Renderer>()->OwnMaterial()->GetFloat("_Clip"); }
  void ShowAndWait() {
    photos.ShowPhoto(row);
    world.StepUntil([&] { return image->GetTexture(); });
  }

  void AddUIOverlyCameraToCamera(Engine::Camera& camera) override { camera.overlays.push_back(windows); }

  ScopedPort<FightPresentation> presentation{this};
  FightWorld world;
  Engine::Camera* windows = world.Make("windows")->Add<Engine::Camera>();
  HeroPhotoMgr& photos = *HeroPhotoMgr::Instance();
  Engine::RawImage* image = world.Make("image")->Add<Engine::RawImage>();
  std::shared_ptr<HeroShowCsvData> row = FightTable<CsvHeroShowCfg>(eAC_CsvHeroShowCfg)->GetData(1);
};

TEST_F(HeroPortraits, DissolveInTurnAndGlide) {
  ShowAndWait();
  EXPECT_THAT(Root()->GetBelow<Engine::Camera>()->overlays, IsEmpty());  // the window would cover its own picture
  EXPECT_GT(Dissolve(), 0.8f);
  world.Step(3, 0.25);
  EXPECT_EQ(Dissolve(), 0);
  photos.RotatePhoto(-0.25f);
  // A drag of -0.25 turns the figure by a quarter of 360 degrees the other way, to 90.
  EXPECT_NEAR(Root()->Find("c_knight(Clone)")->Euler().y, 90, 1e-2);

  const Engine::Node& camera = Root()->GetBelow<Engine::Camera>()->GetNode();
  photos.ChangePhotoView();
  world.Step(1, 0.25);  // half the time, and three quarters of the way
  // Asked for in mid-glide, the change is ignored: the camera still arrives at the near view two
  // steps later.
  photos.ChangePhotoView();
  photos.Update(0, 0);
  // Three quarters of the way in height and depth: 1 + 0.7 * 0.75 = 1.525 and -5 + 1.8 * 0.75 =
  // -3.65.
  EXPECT_EQ(camera.LocalPosition(), Engine::Vector3(0, 1.525f, -3.65f));
  world.Step(2, 0.25);
  EXPECT_EQ(camera.LocalPosition(), Engine::Vector3(0, 1.7f, -3.2f));
  photos.ChangePhotoView();
  world.Step(3, 0.25);
  EXPECT_EQ(camera.LocalPosition(), Engine::Vector3(0, 1, -5));
  EXPECT_THAT(world.Errors(), IsEmpty());
}

TEST_F(HeroPortraits, TheNextWaitsAndAThirdReplacesBoth) {
  ShowAndWait();
  photos.ShowPhoto(row);
  world.Step(2);
  // Each picture stands 100 further along x, so the position tells which request is on show. Here
  // the second still waits; further down, 400 shows because the request before it was replaced.
  EXPECT_EQ(Root()->Position().x, 100);
  world.Step(4, 0.25);
  EXPECT_TRUE(Root()->Position().x == 200 && image->GetTexture());

  photos.ShowPhoto(row);
  photos.ShowPhoto(row);
  world.Step(10);
  EXPECT_TRUE(Root()->Position().x == 400 && image->GetTexture());
  photos.ResetData();
  world.Step();
  EXPECT_FALSE(Root() || image->GetTexture());
  EXPECT_THAT(EntityMgr::Instance()->GetCahceEntityInfo(), HasSubstr("c_knight"));
}

TEST_F(HeroPortraits, ABackgroundWithoutACameraIsLogged) {
  // The coin has no child called Camera, which costs one error but lets the dissolve run to its
  // end.
  row->BG_ResId = FightWorld::kCoin;
  photos.ShowPhoto(row);
  world.Step(60);
  EXPECT_THAT(world.Errors(), ElementsAre(HasSubstr("no child \"Camera\"")));
  EXPECT_EQ(Dissolve(), 0);
}

// ---- Masks and videos ----

class ScreenMasks : public testing::Test {
 protected:
  Engine::Image* MakeMask() { return world.Make("VideoMask", root)->Add<Engine::Image>(); }
  GameWorld world;
  Engine::Node* root = world.Make("ui_root");
};

TEST_F(ScreenMasks, AFadeIsStoppedByEveryOtherCall) {
  MaskMgr& masks = *MaskMgr::CreateInstance(false);
  masks.Init();
  masks.ShowFadeInEffect([] { World::Note("without a mask"); }, 1);
  world.Step(4, 0.25);

  const Engine::Image* mask = MakeMask();
  masks.ShowFadeOutEffect([] { World::Note("overtaken"); }, 1);
  world.Step(1, 0.25);
  masks.ShowFadeInEffect([] { World::Note("stopped"); }, 1);
  world.Step(2, 0.25);
  // Half of the second gives sin(45 degrees) = 0.707 and not 0.5, so the fade follows a sine
  // curve.
  EXPECT_NEAR(mask->GetColour().a, 0.707, 1e-3);
  // Ends the running fade without its callback, just as that fade did to the one before it.
  masks.HideMask();
  world.Step(4, 0.25);
  EXPECT_FALSE(mask->GetNode().IsActive());
  EXPECT_THAT(world.TakeTrace(), ElementsAre("without a mask"));
}

TEST_F(ScreenMasks, TheSecondVideoStartsTheGame) {
  const Engine::Image* mask = MakeMask();
  const Engine::Node* layer = world.Make("VideoRoot", world.Make("VideoBGMask", root));
  world.Make("VideoPlayer1")->Add<Engine::VideoPlayer>();
  auto* second = world.Make("VideoPlayer2")->Add<Engine::VideoPlayer>();
  // 60 frames at 30 a second make a clip of two seconds: after 1.5 it still shows, after 3.5 it is
  // over.
  world.Write("resources/opening.video", R"(<VideoClip frameCount="60" frameRate="30" width="8" height="8"/>)");
  world.SetGlobal("second", second);
  world.Run("second.playOnAwake = false second.clip = Engine.Resources.Load('opening')");
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::StartGame,
                                             [](const Engine::Value&) { World::Note("start"); });

  VideoMgr::Instance()->Init();
  VideoMgr::Instance()->PlayVideo1();  // it has no clip
  world.Step(8, 0.25);
  EXPECT_FALSE(layer->IsActive() || mask->GetNode().IsActive());
  VideoMgr::Instance()->PlayVideo2();
  world.Step(6, 0.25);
  EXPECT_TRUE(layer->IsActiveInHierarchy() && !mask->GetNode().IsActive());
  world.Step(8, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("start"));
  EXPECT_FALSE(layer->IsActive() || mask->GetNode().IsActive());
}

}  // namespace
}  // namespace MavoGame
