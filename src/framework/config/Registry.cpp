/*
 * Lists the configuration tables in one constant array and gives out a view of it. Register builds
 * an entry from a table's type: its id, its names, a function that creates the table and one that
 * returns its class information. Building the list creates no table; that happens when a caller
 * runs an entry's create function.
 */
#include "framework/config/Registry.h"

#include "engine/values/TypeInfo.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/combat/SkillTables.h"
#include "framework/config/csv/ResourceTables.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/config/show/TextTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/config/stage/PlacementTables.h"
#include "framework/config/stage/ScriptingTables.h"
#include "framework/config/stage/SystemParamCsv.h"
#include "framework/config/stage/TimelineTables.h"

namespace MavoGame {
namespace {

// The name falls back to the class name and can be replaced, while className always comes from the
// type. CsvSoundCfg is thus listed as "音效表", but its file name still follows from ClassName().
template <class Table>
constexpr RegisteredTable Register(eAllCSV id, std::string_view name = Table::ClassName()) {
  // The lambda captures nothing, so it converts to the plain function pointer that the entry
  // stores. Its declared return type turns the pointer from CreateCSV into one to the common base,
  // which gives all entries the same signature.
  return {id, name, Table::ClassName(), []() -> std::shared_ptr<CsvExWrapper> { return Table::CreateCSV(); },
          &Engine::ClassOf<Table>};
}

// Being constexpr, the array is complete before any code runs, so start-up code can read it in any
// order. Id and type are paired by hand and the compiler does not check that they belong together:
// an entry with another table's id would still compile.
constexpr RegisteredTable kRegisteredTables[] = {
    Register<CsvTextCfg>(eAC_CsvTextCfg),
    Register<CsvMapCfg>(eAC_CsvMapCfg),
    Register<CsvPlayerInitSkillCfg>(eAC_CsvPlayerInitSkillCfg),
    Register<CsvPlayerCfg>(eAC_CsvPlayerCfg),
    Register<CsvPlayerLevelPropCfg>(eAC_CsvPlayerLevelPropCfg),
    Register<CsvPlayerExtraCfg>(eAC_CsvPlayerExtraCfg),
    Register<CsvPlayerAIOperationCfg>(eAC_CsvPlayerAIOperationCfg),
    Register<CsvSkillCfg>(eAC_CsvSkillCfg),
    Register<CsvSkillDataCfg>(eAC_CsvSkillDataCfg),
    Register<CsvStdImpactCfg>(eAC_CsvStdImpactCfg),
    Register<CsvMonsterCfg>(eAC_CsvMonsterCfg),
    Register<CsvMapMonCfg>(eAC_CsvMapMonCfg),
    Register<CsvPointsCfg>(eAC_CsvPointsCfg),
    Register<CsvMapAreaCfg>(eAC_CsvMapAreaCfg),
    Register<CsvMonsterAICfg>(eAC_CsvMonsterAICfg),
    Register<CsvGameShotCfg>(eAC_CsvGameShotCfg),
    Register<CsvGameEventCfg>(eAC_CsvGameEventCfg),
    Register<CsvMonsterSpawnerCfg>(eAC_CsvMonsterSpawnerCfg),
    Register<CsvSceneEventCfg>(eAC_CsvSceneEventCfg),
    Register<CsvPassLevelCfg>(eAC_CsvPassLevelCfg),
    Register<CsvSceneCfg>(eAC_CsvSceneCfg, "场景配置表"),
    Register<CsvSoundCfg>(eAC_CsvSoundCfg, "音效表"),
    Register<CsvEffectCfg>(eAC_CsvEffectCfg, "特效表"),
    Register<CsvSkillShowCfg>(eAC_CsvSkillShowCfg, "技能表现总表"),
    Register<CsvSkillShowStepCfg>(eAC_CsvSkillShowStepCfg, "技能表现子表"),
    Register<CsvAnimatorParaCfg>(eAC_CsvAnimatorParaCfg, "动作触发参数表"),
    Register<CsvTimelineCfg>(eAC_CsvTimelineCfg, "timeline表"),
    Register<CsvGuideCfg>(eAC_CsvGuideCfg, "Guide表"),
    Register<CsvHeroShowCfg>(eAC_CsvHeroShowCfg, "英雄展示表"),
    Register<CsvTextureCfg>(eAC_CsvTextureCfg, "Texture表"),
    Register<CsvTextInfoCfg>(eAC_CsvTextInfoCfg, "文本表"),
    Register<CsvSkillGuideCfg>(eAC_CsvSkillGuideCfg, "SkillGuide表"),
    Register<CsvChatCfg>(eAC_CsvChatCfg, "Chat表"),
    Register<CsvFactorCfg>(eAC_CsvFactorCfg, "战斗系数表"),
    Register<CsvTimelineEventCfg>(eAC_CsvTimelineEventCfg, "Timeline事件表"),
    Register<CsvTimelineSubtitleCfg>(eAC_CsvTimelineSubtitleCfg, "Timeline字幕表"),
    Register<CsvBossSkillSequence>(eAC_CsvBossSkillSequence),
    Register<CsvSpriteAnimation>(eAC_CsvSpriteAnimation, "Sprite动作表"),
    Register<CsvBossInfoCfg>(eAC_CsvBossInfoCfg, "Boss属性表"),
    Register<SystemParamCsv>(eAC_systemparam, "systemparam"),
    Register<CsvAttrSkillCfg>(eAC_CsvAttrSkillCfg),
    Register<CsvMapGuideCfg>(eAC_CsvMapGuideCfg),
    Register<CsvExploreMapGuideCfg>(eAC_CsvExploreMapGuideCfg),
    Register<CsvBossChatCfg>(eAC_CsvBossChatCfg),
    Register<CsvMapExploreCfg>(eAC_CsvMapExploreCfg),
    Register<CsvCardBattleFieldCfg>(eAC_CsvCardBattleFieldCfg, "CardBattleField"),
    Register<CsvRes2AB>(eAC_CsvRes2AB, "Res2AB"),
    Register<CsvAssetBundleList>(eAC_CsvAssetBundleList, "AssetBundleList"),
};

}  // namespace

// The array has static storage, so the span stays valid for the whole run. Entries come in the
// order written above.
std::span<const RegisteredTable> RegisteredTables() {
  return kRegisteredTables;
}

}  // namespace MavoGame
