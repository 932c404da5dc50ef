/*
 * Reacts to casts by the holder or its friends: counts them, lengthens the normal attack's reach
 * until enough attacks have ended, or doubles the next attack. The first two kinds work through
 * numbers in the holder's impact. The third keeps its own flag, which a friend's cast sets and the
 * holder's next normal attack uses up.
 */
#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"

// Buffs that count casts or change the next one.

using enum EnumBSMBuffType::Id;

namespace {

// Other kinds of the same holder compare the two numbers.
class BSMBuffSkillUseCount : public ReactingBuff {
 public:
  // Sets the limit alone; the count goes on from whatever the impact already holds.
  void OnAdded(const BuffEvent&) override { Impact().skill_use_trigger_buff_count = HolderParameter(1); }
  void OnCastSkill(RPGBattleSkill* skill) override {
    if (skill->skill_index == effect_value) ++Impact().skill_use_count;
  }
};

// The holder reaches farther for so many normal attacks.
class BSMBuffNormalAttackRangeExpand : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    Impact().normal_extra_attack_range_x += Share(1);
    Impact().normal_extra_attack_range_z += Share(2);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    // The shares are read again here, so they must equal those of the add for the reach to return
    // to what it was.
    Impact().normal_extra_attack_range_x -= Share(1);
    Impact().normal_extra_attack_range_z -= Share(2);
  }
  void OnSkillEnd(RPGBattleSkill* skill) override {
    if (!skill->IsNormalAttack()) return;
    ++attack_times;
    Debuger::LogError("BSMBuffNormalAttackRangeExpand:" + std::to_string(attack_times) + " " +
                      std::to_string(effect_value) + " " + Impact().normal_extra_attack_range_x.ToString() + " " +
                      Impact().normal_extra_attack_range_z.ToString());
    // With an effect_value of 3 the end of the third attack marks the buff, so that attack still
    // had the longer reach.
    if (attack_times >= effect_value) to_be_deleted = true;
  }

 private:
  int32_t attack_times = 0;
};

// After a cast of a friend close by the holder's next normal attack strikes twice.
class BSMBuffCastUltimateSkillDoubleNormalAttack : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    round_range_x = HolderShare(1);
    round_range_y = HolderShare(2);
  }
  void OnTeammateCastSkill(LogicCharacter* caster, RPGBattleSkill* skill) override {
    if (skill->skill_index != effect_value) return;
    const CharacterList friends = FriendsAroundHolder(source_skill->range_type, round_range_x, round_range_y);
    // A flag and not a count: several casts before the next attack still give one extra strike.
    if (std::ranges::count(friends, caster)) has_change = true;
  }
  void OnCastSkillAfter(RPGBattleSkill* skill) override {
    RPGBattleSkill* attack = target_card->m_card->m_normal_attack;
    if (!has_change || m_isStrikingAgain || skill->skill_index != attack->skill_index) return;
    // Cleared before the player is looked up, so the chance is spent even if that player is gone.
    has_change = false;
    const auto player = skill->m_temp_skill_player.lock();
    if (!player) return;

    // The suffixes choose the animations of both attacks, and so the moments of their damage.
    const bool is_plain = player->trigger_suffix.empty();
    player->trigger_suffix += is_plain ? "2" : "_2";
    is_plain ? player->animation_clip_name_suffix = "2" : player->animation_clip_name_suffix += "_2";
    auto data = std::make_shared<DisPlaySkillExtraData>();
    std::string& show = player->skill_show_id_suffix;
    // Must come before the suffix is changed below, as show refers to the running player's own
    // string. From "flame" the second strike gets "double-left" and the first becomes "flame-two".
    data->extra_skill_show_suffix = SecondShowAfter(show);
    data->cant_display_skill_action = true;
    show += show.empty() ? "two" : "-two";
    const Raised striking_again(m_isStrikingAgain);
    mLogicBattleManager->mSkillPlayerMgr->DisplaySkill(target_card, attack, nullptr, nullptr, data);
  }

 private:
  static std::string_view SecondShowAfter(std::string_view first) {
    if (first == "lightning" || first == "flame-lightning") return "double-right";
    // Any other suffix, the empty one included, gets the short form.
    return first == "flame" ? "double-left" : "double-left-short";
  }

  fp round_range_x, round_range_y;
  bool has_change = false;
  bool m_isStrikingAgain = false;  // that attack is never doubled itself
};

}  // namespace

void AddCastKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffSkillUseCount>(SkillUseCount);
  kinds.Add<BSMBuffNormalAttackRangeExpand>(NormalAttackRangeExpand);
  kinds.Add<BSMBuffCastUltimateSkillDoubleNormalAttack>(CastUltimateSkillDoubleNormalAttack);
}
