/*
 * Runs the game's render pipeline for single frames and compares the recorded commands, as short
 * texts, with the expected sequence. The fixture loads the pipeline, makes one camera and gives
 * scripts a way to request a grabbed backdrop; each test then changes a setting, a camera or an
 * object and records another frame. Blur, cached backdrops, radial blur, shadows and refraction
 * are covered this way. Besides the order of commands, the tests watch that textures are released
 * and that a pass without work records nothing.
 */
#include <gmock/gmock.h>

#include "core/device/PostProcessingManager.h"
#include "engine/content/Resources.h"
#include "engine/device/Application.h"
#include "engine/device/Screen.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/Shader.h"
#include "engine/values/Numbers.h"
#include "support/GameWorld.h"
#include "worldmap/passes/CustomRefractionFeature.h"
#include "worldmap/passes/KawaseGrabPassFeature.h"
#include "worldmap/passes/KawaseMaskCacheManager.h"
#include "worldmap/passes/RadialBlur.h"

using Engine::RenderRecord;
using Engine::RenderTexture;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// One camera, drawn by the game's own pipeline.
class PassesTest : public testing::Test {
 protected:
  PassesTest() {
    GameWorld::UseResourcesOfGame();
    Engine::RenderPipeline::SetCurrent(Engine::Resources::Load<Engine::RenderPipeline>("Main"));
    SetScreen(1080, 1920);
    world.SetGlobal("camera", camera);
    // Each callback appends its id and result to told, so a callback that came twice or with false
    // would show in the text.
    world.Run(
        "told = '' function Grab(id, ...) PostProcessingManager.StartGrabKawasePic({...}, id, "
        "function(id, isDone) told = told .. id .. tostring(isDone) end) end");
  }

  static void SetScreen(int32_t width, int32_t height) {
    Engine::Screen::current.width = width;
    Engine::Screen::current.height = height;
  }
  // The cast to a reference throws std::bad_cast if the feature of that name has another type.
  template <class Feature>
  Feature& Find(std::string_view name) {
    return dynamic_cast<Feature&>(*Engine::RenderPipeline::Current()->RendererOf(*camera)->Find(name));
  }
  static Engine::Texture* Backdrop() { return Engine::ShaderGlobals::Values().GetTexture("_GrabPassTexture"); }

  // The copies, draws and global values of one frame.
  std::vector<std::string> Frame() {
    using Kind = Engine::RenderCommand::Kind;
    // Recording starts before the step so that the list holds this frame alone. Kinds of commands
    // not handled below are left out of the texts, so tests make no claim about them.
    RenderRecord::Begin();
    world.Step();
    std::vector<std::string> steps;
    for (const auto& [command, settings, drawn] : RenderRecord::Entries()) {
      const std::string material = command.material ? " by " + command.material->Name() : "";
      if (command.kind == Kind::Copy) {
        steps.push_back("copy " + Engine::ToText(command.size.width) + "x" + Engine::ToText(command.size.height) +
                        material);
      }
      if (command.kind == Kind::SetGlobalFloat) steps.push_back(command.Name() + " " + Engine::ToText(command.value.x));
      if (command.kind == Kind::SetGlobalTexture) steps.push_back(command.Name());
      for (const auto& renderer : drawn) steps.push_back("draw " + renderer->GetNode().Name() + material);
    }
    return steps;
  }

  // The object stands ten units along z from the camera, within its view, so only layer and shader
  // decide whether a pass draws it.
  void AddObject(const char* name, int layer, Engine::Shader* shader) {
    auto* renderer = world.Make(name)->Add<Engine::MeshRenderer>();
    renderer->GetNode().SetLayer(layer);
    renderer->GetNode().SetPosition({0, 0, 10});
    renderer->SetSharedMaterial(Engine::New<Engine::Material>(shader));
  }

  // The world is declared first because the camera is made in it; members are initialised in this
  // order and destroyed in reverse.
  GameWorld world;
  Engine::Camera* camera = world.Make("camera")->Add<Engine::Camera>();
};

}  // namespace

TEST_F(PassesTest, AGrabBlursOnceWithGrowingOffsets) {
  const std::string copy = "copy 270x480 by KawaseGrabBlur";
  auto& feature = Find<KawaseGrabPassFeature>("KawaseGrab");
  const auto grab = [&](int32_t passes) {
    feature.m_Setting.blurPasses = passes;
    // The feature is created again after the setting changes, before the next grab is requested.
    feature.Create();
    world.Run("Grab(7, camera)");
    return Frame();
  };
  EXPECT_THAT(Frame(), IsEmpty());
  // The copies are a quarter of the screen: 1080 / 4 by 1920 / 4. The last offset is the number of
  // passes less a half, here 2.5, and the one before is 1.5.
  EXPECT_THAT(grab(3), ElementsAre(copy, "_offset 1.5", copy, "_offset 2.5", copy, "_GrabPassTexture"));
  EXPECT_EQ(world.Run("return told"), "7true");
  // A request is served once; the next frame is empty until there is another.
  EXPECT_THAT(Frame(), IsEmpty());
  EXPECT_THAT(grab(2), ElementsAre(copy, "_offset 1.5", copy, "_GrabPassTexture"));
  // Even one pass needs two copies, the first to fetch the picture and the last to fill the final
  // texture.
  EXPECT_THAT(grab(1), ElementsAre(copy, "_offset 0.5", copy, "_GrabPassTexture"));
  // Three grabs with newly created features leave one texture, so earlier ones have been released.
  EXPECT_EQ(World::CountOf<RenderTexture>(), 1);
  EXPECT_EQ(Backdrop()->Name(), "_FinalGrabTexture");
  EXPECT_THAT(world.log.Texts(), IsEmpty());
}

TEST_F(PassesTest, OnlyTheFirstNamedGameCameraGrabs) {
  // The three others fail for different reasons: the first is not named in the request, the second
  // is a scene view, and the third has a higher depth than the main camera. The order of names in
  // the request does not matter.
  for (const int depth : {-2, -1, 1}) {
    auto* other = world.Make("other")->Add<Engine::Camera>();
    other->depth = static_cast<float>(depth);
    other->rectangle = {0, 0, 0.5f, 0.5f};
    if (depth == -1) other->kind = Engine::CameraKind::SceneView;
    if (depth != -2) world.SetGlobal(depth == 1 ? "later" : "sceneView", other);
  }
  SetScreen(24, 3);
  world.Run("Grab(1, later, sceneView, camera)");
  EXPECT_THAT(Frame(), testing::Contains("_GrabPassTexture").Times(1));
  // A quarter of 24 is 6; a camera with half the screen would give 3. A quarter of 3 rounds down
  // to 0 and is raised to 1.
  EXPECT_EQ(Backdrop()->Width(), 6);
  EXPECT_EQ(Backdrop()->Height(), 1);
}

TEST_F(PassesTest, ABackdropIsCachedByViewOnceThereIsOne) {
  SetScreen(2, 2);
  auto* cache = world.Make("cache")->Add<KawaseMaskCacheManager>();
  // There is no backdrop to copy yet, so the request stays open over both steps and is met after
  // the grab.
  PostProcessingManager::StartCacheKawasePic("Shop");
  world.Step(2);
  EXPECT_TRUE(PostProcessingManager::NeedCache);
  world.Run("Grab(1, camera)");
  world.Step(2);
  EXPECT_FALSE(PostProcessingManager::NeedCache);
  const Engine::Ref<RenderTexture> shop = cache->m_RTCache["Shop"];
  // Cached pictures have a fixed size, whatever the screen measures.
  EXPECT_EQ(shop->Size(), (Engine::RenderTextureSize{480, 270}));

  // A view without a cached picture gets the latest grab.
  cache->SetCurMask("Mail");
  EXPECT_EQ(Backdrop()->Name(), "_FinalGrabTexture");
  // Caching the same view again refills its texture, so the reference taken above still matches.
  PostProcessingManager::StartCacheKawasePic("Shop");
  world.Step();
  cache->SetCurMask("Shop");
  EXPECT_EQ(Backdrop(), shop.Get());
  // The cache owns its textures and frees them when it is destroyed.
  Engine::DestroyNow(cache);
  EXPECT_FALSE(shop);
}

TEST_F(PassesTest, TheRadialBlurFollowsItsControlAlsoTheSecondTime) {
  auto* control = world.Make("control")->Add<RadialBlurControl>();
  // Control and feature share one material; that is how the control's values reach the pass.
  Engine::Material* material = control->radialBlurMaterial =
      Find<RadialBlurFeature>("RadialBlur").setting.radialBlurMaterial;
  // The second round shows that disabling resets the switch and forgets the written values:
  // otherwise the first frame would not be empty, or the unchanged radius 0.25 would not be
  // written again.
  for (int round = 0; round < 2; ++round) {
    control->SetEnabled(true);
    EXPECT_THAT(Frame(), IsEmpty());
    control->radialBlurEffectOn = true;
    control->radialBlurRadius = 0.25f;
    material->SetFloat("_RadialCenter_X", 0.9f);
    EXPECT_THAT(Frame(), ElementsAre("copy 270x480", "copy 1080x1920 by RadialBlur"));
    EXPECT_EQ(material->GetFloat("_BlurRadius"), 0.25f);
    EXPECT_EQ(material->GetFloat("_RadialCenter_X"), 0.9f);  // unchanged values are not written
    EXPECT_EQ(RenderTexture::TemporaryCount(), 0);
    control->SetEnabled(false);
    EXPECT_THAT(Frame(), IsEmpty());
    EXPECT_EQ(material->GetFloat("_BlurRadius"), 0);
  }
}

TEST_F(PassesTest, ShadowsNeedTheirSwitchButNotInAPreview) {
  AddObject("hero", 0, Engine::Shader::Find("NewP/Character_ShowSpec"));
  AddObject("wall", 0, Engine::Shader::Find("City/Solid"));
  EXPECT_THAT(Frame(), IsEmpty());
  Engine::Application::current.isPlaying = false;
  EXPECT_THAT(Frame(), ElementsAre("draw hero"));
  // The assignment runs from right to left and sets both flags, so the game plays with the shadow
  // switch on.
  Engine::Application::current.isPlaying = PostProcessingManager::OpenPlannrShadow = true;
  EXPECT_THAT(Frame(), ElementsAre("draw hero"));
}

TEST_F(PassesTest, RefractionDrawsItsObjectsOverACopyForCamerasOfItsLayer) {
  Engine::Shader* haze = Engine::Shader::Find("Eff/HeatHaze");
  AddObject("haze", 4, haze);
  AddObject("other layer", 0, haze);
  AddObject("other pass", 4, Engine::Shader::Find("ScreenDarken"));
  // The camera and one object share layer 0 here, yet nothing is drawn: the camera has to be on
  // the layer of the feature.
  EXPECT_THAT(Frame(), IsEmpty());
  camera->GetNode().SetLayer(4);
  // The copy comes first, as the objects are drawn over it and their shader reads the scene behind
  // them from it.
  EXPECT_THAT(Frame(), ElementsAre("copy 1080x1920", "_RefrationTex", "draw haze by Refraction"));
  EXPECT_EQ(World::CountOf<RenderTexture>(), 0);
  // Without its material the whole pass is skipped, including the copy.
  Find<CustomRefractionFeature>("Refraction").setting.mymat = nullptr;
  EXPECT_THAT(Frame(), IsEmpty());
}
