/*
 * Casts skills through the stage port and checks which effects their views show, when and where.
 * The fixture replaces the effect and skill show tables with small ones and fills one cast record,
 * which a test adjusts before Cast() creates a view and hands it over. Later commands for hits,
 * dynamic effects and destruction go straight to that view, and the entities in EntityMgr tell the
 * result. The caster is an entity too, so a count of one means that no effect is left.
 */
#include "ViewWorld.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/animation/Animator.h"
#include "fightgame/view/views/CViewSkillBase.h"
#include "framework/config/combat/SkillTables.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/BattleEntity.h"

namespace MavoGame {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

// The show ids are the values of their types.
class SkillView : public ViewTest {
 protected:
  static constexpr int32_t kCoin = 150001;

  SkillView() {
    SetRows(eAC_CsvEffectCfg, "1,300001,,0,0,0,\n2,300002,,0,0,0,\n3,300003,,0,0,0,\n4,150001,,0,0,0,");
    SetRows(eAC_CsvSkillShowCfg, "1,,1,0\n2,,2,0\n3,,3,0\n6,,6,0\n9,,1,0");
    std::string steps;
    // Each of these skills gets the same four steps. The sixth column is a row of the effect table
    // above, so the steps show the mark, the sparks, the bolt and the coin in that order.
    for (const std::string id : {"1", "2", "3", "6"}) {
      steps += id + ",,,1,1,3,1,200,0,0,0,0,0,0,0,0,0\n" + id + ",,,2,,1,3,0,0,0,0,0,0,0,0,4,0\n" +  //
               id + ",,,3,,2,0,400,600,0,0,1,0,0,0,0,0\n" + id + ",,,4,,4,0,0,0,0,0,0,0,0,0,0,0\n";
    }
    // Skill 9 gets a third step and no first one, which makes it the case without a caster step.
    SetRows(eAC_CsvSkillShowStepCfg, steps + "9,,,3,,2,0,0,0,0,0,1,0,0,0,0,0");
    caster = Creature();
    record.m_casterMt = caster;
    record.m_startPos = {1, 0, 0};
    record.m_endPos = {5, 0, 0};
    record.m_dirPos = {1, 0, 0};
  }

  std::shared_ptr<CViewSkillBase> Cast(eSkillShowType type) {
    const auto view = std::static_pointer_cast<CViewSkillBase>(stagePort.CreateSkillView(type));
    // A skillId set by the test is kept. Otherwise the type's value is written into the record,
    // where it also stays for later casts.
    if (record.skillId == 0) record.skillId = static_cast<int32_t>(type);
    view->DoCmd(record);
    return view;
  }
  static CmdFspDynamicEffect Dynamic(bool bCreate, int32_t index) {
    CmdFspDynamicEffect effect;
    effect.bCreate = bCreate;
    effect.index = index;
    return effect;
  }

  std::shared_ptr<CViewCreature> caster;
  CmdFspSendSkill record;
};

TEST_F(SkillView, ABulletLeavesOnTimeFliesAndGoesWithItsView) {
  record.m_accelerateTime = 2000;
  const auto view = Cast(eSkillShowType::SingleBullet);
  EXPECT_TRUE(caster->GetEnt()->GetAnimator()->GetBool("attack01"));
  world.Step(1, 0.125);
  EXPECT_THAT(EntitiesOf(kMark), SizeIs(1));
  // The bolt is still missing at 0.125 s, while the mark is already there. It has to exist after
  // the second step.
  EXPECT_THAT(EntitiesOf(kBolt), IsEmpty());
  world.Step(1, 0.125);
  FinishLoads();
  EXPECT_EQ(EntitiesOf(kMark).at(0)->m_object->Parent()->Name(), "r_attack01");

  view->AddMoveInfo();
  view->SetPos({1, 0, 0}, 0);
  view->SetDir({0, 0, -1}, 0);
  // One frame of 0.02 s at speed 10 moves the bolt by 0.2 along -z. StopMove() comes before the
  // next frame, which would otherwise take it to -0.4.
  view->SetSpeed(10, 0, false);
  world.Step();
  view->StopMove();
  world.Step();
  EXPECT_THAT(EntitiesOf(kBolt).at(0)->GetPos(), IsAt(1, 0, -0.2f));
  EXPECT_THAT(EntitiesOf(kBolt)[0]->m_object->Forward(), IsAt(0, 0, -1));

  FGLua::SpeedUpInLoading = true;
  view->DoCmd(CmdFspMtBaseDestory());
  world.Step();
  // The caster remains, and the bolt and the mark are gone.
  EXPECT_EQ(EntityMgr::Required().GetEntitysNum(), 1u);
}

TEST_F(SkillView, NothingStartsWithoutACasterStepOrWhileLoadingIsSpedUp) {
  FGLua::SpeedUpInLoading = true;
  Cast(eSkillShowType::SingleBullet);
  FGLua::SpeedUpInLoading = false;
  // The first cast left skillId at the value of its type, so it is overwritten here to reach skill
  // 9.
  record.skillId = 9;
  Cast(eSkillShowType::SingleBullet);
  world.Step(4, 0.25);
  EXPECT_EQ(EntityMgr::Required().GetEntitysNum(), 1u);
}

TEST_F(SkillView, TheSkillTableAndTheReplacedAnimationGoByTheRealId) {
  const auto skill = FightTable<CsvSkillCfg>(eAC_CsvSkillCfg)->GetSkillInfo(501);
  // Changes the loaded row itself, which the view reads when it is cast.
  skill->isShowCastProgress = true;
  std::vector<float> casts;
  FG_EventSystemMgr::Instance()->AddListener(
      FG_GameEvent::BossShowCast, [&](const Engine::Value& seconds) { casts.push_back(*seconds.Find<float>()); });
  caster->ReplaceSkillAnimId(501, 2);
  // The show tables have no row for 501. The view finds its steps by skillId, and uses this id for
  // the skill table and the replaced animation.
  record.m_realSkillId = 501;
  Cast(eSkillShowType::Area);
  EXPECT_THAT(casts, testing::ElementsAre(0.7f));
  EXPECT_TRUE(caster->GetEnt()->GetAnimator()->GetBool("hit01"));
  world.Step(2, 0.25);
  EXPECT_THAT(EntitiesOf(kBolt).at(0)->GetPos(), IsAt(5, 0, 0)) << "an area lies where it was aimed";
}

TEST_F(SkillView, HitsPickTheirEffect) {
  // The last two cases differ in the creature type alone, so the monster type by itself does not
  // choose the coin.
  const struct {
    int32_t creatureType;
    eMonsterType monsterType;
    int32_t effect;
    bool flinches;
  } cases[] = {{0, eMonsterType::MONSTER_TYPE_MONSTER, kSparks, false},
               {1, eMonsterType::CanDestroyedPoliceCar, kCoin, true},
               {2, eMonsterType::CanDestroyedPoliceCar, kSparks, true}};
  const auto view = Cast(eSkillShowType::MultiBullet);
  for (const auto& one : cases) {
    const auto target = Creature();
    // Effects of earlier cases may still be alive, as the first and the last case both use sparks.
    // The growth is therefore counted, not the total.
    const size_t before = EntitiesOf(one.effect).size();
    CmdFspHit hit;
    hit.bPlayer = true;
    hit.hitMt = target;
    hit.nCreatureType = one.creatureType;
    hit.monsterType = one.monsterType;
    view->DoCmd(hit);
    EXPECT_THAT(EntitiesOf(one.effect), SizeIs(before + 1));
    EXPECT_EQ(target->CheckState(eMTShowState::OnHit), one.flinches);
  }
}

TEST_F(SkillView, CurvesStayOnTheGroundAndEndWithTheLastRemoval) {
  const auto view = Cast(eSkillShowType::Curve);
  // The rocks fly from (1, 0, 0) to (5, 0, -4) and (5, 0, 4). Halfway they are at (3, 0, -2) and
  // (3, 0, 2), with y still 0.
  for (const float z : {-4.0f, 4.0f}) {
    CmdFspDynamicEffect rock = Dynamic(true, 2);
    rock.pos = {5, 0, z};
    view->DoCmd(rock);
  }
  world.Step(2, 0.25);
  EXPECT_THAT(view->GetEnt(0)->GetPos(), IsAt(3, 0, -2));
  EXPECT_THAT(view->GetEnt(1)->GetPos(), IsAt(3, 0, 2));
  // Two rocks need two removals: the view outlives the first and lets go of its bolts with the
  // second.
  view->DoCmd(Dynamic(false, -1));
  EXPECT_FALSE(view->GetIsDestory());
  view->DoCmd(Dynamic(false, 1));
  world.Step();
  EXPECT_THAT(EntitiesOf(kBolt), IsEmpty());

  const auto unseen = Cast(eSkillShowType::MultiBullet);
  // No frame has passed since this cast, and the view still ends within the command.
  unseen->DoCmd(Dynamic(false, -2));
  EXPECT_TRUE(unseen->GetIsDestory());
}

TEST_F(SkillView, InTheEditorABulletFliesAndHitsByItself) {
  CViewSkillBase::m_skillEditer = true;
  // The caster is its own target here. No hit command is sent, so the sparks below can only come
  // from the view's own flight.
  record.m_targetHid = caster->GetHId(0);
  Cast(eSkillShowType::MultiBullet);
  world.Step(20);
  world.Step(1, 0.25);
  EXPECT_THAT(EntitiesOf(kSparks), IsEmpty());
  // The bolt is gone once it has hit, and the coin lies at the end position of the record.
  world.Step(2, 0.25);
  EXPECT_THAT(EntitiesOf(kSparks), SizeIs(1));
  EXPECT_THAT(EntitiesOf(kCoin).at(0)->GetPos(), IsAt(5, 0, 0));
  EXPECT_THAT(EntitiesOf(kBolt), IsEmpty());
}

}  // namespace
}  // namespace MavoGame
