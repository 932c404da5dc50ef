/*
 * Buffs that react to the friend whom the holder follows, or that choose whom to follow or attack.
 * A shared base measures the distance to the followed friend, remembers how much help is in force
 * and passes signed amounts to Change, which the derived classes turn into changes of the fight
 * values. Every amount given has to be taken back in the same size, so the remembered amounts and
 * the friend who got them must stay in step. The other two write their choice into an impact
 * record, one for following and one for normal attacks.
 */
#include <algorithm>
#include <tuple>

#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Buffs about whom their holder follows and whom it attacks.

using enum EnumBSMBuffType::Id;

namespace {

// The holder and the friend that it follows help each other: in one way while they are close, in another while they are
// not. They check their distance twice a second, and at once when the friend changes.
class NearFollowTarget : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    mNearRange = Factor();
    m_whenNear = Parameter(1);
    m_whenFar = Parameter(2);
  }
  void OnFrameUpdate() override {
    constexpr int32_t kFramesBetween = 30;
    Buff::OnFrameUpdate();
    LogicCharacter* current = target_card->GetFollowTarget();
    // Compared by card id. A first friend has no predecessor here and waits for the regular check.
    if (mLastFollowTarget && (!current || current->m_card->id != mLastFollowTarget->m_card->id)) {
      HelpBoth(mLastFollowTarget, current);
    }
    mLastFollowTarget = current;
    // Passing the friend twice works for a first one, too: while nobody is followed both amounts
    // are 0, so nothing is taken that was not given.
    if (m_counter.Reaches(kFramesBetween)) HelpBoth(current, current);
  }

 protected:
  // Either may be 0. Below 0 it takes back what has been given.
  virtual void Change(LogicCharacter* unit, int32_t near_help, int32_t far_help) = 0;

 private:
  void HelpBoth(LogicCharacter* last, LogicCharacter* current) {
    // The old help is undone with the old amounts before these change. With m_whenNear at 1000 and
    // m_whenFar at 500, a friend who walks away brings -1000 and 0, then 0 and 500.
    Change(target_card, -m_nearHelp, -m_farHelp);
    if (last) Change(last, -m_nearHelp, -m_farHelp);
    const LogicCharacter* followed = target_card->GetFollowTarget();
    const bool is_near = followed && IsNear(followed);
    m_nearHelp = is_near ? m_whenNear : 0;
    m_farHelp = followed && !is_near ? m_whenFar : 0;
    Change(target_card, m_nearHelp, m_farHelp);
    if (current) Change(current, m_nearHelp, m_farHelp);
  }
  bool IsNear(const LogicCharacter* followed) const {
    const CharacterList near = FriendsAroundHolder(ShapeType::Ellipse, mNearRange, mNearRange);
    return std::ranges::any_of(
        near, [followed](const LogicCharacter* unit) { return unit->m_card->id == followed->m_card->id; });
  }

  fp mNearRange;
  int32_t m_whenNear = 0, m_whenFar = 0;
  int32_t m_nearHelp = 0, m_farHelp = 0;  // what both have now
  LogicCharacter* mLastFollowTarget = nullptr;
  FrameCounter m_counter;
};

class BSMBuffNearFollowTargetAddAttack : public NearFollowTarget {
  void Change(LogicCharacter* unit, int32_t attack, int32_t defense) override {
    if (attack != 0) {
      // Undoing needs the same factor as applying, so the absolute value goes in and the sign
      // tells the direction: 1000 and -1000 both use RaisedBy(1000).
      ScaleAttack(unit, Buffs::RaisedBy(std::abs(attack)), attack > 0);
      ShowIcon(unit, mDisplayPhyAttackBuff, IncreasePhysicalAttack, attack > 0);
      ShowIcon(unit, mDisplayMagicAttackBuff, IncreaseMagicAttack, attack > 0);
    }
    if (defense != 0) {
      ScaleDefense(unit, Buffs::RaisedBy(std::abs(defense)), defense > 0);
      ShowIcon(unit, mDisplayPhyDefenseBuff, IncreaseArmor, defense > 0);
      ShowIcon(unit, mDisplayMagicDefenseBuff, IncreaseMagicDefense, defense > 0);
    }
  }

  Buff *mDisplayPhyAttackBuff = nullptr, *mDisplayMagicAttackBuff = nullptr;
  Buff *mDisplayPhyDefenseBuff = nullptr, *mDisplayMagicDefenseBuff = nullptr;
};

// While close, both gain critical; while apart, their damage_reduction is scaled by a lowered
// factor instead.
class BSMBuffNearFollowTargetAddCritRate : public NearFollowTarget {
  void Change(LogicCharacter* unit, int32_t critical, int32_t less_damage) override {
    unit->m_card->round_buff_impact.m_critical += critical;
    if (critical != 0) ShowIcon(unit, mDisplayCritBuff, IncreaseCritical, critical > 0);
    if (less_damage != 0) {
      Scale<&BSMBuffImpact::damage_reduction>(unit, Buffs::LoweredBy(std::abs(less_damage)), less_damage > 0);
    }
  }

  Buff* mDisplayCritBuff = nullptr;
};

// The holder follows the strongest friend and keeps its ultimate for when that one can use the help.
class BSMBuffFollowMaxForceFriend : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    UpdateFollowTarget();
  }
  void OnDead(const BuffEvent& event) override {
    const LogicCharacter* followed = target_card->GetFollowTarget();
    if (followed && followed->m_card->id == event.dead_character->m_card->id) UpdateFollowTarget();
  }
  void OnRevive(const BuffEvent& event) override {
    // The one revived may now be the strongest, so a revival on the holder's side reopens the
    // choice.
    if (event.revive_character->m_card->is_player == target_card->m_card->is_player) UpdateFollowTarget();
  }
  // The count is shared, so this also ends the mute of somebody else.
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (target_card->m_card->m_skill_list.empty()) return;
    const LogicCharacter* followed = target_card->GetFollowTarget();
    const bool needs_help =
        followed && !followed->m_card->round_buff_impact.m_forbid_selected && !followed->m_card->IsEnergyFull();
    // A reference, so the steps below act on the skill itself. front() relies on the test for an
    // empty list above.
    int32_t& muted = target_card->m_card->m_skill_list.front()->m_muted_num;
    // The count moves by at most one per frame: a count of 2 is worked off in two frames while
    // help is needed, and without need it is raised to 1 but no further.
    if (needs_help && muted >= 1) --muted;
    if (!needs_help && muted <= 0) ++muted;
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    Follow(nullptr);
  }

 private:
  void UpdateFollowTarget() {
    const CharacterList friends = Targets(target_card, EnumBSMTargetType::MaxForceFriend);
    Follow(friends.empty() ? nullptr : friends.front());
  }
  void Follow(LogicCharacter* followed) {
    Impact().follow_target = followed;
    // The side is settled when the friend is chosen and is not updated as they move; an equal x
    // gives false.
    Impact().followAtRight = followed && giver_card->GetPosition().x > followed->GetPosition().x;
  }
};

// The giver's normal attacks go first for the enemy who stands in its own line, until that one dies.
class BSMBuffFindNearestInYTarget : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override { FindTarget(); }
  void OnFrameUpdate() override {
    if (!target) FindTarget();
  }
  void OnDead(const BuffEvent& event) override {
    if (target && target == event.dead_character) FindTarget();
  }

 private:
  void FindTarget() {
    const CharacterList enemies = mLogicBattleManager->GetEnemyCampCharacterList(giver_card, false);
    const fp line = giver_card->GetPosition().z;
    // The squared distance makes both sides of the line equal. With the line at 5, enemies at 4
    // and 6 tie with 1 and the lower place wins; on the same place the lower id does, so the order
    // of the list does not matter.
    const auto order = [line](const LogicCharacter* enemy) {
      const fp place = enemy->GetPosition().z, way = place - line;
      return std::tuple(way * way, place, enemy->m_card->id);
    };
    const auto nearest = std::ranges::min_element(enemies, {}, order);
    target = nearest == enemies.end() ? nullptr : *nearest;

    std::set<int32_t>& first = GiverImpact().m_normal_attack_priority_target_set;
    first.clear();
    // The old mark must go before the early return, or it would stay when no enemy is left.
    RemoveEffectList();
    if (!target) return;
    first.insert(target->m_card->id);
    KeepEffect(target, "extra");
  }

  LogicCharacter* target = nullptr;
};

}  // namespace

void AddFollowKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffNearFollowTargetAddAttack>(NearFollowTargetAddAttack);
  kinds.Add<BSMBuffNearFollowTargetAddCritRate>(NearFollowTargetAddCritRate);
  kinds.Add<BSMBuffFollowMaxForceFriend>(FollowMaxForceFriend);
  kinds.Add<BSMBuffFindNearestInYTarget>(FindNearestInYTarget);
}
