/*
 * Builds the record of a finished battle from the state that the manager holds at that moment.
 * BuildBattleEndDataModel fills it in, and the helpers above it each turn one list of units or
 * cards into plain entries. The same unit can appear several times in different measures:
 * ten-thousandths in the status, raw points in the brief result, and percent in the condition of
 * the heroes. The battle itself is not changed.
 */
#include "cardbattle/sim/battle/BattleResult.h"

#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

std::vector<RPGBattleEndStatus> StatisticsOf(const Engine::Dictionary<int32_t, RPGBattleStatus>& side) {
  std::vector<std::pair<int32_t, const RPGBattleStatus*>> by_card;
  for (const auto& [card_id, status] : side) by_card.emplace_back(card_id, &status);
  // Sorted by card id, so the output does not depend on the order of the dictionary. Ids are
  // unique there, so the pointers are never compared. The entry itself carries the card type
  // instead of this id.
  std::sort(by_card.begin(), by_card.end());
  std::vector<RPGBattleEndStatus> list;
  for (const auto& [card_id, unit] : by_card) {
    list.push_back({.id = unit->type_id,
                    .harm = unit->harm,
                    .sustain = unit->sustain,
                    .cure = unit->cure,
                    .level = unit->lv,
                    .force = unit->force,
                    .pos = unit->pos,
                    .star = unit->star});
  }
  return list;
}

// Per ten thousand, rounded up.
int32_t Share(int32_t amount, int32_t most) {
  // One point of three gives 3333.3 and so 3334. Rounding up keeps a small rest from looking like
  // nothing. The divisor has to be above zero, which Percent checks but this does not need for a
  // card with set maxima.
  return fixmath::Ceil(fp(amount) / fp(most) * fp::_10000).AsInt();
}

std::vector<RPGCardStatus> LeftOf(const std::vector<RPGBattleCard*>& cards) {
  std::vector<RPGCardStatus> list;
  for (const RPGBattleCard* card : cards) {
    // A dead card reports the energy that was kept in m_die_energy, not its current one.
    const int32_t energy = card->is_dead ? card->m_die_energy : card->m_cur_energy;
    // A card that is reviving counts as having full health, whatever its current points are.
    list.push_back({.health = card->m_reviving ? 10000 : Share(card->m_real_cur_hp, card->m_real_max_hp),
                    .energy = Share(energy, card->m_max_energy),
                    .id = card->type_id});
  }
  return list;
}

std::vector<RPGBattleCardJson> UnitsOf(const CharacterList& side) {
  std::vector<RPGBattleCardJson> list;
  for (const LogicCharacter* character : side) {
    const RPGBattleCard& card = *character->m_card;
    // Summoned units are left out here and in PlacesOf, but ConditionOf lists them.
    if (card.is_summon_hero) continue;
    list.push_back({.energy = card.m_cur_energy,
                    .hp = card.m_real_cur_hp,
                    .id = card.id,
                    .pos = card.m_pos,
                    .type_id = card.type_id});
  }
  return list;
}

std::vector<RPGHeroDataJson> PlacesOf(const CharacterList& heroes, int32_t field_angle) {
  std::vector<RPGHeroDataJson> list;
  for (const LogicCharacter* hero : heroes) {
    if (hero->m_card->is_summon_hero) continue;
    const Engine::Vector3 place = hero->GetPosition().ToVector3();
    // Units that face left are turned by half a circle against the field. The remainder keeps the
    // sign of the input, so the sum can be negative, and the 360 added below brings it into 0 to
    // 359: a field angle of -90 gives 270 for a unit facing right and 90 for one facing left.
    const int32_t angle = field_angle % 360 + (hero->m_cur_target_dir == EnumTarget::TargetLeft ? 180 : 0);
    list.push_back({.id = hero->m_card->type_id,
                    .pos = hero->m_card->m_pos,
                    .x = place.x,
                    .y = place.y,
                    .z = place.z,
                    .ry = static_cast<float>((angle + 360) % 360)});
  }
  return list;
}

float Percent(int32_t amount, int32_t most) {
  // A maximum of zero gives 0 instead of a division by zero.
  return most == 0 ? 0.0f : static_cast<float>(amount) / static_cast<float>(most) * 100;
}

std::vector<RPGHeroCardDataJson> ConditionOf(const CharacterList& heroes) {
  std::vector<RPGHeroCardDataJson> list;
  for (const LogicCharacter* hero : heroes) {
    const RPGBattleCard& card = *hero->m_card;
    // A dead hero is reported with 1 percent health and no energy, so a value of 1 does not prove
    // that the hero lives.
    list.push_back({.id = card.type_id,
                    .hp = card.is_dead ? 1 : Percent(card.m_real_cur_hp, card.m_real_max_hp),
                    .energy = card.is_dead ? 0 : Percent(card.m_cur_energy, card.m_max_energy),
                    .force = card.m_force});
  }
  return list;
}

RPGBattleResult BriefResultOf(const LogicBattleManager& battle, const RPGBattleStatis& statistics) {
  return {.battle_type = static_cast<int32_t>(battle.m_battle_type),
          .enemy = UnitsOf(*battle.m_cur_right_wave_character),
          .player = UnitsOf(battle.m_cur_left_wave_character),
          .result = battle.m_is_win,
          .result_type = static_cast<int32_t>(battle.m_result_type),
          .statistics = statistics,
          .time = battle.CurrentFrame() / 60,
          .version_battle_numerical = RPGBattleConst::NumericalBattleVersion(),
          .version_buff_effect = RPGBattleSkillShowModel::GetBuffEffectVersion(),
          .version_client_code = LogicBattleManager::Version,
          .version_rpg_battle_config = RPGBattleConfig::GetConfig().version,
          .version_skill_animation_time = RPGBattleSkillShowModel::GetSkillAnimationTimeVersion(),
          .version_skill_show = RPGBattleSkillShowModel::GetSkillShowVersion(),
          .wave = battle.m_cur_right_wave};
}

}  // namespace

std::shared_ptr<RPGBattleEndDataModel> LogicBattleManager::BuildBattleEndDataModel(
    bool is_win, EnumRPGBattleResult result_type) const {
  const CharacterList& heroes = m_cur_left_wave_character;
  auto record = std::make_shared<RPGBattleEndDataModel>();
  // Assigns only the base part of the record, the recorded inputs. The fields that the record adds
  // to it are set below.
  static_cast<RPGBattleRecordedInputs&>(*record) = m_player_inputs.Recorded();
  record->result = is_win;
  // Counts those in the wave's list whom GetLeftCharacters leaves out: five listed and three
  // returned give 2.
  record->dead_num = static_cast<int32_t>(heroes.size() - GetLeftCharacters(false, false).size());
  record->floor_id = m_floor_id;
  record->damage_statis = {StatisticsOf(m_statistics.Left()), StatisticsOf(m_statistics.Right())};
  record->status = {LeftOf(m_left_card_list_for_hack), LeftOf(m_right_card_list_for_hack)};
  record->battle_type = static_cast<int32_t>(m_battle_type);
  // At most one of the three flags is set, as they all test the same result type.
  record->is_quit_game = result_type == EnumRPGBattleResult::Quit;
  record->m_quit_battle_duration = record->is_quit_game ? m_quit_battle_duration : 0;
  record->is_skip_game = result_type == EnumRPGBattleResult::Skip;
  record->is_challenge_again = result_type == EnumRPGBattleResult::ChallengeAgain;
  // Has to follow damage_statis, which it copies. The brief result reads m_is_win and
  // m_result_type from the battle and not the parameters, so both must be set before this method
  // is called.
  record->brief_battle_result = BriefResultOf(*this, record->damage_statis);
  record->hero_data_dict = PlacesOf(heroes, mInput->battleRotateAngle);
  record->hero_card_data_dict = ConditionOf(heroes);
  // Shares the input with the battle instead of copying it.
  record->battle_input = mInput;
  record->cost_frame = CurrentFrame();
  return record;
}
