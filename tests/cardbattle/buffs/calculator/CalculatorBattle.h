/*
 * Sets up a battle with the real damage rules and round numbers, so that tests can work out each
 * result by hand. The constructor evens out all units and builds one skill with one segment; Aim
 * and AddEffect shape that segment, and Resolve lets `hero` use it. Spies on any unit write into
 * the shared `heard`, which therefore shows the order of events across units.
 */
#pragma once

#include "cardbattle/buffs/BuffBattle.h"
#include "cardbattle/buffs/calculator/RPGBattleCalculator.h"
#include "cardbattle/sim/data/Tables.h"

// Hears everything that happens to its holder and writes it down.
struct SpyBuff : Buff {
  explicit SpyBuff(std::vector<std::string>& heard) : heard(heard) {}

  void OnSegDamageBefore(const BuffEvent&) override { heard.push_back("before"); }
  void OnAttackSpecial(EnumBSMAttackEffect effect, LogicCharacter*, LogicCharacter*, RPGBattleSkill*) override {
    heard.push_back("outcome " + std::to_string(static_cast<int>(effect)));
  }
  // Notes the damage as it comes in. What it returns is the damage that goes on, so `on_hurt` can
  // change it without changing the note.
  int32_t OnBeforeAttack(LogicCharacter*, int32_t damage, EnumBSMDamageCalculateMode) override {
    heard.push_back("hurt " + std::to_string(damage));
    return on_hurt ? on_hurt(damage) : damage;
  }
  void OnAttack(const BuffEvent& event) override { heard.push_back("attack " + std::to_string(*event.damage)); }
  void OnCriticalStrike(const BuffEvent&) override { heard.push_back("critical"); }
  void OnSegDamageAfter(const BuffEvent&) override { heard.push_back("after"); }
  void OnSkillSegmentUsed(RPGBattleSkill*, BSMSkillSegment*) override { heard.push_back("used"); }
  void OnBeforeTakeCure(const BuffEvent& event) override { heard.push_back("cure " + std::to_string(*event.cure)); }
  // Called for either side of a cure; the flag tells which one this holder is.
  void OnCureOverflow(LogicCharacter*, LogicCharacter*, int32_t overflow, bool is_healer) override {
    heard.push_back((is_healer ? "gave too much " : "got too much ") + std::to_string(overflow));
  }

  std::vector<std::string>& heard;
  std::function<int32_t(int32_t)> on_hurt;
};

// Five against five under all rules, with tuning numbers that the test chooses. `hero` strikes for 1000, everybody has
// 2000 HP and defends himself with 500, so a plain blow costs 666. The enemies stand in a row in front of him.
struct CalculatorBattle : BuffBattle {
  CalculatorBattle() {
    // The base has already set up a battle with the recording calculator. By now `all_rules` is
    // plugged in, so this second one gets the real calculator, on which Calculator relies.
    SetUp("two_waves", [](RPGBattleInput& input) { input.skip_show = true; });
    tables = std::make_unique<TestTables>();
    tables->constants.a0 = 10000;  // defence counts whole
    tables->constants.a1 = 15000;  // critical blows
    tables->constants.a2 = 1000;   // dodging
    tables->constants.a3 = 8000;   // at most
    tables->basic[50] = 3000;      // from here a blow is a large one
    tables->basic[107] = 2500;     // the stronger camp
    // A fixed seed makes the random draws the same in each run.
    battle->m_random_generator.SetSeed(0);
    battle->m_camp_restrain_off = true;
    for (LogicCharacter* unit : battle->GetBothSides()) Prepare(*unit->m_card);
    // The left side stands at 0 to -4 and the right side at 1 to 5, so Right(0) is the closest
    // enemy of `hero`.
    for (int i = 0; i < 5; ++i) {
      Left(i)->SetPosition(At(-i));
      Right(i)->SetPosition(At(i + 1));
    }
    hero = Left();
    enemy = Right();
    // The other way round than in BuffBattle: here buffs go from the left to the right.
    holder = enemy;
    giver = hero;
    skill = MakeSkill();
    // One row with a ratio of 10000, which is the whole attack of 1000.
    skill->skill_factor_list = {{10000, 0, 0}};
    segment = skill->normal_skill.front();
    Aim(EnumBSMTargetType::ClosestEnemy);
  }

  // Spies refer to `heard`, and the rules and the view are members here too, so the battle has to
  // go before them.
  ~CalculatorBattle() override { battle.reset(); }

  static void Prepare(RPGBattleCard& card) {
    card.round_buff_impact = {};
    card.buff_list.clear();
    card.m_real_max_hp = card.m_real_cur_hp = 2000;
    card.m_real_physical_attack = card.m_real_magic_attack = 1000;
    card.m_real_physical_defense = card.m_real_magic_defense = 500;
    card.m_real_dodge = card.m_hit_ratio = card.m_real_critical = card.m_real_steal_life_ratio = 0;
    card.m_physical_damage_decrease_ratio = card.m_magic_damage_decrease_ratio = 0;
    card.m_soldier_factor = fp::_1;
    card.m_battle_for_suppress_ratio = fp::minus_one;
    card.m_skill_list.clear();
    card.m_tree_skill.clear();
    card.mEquipSkill = nullptr;
  }

  void Aim(EnumBSMTargetType rule, EnumBSMDamageType type = EnumBSMDamageType::Attack) {
    segment->skill_damage->target_type = rule;
    segment->skill_damage->damage_type = type;
    segment->skill_damage->damage_info_list = {{EnumBSMDamageCalculateMode::PhysicalDamage}};
  }
  // An effect of the segment, for whom it strikes.
  BSMEffect* AddEffect(int32_t effect_id, int32_t duration) {
    BSMEffect* effect = Effect(effect_id, duration);
    effect->trigger_condition = BSMEffectTriggerCondition::SkillUsed;
    // Copied now, so Aim has to come first; a later call doesn't change this effect.
    effect->target_type = segment->skill_damage->target_type;
    segment->effect_list.push_back(effect);
    return effect;
  }
  CharacterList Resolve(const DisPlaySkillExtraData* data = nullptr) {
    // Neither `reached` nor `reached_first` is cleared, so a second call in a test starts with
    // what the first has left in them.
    return Calculator().CalculateSkillSegment(segment, hero, skill, reached, data, 1, *reached_first);
  }
  // Goes straight into the list, past AddBuffToTarget and its rules, so the fields are set by
  // hand. Being persistent, it doesn't run out during a test.
  SpyBuff* Spy(LogicCharacter* unit) {
    auto* spy = battle->m_arena.New<SpyBuff>(heard);
    spy->mLogicBattleManager = battle.get();
    spy->target_card = spy->giver_card = unit;
    spy->duration_type = BSMEffectDurationType::Persistent;
    unit->m_card->buff_list.push_back(spy);
    return spy;
  }
  RPGBattleCalculator& Calculator() const {
    return static_cast<RPGBattleCalculator&>(battle->mSkillPlayerMgr->Calculator());
  }
  // Counts from the 2000 HP that Prepare gives, so it doesn't fit units whose HP a test has set
  // itself.
  int32_t Lost(const LogicCharacter* unit) const { return 2000 - unit->m_card->m_real_cur_hp; }

  Plugged<BuffRules> all_rules;
  RecordingView view;
  std::unique_ptr<TestTables> tables;
  LogicCharacter *hero, *enemy;
  BSMSkillSegment* segment;
  SegmentTargets reached;
  std::shared_ptr<SegmentTargets> reached_first = std::make_shared<SegmentTargets>();
  std::vector<std::string> heard;
};
