/*
 * Hooks one-shot actions into the buff system: a table pairs effect ids with free functions, and
 * Modifier::OnAdded calls the matching function with the holder when the buff arrives. None of the
 * functions records a change through Keep, so what they do to energy, HP, factors and flags
 * remains when the buff is removed. Further work goes through BSMBuffUtil, the source skill or,
 * where it must wait, the battle's frame timer. StealEnergy is the one row with EndsWithCast, so
 * it alone also passes the arrival on to Buff::OnAdded.
 */
#include <algorithm>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/BuffWalks.h"
#include "cardbattle/buffs/modifiers/Modifier.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"

// Buffs that act once, on arrival: energy and HP change hands, somebody is hit, freed or revived, further effects fire.

using namespace Modify;
using enum EnumBSMBuffType::Id;
using enum ModifierRow::Whom;
using enum ModifierRow::Trait;

namespace {

constexpr auto kPhysical = EnumBSMDamageCalculateMode::PhysicalDamage;
constexpr auto kGeneral = EnumEnergyChangeType::General;

// -- Energy

// The giver pays at least what the skill asks, even when less fits in.
void PourEnergy(Modifier& buff, LogicCharacter* holder) {
  const RPGBattleCard& card = *holder->m_card;
  const int32_t price = buff.GiverParameter(1);
  // The value counts in ten-thousandths of the holder's maximum: 3000 of a maximum of 1000 is a
  // share of 300.
  const int32_t share = (fp(card.m_max_energy) * fp(buff.effect_value) / fp::_10000).AsInt();
  // The share is cut to the room that is left. At 900 of 1000 energy, a share of 300 shrinks to
  // 100.
  const int32_t fitting = std::min(card.m_max_energy, share + card.m_cur_energy) - card.m_cur_energy;
  // With a price of 200 and 100 fitting, the giver is charged 200 and the holder gets 100. With
  // 300 fitting, both amounts are 300.
  buff.giver_card->DecreaseEnergy(std::max(price, fitting), false, kGeneral);
  holder->AddEnergy(fitting, true, kGeneral, true);
}

void StealEnergyOf(Modifier& buff, LogicCharacter* holder) {
  // The value is a flat amount here, not a share. Both calls use it as it stands, whatever the
  // holder had.
  holder->DecreaseEnergy(buff.effect_value, true, kGeneral);
  buff.giver_card->AddEnergy(buff.effect_value, true, kGeneral, true);
}

// The units of the holder's side, dead or alive, whose card is of the type that the value names.
CharacterList FriendsOfType(const Modifier& buff, const LogicCharacter* holder) {
  CharacterList friends = buff.mLogicBattleManager->GetSelfCampCharacterList(holder, true);
  std::erase_if(friends, [&buff](const LogicCharacter* unit) { return unit->m_card->type_id != buff.effect_value; });
  return friends;
}

// One matching friend is enough and further ones add nothing. A dead friend counts as well,
// because FriendsOfType keeps the dead.
void GainEnergyFromFriend(Modifier& buff, LogicCharacter* holder) {
  const int32_t energy = buff.HolderParameter(1);
  if (!FriendsOfType(buff, holder).empty()) holder->AddEnergy(energy, true, kGeneral, true);
}

void GainRecoveryFromFriend(Modifier& buff, LogicCharacter* holder) {
  const int32_t share = buff.HolderParameter(1);
  // The factor is multiplied directly instead of through Keep, so the raise outlasts the buff and
  // several such buffs multiply.
  if (!FriendsOfType(buff, holder).empty()) ImpactOf(holder).m_decrease_energy_recover_factor *= Buffs::RaisedBy(share);
}

void GiveEnergyToFriend(Modifier& buff, LogicCharacter* holder) {
  const int32_t energy = buff.HolderParameter(1);
  const CharacterList friends = FriendsOfType(buff, holder);
  // Only the last match can receive the energy; if it is dead, nobody does. The test for an empty
  // list must come first, since back() needs an element.
  if (friends.empty() || friends.back()->m_card->is_dead) return;
  friends.back()->AddEnergy(energy, true, kGeneral, true);
}

// -- HP

void BurnHolder(Modifier& buff, LogicCharacter* holder) {
  // The holder's current HP is the base of the amount. The loss goes straight to DecreaseHP and
  // not through DoDamage, as the strikes below do.
  holder->DecreaseHP(buff.GetFinalEffectValue(holder->m_card->m_real_cur_hp), buff.giver_card,
                     EnumRPGBattleHudType::MagicDamage);
}

void Strike(Modifier& buff, LogicCharacter* holder) {
  const EnumBSMDamageCalculateMode mode = buff.source_skill->calc_mode;
  const RPGBattleCard& giver = *buff.giver_card->m_card;
  // Any mode other than physical strikes with the giver's magic attack. The same mode then goes to
  // the calculator and to DoDamage, so attack, calculation and hit agree.
  const int32_t attack = mode == kPhysical ? giver.m_real_physical_attack : giver.m_real_magic_attack;
  const auto blow = buff.Calculator().CalBuffDamage(buff.ByFactor(attack), buff.giver_card, holder, mode, true);
  buff.DoDamage(buff.giver_card, holder, blow.damage, mode, {.attack_effect = blow.attack_effect});
}

void StrikeByIntelligence(Modifier& buff, LogicCharacter* holder) {
  // It is the intelligence of the unit being hit that counts, and the buff's value plays no part:
  // 2500 make 25 damage.
  const int32_t damage = (fp(holder->m_card->TotalIntelligence()) / fp::_100).AsInt();
  buff.DoDamage(buff.giver_card, holder, damage, EnumBSMDamageCalculateMode::MagicDamage);
}

// The weakest friend is chosen before the holder pays.
void GiveOwnHp(Modifier& buff, LogicCharacter* holder) {
  buff.special_show = true;
  // About a fifth of the current HP, not of the maximum: a holder with 1000 left pays about 200,
  // however large its full HP is.
  const int32_t hp = (fp(2) / fp(10) * fp(holder->m_card->m_real_cur_hp)).AsInt();
  const CharacterList friends = buff.Targets(holder, EnumBSMTargetType::FriendMinCurrentHP);
  // The holder pays even if no friend is found; the test for that comes afterwards.
  holder->DecreaseHP(hp, holder, EnumRPGBattleHudType::MagicDamage);
  if (friends.empty()) return;
  buff.Calculator().TakeCure(holder, friends.front(), buff.ByParts(hp));
  buff.ShowEffect(friends.front());
}

// If the holder is the healthier of the two it is hit, else the giver gets a shield; both a while later.
void BalanceHp(Modifier& buff, LogicCharacter* holder) {
  // The picture comes at 1 and the hit at 1.5, so the effect is on screen before the HP changes.
  // Keep the first delay the shorter one.
  constexpr int32_t kPictureDelay = LogicBattleUtil::TimeToFrame(fp::_1);
  constexpr int32_t kDelay = LogicBattleUtil::TimeToFrame(fp(15) / fp(10));
  LogicCharacter* giver = buff.giver_card;
  LogicFrameTimer& timer = *buff.mLogicBattleManager->mLogicFrameTimer;
  const fp givers = Buffs::HpLeft(*giver->m_card), holders = Buffs::HpLeft(*holder->m_card);
  // A row of the skill says how much of the difference counts.
  const auto amountOf = [&buff](int32_t row, fp difference, const LogicCharacter* unit) {
    const fp factor = buff.Row(row);
    // The row is in ten-thousandths and the difference is one of HP shares. With a row of 5000,
    // shares of 0.75 and 0.5 and a maximum of 8000, this gives 5000 * 0.25 / 10000 * 8000 = 1000.
    return (factor * difference / fp::_10000 * fp(unit->m_card->MaxHp())).AsInt();
  };

  // Shares are compared, not HP points, so a small unit at full health counts as healthier than a
  // big wounded one. With equal shares neither branch runs.
  if (holders > givers) {
    buff.ShowEffect(holder, "shield");
    const int32_t damage = amountOf(0, holders - givers, holder);
    // The amount is settled on arrival, but the delayed calls reach the units through a reference
    // to the buff. The buff object therefore has to exist until the last of them has run.
    timer.DelayFrame(kPictureDelay, [&buff] {
      buff.ShowEffect(buff.target_card, "damage");
      buff.PlaySound(BattleSound::BuffNormal);
    });
    timer.DelayFrame(kDelay, [&buff, damage] { buff.DoDamage(buff.giver_card, buff.target_card, damage, kPhysical); });
  } else if (givers > holders) {
    buff.ShowEffect(giver, "shield");
    const int32_t shield = amountOf(1, givers - holders, giver);
    timer.DelayFrame(kDelay, [&buff, shield] {
      buff.PlaySound(BattleSound::BuffSpecial);
      // The giver shields itself. This is a buff of its own with a copy of the duration, which
      // starts to count only when the delay is over.
      BSMBuffUtil::AddBuffToTargetNotBySkill({.type = UniversalShield,
                                              .giver = buff.giver_card,
                                              .target = buff.giver_card,
                                              .duration = buff.duration,
                                              .interval = 1000,
                                              .effect_value = shield,
                                              .effect_from = EnumBSMEffectFrom::PurePassiveSkill});
    });
  }
}

// -- Foxfires, control and revival

void DetonateFoxfires(Modifier& buff, LogicCharacter* holder) {
  // The foxfires are gathered in a list of their own first, because RemoveBuff below changes the
  // list that they come from.
  std::vector<BSMBuffBase*> fires;
  std::ranges::copy_if(holder->m_card->buff_list, std::back_inserter(fires),
                       [](const BSMBuffBase* other) { return other->effect_id == Foxfire; });
  const int32_t count = static_cast<int32_t>(fires.size());

  LogicCharacter* giver = buff.giver_card;
  if (buff.IsImproved()) {
    const BSMBuffBase* rate = giver->GetBuff(FoxfireFrozenRate);
    const int32_t frozen_rate = rate ? rate->effect_value : 0;
    const RPGBattleSkill* equipment = giver->m_card->mEquipSkill;
    // The chance grows with the foxfires: a rate of 2000 and three of them set 6000 against the
    // roll. The roll stands before the test for equipment, so an improved buff rolls even without
    // an equipment skill; swapping the two would change how many rolls are made.
    if (frozen_rate * count >= buff.Roll() && equipment) {
      BSMBuffUtil::TriggerEffectListToTarget(
          BSMBuffUtil::GetPassiveSkillEffectListByTriggerCondition(equipment, BSMEffectTriggerCondition::SkillUsed),
          giver, holder);
    }
  }
  if (fires.empty()) return;
  for (BSMBuffBase* fire : fires) BSMBuffUtil::RemoveBuff(fire, holder);
  // The count was taken before the removal, so the damage still covers all of them: 4 foxfires at
  // a value of 50 make 200 in one hit.
  buff.DoDamage(giver, holder, count * buff.effect_value, kPhysical);
}

void FreeFromControl(Modifier&, LogicCharacter* holder) {
  // Buffs are removed during the walk, which a plain loop over buff_list would not bear.
  for (BSMBuffBase* other : DownwardWalk(holder, DownwardWalk::Behind::PassOver)) {
    // Either the buff's own flag or its type makes it a control. Those that can't be dispelled
    // stay on the holder.
    const bool is_control = other->is_controll_buff || BSMBuffUtil::IsControlTypeBuff(other->effect_id);
    if (is_control && BSMBuffUtil::BuffCanBeDispeled(*other)) BSMBuffUtil::RemoveBuff(other, holder);
  }
}

// The skill's own segments revive. Each giver does this once in a wave.
void ReviveBySkill(Modifier& buff, LogicCharacter*) {
  auto& revivers = buff.mLogicBattleManager->HaveRevivedCurWaveDict;
  if (revivers.Contains(buff.giver_card->m_card->id)) return;
  // The giver is marked before the skill is used, so another revival buff from it that arrives
  // during that use already stops at the test above.
  revivers[buff.giver_card->m_card->id] = true;
  buff.UseSourceSkill();
}

// -- Further effects

void FireRandomControl(Modifier& buff, LogicCharacter* holder) {
  const BSMBuffUtil::EffectList effects = BSMBuffUtil::GetSkillSegmentEffectListByTriggerCondition(
      buff.source_skill_segment, BSMEffectTriggerCondition::RandomControll);
  // PickIndex needs at least one candidate. A segment without such effects leaves the buff without
  // any result.
  if (effects.empty()) return;
  const int32_t count = static_cast<int32_t>(effects.size());
  BSMEffect* effect = effects[buff.mLogicBattleManager->m_random_generator.PickIndex(count)];
  BSMBuffUtil::TriggerEffectListToTarget({effect}, buff.giver_card, holder);
}

void FireByRate(Modifier& buff, LogicCharacter* holder) {
  buff.TriggerSkillPassiveEffect(holder, buff.source_skill, BSMEffectTriggerCondition::RateTrigger);
}

void FireSkillBuffs(Modifier& buff, LogicCharacter* holder) {
  // The value counts the skills from 1: a value of 3 asks for index 2.
  BSMBuffUtil::TriggerSkillPassivePartEffect(holder, holder->GetSkillByTypeAndIndex(false, buff.effect_value - 1),
                                             BSMEffectTriggerCondition::BuffTigger);
}

void SwitchForm(Modifier& buff, LogicCharacter* holder) {
  // The reference makes the flip reach the card itself. A second buff of this kind flips the
  // holder back, while removal leaves the form as it is.
  bool& is_twin = ImpactOf(holder).change_to_twin;
  is_twin = !is_twin;
  buff.View().Play(holder, UnitCue::ChangeTwin);
}

// Every row acts on the holder, and the functions that need the giver take it from the buff. The
// registry is handed the addresses of these rows, so the table must stay at namespace scope and
// not become a local.
constexpr ModifierRow kInstantRows[] = {
    {AddSelfEnergyToTarget, Holder, PourEnergy},
    {StealEnergy, Holder, StealEnergyOf, EndsWithCast},
    {ExistFriendAddEnergy, Holder, GainEnergyFromFriend},
    {ExistFriendIncreaseEnergyRecover, Holder, GainRecoveryFromFriend},
    {FirstCastUltiSkillFriendAddEnergy, Holder, GiveEnergyToFriend},

    {Burn3, Holder, BurnHolder},
    {TakeDamage, Holder, Strike},
    {DamageBaseTargetIntelligence, Holder, StrikeByIntelligence},
    {DamageOrShieldByHpPercent, Holder, BalanceHp},
    {FoxfireDamage, Holder, DetonateFoxfires},
    {Sacrifice, Holder, GiveOwnHp},

    {Revive, Holder, ReviveBySkill},
    {RemoveControlled, Holder, FreeFromControl},
    {RandomControl, Holder, FireRandomControl},
    {RateTrigger, Holder, FireByRate},
    {TriggerSkillBuff, Holder, FireSkillBuffs},
    {ChangeTwin, Holder, SwitchForm},
};

}  // namespace

void AddInstantKinds(BuffRegistry& kinds) {
  AddRows(kinds, kInstantRows);
}
