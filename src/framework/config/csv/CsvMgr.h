#pragma once

#include "framework/config/csv/CsvExWrapper.h"

namespace MavoGame {

// The ids under which tables travel in the blob. Many have no table any more, but the numbers are part of the format.
enum eAllCSV : int32_t {
  eAC_None = 0,
  eAC_CsvTextCfg = 1,
  eAC_CsvMapCfg = 2,
  eAC_CsvSceneCfg = 3,
  eAC_CsvPlayerInitSkillCfg = 4,
  eAC_CsvPlayerCfg = 5,
  eAC_CsvPlayerLevelPropCfg = 6,
  eAC_CsvPlayerAIOperationCfg = 7,
  eAC_CsvPlayerExtraCfg = 8,
  eAC_CsvSoundCfg = 9,
  eAC_CsvEffectCfg = 10,
  eAC_CsvSkillShowCfg = 11,
  eAC_CsvSkillShowStepCfg = 12,
  eAC_CsvSkillCfg = 13,
  eAC_CsvSkillDataCfg = 14,
  eAC_CsvStdImpactCfg = 15,
  eAC_CsvMonsterCfg = 16,
  eAC_CsvMapMonCfg = 17,
  eAC_CsvPointsCfg = 18,
  eAC_CsvMapAreaCfg = 19,
  eAC_CsvBossInfoCfg = 20,
  eAC_CsvFactorCfg = 21,
  eAC_CsvPassLevelCfg = 22,
  eAC_CsvMapGuideCfg = 23,
  eAC_CsvBossChatCfg = 24,
  eAC_CsvMonsterAICfg = 25,
  eAC_CsvGameShotCfg = 26,
  eAC_CsvGameEventCfg = 27,
  eAC_CsvMonsterSpawnerCfg = 28,
  eAC_CsvSceneEventCfg = 29,
  eAC_CsvTimelineCfg = 30,
  eAC_CsvGuideCfg = 31,
  eAC_CsvHeroShowCfg = 32,
  eAC_CsvTextureCfg = 33,
  eAC_CsvSkillGuideCfg = 34,
  eAC_CsvChatCfg = 35,
  eAC_CsvTimelineEventCfg = 36,
  eAC_CsvTimelineSubtitleCfg = 37,
  eAC_CsvBossSkillSequence = 38,
  eAC_CsvSpriteAnimation = 39,
  eAC_LoadingTips = 40,
  eAC_Guide = 41,
  eAC_Dns = 42,
  eAC_BtnSound = 43,
  eAC_AICombo = 44,
  eAC_PreLoad = 45,
  eAC_UIHeroShow = 46,
  eAC_UIHeroShowEffect = 47,
  eAC_CsvTextInfoCfg = 48,
  eAC_Test = 49,
  eAC_Buff = 50,
  eAC_RandomName = 51,
  eAC_PlayerLook = 52,
  eAC_SkillTrail = 53,
  eAC_SkillEvent = 54,
  eAC_CsvAnimatorParaCfg = 55,
  eAC_systemparam = 56,
  eAC_MonHpAction = 57,
  eAC_heroSkill = 58,
  eAC_Commodify = 59,
  eAC_Recommend = 60,
  eAC_Goods = 61,
  eAC_Hallow = 62,
  eAc_HallowBuff = 63,
  eAc_HallowForge = 64,
  eAC_Skin = 65,
  eAC_Speical = 66,
  eAC_HeroBeKilledExp = 67,
  eAC_HeroLevelUp = 68,
  eAC_AutoHurtMapArea = 69,
  eAC_MapBuffer = 70,
  eAC_MapBufferArea = 71,
  eAc_Task = 72,
  eAc_ActorRes = 73,
  eAc_SkillDesc = 74,
  eAc_Rank = 75,
  eAc_Activity = 76,
  eAc_Level = 77,
  eAC_UIOrder = 78,
  eAC_UIGameTip = 79,
  eAC_Tutorial = 80,
  eAC_ActorScale = 81,
  eAC_Welfare = 82,
  eAc_CheckIn = 83,
  eAc_PrizeWheel = 84,
  eAc_DropBox = 85,
  eAC_CsvAttrSkillCfg = 86,
  eAC_CsvExploreMapGuideCfg = 87,
  eAC_CsvMapExploreCfg = 88,
  eAC_CsvCardBattleFieldCfg = 89,
  eAC_CsvRes2AB = 90,
  eAC_CsvAssetBundleList = 91,
  eAC_End = 92,
};

// The registry of the fight game's tables: one empty table of each class, by id, which the blob "allcsvinfo" fills
// (CsvBlob.h).
//
//   auto monsters = CsvMgr::Instance()->GetCsv<CsvMonsterCfg>(eAC_CsvMonsterCfg);
//
// To load other data, call InstanceClear first; whoever holds a table of the old registry keeps reading the old
// records.
class CsvMgr {
 public:
  using Tables = RecordsByKey<CsvExWrapper>;

  // The only one. It is made at the first use.
  static const std::shared_ptr<CsvMgr>& Instance();
  // Forgets all tables. Those that somebody holds stay as they are.
  static void InstanceClear();

  // Makes the empty tables. The program calls it.
  void Init();
  void AddCSVCreate(int32_t id, std::string_view name, std::shared_ptr<CsvExWrapper> table);  // throws DuplicateKey
  void RemoveCSV(int32_t id) { m_mapCSV.Remove(id); }                                         // its name stays
  // Empties the registry.
  void Clear();

  // The table of that id (eAllCSV); nil when there is none.
  std::shared_ptr<CsvExWrapper> GetOrCreateGetCsv(int32_t id) const { return FindRecord(&m_mapCSV, id); }
  // Null when there is no table of that id; throws InvalidCast when it is of another class.
  template <class Table>
  std::shared_ptr<Table> GetCsv(int32_t id) const {
    const std::shared_ptr<CsvExWrapper> any = GetOrCreateGetCsv(id);
    std::shared_ptr<Table> table = std::dynamic_pointer_cast<Table>(any);
    if (any && !table) ThrowOtherClass(id, Table::ClassName());
    return table;
  }

  // Names are kept in lower case, and must be asked for that way.
  eAllCSV GetType(std::string_view name) const;
  std::string GetType(int32_t id) const { return GetName(id); }
  // The name of the table of that id, in lower case; "" when there is none.
  std::string GetName(int32_t id) const;

  static void Describe(Engine::TypeInfo<CsvMgr>& type);

  Tables m_mapCSV;

 private:
  CsvMgr() = default;
  [[noreturn]] static void ThrowOtherClass(int32_t id, std::string_view wanted);

  Engine::Dictionary<std::string, eAllCSV> m_mapCSVString2Type;
  Engine::Dictionary<int32_t, std::string> m_mapCSVType2String;
};

}  // namespace MavoGame
