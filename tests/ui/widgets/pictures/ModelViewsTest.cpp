/*
 * Checks how scene nodes are drawn into textures that UI images show. The fixture builds model
 * nodes, and the tests follow them from their place in the world through a camera and its render
 * target to the image, then through hiding, reopening and destroying the view. Texture counts
 * serve as the leak check: a target that was not given back leaves a count above zero. Two smaller
 * subjects follow, a grab that makes the UI camera render inside another camera, and particle
 * effects that become canvas graphics.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/device/PostProcessingManager.h"
#include "engine/canvas/Image.h"
#include "engine/device/Screen.h"
#include "engine/media/ParticleGraphic.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/pictures/MVModelManager.h"
#include "ui/widgets/pictures/MVUISceneToImage.h"
#include "ui/widgets/pictures/ModelRenderController.h"
#include "ui/widgets/pictures/SetImg.h"
#include "ui/widgets/pictures/UpdateCamera.h"

namespace {

using Engine::Camera;
using Engine::Node;
using Engine::Vector3;

class ModelViews : public testing::Test {
 protected:
  // A box of 2 by 4 by 1 that stands on its node.
  ModelRenderController* ShowModel() {
    Node* model = world.Make("hero", world.Make("model_root", world.Make("panel")));
    auto* mesh = Engine::New<Engine::Mesh>();
    // Centre first, then half sizes: y runs from 2 - 2 = 0 to 2 + 2 = 4.
    mesh->SetBounds({{0, 2, 0}, {1, 2, 0.5f}});
    world.Make("body", model)->Add<Engine::MeshRenderer>()->SetMesh(mesh);
    return model->Add<ModelRenderController>();
  }
  static float PlaceOf(const ModelRenderController* view) { return view->GetNode().LocalPosition().x; }

  GameWorld world;
};

// The first model is placed at 3000, and the middle of its box lies 2 above the node, hence a
// camera at (3000, 3002). The distance of 4.9641 is 2 / tan 30° = 3.4641, where a half height of 2
// just fills a view of 60 degrees, plus 1.5.
TEST_F(ModelViews, CameraStandsWhereTheWholeModelFits) {
  ModelRenderController* view = ShowModel();
  Node& model = view->GetNode();
  const Camera& camera = *model.GetBelow<Camera>();
  const Vector3 place = camera.GetNode().Position();
  EXPECT_EQ(Engine::Vector2(place), (Engine::Vector2{3000, 3002}));
  EXPECT_NEAR(place.z, -4.9641, 1e-4);
  EXPECT_TRUE(camera.Shows(model.Child(0)->Layer()) && !camera.Shows(0));
  EXPECT_TRUE(camera.clear == Engine::CameraClear::Colour && camera.background.a == 0) << "a moving model would smear";

  Node* image = model.Root()->Find("modelRenderTexture");
  EXPECT_EQ(image->Get<Engine::RawImage>()->GetTexture(), camera.Target());
  EXPECT_EQ(image->Rect()->Size(), (Engine::Vector2{1000, 1000}));
  // The argument is not the final width in pixels: after a request for 512 the target is 2048
  // wide.
  view->SetRenderTextureSize(512, 512);
  EXPECT_EQ(camera.Target()->Width(), 2048);
  EXPECT_EQ(camera.Target()->Name(), "Renderhero");

  // Another Init on a running view must not leave a second target behind, so the count below stays
  // 1. The offset of 1 brings the camera 2 units nearer, from -4.9641 to -2.9641.
  view->Init();
  view->SetCameraOffset(1);
  EXPECT_NEAR(camera.GetNode().Position().z, -2.9641, 1e-4);
  EXPECT_EQ(World::CountOf<Engine::RenderTexture>(), 1);
  EXPECT_TRUE(view->CheckModelInCamera());
  // The first box is about 1000 away but straight ahead. The second is 100 units to the side at a
  // depth of about 13, well outside the view.
  EXPECT_TRUE(view->CheckBoundIsInCamera({{3000, 3000, 1000}, {1, 1, 50}}));
  EXPECT_FALSE(view->CheckBoundIsInCamera({{2900, 3000, 10}, {1, 1, 1}}));
  Engine::DestroyNow(view);
  EXPECT_EQ(World::CountOf<Engine::RenderTexture>(), 0);
}

// Places are 3000 apart, and a hidden model keeps its own: with the first one inactive, the third
// goes to 9000. Only destroying a model frees its place, which the next one then takes.
TEST_F(ModelViews, NoTwoLivingModelsShareAPlace) {
  ModelRenderController *first = ShowModel(), *second = ShowModel();
  first->GetNode().SetActive(false);
  EXPECT_EQ(PlaceOf(ShowModel()), 9000);
  first->GetNode().SetActive(true);
  EXPECT_EQ(std::pair(PlaceOf(first), PlaceOf(second)), std::pair(3000.0f, 6000.0f));
  Engine::DestroyNow(first);
  // A node that was not registered must not lower the count; two of the three models are still
  // alive here.
  MVModelManager::UnRegisterModel(world.Make("stranger"));
  EXPECT_EQ(MVModelManager::model_count(), 2);
  EXPECT_EQ(PlaceOf(ShowModel()), 3000);

  // Without a renderer there is nothing to measure, so the bounds collapse onto the node's own
  // position.
  Node* empty = world.Make("empty");
  empty->SetPosition({1, 2, 3});
  EXPECT_EQ(ModelRenderController::GetBounds(*empty).centre, Vector3(1, 2, 3));
}

TEST_F(ModelViews, SceneViewHoldsItsTextureOnlyWhileItIsSeen) {
  world.UseResourcesOfGame();
  Engine::Screen::current = {.width = 2340, .height = 1080};
  Node *scene = world.Make("scene"), *picture = world.Make("picture");
  auto* view = scene->Add<MVUISceneToImage>();
  // Layer numbers wrap at 32: 33 becomes 1, and 1 << 1 gives the mask 2.
  Camera* camera = view->RenderToImageAtLayer(*scene, *picture, 33, true);
  const auto* image = picture->Get<Engine::RawImage>();
  EXPECT_EQ(camera->cullingMask, 2);
  EXPECT_EQ(std::pair(camera->Target()->Width(), camera->Target()->Height()), std::pair(2340, 1080));
  EXPECT_EQ(picture->Rect()->Size(), MVUIManager::root()->Rect()->Size());
  EXPECT_EQ(image->GetMaterial()->Name(), "UI_RTRender");

  // Closing returns the temporary texture. Opening must give the image and the camera the same new
  // one, or the picture would show something that nobody draws.
  view->OnWindowClose();
  EXPECT_EQ(Engine::RenderTexture::TemporaryCount(), 0);
  view->OnWindowOpen(false);
  EXPECT_TRUE(image->GetTexture() && image->GetTexture() == camera->Target());

  auto* other = world.Make("other")->Add<Camera>();
  // Another camera takes over the same picture. Hiding and showing the scene has to restore this
  // latest camera, not the first.
  view->RenderSceneToImage(*other, *picture);
  scene->SetActive(false);
  scene->SetActive(true);
  EXPECT_EQ(other->Target()->Name(), "Renderother");
  Engine::DestroyNow(scene);
  EXPECT_EQ(Engine::RenderTexture::TemporaryCount(), 0);
  EXPECT_FALSE(image->IsEnabled());
}

// A camera without a target draws straight to the screen. Once the temporary textures are
// returned, both cameras must therefore still hold some target, while hidden and also after the
// view is destroyed.
TEST_F(ModelViews, CamerasOfAHiddenSceneViewStayOffTheScreen) {
  world.UseResourcesOfGame();
  Node *scene = world.Make("scene"), *picture = world.Make("picture");
  auto* view = scene->Add<MVUISceneToImage>();
  Camera *first = world.Make("first")->Add<Camera>(), *second = world.Make("second")->Add<Camera>();
  view->RenderSceneToImage(*first, *picture);
  view->RenderSceneToImage(*second, *picture);
  scene->SetActive(false);
  EXPECT_EQ(Engine::RenderTexture::TemporaryCount(), 0);
  EXPECT_TRUE(first->Target() && second->Target());

  scene->SetActive(true);
  EXPECT_EQ(second->Target(), picture->Get<Engine::RawImage>()->GetTexture());
  Engine::DestroyNow(scene);
  EXPECT_TRUE(first->Target() && second->Target());
}

// Counts finished renderings of the camera on its node, which shows when that camera renders more
// than once in a frame.
class CountedRendering : public Engine::Component, public Engine::CameraListener {
 public:
  void OnCameraRendered(Camera&) override { ++count; }
  int count = 0;
};

// With the grab on, one step renders the UI camera twice, once inside the scene camera and once by
// itself. With it off, the next step adds a single rendering, 2 + 1 = 3.
TEST_F(ModelViews, UiCameraRendersInsideTheOthersWhileTheGrabIsOn) {
  world.Make("scene")->Add<Camera>();
  Node& ui = world.Make("ui")->Add<Camera>()->GetNode();
  const auto* rendered = ui.Add<CountedRendering>();
  auto* grab = ui.Add<UpdateCamera>();
  world.Step();
  EXPECT_TRUE(PostProcessingManager::OpenKawaseGrab);
  EXPECT_EQ(rendered->count, 2);
  grab->SetEnabled(false);
  world.Step();
  EXPECT_FALSE(PostProcessingManager::OpenKawaseGrab);
  EXPECT_EQ(rendered->count, 3);

  grab->SetEnabled(true);
  // A second requester keeps the shared flag up after the component lets go. Its request is
  // withdrawn at the end with the same number 1.
  PostProcessingManager::StartGrabKawasePic({ui.Get<Camera>()}, 1, {});
  grab->SetEnabled(false);
  EXPECT_TRUE(PostProcessingManager::OpenKawaseGrab) << "somebody else still waits";
  PostProcessingManager::StopGrabKawasePic(1);
}

TEST_F(ModelViews, ParticlesJoinTheCanvasOnce) {
  Node* effect = world.Make("effect");
  Node* sparks = world.Make("sparks", effect);
  sparks->Add<Engine::ParticleSystem>();
  // Adds the renderer only if the particle system did not bring one, so the test holds either way.
  if (!sparks->Get<Engine::ParticleRenderer>()) sparks->Add<Engine::ParticleRenderer>();
  // The child is converted first, then twice more through its parent; repeated calls must find the
  // existing picture instead of adding another.
  Widgets::RenderParticleAsUI(*sparks);
  Widgets::RenderParticleAsUI(*effect);
  Widgets::RenderParticleAsUI(*effect);
  EXPECT_EQ(effect->GetAllBelow<Engine::ParticlePicture>().size(), 1u);

  // A node that already has a graphic comes back unchanged with one message. As the log holds
  // nothing else, the three calls above were silent.
  Node& image = world.Make("image")->Add<Engine::Image>()->GetNode();
  EXPECT_EQ(Widgets::RenderParticleAsUI(image), &image);
  EXPECT_THAT(world.log.Texts(), testing::ElementsAre(testing::HasSubstr("duplicated graphic")));
}

}  // namespace
