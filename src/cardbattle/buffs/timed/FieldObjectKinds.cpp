/*
 * Three buffs with a lasting picture on the field, be it a link, a set of packages or a totem, and
 * the effect that belongs to it. Each gets its picture through View() and ends it on removal; the
 * pictures follow the counters and targets and do not steer them. The link buff leaves its effect
 * to fields in Impact(), while the other two heal through Calculator(), one by the need of a
 * friend and one by a frame counter.
 */
#include <utility>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Buffs that put something of their own on the field.

using enum EnumBSMBuffType::Id;

namespace {

// The holder takes a part of the damage of the friend who is worst off. The damage rules see to that.
class BSMBuffShelter : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    special_show = true;
    Impact().shelter_hp_least_friend = true;
    Impact().shelter_decrease_damage_ratio = effect_value;
    Impact().shelter_transfer_damage_ratio = GiverValue(1).AsInt();
    UpdateShelterEff();
  }
  void OnFrameUpdate() override { UpdateShelterEff(); }
  void OnRemoved(const BuffEvent&) override {
    Impact().shelter_hp_least_friend = false;
    LinkTo(nullptr);
  }

 private:
  void UpdateShelterEff() {
    if (mLogicBattleManager->m_skip_show) return;
    const CharacterList friends = Targets(target_card, EnumBSMTargetType::FriendMinCurrentHP);
    // The holder can be the worst off itself, and then there is nobody to link to.
    LinkTo(friends.empty() || friends.front() == target_card ? nullptr : friends.front());
  }
  void LinkTo(LogicCharacter* friendly) {
    // This is called on each frame update, so an unchanged friend must return here or the link
    // would be rebuilt all the time.
    if (std::exchange(m_linked, friendly) == friendly) return;
    // The old link ends before the new one starts, and the handle is cleared in case no new one
    // follows.
    if (const Shown link = std::exchange(m_link, nullptr)) View().EndPicture(link);
    if (friendly) m_link = View().ShowPicture(BuffPicture::ShelterLink, this, friendly);
  }

  LogicCharacter* m_linked = nullptr;
  Shown m_link;
};

// The holder carries three packages and throws them to hurt friends near it. A thrown package heals when it arrives.
// One comes back at a time, and all of them with a new wave.
class BSMBuffMerchantECure : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    special_show = true;
    m_cure_range_x = Factor();
    m_cure_range_y = GiverShare(1);
    m_cure_condition = GiverParameter(2);
    m_cure_hp_ratio = GiverParameter(3);
    m_trigger_cure_interval = Buffs::FramesOf(GiverRow(4));
    m_get_new_cure_count_interval = Buffs::FramesOf(GiverRow(5));
    m_packages = View().ShowPicture(BuffPicture::MedicalPackages, this, nullptr, m_remaining_cure_count);
    ShowEffect(target_card, "start", true);
  }

  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    // The timer runs while a package is missing. Two thrown at once, with an interval of 300, are
    // back after 300 and 600 frames.
    if (m_remaining_cure_count < kMostPackages && ++m_elpase_frame >= m_get_new_cure_count_interval) {
      m_elpase_frame = 0;
      ++m_remaining_cure_count;
      ShowPackages();
    }
    if (m_remaining_cure_count < 1) return;
    for (LogicCharacter* unit : mLogicBattleManager->GetFriendsInDis(
             target_card, source_skill->range_type, m_cure_range_x, m_cure_range_y, true, true, false)) {
      // Tested again for each friend, as a throw in this loop may have used the last package.
      if (m_remaining_cure_count < 1) return;
      if (NeedsCure(unit)) ThrowPackage(unit);
    }
  }

  void OnWaveEnd(const BuffEvent&) override {
    m_remaining_cure_count = kMostPackages;
    m_elpase_frame = 0;
    // Friends cured shortly before may get a package again without the wait.
    m_have_cured_character_dict.Clear();
    ShowPackages();
  }
  void OnCharacterAttackBegin() override { ShowEffect(target_card, "range"); }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (m_packages) View().EndPicture(m_packages);
  }

 private:
  static constexpr int32_t kMostPackages = 3;

  // In single precision: at exactly 30 % of its HP a unit passes a test for 30 %.
  bool NeedsCure(const LogicCharacter* unit) const {
    const RPGBattleCard& card = *unit->m_card;
    const float ratio = static_cast<float>(card.m_real_cur_hp) / static_cast<float>(card.m_real_max_hp);
    // Negated so that a NaN, from 0 HP of a maximum of 0, also counts as no need.
    if (!(ratio <= static_cast<float>(m_cure_condition) / 10000.0f)) return false;
    const int32_t* last = m_have_cured_character_dict.Find(card.id);
    // A unit never served has no entry and passes. With an interval of 600 and a throw at frame
    // 100, the next is possible at 701.
    return !last || mLogicBattleManager->CurrentFrame() - *last > m_trigger_cure_interval;
  }

  void ThrowPackage(LogicCharacter* unit) {
    --m_remaining_cure_count;
    // Noted at the throw, not on arrival, so a friend with a package on its way does not draw a
    // second one on the next frame.
    m_have_cured_character_dict[unit->m_card->id] = mLogicBattleManager->CurrentFrame();
    const EffectInfo package = BSMBuffUtil::GetBuffEffectInfoByBuff(this, "pkg");
    const int32_t flight = package ? LogicBattleUtil::TimeToFrame(package->FixDuration()) : 0;
    const auto arrive = [this, unit] {
      // Maximum HP is read on arrival, so a change during the flight counts.
      const int32_t heal = Buffs::PartsOf(unit->m_card->m_real_max_hp, m_cure_hp_ratio);
      Calculator().TakeCure(target_card, unit, heal);
    };
    mLogicBattleManager->mLogicFrameTimer->DelayFrame(flight, arrive, giver_card);
    ShowPackages();
    View().ThrowPackage(m_packages, unit);
  }

  void ShowPackages() { View().SetPictureNumber(m_packages, m_remaining_cure_count); }

  int32_t m_remaining_cure_count = kMostPackages, m_elpase_frame = 0;
  fp m_cure_range_x, m_cure_range_y;
  int32_t m_cure_condition = 0, m_cure_hp_ratio = 0;
  int32_t m_trigger_cure_interval = 0, m_get_new_cure_count_interval = 0;
  Engine::Dictionary<int32_t, int32_t> m_have_cured_character_dict;  // card id: the battle's frame
  Shown m_packages;
};

// Heals the holder's side, most of all whom it needs most. Only area attacks break it.
class BSMBuffSummonTotem : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    single_cure = ShareOfValue(take_effect_interval);
    BSMBuffUtil::HandleBuffOnTotemShow(giver_card);
    m_totem = View().ShowPicture(BuffPicture::Totem, this);
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (m_counter.Reaches(take_effect_interval)) Cure();
  }
  void OnAttack(const BuffEvent& event) override {
    // Missing data has a fixed reading: no damage value counts as no hit, and no single-target
    // flag as an area attack.
    const bool is_hit = IsHolder(event.target) && event.damage.value_or(0) != 0;
    if (is_hit && !event.is_single_damage.value_or(false) && !GiverImpact().cant_destroy_totem) to_be_deleted = true;
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    BSMBuffUtil::HandleBuffOnTotemDisappear(giver_card);
    if (m_totem) View().EndPicture(m_totem);
  }

 private:
  void Cure() {
    const CharacterList weakest = Targets(target_card, EnumBSMTargetType::FriendMinCurrentHP);
    for (LogicCharacter* unit : Targets(target_card, EnumBSMTargetType::OneselfCamp)) {
      // The list may be empty, so that is tested before front(). With a single_cure of 100 and an
      // enhancement of 40, the weakest gets 140 and the others 100.
      const bool is_weakest = !weakest.empty() && weakest.front()->m_card->id == unit->m_card->id;
      const int32_t heal = is_weakest ? single_cure + Impact().enhance_totem_cure_value : single_cure;
      Calculator().TakeCure(target_card, unit, heal);
      ShowCure(unit);
    }
  }
  // The visual effect is that of a plain heal.
  void ShowCure(LogicCharacter* unit) const {
    if (mLogicBattleManager->m_skip_show) return;
    // The effect is looked up by the number of the Cure kind, a dash and the giver's type_id, not
    // by this buff's own kind.
    const EffectInfo info = RPGBattleSkillShowModel::GetBuffEffectInfoById(std::to_string(EnumBSMBuffType::Cure) + "-" +
                                                                           std::to_string(giver_card->m_card->type_id));
    const Shown effect = info ? View().PlayEffectOnCharacter(unit, info.get()) : nullptr;
    if (effect) View().ReturnEffect(effect, fp::_10);
  }

  int32_t single_cure = 0;
  FrameCounter m_counter;
  Shown m_totem;
};

}  // namespace

void AddFieldObjectKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffShelter>(Shelter);
  kinds.Add<BSMBuffMerchantECure>(MerchantECure);
  kinds.Add<BSMBuffSummonTotem>(SummonTotem);
}
