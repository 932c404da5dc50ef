/*
 * Changes what a skill's segment does at the moment it deals damage, and how the skill is shown.
 * OnSegDamageBefore is the point of change in each kind; the hooks for single blows then read what
 * the buff has remembered, and OnSegDamageAfter or OnRemoved writes numbers back where the change
 * is a passing one. The buffs that restore keep a pointer that is non-null only while their change
 * stands. Flame and lightning also meet in the giver's displayer_flame set, where a lightning
 * finds an earlier flame on the same attack.
 */
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"

// Buffs that rewrite a segment of a skill before it strikes. Segments are shared by all casts of the unit, so what is
// not meant to last is put back afterwards, or when the buff goes meanwhile.

using enum EnumBSMBuffType::Id;

namespace {

// The segment is const here, yet the shared damage data behind its skill_damage pointer is what
// gets written.
void SetRange(const BSMSkillSegment& segment, fp x, fp y) {
  segment.skill_damage->damage_range_x = x;
  segment.skill_damage->damage_range_y = y;
}

// -- One normal attack of the giver, the one that is being shown when the buff comes, is stronger and brings the
// effects of the buff's skill.
class EmpoweredAttack : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    const auto player = giver_card->m_card->m_normal_attack->m_temp_skill_player.lock();
    if (!player) return;
    // Set before Show, whose overrides put this id into displayer_flame or look it up there. If
    // the attack is no longer being played, the id stays -1 and nothing is shown.
    displayer_id = player->Id;
    Show(*player);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    // Needed when the buff goes between the two segment hooks. After a normal finish m_skill is
    // null again and nothing is written twice.
    if (m_skill) GiveBack(*m_skill, *m_segment);
  }
  void OnSegDamageBefore(const BuffEvent& event) override {
    if (!IsOwn(event)) return;
    m_skill = event.skill;
    m_segment = event.seg;
    SetFirstFactor(*event.skill, effect_value);
    Change(*event.seg);
  }
  void OnSegDamageAfter(const BuffEvent& event) override {
    if (!IsOwn(event)) return;
    GiveBack(*event.skill, *event.seg);
    // The first segment that finishes uses the buff up, even if the attack has more.
    to_be_deleted = true;
  }
  void OnAttack(const BuffEvent& hit) override {
    // The displayer id keeps other normal attacks of the giver from bringing the effects too.
    if (!IsGiver(hit.attacker) || hit.displayer_id != displayer_id) return;
    if (hit.skill->skill_type != EnumRPGBattleSkillType::NormalAttack) return;
    BSMBuffUtil::EffectList effects;
    for (const BSMSkillSegment* segment : source_skill->passive_skill) {
      effects.insert(effects.end(), segment->effect_list.begin(), segment->effect_list.end());
    }
    BSMBuffUtil::TriggerSkillUsed(hit.attacker, hit.target, effects, false);
  }

 protected:
  static void SetSuffixes(LogicSkillPlayer& player, std::string_view show, std::string_view trigger) {
    player.skill_show_id_suffix = show;
    player.trigger_suffix = player.animation_clip_name_suffix = trigger;
  }
  virtual void Show(LogicSkillPlayer& player) = 0;
  virtual void Change(BSMSkillSegment&) {}
  virtual void Restore(BSMSkillSegment& segment) = 0;

  int32_t displayer_id = -1;

 private:
  bool IsOwn(const BuffEvent& event) const {
    return event.skill->skill_index == giver_card->m_card->m_normal_attack->skill_index &&
           event.displayer_id == displayer_id;
  }
  static void SetFirstFactor(RPGBattleSkill& skill, int32_t ratio) {
    auto& rows = skill.skill_factor_list;
    // A skill without factor rows keeps its table as it is; otherwise just the first number of the
    // first row changes.
    if (!rows.empty() && !rows.front().empty()) rows.front().front() = ratio;
  }
  // The plain ratio, whatever stood there before.
  void GiveBack(RPGBattleSkill& skill, BSMSkillSegment& segment) {
    SetFirstFactor(skill, 10000);
    Restore(segment);
    m_skill = nullptr;
  }

  RPGBattleSkill* m_skill = nullptr;  // while it is changed
  BSMSkillSegment* m_segment = nullptr;
};

class BSMBuffFlame : public EmpoweredAttack {
 protected:
  void Show(LogicSkillPlayer& player) override {
    SetSuffixes(player, "flame", "flame");
    // Leaves a mark for BSMBuffLightning::Show, until Restore takes it away.
    GiverImpact().displayer_flame.insert(displayer_id);
  }
  void Restore(BSMSkillSegment&) override { GiverImpact().displayer_flame.erase(displayer_id); }
};

// It also strikes around its target.
class BSMBuffLightning : public EmpoweredAttack {
 public:
  void OnAdded(const BuffEvent& event) override {
    m_attack_range_x = GiverShare(1);
    m_attack_range_y = GiverShare(2);
    // The base finds the displayer and calls Show; without it displayer_id would stay at -1 and
    // the buff would have no attack.
    EmpoweredAttack::OnAdded(event);
  }

 protected:
  void Show(LogicSkillPlayer& player) override {
    const bool is_burning = GiverImpact().displayer_flame.contains(displayer_id);
    // The show suffix joins the two names with a hyphen, the trigger and clip suffix with an
    // underscore, so one string cannot serve for both.
    SetSuffixes(player, is_burning ? "flame-lightning" : "lightning", is_burning ? "flame_lightning" : "lightning");
  }
  void Change(BSMSkillSegment& segment) override { SetRange(segment, m_attack_range_x, m_attack_range_y); }
  void Restore(BSMSkillSegment& segment) override { SetRange(segment, fp::_0, fp::_0); }

 private:
  fp m_attack_range_x, m_attack_range_y;
};

// -- A skill may by chance strike a wider area, each unit in it less hard. The number is drawn for every segment of
// every skill.
class BSMBuffAttackBecomeRange : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    attack_range_x = HolderShare(1);
    attack_range_y = HolderShare(2);
    damage_factor = HolderParameter(3);
    skill_index = HolderParameter(4);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    GiveBack();
  }
  void OnSegDamageBefore(const BuffEvent& event) override {
    const int32_t roll = Roll();
    RPGBattleSkillDamage& damage = *event.seg->skill_damage;
    // Later segments of a normal attack get this target type whatever the roll says, and GiveBack,
    // which knows only the ranges, leaves it in place.
    if (event.skill->IsNormalAttack() && event.seg->index > 0) {
      damage.target_type = EnumBSMTargetType::NearestExcludeAllFrontSkillSegmentOneTargets;
    }
    // A roll equal to effect_value still widens: with 3000, a roll of 3000 passes and 3001 does
    // not.
    if (event.skill->skill_index != skill_index || effect_value < roll) return;
    // Were the same segment still wide, the lines below would take the wide range for the original
    // one and keep it for good.
    GiveBack();  // a cast inside another
    origin_attack_range_x = damage.damage_range_x;
    origin_attack_range_y = damage.damage_range_y;
    m_widened = event.seg;
    SetRange(*m_widened, attack_range_x, attack_range_y);
  }
  void OnSegDamageAfter(const BuffEvent& event) override {
    if (event.skill->skill_index == skill_index) GiveBack();
  }
  int32_t OnBeforeAttack(LogicCharacter* attacker, int32_t damage, EnumBSMDamageCalculateMode) override {
    if (!m_widened || !IsHolder(attacker)) return damage;
    // With damage_factor 6000 a blow of 500 is cut to 300.
    return Buffs::PartsOf(damage, damage_factor);
  }
  void OnAttack(const BuffEvent& hit) override {
    if (m_widened && IsHolder(hit.attacker) && hit.skill->IsNormalAttack()) ShowEffect(hit.target);
  }

 private:
  void GiveBack() {
    if (m_widened) SetRange(*m_widened, origin_attack_range_x, origin_attack_range_y);
    m_widened = nullptr;
  }

  fp attack_range_x, attack_range_y;
  int32_t damage_factor = 0;  // what is left of each blow, per ten thousand
  int32_t skill_index = 0;
  fp origin_attack_range_x, origin_attack_range_y;
  // Non-null exactly while the ranges are changed. The two origin values mean something only then,
  // and the blow hooks take it as their sign.
  BSMSkillSegment* m_widened = nullptr;
};

// -- The normal attack becomes magic that strikes an area, for good, and is stronger while the buff lasts.
class BSMBuffRangeDamageNormalAttack : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { SetShow("lightning"); }
  void OnRemoved(const BuffEvent&) override { SetShow(""); }
  void OnSegDamageBefore(const BuffEvent& event) override {
    if (!event.skill->IsNormalAttack()) return;
    SetRange(*event.seg, range_x, range_y);
    auto& infos = event.seg->skill_damage->damage_info_list;
    if (!infos.empty()) infos.front().damage_calculate_mode = EnumBSMDamageCalculateMode::MagicDamage;
  }
  fp CalculateDamageMutiple(LogicCharacter* attacker, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill* skill,
                            bool) override {
    // Nothing is stored for this part, so unlike the segment's new range it ends with the buff.
    return IsHolder(attacker) && skill->IsNormalAttack() ? Factor() : fp::_0;
  }

 private:
  void SetShow(std::string_view suffix) {
    // The suffixes sit on the holder's skill and not in the buff, so OnRemoved has to write them
    // again.
    RPGBattleSkill& attack = *target_card->m_card->m_normal_attack;
    attack.skill_show_id_suffix = attack.skill_action_id_suffix = suffix;
  }
};

// -- Each segment of the second skill also hurts everybody in the buff's own reach and carries the holder on.
class BSMBuffWhirlwindSlash : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { SetShow("evo"); }
  void OnRemoved(const BuffEvent&) override { SetShow(""); }
  void OnSegDamageBefore(const BuffEvent& event) override {
    const auto player = event.skill->m_temp_skill_player.lock();
    // The number 2 here and position 1 in SetShow must name the same skill. Without a living
    // player the damage is left out together with the move.
    if (event.skill->skill_index != 2 || !player) return;
    for (LogicCharacter* unit : Targets(target_card, affect_range, ShapeType::Rectangle, range_x, range_y)) {
      DoDamage(target_card, unit, effect_value, source_skill->calc_mode);
    }
    // A fresh action for each segment, handed to the player of this very cast; its distance is the
    // buff's range_y as a whole number.
    RPGBattleEffectAction action;
    action.action_type = EnumRPGBattleEffectActionType::Move;
    action.move = std::make_shared<RPGBattleActionMove>();
    action.move->target_type = EnumRPGBattleMoveTargetType::MoveShifter;
    action.move->end_pos_target_distance = range_y.AsInt();
    action.move->time = 5000;
    player->DisplayAction(action);
    PlaySound(BattleSound::BuffNormal);
  }

 private:
  void SetShow(std::string_view suffix) {
    const auto& skills = target_card->m_card->m_skill_list;
    if (skills.size() > 1) skills[1]->skill_show_id_suffix = skills[1]->skill_action_id_suffix = suffix;
  }
};

}  // namespace

void AddSegmentKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffFlame>(Flame);
  kinds.Add<BSMBuffLightning>(Lightning);
  kinds.Add<BSMBuffAttackBecomeRange>(AttackBecomeRange);
  kinds.Add<BSMBuffRangeDamageNormalAttack>(RangeDamageNormalAttack);
  kinds.Add<BSMBuffWhirlwindSlash>(WhirlwindSlash);
}
