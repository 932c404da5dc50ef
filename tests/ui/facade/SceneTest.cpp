/*
 * Checks what the MVUI and MVUINew scene helpers do to animators, particles, models, cameras and
 * fog, calling them from C++ and through script text. The tests build nodes under `root`, call a
 * helper, let frames pass with `world.Step` where time matters, and read the components back.
 * Several make the same call through both classes, because the two differ in signs, logging or
 * what they bind. `TakeErrors` empties the log it returns, so an expected list holds just the
 * errors since the last look.
 */
#include "FacadeWorld.h"
#include "assets/resources/ResMgr.h"
#include "core/device/DeviceManager.h"
#include "engine/animation/AnimatorController.h"
#include "engine/canvas/Image.h"
#include "engine/content/Resources.h"
#include "engine/kit/KitPicture.h"
#include "engine/media/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/facade/scene/Animators.h"
#include "ui/facade/scene/Atmosphere.h"
#include "ui/facade/scene/LoadingIndicator.h"
#include "ui/facade/scene/Models.h"
#include "ui/facade/scene/Particles.h"
#include "ui/facade/scene/RayCasts.h"
#include "ui/facade/scene/RenderToImage.h"
#include "ui/facade/scene/ScreenMapping.h"
#include "ui/root/TouchCamera.h"
#include "ui/widgets/pictures/ModelRenderController.h"
#include "ui/widgets/pointer/MVUIEvent.h"

namespace {

using Engine::BoxCollider;
using Engine::Camera;
using Engine::Node;
using Engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

// Compares by distance, because positions that went through cameras and rays carry rounding errors
// that an exact comparison would reject.
MATCHER_P(IsNear, expected, "") {
  return Vector3::Distance(arg, expected) < 0.01f;
}

class FacadeScene : public FacadeWorld {
 protected:
  // GoogleTest builds the fixture anew for each test, so this runs before each test body.
  FacadeScene() { ResMgr::StaticInit(); }

  // On the screen of 1280 by 720 one world unit is `pixelsPerUnit` pixels, and the origin is in the middle.
  Camera& FlatCamera(std::string_view name, float pixelsPerUnit) {
    auto* camera = AddAt<Camera>(name);
    camera->isOrthographic = true;
    // The orthographic size is half of the height seen, and 360 is half of the 720 pixels. At 10
    // pixels per unit it is 36, so 72 units fill the screen.
    camera->orthographicSize = 360 / pixelsPerUnit;
    // Moved back from the plane z = 0, so that nodes standing there are in front of the camera.
    camera->GetNode().SetPosition({0, 0, -10});
    world.SetGlobal(std::string(name), camera);
    return *camera;
  }
};

TEST_F(FacadeScene, AnimatorsFireParametersOrPlayStatesAndTellTheirEnd) {
  // The states `attack` and `rest` share one clip of 2 seconds, so a difference in their progress
  // below comes from their speed and not from their length.
  world.Write("resources/3dui/high/controller/hero.controller", R"(
    <AnimatorController>
      <AnimationClip name="attack" length="2"><events><Event time="1" method="Old"/></events></AnimationClip>
      <parameters>
        <Parameter name="go" kind="Trigger"/><Parameter name="attack_speed" kind="Float" value="2"/>
        <Parameter name=" mood " kind="Int"/>
      </parameters>
      <layers><Layer name="Base Layer">
        <states><State name="idle"/><State name="attack" clip="attack"/><State name="rest" clip="attack"/></states>
      </Layer></layers>
    </AnimatorController>)");
  Engine::Resources::SetFolder(world.folder / "resources");
  root->SetName("Hero_uiwindow");
  auto* animator = AddAt<Engine::Animator>("body");
  // The animator has no controller yet, so there is neither a parameter to fire nor a state to
  // play, and the result is 0.
  EXPECT_EQ(MVUI::SetAnimatorTriggerInChildren("go", root), 0);
  MVUI::SetAnimatorNormalizedTime(0, root, NodeAt("empty")->Name());
  EXPECT_THAT(TakeErrors(), ElementsAre("[MVUI Error]:GetComponent Animator nullHero_uiwindow",
                                        "[MVUI Error]:Get Animator Component Nullempty/empty"));

  // The parameter is declared with spaces around its name, yet the script's plain `mood` must
  // reach it.
  world.Run("MVUINew.SetAnimatorInChildren('hero', root) MVUINew.SetAnimatorInteger('mood', 3, root, 'body')");
  EXPECT_EQ(animator->GetInt(" mood "), 3);
  EXPECT_EQ(MVUINew::SetAnimatorTrigger(" go ", root, "body"), 0);
  EXPECT_TRUE(animator->GetBool("go"));
  EXPECT_EQ(MVUI::SetAnimatorTriggerWithAnimator(animator, " attack"), 0);

  world.Run("MVAnimatorEvent.SetAnimCallback(function(key, name) heard = key .. ' ' .. name end)");
  // Playing a state returns its running time: 2 seconds of clip at an `attack_speed` of 2 make 1.
  EXPECT_EQ(world.Run("return MVUINew.SetAnimatorTrigger('attack', root, 'body', 1)"), "1");
  world.Run("MVUINew.SetAnimatorUpdate(0, root) MVUINew.SetAnimationProgress(0.5, true, root)");
  // At double speed a quarter of a second is 0.5 of the clip's 2 seconds, so the progress goes
  // from 0.5 to 0.75.
  world.Step(1, 0.25);
  EXPECT_TRUE(MVUINew::GetAnimatorStateInfo(root, "body", "attack"));
  EXPECT_NEAR(animator->CurrentState().normalizedTime, 0.75, 1e-3);
  // Another half second takes the progress to 1.25, past the end, so the callback must have been
  // called by now.
  world.Step(2, 0.25);
  EXPECT_EQ(world.Run("return heard"), "Hero:action_anim_event hero");

  MVUINew::ReplayAllEffect(root);
  world.Step(1, 0.25);
  EXPECT_NEAR(animator->CurrentState().normalizedTime, 0.25, 1e-3);
  animator->Play("rest");
  // `rest` runs at normal speed. The replay must wind these two steps back, since one step alone
  // gives 0.25 / 2 = 0.125.
  world.Step(2, 0.25);
  MVUINew::ReplayAllAnimation(root);
  world.Step(1, 0.25);
  EXPECT_NEAR(animator->CurrentState().normalizedTime, 0.125, 1e-3) << "a state that isn't named like its clip";
  // A speed of 0 must not be divided by; the plain clip length of 2 comes back instead.
  animator->SetFloat("attack_speed", 0);
  EXPECT_EQ(MVUI::SetAnimatorTrigger("attack", root, "body"), 2);
}

TEST_F(FacadeScene, EachParticleSystemSeeksByItsOwnDuration) {
  auto *outer = AddAt<Engine::ParticleSystem>("outer"), *inner = AddAt<Engine::ParticleSystem>("outer/inner");
  outer->duration = 4;
  outer->startDelay = 3;
  inner->duration = 1;
  // Half of 4 seconds is 2 and half of 1 second is 0.5. The outer start delay of 3 doesn't enter
  // the sum.
  MVUINew::SetParticleProgress(0.5f, root);
  EXPECT_FLOAT_EQ(outer->Time(), 2);
  EXPECT_FLOAT_EQ(inner->Time(), 0.5f);
  EXPECT_TRUE(outer->IsPlaying());
  MVUINew::ReplayAllParticle(root);
  EXPECT_EQ(inner->Time(), 0);
}

TEST_F(FacadeScene, AModelIsFittedBetweenMarkersBehindOrBeforeTheWindow) {
  Node *model = NodeAt("model"), *left = NodeAt("left"), *right = NodeAt("right"), *cover = NodeAt("cover");
  right->SetLocalPosition({1764, -10, 0});
  // The model is measured by its collider, so without one the call logs an error.
  MVUI::AdjustModel(model, left, right, {cover});
  EXPECT_THAT(TakeErrors(), ElementsAre("[MVUI Error]:GetComponent Collider null"));

  model->Add<BoxCollider>();
  auto* sparks = AddAt<Engine::ParticleSystem>("model/sparks");
  auto* renderer = sparks->GetNode().GetOrAdd<Engine::ParticleRenderer>();
  // This form puts the model at z 1500 and the cover at 3000, and logs its measures. The MVUI form
  // below uses the same distances with a negative sign and logs nothing.
  MVUINew::AdjustModel(model, left, right, {cover});
  EXPECT_NEAR(model->LocalScale().y, 1200, 0.01);
  EXPECT_NEAR(sparks->startSize.constant, 1200, 0.01);
  EXPECT_EQ(renderer->SortingOrder(), 1000);
  EXPECT_EQ(model->LocalPosition().z, 1500);
  EXPECT_EQ(cover->LocalPosition().z, 3000);
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::StartsWith("bottom_right: "), "width: 1764 height: 10"));

  // Back to unit scale, so that the second fit starts from the same size as the first.
  model->SetLocalScale({1, 1, 1});
  MVUI::AdjustModel(model, left, right, {cover});
  EXPECT_EQ(model->LocalPosition().z, -1500);
  EXPECT_EQ(cover->LocalPosition().z, -3000);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(FacadeScene, OnlyScriptsBindTheDragsOfATurnableModel) {
  Node *area = NodeAt("area"), *model = NodeAt("model");
  area->MakeRect();
  MVUI::SetCanRotate(area, model);
  EXPECT_EQ(area->Get<ModelController>(), nullptr);
  area->Add<BoxCollider>();
  // Even with a collider this form binds no drag events; the MVUIEvent appears when the MVUINew
  // form runs.
  MVUI::SetCanRotate(area, model);
  EXPECT_EQ(area->Get<MVUIEvent>(), nullptr);

  MVUINew::SetCanRotate(area, model);
  world.Step(1, 0.1);
  // The sign turns round: a drag of 30 to the left becomes +30 degrees about the y axis.
  area->Get<MVUIEvent>()->onDrag(area, {-30, 0});
  EXPECT_NEAR(model->LocalEuler().y, 30, 0.01);
  EXPECT_EQ(model->ChildCount(), 1);
}

TEST_F(FacadeScene, AModelHasOneControllerForEachImage) {
  root->SetName("Hero_uiwindow");
  root->SetPosition({5, 6, 0});
  NodeAt("page/other");
  NodeAt("page")->SetLocalPosition({100, 0, 0});
  Node* holder = MVUINew::CreateRenderTextureRoot("holder", root, "page", 0);
  // The name decides: an existing holder is returned, whatever the last argument says.
  EXPECT_EQ(MVUINew::CreateRenderTextureRoot("holder", root, "page", 99), holder);
  EXPECT_EQ(holder->SiblingIndex(), 1);
  // The holder stands on the root at (5, 6, 0), without the 100 by which `page` is shifted.
  EXPECT_EQ(holder->Position(), root->Position());

  Node* model = NodeAt("stage/model");
  // There is no RawImage to draw on yet, so the call returns null and must leave no controller
  // behind on the model.
  EXPECT_EQ(MVUINew::RenderModelToImage(model, holder), nullptr);
  EXPECT_THAT(model->GetAll<ModelRenderController>(), IsEmpty());
  const auto* image = holder->Add<Engine::RawImage>();
  EXPECT_EQ(MVUINew::RenderModelToImage(model, holder), holder);
  // Repeating the call for the same image must reuse its controller, or each call would add one
  // more camera.
  EXPECT_EQ(MVUINew::RenderModelToImage(model, holder), holder);
  EXPECT_EQ(model->GetAll<ModelRenderController>().size(), 1u);
  EXPECT_NE(image->GetTexture(), nullptr);
  EXPECT_FALSE(root->Find("modelRenderTexture")) << "the model would be seen twice";

  const auto* second = AddAt<Engine::RawImage>("second");
  MVUINew::RenderModelToImage(model, NodeAt("second"));
  // Going back to the first image finds its controller again, so there are two cameras with one
  // texture each, and not three.
  MVUINew::RenderModelToImage(model, holder);
  std::vector<const Engine::Texture*> drawn;
  for (const Camera* camera : model->GetAllBelow<Camera>()) drawn.push_back(camera->Target());
  EXPECT_THAT(drawn, ElementsAre(image->GetTexture(), second->GetTexture()));
  // Removing one controller must leave the camera of the other one running.
  Engine::DestroyNow(model->GetAll<ModelRenderController>().back());
  EXPECT_TRUE(model->GetBelow<Camera>()->IsEnabled());

  NodeAt("right")->SetLocalPosition({300.5f, -100, 0});
  // With two markers the holder is stretched between them. Its size is in whole units, 300.5
  // becoming 300, while its middle stays exact at 300.5 / 2 = 150.25.
  EXPECT_EQ(MVUINew::RenderModelToImage(model, NodeAt("left"), NodeAt("right")), holder);
  EXPECT_EQ(holder->Rect()->Size(), Engine::Vector2(300, 100));
  EXPECT_THAT(holder->LocalPosition(), IsNear(Vector3(150.25f, -50, 0)));
}

TEST_F(FacadeScene, ALoadingIndicatorReplacesTheEarlierOne) {
  NodeAt("icon")->MakeRect().SetSize({10, 50});
  AddAt<Engine::KitSprite>("icon")->SetDepth(4);
  root->SetLayer(5);
  // The Ref turns empty when its node is destroyed, which is how the replacement is seen below; a
  // raw pointer would dangle.
  const Engine::Ref<Node> earlier = MVUINew::LoadWeakLoad(root, {1, 2, 0}, "icon");
  ASSERT_TRUE(earlier);
  EXPECT_EQ(earlier->LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
  EXPECT_EQ(earlier->Layer(), 5);

  // Given the icon itself, the indicator becomes its sibling under `root` and is drawn one above
  // the icon's depth of 4.
  const Node* indicator = MVUI::LoadWeakLoad(NodeAt("icon"), {});
  EXPECT_FALSE(earlier);
  EXPECT_EQ(indicator->Parent(), root);
  EXPECT_EQ(indicator->GetBelow<Engine::KitWidget>()->Depth(), 5);
  EXPECT_EQ(MVUINew::LoadWeakLoad(root, {}), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("LoadWeakLoad error: no rectTransform found: "));
}

TEST_F(FacadeScene, HitsComeInABufferOfSix) {
  FlatCamera("camera", 1);
  for (int index = 0; index < 9; ++index) AddAt<BoxCollider>("box" + std::to_string(index));
  // The result joins four parts: 6 hits out of 9 boxes, 0 misses in the corner, `box5` as the
  // sixth entry since the buffer counts from 0, and 9 from the list without a limit.
  EXPECT_EQ(world.Run(R"(
    local middle = Engine.Vector3(640, 360, 0)
    local buffer, hits = MVUINew.GetRaycastHitListNonAlloc(camera, middle)
    local _, misses = MVUINew.GetRaycastHitListNonAlloc(camera, Engine.Vector3(0, 0, 0))
    return hits .. misses .. buffer[5].node.name .. #MVUINew.GetRaycastHitList(camera, middle))"),
            "60box59");
}

TEST_F(FacadeScene, ADraggedCameraFollowsTheGroundAndStaysWhenARayMisses) {
  Camera& camera = FlatCamera("camera", 10);
  Node& node = camera.GetNode();
  node.SetLocalPosition({0, 100, -100});
  node.SetLocalEuler({45, 0, 0});
  // The ground reaches 20 units to each side of the origin, at which the camera looks down by 45
  // degrees.
  AddAt<BoxCollider>("ground")->SetSize({40, 0.001f, 40});
  EXPECT_EQ(MVUINew::UpdateSceneCameraPosition(&node), Vector3());

  auto* touches = node.Add<TouchCamera>();
  touches->lastTouchPosition = {640, 360};
  // 100 pixels are 10 units. The ground has to stay under the finger, so the camera moves the
  // other way, to x = -10.
  touches->curTouchPosition = {740, 360};
  EXPECT_THAT(MVUINew::UpdateSceneCameraPosition(&node), IsNear(Vector3(-10, 100, -100)));
  // 560 pixels from the middle are 56 units, far beyond the ground's edge at 20, so this ray hits
  // nothing and the position is kept.
  touches->lastTouchPosition = {1200, 360};
  EXPECT_EQ(MVUI::UpdateSceneCameraPosition(&node), node.LocalPosition());
}

TEST_F(FacadeScene, OnlyScriptsCoverRectanglesAndStartFromABoxOfOne) {
  Camera &ui = FlatCamera("ui", 1), &scene = FlatCamera("scene", 10);
  Node *slot = NodeAt("slot"), *model = NodeAt("model");
  slot->MakeRect().SetSize({200, 100});
  slot->SetPosition({100, 50, 0});
  model->SetLocalPosition({0, 0, 3});
  // 200 by 100 pixels are 20 by 10 units for the scene camera. The middle goes to (10, 5), the
  // offset adds 1 to x, and the model keeps its own z of 3.
  EXPECT_EQ(world.Run(R"(
    local box, width, height =
        MVUINew.SetEqualScreenView(ui, root:Find("slot"), scene, root:Find("model"), Engine.Vector2(1, 0))
    return string.format("%.2f %.2f", width, height))"),
            "20.00 10.00");
  EXPECT_THAT(model->LocalPosition(), IsNear(Vector3(11, 5, 3)));
  EXPECT_THAT(MVUI::SetEqualScreenView(ui, *slot, scene, *model, {}).Size(), IsNear(Vector3(0, 0, 3)));

  scene.isOrthographic = false;
  float width = 0, height = 0;
  // A node without a rectangle has no extent, so the width left is that of the starting box: 1
  // here, 0 in the MVUI form.
  MVUINew::SetEqualScreenView(scene, *NodeAt("point"), ui, *model, {}, width, height);
  EXPECT_NEAR(width, 1, 0.01);
  EXPECT_NEAR(MVUI::SetEqualScreenView(scene, *NodeAt("point"), ui, *model, {}).Size().x, 0, 0.01);
}

TEST_F(FacadeScene, UiFollowsThingsInTheScene) {
  Camera &ui = FlatCamera("ui", 1), &scene = FlatCamera("scene", 205);
  Node *unit = NodeAt("unit"), *avatar = NodeAt("avatar"), *line = NodeAt("line"), *follower = NodeAt("follower");
  line->MakeRect();
  // The avatar ends 20.5 below the unit's point, so the line points straight down at 270 degrees
  // and its length is a whole 20.
  MVUINew::UpdateBattleAvatarPosition(*unit, {0, 5, 0}, *avatar, *line, scene, ui);
  EXPECT_THAT(avatar->Position(), IsNear(Vector3(0, -20.5f, 0)));
  EXPECT_NEAR(line->Euler().z, 270, 0.1);
  EXPECT_EQ(line->Rect()->Size(), Engine::Vector2(20, 4));

  unit->SetPosition({1, 0, 7});
  // One unit is 205 pixels for the scene camera, hence x = 205. The z comes from the argument 2,
  // not from the unit's 7.
  world.Run("MVUINew.UIFollowTarget(root:Find('avatar'), root:Find('unit'), 2, ui, scene)");
  EXPECT_THAT(avatar->Position(), IsNear(Vector3(205, 0, 2)));
  // Two nodes with one offset don't match, which is an error of the caller and throws.
  EXPECT_THROW(MVUINew::UpdateObjectsScreenPos({avatar, line}, {{0, 50}}, unit, scene, ui, follower),
               Engine::ArgumentError);
  // A missing target is logged and not thrown, though three nodes come without offsets, and
  // nothing is moved.
  MVUINew::UpdateObjectsScreenPos({avatar, line, line}, {}, nullptr, scene, ui, follower, follower);
  EXPECT_THAT(TakeErrors(), ElementsAre("Error!!!, Trans is Null: True, False, False, 3"));
  EXPECT_THAT(avatar->Position(), IsNear(Vector3(205, 0, 2)));
  MVUINew::UpdateObjectsScreenPos({avatar}, {{0, 50}}, unit, scene, ui, follower);
  EXPECT_THAT(avatar->Position(), IsNear(Vector3(205, 50, 0)));
  EXPECT_EQ(follower->Position(), unit->Position());
}

TEST_F(FacadeScene, FogAndCostlyNodesAreForTheBestDevices) {
  NodeAt("high/high");
  DeviceManager::Devicelevel = DeviceManager::High;
  MVUINew::InitSceneFog("red", 0, 30);
  MVUI::HideHighNodeIfExist(root);
  EXPECT_TRUE(Engine::SceneSettings::current.fog);
  EXPECT_TRUE(NodeAt("high")->IsActive());

  DeviceManager::Devicelevel = DeviceManager::Medium;
  // On a lesser device the fog goes off and the new colour isn't taken over, so red stays.
  MVUINew::InitSceneFog("blue", 0, 30);
  MVUI::HideHighNodeIfExist(root);
  EXPECT_FALSE(Engine::SceneSettings::current.fog);
  EXPECT_EQ(Engine::SceneSettings::current.fogColour, Engine::Colour::Red);
  EXPECT_FALSE(NodeAt("high")->IsActive());
  // Just the outer node is switched off; the inner one of the same name keeps its own flag.
  EXPECT_TRUE(NodeAt("high/high")->IsActive());
}

}  // namespace
