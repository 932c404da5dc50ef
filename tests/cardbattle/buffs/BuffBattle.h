#pragma once

#include "cardbattle/buffs/RecordingCalculator.h"
#include "cardbattle/buffs/core/Buff.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "support/ScopedPort.h"

// Five units a side with the rules of buffs and a calculator that writes down. The battle is not started: frames let
// the buffs tick, and nobody does anything of his own accord.
//
//   BSMEffect* effect = Effect(EnumBSMBuffType::ContinuousMagicDamage, 300);
//   effect->take_effect_interval = 60;
//   BSMBuffBase* buff = Give(effect, 1000);
//   Step(300);
struct BuffBattle : Battle {
  struct Rules : BuffRules {
    std::unique_ptr<BattleCalculator> MakeCalculator(LogicBattleManager*) override {
      auto made = std::make_unique<RecordingCalculator>();
      calculator = made.get();
      return made;
    }
    RecordingCalculator* calculator = nullptr;
    ScopedPort<BattleRules> plug{this};
  };

  BuffBattle() { Prepare(); }

  void Prepare(bool is_shown = false) {
    SetUp("two_waves", [is_shown](RPGBattleInput& input) { input.skip_show = !is_shown; });
    holder = Left();
    giver = Right();
    skill = MakeSkill();
    calculator = rules.calculator;
  }

  // The kinds' numbers are rows of its skill_factor_list: {ratio, 0, flat}.
  RPGBattleSkill* MakeSkill(int32_t skill_index = 2) {
    auto* made = battle->m_arena.New<RPGBattleSkill>();
    made->skill_id = "77" + std::to_string(skill_index);
    made->skill_level = 1;
    made->skill_index = skill_index;
    made->calc_mode = EnumBSMDamageCalculateMode::PhysicalDamage;
    made->skill_factor_list = {{}};
    auto* segment = battle->m_arena.New<BSMSkillSegment>();
    segment->source_skill = made;
    made->normal_skill.push_back(segment);
    return made;
  }
  // Rows 0, 1, … of the skill read these plain numbers.
  void SetFactors(const std::vector<int32_t>& values) {
    skill->skill_factor_list.clear();
    for (int32_t value : values) skill->skill_factor_list.push_back({0, 0, value});
  }

  // A good effect of `skill` that always takes hold.
  BSMEffect* Effect(int32_t effect_id, int32_t duration = 600) {
    auto* effect = battle->m_arena.New<BSMEffect>();
    effect->effect_id = effect_id;
    effect->is_buff = true;
    effect->rate = 10000;
    effect->duration = duration;
    effect->duration_type = GetEffectDurationType(duration);
    effect->target_type = EnumBSMTargetType::Oneself;
    effect->source_skill = skill;
    effect->source_skill_segment = skill->normal_skill.front();
    return effect;
  }

  // The buff, or null when it has been refused.
  BSMBuffBase* Give(BSMEffect* effect, int32_t value = 0, LogicCharacter* unit = nullptr) {
    LogicCharacter* target = unit ? unit : holder;
    const auto& buffs = target->m_card->buff_list;
    const BSMBuffBase* latest = buffs.empty() ? nullptr : buffs.back();
    BSMBuffUtil::AddBuffToTarget(giver, target, effect, value);
    return buffs.empty() || buffs.back() == latest ? nullptr : buffs.back();
  }
  BSMBuffBase* Give(int32_t effect_id, int32_t value, int32_t duration = 600) {
    return Give(Effect(effect_id, duration), value);
  }
  // Beside those of the same kind that the holder has.
  BSMBuffBase* GiveAgain(int32_t effect_id, int32_t value = 0) {
    BSMEffect* effect = Effect(effect_id);
    effect->is_accumulation_with_same_skill = true;
    return Give(effect, value);
  }
  void Remove(BSMBuffBase* buff) const { BSMBuffUtil::RemoveBuff(buff, buff->target_card); }
  // A passive effect of a skill, which waits for this.
  BSMEffect* AddPassiveEffect(RPGBattleSkill* to, BSMEffectTriggerCondition trigger, int32_t effect_id,
                              int32_t duration = 600) {
    BSMEffect* effect = Effect(effect_id, duration);
    effect->trigger_condition = trigger;
    auto* segment = battle->m_arena.New<BSMSkillSegment>();
    segment->effect_list.push_back(effect);
    to->passive_skill.push_back(segment);
    return effect;
  }

  BSMBuffImpact& Impact(const LogicCharacter* unit) const { return unit->m_card->round_buff_impact; }
  BSMBuffImpact& Impact() const { return Impact(holder); }
  void SetHp(LogicCharacter* unit, int32_t hp, int32_t max_hp = 10000) const {
    unit->m_card->m_real_cur_hp = hp;
    unit->m_card->m_real_max_hp = max_hp;
  }
  static Vector3Fix At(int32_t x, int32_t z = 0) { return {fp(x), fp::_0, fp(z)}; }
  void MoveTo(LogicCharacter* unit, int32_t x, int32_t z = 0) const { unit->SetPosition(At(x, z)); }

  std::vector<int32_t> BuffIds(const LogicCharacter* unit) const {
    std::vector<int32_t> ids;
    for (const BSMBuffBase* buff : unit->m_card->buff_list) ids.push_back(buff->buff_id);
    return ids;
  }
  std::vector<int32_t> DamageDealt() const {
    std::vector<int32_t> dealt;
    for (const RecordingCalculator::Blow& blow : calculator->blows) dealt.push_back(blow.damage);
    return dealt;
  }
  std::vector<int32_t> Heals() const {
    std::vector<int32_t> amounts;
    for (const RecordingCalculator::Heal& heal : calculator->heals) amounts.push_back(heal.amount);
    return amounts;
  }
  int64_t Seed() const { return battle->m_random_generator.m_seed; }
  // How many random numbers something draws.
  int Draws(const std::function<void()>& action) const {
    RandomGeneraotr generator = battle->m_random_generator;
    action();
    int draws = 0;
    for (; generator.m_seed != Seed() && draws < 100; ++draws) generator.GenRandNum();
    return draws;
  }

  Rules rules;
  LogicCharacter* holder = nullptr;  // on the left
  LogicCharacter* giver = nullptr;   // on the right
  RPGBattleSkill* skill = nullptr;   // where the buffs come from
  RecordingCalculator* calculator = nullptr;
};

// While it lives, buffs of these ids are of a test's class.
template <class Kind>
class TestKind {
 public:
  explicit TestKind(std::initializer_list<int32_t> effect_ids) {
    for (int32_t id : effect_ids) BuffRegistry::Instance().Add<Kind>(id);
  }
  ~TestKind() { BuffRegistry::Instance() = m_before; }
  TestKind(const TestKind&) = delete;
  TestKind& operator=(const TestKind&) = delete;

 private:
  const BuffRegistry m_before = BuffRegistry::Instance();
};
