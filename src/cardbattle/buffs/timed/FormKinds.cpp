#include <algorithm>

#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Buffs that change what their holder is and can do.

using enum EnumBSMBuffType::Id;

namespace {

// The other form of the holder, stronger and quicker. It lives on the holder's energy.
class BSMBuffDevilForm : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    speed_up_value = GiverValue(1).AsInt();
    consume_energy = GiverValue(2).AsInt();
    factor = fp::_1 + GiverValue(3) / fp::_10000;
    Change(true);
    SetShow("devil");
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (m_counter.Reaches(take_effect_interval)) {
      target_card->DecreaseEnergy(consume_energy, false, EnumEnergyChangeType::General);
    }
    if (target_card->m_card->IsEnergyEmty()) to_be_deleted = true;
  }
  void OnRemoved(const BuffEvent&) override {
    Change(false);
    SetShow("");
  }

 private:
  void Change(bool on) {
    Impact().change_to_twin = Impact().disable_ultimate_skill = on;
    Impact().m_critical += on ? effect_value : -effect_value;
    Impact().m_skill_speed_increase_value += on ? speed_up_value : -speed_up_value;
    ScaleAttack(target_card, factor, on);
    View().Play(target_card, UnitCue::ChangeTwin);
  }
  void SetShow(const char* suffix) {
    if (RPGBattleSkill* attack = target_card->m_card->m_twin_normal_attack) attack->skill_show_id_suffix = suffix;
  }

  int32_t speed_up_value = 0, consume_energy = 0;
  fp factor;
  FrameCounter m_counter;
};

// The holder burns its own life for speed. Each death among its enemies restarts the duration.
class BSMBuffBurn1 : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    init_duration = duration;
    const int32_t price = GetFinalEffectValue(target_card->m_card->m_real_cur_hp);
    target_card->DecreaseHP(price, giver_card, EnumRPGBattleHudType::MagicDamage);
    speed_up_value = CalculateSkillSementValue(1).AsInt();
    steal_life_ratio = CalculateSkillSementValue(2).AsInt();
    Impact().m_skill_speed_increase_value += speed_up_value;
    Impact().m_steal_life_ratio += steal_life_ratio;
    FindNewDead();
    special_show = true;
    KeepEffect(target_card);
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (FindNewDead()) duration = init_duration;
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    Impact().m_skill_speed_increase_value -= speed_up_value;
    Impact().m_steal_life_ratio -= steal_life_ratio;
  }

 private:
  bool FindNewDead() {
    const size_t known = m_deadIds.size();
    for (const LogicCharacter* enemy : mLogicBattleManager->GetEnemyCampCharacterList(target_card, true)) {
      const RPGBattleCard& card = *enemy->m_card;
      if (card.is_dead && !std::ranges::count(m_deadIds, card.id)) m_deadIds.push_back(card.id);
    }
    return m_deadIds.size() > known;
  }

  int32_t init_duration = 0, speed_up_value = 0, steal_life_ratio = 0;
  std::vector<int32_t> m_deadIds;
};

// The holder flies from enemy to enemy, hurts all around it and drinks their blood. Nobody can touch it.
class BSMBuffBat : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    Impact().is_immune_damage = Impact().m_forbid_selected = true;
    steal_life_ratio = Parameter(1);
    range_enemty_x = Share(2);
    range_enemty_y = Share(3);
    move_speed = Share(4);
    Fly();
  }

  // The heal is based on the bites' nominal damage, not on the damage dealt.
  void OnTakeEffectInterval() override {
    fp heal;
    for (LogicCharacter* enemy : mLogicBattleManager->GetEnemiesInDis(target_card, source_skill->range_type,
                                                                      range_enemty_x, range_enemty_y, true, false)) {
      Strike(target_card, enemy, effect_value, source_skill->calc_mode, {});
      ShowEffect(enemy, "extra");
      heal += Factor() * fp(steal_life_ratio);
    }
    if (!target_card->m_card->is_dead) Calculator().TakeCure(target_card, target_card, heal.AsInt(), true);
  }

  void OnRemoved(const BuffEvent&) override {
    Impact().is_immune_damage = Impact().m_forbid_selected = false;
    target_card->StopCurMove();
  }

 private:
  void Fly() {
    const CharacterList enemies = Targets(target_card, EnumBSMTargetType::RandomEnemy);
    if (enemies.empty()) return;
    const Vector3Fix place = enemies.front()->GetPosition();
    const fp seconds = Vector3Fix::Distance(target_card->GetPosition(), place) / move_speed;
    target_card->Move(place, seconds, EnumLogicMovePathType::Linear, false, [this] {
      if (!to_be_deleted && duration > 0) Fly();
    });
  }

  int32_t steal_life_ratio = 0;
  fp move_speed, range_enemty_x, range_enemty_y;
};

// First the holder hides, then it stands in the open and physical damage cannot harm it.
class BSMBuffCloaking : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    Impact().m_forbid_single_attack = true;
    m_cloak = View().ShowPicture(BuffPicture::Cloak, this);
  }
  void OnTakeEffectInterval() override {
    Impact().m_forbid_single_attack = false;
    Impact().is_immune_physical_damage = true;
    take_effect_interval = 0;
    if (m_cloak) View().EndPicture(m_cloak, false);
  }
  void OnRemoved(const BuffEvent&) override {
    Impact().m_forbid_single_attack = Impact().is_immune_physical_damage = false;
    if (m_cloak) View().EndPicture(m_cloak);
  }

 private:
  Shown m_cloak;
};

// The holder cannot use one of its skills. Its normal attack comes back for as long as the buff's own skill is muted.
class BSMBuffMuteSkill : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override { Mute(1); }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (effect_value != 0 || self_is_mute == !source_skill->CanUseNow()) return;
    self_is_mute = !self_is_mute;
    Mute(self_is_mute ? -1 : 1);
  }
  void OnRemoved(const BuffEvent&) override {
    if (!self_is_mute) Mute(-1);
  }

 private:
  void Mute(int32_t change) const {
    using namespace SkillNumber;
    RPGBattleSkill* skill = FindSkill(*target_card->m_card, effect_value, kNormalAttack | kEquipOrFifth);
    if (skill) skill->m_muted_num += change;
  }

  bool self_is_mute = false;  // the buff's own skill, so the normal attack is free
};

}  // namespace

void AddFormKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffDevilForm>(DevilForm);
  kinds.Add<BSMBuffBurn1>(Burn1);
  kinds.Add<BSMBuffBat>(Bat);
  kinds.Add<BSMBuffCloaking>(Cloaking);
  kinds.Add<BSMBuffMuteSkill>(MuteSkill);
}
