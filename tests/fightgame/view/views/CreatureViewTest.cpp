/*
 * Checks how a creature's view turns logic commands into what is seen: its model, head, sounds,
 * effects and worn pieces. The fixture supplies small models as text and lists them by id, and
 * views are created through the view manager. Models load later than Create returns, so many tests
 * send commands before and after FinishLoads to pin down which are kept for the model and which
 * are dropped. Destroyed views hand their models to a pool, so tests also check that no state
 * travels to the next user.
 */
#include "ViewWorld.h"
#include "city/scene/EntityData.h"
#include "engine/animation/Animator.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "fightgame/view/hud/heads/CThingHead.h"
#include "fightgame/view/views/CViewPartsCreature.h"
#include "framework/config/show/BindType.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/BattleEntity.h"

namespace MavoGame {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

// The flag carries the direction of the change: Show with false hides the model.
CmdFspState ShowStateRecord(eMTShowState type, bool bAdd) {
  CmdFspState record;
  record.type = type;
  record.bAdd = bAdd;
  return record;
}

class CreatureView : public ViewTest {
 protected:
  static constexpr int32_t kRunner = 1, kTorso = 2, kBox = 3, kGate = 4;

  CreatureView()
      : ViewTest({{"runner.assetbundle/runner.controller", R"(<AnimatorController>
           <parameters><Parameter name="forward" kind="Float"/><Parameter name="sideslip" kind="Float"/>
             <Parameter name="upperbody" kind="Bool"/><Parameter name="weapon" kind="Int"/></parameters>
           <layers><Layer name="Base Layer"><states><State name="Locomotion" loops="true"/></states></Layer>
             <Layer name="Upper"><states><State name="Empty" loops="true"/></states></Layer></layers>
         </AnimatorController>)"},
                  {"runner.assetbundle/runner.template", R"(<Node name="runner">
           <Animator controller="runner"/><ModelPointInfo MainWeapon="Sword"/><Node name="Sword"/>
           <Node name="Skeleton"><Node name="r_weapon02" position="1 1 0" rotation="0 90 0"/></Node>
           <Node name="Skins"><Node name="ManNaked_Torso_0"><SkinnedMeshRenderer rootBone="Skeleton"/></Node>
             <Node name="ManNaked_Feet_0"/><Node name="ManNaked_Backpack_0"/></Node></Node>)"},
                  {"torso.assetbundle/torso.template", R"(<Node name="torso"><SkinnedMeshRenderer/></Node>)"},
                  {"gate.assetbundle/opening.timeline", R"(<Timeline>
           <ActivationTrack name="leaf"><ActivationClip start="0" duration="3"/></ActivationTrack></Timeline>)"},
                  {"gate.assetbundle/gate.template", R"(<Node name="gate"><EntityData/>
           <Node name="Show"><TimelinePlayer timeline="opening" playsAtStart="false"/></Node></Node>)"},
                  {"box.assetbundle/box.template", R"(<Node name="box"/>)"}}) {
    ListModel(kRunner, "runner");
    ListModel(kTorso, "torso");
    ListModel(kBox, "box");
    ListModel(kGate, "gate");
    // A fixed logic frame lets a head that was updated be told from one that still holds -1.
    FGLua::CurrentFrameIndex = 10;
  }

  // Returns before the model has loaded, so the caller can send commands to a view without one and
  // then call FinishLoads.
  static std::shared_ptr<CViewCreature> LoadingGate(int64_t uid) {
    const auto info = CreatureInfo({});
    info->resId = kGate;
    info->objId = uid;
    const auto view = Views().Create<CViewCreature>();
    view->Create(info);
    return view;
  }
};

TEST_F(CreatureView, RunsBetweenLogicFramesWithItsHeadAndSound) {
  const auto view = Creature({3, 0, 0}, eShowHeadType::Player_AllShow);
  view->SetDir({1, 0, 0}, 0);
  view->SetSpeed(4, 0, false);
  view->DoCmd(CmdFspMove());
  // Two steps at speed 4 move the model by 0.16, that is 0.08 in each step of 0.02 s. Head and
  // sound take the model's position before it moves, so they lag one step behind at 3.08.
  world.Step(2);
  EXPECT_THAT(view->GetObject()->Position(), IsAt(3.16f, 0, 0));
  EXPECT_THAT(view->m_head->GetHeadObjTran()->Position(), IsAt(3.08f, 2, 0)) << "it is placed before the model";
  EXPECT_TRUE(view->GetEnt()->GetAnimator()->GetBool("run"));
  ASSERT_THAT(EntitiesOf(400002), SizeIs(1));
  EXPECT_THAT(EntitiesOf(400002)[0]->GetPos(), IsAt(3.08f, 0, 0));

  view->DoCmd(CmdFspStopMove());
  // A new logic position alone doesn't move a standing model. It jumps there only once SetTeleport
  // has been called.
  view->SetPos({9, 0, 9}, 0);
  world.Step();
  EXPECT_THAT(view->GetObject()->Position(), IsAt(3.16f, 0, 0));
  EXPECT_THAT(EntitiesOf(400002), IsEmpty());
  view->SetTeleport(true, 0);
  world.Step();
  EXPECT_THAT(view->GetObject()->Position(), IsAt(9, 0, 9));

  CmdFspRotation turn;
  turn.m_ratation = {1, 0, 0};
  view->DoCmd(turn);
  view->DoCmd(CmdFspLogicRotation());
  // The direction (1, 0, 0) is a yaw of 90 degrees. The turn is half done after 0.1 s and complete
  // after 0.25 s, without running past its goal.
  world.Step(1, 0.1);
  EXPECT_NEAR(view->GetObject()->Euler().y, 45, 0.01);
  world.Step(1, 0.15);
  EXPECT_NEAR(view->GetObject()->Euler().y, 90, 0.01);
}

TEST_F(CreatureView, ItsHeadComesWithItsModel) {
  const auto view = Views().Create<CViewCreature>();
  view->Create(CreatureInfo({3, 0, 0}, eShowHeadType::Player_AllShow));
  const Engine::Ref<Engine::Node> head = view->m_head->GetHeadObjTran();
  view->Update(0, 0);
  // Until the model is there the head is parked far below the scene, where it can't be seen at a
  // wrong place.
  EXPECT_THAT(head->Position(), IsAt(0, -4000, 0));
  FinishLoads();
  view->Update(0, 0);
  EXPECT_THAT(head->Position(), IsAt(3, 2, 0));
}

TEST_F(CreatureView, ABlendTreeFollowsTheKindOfMove) {
  const auto info = CreatureInfo({});
  info->resId = kRunner;
  const auto view = Views().Create<CViewCreature>();
  view->Create(info);
  FinishLoads();
  // The cases run on one view, so each also proves that the values of the case before are gone:
  // after running forward with 5, the step to the left must bring "forward" back to 0. A sprint
  // wins over the direction, and an unknown direction stands still.
  const struct {
    MoveEnum direction;
    bool isInCombat, isSprint;
    float forward, sideslip;
  } cases[] = {{MoveEnum::eFront, false, false, 5, 0},    {MoveEnum::eLeft, true, false, 0, -3},
               {MoveEnum::eRight, false, false, 0, 3.6f}, {MoveEnum::eBack, false, false, -3.48f, 0},
               {MoveEnum::eLeft, true, true, 6.5f, 0},    {static_cast<MoveEnum>(9), false, false, 0, 0}};
  for (const auto& one : cases) {
    view->PlayMove(one.direction, one.isInCombat, one.isSprint, true);
    // The values glide to their goals, and 0.75 s is enough for them to arrive exactly.
    world.Step(3, 0.25);
    EXPECT_FLOAT_EQ(view->GetEnt()->GetAnimator()->GetFloat("forward"), one.forward);
    EXPECT_FLOAT_EQ(view->GetEnt()->GetAnimator()->GetFloat("sideslip"), one.sideslip);
  }
}

TEST_F(CreatureView, StealthHidesItAndItsBuffsAndBringsItBackInPlace) {
  const auto view = Creature({3, 0, 4});
  view->DoCmd(ShowStateRecord(eMTShowState::AlphaToHide, true));
  CmdFspBuff buff;
  buff.bAdd = true;
  buff.effectId = 2;
  buff.bindType = 3;
  view->DoCmd(buff);
  // The same buff added twice yields one effect, and the single removal at the end takes it away.
  view->DoCmd(buff);
  FinishLoads();
  ASSERT_THAT(EntitiesOf(kBolt), SizeIs(1));
  // An effect that arrives during stealth starts hidden, although the body itself is still fading
  // and stays active until the fade is over.
  EXPECT_FALSE(EntitiesOf(kBolt)[0]->GetActive());
  EXPECT_EQ(EntitiesOf(kBolt)[0]->m_object->Parent()->Name(), "hit");
  EXPECT_TRUE(view->GetEnt()->GetActive());
  world.Step(2, 0.25);
  EXPECT_FALSE(view->GetEnt()->GetActive());

  // Half transparency replaces the full stealth, and body and effect must both return, with the
  // body at its old position.
  view->DoCmd(ShowStateRecord(eMTShowState::AlphaToHalf, true));
  EXPECT_TRUE(view->IsVisible() && view->GetEnt()->GetActive() && EntitiesOf(kBolt)[0]->GetActive());
  EXPECT_THAT(view->GetObject()->Position(), IsAt(3, 0, 4));
  buff.bAdd = false;
  view->DoCmd(buff);
  EXPECT_THAT(EntitiesOf(kBolt), IsEmpty());
}

TEST_F(CreatureView, ABuffAboveTheHeadFollowsTheCreature) {
  const auto view = Creature({3, 0, 4});
  CmdFspBuff buff;
  buff.bAdd = true;
  buff.effectId = 2;
  buff.bindType = static_cast<int32_t>(eBindType::CreatureHeadPos);
  view->DoCmd(buff);
  FinishLoads();
  // Moves the entity directly. The effect has to be placed anew at each step, 2 above the
  // creature, and so ends at (5, 2, 4).
  view->GetEnt()->SetPos({5, 0, 4});
  world.Step();
  ASSERT_THAT(EntitiesOf(kBolt), SizeIs(1));
  EXPECT_THAT(EntitiesOf(kBolt)[0]->GetPos(), IsAt(5, 2, 4));
}

TEST_F(CreatureView, TheDeadDoNotMoveUntilTheyAreRevived) {
  const auto view = Creature({1, 0, 2}, eShowHeadType::Player_AllShow);
  CmdFspLife life;
  life.monsterType = eMonsterType::MONSTER_TYPE_MONSTER;
  // The record's state is left at its default, which means death. The move that follows must be
  // ignored, or the dead creature would run.
  view->DoCmd(life);
  view->DoCmd(CmdFspMove());
  EXPECT_EQ(view->m_state, CViewCreature::kIdle);
  EXPECT_FALSE(view->m_head->m_showHead);
  EXPECT_TRUE(view->GetEnt()->GetAnimator()->GetBool("die01"));
  ASSERT_THAT(EntitiesOf(kSparks), SizeIs(1));
  EXPECT_THAT(EntitiesOf(kSparks)[0]->GetPos(), IsAt(1, 0, 2));

  // Revival has to lift the block on moves as well as bring the head back.
  life.state = true;
  view->DoCmd(life);
  view->DoCmd(CmdFspMove());
  EXPECT_TRUE(view->m_head->m_showHead && view->GetEnt()->GetAnimator()->GetBool("run"));
}

TEST_F(CreatureView, HeadUpdatesNeedAHeadOfTheRightType) {
  CmdFspUIHead hp(CmdFspUIHead::kHitPoints), effect(CmdFspUIHead::kEffect);
  hp.curHp = hp.maxHp = 5;
  effect.effectId = 2;
  effect.effectBindPos = 7;
  // A creature without a head drops the update instead of creating an effect.
  Creature()->DoCmd(effect);
  EXPECT_THAT(EntitiesOf(kBolt), IsEmpty());

  const auto boss = Creature({}, eShowHeadType::Player_HEROShow), hero = Creature({}, eShowHeadType::Player_FriendShow);
  boss->DoCmd(hp);
  hero->DoCmd(hp);
  // A head of this type doesn't take hit points, so it keeps its first value, while the other
  // records logic frame 10.
  EXPECT_EQ(boss->m_head->lastUpdateFrame, -1);
  EXPECT_EQ(hero->m_head->lastUpdateFrame, 10);
  hero->DoCmd(effect);
  FinishLoads();
  EXPECT_THAT(EntitiesOf(kBolt).at(0)->GetPos(), IsAt(0, 2, 0));
}

TEST_F(CreatureView, ScriptsSendEachHeadUpdateToItsPart) {
  const auto camp = Creature({}, eShowHeadType::Explore_Camp);
  // All fields are set before the update is sent, because pairs gives no fixed order. "Send" is
  // global and serves the second script too. The list counts from 0.
  world.Run(R"(local view = views:GetList()[0]
               function Send(fields)
                 local update = MavoGame.CmdFspUIHead()
                 for name, value in pairs(fields) do update[name] = value end
                 view:DoCmd(update)
               end
               Send{type = 1, name = "Keep"} Send{type = 2, name = "Lv 7"} Send{type = 6, bShow = true}
               Send{type = 8, bTeam = true} Send{type = 13, exclamationActive = true} Send{type = 15}
               Send{type = 5, bShow = false} Send{type = 9, bShow = true, name = "Halt", damagePercent = 3})");
  Engine::Node& head = *camp->m_head->GetHeadObjTran();
  EXPECT_EQ(camp->m_mtInfo->name, "Keep");
  EXPECT_TRUE(camp->m_bTeam);
  EXPECT_EQ(head.Find("level")->Get<Engine::Text>()->GetText(), "Lv 7");
  EXPECT_EQ(head.Find("level")->LocalScale().x, -1);
  EXPECT_TRUE(head.Find("ExclamationPoint")->IsActive());
  EXPECT_EQ(head.LocalScale().x, 1) << "a hidden head still speaks";
  EXPECT_FALSE(head.Find("HP")->LocalPosition().y == 0);
  // For a spoken line the damagePercent field carries the duration.
  EXPECT_EQ(world.Run("return views:GetList()[0].m_head.chatDruation"), "3");

  world.Run("Send{type = 5, bShow = true}");
  EXPECT_EQ(world.Run("return views:GetList()[0].m_head.m_LockBtn.localPosition.y"), "50");
}

TEST_F(CreatureView, AModelTellsWhoseItIsAndKeepsAShowStateFromItsLoad) {
  // The second and the third take the model of the one before from the pool.
  for (const auto& [uid, isShown] : {std::pair(7, false), std::pair(8, false), std::pair(9, true)}) {
    const auto gate = LoadingGate(uid);
    // Sent before the model exists, so the view has to keep it and apply it after the load.
    if (!isShown) gate->DoCmd(ShowStateRecord(eMTShowState::Show, false));
    FinishLoads();
    EXPECT_EQ(gate->GetObject()->IsActive(), isShown) << uid;
    EXPECT_EQ(EntityMgr::Required().GetObjIdByEntityId(gate->GetObject()->Get<EntityData>()->Hid), uid);
    // Puts the model into the pool, still hidden in the first two rounds. The third view asks for
    // nothing and must get it visible.
    gate->Destroy();
  }
}

TEST_F(CreatureView, ALoadedModelBecomesABarrierAndPlaysItsTimeline) {
  const auto gate = LoadingGate(7);
  // Unlike a show state, a timeline command and barrier data aren't kept for a model that is still
  // loading.
  gate->DoCmd(CmdFspTimeline());
  gate->SetBarrierData({9, 9, 9}, 0, {1, 1, 1});
  FinishLoads();
  const Engine::Node& model = *gate->GetObject();
  const auto& player = *model.GetBelow<Engine::TimelinePlayer>();
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_THAT(model.Position(), IsAt(0, 0, 0));

  gate->DoCmd(CmdFspTimeline());
  gate->SetBarrierData({1, 0, 2}, 90, {3, 1, 1});
  world.Step();
  EXPECT_TRUE(player.IsPlaying());
  EXPECT_EQ(model.Tag(), "Fight_Obstacle");
  // Local x = 1 is stretched to 3 by the scale and turned to -z by the 90 degrees, so from (1, 0,
  // 2) it lands at (1, 0, -1).
  EXPECT_THAT(model.ToWorld({1, 0, 0}), IsAt(1, 0, -1));
}

TEST_F(CreatureView, EndsWithoutItsEntityAndIgnoresCallsAfterwards) {
  const auto view = Creature({}, eShowHeadType::Player_AllShow);
  const Engine::Ref<Engine::Node> head = view->m_head->GetHeadObjTran();
  // Losing the entity doesn't end the view. It leaves the list only after the destroy command and
  // a step.
  view->RemoveEnt(0);
  world.Step();
  EXPECT_THAT(Views().GetList(), SizeIs(1));
  view->DoCmd(CmdFspMtBaseDestory());
  world.Step();
  EXPECT_THAT(Views().GetList(), IsEmpty());
  // The reference turns false once the head's node is gone.
  EXPECT_FALSE(head);

  // Calls on a destroyed view must neither fail nor load anything, which the entity count of 0
  // confirms at the end.
  view->Create(CreatureInfo({}));
  view->PlayMoveSound();
  const auto early = Views().Create<CViewCreature>();
  early->Create(CreatureInfo({}), [] { ADD_FAILURE() << "a destroyed view has called back"; });
  // Destroyed while its model loads: the late result must be dropped and the callback must not
  // run.
  early->Destroy();
  world.Step(5);
  EXPECT_EQ(EntityMgr::Required().GetEntitysNum(), 0u);
}

TEST_F(CreatureView, AdoptsAnEntityInsideCreate) {
  const auto first = Creature();
  const auto info = CreatureInfo({});
  info->entHid = first->GetHId(0);
  // An id above 32 bits: cut to 32 it would become 0 and the comparison below would fail.
  info->objId = int64_t{1} << 40;
  bool isLoaded = false;
  Views().Create<CViewCreature>()->Create(info, [&] { isLoaded = true; });
  // An entity that already exists needs no load, so the callback has run before Create returned.
  EXPECT_TRUE(isLoaded);
  EXPECT_EQ(EntityMgr::Required().GetObjIdByEntityId(info->entHid), info->objId);
}

TEST_F(CreatureView, PiecesThatLoadBeforeTheBodyAreAttachedWithIt) {
  world.Run(R"(view, Part = views:Create("MavoGame.CViewPartsCreature"), MavoGame.ViewPart
               view:SetPart(2, Part.Torso) view:SetPart(2, Part.Torso) view:SetPart(3, Part.Feet)
               view:SetWeapon(3, 4, function(weapon) held = weapon end) view:SetMainWeaponVisible(false))");
  // The pieces finish while there is no body, so they have to wait for it.
  FinishLoads();
  world.Run(R"(local info = MavoGame.MtPartsCreatureInfo()
               info.resId, info.bodyScale = 1, V(1, 1, 1)
               view:Create(info))");
  FinishLoads();
  const auto view = std::static_pointer_cast<CViewPartsCreature>(Views().GetList().at(0));
  const Engine::Ref<Engine::Node> body = view->GetObject();
  ASSERT_THAT(EntitiesOf(kTorso), SizeIs(1));
  EXPECT_EQ(EntitiesOf(kTorso)[0]->m_object->Parent(), body->Find("Skins"));
  // The piece is skinned to the skeleton of this body, otherwise it wouldn't follow its animation.
  EXPECT_EQ(EntitiesOf(kTorso)[0]->m_object->Get<Engine::SkinnedMeshRenderer>()->rootBone.Get(),
            body->Find("Skeleton"));
  EXPECT_FALSE(view->GetBasePart(ViewPart::Torso)->IsActive() || body->Find("Sword")->IsActive());
  // The box has no skinned mesh and can't be worn, so the error is logged and the bare feet stay
  // visible.
  EXPECT_TRUE(view->GetBasePart(ViewPart::Feet)->IsActive());
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), testing::ElementsAre(testing::ContainsRegex("box.*3.*skinned")));
  // The bone's name followed by the rounded yaw: "r_weapon02" and 90.
  EXPECT_EQ(world.Run("return held:GetObject().parent.name .. math.floor(held:GetRotate().y + 0.5)"), "r_weapon0290");
  EXPECT_EQ(view->GetEnt()->GetAnimator()->GetInt("weapon"), 4);

  // A weapon id of 0 empties the hand. Passing "error" as the callback makes the script fail if it
  // were called.
  world.Run("view:SetWeapon(0, 1, error) view:ResetPart(Part.BackPark) view:ResetPart(Part.Feet)");
  EXPECT_THAT(EntitiesOf(kBox), IsEmpty());
  EXPECT_FALSE(view->GetBasePart(ViewPart::BackPark)->IsActive());
  view->Destroy();
  EXPECT_EQ(EntityMgr::Required().GetEntitysNum(), 0u);
  // The body goes back to the pool, so what was hidden on it must be visible again for its next
  // user.
  for (const char* part : {"Skins/ManNaked_Torso_0", "Skins/ManNaked_Backpack_0", "Sword"})
    EXPECT_TRUE(body->Find(part)->IsActive()) << part << " is missing on the pooled body";
}

TEST_F(CreatureView, WearsWhatItsDescriptionNames) {
  world.Run(R"(view, Part = views:Create("MavoGame.CViewPartsCreature"), MavoGame.ViewPart
               local info = MavoGame.MtPartsCreatureInfo()
               info.resId, info.bodyScale, info.WeaponResId = 1, V(1, 1, 1), 3
               info.PartsResIdDict[Part.Torso], info.PartsResIdDict[Part.Feet] = 2, 3
               view:SetPart(2, Part.Feet) view:RemovePart(Part.Feet)
               view:Create(info) view:SetWeapon(3, 4))");
  FinishLoads();
  const auto view = std::static_pointer_cast<CViewPartsCreature>(Views().GetList().at(0));
  EXPECT_FALSE(view->GetBasePart(ViewPart::Torso)->IsActive());
  EXPECT_THAT(EntitiesOf(kTorso), SizeIs(1)) << "the feet were taken off";
  ASSERT_THAT(EntitiesOf(kBox), SizeIs(1));
  // The description and SetWeapon both name model 3, yet there is one box, and it is in the hand.
  EXPECT_EQ(EntitiesOf(kBox)[0]->m_object->Parent()->Name(), "r_weapon02");
}

}  // namespace
}  // namespace MavoGame
