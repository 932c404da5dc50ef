/*
 * Turns deaths, kills and revivals into energy, attribute gains, speed or lower damage. A handler
 * reads the event, checks it against the holder's side or a unit's slot where that matters, and
 * then changes a unit directly, writes to its impact values or adds another buff. Two classes keep
 * state between events: one a flag that a frame timer clears, the other two lists and an on/off
 * flag that must change together. AddDeathKinds ties the classes to their effect types.
 */
#include <algorithm>

#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// Buffs that turn deaths and kills into energy, strength or speed.

using enum EnumBSMBuffType::Id;

namespace {

// At each death on either side.
class BSMBuffDeadFriendAddEnergy : public ReactingBuff {
 public:
  void OnDead(const BuffEvent&) override {
    for (LogicCharacter* unit : Targets(target_card, affect_range)) {
      unit->AddEnergy(effect_value, false, EnumEnergyChangeType::General, true);
    }
  }
};

// The holder inherits a part of a base attribute of each friend that dies. Summoned heroes leave nothing.
class ImproveBaseDeadCharacter : public ReactingBuff {
 public:
  // The two member pointers choose which attribute of the dead unit is read and which flat bonus
  // of the holder grows, so one class serves four effect types.
  ImproveBaseDeadCharacter(int32_t RPGBattleCard::*attribute, int32_t BSMBuffImpact::*flat)
      : m_attribute(attribute), m_flat(flat) {}

  void OnDead(const BuffEvent& event) override {
    const RPGBattleCard& dead = *event.dead_character->m_card;
    if (dead.is_summon_hero || dead.is_player != target_card->m_card->is_player) return;
    // The gains add up: two dead friends that yield 30 and 20 leave the holder with 50 more.
    Impact().*m_flat += ByParts(dead.*m_attribute);
  }

 private:
  int32_t RPGBattleCard::*const m_attribute;
  int32_t BSMBuffImpact::*const m_flat;
};

class BSMBuffKillEnemyAddExtraEnergy : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    View().Play(target_card, UnitCue::IncreasedEnergyRecoverHud);
  }
  // The kill itself is not looked at, so each one is worth the same effect_value whatever the
  // victim was.
  void OnKillEnemy(const BuffEvent&) override {
    target_card->AddEnergy(effect_value, false, EnumEnergyChangeType::General, false);
  }
};

// Each kill gives the giver a fresh speed-up in place of the running one. A kill's timer may find a later speed-up
// running; the next kill then leaves that to the rules of stacking.
class BSMBuffKillEnemyIncreareSpeed : public ReactingBuff {
 public:
  void OnKillEnemy(const BuffEvent&) override {
    // The flag is up only while the timer of an earlier kill is still running, so a kill after
    // that adds its speed-up without removing anything first.
    if (still_in_speed) BSMBuffUtil::RemoveBuffByType(giver_card, SpeedUpSkill);
    const int32_t frames = LogicBattleUtil::TimeToFrame(Row(1));  // the table has whole seconds here
    BSMBuffUtil::AddBuffToTargetNotBySkill({.type = SpeedUpSkill,
                                            .giver = giver_card,
                                            .target = giver_card,
                                            .duration = frames,
                                            .effect_value = effect_value,
                                            .effect_from = EnumBSMEffectFrom::PurePassiveSkill,
                                            .show_icon = true});
    PlaySound(BattleSound::BuffNormal);
    still_in_speed = true;
    mLogicBattleManager->mLogicFrameTimer->DelayFrame(frames, [this] { still_in_speed = false; });
  }

 private:
  bool still_in_speed = false;
};

// While somebody stands in the front row, those behind take less damage. Who stands behind is settled at the add.
class BSMBuffSpecifyPosCardAliveOtherTeammateDecreaseDamage : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    for (LogicCharacter* unit : mLogicBattleManager->GetSelfCampCharacterList(target_card, false)) {
      (isForward(unit) ? _mforwardTeammateList : _mOtherTeammateList).push_back(unit);
    }
    if (!_mforwardTeammateList.empty()) return SetDecreaseDmg(true);
    // With nobody in front there is nothing to grant. The emptied list makes sure that a revival
    // in the front row before the deletion scales no unit.
    _mOtherTeammateList.clear();
    to_be_deleted = true;
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (isDecreaseEnabled) SetDecreaseDmg(false);
  }
  void OnDead(const BuffEvent& event) override {
    if (!IsFriend(event.dead_character)) return;
    const int32_t slot = event.dead_character->m_card->m_pos;
    // The dead unit is looked up by its slot, not by its pointer. A death behind the front row
    // finds no entry, and erase must not be given end().
    const auto dead =
        std::ranges::find(_mforwardTeammateList, slot, [](const LogicCharacter* unit) { return unit->m_card->m_pos; });
    if (dead != _mforwardTeammateList.end()) _mforwardTeammateList.erase(dead);
    // The last death in front ends the protection. The flag keeps later deaths, and OnRemoved,
    // from taking the same factor back a second time.
    if (_mforwardTeammateList.empty() && isDecreaseEnabled) SetDecreaseDmg(false);
  }
  void OnRevive(const BuffEvent& event) override {
    if (!IsFriend(event.revive_character) || !isForward(event.revive_character)) return;
    // This has to be asked before the push_back. Afterwards the list is never empty, and the
    // protection would not come back with the first revived unit.
    if (_mforwardTeammateList.empty()) SetDecreaseDmg(true);
    _mforwardTeammateList.push_back(event.revive_character);
  }

 private:
  // Slots 0, 1 and 2 are the front row; slot 3 is the first one behind it.
  static bool isForward(const LogicCharacter* unit) { return unit->m_card->m_pos < 3; }
  bool IsFriend(const LogicCharacter* unit) const { return unit->m_card->is_player == target_card->m_card->is_player; }

  // Calls must alternate between true and false, as each one scales every listed unit. The factor
  // is worked out anew from effect_value, so that value must be the same at both calls for them to
  // match.
  void SetDecreaseDmg(bool apply) {
    isDecreaseEnabled = apply;
    const fp factor = Buffs::LoweredBy(effect_value);
    for (LogicCharacter* unit : _mOtherTeammateList) {
      Scale<&BSMBuffImpact::damage_reduction>(unit, factor, apply);
    }
  }

  CharacterList _mforwardTeammateList;  // living
  CharacterList _mOtherTeammateList;
  bool isDecreaseEnabled = false;
};

using Card = RPGBattleCard;
using Impact = BSMBuffImpact;

}  // namespace

void AddDeathKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffDeadFriendAddEnergy>(DeadFriendAddEnergy);
  // The two pointers of a row must name the same attribute; both are plain int32_t members, so the
  // compiler accepts a mixed pair.
  kinds.Add<ImproveBaseDeadCharacter>(ImprovePhysicalAttackBaseDeadCharacter, &Card::m_real_physical_attack,
                                      &Impact::m_physical_attack_value);
  kinds.Add<ImproveBaseDeadCharacter>(ImproveMagicalAttackBaseDeadCharacter, &Card::m_real_magic_attack,
                                      &Impact::m_magic_attack_value);
  kinds.Add<ImproveBaseDeadCharacter>(ImprovePhysicalDefenseBaseDeadCharacter, &Card::m_real_physical_defense,
                                      &Impact::m_physical_defense_value);
  kinds.Add<ImproveBaseDeadCharacter>(ImproveMagicalDefenseBaseDeadCharacter, &Card::m_real_magic_defense,
                                      &Impact::m_magic_defense_value);
  kinds.Add<BSMBuffKillEnemyAddExtraEnergy>(KillEnemyAddExtraEnergy);
  kinds.Add<BSMBuffKillEnemyIncreareSpeed>(KillEnemyIncreareSpeed);
  kinds.Add<BSMBuffSpecifyPosCardAliveOtherTeammateDecreaseDamage>(SpecifyPosCardAliveOtherTeammateDecreaseDamage);
}
