/*
 * Runs one short action per hit, chosen by a table. HitReaction receives each attack event, checks
 * it against its row for side, damage and skill, and calls the row's function only if all three
 * agree. The functions get the buff for its values and helpers and the event for the units
 * involved. The buff itself keeps no state between hits; what the actions change lives on the
 * cards or in the calls they make.
 */
#include <optional>

#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// Buffs that do one thing after each hit that their holder deals or takes. Attacker and target hear of the same hits.

using enum EnumBSMBuffType::Id;

namespace {

class HitReaction;
struct HitReactionRow {
  enum Side : uint8_t { Dealt, Taken, Either };

  int32_t effect_id;
  Side side;
  SkillTest skill;
  void (*act)(HitReaction& buff, const BuffEvent& hit);
  // Off by default, so rows without it, such as the dizziness ones, also act on hits that did no
  // damage.
  bool needs_damage = false;
  std::optional<UnitCue> text = {};  // floating text over the holder when it gets the buff
};

class HitReaction : public ReactingBuff {
 public:
  explicit HitReaction(const HitReactionRow* row) : m_row(row) {}

  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    if (m_row->text) View().Play(target_card, *m_row->text);
  }
  void OnAttack(const BuffEvent& hit) override {
    // For Dealt the attacker must be the holder, for Taken it must be someone else. Taken does not
    // compare the target, but relies on the event reaching only the two units involved.
    if (m_row->side != HitReactionRow::Either && IsHolder(hit.attacker) != (m_row->side == HitReactionRow::Dealt))
      return;
    if (m_row->needs_damage && hit.damage == 0) return;
    // A row with kAnySkill passes without the skill being touched; the other tests call a method
    // on it and need one to be there.
    if (Fits(hit.skill, m_row->skill)) m_row->act(*this, hit);
  }

 private:
  const HitReactionRow* m_row;
};

// The effect type is a template argument, so that each instance is a plain function that fits into
// a row. The holder counts as the giver.
template <int32_t Type>
void ImpairTarget(HitReaction& buff, const BuffEvent& hit) {
  buff.Impair(Type, buff.target_card, hit.target, Buffs::FramesOf(fp(buff.effect_value)));
}

// The holder gains the part of the base attribute that its target loses. Both keep it so.
template <auto Attribute, auto TargetsFactor, auto HoldersFlat>
void Steal(HitReaction& buff, const BuffEvent& hit) {
  RPGBattleCard& card = *hit.target->m_card;
  // Measured before the factor below is lowered, so this theft does not shrink its own gain.
  const int32_t stolen = buff.ByParts(card.*Attribute);
  // Losses multiply while gains add up: with a factor of 0.9, two hits leave the target 0.81 of
  // the attribute.
  card.round_buff_impact.*TargetsFactor *= Buffs::LoweredBy(buff.effect_value);
  buff.target_card->m_card->round_buff_impact.*HoldersFlat += stolen;
  buff.View().Play(buff.target_card, UnitCue::SelfIncreasedDamageHud);
}

// When the holder is the one hit, it loses what it gains.
void StealIntelligenceOf(HitReaction& buff, const BuffEvent& hit) {
  hit.target->m_card->round_buff_impact.m_intelligence -= buff.effect_value;
  buff.target_card->m_card->round_buff_impact.m_intelligence += buff.effect_value;
}

using Card = RPGBattleCard;
using Impact = BSMBuffImpact;
constexpr HitReactionRow kHitRows[] = {
    // Health
    {StealLife, HitReactionRow::Side::Dealt, kAnySkill,
     [](HitReaction& buff, const BuffEvent& hit) {
       buff.Heal(buff.target_card, buff.target_card, buff.ByFactor(*hit.damage));
     },
     true},
    {AttackRecoverLoseHp, HitReactionRow::Side::Dealt, kAnySkill,
     [](HitReaction& buff, const BuffEvent&) {
       const Card& card = *buff.target_card->m_card;
       // A share of the missing HP, so the heal grows as the holder weakens and is nothing at full
       // HP.
       buff.Heal(buff.target_card, buff.target_card, buff.ByParts(card.MaxHp() - card.m_real_cur_hp));
     },
     true},
    {LoseHp, HitReactionRow::Side::Dealt, kAnySkill,
     [](HitReaction& buff, const BuffEvent&) {
       LogicCharacter* holder = buff.target_card;
       // Taken from current HP, so the cost falls with each hit.
       holder->DecreaseHP(buff.ByFactor(holder->m_card->m_real_cur_hp), holder, EnumRPGBattleHudType::MagicDamage);
     },
     true},
    {PureDamageBaseTargetHp, HitReactionRow::Side::Dealt, kAnySkill,
     [](HitReaction& buff, const BuffEvent& hit) {
       // The share is of the HP that the target has left when the reaction runs. At a tenth, 1000
       // HP cost 100, and the 900 then left cost 90.
       buff.DoDamage(buff.target_card, hit.target, buff.ByFactor(hit.target->m_card->m_real_cur_hp),
                     EnumBSMDamageCalculateMode::MagicDamage);
     },
     true},

    // Control
    {BeAttackedAttackerDizzy, HitReactionRow::Side::Taken, kAnySkill,
     [](HitReaction& buff, const BuffEvent& hit) {
       // The roles are turned round here: the holder was hit, and the attacker is the one
       // impaired.
       buff.Impair(BSMBuffTypeDizzy, buff.target_card, hit.attacker, Buffs::FramesOf(fp(buff.effect_value)));
     }},
    {Fox1SkillBlinding, HitReactionRow::Side::Dealt, kUltimate, ImpairTarget<Blind>},
    {Fox1SkillDizzy, HitReactionRow::Side::Dealt, kUltimate, ImpairTarget<BSMBuffTypeDizzy>},

    // Attributes
    {StealPhysicalAttack, HitReactionRow::Side::Dealt, kNormalAttack,
     Steal<&Card::m_real_physical_attack, &Impact::m_physical_attack, &Impact::m_physical_attack_value>},
    {StealMagicAttack, HitReactionRow::Side::Dealt, kNormalAttack,
     Steal<&Card::m_real_magic_attack, &Impact::m_magic_attack, &Impact::m_magic_attack_value>},
    {StealIntelligence, HitReactionRow::Side::Either, kNormalAttack, StealIntelligenceOf},
    {NormalAttackAddExergy, HitReactionRow::Side::Dealt, kNormalAttack,
     [](HitReaction& buff, const BuffEvent&) {
       buff.target_card->AddEnergy(buff.effect_value, true, EnumEnergyChangeType::General, true);
     },
     false, UnitCue::IncreasedEnergyRecoverHud},

    // Further effects
    {AttackTriggerBuff, HitReactionRow::Side::Dealt, kAnySkill,
     [](HitReaction& buff, const BuffEvent& hit) {
       buff.Trigger(BSMEffectTriggerCondition::TriggerByAttackTriggerBuff, hit.target);
     }},
    {NormalAttackBuffTrigger, HitReactionRow::Side::Dealt, kNormalAttack,
     [](HitReaction& buff, const BuffEvent&) {
       // Here the holder is handed over as the target for the rules, while the row above hands
       // over the unit that was hit.
       buff.Trigger(BSMEffectTriggerCondition::NormalAttack, buff.target_card);
     }},
};

}  // namespace

void AddHitKinds(BuffRegistry& kinds) {
  // By reference, since each buff keeps the address of its row in the static table.
  for (const HitReactionRow& row : kHitRows) kinds.Add<HitReaction>(row.effect_id, &row);
}
