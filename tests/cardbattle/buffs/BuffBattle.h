#pragma once

#include "cardbattle/buffs/RecordingCalculator.h"
#include "cardbattle/buffs/core/Buff.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"

// Five units a side with the rules of buffs and a calculator that writes down. The battle is not started: frames let the
// buffs tick, and nobody does anything of his own accord.
//
//   BSMEffect* effect = Effect(EnumBSMBuffType::ContinuousMagicDamage, 300);
//   effect->take_effect_interval = 60;
//   BSMBuffBase* buff = Give(effect, 1000);
//   Step(300);
struct BuffBattle : Battle {
  struct Rules : BuffRules {
    Rules() { PlugIn(this); }
    ~Rules() override { PlugIn(nullptr); }
    std::unique_ptr<BattleCalculator> MakeCalculator(LogicBattleManager*) override {
      auto made = std::make_unique<RecordingCalculator>();
      calculator = made.get();
      return made;
    }
    RecordingCalculator* calculator = nullptr;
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

  std::vector<int32_t> BuffIds(const LogicCharacter* unit) const {
    std::vector<int32_t> ids;
    for (const BSMBuffBase* buff : unit->m_card->buff_list) ids.push_back(buff->buff_id);
    return ids;
  }
  int64_t Seed() const { return battle->m_random_generator.m_seed; }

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
