#include "cardbattle/buffs/core/TableMistakes.h"

#include <algorithm>

#include "cardbattle/buffs/calculator/TargetRules.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/sim/BattleTables.h"
#include "cardbattle/sim/data/InputCheck.h"

namespace {

class MistakeList {
 public:
  void CheckUnit(const RPGBattleDataStruct& unit, bool is_titan) {
    if (!is_titan) CheckCombos(unit.skill_id_list);
    for (const int32_t id : SkillIdsOf(unit, is_titan)) CheckSkill(id);
  }

  void CheckSkill(int32_t id) {
    const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(id);
    const std::string name = "game_card_skill_cobra " + std::to_string(id);
    if (!row) return Add(name + " is missing, so a unit has a locked skill");
    CheckGroup(row->p, name);
    for (const CardSkillCobra::SkillEffect& group : row->n) CheckGroup(group, name);
  }

  std::vector<std::string> found;

 private:
  void Add(std::string mistake) {
    if (std::ranges::find(found, mistake) == found.end()) found.push_back(std::move(mistake));
  }

  void CheckCombos(const std::vector<int32_t>& skill_ids) {
    for (size_t i = 0; i < skill_ids.size(); ++i) {
      const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(skill_ids[i]);
      const size_t partner = row && row->combo > 0 ? row->combo : 0;
      if (partner != i + 1 && partner <= skill_ids.size()) continue;
      Add("game_card_skill_cobra " + std::to_string(skill_ids[i]) + ".combo is " + std::to_string(partner) +
          (partner == i + 1 ? ", the skill's own position" : ", but the unit has fewer skills"));
    }
  }

  void CheckGroup(const CardSkillCobra::SkillEffect& group, const std::string& name) {
    if (group.t <= 0) return;
    CheckTarget(group.d.a0, name);
    for (const std::vector<int32_t>& effect : group.e) {
      CheckTarget(effect.at(1), name);
      if (effect.size() > 9) CheckTarget(effect[9], name);
      if (!BuffRegistry::IsKnown(effect.at(3))) Add(name + " has the unknown effect " + std::to_string(effect[3]));
    }
  }

  void CheckTarget(int32_t type, const std::string& name) {
    if (type == 0 || IsTargetRule(static_cast<EnumBSMTargetType>(type))) return;
    Add(name + " has the unknown target type " + std::to_string(type));
  }
};

}  // namespace

std::vector<std::string> FindMistakes(const RPGBattleInput& input) {
  MistakeList mistakes;
  const bool are_titans = LogicBattleManager::IsTitanBattle(static_cast<EnumRPGBattleType>(input.battle_type));
  const auto check = [&](const RPGBattleDataStruct& unit) { mistakes.CheckUnit(unit, are_titans || unit.is_titan); };
  std::ranges::for_each(input.players, check);
  for (const RPGBattleInputWaveMonster& wave : input.enemies) std::ranges::for_each(wave.monster_list, check);
  for (const RPGBattleRelic& relic : input.relic_list) mistakes.CheckSkill(relic.skill_id);
  return mistakes.found;
}
