/*
 * Changes the running battle for the developers' test panel: stronger skills, huge health and
 * forced casts. The public functions hand their work to RunOnBattle, which passes it through the
 * manager's driver so that it does not cut into a running frame. The work edits the simulation's
 * cards directly, so views that show a changed value have to be refreshed here as well.
 */
#include "cardbattle/view/stage/TestTools.h"

#include <algorithm>

#include "cardbattle/sim/BattleTables.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "data/tables/BattleRecords.h"
#include "data/tables/GameData.h"
#include "data/tables/game_main.pb.h"

namespace CardView::TestTools {
namespace {

constexpr int32_t kInfiniteHp = 10000000;

// Replaces the skill at this place or appends one if the list is shorter, so the places have to be
// filled in order. Places count from 0 and skill_index from 1: place 0 gets skill_index 1.
RPGBattleSkill& PutSkill(const RPGBattleCard& card, std::vector<RPGBattleSkill*>& skills, size_t place, int32_t id) {
  RPGBattleSkill* skill = RPGBattleCardSkillModel::GetSkillByIdAndLevel(card.mLogicBattleManager->m_arena, id, 1);
  skill->skill_index = static_cast<int32_t>(place) + 1;
  (place < skills.size() ? skills[place] : skills.emplace_back()) = skill;
  return *skill;
}

// The highest id of a group stands for its best skill: groups {101, 102} and {201} give 102 and
// 201, which MergeCombos then turns into the skills to place. Without a row for the hero the card
// keeps its skills and just loses their cooldowns.
void SetHighestSkills(RPGBattleCard& card) {
  std::vector<int32_t> ids;
  if (const GameMaxHero* hero = BattleTables::Current().GetMaxHeroByID(card.type_id)) {
    for (const std::vector<int32_t>& group : hero->a.a14) {
      if (!group.empty()) ids.push_back(std::ranges::max(group));
    }
  }
  size_t place = 0;
  for (const MergedSkill& merged : MergeCombos(ids)) {
    PutSkill(card, card.m_skill_list, place++, merged.skill_id).combo_skill_index = merged.combo_skill_index;
  }
  for (RPGBattleSkill* skill : card.m_skill_list) skill->m_have_cd = false;
}

// Here the id merely ranks the entries of a group; the skill to load is the value of the top one.
// An empty group is passed over.
void SetHighestTwinSkills(RPGBattleCard& card) {
  const auto* row = GameData::GetCardCobraByID(card.m_twin_id);
  for (int32_t place = 0; row && place < row->s_new_size(); ++place) {
    const auto& group = row->s_new(place).list();
    const auto top = std::max_element(group.begin(), group.end(), [](auto& a, auto& b) { return a.id() < b.id(); });
    if (top != group.end()) PutSkill(card, card.m_twin_skill_list, place, top->value()).is_twin_skill = true;
  }
  for (RPGBattleSkill* skill : card.m_twin_skill_list) skill->m_have_cd = false;
}

}  // namespace

void RunOnBattle(std::function<void(LogicBattleManager&)> work) {
  RPGBattleManager* manager = RPGBattleManager::Instance();
  if (!manager) return;
  manager->driver.Run([work = std::move(work)] {
    // The battle is looked up when the work runs, not when it is handed in, because it may have
    // been released in between.
    if (Battle()) work(*Battle());
  });
}

void SetTestMode() {
  RunOnBattle([](LogicBattleManager& battle) {
    if (battle.mInput->isOriginalSkillTest) return;
    for (LogicCharacter* unit : battle.GetBothSides()) {
      SetHighestSkills(*unit->m_card);
      if (unit->m_card->HasTwin()) SetHighestTwinSkills(*unit->m_card);
      // Replaces the whole passive list, leaving the normal attack as its one entry.
      unit->m_all_passive_skill_list = {unit->m_card->m_normal_attack};
    }
  });
}

void SetAllCharacterInfiniteHP(bool is_player) {
  RunOnBattle([is_player](LogicBattleManager& battle) {
    for (const LogicCharacter* unit : battle.GetCharacters(is_player, true)) {
      RPGBattleCard& card = *unit->m_card;
      // Maximum and current health are set together, so the unit is also healed to full.
      card.m_real_max_hp = card.m_real_cur_hp = kInfiniteHp;
      for (RPGBattleSkill* skill : card.m_skill_list) skill->skill_level = std::max(skill->skill_level, 1);
      // These writes bypass ChangeHP, so the bar and the avatar are told by hand; a unit may have
      // no view yet.
      if (RPGBattleCharacter* view = ViewOf(unit)) {
        view->bars.UpdateStatusBarHP(false);
        view->avatar.UpdateAvatarHP();
      }
    }
  });
}

void ForceCastSkill(int32_t card_index, int32_t skill_index, bool is_player) {
  RunOnBattle([=](LogicBattleManager& battle) {
    // The panel counts cards from 0 and EntryOf from 1, so card_index 0 asks for entry 1. An index
    // that the side lacks gives null and casts nothing.
    LogicCharacter* unit = EntryOf(battle.GetCharacters(is_player, true), card_index + 1);
    if (unit) battle.CastTestSkill(unit, skill_index);
  });
}

void action_trigger_test_code(int32_t skill_index) {
  RunOnBattle([skill_index](LogicBattleManager& battle) { battle.action_trigger_test_code(skill_index); });
}

}  // namespace CardView::TestTools
