#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// The link between two enemies, and the buffs that go with links and totems. They lend icons of other kinds to the
// view.

using enum EnumBSMBuffType::Id;

namespace {

// What hurts the holder hurts the linked unit, too, and its death dazes that one.
class BSMBuffLinkTwoEnemies : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    special_show = true;
    can_be_dispel = false;
    for (LogicCharacter* unit : Targets(giver_card, source_skill_segment->skill_damage->target_type)) {
      if (IsHolder(unit)) continue;
      link_target = unit;
      break;
    }
    if (!link_target) return;
    BSMBuffUtil::HandleBuffOnLinked(giver_card);
    link = ShowLaser(target_card, link_target, "extra");
  }
  void OnAttack(const BuffEvent& hit) override {
    if (!link_target || link_target->m_card->is_dead || !IsHolder(hit.target) || hit.damage == 0) return;
    DoDamage(hit.attacker, link_target, ByFactor(*hit.damage),
             hit.calc_mode.value_or(EnumBSMDamageCalculateMode::MagicDamage));
  }
  void OnDead(const BuffEvent& event) override {
    const bool is_holder = IsHolder(event.dead_character);
    if (!link_target || (!is_holder && event.dead_character != link_target)) return;
    ReturnEffects(link);
    if (!is_holder || link_target->m_card->is_dead) return;
    BSMBuffUtil::HandleBuffOnLinkBroken(giver_card);
    Impair(BSMBuffTypeDizzy, giver_card, link_target, Buffs::FramesOf(Row(1)));
  }

 private:
  LogicCharacter* link_target = nullptr;
  std::vector<Shown> link;
};

// The giver is harder to hurt while it links two enemies. Whoever loses the buff meanwhile keeps that.
class BSMBuffLinkOrNotLink : public ReactingBuff {
 public:
  void OnLinked() override {
    if (isLinked) return;
    Strengthen(true);
    Debuger::LogError("兔子 建立链接");
    ShowIcons(true);
  }
  void OnLinkBroken() override {
    if (!isLinked) return;
    Strengthen(false);
    Trigger(BSMEffectTriggerCondition::BuffTigger, target_card);
    Debuger::LogError("兔子 断开链接");
    ShowIcons(false);
  }

 private:
  void Strengthen(bool on) {
    isLinked = on;
    ScaleDefense(giver_card, Buffs::RaisedBy(effect_value), on);
  }
  void ShowIcons(bool on) {
    ShowIcon(giver_card, _mDisplayPhyDefenseBuff, IncreaseArmor, on);
    ShowIcon(giver_card, _mDisplayMagicDefenseBuff, IncreaseMagicDefense, on);
  }

  bool isLinked = false;
  Buff* _mDisplayPhyDefenseBuff = nullptr;
  Buff* _mDisplayMagicDefenseBuff = nullptr;
};

// The giver's side casts faster while its totem stands. This, too, stays with those who have it when the buff goes.
class BSMBuffSpeedUpSkillWhenTotemExists : public ReactingBuff {
 public:
  void OnTotemShow() override {
    Debuger::LogError("图腾存在，额外增益");
    RemoveBuff();
    target_list = Targets(giver_card, EnumBSMTargetType::OneselfCamp);
    SpeedUp(true);
  }
  void OnTotemDisappear() override {
    Debuger::LogError("图腾消失，增益消失");
    RemoveBuff();
  }

 private:
  void RemoveBuff() {
    SpeedUp(false);
    target_list.clear();
  }
  void SpeedUp(bool on) {
    for (LogicCharacter* unit : target_list) {
      unit->m_card->round_buff_impact.m_skill_speed_increase_value += on ? effect_value : -effect_value;
      ShowIcon(unit, _mSpeedUpBuff, SpeedUpSkill, on);
    }
  }

  CharacterList target_list;
  Buff* _mSpeedUpBuff = nullptr;
};

}  // namespace

void AddLinkKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffLinkTwoEnemies>(LinkTwoEnemies);
  kinds.Add<BSMBuffLinkOrNotLink>(LinkOrNotLink);
  kinds.Add<BSMBuffSpeedUpSkillWhenTotemExists>(SpeedUpSkillWhenTotemExists);
}
