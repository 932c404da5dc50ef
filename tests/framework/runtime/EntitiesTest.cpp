/*
 * Exercises the life of fight entities: creation under a handle, loading over several steps, use,
 * removal into a pool and revival for a later request. The fixture's world supplies resources,
 * tables and time, and time moves only when a test steps it, so step counts and step lengths
 * decide the expected values. The entity manager holds the objects, while the effect and sound
 * managers create theirs through it and are checked against the same pool. Many tests remove an
 * entity and ask for its like again, to show that callbacks, pauses, fades and bindings of the
 * former life do not reach the new owner.
 */
#include <gmock/gmock.h>

#include "assets/audio/SoundManager.h"
#include "core/device/DeviceManager.h"
#include "engine/animation/Animator.h"
#include "engine/media/AudioSource.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Shader.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/FightPresentation.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "support/fight/FightWorld.h"

namespace MavoGame {
namespace {

using enum eEntityType;
using Engine::Vector3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using EntityPtr = std::shared_ptr<NewEntity>;

// Each layer has a shoot state, but only the Arms layer has a transition into it, and roll exists
// on the Legs layer alone. This lets the tests play one animation on each layer at once and also
// ask for a state that a layer lacks.
constexpr const char* kRunnerController = R"(<AnimatorController>
  <parameters>
    <Parameter name="forward" kind="Float"/><Parameter name="upperbody" kind="Bool"/>
    <Parameter name="shoot" kind="Trigger"/><Parameter name="roll" kind="Trigger"/>
  </parameters>
  <layers>
    <Layer name="Legs">
      <states><State name="Locomotion" loops="true"/><State name="shoot"/><State name="roll"/></states>
      <transitions><Transition to="roll" when="roll" duration="0.1"/></transitions>
    </Layer>
    <Layer name="Arms">
      <states><State name="Empty" loops="true"/><State name="shoot"/></states>
      <transitions><Transition to="shoot" when="shoot"/></transitions>
    </Layer>
  </layers>
</AnimatorController>)";

class FightEntities : public testing::Test, public FightSession, public FightPresentation {
 protected:
  static constexpr int32_t kProp = 1, kRunner = 2, kMissing = 3;

  FightEntities() {
    world.ListResource(kProp, "mo_prop");
    world.ListResource(500002, "mo_prop");
    world.ListResource(kRunner, "c_runner");
    // This id is listed, but the world below has no template for it, so its load fails later than
    // that of an id that is not listed at all.
    world.ListResource(kMissing, "mo_missing");
  }
  bool OpenRealtimeShadow() const override { return hasRealShadows; }
  void ShakeCamera(int32_t type) override { heard.push_back("shake " + std::to_string(type)); }
  Engine::Callback<void()> Noting(std::string text) {
    return [this, text] { heard.push_back(text); };
  }
  std::shared_ptr<BattleEntity> Knight() { return world.Ready<BattleEntity>(eBattleEntity, FightWorld::kKnight); }

  // Declared ahead of the manager references because members are built in this order: the world
  // exists before Instance() is dereferenced, and it is destroyed after everything declared below
  // it.
  FightWorld world{
      {{"mo_prop.assetbundle/mo_prop.template", R"(<Node name="mo_prop"><MeshRenderer/>
                       <Node name="trail"><TrailRenderer sortingOrder="2"/></Node><Node name="bare"/></Node>)"},
       {"c_runner.assetbundle/c_runner.template", R"(<Node name="c_runner"><Animator controller="runner"/></Node>)"},
       {"c_runner.assetbundle/runner.controller", kRunnerController}}};
  EntityMgr& entities = *EntityMgr::Instance();
  CEffectMgr& effects = *CEffectMgr::Instance();
  SoundMgr& sounds = *SoundMgr::Instance();
  ScopedPort<FightSession> session{this};
  ScopedPort<FightPresentation> presentation{this};
  bool hasRealShadows = false;
  std::vector<std::string> heard;
};

// ---- The manager and the base ----

TEST_F(FightEntities, HandlesCountUpAndSkipThoseInUse) {
  EXPECT_EQ(entities.CreateEntity(eNone, world.Description(kProp), nullptr), 1);
  // The refused kind returns 0 but still uses up handle 2, which is why the next entity gets 3.
  EXPECT_EQ(entities.CreateEntity(eSpriteEntity, world.Description(kProp), nullptr), 0);
  EXPECT_THAT(world.Errors(), ElementsAre(HasSubstr("error eType：eSpriteEntity")));
  EXPECT_EQ(entities.CreateEntity(eNone, world.Description(kProp), nullptr), 3);
  // With the counter at its maximum, the next handle wraps round. Handle 1 is in use, so 2 comes
  // first, and then 3 is skipped in favour of 4.
  EntityMgr::s_entityHandleId = INT32_MAX;
  EXPECT_EQ(entities.CreateEntity(eNone, world.Description(kProp), nullptr), 2);
  EXPECT_EQ(entities.CreateEntity(eNone, world.Description(kProp), nullptr), 4);
  EXPECT_THAT(entities.GetDynamicEntityInfo(), testing::StartsWith(" 数量[4]:\n0.1(野对象)\n"));
}

TEST_F(FightEntities, WhatIsSetWhileLoadingIsAppliedToTheObject) {
  const EntityPtr prop = entities.GetEnity(entities.CreateEntity(eNone, world.Description(kProp), nullptr));
  prop->SetPos({1, 2, 3});
  prop->SetDirection(90.f);
  prop->SetOrder(5);
  prop->SetLayer(eEL_Photo);
  // The layer is only stored so far; without an object the entity still reports 0.
  EXPECT_EQ(prop->GetLayer(), 0);
  world.StepUntil([&] { return prop->IsInited(); });
  EXPECT_EQ(prop->m_object->Position(), Vector3(1, 2, 3));
  EXPECT_NEAR(prop->GetRotate().y, 90, 1e-3);
  EXPECT_EQ(prop->m_object->Find("trail")->Layer(), eEL_Photo);
  // The layer reaches the node with the trail renderer, but a node without a renderer keeps its
  // own.
  EXPECT_EQ(prop->m_object->Find("bare")->Layer(), 0);
  auto* trail = prop->m_object->GetBelow<Engine::TrailRenderer>();
  // The entity's order is added to the one authored in the template: 2 + 5 = 7. Setting 1
  // afterwards gives 2 + 1 = 3, so the offsets do not pile up.
  EXPECT_EQ(trail->SortingOrder(), 7);
  prop->SetOrder(1);
  EXPECT_EQ(trail->SortingOrder(), 3);

  prop->SetShow(false, true);
  // Hiding also clears the trail, so that no old streak is left when it shows again.
  EXPECT_TRUE(!trail->IsEnabled() && trail->Clears() == 1);
  prop->SetShow(true, true);
  // No step has passed since the object was shown again. GetPos still gives the far-off place,
  // while GetRealPos keeps the position that was set.
  EXPECT_EQ(prop->GetPos(), Vector3(1000, 0, 1000));
  EXPECT_EQ(prop->GetRealPos(), Vector3(1, 2, 3));
}

TEST_F(FightEntities, ALocalPositionFromDuringTheLoadHoldsUnderTheParent) {
  Engine::Node* parent = world.Make("parent");
  parent->SetPosition({10, 0, 0});
  const auto description = world.Description(kProp);
  description->m_parent = parent;
  description->m_vPos = {5, 5, 5};
  const EntityPtr prop = entities.GetEnity(entities.CreateEntity(eNone, description, nullptr));
  const EntityPtr moved = entities.GetEnity(entities.CreateEntity(eNone, world.Description(kProp), nullptr));
  moved->SetParent(parent, true);
  moved->SetLocalPos({1, 2, 3});
  world.StepUntil([&] { return prop->IsInited() && moved->IsInited(); });
  // With a parent in the description, its m_vPos is not applied, and the prop sits at the parent's
  // origin. A local position set during the load does count: 10 + 1 gives x = 11.
  EXPECT_EQ(prop->GetPos(), Vector3(10, 0, 0));
  EXPECT_EQ(moved->GetPos(), Vector3(11, 2, 3));
}

TEST_F(FightEntities, WhoeverWaitsForAnUnlistedResourceIsTold) {
  const int32_t handle = entities.CreateEntity(eBattleEntity, world.Description(99), [&](EntityPtr entity) {
    heard.push_back(entity->IsInited() ? "ready" : "missing");
  });
  // The callback must not run before CreateEntity returns, since the caller does not have the
  // handle yet. It comes in a later step with an entity that is not inited, and the handle still
  // has to be removed.
  EXPECT_THAT(heard, IsEmpty());
  world.Step(3);
  EXPECT_THAT(heard, ElementsAre("missing"));
  entities.RemoveEntity(handle);
}

TEST_F(FightEntities, SixArePooledAndDestroyedInTheTwentyFirstSecond) {
  std::vector<EntityPtr> props;
  for (int count = 0; count < 7; ++count) props.push_back(world.Ready(eNone, kProp));
  for (const EntityPtr& prop : props) entities.RemoveEntity(prop->m_hid);
  // The pool takes six of the same resource; the seventh loses its object at once.
  EXPECT_TRUE(props[5]->IsInited() && !props[6]->IsInited());
  EXPECT_THAT(entities.GetCahceEntityInfo(), testing::StartsWith("\n个数：6 对象：mo_prop"));
  // A pooled entity lasts 20 full seconds and goes in the step after them. Its bundle closes one
  // step later.
  EXPECT_EQ(world.StepUntil([&] { return !props[0]->IsInited(); }, 1), 21);
  world.Step();
  EXPECT_FALSE(world.IsOpen("mo_prop"));

  const EntityPtr longLived = world.Ready(eNone, 500002);
  entities.RemoveEntity(longLived->m_hid);
  // This id uses the same template as kProp but stays in the pool for 3600 instead, so the time
  // depends on the resource id and not on the object.
  EXPECT_EQ(longLived->m_destoryTime, 3600);
}

TEST_F(FightEntities, OnlyOneOfTheAskedKindWithItsObjectIsRevived) {
  // All three share a resource. The first is of another kind and the second loses its object while
  // pooled, so only the third may be revived for a battle entity.
  const EntityPtr bone = world.Ready(eBoneEntity, FightWorld::kKnight), lost = Knight(), kept = Knight();
  const int32_t oldHandle = kept->m_hid;
  for (const EntityPtr& entity : {bone, lost, kept}) entities.RemoveEntity(entity->m_hid);
  Engine::DestroyNow(lost->m_object);

  const auto hidden = world.Description(FightWorld::kKnight);
  hidden->m_active = false;
  const int32_t handle = entities.CreateEntity(eBattleEntity, hidden, [&](EntityPtr) { heard.push_back("ready"); });
  EXPECT_EQ(entities.GetEnity(handle), kept);
  // Revival switches the description back to active and gives the entity a new handle, while the
  // old one finds nothing. The callback waits for the next step, as it does after a real load.
  EXPECT_TRUE(hidden->m_active && !entities.GetEnity(oldHandle) && heard.empty());
  world.Step();
  EXPECT_THAT(heard, ElementsAre("ready"));

  // An entity asked for by name, with resource id 0, is not pooled, so removal takes its object
  // away at once.
  const auto byName = world.Description(0);
  byName->m_strName = "mo_prop";
  const EntityPtr named = world.ReadyEntity(eNone, byName);
  entities.RemoveEntity(named->m_hid);
  EXPECT_FALSE(named->IsInited());
}

TEST_F(FightEntities, TheResourceGoesBackWheneverTheEntityIsRemoved) {
  const auto never = [&](EntityPtr) { heard.push_back("ready"); };
  // The removals come at three different moments: before the load is done, from inside the
  // entity's own callback, and after a load that failed. None may leave a clone or an open bundle
  // behind.
  entities.RemoveEntity(entities.CreateEntity(eNone, world.Description(kProp), never));
  entities.CreateEntity(eNone, world.Description(kRunner),
                        [&](EntityPtr self) { entities.RemoveEntity(self->m_hid, false, true); });
  const EntityPtr failed = world.Ready(eBoneEntity, kMissing);
  EXPECT_FALSE(failed->IsInited());
  entities.RemoveEntity(failed->m_hid);
  world.Step(2);
  EXPECT_THAT(heard, IsEmpty());
  EXPECT_THAT(ResourceFactory::Instance()->GetLoadResource(), testing::StartsWith("数量：8\n"));
  EXPECT_FALSE(Engine::Scene::Find("c_runner(Clone)") || world.IsOpen("mo_prop") || world.IsOpen("c_runner"));
}

TEST_F(FightEntities, AKindOfOnesOwnNeedsNeitherManagerNorHandle) {
  struct Own : NewEntity {
    using NewEntity::NewEntity;
    void OnInited() override { World::Note(m_object->Name()); }
  };
  // The returned pointer is dropped, so the loading itself must keep the entity alive until
  // OnInited.
  NewEntity::Make<Own>(0, nullptr, eNone, world.Description(kProp));
  world.Step(10);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("mo_prop(Clone)"));
}

// ---- Animations ----

TEST_F(FightEntities, APauseKeepsTheSpeedThatWasSetLast) {
  const auto knight = Knight();
  const auto speed = [&] { return knight->GetAnimator()->speed; };
  knight->SetSpeed(2);
  knight->Play(true);
  EXPECT_EQ(speed(), 2);
  knight->Play(false);
  EXPECT_EQ(speed(), 0);
  // A speed set during a pause is remembered and not applied until Play(true); before that, the
  // pause itself had kept the 2.
  knight->SetSpeed(3);
  knight->Play(true);
  EXPECT_EQ(speed(), 3);
}

TEST_F(FightEntities, AnAnimationEndsThoughItsTransitionsTakeNoTime) {
  const auto knight = Knight();
  knight->PlayAnima(1, Noting("struck"));
  // Six steps of 0.125 make 0.75 seconds. The ten steps after the death last longer than that, so
  // the missing "dead" is no matter of timing.
  EXPECT_EQ(world.StepUntil([&] { return !heard.empty(); }, 0.125), 6);
  knight->m_dead = true;
  knight->PlayAnima(1, Noting("dead"));
  world.Step(10, 0.125);
  EXPECT_THAT(heard, ElementsAre("struck"));
  EXPECT_THAT(world.log.Texts(), IsEmpty());
}

TEST_F(FightEntities, AFollowedAnimationTellsHowItEnded) {
  const auto runner = world.Ready<BoneEntity>(eBoneEntity, kRunner);
  const auto noteEnd = [&](std::shared_ptr<BoneEntity::AnimActionInfo> action) {
    heard.push_back(std::to_string(action->completeType));
  };
  ASSERT_TRUE(runner->PlayAnimatorTrigger("roll", {"roll"}, 0, true, false, noteEnd));
  world.Step(2, 0.25);
  // The first roll was started with true and gives way to this one, which passes false and makes
  // the following shoot fail. A refused request must not leave its trigger set either, or the
  // animator would play it later.
  ASSERT_TRUE(runner->PlayAnimatorTrigger("roll", {"roll"}, 0, false, false, noteEnd));
  EXPECT_FALSE(runner->PlayAnimatorTrigger("shoot", {"shoot"}, 0, true, false, nullptr));
  EXPECT_FALSE(runner->GetAnimator()->GetBool("shoot"));
  world.Step(8, 0.25);
  // The codes tell the endings apart: 1 for the roll that another one replaced, 3 for the one left
  // to run.
  EXPECT_THAT(heard, ElementsAre("1", "3"));

  EXPECT_FALSE(runner->PlayAnimatorTrigger("roll", {}, 7, true, false, noteEnd));
  EXPECT_FALSE(runner->PlayAnimatorTrigger("roll", {"roll"}, 1, true, false, noteEnd));
  // Only the roll asked for on layer 1 logs an error. The call with an empty state list returns
  // false without one.
  EXPECT_THAT(world.Errors(), ElementsAre(HasSubstr("1层没有动画名roll ")));
}

TEST_F(FightEntities, TheUpperBodyPlaysWhileTheLegsRun) {
  world.SetTable(eAC_CsvAnimatorParaCfg, "1,shoot,2,0,shoot,0\n2,roll,2,1,roll,0\n3,null,2,1,x,0");
  const auto runner = std::dynamic_pointer_cast<BattleEntity>(
      entities.GetEnity(entities.CreateEntity(eBattleEntity, world.Description(kRunner), nullptr)));
  runner->masterNeedCache = true;
  world.StepUntil([&] { return runner->IsValid(); });
  runner->PlayAnima(1, Noting("shot"));
  runner->PlayAnima(2, Noting("rolled"));
  runner->PlayAnima(3);
  world.Step(8, 0.25);
  // The shot was started first and ends last, and both callbacks arrive, so an animation on one
  // layer does not cut off the other.
  EXPECT_THAT(heard, ElementsAre("rolled", "shot"));
  EXPECT_EQ(runner->GetAnimator()->GetFloat("forward"), 5);
  EXPECT_THAT(world.Errors(), ElementsAre(HasSubstr("PlayAnima ::Para is Error = null  id=3 state=x")));

  // The value belongs to the life that ends on the next line. The revived runner must read 0 even
  // after two seconds.
  runner->SetFloat("forward", 9, 1);
  entities.RemoveEntity(runner->m_hid);
  ASSERT_EQ(world.Ready(eBattleEntity, kRunner), runner);
  world.Step(8, 0.25);
  EXPECT_EQ(runner->GetAnimator()->GetFloat("forward"), 0);
}

TEST_F(FightEntities, ARevivedUnitCarriesNothingOfItsLastLife) {
  const auto knight = Knight();
  EXPECT_TRUE(knight->m_object->Find("Shadow")->IsActive());
  // This animation is still playing when the knight is removed, and its callback must not reach
  // the next owner.
  knight->PlayAnima(18, Noting("old owner"));
  world.Step();
  knight->ReplaceSkillAnimId(7, 200);
  EXPECT_EQ(knight->GetReplacedAnimId(7, 100), 200);
  knight->m_dead = true;
  knight->Play(false);
  // Paused twice and dead, the knight still has to animate normally after revival, as the "new
  // owner" callback proves.
  knight->Play(false);
  entities.RemoveEntity(knight->m_hid);

  hasRealShadows = true;
  ASSERT_EQ(Knight(), knight);
  // The revived knight is not valid before a step has passed. Its Shadow node is off because the
  // session now reports real-time shadows.
  EXPECT_FALSE(knight->IsValid() || knight->m_object->Find("Shadow")->IsActive());
  EXPECT_EQ(knight->GetReplacedAnimId(7, 100), 100);
  knight->PlayAnima(1, Noting("new owner"));
  world.Step(12, 0.125);
  EXPECT_THAT(heard, ElementsAre("new owner"));
}

// ---- Shader effects ----

TEST_F(FightEntities, AShaderEffectFadesAndEndsWithItsEntity) {
  const auto knight = Knight();
  Engine::Material* material = knight->m_listRenderer[0]->OwnMaterial();
  Engine::Shader* own = material->GetShader();
  // The comma operator makes the steps run first and reads the alpha afterwards.
  const auto alphaAfter = [&](int steps) { return world.Step(steps, 0.25), material->GetColour("_TintColor").a; };

  knight->SetShader(eShaderType::eAlphaToHalf, {1, 0, 0, 0}, 2, false, Noting("replaced"));
  EXPECT_EQ(alphaAfter(2), 0.75f);
  // The second effect takes over from the first, whose callback never comes. Alpha is then read
  // 0.5, 1.5 and 2.5 seconds into the new fade.
  knight->SetShader(eShaderType::eAlphaToHide, {1, 0, 0, 0}, 2, false, Noting("hidden"));
  EXPECT_EQ(material->GetShader(), ShaderMgr::Instance()->GetShader(eShaderRes::eAlphaDiffuse));
  EXPECT_EQ(alphaAfter(2), 0.5f);
  EXPECT_EQ(alphaAfter(4), 0.25f);
  EXPECT_EQ(alphaAfter(4), 0);
  EXPECT_THAT(heard, ElementsAre("hidden"));

  // The entity goes before this effect's second is over. The material gets its own shader back,
  // and the callback is dropped.
  knight->SetShader(eShaderType::eRim, {}, 1, true, Noting("removed"));
  entities.RemoveEntity(knight->m_hid);
  world.Step(8, 0.25);
  EXPECT_EQ(material->GetShader(), own);
  EXPECT_THAT(heard, ElementsAre("hidden"));
}

// ---- Sounds ----

TEST_F(FightEntities, MusicFadesOutAndOneShotsLeaveByThemselves) {
  SoundManager::SetSoundSwitch(true, true);
  const int32_t music = sounds.PlaySound(FightWorld::kMusic), click = sounds.PlaySound(400072),
                slash = sounds.PlaySound(FightWorld::kSlash);
  world.StepUntil([&] { return !entities.Find(click); });
  const auto sound = std::dynamic_pointer_cast<SoundEntity>(entities.GetEnity(music));
  EXPECT_TRUE(sound->IsPlaying() && entities.Find(slash));
  // Removing music starts a fade instead of stopping it: after one second the volume is 0.3, and
  // two more half-second steps end it.
  sounds.Remove(music);
  world.Step(2, 0.5);
  EXPECT_FLOAT_EQ(sound->GetVolumn(), 0.3f);
  EXPECT_EQ(world.StepUntil([&] { return !entities.Find(music); }, 0.5), 2);
  EXPECT_FALSE(sound->IsPlaying());
  EXPECT_EQ(sounds.PlaySound(7), 0);
  EXPECT_THAT(world.log.Texts(), ElementsAre("音效表无此音乐：7"));
}

TEST_F(FightEntities, ARevivedSoundFollowsItsNewDescriptionAndTheSwitches) {
  // The first switch governs music and the second effects, so the music entity below is set up and
  // loops but stays silent.
  SoundManager::SetSoundSwitch(false, true);
  world.SetTable(eAC_CsvSoundCfg, "1,3,400001,0\n2,4,400001,0");
  const int32_t music = sounds.PlaySound(1);
  const auto sound = std::dynamic_pointer_cast<SoundEntity>(entities.GetEnity(music));
  world.StepUntil([&] { return sound->IsInited(); });
  EXPECT_TRUE(sound->IsLoop() && !sound->IsPlaying());
  sounds.Remove(music);
  world.Step();
  entities.RemoveEntity(music);

  const int32_t effect = sounds.PlaySound(2);
  ASSERT_EQ(entities.GetEnity(effect), sound);
  EXPECT_TRUE(sound->IsPlaying() && !sound->IsLoop());
  EXPECT_EQ(sound->m_object->Get<Engine::AudioSource>()->spatialBlend, 1);
  // The entity was fading out as music in its last life. Three seconds later it is still there at
  // full volume, so neither that fade nor the music volume applies to the effect.
  sounds.SetVolumn(SoundType::eBG, 0.1f);
  world.Step(6, 0.5);
  EXPECT_TRUE(entities.Find(effect) && sound->GetVolumn() == 1);
}

// ---- Effects ----

TEST_F(FightEntities, AnEffectLivesFromWhenItIsReadyAndStartsAgainFromThePool) {
  world.SetTable(eAC_CsvEffectCfg, "1,300001,,1,400002,2");
  EntityPtr sparks;
  const int32_t handle = effects.Create(
      1, {1, 0, 0}, {}, [&](EntityPtr entity) { sparks = entity; }, 2);
  world.StepUntil([&] { return sparks != nullptr; }, 0.25);
  EXPECT_TRUE(sparks->GetLayer() == eEL_Effect && sparks->GetScale() == Vector3(2, 2, 2));
  EXPECT_EQ(sparks->m_object->Find("high")->IsActive(), DeviceManager::IsHighLevel());
  // The 1 stands for the step in which the effect became ready. Five steps of 0.25 are thus its
  // one second of life counted from there, not from Create.
  EXPECT_EQ(1 + world.StepUntil([&] { return !effects.GetEffect(handle); }, 0.25), 5);
  EXPECT_EQ(entities.GetEntitysNum(), 0u) << "its sound went with it";
  auto* particles = sparks->m_object->Get<Engine::ParticleSystem>();
  EXPECT_FALSE(particles->IsPlaying());

  // With this flag set, the revived effect brings neither its sound nor a second camera shake: one
  // entity is counted, and "shake 2" is heard once.
  FGLua::SpeedUpInLoading = true;
  EXPECT_EQ(entities.GetEnity(effects.Create(1, {}, {})), sparks);
  EXPECT_TRUE(particles->IsPlaying());
  EXPECT_EQ(entities.GetEntitysNum(), 1u);
  EXPECT_THAT(heard, ElementsAre("shake 2"));
}

TEST_F(FightEntities, AnEffectOnABoneIsHiddenWithItsUnitAndEndsWithItsObject) {
  world.SetTable(eAC_CsvEffectCfg, "1,300001,,0\n2,3,,0");
  const auto knight = Knight();
  knight->SetPos({5, 0, 0});
  // The bone name ties the effect to that bone. With "0" it is only placed where the unit stands,
  // so hiding the unit does not hide it. Effect 2 uses the resource whose load fails and must
  // disappear without help.
  const int32_t bound = effects.Create(1, *knight, "r_attack01"), loose = effects.Create(1, *knight, "0"),
                failed = effects.Create(2, {}, {});
  world.Step(20);
  EXPECT_EQ(entities.Find(bound)->m_object->Parent(), knight->GetBone("r_attack01"));
  EXPECT_EQ(entities.Find(loose)->GetPos(), Vector3(5, 0, 0));
  EXPECT_FALSE(effects.GetEffect(failed));
  knight->SetShow(false, true);
  EXPECT_TRUE(!entities.Find(bound)->GetActive() && entities.Find(loose)->GetActive());

  // The knight's object goes for good, and the effect on its bone with it. The one left in the
  // list is the loose one.
  entities.RemoveEntity(knight->m_hid, false, true);
  world.Step(3);
  EXPECT_EQ(effects.GetEffectInfo(), " 数量[1]:\n0.fx_slash(Clone)\n");
}

TEST_F(FightEntities, AnEffectLetsGoOfAUnitAndASoundThatAreSomebodyElses) {
  SoundManager::SetSoundSwitch(true, true);
  world.SetTable(eAC_CsvEffectCfg, "1,300001,,0,400072");
  const auto knight = Knight();
  knight->m_headPos = 2;
  // The prop is not a battle entity, so no effect is made and the handle is 0.
  EXPECT_EQ(effects.CreateByCreaturePos(1, world.Ready(eNone, kProp), 2), 0);
  const int32_t halo = effects.CreateByCreaturePos(1, knight, 2);
  knight->SetPos({3, 0, 0});
  // The halo follows the knight to x = 3 at the head height of 2. These steps also let the
  // effect's sound finish and return to the pool, where the next sound picks it up.
  world.Step(40);
  EXPECT_EQ(entities.Find(halo)->GetPos(), Vector3(3, 2, 0));

  const int32_t otherSound = sounds.PlaySound(FightWorld::kSlash, {9, 0, 0}, nullptr);
  ASSERT_TRUE(entities.Find(otherSound)->IsInited()) << "it is the effect's, out of the pool";
  entities.RemoveEntity(knight->m_hid);
  // The same entity object now serves a new owner. The halo must stay at (3, 2, 0) instead of
  // following it.
  ASSERT_EQ(Knight(), knight);
  world.Step();
  EXPECT_EQ(entities.Find(halo)->GetRealPos(), Vector3(3, 2, 0));
  // The effect once owned the sound entity that now plays for somebody else, so destroying the
  // effect must leave it where it is.
  effects.Destroy(halo);
  EXPECT_EQ(entities.Find(otherSound)->GetPos(), Vector3(9, 0, 0));
}

// ---- Scripts ----

TEST_F(FightEntities, ScriptsGetRealClassesAndCannotBreakTheManager) {
  // The script builds the description, keeps it in a global and receives the entity through a Lua
  // function. Setting the absent map key 50 to nil must be harmless.
  world.Run(R"(
    entities, effects = MavoGame.EntityMgr.Instance, MavoGame.CEffectMgr.Instance
    info = MavoGame.EntityBaseInfo()
    info.m_resID = 100001
    entities:CreateEntity(MavoGame.eEntityType.eBattleEntity, info, function(entity) knight = entity end)
    entities.m_entityMap[50] = nil)");
  world.StepUntil([&] { return world.Run("return knight ~= nil") == "True"; });
  // The knight is bound to itself, so SetShow must still come to an end, and 0 / 0 passes NaN as a
  // time to Update. The results show that SetPos and the load write into the very description the
  // script holds: x is 4 and the name c_knight has been filled in.
  EXPECT_EQ(world.Run(R"(
    knight:SetPos(Engine.Vector3(4, 0, 0))
    knight:AddBindObject(knight)
    knight:SetShow(true, true)
    knight:PlayAnimatorTrigger(1, 0)
    local zero = Engine.Vector3(0, 0, 0)
    local placed, bound = effects:Create(1, zero, zero, nil, 2), effects:Create(1, knight, "hit", nil, 3)
    entities:Update(0, 0 / 0)
    entities:RemoveEntity(50)
    return string.format("%g %s %g %g", info.m_vPos.x, info.m_strName, entities:GetEnity(placed):GetScale().x,
                         effects:GetEffect(bound):GetEntity():GetScale().x))"),
            "4 c_knight 2 3");
  // A nil that would leave an entity without its description has to raise a script error instead
  // of being accepted.
  EXPECT_NE(world.ErrorOf("knight.m_entityInfo = nil"), "");
  EXPECT_NE(world.ErrorOf("entities:CreateEntity(0, nil)"), "");
}

}  // namespace
}  // namespace MavoGame
