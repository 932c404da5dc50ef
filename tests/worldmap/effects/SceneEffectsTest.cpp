/*
 * Runs the world map's scene components, from timed effects and waves to fades, lightmaps and the
 * vector helpers of scripts. A fixture test builds a node from template text, moves the clocks on
 * by some frames and then reads back nodes, materials or log messages. GameWorld::Step takes game
 * time and real time separately, so a test can hold the first still while the second runs. The
 * resources are small files written by the fixture, except where a test switches to those of the
 * game.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "assets/resources/ResMgr.h"
#include "core/device/DeviceManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/device/InputControl.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/Shader.h"
#include "engine/values/Noise.h"
#include "support/GameWorld.h"
#include "ui/facade/tweens/SceneFades.h"
#include "worldmap/WorldSceneLooks.h"
#include "worldmap/effects/CameraEffects.h"
#include "worldmap/effects/DataHolders.h"
#include "worldmap/effects/DeviceLevelEffects.h"
#include "worldmap/effects/PrefabLighting.h"
#include "worldmap/effects/RandomMovers.h"
#include "worldmap/effects/RendererEffects.h"
#include "worldmap/effects/WaterPlane.h"

using Engine::Animator;
using Engine::LogType;
using Engine::MeshRenderer;
using Engine::Node;
using Engine::Ref;
using Engine::Vector3;
using testing::ElementsAre;

namespace {

// The components come from templates, as they do in the game.
class SceneEffects : public testing::Test {
 protected:
  // The files must be there before a test builds a node, because templates name them. The spark
  // has a child, which shows whether a setting reaches the whole copy.
  SceneEffects() {
    world.Write("resources/spark.template", R"(<Node><Node name="tail"/></Node>)");
    world.Write("resources/water.mesh", "vertex 0.5 1 0.25\nvertex 1.5 1 0.25\nvertex 0.5 1 1.25\ntriangle 0 2 1");
    world.Write("resources/Materials/stone.material", "float _Rough 1");
    world.Write("resources/wave.clip", R"(<AnimationClip length="1"/>)");
    world.Write("resources/unit.controller", R"(<AnimatorController>
      <parameters><Parameter name="Offset" kind="Float"/></parameters>
      <layers><Layer name="Base Layer"><states><State name="Idle" clip="wave"/><State name="Run"/></states></Layer></layers>
      </AnimatorController>)");
    Engine::Resources::SetFolder(world.folder / "resources");
  }

  // A node with these components and children; scripts know it as `node`.
  Node* Build(const std::string& content, const std::string& attributes = "") {
    // Turns a path in an attribute, such as the spark of a prefab, into the loaded resource of the
    // class that the field wants.
    const auto find = [](std::string_view path, const Engine::ClassInfo& wanted) {
      return Engine::Resources::Load(path, wanted);
    };
    // The text is read into a template and the node is a copy of it, which is why log messages
    // call it thing(Clone).
    Node* node = Engine::Instantiate(
        *Engine::ReadTemplate("<Node name=\"thing\" " + attributes + ">" + content + "</Node>", "test", find));
    // The next Build takes this global over, so a test that still needs an earlier node in a
    // script gives it a name of its own.
    world.SetGlobal("node", node);
    return node;
  }

  GameWorld world;
};

}  // namespace

TEST_F(SceneEffects, AnAttachedEffectLivesItsTimeAndAKeyPlaysItAgain) {
  const Node* lasting = Build(R"(<AttachPrefab prefab="spark" delaytime="-1"/>)")->Child(0);
  const Node* timed =
      Build(R"(<AttachPrefab prefab="spark" delaytime="1" lifetime="2" isStartKey="Space"/>)")->Child(0);
  EXPECT_TRUE(lasting->IsActive());
  std::string shown;
  // A frame lasts 0.5 s. The delay of 1 s ends in frame 2 and the lifetime of 2 s covers frames 2
  // to 5. The press in frame 7 changes nothing, or the effect would be back in frame 9; the one in
  // frame 11 waits out the delay again and shows it from frame 13.
  for (int frame = 1; frame <= 14; ++frame) {
    Engine::InputControl::SetKey(Engine::Key::Space, frame == 7 || frame == 11);  // the first press is too early
    world.Step(1, 0.5, 0.5);
    shown += timed->IsActive() ? '#' : '.';
  }
  EXPECT_EQ(shown, ".####.......##");
  EXPECT_TRUE(lasting->IsActive());
}

TEST_F(SceneEffects, WavesLiftTheVerticesOfTheRenderersOwnMesh) {
  Node* node = Build(R"(<MeshRenderer sharedMesh="water"/><WaterPlane scale="2" sinSpeedX="3"/>)");
  auto* water = node->Get<WaterPlane>();
  // The pairs are noise alone, both, sines alone and neither. With neither, the vertex must be
  // back at its height of 1, so a wave is added to the base vertices and not to the wave before.
  for (const auto& [isSin, isPerlin] : {std::pair(false, true), {true, true}, {true, false}, {false, false}}) {
    water->isSin = isSin;
    water->isPerlin = isPerlin;
    world.Step(1, 0.2);
    const float time = Engine::Clock::Time(), noise = Engine::GradientNoise(0.5f + time, 0.25f + time);
    const float sines = std::sin(0.5f + 3 * time) * std::sin(0.25f + time);
    // With both switches on, the sines are multiplied by the noise, not added to it. The scale of
    // 2 then applies to the height alone.
    const float wave = isSin ? sines * (isPerlin ? noise : 1) : isPerlin ? noise : 0;
    EXPECT_EQ(node->Get<MeshRenderer>()->SharedMesh()->Vertices()[0], Vector3(0.5f, 1 + 2 * wave, 0.25f));
  }
  // Two base vertices now face a mesh of three. Two frames pass, but the complaint may appear just
  // once.
  water->baseVertices.pop_back();
  world.Step(2);
  EXPECT_THAT(world.log.Texts(), ElementsAre(testing::HasSubstr("don't fit")));
}

TEST(GradientNoise, IsSmoothVariedAndBetween0And1) {
  float low = 1, high = 0, steepest = 0;
  // A step of 1/16 is exact in binary, so the 640 by 160 samples don't drift. Comparing a sample
  // with its diagonal neighbour catches jumps.
  for (float x = -20; x < 20; x += 0.0625f) {
    for (float y = -5; y < 5; y += 0.0625f) {
      const float value = Engine::GradientNoise(x, y);
      low = std::min(low, value);
      high = std::max(high, value);
      steepest = std::max(steepest, std::abs(Engine::GradientNoise(x + 0.0625f, y + 0.0625f) - value));
    }
  }
  EXPECT_TRUE(low >= 0 && low < 0.2f && high > 0.8f && high <= 1) << low << " " << high;
  EXPECT_LT(steepest, 0.15f);
  // A coordinate too large to have a fraction, or one that is not a number, gives the middle value
  // instead of spreading NaN.
  EXPECT_EQ(Engine::GradientNoise(1e30f, NAN), 0.5f);
}

TEST_F(SceneEffects, WeakerDevicesLoseDetail) {
  const Ref<Engine::Texture> texture = Engine::New<Engine::Texture2D>(1, 1);
  // The texture goes on the loaded material itself, which the nodes below share by its path, so
  // its bias can be read from here.
  Engine::Resources::Load<Engine::Material>("Materials/stone")->SetMainTexture(texture);
  // Goes 0, 1, 2 from High to Low, and is both the number of children lost and the expected bias.
  // It goes up inside the bias check, so the children must be checked before that.
  int dropped = 0;
  for (const auto level : {DeviceManager::High, DeviceManager::Medium, DeviceManager::Low}) {
    DeviceManager::Devicelevel = level;
    const Node* node =
        Build(R"(<MeshRenderer><sharedMaterials><Item value="Materials/stone"/></sharedMaterials></MeshRenderer>
      <LeveledAsset/><MipmapBiasByDeviceLevel/><Node name="m"/><Node name="h"/>)");
    world.Step();
    EXPECT_EQ(node->ChildCount(), 2 - dropped);
    if (node->ChildCount() > 0) {
      EXPECT_EQ(node->Child(0)->Name(), "m");
    }
    EXPECT_EQ(texture->mipmapBias, dropped++);
    // Just the renderer is left: the two level components remove themselves once their work is
    // done.
    EXPECT_EQ(node->Components().size(), 1u);
  }
  // The level is still Low from the last pass. With neither a node m nor a renderer, both
  // components complain, in the order in which they are listed.
  Build(R"(<LeveledAsset/><MipmapBiasByDeviceLevel/><Node name="h"/>)");
  EXPECT_THAT(world.log.Texts(),
              ElementsAre(testing::EndsWith("LeveledAsset: thing(Clone) no m node"),
                          testing::EndsWith("MipmapBiasByDeviceLevel No MeshRenderer: thing(Clone)")));
}

TEST_F(SceneEffects, AnimatorsIdleOnRealTimeAndRestWhileUnseen) {
  Node* node =
      Build(R"(<Animator controller="unit"/><AnimatorActionIgnoreTimeScale/><OptimizeAnimator/><AnimationRandom/>
    <Node name="body"><MeshRenderer/></Node><Node name="bare"><Animator controller="unit"/></Node>)");
  auto *animator = node->Get<Animator>(), *bare = node->Find("bare")->Get<Animator>();
  EXPECT_NE(animator->GetFloat("Offset"), bare->GetFloat("Offset"));
  world.Step();
  EXPECT_EQ(animator->updateMode, Engine::AnimatorUpdateMode::Unscaled);
  // Outside Idle the animator returns to game time, until ApplyToAllAction extends real time to
  // Run as well.
  animator->Play("Run");
  world.Step(2);
  EXPECT_EQ(animator->updateMode, Engine::AnimatorUpdateMode::Normal);
  world.Run("node:GetComponent('AnimatorActionIgnoreTimeScale').ApplyToAllAction = true");
  // Visibility changes on the body, a child, and switches the animator of the parent. The animator
  // of the other child has no such helper and must keep running in both passes.
  for (const bool isSeen : {false, true}) {
    node->GetBelow<MeshRenderer>()->SetVisible(isSeen);
    world.Step();
    EXPECT_EQ(animator->IsEnabled(), isSeen);
    EXPECT_TRUE(bare->IsEnabled());
  }
  EXPECT_EQ(animator->updateMode, Engine::AnimatorUpdateMode::Unscaled);
}

TEST_F(SceneEffects, ANodeIsRestartedOnlyIfItsStateWasOverAtTheStart) {
  const Node* early = Build(R"(<Animator controller="unit"/><AnimatorTransLoopActive/>)");
  Node* late = Build(R"(<Animator controller="unit"/>)");
  // Five frames make 1.25 s, past the end of the 1 s clip, so the component added next finds the
  // state over.
  world.Step(5, 0.25);
  late->Add("AnimatorTransLoopActive");
  world.Step(3, 0.25);
  // Eight frames of 0.25 s bring an untouched animator to about 2 clip lengths. The late one would
  // be there too if it had not been started anew.
  EXPECT_GT(early->Get<Animator>()->CurrentState().normalizedTime, 1.5f);
  EXPECT_LT(late->Get<Animator>()->CurrentState().normalizedTime, 0.5f);
}

TEST_F(SceneEffects, NestedParticlesRunOnceOnRealTime) {
  const Node* node = Build(R"(<ParticleSystem/><ParticleIgnoreTimeScale/><Node name="inner"><ParticleSystem/></Node>)");
  // Game time stands still, so the particles can move by real time alone. Five frames give 1 s and
  // not 1.25 s, as one of them doesn't count. The inner system must show the same 1 s: driven by
  // itself and through its parent, it would run ahead.
  world.Step(5, 0, 0.25);
  for (const auto* system : node->GetAllBelow<Engine::ParticleSystem>()) EXPECT_FLOAT_EQ(system->Time(), 1);
}

TEST_F(SceneEffects, RenderersGetTheirMaterialQueueAndOrder) {
  ResMgr::Init();
  const Node* node = Build(R"(<MeshRenderer/><LoadMaterial materialName="stone"/><RenderQueue num="3100"/>
    <SortLayerOrder layer="2" order="7"/><ShaderSetGlobalVector/>)");
  auto* renderer = node->Get<MeshRenderer>();
  // Taken before the step, because the queue must land on another material: this one still has its
  // old queue at the end.
  const Engine::Material* shared = renderer->SharedMaterial();
  const float start = Engine::Clock::RealTime();
  // Brings real time to 10. The shader vector is then a twentieth of it, the time itself, its
  // double and its triple.
  world.Step(1, 0, 10 - start);
  EXPECT_EQ(renderer->SharedMaterial()->GetFloat("_Rough"), 1);
  EXPECT_EQ(renderer->SharedMaterial()->RenderQueue(), 3100);
  EXPECT_NE(shared->RenderQueue(), 3100);
  EXPECT_TRUE(renderer->SortingLayer() == 2 && renderer->SortingOrder() == 7);
  EXPECT_EQ(Engine::ShaderGlobals::Values().GetVector("_RealTime"), (Engine::Vector4{0.5f, 10, 20, 30}));
}

TEST_F(SceneEffects, TheDragonAndItsFenceGetTheirOwnShaders) {
  GameWorld::UseResourcesOfGame();
  Node* node = Build(R"(<SkinnedMeshRenderer/><Node name="fence"><MeshRenderer/></Node>)");
  // A skinned renderer is found as a MeshRenderer too, and the node comes before its children, so
  // 0 is the dragon and 1 the fence.
  const auto renderers = node->GetAllBelow<MeshRenderer>();
  for (auto* renderer : renderers) renderer->SetSharedMaterial(Engine::New<Engine::Material>());
  EXPECT_TRUE(ShaderUtil::FixDragonModel(node) && ShaderUtil::FixDragonFence(node));
  EXPECT_THAT(renderers[0]->SharedMaterial()->GetShader()->Name(), testing::EndsWith("meterials05"));
  EXPECT_THAT(renderers[1]->SharedMaterial()->GetShader()->Name(), testing::EndsWith("scene01"));
  // The fence has no skinned renderer, so it is refused as a dragon. A null node is refused in the
  // same way, with false.
  EXPECT_FALSE(ShaderUtil::FixDragonModel(node->Child(0)) || ShaderUtil::FixDragonFence(nullptr));
}

TEST_F(SceneEffects, AScreenFadeRemovesItselfAndItsMaterial) {
  Plugged<WorldSceneLooks> looks;
  const Node* camera = Build("<Camera/>");
  // The fixture's folder holds no shader, so this fade logs the reason and must leave no
  // controller on the camera.
  MVUINew::PlayScreenFade(true, 1);
  world.Step();
  EXPECT_THAT(world.log.Texts(), ElementsAre("Play screen fade error: can't find shader!"));
  EXPECT_FALSE(camera->Get<ScreenFadeController>());

  GameWorld::UseResourcesOfGame();
  MVUINew::PlayScreenFade(false, 1);
  Engine::RenderRecord::Begin();
  world.Step(5, 0.25);
  // Index 4 is the fifth copy since Begin. It holds the material that the fade draws with, before
  // the fade is over.
  const Ref<Engine::Material> material = Engine::RenderRecord::Of(Engine::RenderCommand::Kind::Copy).at(4).material;
  EXPECT_TRUE(material->GetFloat("_Duration") == 1 && material->GetFloat("_FadeIn") == 0);
  world.Step(2, 0.25);
  // The reference doesn't keep the material alive, so it reads as empty once the fade has
  // destroyed it.
  EXPECT_FALSE(camera->Get<ScreenFadeController>() || material);
}

TEST_F(SceneEffects, GrassPresetsComeFromAFile) {
  world.Write("resources/meadow.grass", R"(<GrassPainterConfig grassQuad="water">
    <grassPresets><Item value="Materials/stone"/></grassPresets></GrassPainterConfig>)");
  Engine::Resources::SetFolder(world.folder / "resources");
  const auto* config = Engine::Resources::Load<GrassPainterConfig>("meadow");
  ASSERT_TRUE(config);
  EXPECT_EQ(config->grassQuad->VertexCount(), 3);
  EXPECT_EQ(config->grassPresets.at(0)->GetFloat("_Rough"), 1);
}

TEST_F(SceneEffects, ScriptsReadTheSkillColours) {
  EXPECT_EQ(world.Run("return GlobalColor.SkillStateRimColor"), "_SkillStateRimColor");
  EXPECT_EQ(world.Run("return string.format('%.2f', GlobalColor.DarkColor.g)"), "0.30");
  EXPECT_EQ(world.Run("return math.floor(GlobalColor.CampColor[2].g * 255 + 0.5)"), "69");
}

TEST_F(SceneEffects, AFixedRateCameraSkipsFrames) {
  const Node* camera = Build(R"(<Camera/><FixedRenderCamera FPS="4"/>)");
  int pictures = 0;
  Engine::Camera::FinishedRendering().Add([&](Engine::Camera*) { ++pictures; });
  // Four pictures a second means one in 16 frames of 1/64 s. The 60 frames last 0.9375 s and have
  // room for four, if the first comes early.
  world.Step(60, 1.0 / 64);
  EXPECT_EQ(pictures, 4);
  // Disabling the component doesn't make the camera draw by itself again: the count stays at 4.
  camera->Get<FixedRenderCamera>()->SetEnabled(false);
  world.Step(60, 1.0 / 64);
  EXPECT_EQ(pictures, 4);
}

TEST_F(SceneEffects, LightmapsJoinThoseOfTheSceneOnce) {
  const Ref<Engine::Texture> known = Engine::New<Engine::Texture2D>(), fresh = Engine::New<Engine::Texture2D>();
  auto& scene = Engine::SceneSettings::current;
  // Entry 0 stays without a texture and entry 1 gets the known one. The empty entry is dropped
  // later: known moves to 0 and fresh is added at 1, so there are still two.
  scene.lightmaps.resize(2);
  scene.lightmaps[1].colour = known;
  Node* node = Build(R"(<PrefabSceneSettingsData fog="true" fogEndDistance="80"/>
    <PrefabLightmapData><m_RendererInfo>
      <Item renderer="a" lightmapIndex="0" lightmapOffsetScale="1 2 3 4"/><Item renderer="b" lightmapIndex="1"/><Item/>
    </m_RendererInfo></PrefabLightmapData>
    <Node name="a"><MeshRenderer/></Node><Node name="b"><MeshRenderer/></Node>)",
                     R"(active="false")");
  // The node was built inactive, so its textures can be set before its components start to work.
  node->Get<PrefabLightmapData>()->m_Lightmaps = {fresh, known};
  for (const bool isActive : {true, false, true}) node->SetActive(isActive);
  const auto renderers = node->GetAllBelow<MeshRenderer>();
  ASSERT_EQ(scene.lightmaps.size(), 2u);
  EXPECT_EQ(scene.lightmaps[1].colour.Get(), fresh.Get());
  // The node's own indices become those of the scene: a used texture 0, fresh, which is now 1, and
  // b used texture 1, known, which is now 0. The item without a renderer is passed over, and the
  // second activation adds nothing.
  EXPECT_TRUE(renderers[0]->LightmapIndex() == 1 && renderers[1]->LightmapIndex() == 0);
  EXPECT_EQ(renderers[0]->LightmapScaleOffset().w, 4);
  EXPECT_TRUE(scene.fog && scene.fogEnd == 80);
}

TEST_F(SceneEffects, ScriptsHearOfHooksAndTriggers) {
  Node* visitor = Build("<BoxCollider/><Follow/>", R"(position="5 0 0")");
  world.SetGlobal("visitor", visitor);
  Build(R"(<BoxCollider isTrigger="true"/><ColliderTriggerListener/><BehaviourEventCallback/>)", R"(active="false")");
  // The node is still inactive, so the hooks are in place before OnAwake. A hook clears itself
  // when called, which keeps OnUpdate to one word although several frames pass.
  world.Run(R"(
    heard = ''
    local hooks, trigger = node:GetComponent('BehaviourEventCallback'), node:GetComponent('ColliderTriggerListener')
    for _, name in ipairs({'OnAwake', 'OnStart', 'OnUpdate', 'OnLateUpdate', 'OnDestroyCb'}) do
      hooks[name] = function() heard = heard .. name .. ' ' hooks[name] = nil end
    end
    trigger.onEnter = function(other) heard = heard .. tostring(other == visitor) .. ' ' end
    trigger.onExit = function() heard = heard .. 'left ' end
    node:SetActive(true))");
  world.Step();
  // The visitor leaves its place just now, so its entry is heard after the first round of hooks.
  // Switching it off later counts as leaving the trigger.
  world.Run("visitor:GetComponent('Follow').Target = node");
  world.Step(3);
  visitor->SetActive(false);
  world.Step();
  EXPECT_EQ(world.Run("Engine.Scene.DestroyNow(node) return heard"),
            "OnAwake OnStart OnUpdate OnLateUpdate true left OnDestroyCb ");
}

TEST_F(SceneEffects, AWandererTurnsToItsDestinationAndEndsWithItsTime) {
  // The box is a single point, and nearer than the least distance.
  const Ref<Node> node = Build(R"(<RandomMovement range_x_min="-1" range_x_max="-1" range_y_min="0" range_y_max="0"
      range_z_min="0" range_z_max="0" speed_min="1" speed_max="1" rotate_speed="180" destroy_time="4" fire_prefab="spark"/>
    <Node name="rotate_root"><Node name="weapon"><Node name="m_left_weapon_01" layer="9"/></Node></Node>)",
                               R"(position="10 0 0")");
  const Node* still = Build(R"(<RandomMovement rotate_speed="0"/>)");
  world.Step(10, 0.05);
  // The fire prefab hangs below the weapon, and even its child tail has the weapon's layer 9.
  EXPECT_EQ(node->Find("rotate_root/weapon/m_left_weapon_01")->Child(0)->Child(0)->Layer(), 9);
  // After 0.5 s the half turn at 180 degrees a second is not finished, and the node doesn't move
  // until it is.
  EXPECT_EQ(node->LocalPosition().x, 10);
  world.Step(20, 0.05);
  EXPECT_NEAR(node->LocalEuler().y, 180, 0.01);
  EXPECT_LT(node->LocalPosition().x, 10);
  // The range counts from the start, so the destination is 10 - 1 = 9. The turn takes 1 s and the
  // way of 1 unit at speed 1 another, so at 2.2 s it has arrived.
  world.Step(14, 0.05);
  EXPECT_NEAR(node->LocalPosition().x, 9, 0.01);
  // This makes 4.2 s in all, past the destroy time of 4 s, and the reference turns empty.
  world.Step(40, 0.05);
  EXPECT_FALSE(node);
  EXPECT_EQ(still->LocalPosition(), Vector3());
  EXPECT_THAT(world.log.Texts(), testing::IsEmpty());
}

TEST_F(SceneEffects, ASpawnerScattersCopiesUntilItIsDisabled) {
  Node* node = Build(R"(<RandomSpawn spawn_prefab="spark" local_origin="5 0 0"/><Node name="root" layer="9"/>)");
  const Node* root = node->Child(0);
  EXPECT_EQ(root->ChildCount(), 1);
  // Forty frames make 12 s, in which 9 to 18 copies join the first one.
  world.Step(40, 0.3);
  EXPECT_TRUE(root->ChildCount() >= 10 && root->ChildCount() < 20) << root->ChildCount();
  for (const Node* copy : root->Children()) {
    EXPECT_NEAR(copy->LocalPosition().x, 5, 1);
    EXPECT_EQ(copy->Child(0)->Layer(), 9);
  }
  // After going off and on, the spawner is disabled for good: the old copies must go, and no new
  // ones may come in the next 1.2 s.
  node->SetActive(false);
  node->SetActive(true);
  node->Get<RandomSpawn>()->SetEnabled(false);
  world.Step(4, 0.3);
  EXPECT_EQ(root->ChildCount(), 0);
}

TEST_F(SceneEffects, ScriptsComputeWithVectorsAndCurves) {
  world.Run(R"(
    V2, V3, V4, X = Engine.Vector2, Engine.Vector3, Engine.Vector4, VectorExtend
    curve = Bezier3D_Curve()
    curve:Init(Bezier3D_Node(V3(0, 0, 0), V3(0, 4, 0)), Bezier3D_Node(V3(8, 0, 0), V3(8, -4, 0))))");
  // The second point of a curve node is its handle, and that of the end node is mirrored, (8, -4)
  // to (8, 4). Halfway this gives x = (3 * 8 + 8) / 8 = 4 and y = (3 * 4 + 3 * 4) / 8 = 3. The
  // tangent lacks the derivative's factor of 3, so it starts as (0, 4, 0). A zero vector has an
  // angle of 0, hence 90 + 0 + 90.
  const std::pair<const char*, const char*> cases[] = {
      {"X.ToString(X.Div(V3(2, 5, 6), 2))", "[1,2.5,3]"},
      {"X.Div(V4(2, 4, 6, 8), 2).w", "4"},
      {"X.Sub(V4(2, 4, 6, 8), X.Clone(V4(1, 1, 1, 1))).w", "7"},
      {"X.SqrMagnitude(V4(1, 1, 1, 2)) + X.SqrMagnitude(X.Add(V2(1, 1), V2(2, 3)))", "32"},
      {"X.ToString(X.Mul(V3(1, 2, 3), 2))", "[2,4,6]"},
      {"X.Mul(V3(0, 0, 1), Engine.Quaternion(0, 1, 0, 0)).z", "-1"},
      {"X.Angle(V2(1, 0), V2(0, 1)) + X.Angle(V2(0, 0), V2(1, 0)) + X.Angle(V3(1, 0, 0), V3(0, 0, 1))", "180"},
      {"X.ToString(curve:GetLocation(0.5)) .. X.ToString(curve:GetLocation(1))", "[4,3,0][8,0,0]"},
      {"X.ToString(curve:GetTangent(0)) .. X.ToString(curve:GetTangent(0.5))", "[0,4,0][4,0,0]"},
  };
  for (const auto& [expression, result] : cases)
    EXPECT_EQ(world.Run(std::string("return ") + expression), result) << expression;
  EXPECT_THAT(world.ErrorOf("Bezier3D_Curve():GetLocation(0)"), testing::HasSubstr("lacks a node"));
}
