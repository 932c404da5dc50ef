/*
 * Checks where an operation on materials writes: into the material that renderers share, into a
 * copy, or into a property block. The fixture gives one material to two mesh renderers below
 * `root`; a test then calls MVUI directly or MVUINew, often by script, and compares the renderers
 * with that material. The two facades give different results in several tests, so what holds for
 * one need not hold for the other.
 */
#include "FacadeWorld.h"
#include "assets/resources/ResMgr.h"
#include "engine/content/Resources.h"
#include "engine/kit/KitLabel.h"
#include "engine/render/SpriteRenderer.h"
#include "ui/facade/scene/DepthTest.h"
#include "ui/facade/scene/MaterialSwaps.h"
#include "ui/facade/scene/MaterialValues.h"
#include "ui/facade/scene/ShaderReplacement.h"
#include "ui/facade/scene/Sorting.h"
#include "ui/root/paths/Application.h"
#include "ui/root/paths/Effects.h"

namespace {

using Engine::Colour;
using Engine::Material;
using Engine::MeshRenderer;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr std::string_view kClipShader = MVUI::ShaderName;

// Holds the shared material and its two renderers. The members at the end are initialised in their
// order before the constructor's body runs, so Share can already use them there.
class FacadeMaterials : public FacadeWorld {
 protected:
  FacadeMaterials() {
    ResMgr::StaticInit();
    shared->SetColour("_TintColor", Colour::Blue);
    shared->SetFloat("_Cut", 4);
    Share();
  }
  // Puts both renderers back on the shared material with empty blocks. It does not restore values
  // written into the shared material itself.
  void Share() {
    for (MeshRenderer* renderer : {first, second}) {
      renderer->SetSharedMaterial(shared);
      renderer->SetBlock({});
    }
  }
  static std::string_view ShaderOf(const Engine::Renderer* renderer) {
    return UiFacade::ShaderNameOf(*renderer->SharedMaterial());
  }
  void UseShader(std::string_view name) { shared->SetShader(Engine::Shader::Find(name)); }

  Material* shared = Engine::New<Material>();
  MeshRenderer *first = AddAt<MeshRenderer>("first"), *second = AddAt<MeshRenderer>("second");
};

TEST_F(FacadeMaterials, ScriptsWriteBlocksWhereTheSystemCopiesMaterials) {
  // Each row holds one operation in both forms. `reachesSecond` tells whether it changes the
  // second renderer too or just the first.
  const struct {
    const char* ofScripts;
    std::function<void()> ofSystem;
    const char* property;
    bool reachesSecond;
  } cases[] = {
      {"SetMaterialInt(root, '_Cut', 1)", [&] { MVUI::SetMaterialInt(root, "_Cut", 1); }, "_Cut", false},
      {"SetAllMaterialFloat(root, '_Cut', 1)", [&] { MVUI::SetAllMaterialFloat(root, "_Cut", 1); }, "_Cut", true},
      {"TweenMaterialFloat(root, '_Cut', 1, 1)", [&] { MVUI::TweenMaterialFloat(root, "_Cut", 1, 1); }, "_Cut", false},
      {"SetMaterialColor(root, '_TintColor', 'red')", [&] { MVUI::SetMaterialColor(root, "_TintColor", "red"); },
       "_TintColor", true},
      {"DOParticleFade(0.5, 1, root)", [&] { MVUI::DOParticleFade(0.5f, 1, root); }, "_TintColor", true},
  };
  for (const auto& [ofScripts, ofSystem, property, reachesSecond] : cases) {
    SCOPED_TRACE(ofScripts);
    Share();
    world.Run(std::string("MVUINew.") + ofScripts);
    world.Step(1, 1);
    EXPECT_EQ(first->SharedMaterial(), shared);
    EXPECT_EQ(second->Block().IsSet(property), reachesSecond);
    // The block is copied here because the next Share empties it.
    const Engine::PropertyValues block = first->Block();

    Share();
    ofSystem();
    world.Step(1, 1);
    // The system's form leaves no block but gives each renderer it reaches another material. Its
    // values must equal those of the script's block, while the shared material keeps 4 and blue.
    EXPECT_FALSE(first->HasBlock());
    EXPECT_EQ(second->SharedMaterial() != shared, reachesSecond);
    EXPECT_EQ(first->SharedMaterial()->GetFloat(property), block.GetFloat(property));
    EXPECT_EQ(first->SharedMaterial()->GetColour(property), block.GetColour(property));
    EXPECT_EQ(shared->GetFloat("_Cut"), 4);
    EXPECT_EQ(shared->GetColour("_TintColor"), Colour::Blue);
  }
  // The last row fades to 0.5, which changes the alpha of blue and leaves its colour.
  EXPECT_EQ(second->SharedMaterial()->GetColour("_TintColor"), Colour(0, 0, 1, 0.5f));
}

TEST_F(FacadeMaterials, BlockTweensOfKnownFloatsBeginAtZero) {
  EXPECT_THAT(MVUI::TweenAllMaterialPropertyFloat(root, "_Unknown", 8, 1), IsEmpty());
  for (const auto& tween : MVUI::TweenAllMaterialPropertyFloat(root, "_Cut", 8, 1))
    tween->SetEase(Engine::Ease::Linear);
  // After a quarter of the linear tween to 8 the value is 2. Had it begun at the material's 4, it
  // would be 5.
  world.Step(1, 0.25);
  EXPECT_EQ(second->Block().GetFloat("_Cut"), 2);
  MVUI::TweenAllMaterialPropertyFloat(root, "_Cut", 9, 0);
  EXPECT_EQ(shared->GetFloat("_Cut"), 9);

  EXPECT_EQ(MVUINew::TweenSkinMaterialPropertyBlockColor(root, "_Color", {}, {}, 1), nullptr);
  EXPECT_NE(MVUI::TweenSkinMaterialPropertyBlockColor(root, "_Color", {}, {}, 1, {}), nullptr);
}

TEST_F(FacadeMaterials, ARendererWithoutAMaterialIsReportedAndTheOthersChange) {
  first->SetSharedMaterial(nullptr);
  // This operation writes into the shared material itself, so the keyword shows that `second` was
  // reached although `first` has no material.
  MVUI::EnableMaterialPropertyOrigin(root, "GLOW", true);
  MVUI::SetMaterialFloat(root, "_Cut", 1);
  EXPECT_TRUE(shared->IsKeywordEnabled("GLOW"));
  EXPECT_THAT(TakeErrors(), ElementsAre("[MVUI Error]:EnableMaterialPropertyOrigin material null",
                                        "[MVUI Error]:SetMaterialFloat renderer null"));
}

TEST_F(FacadeMaterials, ShaderValuesAddToTheRenderQueueAndSkipBrokenElements) {
  shared->SetRenderQueue(3000);
  // The queue value is added without its fraction: -1.5 counts as -1, so 3000 becomes 2999. The
  // element without a value and the plain 7 are skipped, and the integers are still set.
  MVUI::SetShaderValues(root, R"({"floatValues": [{"key": "renderQueue", "value": -1.5}, {"key": "_Cut"}, 7],
                                  "intValues": [{"key": "_Mode", "value": 2}]})",
                        true);
  MVUI::SetShaderValues(root, "no JSON", true);
  EXPECT_EQ(second->SharedMaterial()->RenderQueue(), 2999);
  EXPECT_EQ(second->SharedMaterial()->GetInt("_Mode"), 2);
  EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(FacadeMaterials, ImagesCopyTheirMaterialOnceAndLoadOthersByName) {
  auto* image = AddHiddenAt<Engine::Image>("image");
  world.Run("MVUINew.SetImageMaterialFloat(root, '_Cut', 1)");
  const Material* copy = image->GetMaterial();
  // The first write gave the image a copy of its own. The second must find that copy and not make
  // another, and the default material stays unwritten.
  world.Run("MVUINew.SetImageMaterialColor(root, '_Tint', 'red')");
  EXPECT_EQ(image->GetMaterial(), copy);
  EXPECT_EQ(copy->GetColour("_Tint"), Colour::Red);
  EXPECT_FALSE(Material::Default()->IsSet("_Cut"));

  const Material* grey = Engine::Resources::Load<Material>("Materials/UGUI_Grey");
  world.Run("MVUINew.SetTextureMaterial('Materials/UGUI_Grey', root, 'image')");
  EXPECT_EQ(image->GetMaterial(), grey);
  // SetTextureMaterial uses the loaded asset itself; this form puts a copy with the same shader on
  // the image.
  world.Run("MVUINew.SetTextureMaterialInstantiate('Materials/UGUI_Grey', root, 'image')");
  EXPECT_NE(image->GetMaterial(), grey);
  EXPECT_EQ(image->GetMaterial()->GetShader(), grey->GetShader());
  world.Run("MVUINew.SetTextureMaterial('', root, 'image')");
  EXPECT_EQ(image->GetMaterial(), Material::Default());
}

TEST_F(FacadeMaterials, AMaterialByNameGoesToDefaultSpritesOrToAll) {
  auto* sprite = AddAt<Engine::SpriteRenderer>("sprite");
  const Material* grey = Engine::Resources::Load<Material>("Materials/UGUI_Grey");
  world.Run("MVUINew.SetMaterial('UGUI_Grey', root, nil, 1)");
  EXPECT_EQ(sprite->SharedMaterial(), grey);
  EXPECT_EQ(first->SharedMaterial(), shared);

  // OwnMaterial splits `second` off the shared material. Otherwise `first` would have the grey
  // shader too and be passed over as well.
  second->OwnMaterial()->SetShader(grey->GetShader());
  MVUI::SetMaterial("Materials/UGUI_Grey", root, {}, true);
  EXPECT_EQ(first->SharedMaterial(), grey);
  EXPECT_NE(second->SharedMaterial(), grey) << "it has that shader already";
}

TEST_F(FacadeMaterials, ShadersComeFromTheCarrierOnceAndThenFromTheDictionary) {
  UseShader("Legacy Shaders/Diffuse");
  // The old shader is matched by its full name here, so `Diffuse` alone changes nothing.
  MVUINew::ReplaceShaderAndSetRenderQueue(root, "Diffuse", kClipShader, 3100, true);
  EXPECT_EQ(first->SharedMaterial(), shared);

  MVUINew::ReplaceShaderAndSetRenderQueue(root, "Legacy Shaders/Diffuse", kClipShader, 3100, true);
  EXPECT_EQ(ShaderOf(second), kClipShader);
  EXPECT_EQ(second->SharedMaterial()->RenderQueue(), 3100);
  EXPECT_EQ(Engine::Scene::FindAll<MeshRenderer>().size(), 4u) << "these two, and those of one carrier";
  // The shaders found are kept for later calls, in a separate dictionary for each facade:
  // MVUINew's has three and MVUI's is still empty.
  EXPECT_EQ(world.Run("return MVUINew.AlphaClipShaderDict.Count"), "3");
  EXPECT_TRUE(MVUI::State().AlphaClipShaderDict.IsEmpty());

  Share();
  EXPECT_EQ(world.Run(R"(
    local shaders = {}
    MVUINew.ReplaceShaderAndSetRenderQueueWithDictAndPath(root, "Diffuse", "RectClip", 3200, 1, shaders)
    return shaders["Eff/MainTex-Gray"].name)"),
            "Eff/MainTex-Gray");
  EXPECT_EQ(ShaderOf(first), kClipShader);

  // The new shader goes to a copy on `first`, so the shared material keeps its own.
  MVUI::ReplaceShader(NodeAt("first"), "RectClip", "Xray", false);
  EXPECT_EQ(ShaderOf(first), "Xray");
  EXPECT_EQ(shared->GetShader()->Name(), "Legacy Shaders/Diffuse");
}

TEST_F(FacadeMaterials, TheDepthTestIsSwitchedByTwinsOfTheMaterials) {
  auto* image = AddHiddenAt<Engine::Image>("image");
  auto *sprite = AddAt<Engine::KitSprite>("a"), *other = AddAt<Engine::KitSprite>("b");
  auto *label = AddAt<Engine::KitLabel>("c"), *sameFont = AddAt<Engine::KitLabel>("d");
  for (auto* withFont : {label, sameFont}) withFont->SetTrueTypeFont(Engine::Font::Default());
  // A label without a font causes the one error expected below, and the other widgets are switched
  // all the same.
  AddAt<Engine::KitLabel>("e")->SetTrueTypeFont(nullptr);
  shared->SetFloat("_UIShaderZTest", 4);
  for (auto* widget : {sprite, other}) widget->SetMaterial(shared);

  MVUI::SwitchUIZTest(root, false, false);
  EXPECT_EQ(image->GetMaterial()->Name(), "UGUI_CloseZTest");
  EXPECT_EQ(sprite->GetMaterial()->GetFloat("_UIShaderZTest"), 0);
  // Widgets with the same material, and labels with the same font, must share one twin and not get
  // one each.
  EXPECT_EQ(sprite->GetMaterial(), other->GetMaterial());
  EXPECT_EQ(label->GetMaterial(), sameFont->GetMaterial());
  EXPECT_TRUE(label->GetMaterial()->Name().ends_with("_CloseZTest"));
  EXPECT_THAT(TakeErrors(), ElementsAre("节点上有字体丢失:root"));
  // Switching on again puts back the very material that was there before.
  MVUI::SwitchUIZTest(root, false, true);
  EXPECT_EQ(sprite->GetMaterial(), shared);
  EXPECT_EQ(image->GetMaterial(), Material::Default());

  MVUI::Reload();
  EXPECT_THAT(MVUI::State().depthTest.ZTestMatPairs, IsEmpty());
}

TEST_F(FacadeMaterials, WithoutItsMaterialsSwitchingOffChangesNothing) {
  // Resources are now looked for in a folder without them, so there is nothing to switch to.
  Engine::Resources::SetFolder(world.folder / "none");
  auto* image = AddAt<Engine::Image>("image");
  image->SetMaterial(shared);
  world.Run("MVUINew.SwitchUIZTest(root, 0, 0)");
  EXPECT_EQ(image->GetMaterial(), shared);
}

TEST_F(FacadeMaterials, ALightSweepKeepsItsMaterial) {
  auto* texture = AddAt<Engine::KitTexture>("texture");
  MVUI::PlayLightSweep(NodeAt("texture"), 1, 2, 3, 0, 4);
  const Material* material = texture->GetMaterial();
  // The second sweep reuses the material. Its angle goes from 0 to 90 degrees, whose sine is the 1
  // in _FlashDirY.
  MVUI::PlayLightSweep(NodeAt("texture"), 1, 2, 3, 90, 4);
  EXPECT_EQ(texture->GetMaterial(), material);
  EXPECT_FLOAT_EQ(material->GetFloat("_FlashDirY"), 1);
}

TEST_F(FacadeMaterials, TheFacadesDifferInWhatTheySort) {
  auto* image = AddAt<Engine::Image>("image");
  auto* panel = AddAt<Engine::KitPanel>("");
  image->SetMaterial(shared);
  MVUI::SetRenderQueue(3100, root);
  MVUINew::SetSortOrder(root, 7);
  // MVUI's queue does not reach the image's material, and MVUINew's order does not reach the kit
  // panel. The next two calls swap the facades, and both values arrive.
  EXPECT_NE(shared->RenderQueue(), 3100);
  EXPECT_EQ(panel->SortingOrder(), 0);
  MVUINew::SetRenderQueue(3200, root);
  MVUI::SetSortOrder(root, 8);
  EXPECT_EQ(shared->RenderQueue(), 3200);
  EXPECT_EQ(panel->SortingOrder(), 8);

  NodeAt("first")->SetActive(false);
  // Two layers for one node raise an error before anything is written, so `second` keeps its 8.
  EXPECT_NE(world.ErrorOf("MVUINew.SetListRenderLayerOrder({3, 4}, {10, 20}, {root}, {'', ''})"), "");
  EXPECT_EQ(second->SortingOrder(), 8);
  world.Run("MVUINew.SetListRenderLayerOrder({3}, {10}, {root}, {''})");
  EXPECT_EQ(world.Run("return MVUINew.GetSortingOrder(root, 'second')"), "11");
  EXPECT_EQ(first->SortingLayerName(), "3");

  auto* canvas = AddAt<Engine::Canvas>("");
  world.Run("MVUINew.SetSortingOrder(root, 'image', 5, 1, 1)");
  EXPECT_EQ(canvas->SortingOrder(), 5);
  // The canvas has 5 by now, but GetSortingOrder does not take it from there and answers 0. A path
  // that does not exist raises an error in the script.
  EXPECT_EQ(MVUINew::GetSortingOrder(root), 0);
  EXPECT_THAT(world.ErrorOf("MVUINew.GetSortingOrder(root, 'x')"), testing::HasSubstr("No node found at path x"));
}

}  // namespace
