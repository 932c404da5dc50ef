/*
 * Checks how bundles are opened, counted and closed, with packages that TestContent publishes and
 * serves. One group fills the dependency tables and takes resources through DPResMgr, where a
 * shared bundle has to stay open for its last user. A second joins a package into an install pack
 * and reads bundles and streams from it. The last test loads fonts and prepares their characters
 * by language. Content has to be shipped before it is started.
 */
#include "assets/TestContent.h"
#include "assets/bundles/BaseBundleMgr.h"
#include "assets/bundles/BundleTables.h"
#include "assets/bundles/CloseBundle.h"
#include "assets/bundles/DPResMgr.h"
#include "assets/bundles/FontMgr.h"
#include "assets/bundles/GoogleAssetMgr.h"
#include "assets/bundles/PartialStream.h"
#include "assets/resources/ResMgr.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "engine/content/LoadControl.h"
#include "engine/content/Packer.h"
#include "engine/device/InputControl.h"
#include "engine/scene/Scene.h"
#include "engine/text/Font.h"
#include "engine/text/Text.h"

using Engine::Bundle;
using Engine::Files;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// Bundle n of the tables is "b<n>" and holds the resource "r<n>".
class DependenciesTest : public testing::Test {
 protected:
  DependenciesTest() {
    Const::IS_DOWNLOAD_FINISH = true;
    // Collects the names in the order of closing, each with a space after it, so "b1 b3 " tells
    // both which bundles closed and in what order.
    MavoGame::FG_EventSystemMgr::Instance()->AddListener(
        MavoGame::FG_GameEvent::AssetBundle_Unload,
        [this](const Engine::Value& bundle) { closed += std::string(bundle.AsObject()->DisplayName()) + " "; });
  }
  // A bundle with dependencies goes into prefabbundles, one without into basebundles. When
  // isShipped is false only the table entries are made, and the test may serve the bundle instead.
  void List(int32_t id, std::vector<int32_t> dependencies, bool isShipped = true) {
    const std::string name = "b" + std::to_string(id), package = dependencies.empty() ? "basebundles" : "prefabbundles";
    const auto& tables = MavoGame::CsvMgr::Instance();
    tables->GetCsv<MavoGame::CsvAssetBundleList>(91)->AddData(
        std::make_shared<MavoGame::ABDependentData>(MavoGame::ABDependentData{
            id, name, dependencies.empty() ? 2 : 1, dependencies, package + "/" + name + ".assetbundle"}));
    tables->GetCsv<MavoGame::CsvRes2AB>(90)->AddData(
        std::make_shared<MavoGame::Res2ABData>(MavoGame::Res2ABData{"r" + std::to_string(id), 0, id}));
    if (isShipped) content.Ship(TestContent::TemplateAt(package + "/" + name), "<Node/>");
  }
  void Start() {
    content.Start();
    ResMgr::Init();
  }
  // Without isSync the request may finish only in a later frame. A Take is undone by one GiveBack
  // of the same name.
  static std::shared_ptr<ABDPCreateRequest> Take(const std::string& resource, bool isSync = true) {
    return DPResMgr::GetInstance()->LoadInFightgame("fightgame", resource, resource + ".assetbundle", isSync);
  }
  static void GiveBack(const std::string& resource) {
    DPResMgr::GetInstance()->UnLoadInFightGame(resource, resource + ".assetbundle");
  }

  GameWorld world;
  TestContent content{world};
  std::string closed;
};

TEST_F(DependenciesTest, ASharedBundleClosesWithItsLastUser) {
  List(1, {3, 4});
  List(2, {4});
  List(3, {});
  List(4, {});
  Start();
  const auto first = Take("r1", false), second = Take("r2", false), again = Take("r2", false);
  EXPECT_FALSE(first->isDone());
  world.Step(3);
  EXPECT_TRUE(first->isDone() && second->isDone());
  EXPECT_EQ(again->GetAssetBundle()->Name(), "b2");
  // b4 counts its two users b1 and b2, not the three calls of Take.
  EXPECT_EQ(DPResMgr::GetInstance()->GetRefCount("b4.assetbundle"), 2);
  // b1 closes with b3, which nothing else uses, while b4 stays for b2. Of the two Takes of r2 only
  // one is undone at first, so b2 stays too.
  GiveBack("r1");
  GiveBack("r2");
  EXPECT_EQ(closed, "b1 b3 ");
  GiveBack("r2");
  EXPECT_EQ(closed, "b1 b3 b2 b4 ");
  // One more than was taken, which has to end in a log entry.
  GiveBack("r2");
  EXPECT_EQ(CountLines(world, "DPResMgr 卸载资源失败 资源未加载:b2.assetbundle"), 1);
}

TEST_F(DependenciesTest, AnEntryReleasesOnlyWhatItHasCounted) {
  List(1, {2});
  List(2, {4});
  List(3, {4});
  List(4, {});
  Start();
  Take("r3");
  Take("r1");
  // b2 goes with b1, but b4 must outlast it, since b3 still uses it.
  GiveBack("r1");
  EXPECT_THAT(content.OpenBundles(), UnorderedElementsAre("b3", "b4"));
  Take("r1");
  Take("r2");
  // One for b3 and one for b2, although b2 was opened as a dependency of b1 first and then taken
  // itself.
  EXPECT_EQ(DPResMgr::GetInstance()->GetRefCount("b4.assetbundle"), 2);
}

TEST_F(DependenciesTest, FailedLoadsEndWithoutABundleAndALaterOneTriesAgain) {
  List(1, {2});
  List(2, {}, false);
  List(5, {6});
  content.Serve(TestContent::TemplateAt("basebundles/b2", "---.option"), "<Node/>");
  Start();
  // The first is in no table, and neither is b6, on which b5 depends. Both requests must still
  // come to an end.
  for (const auto& request : {Take("unlisted"), Take("r5")}) {
    EXPECT_TRUE(request->isDone());
    EXPECT_EQ(request->GetAssetBundle(), nullptr);
  }
  // Lets one load of b2 fail, and r1 with it, as b1 depends on b2; the next Take has to load again
  // instead of keeping the failure.
  Engine::LoadControl::FailNext(AssetUpdateManager::GetAssetFullName("basebundles", "b2.assetbundle"));
  const auto failing = Take("r1", false);
  content.StepUntil([&] { return failing->isDone(); });
  EXPECT_EQ(failing->GetAssetBundle(), nullptr);
  const auto later = Take("r1", false);
  content.StepUntil([&] { return later->isDone(); });
  EXPECT_NE(later->GetAssetBundle(), nullptr);
  // Failed requests are given back as well, r1 once for each of its two Takes.
  for (const char* resource : {"r1", "r1", "r5", "unlisted"}) GiveBack(resource);
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(DependenciesTest, LoadsGoOnAfterAReloadAndAChangeOfScene) {
  List(1, {2});
  List(2, {}, false);
  List(3, {2});
  content.Serve(TestContent::TemplateAt("basebundles/b2", "---.option"), "<Node/>");
  Start();
  // b2 is not shipped, so this request waits for a download while the managers are restarted and
  // the scene is cleared. After CheckBaseFile it has to go on.
  const auto before = Take("r1", false);
  ResMgr::UnInit();
  ResMgr::Init();
  TestContent::Restart();
  Engine::Scene::Clear();
  world.Step(3);
  AssetUpdateManager::CheckBaseFile();
  content.StepUntil([&] { return before->isDone(); });
  EXPECT_NE(before->GetAssetBundle(), nullptr);

  TestContent::Restart();
  const auto between = Take("r3", false);
  world.Step(3);
  AssetUpdateManager::CheckBaseFile();
  content.StepUntil([&] { return between->isDone(); });
  EXPECT_NE(between->GetAssetBundle(), nullptr);
  for (const char* resource : {"r1", "r3"}) GiveBack(resource);
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(DependenciesTest, ClosingAllEndsTheRequestsAndLeavesLaterLoadsAlone) {
  List(1, {2});
  List(2, {});
  Start();
  const auto loaded = Take("r1"), loading = Take("r2", false);
  DPResMgr::GetInstance()->CloseAll();
  EXPECT_TRUE(loaded->isDone() && loading->isDone());
  EXPECT_EQ(loading->GetAssetBundle(), nullptr);
  // Gives the load that CloseAll interrupted time to arrive; its bundle must not stay open.
  world.Step(3);
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
  EXPECT_NE(Take("r1")->GetAssetBundle(), nullptr);
}

TEST_F(DependenciesTest, FiveLoadsRunAtOnceAndThePanelCountsThem) {
  for (int index = 0; index < 7; ++index)
    content.Ship(TestContent::TemplateAt("fightgame/own" + std::to_string(index)), "<Node/>");
  Start();
  world.UseResourcesOfGame();
  // Holds the loads back so that the panel can be read while five run and two wait.
  Engine::LoadControl::Hold();
  for (int index = 0; index < 7; ++index) Take("own" + std::to_string(index), false);
  GiveBack("own0");  // before it has arrived
  Engine::InputControl::SetKey(Engine::Key::Delete, true);
  world.Step();
  DPResMgr::GetInstance()->UpdateDebugShow();
  const auto textOf = [](const std::string& child) {
    return Engine::Scene::Find("DPResPanel(Clone)/" + child)->Get<Engine::Text>()->GetText();
  };
  EXPECT_EQ(textOf("loadingCount") + textOf("waitCount"), "正在加载数量:5等待加载数量:2");
  EXPECT_EQ(textOf("alreadyLoadCount"), "总加载的数量:7 \n 独立的ab包:7\n 依赖打包的ab包:0 \n 依赖打包的被依赖包:0");
  EXPECT_THAT(textOf("MemInfo"), testing::HasSubstr("MB"));
  Engine::LoadControl::Release();
  world.Step(3);
  // own0 is open too: giving it back early did not cancel its load. The next Take therefore
  // finishes at once, and the GiveBack after it closes the bundle.
  EXPECT_EQ(content.OpenBundles().size(), 7u);
  EXPECT_TRUE(Take("own0", false)->isDone());
  GiveBack("own0");
  EXPECT_EQ(closed, "own0 ");
}

class InstallPackTest : public testing::Test {
 protected:
  InstallPackTest() {
    for (const char* path : {"ui/UI/First", "ui/UI/Second", "mapdata/Map/Plain"})
      content.Ship(TestContent::TemplateAt(path), "<Node/>");
    content.Start();
    const std::string shipped = AssetUpdateManager::ASSETS_RELEASE_PATH() + "ui";
    Engine::Packer::JoinPacks({{"ui", shipped}}, pack, GooglePackConfig::AssetsConfig);
    // With the folder gone, bundles of ui can come only from the pack; mapdata stays outside of
    // it.
    Files::Delete(shipped);
    Engine::InstallPacks::SetFolder(world.folder / "packs");
    // Repeated, because TestContent asked before the pack existed.
    GooglePackConfig::UsePackIfInstalled();
  }

  GameWorld world;
  TestContent content{world};
  const std::string pack = world.folder / "packs/TargetGooglePacks";
};

TEST_F(InstallPackTest, ShippedBundlesOfPackagedPackagesComeFromThePack) {
  ResMgr::Init();
  int arrived = 0;
  const auto count = [&](Engine::Asset*) { ++arrived; };
  ResMgr::LoadObject("UI/Second", count);
  ResMgr::LoadObjectAsyn("UI/First", count);
  ResMgr::LoadMapData("Map/Plain", count);
  world.Step(6);
  EXPECT_EQ(arrived, 3);
  EXPECT_TRUE(GoogleAssetMgr::HasPackage("", "dyn_resource_icon"));
}

TEST_F(InstallPackTest, CallersOfOneBundleShareItsLoad) {
  std::vector<Bundle*> bundles;
  std::vector<float> progress;
  for (const char* path : {"ui@first.assetbundle", "ui@first.assetbundle", "ui@none.assetbundle"}) {
    GoogleAssetMgr::LoadAssetBundle(
        "", "ui", path, [&](float part) { progress.push_back(part); },
        [&](Bundle* bundle) { bundles.push_back(bundle); });
  }
  world.Step(2);
  ASSERT_EQ(Bundle::All().size(), 1u);
  // The bundle that does not exist answers first; the two callers of the other one wait for one
  // load and get the same bundle.
  EXPECT_THAT(bundles, ElementsAre(nullptr, Bundle::All()[0], Bundle::All()[0]));
  EXPECT_THAT(progress, ElementsAre(0.5f));
}

TEST_F(InstallPackTest, AStreamShowsOneAssetAndClosesWithItsBundle) {
  // The stream covers the bytes of one bundle within the pack and has its own start and end: a
  // Seek of -10 from the end lands at Length() - 10, and one before the start throws.
  const auto stream =
      std::dynamic_pointer_cast<PartialStream>(GoogleAssetMgr::GetAssetStream("", "ui", "ui@second.assetbundle"));
  Engine::Bytes bytes(stream->Length());
  EXPECT_EQ(stream->Read(bytes), stream->Length());
  EXPECT_EQ(bytes, GoogleAssetMgr::ReadAssetBytes("", "ui", "ui@second.assetbundle"));
  EXPECT_EQ(stream->Seek(-10, PartialStream::SeekOrigin::End), stream->Length() - 10);
  EXPECT_THROW(stream->Seek(-1, PartialStream::SeekOrigin::Begin), Engine::InputOutputError);

  Bundle* bundle = Bundle::FromBytes(bytes);
  // Ties the stream to the bundle, so that closing the bundle closes the stream; until then
  // OnReload reports it as not released.
  GoogleAssetMgr::RecordAbWithStream(bundle, stream);
  Const::IS_RELEASE = false;
  GoogleAssetMgr::OnReload();
  EXPECT_EQ(CountLines(world, "AB包未释放:1  ui@second.assetbundle"), 1);
  GoogleAssetMgr::self();
  Assets::CloseBundle(bundle, Assets::BundleAssets::Unload);
  EXPECT_FALSE(stream->IsOpen());
  EXPECT_EQ(GoogleAssetMgr::GetTotalStreamCount(), 0);
}

TEST_F(InstallPackTest, RangesOutsideOfThePackAreRefused) {
  // A check that simply added offset and size would overflow on the last entry, as 10 +
  // 9223372036854775807 exceeds a signed 64-bit number. The null entry has to be passed over.
  Files::Write(
      pack + "/google_assets_config.txt",
      R"({"packs":[{"name":"ui","assets":[null,{"path":"empty","offet":0,"size":0},{"path":"before","offet":-1,"size":5},)"
      R"({"path":"beyond","offet":10,"size":9223372036854775807}]}]})");
  for (const char* path : {"empty", "before", "beyond"}) {
    EXPECT_EQ(GoogleAssetMgr::LoadAssetBundle("", "ui", path), nullptr);
    EXPECT_EQ(GoogleAssetMgr::ReadAssetBytes("", "ui", path), std::nullopt);
  }
  EXPECT_EQ(CountLines(world, "Invalid argument"), 6);
}

TEST(BaseBundleTest, FontsAreKeptByNameAndTheMarkedOnesArePrepared) {
  GameWorld world;
  TestContent content(world);
  const std::string fonts = "basebundle/basebundle_font.assetbundle/Assets/AssetRes_BaseBundle/font/";
  for (const char* file : {"Body.font", "Title.font", "more/Title.font"}) content.Ship(fonts + file, "boxes");
  // Marks Body for preparation but not Title, whose requests stay empty; Other has no font file
  // here.
  content.Ship(fonts + "config/expansion_config.txt", "Other|Body");
  content.Ship(fonts + "config/font_texture_english.txt", "abc");
  content.Ship(fonts + "config/font_texture_german.txt", "äöü");
  content.Ship("basebundle/basebundle_shader.assetbundle/Shaders/Tint.shader", "queue 3000");
  content.Start();
  ConfigUtil::Init();
  for (const auto& [language, characters] : {std::pair{1, u"äöü"}, {2, u"abc"}}) {
    ConfigUtil::ModifyField(ConfigType::LanguageId, language);
    BaseBundleMgr::InitData();
    EXPECT_THAT(FontMgr::GetInsance()->GetFont("Body")->Requests(),
                ElementsAre(Engine::FontRequest{characters, 22, {}}, Engine::FontRequest{characters, 20, {}}));
  }
  EXPECT_THAT(FontMgr::GetInsance()->GetFont("Title")->Requests(), IsEmpty());
  // Title is there twice, and InitData runs once per language, so the duplicate is reported twice.
  EXPECT_EQ(CountLines(world, "[FontMgr] 添加字体重复:Title"), 2);
  EXPECT_THAT(content.OpenBundles(), ElementsAre("basebundle_shader", "basebundle_font"));
}

}  // namespace
