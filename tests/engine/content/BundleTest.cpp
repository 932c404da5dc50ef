/*
 * Checks the way of assets from source files into bundles and back, and the loading of plain
 * resources from a folder. The fixture writes a small source tree; Pack turns one of its folders
 * into a bundle, PackTree the whole tree with a manifest. Tests then open the results, load assets
 * by name and class, and unload them. World supplies the folder, the frames and the log, and
 * LoadControl lets a test hold, finish or fail loads that run over several frames.
 */
#include "engine/content/Bundle.h"

#include <gmock/gmock.h>
#include <zip.h>

#include "engine/content/AssetKinds.h"
#include "engine/content/AtlasRequests.h"
#include "engine/content/Furniture.h"
#include "engine/content/InstallPacks.h"
#include "engine/content/Instantiate.h"
#include "engine/content/LoadControl.h"
#include "engine/content/Manifest.h"
#include "engine/content/Packer.h"
#include "engine/content/RenewResources.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "support/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class BundleTest : public testing::Test {
 protected:
  BundleTest() {
    // The Slider and Cupboard named in the template are known only once their classes are
    // described.
    DescribeFurniture();
    // The template and a text share the name "bar", so the class has to decide between them. The
    // greeting lies in another folder, which makes it a dependency of the bundle with "bar".
    Put("source/UI/Foo/bar.template",
        "<Node name=\"bar\"><Slider fill=\"fill\"/><Cupboard text=\"UI/Texts/greeting\"/><Node name=\"fill\"/></Node>");
    Put("source/UI/Foo/hello.txt", "hello");
    Put("source/UI/Foo/bar.txt", "a text of the same name");
    Put("source/UI/Texts/greeting.txt", "good day");
  }
  std::string Put(const std::string& name, const std::string& text) {
    const std::string path = world.folder / name;
    // Writing needs the folder to be there. The path holds at least the slash after the world's
    // folder, so rfind finds one.
    Files::CreateFolder(path.substr(0, path.rfind('/')));
    Files::Write(path, text);
    return path;
  }
  std::string Pack() {
    const std::string target = world.folder / "ui%foo.assetbundle";
    // Takes in UI/Foo alone; the greeting that the template refers to stays outside.
    Packer::PackFolder(world.folder / "source/UI/Foo", "UI/Foo/", "ui%foo", target);
    return target;
  }

  World world;
};

TEST_F(BundleTest, OpensInsideALargerFile) {
  const std::string path = Pack();
  const std::string large = Put("large", std::string(1000, 'x'));
  Files::Append(large, Files::ReadBytes(path));
  Files::Append(large, "and more");

  // The offset is where the bundle begins. The bytes behind its end must not disturb it.
  Bundle* bundle = Bundle::Open(large, 1000);
  EXPECT_EQ(bundle->Name(), "ui%foo");
  // Case doesn't matter, and a name may be bare or the whole path with its ending. A part of the
  // path, as in "foo/bar", is not enough.
  EXPECT_TRUE(bundle->Has("BAR"));
  EXPECT_TRUE(bundle->Has("ui/foo/Bar.txt"));
  EXPECT_FALSE(bundle->Has("foo/bar"));
  EXPECT_THAT(bundle->AssetNames(), ElementsAre("UI/Foo/bar.template", "UI/Foo/bar.txt", "UI/Foo/hello.txt"));

  Node* parent = World::Make("parent");
  Node* copy = Instantiate(*bundle->Load<Template>("bar"), parent);
  EXPECT_EQ(copy->Name(), "bar(Clone)");
  EXPECT_EQ(copy->Get<Slider>()->fill, copy->Find("fill"));

  const Ref<TextAsset> text = bundle->Load<TextAsset>("bar");
  EXPECT_EQ(text->Text(), "a text of the same name");
  // Without a class the template comes first of the two; with one, the text is found. Loading it
  // again gives the same object.
  EXPECT_EQ(&bundle->Load("bar")->Class(), &ClassOf<Template>());
  EXPECT_EQ(bundle->Load<TextAsset>("bar"), text);
  EXPECT_EQ(bundle->LoadAll(ClassOf<TextAsset>()).size(), 2u);
  EXPECT_EQ(bundle->Load("nobody"), nullptr);
  // True destroys the loaded assets as well, so the reference turns null. The copy made from the
  // template lives on with its own nodes.
  bundle->Unload(true);
  EXPECT_EQ(text, nullptr);
  EXPECT_EQ(copy->Get<Slider>()->fill, copy->Find("fill"));
  EXPECT_TRUE(Bundle::All().empty());
  // The bundle comes first, then its loaded assets: the template, the text of the same name, and
  // the hello that LoadAll brought in.
  EXPECT_THAT(LoadControl::Unloaded(), ElementsAre("ui%foo", "bar", "bar", "hello"));
}

TEST_F(BundleTest, IsNullWhenMissingAndThrowsWhenDamaged) {
  const std::string path = Pack();
  const std::vector<uint8_t> bytes = Files::ReadBytes(path);
  EXPECT_GE(bytes.size(), 50u);
  // These are the bytes taken off the end, not those kept: what remains is all but 100, then 60,
  // 10 and none.
  for (const size_t cut : {size_t{100}, bytes.size() - 60, bytes.size() - 10, bytes.size()}) {
    Files::Write(path, {bytes.data(), bytes.size() - cut});
    EXPECT_THROW(Bundle::Open(path), FormatError) << cut;
  }
  Files::Delete(path);
  EXPECT_EQ(Bundle::Open(path), nullptr);

  // Any single wrong byte is refused or harmless, at opening or when its asset is loaded.
  int refused = 0;
  // The mask isn't zero, so the byte at i really changes. An Error counts as refused; an exception
  // of another type would fail the test.
  for (size_t i = 0; i < bytes.size(); ++i) {
    std::vector<uint8_t> wrong = bytes;
    wrong[i] ^= 0x5A;
    try {
      Bundle* bundle = Bundle::FromBytes(std::move(wrong));
      for (const std::string& name : bundle->AssetNames()) bundle->Load(name, ClassOf<TextAsset>());
      bundle->Unload(true);
    } catch (const Error&) {
      ++refused;
    }
  }
  EXPECT_GT(refused, static_cast<int>(bytes.size() / 2));
}

TEST_F(BundleTest, EachOpeningHasItsOwnAssets) {
  const std::string path = Pack();
  Bundle *first = Bundle::Open(path), *second = Bundle::Open(path);
  // Opening a path twice gives two bundles, which share nothing.
  EXPECT_THAT(Bundle::All(), ElementsAre(first, second));
  const Ref<Asset> kept = first->Load("hello"), other = second->Load("hello");
  EXPECT_NE(kept.Get(), other.Get());
  // False lets go of the bundle but leaves its assets to those who hold them.
  first->Unload(false);
  EXPECT_EQ(kept->Name(), "hello");
  second->Unload(true);
  EXPECT_EQ(other, nullptr);
}

TEST_F(BundleTest, LoadsLater) {
  const std::string path = Pack();
  const auto opening = Bundle::OpenLater(path);
  // A missing file isn't an error here: the request finishes like the other, with null as its
  // result.
  const auto missing = Bundle::OpenLater(path + "x");
  EXPECT_FALSE(opening->IsDone());
  EXPECT_EQ(opening->Result(), nullptr);
  world.Step();
  ASSERT_TRUE(opening->IsDone() && missing->IsDone());
  EXPECT_EQ(opening->Progress(), 1);
  EXPECT_EQ(missing->Result(), nullptr);

  auto* bundle = static_cast<Bundle*>(opening->Result());
  // While held, loads stay running however many frames pass, until Finish or Release.
  LoadControl::Hold();
  const auto hello = bundle->LoadLater("hello"), bar = bundle->LoadLater("bar");
  world.Step(3);
  EXPECT_THAT(LoadControl::Running(), ElementsAre("hello", "bar"));
  LoadControl::Finish("bar");
  EXPECT_TRUE(bar->IsDone());
  EXPECT_FALSE(hello->IsDone());
  // The failure is used up by the one load that Release lets finish, so loading the same asset
  // afterwards succeeds.
  LoadControl::FailNext("hello");
  LoadControl::Release();
  EXPECT_TRUE(hello->IsDone());
  EXPECT_EQ(hello->Result(), nullptr);
  EXPECT_NE(bundle->Load("hello"), nullptr);
}

TEST_F(BundleTest, ATreeBecomesBundlesThatKnowEachOther) {
  // A folder's path becomes the bundle's name, in lower case and with % for the slash. The
  // manifest is written beside them and isn't among the names returned.
  EXPECT_THAT(Packer::PackTree(world.folder / "source", world.folder / "packed"), ElementsAre("ui%foo", "ui%texts"));
  Bundle* list = Bundle::Open(world.folder / "packed/manifest.assetbundle");
  auto* manifest = list->Load<Manifest>("AssetBundleManifest");
  EXPECT_THAT(manifest->BundleNames(), ElementsAre("ui%foo", "ui%texts"));
  EXPECT_THAT(manifest->DependenciesOf("UI%Foo"), ElementsAre("ui%texts"));
  EXPECT_EQ(manifest->HashOf("ui%foo").size(), 32u);
  EXPECT_NE(manifest->HashOf("ui%foo"), manifest->HashOf("ui%texts"));

  // The bundle with the greeting is opened before "bar" is loaded, so that the template's
  // reference finds its text.
  Bundle::Open(world.folder / "packed/ui%texts.assetbundle");
  Bundle* foo = Bundle::Open(world.folder / "packed/ui%foo.assetbundle");
  EXPECT_EQ(foo->Load<Template>("bar")->Root().Get<Cupboard>()->text->Text(), "good day");
}

TEST_F(BundleTest, PacksHaveAnIndexOfTheirBundles) {
  Packer::PackTree(world.folder / "source", world.folder / "packed");
  Packer::JoinPacks({{"ui", world.folder / "packed"}}, world.folder / "packs", "index.txt");
  const std::string index = Files::ReadText(world.folder / "packs/index.txt");
  const size_t manifestSize = Files::Size(world.folder / "packed/manifest.assetbundle");
  // The bundles lie one after another in the pack, the manifest first, so the second offset is the
  // manifest's size. In the index the % of a name is written as @.
  EXPECT_THAT(index,
              testing::StartsWith(
                  "{\"packs\":[{\"name\":\"ui\",\"assets\":[{\"path\":\"manifest.assetbundle\",\"offet\":0,\"size\":" +
                  std::to_string(manifestSize) +
                  "},{\"path\":\"ui@foo.assetbundle\",\"offet\":" + std::to_string(manifestSize) + ","));
  // The offset from the index is enough to open the bundle within the pack.
  EXPECT_EQ(Bundle::Open(world.folder / "packs/ui", manifestSize)->Name(), "ui%foo");
}

TEST_F(BundleTest, ShippedFilesLieInArchivesAndPacks) {
  const std::string path = Pack();
  const std::string app = world.folder / "app.zip";
  zip_t* archive = zip_open(app.c_str(), ZIP_CREATE, nullptr);
  // libzip reads the file and the buffer when the archive is closed, so both must last until then.
  zip_file_add(archive, "assets/ui%foo.assetbundle", zip_source_file(archive, path.c_str(), 0, -1), 0);
  const std::string joined = std::string(1000, '.') + Files::ReadText(path);
  zip_file_add(archive, "assets/joined", zip_source_buffer(archive, joined.data(), joined.size(), 0), 0);
  ASSERT_EQ(zip_close(archive), 0);
  EXPECT_TRUE(Bundle::Open("jar:file://" + app + "!/assets/ui%foo.assetbundle")->Has("bar"));
  EXPECT_EQ(Bundle::Open("jar:file://" + app + "!/assets/ui%bar.assetbundle"), nullptr);
  // The offset counts from the beginning of the entry, not of the archive. Without it the bundle
  // would have to begin with the dots, which is refused.
  EXPECT_TRUE(Bundle::Open("jar:file://" + app + "!/assets/joined", 1000)->Has("bar"));
  EXPECT_THROW(Bundle::Open("jar:file://" + app + "!/assets/joined"), FormatError);

  // Before a folder is set, there are no packs to find.
  EXPECT_FALSE(InstallPacks::Find("Packs", "ui"));
  const std::string pack = Put("shop/Packs/ui", "12345");
  InstallPacks::SetFolder(world.folder / "shop");
  const auto range = InstallPacks::Find("Packs", "ui");
  ASSERT_TRUE(range);
  EXPECT_EQ(range->path, pack);
  EXPECT_EQ(range->size, 5);
  EXPECT_FALSE(InstallPacks::Find("Packs", "music"));
  // The path leads out of shop/Packs to the bundle that Pack has written, so it is refused for
  // where it lies and not because the file is missing.
  EXPECT_THROW(InstallPacks::Find("Packs", "../../ui%foo.assetbundle"), AccessDenied);
}

class Picture final : public Asset {
 public:
  static void Describe(TypeInfo<Picture>& type) { type.Base<Asset>(); }
  static Picture* Make(std::string_view name) {
    auto* picture = New<Picture>();
    picture->SetName(name);
    return picture;
  }
};

class Sheet final : public Asset {
 public:
  static void Describe(TypeInfo<Sheet>& type) { type.Base<Asset>(); }
  // What follows the # in a path arrives here as the name. An unknown part gives null.
  Asset* FindPart(std::string_view name) override { return name == "red" ? Picture::Make("red") : nullptr; }
};

TEST_F(BundleTest, AssetsHavePartsAndStandIns) {
  Put("resources/Atlas/Common.sheet", "");
  Resources::SetFolder(world.folder / "resources");
  AssetKinds::Add({&ClassOf<Sheet>, "sheet", [](AssetFile) -> Asset* { return New<Sheet>(); }});
  // Makes an asset for a path that has no file yet; it is handed over as the fourth value of a
  // kind.
  const auto expect = [](std::string_view path) -> Asset* { return Picture::Make("expected " + std::string(path)); };
  AssetKinds::Add(
      {&ClassOf<Picture>, "picture", [](AssetFile file) -> Asset* { return Picture::Make(file.path); }, expect});
  EXPECT_EQ(FindAsset("Atlas/Common#red", ClassOf<Picture>())->Name(), "red");
  // There is no sheet "Later", so the picture kind's own function answers, with the whole path.
  // The sheet kind has none, hence null below.
  EXPECT_EQ(FindAsset("Atlas/Later#blue", ClassOf<Picture>())->Name(), "expected Atlas/Later#blue");
  EXPECT_EQ(FindAsset("Atlas/Later", ClassOf<Sheet>()), nullptr);
}

TEST_F(BundleTest, AtlasesAreAskedFor) {
  // Starts as a real asset, so the null afterwards proves that the answer came even without a
  // handler.
  Asset* delivered = New<TextAsset>();
  const AtlasRequests::Deliver keep = [&](Asset* atlas) { delivered = atlas; };
  AtlasRequests::Ask("Common", keep);
  EXPECT_EQ(delivered, nullptr);
  AtlasRequests::SetHandler([](std::string name, AtlasRequests::Deliver deliver) {
    Asset* atlas = New<TextAsset>();
    atlas->SetName(name);
    deliver(atlas);
  });
  AtlasRequests::Ask("Common", keep);
  EXPECT_EQ(delivered->Name(), "Common");
}

TEST_F(BundleTest, ResourcesAreNamedWithoutCaseAndEnding) {
  Resources::SetFolder(world.folder / "source");
  EXPECT_EQ(Resources::Load<TextAsset>("ui/FOO/hello")->Text(), "hello");
  // As in a bundle, the template is preferred when no class is named.
  EXPECT_EQ(Resources::Load("UI/Foo/bar")->Class().Name(), "Template");
  EXPECT_EQ(Resources::Load<TextAsset>("UI/Foo/bar")->Text(), "a text of the same name");
  EXPECT_EQ(Resources::Load("UI/Foo/nobody"), nullptr);
  EXPECT_EQ(Resources::Load("hello"), nullptr);  // no bare names here
  EXPECT_EQ(Resources::Load<Template>("UI/Foo/hello"), nullptr);
  EXPECT_EQ(Resources::LoadAll("UI/Foo").size(), 3u);
  // Asking for what isn't there gives null without a word in the log.
  EXPECT_TRUE(world.log.Texts().empty());

  const Ref<Asset> hello = Resources::Load("UI/Foo/hello");
  Resources::Unload(hello);
  EXPECT_EQ(hello, nullptr);
  const auto later = Resources::LoadLater("UI/Foo/hello");
  EXPECT_FALSE(later->IsDone());
  world.Step();
  EXPECT_NE(later->Result(), nullptr);

  // One that contains itself comes without that part.
  Put("source/loop.template", "<Node><Node template=\"loop\"/></Node>");
  Resources::SetFolder(world.folder / "source");
  world.log.Clear();
  ASSERT_NE(Resources::Load("loop"), nullptr);
  // The inner node is kept, but empty: the template isn't put into itself again, and one message
  // tells of it.
  EXPECT_EQ(Resources::Load<Template>("loop")->Root().Child(0)->ChildCount(), 0);
  EXPECT_EQ(world.log.Texts().size(), 1u);
}

TEST_F(BundleTest, ARenewalLoadsWhatHasChangedAndAllThatWasMadeWithIt) {
  Put("source/shelf.template", "<Node><Cupboard text=\"missing\"/></Node>");
  Resources::SetFolder(world.folder / "source");
  // The references keep the first objects, so that what is loaded later can be compared with them.
  const Ref<Asset> hello = Resources::Load("UI/Foo/hello"), bar = Resources::Load("UI/Foo/bar"),
                   shelf = Resources::Load("shelf");
  RenewResources();
  // Nothing has changed on disk, so the same object stays.
  EXPECT_EQ(Resources::Load("UI/Foo/bar"), bar);

  Put("source/UI/Texts/greeting.txt", "good evening");
  Put("source/missing.txt", "found");
  // "bar" was made with the greeting, which is different now. The shelf had asked for a text that
  // was missing and is there now. Both are loaded anew, while hello, which depends on neither,
  // stays the same object.
  RenewResources();
  EXPECT_EQ(Resources::Load("UI/Foo/hello"), hello);
  EXPECT_EQ(Resources::Load<TextAsset>("UI/Texts/greeting")->Text(), "good evening");
  EXPECT_NE(Resources::Load("missing"), nullptr);
  EXPECT_NE(Resources::Load("UI/Foo/bar"), bar);
  EXPECT_NE(Resources::Load("shelf"), shelf);
  EXPECT_TRUE(bar && shelf);  // for those who hold them

  const Ref<Asset> whole = Resources::Load("UI/Foo/bar");
  // This takes away an asset that the template still refers to. The renewal notices it although no
  // file has changed, destroys the template and lets it be loaded afresh.
  Resources::Unload(Resources::Load("UI/Texts/greeting"));
  RenewResources();
  EXPECT_FALSE(whole) << "it would stay for ever";
  EXPECT_NE(Resources::Load("UI/Foo/bar"), nullptr);
}

}  // namespace
}  // namespace Engine
