/*
 * Tests when passive effects fire, for whom, and which picture a buff gets. The skills made here
 * each carry one passive effect with its own effect number, so the buffs found on a unit
 * afterwards tell which skills have acted. A test puts such skills on a unit, calls a trigger of
 * BSMBuffUtil, and reads the outcome with Fired, which also clears the unit for the next trigger.
 */
#include "cardbattle/buffs/BuffBattle.h"
#include "cardbattle/sim/BattleHost.h"

using enum BSMEffectTriggerCondition;

namespace {

// Makes its unit dizzy as soon as it is added, so a passive effect can take control away in the
// middle of a cast.
struct DizzyBuff : Buff {
  void OnAdded(const BuffEvent&) override { Impact().is_dizzy = true; }
};

struct PassiveEffects : BuffBattle {
  static constexpr int32_t kEquip = EnumBSMBuffType::Blind, kTree = EnumBSMBuffType::Mute,
                           kTwin = EnumBSMBuffType::Frozen, kOrdinary = EnumBSMBuffType::Sleep,
                           kDizzy = EnumBSMBuffType::BSMBuffTypeDizzy;

  // With one passive effect.
  RPGBattleSkill* Passive(int32_t effect_id, BSMEffectTriggerCondition trigger, int32_t duration = 600) {
    RPGBattleSkill* made = MakeSkill();
    AddPassiveEffect(made, trigger, effect_id, duration);
    return made;
  }
  // One skill in each of the four places where a unit keeps skills, all waiting for the same
  // trigger.
  void GiveSkills(LogicCharacter* unit, BSMEffectTriggerCondition trigger) {
    RPGBattleCard& card = *unit->m_card;
    card.mEquipSkill = Passive(kEquip, trigger);
    card.m_tree_skill = {Passive(kTree, trigger)};
    card.m_twin_id = 1;
    card.m_twin_skill_list = {Passive(kTwin, trigger)};
    card.m_skill_list = {Passive(kOrdinary, trigger)};
  }
  // Gives the effect numbers in the order in which the buffs were added, then removes those buffs.
  // Calling it twice in a row therefore finds nothing the second time.
  std::vector<int32_t> Fired(LogicCharacter* unit) {
    std::vector<int32_t> ids;
    for (const BSMBuffBase* buff : unit->m_card->buff_list) ids.push_back(buff->effect_id);
    BSMBuffUtil::ClearAllBuff(unit, true, true, false);
    return ids;
  }

  TestKind<Buff> kinds{{kEquip, kTree, kTwin, kOrdinary}};
  TestKind<DizzyBuff> dizzy{{kDizzy}};
  using Ids = std::vector<int32_t>;
};

}  // namespace

TEST_F(PassiveEffects, TheFormDecidesWhichSkillsAct) {
  GiveSkills(holder, WaveStart);
  bool& is_twin = holder->m_card->round_buff_impact.change_to_twin;
  const auto all = BSMEffectDurationType::All;
  BSMBuffUtil::TriggerPassiveSkillEffect(holder, WaveStart);
  // In its plain form the unit leaves out the twin's skills, and as a twin it leaves out the
  // ordinary ones. Equipment and tree act in both forms, and the last argument, when true, lets
  // all four act.
  EXPECT_EQ(Fired(holder), (Ids{kEquip, kTree, kOrdinary}));
  BSMBuffUtil::TriggerPassiveSkillEffect(holder, WaveStart, all, true);
  EXPECT_EQ(Fired(holder), (Ids{kEquip, kTree, kTwin, kOrdinary}));
  is_twin = true;
  BSMBuffUtil::TriggerPassiveSkillEffect(holder, WaveStart);
  EXPECT_EQ(Fired(holder), (Ids{kEquip, kTree, kTwin}));
  BSMBuffUtil::TriggerPassiveSkillEffect(holder, BattleBegin);
  EXPECT_TRUE(Fired(holder).empty());
}

TEST_F(PassiveEffects, LockedSkillsAndOtherDurationsAreLeftOutUnlessTheSkillIsNamed) {
  RPGBattleSkill* endless = Passive(kOrdinary, WaveStart, -1);
  holder->m_card->m_skill_list = {endless};
  // A duration of -1 isn't a delayed one, so this filter passes the effect over.
  BSMBuffUtil::TriggerPassiveSkillEffect(holder, WaveStart, BSMEffectDurationType::Delay);
  EXPECT_TRUE(Fired(holder).empty());
  // Level 0 means locked. The general trigger skips such a skill, but the call that names a skill
  // doesn't ask for its level.
  endless->skill_level = 0;
  BSMBuffUtil::TriggerPassiveSkillEffect(holder, WaveStart);
  EXPECT_TRUE(Fired(holder).empty());
  BSMBuffUtil::TriggerSkillPassivePartEffect(holder, endless, WaveStart);
  EXPECT_EQ(Fired(holder), Ids{kOrdinary});
  // No skill at all must be accepted without a crash.
  BSMBuffUtil::TriggerSkillPassivePartEffect(holder, nullptr, WaveStart);
}

TEST_F(PassiveEffects, EachConditionOfADeathFiresForItsOwnUnits) {
  struct Case {
    BSMEffectTriggerCondition trigger;
    Ids units;  // 0 and 1 of the left side, 10 of the right; 0 dies
  };
  for (const Case& test :
       {Case{FriendDie, {0, 1}}, Case{SelfDie, {0}}, Case{EnemyDie, {10}}, Case{CharacterDie, {1, 10}}}) {
    // A fresh battle for each case, since the death of the case before would otherwise remain.
    Prepare();
    Ids units;
    for (const auto& [number, unit] : {std::pair(0, Left()), std::pair(1, Left(1)), std::pair(10, Right())}) {
      RPGBattleSkill* passive = Passive(kOrdinary, test.trigger);
      // Without this the dead unit couldn't get the buff that shows its own effect has fired.
      passive->passive_skill[0]->effect_list[0]->can_add_to_dead = true;
      unit->m_card->m_skill_list = {passive};
    }
    Left()->m_card->m_real_cur_hp = 0;
    Left()->m_card->is_dead = true;
    // All four are called in each case, so a unit shows up only if its own condition was met.
    // FriendDie reaches the dead unit as well, CharacterDie everyone but it.
    BSMBuffUtil::TriggerFriendDead(Left());
    BSMBuffUtil::TriggerSelfDead(Left());
    BSMBuffUtil::TriggerEnemyDead(Left());
    BSMBuffUtil::TriggerCharacterDead(Left());
    for (const auto& [number, unit] : {std::pair(0, Left()), std::pair(1, Left(1)), std::pair(10, Right())}) {
      if (!Fired(unit).empty()) units.push_back(number);
    }
    EXPECT_EQ(units, test.units) << static_cast<int>(test.trigger);
  }
}

TEST_F(PassiveEffects, WhatComesBeforeACastCanPreventIt) {
  RPGBattleSkill* skill_before = Passive(kDizzy, BeforeSkillUsed);
  skill_before->skill_index = 2;
  // Asking already fires the effects that come before the cast. Their buff makes the caster dizzy,
  // and the answer takes that into account.
  EXPECT_FALSE(BSMBuffUtil::CardCanCastSkill(holder, skill_before));
  EXPECT_TRUE(holder->m_card->Controlled());
}

TEST_F(PassiveEffects, AnEffectFindsItsTargetsByItsRule) {
  BSMEffect* effect = Effect(kEquip);
  effect->target_type = EnumBSMTargetType::EnemyCamp;
  // The targets are laid down here, so the test checks which rule was asked for and that each unit
  // found gets a buff.
  calculator->targets = {Right(1), Right(2)};
  BSMBuffUtil::TriggerEffectList({effect}, holder);
  EXPECT_EQ(calculator->rules, std::vector{EnumBSMTargetType::EnemyCamp});
  EXPECT_EQ(Right(1)->m_card->buff_list.at(0)->giver_card, holder);
  // Buffs are numbered through the whole battle: Right(1) got 1, so this one is 2.
  EXPECT_EQ(BuffIds(Right(2)), Ids{2});
}

TEST_F(PassiveEffects, ABuffsPictureForItsGiversTypeComesFirst) {
  struct Host : BattleHost {
    // In the constructor's body the object already counts as a Host, so the reload reaches the
    // ReadText below.
    Host() { Use(*this); }
    ~Host() override { Use(files); }
    static void Use(BattleHost& host) {
      PlugIn(&host);
      RPGBattleSkillShowModel::InitBuffEffect(true, false);
    }
    std::optional<std::string> ReadText(std::string_view) override {
      return R"({"buff_effect_list":[{"id":"29","duration":1},{"id":"29-7","duration":2},{"id":"29-bomb","duration":3}]})";
    }
    // Initialised before the constructor's body runs, so it still finds the host of before, which
    // the destructor plugs in again.
    BattleHost& files = BattleHost::Current();
  };
  const Host host;
  const BSMBuffBase* buff = Give(kEquip, 0);
  giver->m_card->type_id = 7;
  // The giver's type 7 picks "29-7" before the plain "29". A suffix must match exactly, as "other"
  // finds nothing, while type 8 has no entry of its own and falls back on "29".
  EXPECT_EQ(BSMBuffUtil::GetBuffEffectInfoByBuff(buff)->duration, 2);
  EXPECT_EQ(BSMBuffUtil::GetBuffEffectInfoByBuff(buff, "bomb")->duration, 3);
  EXPECT_EQ(BSMBuffUtil::GetBuffEffectInfoByBuff(buff, "other"), nullptr);
  giver->m_card->type_id = 8;
  EXPECT_EQ(BSMBuffUtil::GetBuffEffectInfoByBuff(buff)->duration, 1);
}
