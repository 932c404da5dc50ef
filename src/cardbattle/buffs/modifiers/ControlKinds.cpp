/*
 * Fills the registry with buffs that stun, hold, silence, freeze or turn a unit, make it immune,
 * or mark it. Table rows mostly throw switches in the unit's Impact or write a setting that is put
 * back at the end. The classes serve kinds that have more to do at removal, such as thawing the
 * view, returning the unit to its place or closing a picture. Several kinds share a switch, while
 * silences are counted and add up.
 */
#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/modifiers/Modifier.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"

// Buffs that control a unit, make it immune or mark it. Their switches are not reference-counted: the first buff
// to end frees the unit.

using namespace Modify;
using enum EnumBSMBuffType::Id;
using enum ModifierRow::Whom;
using enum ModifierRow::Trait;

namespace {

// Silences are counted rather than switched. Two of them bring m_muted_num to 2, and the end of
// the first leaves 1, so the skill stays muted until the last has gone.
void Silence(Modifier& buff, RPGBattleSkill* skill) {
  buff.Keep(UndoableChange::Add(skill->m_muted_num, 1));
}

// All but the ultimate.
void SilenceSkills(Modifier& buff, LogicCharacter* holder) {
  for (RPGBattleSkill* skill : holder->m_card->m_skill_list) {
    if (!skill->IsActiveSkill()) Silence(buff, skill);
  }
}

// The holder can only strike its own side. Segments come and go meanwhile, so each remembers its rule.
void TurnAgainstFriends(Modifier& buff, LogicCharacter* holder) {
  // Unlike SilenceSkills, this spares no skill in the list, not even the ultimate, which leaves
  // the holder its normal attack.
  for (RPGBattleSkill* skill : holder->m_card->m_skill_list) Silence(buff, skill);
  for (const BSMSkillSegment* segment : holder->m_card->m_normal_attack->normal_skill) {
    EnumBSMTargetType& rule = segment->skill_damage->target_type;
    // The old rule is passed by value as the last argument, so it is copied before Set overwrites
    // the field. The undo then writes that copy back into the same segment.
    buff.Keep(UndoableChange::Set(rule, EnumBSMTargetType::NormalAttackSelf, rule));
  }
}

void AttackFarEnemies(Modifier& buff, LogicCharacter* holder) {
  // Only a source skill with at least two entries in skill_factor_list lengthens the buff. Without
  // a source skill, or with a shorter list, the duration stays as it is. The seconds become frames
  // because duration counts frames.
  if (buff.source_skill && buff.source_skill->skill_factor_list.size() > 1) {
    buff.duration += LogicBattleUtil::TimeToFrame(buff.GiverValue(2));  // in whole seconds
  }
  // The end writes NormalAttackEnemy, not the rule that was found here.
  buff.Keep(UndoableChange::Set(ImpactOf(holder).m_normal_attack_target, EnumBSMTargetType::FarestEnemy,
                                EnumBSMTargetType::NormalAttackEnemy));
}

void HoldWithBlow(Modifier& buff, LogicCharacter* holder) {
  const int32_t damage = buff.Parameter(0);
  // The hold is in place before the blow lands. Only the hold is a change that ends with the buff;
  // the damage stays.
  SwitchOn<&Impact::m_cant_move>(buff, holder);
  buff.DoDamage(buff.giver_card, holder, damage, EnumBSMDamageCalculateMode::PhysicalDamage,
                {.is_attack_damage = true});
}

// Giver rows act on the unit that gave the buff, Holder rows on the one that has it. Kinds that
// name the same field share one switch: if Twining lasts 90 frames and CantMoveInAnyway 60, both
// from the same moment, m_cant_move goes off at frame 60. Check the other rows with a field before
// changing how it is used.
constexpr ModifierRow kControlRows[] = {
    // Control
    {BSMBuffTypeDizzy, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // The switch is on before the stop, so StopByControlled meets a unit that is already dizzy.
       // It gets true here, while Frozen, BlowUp and Exile pass false.
       SwitchOn<&Impact::is_dizzy>(buff, holder);
       holder->StopByControlled(true);
     }},
    {CantMove, Holder, HoldWithBlow},
    {CantMoveInAnyway, Holder, SwitchOn<&Impact::m_cant_move>},
    {CantRotateInAnyway, Holder, SwitchOn<&Impact::m_cant_rotate>},
    {CantSelectedAndMove, Holder, SwitchOn<&Impact::m_forbid_selected, &Impact::m_cant_move, &Impact::m_cant_attack>},
    {Twining, Holder, SwitchOn<&Impact::m_cant_move, &Impact::m_cant_attack>},
    {Mute, Holder, SilenceSkills},
    {Puppet, Holder, TurnAgainstFriends},
    {ChangeNormalAttackTarget, Holder, AttackFarEnemies},
    {Taunt, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // The setting holds the card id of the giver, and -1 once the taunt is over.
       buff.Keep(UndoableChange::Set(ImpactOf(holder).m_taunt_id, buff.giver_card->m_card->id, -1));
     }},

    // Hits and heals
    {Blind, Holder, SwitchOn<&Impact::is_blind>},
    {CantDodge, Holder, SwitchOn<&Impact::cant_dodge>},
    {IgnoreDodge, Holder, SwitchOn<&Impact::ignore_dodge>},
    {CantCure, Holder, SwitchOn<&Impact::is_forbidon_heal>},
    {ForbidCure, Holder, SwitchOn<&Impact::is_forbidon_heal>},
    {ChangeMinHp, Holder, Set<&Impact::m_min_hp>},
    {PureDamage, Giver, SwitchOn<&Impact::ignore_shield, &Impact::ignore_defence, &Impact::ignore_immune_damage>},

    // Immunity
    {DodgePhysicalAttacks, Holder, SwitchOn<&Impact::is_immune_physical_damage>},
    {ImmunePhyscialDamage, Holder, SwitchOn<&Impact::is_immune_physical_damage>},
    {ImmuneMagicDamage, Holder, SwitchOn<&Impact::is_immune_magic_damage>},
    {ImmuneRemoteAttack, Holder, SwitchOn<&Impact::is_immune_remote_damage>},
    {ImmuneCloseAttack, Holder, SwitchOn<&Impact::is_immune_close_damage>},
    {ImmueControlDebuff, Holder, SwitchOn<&Impact::is_immune_controll_debuff>, EndsWithCast},
    {ImmuneDefence, Holder, Set<&Impact::immune_defence>},
    {ProbabilisticImmuneDebuffAndControll, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // One value of the buff serves as both rates, so the two cannot be tuned apart within this
       // kind.
       Set<&Impact::immune_debuff_rate>(buff, holder);
       Set<&Impact::immune_controll_debuff_rate>(buff, holder);
     }},
    {RemoveDebuff, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // The clearing happens once and is not taken back. Only the immunity ends with the buff.
       BSMBuffUtil::ClearAllDeBuff(holder);
       SwitchOn<&Impact::is_immune_debuff>(buff, holder);
     }},
    {RemoveEnbuff, Holder, [](Modifier&, LogicCharacter* holder) { BSMBuffUtil::ClearAllEnBuff(holder); }},

    // Marks and settings
    {Watermark, Holder, SwitchOn<&Impact::is_watermarked>},
    {Foxfire, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // A count, not a switch: two of these buffs make 2, and the end of one leaves 1.
       buff.Keep(UndoableChange::Add(ImpactOf(holder).m_fox_fire_flag, 1));
     }},
    {ChangeAttackForm, Holder,
     [](Modifier& buff, LogicCharacter* holder) { buff.Keep(UndoableChange::Set(ImpactOf(holder).m_form, 1, 0)); }},
    {TotemCantBeDestroyed, Giver,
     [](Modifier& buff, LogicCharacter* giver) {
       Debuger::LogError("图腾不能被销毁");
       SwitchOn<&Impact::cant_destroy_totem>(buff, giver);
     }},
    {SuckingBloodContinueToExistWhenDie, Giver,  // for good
     [](Modifier&, LogicCharacter* giver) {
       Debuger::LogError("--------------------------- 专属被动buff先加 死亡后吸血光环依然存在");
       // Written directly and not through Keep, so the end of this buff leaves it on.
       // ShareBloodSucking reads it when the aura is added, so this buff has to come before the
       // aura.
       ImpactOf(giver).sucking_blood_continue_to_exist_when_die = true;
     }},
};

class BSMBuffFrozen : public Buff {
 public:
  void OnAdded(const BuffEvent&) override {
    Impact().is_frozen = true;
    target_card->StopByControlled(false);
    View().SetFrozen(target_card, true);
  }
  void OnRemoved(const BuffEvent&) override {
    Impact().is_frozen = false;
    View().SetFrozen(target_card, false);
  }
};

// Up in the air while it lasts, and back to where the holder stood.
class BSMBuffBlowUp : public Buff {
 public:
  void OnAdded(const BuffEvent&) override {
    // The place must be noted before the unit is thrown up, or the end would put it back somewhere
    // in the air.
    m_original_pos = target_card->GetPosition();
    target_card->StopByControlled(false);
    Impact().is_blowed_up = true;
    // The flight gets its length once, converted from the frames of the buff. A later change of
    // duration is not passed on from here.
    target_card->BlowedUp(LogicBattleUtil::FrameToTime(duration));
  }
  void OnRemoved(const BuffEvent&) override {
    Impact().is_blowed_up = false;
    target_card->SetPosition(m_original_pos);
  }

 private:
  Vector3Fix m_original_pos;
};

// The holder turns to stone, and nobody can touch it.
class BSMBuffExile : public Buff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    target_card->StopByControlled(false);
    Impact().is_exile = Impact().m_forbid_selected = true;
    // What counts for the battle must stand above this return, since a battle without a show
    // leaves here. Below it there is only display.
    if (mLogicBattleManager->m_skip_show) return;
    // The speed has to be read before it is set to 0. Read afterwards, it would be 0, and the unit
    // would stay motionless after the buff.
    m_animator_speed = fp(View().GetAnimatorSpeed(target_card));
    View().SetAnimatorSpeed(target_card, 0);
    View().SetStone(target_card, true);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    Impact().is_exile = Impact().m_forbid_selected = false;
    View().SetAnimatorSpeed(target_card, m_animator_speed.AsFloat());
    View().SetStone(target_card, false);
  }

 private:
  fp m_animator_speed;
};

class BSMBuffImmuneDamage : public Buff {
 public:
  void OnAdded(const BuffEvent&) override {
    // The ImmueControlDebuff row uses is_immune_controll_debuff too, so whichever of the two ends
    // first turns it off for both.
    Impact().is_immune_controll_debuff = Impact().is_immune_damage = true;
    // The handle is kept because the picture is closed by it at the end. It may be empty, which
    // OnRemoved checks.
    m_bar = View().ShowPicture(BuffPicture::ImmunityBar, this);
    if (source_skill) View().PlaySound(BattleSound::SkillForepartEnd, giver_card, source_skill->skill_index);
  }
  void OnRemoved(const BuffEvent&) override {
    Impact().is_immune_controll_debuff = Impact().is_immune_damage = false;
    if (m_bar) View().EndPicture(m_bar);
  }

 private:
  Shown m_bar;
};

// The holder takes its own side for the enemy and cannot cast its ultimate. Both are reference-counted.
class BSMBuffHighLevelCharm : public Buff {
 public:
  void OnAdded(const BuffEvent&) override {
    ++Impact().is_charmed_mute;
    SilenceUltimate(1);
  }
  void OnRemoved(const BuffEvent&) override {
    SilenceUltimate(-1);
    // The check keeps the count from going below 0, where a later charm would only bring it back
    // to 0.
    if (Impact().is_charmed_mute > 0) --Impact().is_charmed_mute;
  }

 private:
  // This works on the same m_muted_num as Silence, so the two add up: an ultimate muted by Puppet
  // and by a charm stands at 2, and at 1 when the charm ends. The skills are looked up again at
  // the end, so the list and the answer of IsActiveSkill must be the same both times.
  void SilenceUltimate(int32_t change) {
    for (RPGBattleSkill* skill : target_card->m_card->m_skill_list) {
      if (skill->IsActiveSkill()) skill->m_muted_num += change;
    }
  }
};

}  // namespace

void AddControlKinds(BuffRegistry& kinds) {
  AddRows(kinds, kControlRows);
  kinds.Add<BSMBuffFrozen>(Frozen);
  kinds.Add<BSMBuffBlowUp>(BlowUp);
  kinds.Add<BSMBuffExile>(Exile);
  kinds.Add<BSMBuffImmuneDamage>(ImmuneDamage);
  kinds.Add<BSMBuffHighLevelCharm>(HighLevelCharm);
}
