/*
 * Checks the resource manager from the call of a script down to the open bundles. A request
 * becomes a lower-case bundle and object path, goes to the pool of its kind, and ends in a
 * callback with an instance, an asset or nil. Tests ship content, call Start, let frames pass with
 * Step where a load is asynchronous, and then compare the recorded calls with the bundles still
 * open. LoadControl holds loads in flight, so that an unload, a second load or a restart can be
 * placed in the middle of one. The fixture plays the user interface as well and records what it is
 * asked to do.
 */
#include "assets/resources/ResMgr.h"

#include "assets/AssetsUi.h"
#include "assets/FightGameAssets.h"
#include "assets/TestContent.h"
#include "assets/pools/ObjectPoolPro.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/device/DeviceManager.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/content/AtlasRequests.h"
#include "engine/content/LoadControl.h"
#include "engine/device/Device.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/Sprite.h"

using Engine::LoadControl;
using Engine::Node;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ResMgrTest : public testing::Test, public AssetsUi {
 protected:
  ResMgrTest() {
    // The level decides between "high" and "low" in many paths. Tests that need another one set it
    // before Start.
    DeviceManager::Devicelevel = DeviceManager::High;
    // The layer is set to 5 so that an instance which takes over its parent's layer can be told
    // from one that does not.
    parent->SetLayer(5);
    world.SetGlobal("parent", parent);
    // note writes the caller's parameter and the node's name, as in "7:Shop ", so that answers to
    // different calls can be told apart even for the same asset.
    world.Run(
        "calls = '' function note(param, node) calls = calls .. tostring(param) .. ':' .. (node and node.name or "
        "'nil') .. ' ' end");
  }
  // The content must be running before the manager starts, and files are shipped or served before
  // both.
  void Start() {
    content.Start();
    ResMgr::Init();
  }
  void Ship(const std::string& path, std::string_view text = "<Node/>") {
    content.Ship(TestContent::TemplateAt(path), text);
  }
  // The ".option" feature keeps the file out of the first download, so it is fetched when
  // something asks for it.
  void ServeLater(const std::string& path) { content.Serve(TestContent::TemplateAt(path, "---.option"), "<Node/>"); }
  std::string Calls() { return world.Run("local text = calls calls = '' return text"); }

  void MakeView(Node& view) override { ui += "view " + view.Name() + ", "; }
  void AdaptEffect(Node& node) override { ui += "adapt " + node.Name() + ", "; }
  void UpdateClip(Node& node) override { ui += "clip " + node.Name() + ", "; }
  void UpdateKitClip(Node& node) override { ui += "kit clip " + node.Name() + ", "; }
  // "common" alone counts as an atlas of the user interface, which matters to the test of the
  // atlases below.
  bool IsUiAtlas(std::string_view name) override { return name == "common"; }

  GameWorld world;
  TestContent content{world};
  ScopedPort<AssetsUi> plug{this};
  Node* parent = world.Make("parent");
  std::string ui;
};

TEST_F(ResMgrTest, AnInstanceComesFromItsBundleOrTheBuiltInResourcesAndGoesWithIt) {
  Ship("ui/UI/Shop", R"(<Node name="Shop" position="1 2 3"><Node name="hidden" active="false"/></Node>)");
  world.Write("resources/UI/Plain.template", "<Node/>");
  Start();
  int unloadEvents = 0;
  MavoGame::FG_EventSystemMgr::Instance()->AddListener(
      MavoGame::FG_GameEvent::AssetBundle_Unload,
      [&](const Engine::Value& bundle) { unloadEvents += !!bundle.AsObject(); });
  world.Run("ResMgr.LoadPrefab('UI/Shop', note, 7, parent) ResMgr.LoadPrefab('UI/Plain', note, nil, parent, nil)");
  // Neither call reaches its callback: the first has no parent and the second has no asset. Each
  // leaves one message instead.
  world.Run("ResMgr.LoadPrefab('UI/Shop', note, 8) ResMgr.LoadPrefab('UI/None', note, 9, parent)");
  EXPECT_EQ(Calls(), "7:Shop nil:Plain ");
  EXPECT_EQ(CountLines(world, "ui/none load failed,please check assets !"), 1);
  EXPECT_EQ(CountLines(world, "No instance of \"ui/shop\" is made: the call has no parent, or that was destroyed."), 1);
  const Node* hidden = parent->Find("Shop/hidden");
  EXPECT_FALSE(hidden->IsActive());
  // The layer is passed down to inactive children too, while their state stays as the template has
  // it.
  EXPECT_EQ(hidden->Layer(), 5);
  // The template lies at 1 2 3, but the instance is placed at its parent's origin.
  EXPECT_EQ(parent->Child(0)->LocalPosition(), Engine::Vector3());

  // An unload request does not close a bundle whose instance still lives.
  world.Run("ResMgr.UnLoadObject('UI/Shop')");
  EXPECT_THAT(content.OpenBundles(), ElementsAre("ui%shop"));
  Engine::DestroyNow(parent->Child(0));
  // The instance is gone by now, so the white list is the only thing that keeps the bundle open
  // here.
  world.Run("ResMgr.SetPrefabWhiteList('UI/Shop', true) ResMgr.ClearObjList(POOL_TYPE.Prefab)");
  EXPECT_EQ(unloadEvents, 0);
  world.Run("ResMgr.SetPrefabWhiteList('UI/Shop', false) ResMgr.UnLoadObject('UI/Shop')");
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
  EXPECT_EQ(unloadEvents, 1);
}

TEST_F(ResMgrTest, EachOperationHasItsAddress) {
  // One row holds a script call, the pool that must receive it, the expected bundle and the object
  // in it. The optional last text is the call that must release the bundle again.
  struct Case {
    const char *call, *pool, *bundle, *object;
    const char* unload = nullptr;
  };
  // The rows pin differences that are easy to lose. A final true selects the "low" folder.
  // LoadDragon cuts the number off the bundle name, so "Red_2" lies in "red", whereas
  // PreLoadDragonAsyn keeps "red_2" but turns "Green_3" into "green". GetEffect looks for "burn"
  // inside "fx_burn", while LoadEffect keeps the full name.
  const Case cases[] = {
      {"LoadModel('Knight', note, 1, parent)", "Charactor", "ui/high/character/knight", "knight"},
      {"LoadRPGModel('Knight', note, 1, parent)", "RPGCharactor", "3dui/high/character/knight", "knight"},
      {"LoadSLGBattleModel('Orc', note, 1, parent)", "SLGCharactor", "3dui/high/slg_character/orc", "orc",
       "UnloadSLGCharator('Orc')"},
      {"LoadDragon('Red_2', note, 1, parent, true)", "Charactor", "ui/low/character/red", "red_2",
       "UnLoadDragon('Red_2', true)"},
      {"LoadDragonAsyn('Blue_1', note, 1, parent)", "Charactor", "ui/high/character/blue", "blue_1"},
      {"PreLoadDragonAsyn('Red_2', note, 1)", "Charactor", "ui/high/character/red_2", "red_2"},
      {"PreLoadDragonAsyn('Green_3', note, 1)", "Charactor", "ui/high/character/green", "green_3"},
      {"LoadLordNpc('Lord', note, 1, parent, true)", "Charactor", "ui/low/character/lord", "lord",
       "UnLoadLordNpc('Lord', true)"},
      {"SafeLoadLordNpc('Lord', note, 1, parent)", "SLGCharactor", "3dui/high/character/lord", "lord"},
      {"LoadEffect('Fx_Hit', note, 1, parent)", "Effect", "3dui/high/effects/fx_hit", "fx_hit",
       "UnLoadEffect('Fx_Hit')"},
      {"GetEffect('Fx_Burn', note, 1, parent)", "Effect", "3dui/high/effects/fx_burn", "burn"},
      {"GetBattleScene('Cave', note, 1)", "BattleScene", "3dui/high/scene/cave", "cave", "UnLoadBattleScene('Cave')"},
      {"GetRPGBattleScene('Wood_Night_2', note, 1, true)", "BattleScene", "3dui/low/scene/wood_night", "Wood_Night_2",
       "UnLoadRPGBattleScene('Wood_Night_2', true)"},
      {"GetController('Walk')", "Controller", "3dui/high/controller/walk", "walk"},
      {"LoadObject('UI/Foo', nil, 'Bar')", "Prefab", "ui/foo", "bar"},
      {"LoadViewItem('Shop', 'Row')", "View", "ui/view/shop", "Shop/Row"},
  };
  for (const Case& row : cases) {
    const std::string bundle = row.bundle;
    // The first part of the bundle path also names the package, so "ui/foo" is shipped as
    // "ui/ui/foo.assetbundle/bar.template".
    content.Ship(bundle.substr(0, bundle.find('/')) + "/" + bundle + ".assetbundle/" + row.object + ".template",
                 "<Node/>");
  }
  Start();
  ResMgr::SetCharactorCanRemove(false);
  for (const Case& row : cases) {
    world.Run(std::string("ResMgr.") + row.call);
    // Some of the calls are asynchronous and need a few frames; for the others the steps change
    // nothing.
    world.Step(6);
    // Objects are filed under the bundle's folder plus their own name: "ui/high/character/red"
    // with "red_2" gives "ui/high/character/red_2".
    const std::string bundle = row.bundle, object = bundle.substr(0, bundle.rfind('/') + 1) + row.object;
    const auto pool = ResMgr::GetPool(row.pool);
    EXPECT_TRUE(pool->ContainsObj(object) && pool->HasAssetBundle(bundle)) << row.call;
    if (!row.unload) continue;
    // The instances made by the loop are still alive, so the pool is told to disregard its users.
    // Otherwise the unload would not show whether it found the right address.
    pool->check_can_remove = [](const std::string&, const ObjectPoolPro::Instances&) { return true; };
    world.Run(std::string("ResMgr.") + row.unload);
    EXPECT_FALSE(pool->HasAssetBundle(bundle)) << row.unload;
  }
  // InitAtlas has not been called in this test, so the request gives nil and a message.
  EXPECT_EQ(world.Run("return ResMgr.GetAtlas('x') == nil"), "True");
  EXPECT_EQ(CountLines(world, "load asset has not init !!"), 1);
}

TEST_F(ResMgrTest, PoolSizesFollowTheDevice) {
  struct Case {
    DeviceManager::DeviceType level;
    int32_t memory;
    bool hasEtc2;
    int32_t textures, heroes, quality;
  };
  // The values 1025 and 1024 stand on either side of a limit: the hero pool holds 5 above it and 1
  // at it. The texture pool also depends on the support for ETC2, giving 70 with it and 20 without
  // it at the same memory.
  for (const Case& row :
       {Case{DeviceManager::Low, 1025, false, 50, 5, 2}, Case{DeviceManager::Medium, 1024, true, 70, 1, 1},
        Case{DeviceManager::High, 1024, false, 20, 1, 0}}) {
    DeviceManager::Devicelevel = row.level;
    Engine::Device::current.memorySize = row.memory;
    Engine::Device::current.supportsEtc2Rgba8 = row.hasEtc2;
    // The sizes are read from the device here, so each row has to set the device first.
    ResMgr::StaticInit();
    EXPECT_EQ(ResMgr::GetPool("UGUITexture")->m_max_size, row.textures);
    EXPECT_EQ(ResMgr::GetPool("Hero")->m_max_size, row.heroes);
    EXPECT_EQ(Engine::Device::current.qualityLevel, row.quality);
  }
  // The 0 does not become the maximum, which still reads 60 afterwards, while the minimum takes
  // the 10.
  EXPECT_EQ(world.Run("ResMgr.SetPoolMaxMinSize('Prefab', 0, 10) local pool = ResMgr.pool_dic['Prefab'] "
                      "return ResMgr.pool_keys.Count .. ' ' .. pool.m_max_size .. ' ' .. pool.m_min_size"),
            "31 60 10");
}

TEST_F(ResMgrTest, ParkedObjectsDoNotKeepTheirBundle) {
  Ship("ui/Map/Tree");
  Start();
  world.Run("ResMgr.LoadMapAsset('Map/Tree', nil, nil, parent)");
  Node* tree = parent->Child(0);
  tree->SetActive(false);
  // The tree is inactive and close to the hiding place, but not at it, and the bundle stays. Below
  // it is active and exactly at hide_pos, and the bundle goes. For map objects the position
  // decides, not the active state.
  tree->SetPosition({-20000, -20000, -19999.9f});
  ResMgr::UnLoadMapAsset("Map/Tree");
  EXPECT_THAT(content.OpenBundles(), ElementsAre("map%tree"));
  tree->SetActive(true);
  tree->SetPosition(ResMgr::hide_pos);
  ResMgr::UnLoadMapAsset("Map/Tree");
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(ResMgrTest, FiveLoadsOfAKindAreInFlightAndAFailingCallbackStopsNoOther) {
  for (int index = 1; index <= 6; ++index) Ship("ui/B/b" + std::to_string(index));
  Start();
  // Held loads stay unfinished, so the limit can be observed over several frames.
  LoadControl::Hold();
  // "b1" has two callbacks, and the first one raises an error. The "1:b1" in the result shows that
  // the second still ran.
  world.Run(
      "ResMgr.LoadPrefabAsyn('B/b1', function() error('first') end, 0, parent) "
      "for i = 1, 6 do ResMgr.LoadPrefabAsyn('B/b' .. i, note, i, parent) end");
  world.Step(3);
  EXPECT_EQ(LoadControl::Running().size(), 5u);
  // Five of the six bundles are being loaded, so the sixth waits under its lower-case key.
  EXPECT_EQ(world.Run("return ResMgr.pool_dic['Prefab'].ab_create_wait_keys[0]"), "b/b6");
  // Unloading a path that is still waiting must not drop its caller; "6:b6" arrives all the same.
  ResMgr::UnLoadObject("B/b6");
  LoadControl::Release();
  world.Step(8);
  EXPECT_EQ(Calls(), "1:b1 2:b2 3:b3 4:b4 5:b5 6:b6 ");
}

TEST_F(ResMgrTest, ABundleThatIsOpenedTwiceIsHeldOnce) {
  Ship("ui/UI/Shop");
  Start();
  LoadControl::Hold();
  // This load is still under way when the next one asks for the same bundle and gets it at once.
  world.Run("ResMgr.LoadPrefabAsyn('UI/Shop', note, 'later', parent)");
  world.Step();
  world.Run("ResMgr.LoadPrefab('UI/Shop', note, 'now', parent)");
  // The pointer is kept to show that the asynchronous load ends up with this very bundle and does
  // not leave a second one open.
  const Engine::Bundle* held = Engine::Bundle::All().at(0);
  LoadControl::Release();
  world.Step();
  EXPECT_EQ(Calls(), "now:Shop later:Shop ");
  EXPECT_THAT(Engine::Bundle::All(), ElementsAre(held));
}

TEST_F(ResMgrTest, AViewThatMustBeDownloadedCallsBackTwiceAndOnlyAfterTheLogin) {
  ServeLater("ui/UI/Shop");
  Start();
  // The download may finish before the login is over, but the view must not be made until then.
  BinDatabase::SetLoginOver(false);
  world.Run("ResMgr.LoadView('UI/Shop', note, 1, parent)");
  content.FinishDownloads();
  // The first answer is nil and arrives without an instance; the second brings the node. Scripts
  // must therefore expect two calls for one request.
  EXPECT_EQ(Calls(), "1:nil ");
  BinDatabase::SetLoginOver(true);
  world.Step(5);
  EXPECT_EQ(Calls(), "1:Shop ");
  EXPECT_EQ(ui, "view Shop, ");
}

TEST_F(ResMgrTest, ADamagedBundleIsFetchedAgainWhileItsCallersWait) {
  // Without ".option" these files are installed by Start, so they can be damaged or deleted on
  // disk afterwards.
  for (const std::string name : {"Now", "Later", "Gone"})
    content.Serve(TestContent::TemplateAt("ui/UI/" + name), "<Node/>");
  Start();
  Engine::Files::Write(AssetUpdateManager::GetAssetFullName("ui", "ui%now.assetbundle"), "damaged");
  Engine::Files::Write(AssetUpdateManager::GetAssetFullName("ui", "ui%later.assetbundle"), "damaged");
  Engine::Files::Delete(AssetUpdateManager::GetAssetFullName("ui", "ui%gone.assetbundle"));
  world.Run(
      "ResMgr.LoadPrefab('UI/Now', nil, 1, parent) ResMgr.LoadPrefabAsyn('UI/Later', nil, 2, parent) "
      "ResMgr.LoadPrefab('UI/Gone', nil, 3, parent)");
  // The three come back by different ways and after different numbers of frames, so the test waits
  // for the result and not for a fixed count.
  content.StepUntil([&] { return parent->ChildCount() == 3; });
  // Of the four requests, three are the renewed downloads, one for each bundle, so no bundle was
  // fetched twice.
  EXPECT_EQ(content.primary.Requests().size(), 1u + 3);
}

TEST_F(ResMgrTest, TheFourthFailureDropsTheCallers) {
  // The server delivers these bytes every time, so fetching again can never help and the number of
  // attempts has to be limited.
  content.Serve("ui/ui/junk.assetbundle", "served like this");
  content.Serve(TestContent::TemplateAt("ui/UI/Broken"), "<Node");
  Start();
  int failures = 0;
  const auto fail = [&](const char* path, bool isSync) {
    const int before = failures;
    // The loaded callback must not run at all, and the last argument is what reports that the
    // manager has given up.
    ResMgr::Load(
        "Prefab", "ui", path, [](Engine::Asset*) { ADD_FAILURE(); }, isSync, "", [&] { ++failures; });
    // The comparison with before waits for the failure of this call, as the counter runs on
    // through all four.
    content.StepUntil([&] { return failures > before; });
  };
  fail("ui/junk", false);
  // Four messages mean one attempt and three repetitions. The same count is expected for a bad
  // bundle, a bad template, a synchronous load and a path that exists nowhere.
  EXPECT_EQ(CountLines(world, "get assete bundle error path = ui/junk"), 4);
  fail("ui/broken", false);
  EXPECT_EQ(CountLines(world, "get obj from assetbundle error path = ui/broken"), 4);
  fail("ui/broken", true);
  EXPECT_EQ(CountLines(world, "\"ui/broken\" cannot be read"), 4);
  fail("ui/none", false);
  EXPECT_EQ(CountLines(world, "get obj from resources error path = ui/none"), 4);
  content.FinishDownloads();
  EXPECT_EQ(failures, 4);
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(ResMgrTest, AnErrorOfTheCallerIsNoDamage) {
  content.Serve(TestContent::TemplateAt("ui/UI/Shop"), "<Node/>");
  Start();
  int calls = 0;
  // The comma counts the call before the exception leaves. A FormatError is chosen since bad data
  // raises the same type, and the loader must not confuse the two.
  const auto fail = [&](Engine::Asset*) { ++calls, throw Engine::FormatError("the caller's"); };
  ResMgr::LoadObject("UI/Shop", fail);
  EXPECT_EQ(calls, 1);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::SizeIs(1));
  // A busy update manager would mean that the intact bundle is being fetched again.
  EXPECT_FALSE(AssetUpdateManager::IsBusy());
}

TEST_F(ResMgrTest, CancelledLoadsAndClosedScriptsMakeNoInstance) {
  Ship("ui/Map/A");
  Ship("ui/Map/B");
  Start();
  // Passing first to the second call cancels the first one. SafeUnload then drops the loads 3 and
  // 4, so of four requests only "2:A " is answered.
  world.Run(
      "first = ResMgr.SafeLoadMapAsset('Map/A', note, 1, parent) "
      "second = ResMgr.SafeLoadMapAsset('Map/A', note, 2, parent, first) "
      "for i = 3, 4 do ResMgr.SafeLoadPrefab('Map/B', note, i, parent) end "
      "ResMgr():SafeUnload('Prefab', 'Map/B')");
  world.Step(6);
  EXPECT_EQ(Calls(), "2:A ");
  EXPECT_EQ(world.Run("return not first.isDone and second.isDone"), "True");

  world.Run("ResMgr.LoadPrefabAsyn('Map/A', note, 5, parent)");
  // The scripts close while load 5 is under way, so its callback no longer exists when the asset
  // arrives. The one child counted below is the instance from call 2.
  world.Scripts().Close();
  world.Step(6);
  EXPECT_EQ(parent->ChildCount(), 1);
  EXPECT_EQ(CountLines(world, "func has been disposed"), 1);
}

TEST_F(ResMgrTest, AReloadFromInsideTheDriverLeavesNoBundleOpen) {
  for (const std::string name : {"Fast", "Slow", "Shown"}) Ship("ui/UI/" + name);
  world.Write("resources/Plain.template", "<Node/>");
  Start();
  LoadControl::Hold();
  // The callback of "Plain" shuts the manager down and starts it again while the manager's own
  // step is calling it, and with "Slow" still loading.
  world.Run(
      "ResMgr.LoadPrefab('UI/Shown', nil, nil, parent) ResMgr.LoadPrefabAsyn('UI/Slow', note, 1, parent) "
      "ResMgr.LoadObjectAsyn('Plain', function() ResMgr.UnInit() ResMgr.Init() end)");
  world.Step();
  // Only "plain" may finish now, which puts the restart ahead of the end of the slow load.
  LoadControl::Finish("plain");
  world.Step();
  // The slow load now ends under a manager that never asked for it. Its bundle must be closed, and
  // its callback from before the restart must stay silent.
  LoadControl::Release();
  world.Step(6);
  EXPECT_EQ(Calls(), "");
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(ResMgrTest, OnlyAParentsLatestIconIsShown) {
  content.Serve("dyn_resource_icon/icon_slow.assetbundle---.option/icon_slow.png", SamplePicture());
  content.Ship("dyn_resource_icon/icon_fast.assetbundle/icon_fast.png", SamplePicture());
  content.Ship("dyn_resource_icon/other.assetbundle/other.png", SamplePicture());
  ResMgr::StaticInit();
  // The list is drawn from the content, which has not started yet, so it has to be empty and not
  // fail.
  EXPECT_THAT(ResMgr::GetPreDownloadDynIconList(), IsEmpty());
  content.Start();
  EXPECT_EQ(world.Run("return table.concat(ResMgr.GetPreDownloadDynIconList(), ' ')"), "icon_fast icon_slow");
  ResMgr::Init();

  auto* image = parent->Add<Engine::Image>();
  // False means that the icon must be downloaded first. It arrives after "icon_fast" has been
  // shown and must not replace it.
  EXPECT_FALSE(ResMgr::LoadUGUIIcon("icon_slow", parent));
  EXPECT_TRUE(ResMgr::LoadUGUIIcon("icon_fast", parent));
  content.FinishDownloads();
  EXPECT_EQ(image->GetSprite()->Name(), "icon_fast");
  // The slow icon is given back twice and the fast one while it is on show. The repetition may
  // cause no message, and the shown icon keeps its bundle.
  for (const char* icon : {"icon_slow", "icon_slow", "icon_fast"}) ResMgr::AsynUnloadIcon(icon);
  world.Step(10);
  EXPECT_THAT(content.OpenBundles(), ElementsAre("icon_fast"));
  EXPECT_EQ(CountLines(world, "Not exist list"), 0);
}

TEST_F(ResMgrTest, AnIconKeepsItsBundleWhileItIsShownAndGoesWithoutItsNode) {
  content.Ship("ui/UI/Bubbles.assetbundle/wood.png", SamplePicture());
  world.Write("resources/texture/gold.png", SamplePicture());
  Start();
  parent->Add<Engine::Image>();
  ResMgr::LoadCityBubbleIcon("UI/Bubbles", "wood", parent);
  ResMgr::ClearObjList("CityBubble");
  EXPECT_THAT(content.OpenBundles(), ElementsAre("ui%bubbles"));
  // Switching the node off is enough to free the icon. The node belongs to the caller and must
  // outlive the release, unlike an instance that a pool has made.
  parent->SetActive(false);
  ResMgr::ClearObjList("CityBubble");
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
  EXPECT_FALSE(Engine::IsDoomed(*parent));

  EXPECT_TRUE(ResMgr::LoadUGUIIcon("texture/gold", parent));
  ResMgr::UnLoadIcon("texture/gold");
  EXPECT_EQ(ResMgr::GetPool("Texture")->GetUsedSize(), 0);
}

TEST_F(ResMgrTest, ThePoolKnowsAnIconHoweverItsNameIsWritten) {
  // The name is written with capitals both in the content and in the calls, while the bundle is
  // held as "icon_gold". If the node were filed under another spelling, the clearing below would
  // find no user and close the icon on show.
  content.Ship("dyn_resource_icon/Icon_Gold.assetbundle/Icon_Gold.png", SamplePicture());
  Start();
  parent->Add<Engine::Image>();
  EXPECT_TRUE(ResMgr::LoadUGUIIcon("Icon_Gold", parent));
  ResMgr::ClearObjList("Texture");
  EXPECT_THAT(content.OpenBundles(), ElementsAre("icon_gold"));
  parent->SetActive(false);
  ResMgr::UnLoadIcon("Icon_Gold");
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(ResMgrTest, SweepsSpareShownWindowsAndSoundsThatAreHeard) {
  for (const char* name : {"Bag", "Shop"}) Ship(std::string("ui/UI/") + name);
  for (const std::string name : {"Horn", "Town"}) {
    content.Ship("music/Music/" + name + ".assetbundle/" + name + ".wav", WaveOf(4));
  }
  Start();
  for (const char* name : {"UI/Bag", "UI/Shop"}) ResMgr::LoadView(name, {}, {}, parent);
  parent->Find("Bag")->SetActive(false);
  auto* player = parent->Add<Engine::AudioSource>();
  // The second clip replaces the first on the one player, so only "Town" still has a listener.
  for (const char* name : {"Horn", "Town"}) player->clip = ResMgr::GetMusic(name);
  // With the minimum at 0, a bundle that survives does so because it is in use and not because the
  // pool is small.
  for (const char* pool : {"View", "Music"}) ResMgr::GetPool(pool)->m_min_size = 0;
  ResMgr::ClearAllUnusedObj();
  for (const char* pool : {"View", "Music"}) ResMgr::ClearObjList(pool);
  EXPECT_THAT(content.OpenBundles(), testing::UnorderedElementsAre("ui%shop", "music%town"));
  // Unlike the sweeps, these direct calls close both bundles, although the window is still shown
  // and the clip is still on the player.
  ResMgr::UnLoadView("UI/Shop");
  ResMgr::UnLoadMusic("Town");
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(ResMgrTest, EffectsAreFittedIntoTheirWindowAndWeakDevicesGetLess) {
  Ship("3dui/3dui/high/effects/fx", R"(<Node><Node name="high"/></Node>)");
  Ship("3dui/3dui/high/scene/cave", R"(<Node><Animator/><Node active="false"><ParticleSystem/></Node></Node>)");
  // The fixture has set High, so this must come before Start and the loads. The effect still comes
  // from the "high" folder, and the savings are made on the instance.
  DeviceManager::Devicelevel = DeviceManager::Low;
  Start();
  ResMgr::LoadEffect("fx", {}, {}, parent);
  ResMgr::LoadAsset("Effect", "3dui/high/effects/fx", {}, {}, parent);
  // The text pins the order too: an effect is adapted before its window is clipped.
  EXPECT_EQ(ui, "adapt fx, clip parent, adapt parent, clip parent, kit clip parent, ");
  EXPECT_FALSE(parent->Find("fx/high")->IsActive());

  const Node* cave = ResMgr::GetBattleScene("cave", {});
  EXPECT_FALSE(cave->Get<Engine::Animator>()->IsEnabled());
  // The true includes inactive nodes, as the particle system sits on one and would be missed
  // otherwise.
  EXPECT_EQ(cave->GetBelow<Engine::ParticleSystem>(true), nullptr);
  world.Run("ResMgr.LoadScene('none', note, 1)");
  // A scene that is missing still answers, with nil, whereas LoadPrefab stays silent in that case.
  EXPECT_EQ(Calls(), "1:nil ");
  EXPECT_EQ(CountLines(world, "obj nullnone"), 1);
}

TEST_F(ResMgrTest, AtlasesComeFromTheFolderThatSuitsTheDevice) {
  // "map" exists in both qualities and "city" only in the high one. The low one is taken where
  // there is a choice, and the high one serves where nothing else exists.
  for (const std::string path : {"atlas_ugui/common", "high_quality/map", "low_quality/map", "high_quality/city"}) {
    const std::string bundle = "spriteatlas/spriteatlas/" + path + ".assetbundle/";
    content.Ship(bundle + path.substr(path.find('/') + 1) + ".atlas", "texture page\nsprite a 0 0 1 1\n");
    content.Ship(bundle + "page.png", SamplePicture());
  }
  Start();
  ResMgr::InitAtlas();
  for (const char* tag : {"common", "map", "city"}) {
    Engine::AtlasRequests::Ask(tag, [](Engine::Asset* atlas) { EXPECT_NE(atlas, nullptr); });
  }
  EXPECT_THAT(content.OpenBundles(), ElementsAre("spriteatlas%atlas_ugui%common", "spriteatlas%low_quality%map",
                                                 "spriteatlas%high_quality%city"));
  // IsUiAtlas of the fixture names only "common", so clearing the pool spares that atlas and
  // closes the other two.
  ResMgr::ClearObjList("SpriteAtlas");
  EXPECT_THAT(content.OpenBundles(), ElementsAre("spriteatlas%atlas_ugui%common"));
}

TEST_F(ResMgrTest, ADownloadListCountsWhatWasMissing) {
  Ship("ui/UI/There");
  ServeLater("ui/UI/Missing");
  Start();
  // With nothing to download the progress is 1, so a caller waiting for completion is not held up.
  EXPECT_EQ(ResMgr::GetPreDownLoadProgress(), 1);
  // Of the four names one is present, one is unknown and two are the same file in different
  // spellings. The size must therefore equal that of one missing bundle.
  world.Run("ResMgr.BeginDownLoadAssetList('ui', {'UI/There', 'UI/Missing', 'ui/missing', 'UI/Unknown'})");
  EXPECT_EQ(ResMgr::GetDownLoadSize(), ResMgr::GetAssetSize("ui", "UI/Missing.assetbundle"));
  EXPECT_EQ(ResMgr::GetPreDownLoadProgress(), 0);
  content.FinishDownloads();
  EXPECT_EQ(ResMgr::GetPreDownLoadProgress(), 1);
}

TEST_F(ResMgrTest, FightGameResourcesArePlacedAndGivenBack) {
  struct Factory : FightGameAssets {
    // The factory answers at once and succeeds for id 1 only, so id 2 stands for a load that fails
    // and never reaches note.
    void Load(int32_t id, Engine::Callback<void(bool)> done) override { done(id == 1); }
    Node* Instantiate(int32_t) override { return Node::Make("wolf"); }
    void Release(int32_t id) override { released.push_back(id); }
    std::vector<int32_t> released;
  };
  Plugged<Factory> factory;
  world.Run(
      "for id = 1, 2 do ResMgr.LoadFightGameAsset(id, note, id, parent) end "
      "for _, id in ipairs({1, 1, 2, 3}) do ResMgr.UnloadFightGameResource(id) end");
  EXPECT_EQ(Calls(), "1:wolf ");
  EXPECT_EQ(parent->Find("wolf")->Layer(), 5);
  // Both requests for id 1 are passed on to the factory. Id 2 failed to load and id 3 was never
  // asked for, so neither may be released.
  EXPECT_THAT(factory.released, ElementsAre(1, 1));
}

}  // namespace
