/*
 * Checks the older loaders for objects, icons and prefabs, which find an asset in a shipped
 * bundle, in the built-in resources or on a download server. Tests first place their content and
 * then call Start, after which they load through C++ or Lua. Callbacks from scripts go through
 * note, which collects names that Calls reads. Many tests end by looking at the open bundles,
 * since a loader that forgets to close one shows no other sign of it.
 */
#include "assets/AssetsUi.h"
#include "assets/TestContent.h"
#include "assets/legacy/IconCtrl.h"
#include "assets/legacy/PrefabCtrl.h"
#include "assets/legacy/ResourceManager.h"
#include "engine/content/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

using Engine::KitTexture;
using Engine::Node;
using Engine::Ref;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class OlderLoadersTest : public testing::Test {
 protected:
  OlderLoadersTest() {
    world.SetGlobal("parent", parent);
    // note adds one word per call, the object's name or "nil", so one text tells the number, the
    // order and the arguments of the calls.
    world.Run("calls = '' function note(object) calls = calls .. (object and object.name or 'nil') .. ' ' end");
  }
  // The manager is initialized after the content has started, and tests ship or serve their files
  // before either.
  void Start() {
    content.Start();
    ResourceManager::Init();
  }
  // Reading also clears the record, so each check sees only the calls since the one before.
  std::string Calls() { return world.Run("local text = calls calls = '' return text"); }
  static std::string IconOn(const Node* node) {
    const Engine::Texture* texture = node->Get<KitTexture>()->GetTexture();
    return texture ? texture->Name() : "none";
  }

  GameWorld world;
  TestContent content{world};
  Node* parent = world.Make("parent");
};

TEST_F(OlderLoadersTest, ObjectsStayCachedUntilTheyAreUnloaded) {
  content.Ship(TestContent::TemplateAt("ui/UI/Shop"), R"(<Node name="Shop" position="1 2 3"/>)");
  world.Write("resources/Plain.template", "<Node/>");
  world.Write("resources/Words.txt", "words");
  Start();
  // Two spellings of one path must lead to the same object.
  world.Run("ResourceManager.Load('UI/Shop', note) ResourceManager.Load('ui/shop', note)");
  EXPECT_EQ(Calls(), "Shop Shop ");
  const Node* copy = ResourceManager::LoadInstantiate("ui/shop", parent);
  EXPECT_EQ(copy->Name(), "Shop");
  EXPECT_EQ(copy->LocalPosition(), Engine::Vector3(1, 2, 3));
  EXPECT_THAT(content.OpenBundles(), ElementsAre("ui%shop"));

  // A Ref does not keep its asset alive, so it reads as null once the asset is gone. After the
  // unloading below this is true of the text, but not of the template.
  const Ref<Engine::Asset> plain = ResourceManager::Load("Plain"), words = ResourceManager::Load("Words");
  for (const char* path : {"ui/shop", "Plain", "Words"}) ResourceManager::UnLoad(path);
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
  EXPECT_NE(plain, nullptr);
  EXPECT_EQ(words, nullptr);
}

TEST_F(OlderLoadersTest, AllWhoWaitForADownloadAreCalledOnceAndADamagedBundleIsFetchedAgain) {
  content.Serve(TestContent::TemplateAt("ui/ui/late", "---.option"), "<Node/>");
  content.Serve(TestContent::TemplateAt("ui/fx/glow", "---.option"), "<Node/>");
  Start();
  // note is registered twice for the same path and other once. The expected "late nil " shows that
  // the repeated callback ran once, and that other, which passes nothing on, was not merged with
  // it. Likewise the animation asked for twice adds a single child.
  world.Run(
      "local function other() note() end "
      "for _, f in ipairs({note, other, note}) do ResourceManager.Load('ui/late', f) end "
      "ResourceManager.LoadAnimation(parent, 'fx/glow') ResourceManager.LoadAnimation(parent, 'fx/glow') "
      "assert(ResourceManager.LoadAnimation(parent, 'fx/none', note))");
  EXPECT_EQ(Calls(), "");
  content.FinishDownloads();
  EXPECT_EQ(Calls(), "late nil ");
  EXPECT_EQ(parent->ChildCount(), 1);

  // Closing all bundles first makes the next Load read the file again, so that it meets the
  // damaged bytes instead of an open bundle.
  ResourceManager::UnInit();
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
  Engine::Files::Write(AssetUpdateManager::GetAssetFullName("ui", "ui%late.assetbundle"), "damaged");
  // The failed load gives null at once but starts a new download, after which the same call
  // succeeds.
  EXPECT_EQ(ResourceManager::Load("ui/late"), nullptr);
  content.FinishDownloads();
  EXPECT_NE(ResourceManager::Load("ui/late"), nullptr);
}

TEST_F(OlderLoadersTest, ReferenceAtlasesAreReplacedByTheRealOnes) {
  world.Write("resources/Atlas/Page.png", SamplePicture());
  // "Main_ref" has a partner without the suffix and is replaced by it. "Lost_ref" has none, so its
  // sprite keeps the atlas it has.
  for (const std::string name : {"Main", "Main_ref", "Lost_ref"})
    world.Write("resources/Atlas/" + name + ".atlas", "texture Atlas/Page\n");
  for (const std::string name : {"Main_ref", "Lost_ref"}) {
    world.Make(name, parent)
        ->Add<Engine::KitSprite>()
        ->SetAtlas(Engine::Resources::Load<Engine::SpriteAtlas>("Atlas/" + name));
  }
  // The parent is switched off to show that sprites on inactive nodes are replaced too.
  parent->SetActive(false);
  ResourceManager::ProcessAssetAltas(parent);
  EXPECT_EQ(parent->Child(0)->Get<Engine::KitSprite>()->Atlas()->Name(), "Main");
  EXPECT_EQ(parent->Child(1)->Get<Engine::KitSprite>()->Atlas()->Name(), "Lost_ref");
}

TEST_F(OlderLoadersTest, ANodeShowsTheDefaultIconUntilItsOwnHasCome) {
  struct Sizes : AssetsUi {
    // Adding up the scales makes one number enough: 2 means a single call with 2, while no call
    // would leave 0 and a second one would give 4.
    void SetObjAdaptTexture(Node&, float scale) override { asked += scale; }
    float asked = 0;
  };
  Plugged<Sizes> sizes;
  content.Serve("dyn_resource_icon/sword.assetbundle---.option/sword.png", SamplePicture());
  world.Write("resources/texture/blank.png", SamplePicture());
  Start();
  // The sprite below the parent holds the place of the icon. Loading removes it and gives its
  // depth, 7, to the new texture.
  auto* sprite = world.Make("stand-in", parent)->Add<Engine::KitSprite>();
  sprite->SetDepth(7);
  EXPECT_TRUE(ResourceManager::LoadIcon(parent, "sword", "blank"));
  EXPECT_EQ(IconOn(parent), "blank");
  EXPECT_EQ(parent->Get<KitTexture>()->Depth(), 7);
  EXPECT_EQ(world.CountOf<Engine::KitSprite>(), 0);
  // The waiter is the component that stays on the node during the download. It keeps the size and
  // the draw type, which is Waiting meanwhile and Simple again once the icon has come.
  world.Run(
      "local waiter = parent:GetComponent('DynamicLoadIcon') waiter:SetIconRelativeSize(2) waiter:CacheTexInfo()");
  EXPECT_EQ(parent->Get<KitTexture>()->DrawType(), Engine::KitDrawType::Waiting);

  // A node that asks for another icon waits no longer.
  Node* reused = world.Make("reused");
  // False says that the icon has yet to be downloaded, and true that it is shown already. The
  // second request must cancel the first, or "sword" would replace "blank" when it arrives.
  EXPECT_FALSE(IconCtrl::LoadIcon(reused, "sword", false));
  EXPECT_TRUE(IconCtrl::LoadIcon(reused, "blank", false));
  content.FinishDownloads();
  EXPECT_EQ(IconOn(parent) + " " + IconOn(reused), "dyn_sword blank");
  EXPECT_EQ(parent->Get<KitTexture>()->DrawType(), Engine::KitDrawType::Simple);
  EXPECT_EQ(parent->Get<DynamicLoadIcon>(), nullptr);
  EXPECT_EQ(sizes.asked, 2);
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(OlderLoadersTest, OnlyIconsThatNoActiveNodeShowsAreReleased) {
  // With room for three, the fourth icon forces a release. Of the two on inactive nodes only
  // "hidden" goes; "1001-31" is kept although it is older and not shown.
  IconCtrl::s_icon_pool_size = 3;
  const std::string icons[] = {"1001-31", "shown", "hidden", "new"};
  for (const std::string& icon : icons) world.Write("resources/texture/" + icon + ".png", SamplePicture());
  std::vector<Ref<Engine::Texture>> textures;
  for (const std::string& icon : icons) {
    Node* node = world.Make(icon, parent);
    IconCtrl::LoadIcon(node, icon, false);
    // These references are weak, so holding them here does not stand in the way of a release.
    textures.push_back(IconCtrl::texture);
    // Each node gets its state right after its icon, so the states are settled when "new"
    // overfills the pool.
    node->SetActive(icon == "shown");
  }
  EXPECT_THAT(textures,
              ElementsAre(testing::Ne(nullptr), testing::Ne(nullptr), testing::Eq(nullptr), testing::Ne(nullptr)));
  IconCtrl::UnInit();
  EXPECT_EQ(IconOn(parent->Find("shown")), "none");
}

TEST_F(OlderLoadersTest, CopiesAndTemplatesOfAssetBundleComeAfterTheirDownload) {
  content.Serve(TestContent::TemplateAt("asset_bundle/a/b", "---.option"),
                R"(<Node><Node name="inner" active="false"/></Node>)");
  Start();
  Node* stopped = world.Make("stopped");
  world.SetGlobal("stopped", stopped);
  // Both note and the nameless function wait for "a/b", while "a/none" does not exist. The result
  // "b nil " therefore holds one call for each of the first two and none for the missing asset.
  // Stopping must drop both requests made for the node stopped.
  world.Run(
      "assert(not PrefabCtrl.LoadPrefab(parent, 'a/b')) "
      "for i = 1, 2 do PrefabCtrl.LoadPrefab(stopped, 'a/b') PrefabCtrl.DownloadPrefab('a/b', note) end "
      "PrefabCtrl.DownloadPrefab('a/b', function() note() end) PrefabCtrl.DownloadPrefab('a/none', note) "
      "PrefabCtrl.StopLoadPrefab(stopped)");
  std::string loaded;
  // Added after the stop, this component has to work again on the same node. It hands over the
  // template and makes no copy, so the node stays without children.
  stopped->Add<DynamicLoadPrefab>()->LoadResource("a/b", [&](Engine::Asset* asset) { loaded = asset->Name(); });
  content.FinishDownloads();
  EXPECT_EQ(loaded, "b");
  EXPECT_EQ(Calls(), "b nil ");
  // The template has "inner" switched off, and the copy comes with it switched on.
  EXPECT_TRUE(parent->Find("b/inner")->IsActive());
  EXPECT_EQ(stopped->ChildCount(), 0);
  EXPECT_EQ(world.CountOf<DynamicLoadPrefab>(), 0);
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

TEST_F(OlderLoadersTest, AnEvictedTemplateTakesItsCopiesAlong) {
  PrefabCtrl::m_object_pool_size = 2;
  for (const std::string name : {"shown", "hidden", "new"}) world.Write("resources/" + name + ".template", "<Node/>");
  Start();
  for (const std::string name : {"shown", "hidden", "new"}) {
    // The callback captures the loop variable by reference, which works only because a built-in
    // template is delivered within the call.
    PrefabCtrl::LoadPrefab(parent, name, [&](Node* copy) { copy->SetActive(name != "hidden"); });
  }
  // A step is needed before counting the children, as the copies of the evicted template leave
  // with the frame.
  world.Step();
  EXPECT_EQ(parent->ChildCount(), 2);
  EXPECT_EQ(parent->Find("hidden"), nullptr);
}

TEST_F(OlderLoadersTest, ScriptsMayAnswerForTheBundle) {
  content.Ship(TestContent::TemplateAt("asset_bundle/a/b"), "<Node/>");
  Start();
  // The bundle is shipped and could be opened, yet the listener's answer takes precedence. It
  // brings no bundle, so the load fails with a message.
  world.Run("MsgManager.AddListener('ResourceManager:LoadAssetBundle', function() return true, true end)");
  EXPECT_FALSE(PrefabCtrl::LoadPrefab(parent, "a/b", {}));
  EXPECT_EQ(CountLines(world, "[Dynamic Resources Load Empty]: a/b"), 1);
}

}  // namespace
