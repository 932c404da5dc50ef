/*
 * Collects resource ids for a stage by walking the tables from heroes, monsters and the map down
 * to effects and sounds. Both public functions gather ids into one plain list, where repeats are
 * allowed, and make them distinct only at the end. The preload list follows a skill just to the
 * effects that it shows, while the download list also follows its charge effect and the impacts in
 * its data rows. Rows that don't exist are skipped on the way, and the preload walk reports
 * missing effects and monsters.
 */
#include "framework/runtime/stage/StageResources.h"

#include "engine/device/ContentMistakes.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/combat/SkillTables.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/config/stage/PlacementTables.h"
#include "framework/runtime/FightTable.h"

namespace MavoGame {
namespace {

using ResourceIds = std::vector<int32_t>;

constexpr int32_t kIdsOfEveryStage[] = {150001, 992};

void AppendIds(ResourceIds& list, std::span<const int32_t> ids) {
  list.insert(list.end(), ids.begin(), ids.end());
}

ResourceIds DistinctIds(const ResourceIds& ids) {
  // Naming the key is enough to enter it, so 5, 7, 5 leaves the keys 5 and 7. The bool is never
  // read.
  Engine::Dictionary<int32_t, bool> seen;
  for (const int32_t id : ids) seen[id];
  return seen.Keys();
}

// ---- The walks that both lists share ----

ResourceIds SkillsOfHero(int32_t heroId) {
  const auto table = FightTable<CsvPlayerInitSkillCfg>(eAC_CsvPlayerInitSkillCfg);
  const RecordsByKey<PlayerInitSkillCsvInfo>* skills = table->GetPlayerSkill(heroId);
  // A hero without a row in this table has no skills, which ends the walk quietly.
  return skills ? skills->Keys() : ResourceIds();
}

ResourceIds SkillsOfMonster(const MonsterCSV& monster) {
  // A copy, so that adding the skill for dying leaves the table's row as it is.
  ResourceIds skills = monster.lSkill;
  if (monster.DieSkill > 0) skills.push_back(monster.DieSkill);
  return skills;
}

ResourceIds ShownEffectsOfSkill(int32_t skillId) {
  ResourceIds effects;
  return FightTable<CsvSkillShowStepCfg>(eAC_CsvSkillShowStepCfg)->GetEffectResBySkillId(effects, skillId);
}

// False when the effect has no row.
bool GetEffectRes(ResourceIds& list, int32_t effectId) {
  const std::shared_ptr<EffectCsvData> effect = FightTable<CsvEffectCfg>(eAC_CsvEffectCfg)->GetData(effectId);
  // The two ids are independent: an effect may bring a picture, a sound, both or neither. Only 0
  // is held back here, so a negative id still gets into the list.
  if (effect && effect->resId != 0) list.push_back(effect->resId);
  if (effect && effect->soundId != 0) list.push_back(effect->soundId);
  return effect != nullptr;
}

std::shared_ptr<HeroCsvData> HeroRow(int32_t heroId) {
  return FightTable<CsvPlayerCfg>(eAC_CsvPlayerCfg)->GetData(heroId);
}

std::shared_ptr<MonsterCSV> MonsterRow(int32_t monsterId) {
  return FightTable<CsvMonsterCfg>(eAC_CsvMonsterCfg)->GetMonsterCSV(monsterId);
}

void AppendScenePreloads(ResourceIds& list, const CsvSceneInfo& scene) {
  AppendIds(list, scene.m_ReLoadEffectResId);
  AppendIds(list, scene.m_ReLoadSoundResId);
  AppendIds(list, kIdsOfEveryStage);
}

// ---- The preload list ----

void PreloadSkills(ResourceIds& list, const ResourceIds& skillIds) {
  // A missing effect costs only its own ids. The loop goes on with the skill's other effects.
  for (const int32_t skillId : skillIds) {
    for (const int32_t effectId : ShownEffectsOfSkill(skillId)) {
      if (!GetEffectRes(list, effectId))
        Engine::WarnOfMistake("技能表配了特效id，但是特效表没有：" + std::to_string(effectId));
    }
  }
}

// ---- The download list ----

void GetImpactResList(ResourceIds& list, int32_t impactId) {
  // For impacts with this logic the first parameter is an effect id too, and is followed in
  // addition to EffectId. For the others it isn't read as one.
  constexpr int32_t kLogicWithEffectParameter = 18;
  const std::shared_ptr<CImpactBuffCsvInfo> impact =
      FightTable<CsvStdImpactCfg>(eAC_CsvStdImpactCfg)->GetImpactInfo(impactId);
  if (!impact) return;
  if (impact->EffectId > 0) GetEffectRes(list, impact->EffectId);
  if (impact->LogicId == kLogicWithEffectParameter && !impact->_params.empty() && impact->_params[0] > 0)
    GetEffectRes(list, impact->_params[0]);
}

void GetSkillResList(ResourceIds& list, int32_t skillId) {
  // Added before the skill's own row is looked up, so the shown effects count even when that row
  // is missing.
  for (const int32_t effectId : ShownEffectsOfSkill(skillId)) GetEffectRes(list, effectId);
  const std::shared_ptr<SkillCsvInfo> skill = FightTable<CsvSkillCfg>(eAC_CsvSkillCfg)->GetSkillInfo(skillId);
  if (!skill) return;
  if (skill->ChargeShowId > 0) GetEffectRes(list, skill->ChargeShowId);
  for (const int32_t dataId : skill->data) {
    // Ids of 0 or less give null without asking the table, and are skipped like ids that have no
    // row.
    const std::shared_ptr<SkillDataCsvInfo> data =
        dataId > 0 ? FightTable<CsvSkillDataCfg>(eAC_CsvSkillDataCfg)->GetSkillData(dataId) : nullptr;
    if (!data) continue;
    for (const int32_t impactId : data->Param) {
      if (impactId > 0) GetImpactResList(list, impactId);
    }
  }
}

void GetMonsterResList(ResourceIds& list, int32_t monsterId) {
  const std::shared_ptr<MonsterCSV> monster = MonsterRow(monsterId);
  if (!monster) return;
  list.push_back(monster->nNpcModelID);
  for (const int32_t skillId : SkillsOfMonster(*monster)) GetSkillResList(list, skillId);
}

// Goes from the map's row by m_CId to the scene's row. If either is missing, nothing is added at
// all, not even kIdsOfEveryStage.
void GetMapResList(ResourceIds& list, int32_t mapId) {
  constexpr int32_t kMonsterWithoutDownloads = 130000;
  const std::shared_ptr<MapListCsvInfo> map = FightTable<CsvMapCfg>(eAC_CsvMapCfg)->GetMapInfoCSV(mapId);
  const std::shared_ptr<CsvSceneInfo> scene =
      map ? FightTable<CsvSceneCfg>(eAC_CsvSceneCfg)->GetSceneInfo(map->m_CId) : nullptr;
  if (!scene) return;
  list.push_back(static_cast<int32_t>(scene->m_ResID));
  ResourceIds monsters = scene->m_reLoadMonsterId;
  const auto placements = FightTable<CsvMapMonCfg>(eAC_CsvMapMonCfg);
  // The placements are looked up by the id of the map, not by the scene's m_CId. The excluded
  // monster is filtered only here: in the scene's own list it would still be followed.
  if (const RecordList<CSVSceneMon>* placed = placements->GetMonListFromSceneID(mapId)) {
    for (const std::shared_ptr<CSVSceneMon>& monster : *placed) {
      if (monster && monster->nMonsterID != kMonsterWithoutDownloads) monsters.push_back(monster->nMonsterID);
    }
  }
  // Made distinct before the walk, because a map may place one monster many times and each walk
  // goes through all its skills and impacts.
  for (const int32_t monsterId : DistinctIds(monsters)) GetMonsterResList(list, monsterId);
  AppendIds(list, scene->m_ReLoadTimeLineResId);
  AppendScenePreloads(list, *scene);
}

}  // namespace

std::vector<int32_t> PreloadIdsOfStage(const CsvSceneInfo& scene, std::span<const int32_t> heroIds,
                                       const std::optional<std::vector<int32_t>>& monsterIds) {
  ResourceIds list = scene.m_ReLoadTimeLineResId, models;
  for (const int32_t heroId : heroIds) {
    PreloadSkills(list, SkillsOfHero(heroId));
    if (const std::shared_ptr<HeroCsvData> hero = HeroRow(heroId)) models.push_back(hero->SkinID);
  }
  // No list and an empty list differ: an empty one still brings in the scene's own monsters.
  ResourceIds monsters = monsterIds.value_or(ResourceIds());
  if (monsterIds) AppendIds(monsters, scene.m_reLoadMonsterId);
  // Zeros must go before the lookup, or each would be reported below as a monster without a row.
  std::erase(monsters, 0);
  for (const int32_t monsterId : monsters) {
    if (const std::shared_ptr<MonsterCSV> monster = MonsterRow(monsterId)) {
      models.push_back(monster->nNpcModelID);
      PreloadSkills(list, SkillsOfMonster(*monster));
    } else {
      Engine::ReportMistake("地图NPC表中所填的怪物信息为空，请检查：" + std::to_string(monsterId));
    }
  }
  AppendIds(list, models);
  AppendScenePreloads(list, scene);
  // Catches what the walks let through, such as a resId of -1 or a model id of 0.
  std::erase_if(list, [](int32_t id) { return id < 1; });
  return DistinctIds(list);
}

std::vector<std::string> DownloadPathsOfStage(int32_t mapId, std::span<const int32_t> heroIds) {
  ResourceIds list;
  for (const int32_t heroId : heroIds) {
    // A hero without a skin id still adds the resources of its skills.
    if (const std::shared_ptr<HeroCsvData> hero = HeroRow(heroId); hero && hero->SkinID > 0)
      list.push_back(hero->SkinID);
    for (const int32_t skillId : SkillsOfHero(heroId)) GetSkillResList(list, skillId);
  }
  GetMapResList(list, mapId);
  std::vector<std::string> paths;
  for (const int32_t id : DistinctIds(list)) {
    // Ids that the resource list doesn't know drop out here, so the walks above needn't check
    // them.
    if (const std::shared_ptr<ResInfo> info = ResourceList::GetResInfo(id)) paths.push_back(info->GetAssetPath());
  }
  return paths;
}

}  // namespace MavoGame
