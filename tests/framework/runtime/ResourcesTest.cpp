/*
 * Drives the resource factory and its managers frame by frame in a FightWorld and checks who gets
 * an answer, when it comes and when bundles close again. Answers may come only in later updates,
 * so the tests step the world and then read the shared list of noted answers, the logged errors
 * and the open bundles. A request adds a use that UnLoadResource gives back. The last group runs
 * on bundles taken directly from a local folder, with the fixture itself plugged in as the session
 * and presentation ports.
 */
#include <gmock/gmock.h>

#include "assets/resources/ResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/GlobleConfig.h"
#include "core/settings/Const.h"
#include "engine/canvas/Image.h"
#include "engine/content/Manifest.h"
#include "engine/content/Packer.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/text/Font.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/bridge/FightPresentation.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/resources/DPResourceMgr.h"
#include "framework/runtime/resources/FactoryAssets.h"
#include "framework/runtime/resources/NewResourceMgr.h"
#include "framework/runtime/resources/ResourceKinds.h"
#include "framework/runtime/resources/TextureMgr.h"
#include "support/Repository.h"
#include "support/fight/FightWorld.h"

namespace MavoGame {
namespace {

using enum eResourceState;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using ResourcePtr = std::shared_ptr<Resource>;

class FightResources : public testing::Test {
 protected:
  static std::string Picture() {
    return Engine::Files::ReadText(
        InRepository("content/packages/fightgame/fightgame/icon/icon_heroes.assetbundle/heroes.png"));
  }
  // Tells three outcomes apart in the noted text: the bare name for a loaded resource, " failed"
  // for one that ended without loading, and " null" where no resource could be made.
  ResourceCallback Noting(std::string name) {
    return [this, name](ResourcePtr res) {
      heard.push_back(name + (!res ? " null" : res->IsLoaded() ? "" : " failed"));
    };
  }

  // Members are initialised in declaration order, so the world is built before the factory
  // instance is fetched below. snd_empty deliberately holds only a text file, which gives a sound
  // resource whose bundle opens but has no clip.
  FightWorld world{{{"lm_a.assetbundle/a.png", Picture()},
                    {"snd_empty.assetbundle/other.txt", "x"},
                    {"static_shader.assetbundle/static_shader.shaders", "Xray"},
                    {"icon_b.assetbundle/b.png", Picture()},
                    {"icon_b.assetbundle/icon_b.atlas", "texture b\nsprite one 0 0 8 8\nsprite two 8 0 8 8"}}};
  ResourceFactory& factory = *ResourceFactory::Instance();
  std::vector<std::string> heard;
};

TEST_F(FightResources, ANameLoadedTwiceIsOneResourceThatOutlivesItsUsersByItsCacheTime) {
  const ResourcePtr res = factory.LoadResource(FightWorld::kKnight, Noting("first"));
  EXPECT_EQ(factory.LoadResource("c_knight", Noting("second")), res);
  // The list counts from 0 and the managers already hold eight resources after the start, so the
  // knight is entry 8. Loading it by id and by name gives one entry with two uses.
  EXPECT_THAT(factory.GetLoadResource(), HasSubstr("\n8.[引用：2]  c_knight\n"));
  world.StepUntil([&] { return !heard.empty(); });
  EXPECT_THAT(heard, ElementsAre("first", "second"));

  res->SetCacheTime(2);
  factory.UnLoadResource(res);
  factory.UnLoadResource(res);
  // With its uses at 0 the resource moves to the unload list and keeps its bundle open until the
  // cache time has run out.
  EXPECT_EQ(factory.GetUnLoadResource(), "数量：1\n0.[引用：0] c_knight\n");
  EXPECT_TRUE(world.IsOpen("c_knight"));
  // Four steps of 0.5 only reach the cache time of 2; the resource is destroyed in the fifth.
  EXPECT_EQ(world.StepUntil([&] { return res->IsDestroyed(); }, 0.5), 5);
  EXPECT_FALSE(world.IsOpen("c_knight"));
  EXPECT_THAT(world.Errors(), IsEmpty());
}

TEST_F(FightResources, ALoadedOrParkedResourceAnswersInTheNextUpdate) {
  const ResourcePtr res = world.Loaded(FightWorld::kKnight);
  factory.UnLoadResource(res);
  // The parked resource is taken back instead of being loaded anew, yet its callback must not run
  // inside LoadResource. The exception checks that one failing callback does not keep the
  // following ones from their answer.
  EXPECT_EQ(factory.LoadResource(FightWorld::kKnight,
                                 [&](ResourcePtr) {
                                   heard.push_back("outer");
                                   factory.LoadResource(FightWorld::kKnight, Noting("inner"));
                                   throw Engine::NullReference();
                                 }),
            res);
  factory.LoadResource(FightWorld::kKnight, Noting("after the error"));
  EXPECT_THAT(heard, IsEmpty());
  world.Step();
  // "inner" was requested while the answers were being delivered, so it belongs to the next
  // update. Were it delivered in the same one, a callback that keeps requesting could hold up the
  // frame forever.
  EXPECT_THAT(heard, ElementsAre("outer", "after the error"));
  world.Step();
  EXPECT_EQ(heard.back(), "inner");
}

TEST_F(FightResources, ARequestBeforeTheNotificationWaitsForTheLoadedLogic) {
  const auto sound = std::dynamic_pointer_cast<SoundResource>(factory.LoadResource(FightWorld::kSlash, nullptr));
  world.StepUntil([&] { return sound->IsLoaded(); });
  // Updates now happen only by hand, which holds the sound in the short state where it is loaded
  // but its listeners have not been notified.
  NewResourceMgr::Instance()->SetAutoUpdate(false);
  ASSERT_FALSE(sound->IsNotified());
  bool hadClip = false;
  factory.LoadResource(FightWorld::kSlash, [&](ResourcePtr) { hadClip = sound->GetAudioClip(); });
  // The late request joins the pending loaded event, where it is the only listener because the
  // first request passed no callback. It therefore runs after the sound has taken its clip, which
  // hadClip confirms.
  EXPECT_EQ(sound->m_loadedEvent.Count(), 1);
  NewResourceMgr::Instance()->Update(0, 0);
  EXPECT_TRUE(hadClip);
}

TEST_F(FightResources, WhatTheListOrTheKindsLackMakesNoResource) {
  world.ListResource(1, "cfg_a", ResType::SceneCfgResource);
  world.ListResource(2, "");
  // Id 0 is dropped without an answer or an error. The unlisted 7 gets both a null answer and an
  // error, while the listed row 1, whose kind makes no resource, logs an error but answers nobody.
  EXPECT_FALSE(factory.LoadResource(0, Noting("zero")));
  EXPECT_FALSE(factory.LoadResource(7, Noting("unknown")));
  EXPECT_FALSE(factory.LoadResource("", Noting("no url")));
  EXPECT_FALSE(factory.LoadResource(1, Noting("no kind")));
  world.Step(5);
  EXPECT_THAT(heard, ElementsAre("unknown null", "no url null"));
  EXPECT_THAT(world.Errors(), ElementsAre("无法获取资源:7", "res is null:cfg_a"));
}

TEST_F(FightResources, AFailedLoadAnswersEverybodyAndIsTriedAgainAfterItsRelease) {
  world.ListResource(1, "snd_missing", ResType::SoundResource);
  const ResourcePtr res = world.Loaded(1);
  EXPECT_EQ(res->GetState(), eRS_NoFile);
  EXPECT_THAT(world.Errors(),
              Contains("[DownloadHelper.DownloadAssetBundle] Resource not exist:fightgame%snd_missing.assetbundle"));
  // The check for an empty sound belongs to a successful load; after a missing file it would only
  // add a second, misleading error.
  EXPECT_THAT(world.Errors(), testing::Not(Contains(HasSubstr("声音资源为空"))));
  factory.LoadResource(1, Noting("late"));
  world.Step();
  EXPECT_THAT(heard, ElementsAre("late failed"));

  // The load and the late request hold one use each. Unlike a loaded resource, a failed one is
  // destroyed with its last use instead of being parked, so the next request starts from eRS_None
  // and can succeed.
  factory.UnLoadResource(res);
  factory.UnLoadResource(res);
  EXPECT_TRUE(res->IsDestroyed());
  const ResourcePtr again = factory.LoadResource(1, nullptr);
  EXPECT_EQ(again->GetState(), eRS_None);
  factory.UnLoadResource(res);  // once too often: the newer one stays
  EXPECT_EQ(again->GetRef(), 1);
  EXPECT_TRUE(NewResourceMgr::Instance()->HasResource("snd_missing"));
}

TEST_F(FightResources, OneDestroyedInFlightGivesItsBundleBackAndLetsTheNextLoad) {
  // The load is dropped after 0 to 4 frames so that the destruction meets it at different stages,
  // from not yet started to possibly finished.
  for (int frames = 0; frames < 5; ++frames) {
    const ResourcePtr dropped = factory.LoadResource(FightWorld::kKnight, nullptr);
    world.Step(frames);
    factory.UnLoadResource(dropped, true);
    const ResourcePtr next = world.Loaded(FightWorld::kArena);
    // The dropped load may still complete after its resource is gone. These steps give it time to
    // do so and to close the bundle it opened.
    world.Step(5);
    EXPECT_TRUE(next->GetAssetBundle()) << frames;
    EXPECT_FALSE(world.IsOpen("c_knight")) << frames;
    factory.UnLoadResource(next, true);
  }
  EXPECT_THAT(world.Errors(), Contains("下次完成了，但是之前调用了销毁，此时不执行：model/c_knight"));
}

TEST_F(FightResources, ADownloadHoldsUpOnlyItsOwnQueueAndEndsWithItsResource) {
  const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo("fightgame", "fightgame%model%c_knight.assetbundle");
  // Marking the bundle as missing makes the load depend on a download, which fails here until the
  // mark is taken back.
  asset->m_is_local = AssetInfo::kMissing;
  const ResourcePtr waiting = factory.LoadResource(FightWorld::kKnight, Noting("knight"));
  // At once: the download soon fails on another thread, and its retry has another priority.
  world.StepUntil([&, before = asset->m_priority] { return asset->m_priority != before; });
  EXPECT_EQ(asset->m_priority, 10);
  EXPECT_TRUE(world.Loaded(FightWorld::kArena)->IsLoaded());
  // The arena loaded while the knight was still waiting, so a stuck download must not block
  // requests outside its own queue.
  EXPECT_EQ(waiting->GetState(), eRS_Loading);

  // The file counts as present again, so the waiting request must finish by itself, without a new
  // LoadResource.
  asset->m_is_local = AssetInfo::kShipped;
  world.StepUntil([&] { return !heard.empty(); }, 0.1);
  EXPECT_THAT(heard, ElementsAre("knight"));
}

TEST_F(FightResources, ADownloadThatAReloadCancelledIsStartedAgain) {
  const auto restart = [] {
    AssetUpdateManager::UnInit();
    AssetUpdateManager::Init();
  };
  const auto loseKnight = [] {
    const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo("fightgame", "fightgame%model%c_knight.assetbundle");
    asset->m_is_local = AssetInfo::kMissing;
    return asset;
  };
  loseKnight();
  const ResourcePtr knight = factory.LoadResource(FightWorld::kKnight, Noting("knight"));
  world.Step(2);
  restart();
  const ResourcePtr arena = factory.LoadResource(FightWorld::kArena, Noting("arena"));
  world.Step(10, 0.1);
  // After the restart even the arena, whose file is present, waits: nothing is answered until
  // CheckBaseFile has run.
  EXPECT_THAT(heard, IsEmpty());

  AssetUpdateManager::CheckBaseFile();
  // The info is looked up again after the restart and marked missing once more, since the state
  // set on the earlier one need not carry over. A retry count above 0 then shows that the knight's
  // download really was started again.
  const AssetInfoPtr asset = loseKnight();
  // Downloads begin on another thread.
  world.StepUntil([&] { return arena->IsLoaded() && asset->m_retry_times > 0; }, 0.1);
  asset->m_is_local = AssetInfo::kShipped;
  world.StepUntil([&] { return knight->IsLoaded(); }, 0.1);
}

TEST_F(FightResources, ALoadThatTheLoaderRefusesAsksAgain) {
  Engine::DestroyNow(Engine::Scene::Find("DPResMgr"));
  Const::IS_DOWNLOAD_FINISH = false;
  factory.LoadResource(FightWorld::kKnight, Noting("knight"));
  world.Step(10);
  // A refused load must stay pending and not be reported as failed. Once the flag is set, the
  // original request gets through without being repeated.
  EXPECT_THAT(heard, IsEmpty());
  Const::IS_DOWNLOAD_FINISH = true;
  world.Step(10);
  EXPECT_THAT(heard, ElementsAre("knight"));
}

TEST_F(FightResources, TwoBundlesShareTheirDependency) {
  const ResourcePtr coin = world.Loaded(FightWorld::kCoin), guide = world.Loaded(992);
  EXPECT_EQ(coin->InstantiateGameObject(nullptr)->Get<Engine::Renderer>()->SharedMaterial()->Name(), "Gold");
  EXPECT_TRUE(guide->InstantiateGameObject(nullptr)->Find("PosRoot/Tips/TipText"));
  // The second argument destroys the coin at once, but the shared bundle stays open for the guide.
  // Only the guide's release, the last one, closes it.
  factory.UnLoadResource(coin, true);
  EXPECT_TRUE(world.IsOpen("fight_gold"));
  factory.UnLoadResource(guide, true);
  EXPECT_FALSE(world.IsOpen("fight_gold"));
  EXPECT_THAT(world.Errors(), IsEmpty());
}

TEST_F(FightResources, EachKindTakesItsAsset) {
  world.ListResource(1, "lm_a", ResType::LightMapResource);
  world.ListResource(2, "snd_empty", ResType::SoundResource);
  world.ListResource(3, "static_shader", ResType::PreloadShaderResource);
  const auto lightMap = std::dynamic_pointer_cast<LightMapResource>(world.Loaded(1));
  const Engine::Ref<Engine::Texture2D> texture = lightMap->GetTex().value().at(0);
  factory.UnLoadResource(lightMap, true);
  // The test still holds the resource pointer, so destruction has to empty the resource itself:
  // the texture reference turns null and GetTex has no value.
  EXPECT_TRUE(lightMap->IsDestroyed() && !texture && !lightMap->GetTex() && !world.IsOpen("lm_a"));

  EXPECT_FALSE(world.Loaded(2)->InstantiateGameObject(nullptr));
  EXPECT_THAT(world.log.Texts(), ElementsAre("声音资源为空：snd_empty", "实例化失败：snd_empty"));
  EXPECT_TRUE(world.Loaded(3)->GetAsset<Engine::ShaderCollection>()->IsWarmedUp());

  // The tables are emptied and registered afresh, so the row read at the end can only come from
  // the load requested here.
  CsvMgr::InstanceClear();
  CsvListResource::SetCsvList(CsvMgr::Instance()->m_mapCSV);
  factory.LoadResource(std::make_shared<ResInfo>(ResInfo::OfTables()), Noting("tables"));
  world.StepUntil([&] { return !heard.empty(); });
  EXPECT_EQ(FightTable<CsvEffectCfg>(eAC_CsvEffectCfg)->GetData(1)->resId, FightWorld::kSparks);
}

TEST_F(FightResources, StartingAgainMakesNothingTwice) {
  const int nodes = world.NodeCount();
  FightWorld::StartManagers();
  world.Step(20);
  EXPECT_EQ(world.NodeCount(), nodes);
  // Still eight entries and none with two uses: a second start must not request again what the
  // first one already holds.
  EXPECT_THAT(factory.GetLoadResource(),
              testing::AllOf(testing::StartsWith("数量：8\n"), testing::Not(HasSubstr("引用：2"))));
}

TEST_F(FightResources, OtherModesLoadThroughResMgr) {
  Plugged<FactoryAssets> assets;
  world.SetGlobal("holder", world.Make("holder"));
  world.Run("ResMgr.LoadFightGameAsset(100001, function(_, node) made = node end, nil, holder)");
  // The script sees nil until the callback has delivered the node, so this waits for the instance
  // and checks its parent in one go.
  world.StepUntil([&] { return world.Run("return made and made.parent.name") == "holder"; });
  world.Run("ResMgr.UnloadFightGameResource(100001)");
  world.Step();
  EXPECT_FALSE(world.IsOpen("c_knight"));
}

TEST_F(FightResources, ATargetShowsItsLastSpriteAndHoldsOneUse) {
  world.ListResource(1, "icon_b", ResType::IconResource);
  TextureMgr& textures = *TextureMgr::Instance();
  auto* image = world.Make("image")->Add<Engine::Image>();
  auto* renderer = world.Make("renderer")->Add<Engine::SpriteRenderer>();
  auto* doomed = world.Make("doomed")->Add<Engine::Image>();
  // This request is overtaken by the next one for the same image. Its callback must never run, and
  // its use of icon_heroes must be given back, which closes that bundle.
  textures.LoadSprite(*image, "icon_heroes", "knight", [&] { heard.push_back("overtaken"); });
  textures.LoadSprite(*image, "icon_b", "two");
  // Repeating the pending request adds no use, but its callback runs twice: once while the image
  // has no sprite yet and once when the sprite is set.
  textures.LoadSprite(*image, "icon_b", "two",
                      [&] { heard.push_back(image->GetSprite() ? "again" : "before the sprite"); });
  textures.LoadSprite(*renderer, "icon_b", "one");
  textures.LoadSprite(*doomed, "icon_b", "one");
  Engine::DestroyNow(doomed);
  world.Step(20);
  EXPECT_THAT(heard, ElementsAre("before the sprite", "again"));
  EXPECT_EQ(image->GetSprite()->Name(), "two");
  EXPECT_EQ(renderer->GetSprite()->Name(), "one");
  EXPECT_FALSE(world.IsOpen("icon_heroes"));
  // Four requests went to icon_b, yet only two uses remain, one for the image and one for the
  // renderer. The repeated request did not count and the destroyed image gave its use back.
  EXPECT_THAT(factory.GetLoadResource(), HasSubstr("[引用：2]  icon_b"));

  // A request that cannot be met still replaces the old one: the image loses its sprite and its
  // use. With the renderer unloaded too, nothing keeps icon_b open after the next update.
  textures.LoadSprite(*image, "unknown", "one");
  textures.UnloadSprite(*renderer);
  EXPECT_TRUE(!image->GetSprite() && !renderer->GetSprite());
  world.Step();
  EXPECT_FALSE(world.IsOpen("icon_b"));
}

// Bundles by direct requests, as the fight game's own tools want them.
class LocalBundles : public FightResources, public FightSession, public FightPresentation {
 protected:
  // The platform and the data path are set first because GetPersistentPath_File, used below as the
  // target of the packing, has to lead into this world's folder. The tests find its files under
  // data/android.
  LocalBundles() {
    Engine::Application::current.platform = Engine::Platform::Android;
    Engine::Application::current.persistentDataPath = world.folder / "data";
    GlobleConfig::m_downLoadType = eDownLoadType::None;
    world.Write("source/mo_local/mo_local.template", "<Node name='mo_local'/>");
    world.Write("source/youyuan/a.font", "x");
    Engine::Packer::PackTree(world.folder / "source", GlobleConfig::GetPersistentPath_File());
    // Both rows point to the same bundle file, so that one can be loaded after the other has been
    // released. Both are marked as having dependencies.
    for (const int32_t id : {1, 2}) {
      world.ListResource(id, "mo_local.assetbundle");
      ResInfosResource::GetResInfo(id)->m_bDepend = true;
    }
    ResInfosResource::GetResInfo(1)->strName = "mo_local";
  }
  bool UseLocalAB() const override { return true; }
  // Noting the font shows that the dependency's fonts are handed to the presentation when it is
  // loaded.
  void ReplaceAllSameFonts(Engine::Font& font) override { heard.push_back("font " + font.Name()); }

  ScopedPort<FightSession> session{this};
  ScopedPort<FightPresentation> presentation{this};
};

TEST_F(LocalBundles, AreClosedByTheirResourceAndTheirDependenciesByTheLastUser) {
  NewResourceMgr::ABManifest = Engine::New<Engine::Manifest>();
  // The second dependency does not exist. It must be logged as an error without keeping mo_local
  // itself from loading.
  NewResourceMgr::ABManifest->SetEntries({{"mo_local.assetbundle", "1", {"youyuan.assetbundle", "lost"}}});
  const ResourcePtr res = world.Loaded(1);
  EXPECT_TRUE(res->InstantiateGameObject(nullptr));
  EXPECT_THAT(heard, ElementsAre("font a"));
  EXPECT_THAT(world.Errors(), Contains(HasSubstr("依赖资源加载出错：lost  ")));
  factory.UnLoadResource(res, true);
  EXPECT_FALSE(world.IsOpen("mo_local"));

  DPResourceMgr& dependencies = *DPResourceMgr::Instance();
  world.Loaded(2);
  // Counted before the dependency is added again: the extra Open and Add must leave the number of
  // open bundles unchanged and only raise the uses of the one already held.
  const size_t open = Engine::Bundle::All().size();
  dependencies.Add("youyuan.assetbundle",
                   Engine::Bundle::Open(GlobleConfig::GetPersistentPath_File() + "youyuan.assetbundle"));
  EXPECT_EQ(Engine::Bundle::All().size(), open);
  int unloads = 0;
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::AssetBundle_Unload,
                                             [&](const Engine::Value&) { ++unloads; });
  // Three uses are held at this point, so the first two removals change nothing, the third closes
  // the bundle and raises the event, and a fourth has no effect.
  for (const int expected : {0, 0, 1, 1}) {
    dependencies.Remove("youyuan.assetbundle");
    EXPECT_EQ(unloads, expected);
  }
  EXPECT_EQ(Engine::Bundle::All().size(), open - 1);
}

TEST_F(LocalBundles, FailWhenMissingOrDamaged) {
  world.Write("data/android/damaged", "no bundle");
  // A file that is absent and one that is no bundle must end alike, in eRS_NoFile with the same
  // error.
  for (const char* url : {"missing", "damaged"}) {
    world.ListResource(3, url);
    EXPECT_EQ(world.Loaded(3)->GetState(), eRS_NoFile);
    EXPECT_THAT(world.Errors().back(), HasSubstr("下载AssetBundle出错！地址："));
  }
}

TEST_F(LocalBundles, AreKeptAsBytesDuringTheUpdateAndSavedOnlyInsideTheirFolder) {
  GlobleConfig::m_gameState = eGameState::Update;
  world.ListResource(3, "manifest.assetbundle", ResType::ManifestResource);
  const auto manifest = std::dynamic_pointer_cast<ManifestResource>(world.Loaded(3));
  EXPECT_THAT(manifest->GetNameAndHashId().Keys(), ElementsAre("mo_local", "youyuan"));

  const ResourcePtr res = world.Loaded(1);
  // During the update the bundle is not opened for its assets; its bytes are kept so that
  // SaveToDisk can write them out.
  EXPECT_FALSE(res->HasAssets());
  // Backslashes count as folder separators, so the copy lands in a/copy and the folder a is made
  // on the way.
  res->GetResInfo()->strUrl = "a\\copy";
  ASSERT_TRUE(res->SaveToDisk());
  EXPECT_TRUE(Engine::Bundle::Open(world.folder / "data/android/a/copy")->Has("mo_local"));
  // From data/android this path would lead to data/escape, outside the target folder, so saving
  // must refuse it and write nothing.
  res->GetResInfo()->strUrl = "..\\escape";
  EXPECT_FALSE(res->SaveToDisk());
  EXPECT_FALSE(Engine::Files::Exists(world.folder / "data/escape"));
  res->GetResInfo()->strUrl = "empty";
  // Destroying drops the kept bytes. Saving afterwards must report failure and must not leave an
  // empty file behind.
  res->Destroy();
  EXPECT_FALSE(res->SaveToDisk());
  EXPECT_FALSE(Engine::Files::Exists(world.folder / "data/android/empty"));
}

}  // namespace
}  // namespace MavoGame
