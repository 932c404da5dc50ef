/*
 * Runs whole battles frame by frame with the real buff rules and checks how they go and how they
 * end. The first tests compare the same battle shown, skipped and hidden by a hash of its state
 * after each frame, and with a view that fails. The next ones arrange deaths, revivals and buffs
 * that could keep a battle from ending or end it too early. The last ones look at growth: a battle
 * that runs on for a long time, and units that multiply without limit.
 */
#include <gmock/gmock.h>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "cardbattle/sim/data/CardModels.h"
#include "engine/values/RecordJson.h"
#include "support/LogCapture.h"

namespace {

struct WholeBattle : Battle {
  // The battle belongs to the base class, which is destroyed after the members here. It has to go
  // first, while the rules and the view it works with still exist.
  ~WholeBattle() override { battle.reset(); }

  BSMEffect* MakeEffect(int32_t kind, int32_t duration) {
    auto* effect = battle->m_arena.New<BSMEffect>();
    effect->effect_id = kind;
    effect->is_buff = true;
    effect->duration = duration;
    // The type follows from the duration, as the segment filters tell immediate, lasting and
    // permanent effects apart by it.
    effect->duration_type = GetEffectDurationType(duration);
    return effect;
  }
  // A second later, or when it dies, the hero casts a skill that revives those whom the rule picks for it.
  void ReviveLater(LogicCharacter* hero, EnumBSMTargetType whom) {
    auto* skill = battle->m_arena.New<RPGBattleSkill>();
    skill->skill_index = 2;
    // Ten times the attack, enough HP to survive what strikes the unit right after its return.
    skill->skill_factor_list = {{100000}};
    auto* segment = battle->m_arena.New<BSMSkillSegment>();
    segment->source_skill = skill;
    segment->skill_damage->damage_type = EnumBSMDamageType::Resurgence;
    segment->skill_damage->target_type = whom;
    segment->skill_damage->damage_info_list = {{EnumBSMDamageCalculateMode::PhysicalDamage}};
    skill->normal_skill.push_back(segment);
    // A battle has 60 frames in a second, so the tests must step more than 60 before they look for
    // the revival.
    BSMEffect* effect = MakeEffect(EnumBSMBuffType::DelayRevive, 60);
    // The buff carries the skill, since the revival needs its segment once the time has run out.
    effect->source_skill = skill;
    BSMBuffUtil::AddBuffToTarget(hero, hero, effect, 0);
  }
  // As in the game, with the skill in the log.
  static void ExpectToBeLost() {
    const LogCapture log;
    EXPECT_EQ(LogicBattleManager::PlayHidden(Read("two_waves"))->m_result_type, EnumRPGBattleResult::Defeated);
    EXPECT_THAT(log.Texts(Engine::LogType::Error),
                testing::Contains(testing::ContainsRegex("more than 500 units: the skill .+ multiplies them")));
  }
  // The limit turns a battle that would never end into a failed check instead of a test that
  // hangs.
  void FightOn() {
    while (!battle->m_battle_end && battle->CurrentFrame() < 20000) Step();
  }

  Plugged<BuffRules> rules;
  RecordingView view;
};

}  // namespace

TEST_F(WholeBattle, GoesTheSameWayShownSkippedAndHidden) {
  std::vector<uint64_t> hidden;
  // The callback receives the battle at each frame, so one hash is kept for each and a difference
  // shows where it began.
  const auto fought = LogicBattleManager::PlayHidden(
      Read("two_waves"), [&](const LogicBattleManager& frame) { hidden.push_back(HashState(frame)); });
  EXPECT_EQ(fought->m_result_type, EnumRPGBattleResult::Win);

  // The battle ends before it reaches a frame with the number of its hashes, so this value means
  // that the show is never skipped.
  const size_t never = hidden.size(), halfway = never / 2;
  for (const size_t skipped_from : {never, halfway}) {
    // Both rounds share one view. Without this the second could pass the check for ChangeHP with
    // calls from the first.
    view.operations.clear();
    Start("two_waves", [](RPGBattleInput& input) { input.skip_show = false; });
    std::vector<uint64_t> shown;
    while (!battle->m_battle_end) {
      // Skipping starts in the middle of a battle that has been shown so far, and the hashes must
      // go on as if nothing had changed.
      if (shown.size() == skipped_from) battle->m_skip_show = true;
      Step();
      shown.push_back(HashState(*battle));
    }
    EXPECT_EQ(shown, hidden) << skipped_from;
    EXPECT_EQ(Engine::ToJson(*battle->m_result_record), Engine::ToJson(*fought->m_result_record)) << skipped_from;
    EXPECT_GT(view.Count("ChangeHP"), 0);
  }
}

// Each operation of the view fails, as one does whose script is broken.
TEST_F(WholeBattle, GoesTheSameWayWhenItsViewFails) {
  // The operations of the base view end in Note, so throwing from this one place makes them fail.
  struct FailingView : NullBattleView {
    void Note(std::string_view operation, const LogicCharacter*) override {
      throw std::runtime_error(std::string(operation));
    }
    // Takes the place of the recording view as long as this object lives.
    ScopedPort<BattleView> plug{this};
  };
  // The battle for comparison is played before the failing view is plugged in.
  const auto fought = LogicBattleManager::PlayHidden(Read("two_waves"));
  const FailingView failing;
  const LogCapture log;
  Start("two_waves", [](RPGBattleInput& input) { input.skip_show = false; });
  while (!battle->m_battle_end) Step();
  EXPECT_EQ(Engine::ToJson(*battle->m_result_record), Engine::ToJson(*fought->m_result_record));
  // The exception is caught and logged where the view is called, so it can't stop the frame
  // halfway.
  EXPECT_TRUE(log.Has(Engine::LogType::Exception, "std::runtime_error: ChangeHP"));
}

TEST_F(WholeBattle, WaitsForTheLastHeroWhoComesBack) {
  Start("two_waves");
  Step(200);
  for (int i = 1; i < 5; ++i) Kill(Left(i));
  // The buff has to be there before the death: with the other four gone, nothing else keeps the
  // battle from being lost at once.
  ReviveLater(Left(0), EnumBSMTargetType::Oneself);
  Kill(Left(0));
  // Half of the 60 frames have passed, so the hero must still be dead. The 60 after them go beyond
  // the revival.
  Step(30);
  EXPECT_TRUE(Left(0)->m_card->is_dead);
  Step(60);
  EXPECT_FALSE(battle->m_battle_end);
  EXPECT_FALSE(Left(0)->m_card->is_dead);
  EXPECT_GT(Left(0)->m_card->m_real_cur_hp, 0);
}

// Its passive effects act as soon as it is back, and may cost it HP.
TEST_F(WholeBattle, WhoComesBackHasHisHpBeforeHisPassiveEffectsAct) {
  Start("two_waves");
  Step(200);
  LogicCharacter& hero = *Left(0);
  RPGBattleSkill* skill = hero.m_card->m_skill_list.back();
  // The burn takes its strength from this row, a flat 100 without a share of the attack.
  skill->skill_factor_list = {{0, 0, 100}};
  BSMEffect* burn = MakeEffect(EnumBSMBuffType::Burn3, -1);
  // Effects for the beginning of the battle act again when a unit comes back.
  burn->trigger_condition = BSMEffectTriggerCondition::BattleBegin;
  burn->target_type = EnumBSMTargetType::Oneself;
  burn->rate = 10000;
  burn->source_skill = skill;
  auto* passive = battle->m_arena.New<BSMSkillSegment>();
  passive->effect_list = {burn};
  skill->passive_skill = {passive};
  ReviveLater(&hero, EnumBSMTargetType::Oneself);
  Kill(&hero);
  // This covers the 60 frames until the revival and leaves 30 for the burn to act.
  Step(90);
  EXPECT_TRUE(hero.HasBuff(EnumBSMBuffType::Burn3));
  EXPECT_FALSE(hero.m_card->is_dead);
  // Less than the full amount shows that the burn has struck, and being alive shows that the HP
  // was there before it.
  EXPECT_LT(hero.m_card->m_real_cur_hp, 4000) << "of ten times its attack";
  EXPECT_GT(hero.m_card->m_real_cur_hp, 0);
}

TEST_F(WholeBattle, WaitsForNobodyWhoseRevivalFails) {
  const auto reviveInVain = [this](LogicCharacter* unit, EnumBSMTargetType whom) {
    Kill(unit);
    ReviveLater(unit, whom);
    EXPECT_TRUE(unit->Reviving());
  };
  // Nothing is revived between two waves.
  Start("two_waves");
  Step(200);
  // The unit is dead before it gets the buff, and it counts as reviving from then on.
  reviveInVain(Left(0), EnumBSMTargetType::RecentDeadFriend);
  KillAll(*battle->m_cur_right_wave_character);
  // The pause between the waves must still last when the 60 frames are over, or the revival would
  // work; the check below makes sure of it.
  Step(70);
  ASSERT_TRUE(battle->m_wave_end);
  for (int i = 1; i < 5; ++i) Kill(Left(i));
  FightOn();
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::Defeated);
  // The others die at about frame 270. A battle that went on waiting for the first hero would run
  // far beyond this limit.
  EXPECT_LT(battle->CurrentFrame(), 600);

  // The first of two enemies revives the other one, who has died later.
  Start("two_waves", [](RPGBattleInput& input) { input.enemies.pop_back(); });
  Step(200);
  for (int i = 2; i < 5; ++i) Kill(Right(i));
  reviveInVain(Right(0), EnumBSMTargetType::RecentDeadFriend);
  // As the latest dead, this one is what the rule picks. The revival is used up on it, and the
  // first enemy must not be waited for any longer.
  Kill(Right(1));
  FightOn();
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::Win);
  EXPECT_LT(battle->CurrentFrame(), 900);
}

TEST_F(WholeBattle, EnemiesAttackASideThatNeverComes) {
  Start("two_waves");
  for (int i = 0; i < 5; ++i) {
    // Heroes frozen for good never come into reach, so the enemies have to go to them for the
    // battle to be decided before its time is up.
    BSMBuffUtil::AddBuffToTarget(Left(i), Left(i), MakeEffect(EnumBSMBuffType::Frozen, -1), 0);
  }
  FightOn();
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::Defeated);
}

TEST_F(WholeBattle, TwoWhoFollowEachOtherStayInTheFight) {
  Start("two_waves");
  for (int i = 2; i < 5; ++i) Kill(Left(i));
  for (int i = 0; i < 2; ++i) {
    BSMBuffUtil::AddBuffToTarget(Left(i), Left(i), MakeEffect(EnumBSMBuffType::FollowMaxForceFriend, -1), 0);
  }
  // Both checks make sure that the circle exists; without it the rest would prove nothing.
  ASSERT_EQ(Left(0)->GetFollowTarget(), Left(1));
  ASSERT_EQ(Left(1)->GetFollowTarget(), Left(0));
  FightOn();
  EXPECT_TRUE(battle->m_battle_end);
  // Either side may win. A timeout would mean that the two kept following each other and no longer
  // fought.
  EXPECT_NE(battle->m_result_type, EnumRPGBattleResult::TimeOut);
}

// Players leave an on-hook battle running for days, and scripts send an enemy for each that dies.
TEST_F(WholeBattle, AnOnHookBattleGivesBackItsDeadAndItsBuffs) {
  auto spawn = std::make_shared<RPGBattleSpawnCharacter>();
  Start("two_waves", [&](RPGBattleInput& input) {
    input.battle_type = static_cast<int32_t>(EnumRPGBattleType::OnHook);
    spawn->monster = input.enemies.front().monster_list.front();
    spawn->monster.a[5] = 100;
  });
  int32_t sent = 0;
  const auto playMinutes = [&](int minutes) {
    // 60 frames in each of 60 seconds make a minute.
    for (int frame = 0; frame < minutes * 3600; ++frame) {
      Step();
      // At most one enemy comes in a frame, and only while fewer than three are there, so the
      // number of units at one time stays small.
      if (battle->GetRightCharacters(false, false).size() < 3) battle->SpawnCharacter(*spawn), ++sent;
    }
    return battle->m_arena.CountPlaces();
  };
  const size_t places = playMinutes(10);
  const int32_t before = sent;
  EXPECT_GT(before, 100);
  // Three times as many minutes may raise the number of places by less than half. If the dead kept
  // theirs, it would grow with the number of enemies sent.
  EXPECT_LT(playMinutes(30), places * 3 / 2);
  // After 40 minutes instead of 10 about four times as many have come, so the battle was still
  // busy.
  EXPECT_GT(sent, 3 * before);
  // More than 100 had been sent after the first ten minutes alone, so the statistics must let go
  // of the dead as well.
  EXPECT_LT(battle->m_statistics.Right().Count(), 100);
}

TEST_F(WholeBattle, EndsWhenItsUnitsMultiplyWithoutEnd) {
  struct Rules : BuffRules {  // each unit makes a clone of itself, again and again
    void HandleBuffOnCastSkill(LogicCharacter* caster, RPGBattleSkill* skill) override {
      LogicBattleManager& battle = *caster->mLogicBattleManager;
      for (LogicCharacter* unit : battle.GetLeftCharacters(false, false)) {
        // Each cast doubles the side: five units would be 640 after seven casts. Asking for room
        // before each clone is what stops the growth, and the skill is passed so that the log can
        // name it.
        if (battle.HasRoomForUnit(skill)) battle.AddCharacter(unit, unit->GetPosition());
      }
    }
    ScopedPort<BattleRules> plug{this};
  } cloning;
  ExpectToBeLost();
}

TEST_F(WholeBattle, EndsWhenEachDeathBringsTheNextUnitWithoutEnd) {
  struct Rules : BuffRules {  // of which never more than one lives
    void HandleBuffOnCastSkill(LogicCharacter* caster, RPGBattleSkill* skill) override {
      // With one living unit at a time, a limit on the living would never be reached and the loop
      // below would not end. The units that have died must count too.
      LogicBattleManager& battle = *caster->mLogicBattleManager;
      while (battle.HasRoomForUnit(skill)) battle.AddCharacter(caster, caster->GetPosition())->Die(nullptr);
    }
    ScopedPort<BattleRules> plug{this};
  } replacing;
  ExpectToBeLost();
}
