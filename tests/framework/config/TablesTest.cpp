/*
 * Feeds rows to the table classes and checks what they keep, save, report or refuse, class by
 * class, and then sends the whole sample folder through load, save and reload. TableOf makes a
 * table from text, kMake does so behind a common pointer type, and FieldsText turns any record
 * into text so that two tables can be compared. The fixture's log collects messages across a test,
 * so blocks that count messages clear it first. Positions and distances are often halves in the
 * text and doubled in memory.
 */
#include <gmock/gmock.h>

#include "TableTexts.h"
#include "engine/values/Call.h"
#include "engine/values/Format.h"
#include "framework/config/Registry.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/combat/SkillTables.h"
#include "framework/config/csv/BuildTables.h"
#include "framework/config/csv/CsvBlob.h"
#include "framework/config/csv/ResourceTables.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/config/show/TextTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/config/stage/PlacementTables.h"
#include "framework/config/stage/ScriptingTables.h"
#include "framework/config/stage/SystemParamCsv.h"
#include "framework/config/stage/TimelineTables.h"
#include "support/LogCapture.h"
#include "support/Repository.h"

namespace MavoGame {
namespace {

using Engine::Vector2;
using Engine::Vector3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Tables : public testing::Test {
 protected:
  // The map store is static and outlives its tables, so entries would leak into the next test.
  ~Tables() override { CsvMapCfg::m_dicMapInfo.Clear(); }
  LogCapture log;
};

using TableMaker = std::shared_ptr<CsvExWrapper> (*)(std::string_view rows);
// A lambda without captures converts to a plain function pointer. This lets tables of different
// classes stand in one list of cases, each returned as its base class.
template <class Table>
constexpr TableMaker kMake =
    [](std::string_view rows) -> std::shared_ptr<CsvExWrapper> { return TableOf<Table>(rows); };

// All fields of a value, through the descriptions.
std::string FieldsText(const Engine::Value& value) {
  // Works by recursion: records, lists and tables are wrapped in braces, and anything else is its
  // plain text. A list of 5 and 6 becomes "{5 6 }".
  std::string text;
  if (const auto* record = value.Find<Engine::Record>()) {
    // Enum values arrive as records too, so they are tested first and written by name.
    if (const Engine::EnumMember* member = Engine::MemberFrom(value)) return member->name;
    for (const Engine::FieldInfo& field : record->type->Fields()) {
      text += field.name + '=' + FieldsText(Engine::ReadField(field, record->object.get())) + ' ';
    }
  } else if (const auto* list = value.Find<Engine::List>()) {
    for (const Engine::Value& item : list->Items()) text += FieldsText(item) + ' ';
  } else if (const auto* table = value.Find<Engine::Table>()) {
    std::vector<std::string> keys = table->Items().Keys();
    // Sorted, so that two tables filled in a different order give the same text.
    std::ranges::sort(keys);
    for (const std::string& key : keys) text += key + ':' + FieldsText(table->Get(key)) + ' ';
  } else {
    return value.Text();
  }
  return '{' + text + '}';
}

TEST_F(Tables, SaveWhatTheyRead) {
  // Saving sorts many tables by key, so rows given as 2, 1 come back as 1, 2. Cells return in
  // normal form: a scale with too few parts as 0;0;0, an empty one as 1;1;1, +1 as 1, an empty
  // date as 01/01/0001. Key 4 of the bundle names is given twice and the later row wins. A row
  // starting with _ belongs to the heading above it, and one with no heading before it is lost.
  const struct {
    TableMaker make;
    std::string rows, saved;  // saved is left out where it equals the rows
  } cases[] = {
      {kMake<CsvMapMonCfg>, "2,1,5,1;0;2.5,90,,1,2,3,4,5,6\n1,1,5,1;2,0.5,1;1,1,2,3,4,5,6",
       "1,1,5,0;0;0,0.5,0;0;0,1,2,3,4,5,6\n2,1,5,1;0;2.5,90,1;1;1,1,2,3,4,5,6"},
      {kMake<CsvMapAreaCfg>, "1,2,3,4,6,2,3,90,3;x;5\n2,1,0,0,0,0,0,0,\n1,3,0,0,0,0,0,0,NULL",
       "1,2,3,4,6,2,3,90,3;0;5\n1,3,0,0,0,0,0,0,0"},
      {kMake<CsvPointsCfg>, "1,7,0,1.5,2,0\n1,8,0,0,0,4;5\n1,7,1,0,0,0", "1,7,0,1.5,2,0\n1,7,1,0,0,0\n1,8,0,0,0,4;5"},
      {kMake<CsvMonsterCfg>,
       "1,note,Wolf,3,4.5,5,6,7,8,9,10|11,11.5,12.5,13, "
       "+1,15,16,17,18,19,20,21.5,1,23,24,25,26,27,28,29,30,01,1,33,34,35,36,37,38,39",
       "1,,Wolf,3,4.5,5,6,7,8,9,10|11,11.5,12.5,13,1,15,16,17,18,19,20,21.5,1,23,24,25,26,27,28,29,30,0,1,33,34,35,36,"
       "37,38,39"},
      {kMake<CsvMonsterSpawnerCfg>, "1,1,2,3,4;5;6.5,5.5,6,7,8,1,10,1", ""},
      {kMake<CsvGameShotCfg>, "1,2,3,a|b,0,4;5", ""},
      {kMake<CsvGameEventCfg>, "1,2,3,a|b||c\n1,3,3,", "1,2,3,a|b|c\n1,3,3,"},
      {kMake<CsvSkillCfg>,
       "9,1,,3,4,5,6,1,0,1,10,1,12,13,14,15,1,17,18,19,20,21,22,23.5,24,25,26,27,28,29,,1,0,1,34,35,36,1,0,39,40,41,42,"
       "1,0,45,1",
       ""},
      {kMake<CsvSkillDataCfg>, "1,a,b,3,4,5,6,1,8,9|9,10,,x,13,x,15,x,17,x,19,x,21,x,23",
       "1,未命名,,3,4,5,6,1,8,9|9,10,,生效buff1,13,生效buff2,15,生效buff3,17,生效buff4,19,释放开始,21,释放开始,23"},
      {kMake<CsvStdImpactCfg>, "1,未命名,2,,,1,0,7,8,9,10,1,12,13,14,15|16,,17,,19,,21,,23,,25,", ""},
      {kMake<CsvPlayerAIOperationCfg>, "1,2,3,1,4,a,b,c,d\n1,3,3,2,4,,,,\n2,2,3,0,4,,,,\n1,2,4,0,4,,,,",
       "1,2,3,1,4,a,b,c,d\n1,2,4,0,4,,,,\n1,3,3,0,4,,,,"},
      {kMake<CsvSkillShowCfg>, "2,x,6,3\n1,x,0,4", "1,,0,4\n2,,6,3"},
      {kMake<CsvSkillShowStepCfg>, "1,,,3,a,5,6,7,8,9,0,1,12,13.5,1,15,0\n1,,,3,a,5,6,7,8,9,0_90_0.5,0,0,0,0,0,1", ""},
      {kMake<CsvEffectCfg>, "2,1,fx,3.5,4,5,\n1,0,,0,0,0,", ""},
      {kMake<CsvRes2AB>, "a,1,2\na,3,4", ""},
      {kMake<CsvAssetBundleList>, "7,A,1,3;;5;,P/A\n2,B,0,,p/b", "2,B,0,,p/b\n7,A,1,3;5,p/a"},
      {kMake<AllResInfoCsv>, "2,Fx_A,u,effectInfo,4,1,note\n1,b,u,nono,0,0,",
       "1,b,u,nono,0,0,\n2,fx_a,u,effectInfo,4,1,note"},
      {kMake<CsvBuildShader>, "a\nb", ""},
      {kMake<CsvBundleName2Index>, "4,p,a\n2,p,b\n4,q,c", "4,q,c\n2,p,b"},
      {kMake<CsvDPBundleTotal>, "a,p,1,05/06/2024 07:08:09,2,3;4\nb,q,0,,0,",
       "a,p,1,05/06/2024 07:08:09,2,3;4\nb,q,0,01/01/0001 00:00:00,0,"},
      {kMake<CsvDPFileRecord>, "05/07/2024 00:00:00,,\n_,a,1\n05/06/2024 00:00:00,,\n_,b,0\n_,c,1",
       "05/06/2024 00:00:00,,\n_,b,0\n_,c,1\n05/07/2024 00:00:00,,\n_,a,1"},
      {kMake<CsvPrefab2Bundle>, "_,lost,1\na/b,,\n_,x,1\nc,,", "a/b,,\n_,x,1\nc,,"},
      {kMake<CsvRes2Prefab>, "_,lost\na,\n_,x\n_,y", "a,\n_,x\n_,y"},
      {kMake<CsvResRefCount>, "a,1,2,3,1\nb,1,2,9,0\nc,0,0,3,0", "b,1,2,9,0\na,1,2,3,1\nc,0,0,3,0"},
  };
  for (const auto& [make, rows, saved] : cases) {
    const std::shared_ptr<CsvExWrapper> table = make(rows);
    // Some tables save only the stage chosen here, which is why the row of stage 2 is absent from
    // the saved area table.
    table->SaveKey = 1;
    EXPECT_EQ(SavedRows(*table), saved.empty() ? rows : saved);
  }
  EXPECT_EQ(SavedRows(*TableOf<CsvMapAreaCfg>("1,2")), "") << "no stage is chosen";
  EXPECT_EQ(SavedRows(*TableOf<CsvTextureCfg>("1,a,b")), "") << "it has no save form";
}

TEST_F(Tables, StrictCellsNameTableRowAndColumn) {
  // Rows and columns count from 0, entries of a list from 1. The strict cells do not fall back to
  // defaults: an empty part between separators, a trailing separator or a list shorter than its
  // level count is an error. In the level row, two levels need two entries, and column 5 holds
  // one. The star count of 2000000000 fails on its first list, column 2.
  const std::tuple<TableMaker, const char*, const char*> cases[] = {
      {kMake<CsvSceneCfg>, "1,1,1_x_1", "CsvSceneCfg, data row 0, column 2: \"x\" is not a number"},
      {kMake<CsvSceneCfg>, "1,1,,0,,\n2,1,,0,,10;", "data row 1, column 5"},
      {kMake<CsvSceneCfg>, "1,1,,0,,,0,0,0,0,,,,5;x", "column 13"},
      {kMake<CsvMapMonCfg>, "1,1,1,1;;2", "column 3"},
      {kMake<CsvMonsterCfg>, "1,,,2,1,1,1,1,1,1,1001||1002", "column 10"},
      {kMake<CsvMonsterCfg>, "1,,,2,1,1,1,1,1,1,", "column 10"},
      {kMake<CsvMonsterSpawnerCfg>, "1,1,1,1,1;2", "column 4"},
      {kMake<CsvBossSkillSequence>, "1,1,", "column 2"},
      {kMake<SystemParamCsv>, "TIMEEXPUNIT,0,1+x", "column 2"},
      {kMake<CsvPlayerCfg>, "1,a,0,0,0,1;x;2", "column 5"},
      {kMake<CsvPlayerInitSkillCfg>, "1,1,,1,0,0,,0,0,1||2", "column 9"},
      {kMake<CsvPlayerLevelPropCfg>, "1,2,1,1|2,1,1,1|2", "column 5: entry 2 is missing"},
      {kMake<CsvPlayerExtraCfg>, "1,2000000000,1,1,1", "column 2"},
      {kMake<CsvHeroShowCfg>, "1,1,1_2_x", "column 2"},
      {kMake<CsvSkillShowStepCfg>, "1,,,1,,0,0,0,0,0,a_b_c", "column 10"},
      {kMake<CsvDPBundleTotal>, "a,p,1,yesterday", "column 3"},
  };
  for (const auto& one : cases) {
    EXPECT_THAT([&] { std::get<0>(one)(std::get<1>(one)); },
                testing::ThrowsMessage<Engine::FormatError>(HasSubstr(std::get<2>(one))));
  }
}

TEST_F(Tables, EachTreatsARepeatedKeyInItsOwnWay) {
  // These refuse a repeated key outright; the exception leaves TableOf, so no table is returned.
  for (const TableMaker make : {kMake<CsvSceneCfg>, kMake<CsvSceneEventCfg>, kMake<CsvCardBattleFieldCfg>,
                                kMake<CsvMonsterAICfg>, kMake<CsvAttrSkillCfg>, kMake<CsvPlayerCfg>,
                                kMake<CsvAnimatorParaCfg>, kMake<CsvSpriteAnimation>, kMake<CsvPrefab2Bundle>}) {
    EXPECT_THROW(make("1\n1"), Engine::DuplicateKey);
  }
  // The class appears in no argument and cannot be deduced, hence the calls through operator().
  const auto keysOf = [&]<class Table>() { return TableOf<Table>("1\n2\n1\n3")->m_dicData.Keys(); };
  // These six stop at the repeat, so 3 is lost, and log one message each.
  EXPECT_THAT(keysOf.operator()<CsvBossInfoCfg>(), ElementsAre(1, 2));
  EXPECT_THAT(keysOf.operator()<CsvPassLevelCfg>(), ElementsAre(1, 2));
  EXPECT_THAT(keysOf.operator()<CsvChatCfg>(), ElementsAre(1, 2));
  EXPECT_THAT(keysOf.operator()<CsvFactorCfg>(), ElementsAre(1, 2));
  EXPECT_THAT(keysOf.operator()<CsvHeroShowCfg>(), ElementsAre(1, 2));
  EXPECT_THAT(keysOf.operator()<CsvTextInfoCfg>(), ElementsAre(1, 2));
  EXPECT_EQ(log.Texts().size(), 6u);
  log.Clear();
  // These three log the repeat and read on, so 3 is kept.
  EXPECT_THAT(keysOf.operator()<CsvGuideCfg>(), ElementsAre(1, 2, 3));
  EXPECT_THAT(keysOf.operator()<CsvSoundCfg>(), ElementsAre(1, 2, 3));
  EXPECT_THAT(keysOf.operator()<CsvSkillShowCfg>(), ElementsAre(1, 2, 3));
  EXPECT_THAT(log.Texts(), ElementsAre("GuideCSV重复ID：1", "重复ID：1", "CsvSkillShowCfg表中有重复id:1"));

  const auto texts = TableOf<CsvTextCfg>("5,a,x\n5,b,y");
  // Key 5 is taken over by the later row, and the text of the earlier one can no longer be found.
  EXPECT_EQ(texts->GetData("a"), "");
  EXPECT_EQ(texts->GetData("b"), "y");
  // Here the first row wins. In the points table, too: its 1,2 is doubled to (2, 4), while the
  // second row would give (6, 8).
  EXPECT_EQ(TableOf<CsvStdImpactCfg>("7,,1\n7,,2")->GetImpactInfo(7)->LogicId, 1);
  EXPECT_EQ(TableOf<CsvPointsCfg>("1,7,0,1,2\n1,7,0,3,4")->GetCSVData(1, 7, 0)->Point, (Vector2{2, 4}));
  EXPECT_THAT(log.Texts().back(), HasSubstr("巡逻点：::巡逻点所以重复 stage=1 Id= 7"));
}

TEST_F(Tables, TheMapStoreIsUpdatedInPlace) {
  const auto map =
      TableOf<CsvMapCfg>("1,2,,p,4,5,3;4,7,8,9,10,11,12,1,1,5;6,1,1,18,19,1;2;3,1;2;3;4,22")->GetMapInfoCSV(1);
  EXPECT_EQ(std::tie(map->Mini_SizeY, map->GreenBorder, map->TimelineId), std::tuple(12.f, 19.f, 22));
  EXPECT_THAT(map->AutoPolyline.value(), ElementsAre(Vector2{1, 2}, Vector2{3, 4}));

  // Loading another table writes into the record that already exists for id 1, so the earlier
  // pointer sees the change. Cells differ in what a poor value does: the empty create position
  // keeps (3, 4) without a message, the leave point with two parts is reported and keeps (1, 2,
  // 3), and the empty polyline clears the old one. Row 2 has three parts where a create position
  // takes two.
  const auto again = TableOf<CsvMapCfg>("1,9,,,0,0,,,,,,,,,,,,,,,1;2\n2,0,,,0,0,3;4;5,,,,,,,,,,,,,,");
  EXPECT_EQ(again->GetMapInfoCSV(1), map);
  EXPECT_EQ(map->m_CId, 9);
  EXPECT_EQ(map->m_createPos, (Vector2{3, 4}));
  EXPECT_EQ(map->LeavePoint, Vector3(1, 2, 3));
  EXPECT_FALSE(map->AutoPolyline);
  EXPECT_THAT(log.Texts(), ElementsAre("maplist LeavePoint配置错误，id: 1", "maplist CreatePos配置错误"));
}

TEST_F(Tables, ScenesAndWaves) {
  const auto scenes =
      TableOf<CsvSceneCfg>("1,2,4_5_6,3,1_0_0_1,10;50,6,7,8,9,x,5;;7,12,13,14\n2,2,,0,,10,0,0,0,0,,,,,");
  const auto scene = scenes->GetSceneInfo(1);
  EXPECT_EQ(scene->m_vSize, Vector3(4, 5, 6));
  // The cell 10;50 holds the start and the end of the fog. Scene 2 has a single number there,
  // which is not enough, so its start stays 0.
  EXPECT_EQ(std::tie(scene->m_fogDistanceStart, scene->m_fogDistanceEnd, scene->m_heightData),
            std::tuple(10.f, 50.f, 9));
  // The empty part in 5;;7 is dropped.
  EXPECT_THAT(scene->m_reLoadMonsterId, ElementsAre(5, 7));
  EXPECT_THAT(scene->m_ReLoadSoundResId, ElementsAre(14));
  EXPECT_EQ(scenes->GetSceneInfo(2)->m_fogDistanceStart, 0);
  EXPECT_FALSE(scenes->GetSceneInfo(3));

  // Four numbers make two points. The trailing separator in 1;2; leaves an incomplete pair, so the
  // list is reported and has no value.
  const auto wave = TableOf<CsvMapExploreCfg>("4,1,1;2,0,1;2;3;4,1;2;")->GetMapExploreConfigs(4)->front();
  EXPECT_EQ(wave->SelfPos->size(), 2u);
  EXPECT_FALSE(wave->EnemyPos);
  EXPECT_THAT(log.Texts(), ElementsAre("获取无效场景数据：3", "MapExplore EnemyPos配置错误"));
  // The row gives only 2 and 3 for the size; the middle 1 is filled in by the table.
  EXPECT_EQ(TableOf<CsvMapAreaCfg>("1,2,0,4,6,2,3")->GetCSVData(1, 2)->Size, Vector3(2, 1, 3));
}

TEST_F(Tables, Bosses) {
  const auto sequences = TableOf<CsvBossSkillSequence>("1,1,5|6\n1,1,7");
  // The repeated key adds nothing: the first row's list stays.
  EXPECT_THAT(*sequences->GetSkillSequence(1, CsvBossSkillSequence::Condition::Default), ElementsAre(5, 6));
  EXPECT_FALSE(sequences->GetSkillSequence(1, CsvBossSkillSequence::Condition::AfterRage));

  std::vector<int32_t> order;
  const auto chats = TableOf<CsvBossChatCfg>("1,3,30\n1,1,11\n1,2,20\n1,1,12");
  for (const auto& chat : *chats->GetChatDataList(1)) order.push_back(chat->triggerType);
  // Sorted by the second column; the two rows with 1 keep their order in the file, 11 before 12.
  EXPECT_THAT(order, ElementsAre(11, 12, 20, 30));

  // Only the cell with three parts becomes a level, under key 4, which matches its column counted
  // from 0. The cell with two parts is reported.
  const auto levels = TableOf<CsvPassLevelCfg>("1,,1.5|2,,1.5|2|1")->GetData(1);
  ASSERT_THAT(levels->dicPassLevel.Keys(), ElementsAre(4));
  EXPECT_EQ(levels->dicPassLevel.At(4)->Attack, 2);
  EXPECT_EQ(log.Texts().size(), 1u);
}

TEST_F(Tables, TimelinesFoldTheirRows) {
  // A row that starts with -1 is bound to the last heading above it. The first one has no heading
  // and is reported as row 0. Timeline 5 then gets two, timeline 6 one, and the second heading 5
  // is refused as a repeat.
  const std::string bind = "-1,,,,,,,,8,track,parent,", head = ",1,2,3,4,1,0,bgm,,,,";
  const auto timelines = TableOf<CsvTimelineCfg>(bind + "\n5" + head + '\n' + bind + "1.5;2\n" + bind + "1;2;3\n6" +
                                                 head + '\n' + bind + "\n5" + head);
  EXPECT_EQ(timelines->GetData(5)->BindList.size(), 2u);
  // 1.5;2 is doubled. The other binding of timeline 5 has three parts instead of two; it is
  // reported but still counted.
  EXPECT_EQ(timelines->GetData(5)->BindList[0].EndPos, (Vector2{3, 4}));
  EXPECT_EQ(timelines->GetData(6)->BindList.size(), 1u);
  EXPECT_THAT(log.Texts(), ElementsAre(HasSubstr("当前行:0不属于任何一个timeline的index"),
                                       "TimelineMonster  BornPos配置错误", "TimelineCSV重复ID：5"));

  log.Clear();
  // Neighbouring rows with the same id form one entry, so 7 has two events. The 7 after the 8
  // counts as a repeat and its event 4 is left out.
  const auto events = TableOf<CsvTimelineEventCfg>("7,1\n7,2\n8,3\n7,4\n-1,5\n-1,6");
  EXPECT_EQ(events->GetData(7)->GetTLEventData(1)->eventId, 2);
  EXPECT_FALSE(events->GetData(7)->GetTLEventData(2));
  EXPECT_THAT(log.Texts(), ElementsAre("TimelineEvent表有重复的配置字段:7", "TimelineEvent表有重复的配置字段:-1"));

  log.Clear();
  const auto subtitles = TableOf<CsvTimelineSubtitleCfg>("7,1,30:10\n7,2,30\n7,3,5:5")->GetData(7);
  // Lookups count from 0 while the messages quote the row's second column. 30:10 ends before it
  // starts and is reported, yet keeps its start of 30. 30 without a colon leaves the start at 0,
  // and 5:5 is accepted.
  EXPECT_EQ(subtitles->GetTLSubtitleData(0)->FrameRegion.StartFrame, 30);
  EXPECT_EQ(subtitles->GetTLSubtitleData(1)->FrameRegion.StartFrame, 0);
  EXPECT_THAT(log.Texts(), ElementsAre("timeline字幕表中行数据有问题 endRegion比StartRegion小 timelineId:7 index:1",
                                       "timeline字幕表中行数据有问题 timelineId:7 index:2"));
}

TEST_F(Tables, SystemParametersHaveAStepTable) {
  // The same key twice: the number stays that of the first row, and the repeat is logged, but the
  // step table is the one from the second row.
  const auto parameters = TableOf<SystemParamCsv>("TIMEEXPUNIT,1,5+0\nTIMEEXPUNIT,2,10+0|20+60|30+120");
  EXPECT_EQ(parameters->GetSystemParamNumValue("TIMEEXPUNIT", 9), 1);
  EXPECT_EQ(parameters->GetSystemParamStrValue("timeexpunit", "none"), "none");
  // In 10+0|20+60|30+120 the number behind the plus is the time from which a unit holds: 59 still
  // gives 10, 60 gives 20. Times before the first step give 1.
  for (const auto& [time, unit] : {std::pair{-5, 1}, {0, 10}, {59, 10}, {60, 20}, {500, 30}}) {
    EXPECT_EQ(parameters->GetTimeUpExpUnit(time), unit);
  }
  // The bad second entry makes the call fail, but the steps read before it have already replaced
  // the old table, so 500 now gives 7.
  EXPECT_FALSE(parameters->ParseTimeUpExpUnit("7+0|20"));
  EXPECT_EQ(parameters->GetTimeUpExpUnit(500), 7);
  EXPECT_THAT(log.Texts(), ElementsAre("systemparamcsv重复键值TIMEEXPUNIT。。", HasSubstr("格式配置出错")));
}

TEST_F(Tables, SkillsHaveValuesForEachLevel) {
  const auto data = TableOf<CsvSkillDataCfg>("1,,,0,40,0,0,0,77,120|130,,,,13,,15\n2,,,0,0,0,0,0,77,,,,,,,");
  // Levels count from 1. A level outside the list, here 0 and 3, gets the first entry.
  for (const auto& [level, factor] : {std::pair{0, 120}, {1, 120}, {2, 130}, {3, 120}}) {
    EXPECT_EQ(data->GetSkillData(1)->GetDamageFactorBySkillLv(level), factor);
  }
  // Without a list the factor comes from column 8; the cure factor has no such value in this row
  // and is 100.
  EXPECT_EQ(data->GetSkillData(2)->GetDamageFactorBySkillLv(1), 77);
  EXPECT_EQ(data->GetSkillData(2)->GetCureFactorBySkillLv(1), 100);
  // Each number equals its column: the parameters stand in every second one from 13 on, and empty
  // ones are 0.
  EXPECT_THAT(data->GetSkillData(1)->Param, ElementsAre(13, 15, 0, 0, 0, 0));
  EXPECT_EQ(data->GetSkillCoolTime(3), -1);
  // Twenty-six commas put the 5 into column 26. Entry 0 is -1 and the four cells follow it.
  EXPECT_THAT(TableOf<CsvSkillCfg>("1" + std::string(26, ',') + "5,6,7,8")->GetSkillInfo(1)->data,
              ElementsAre(-1, 5, 6, 7, 8));
}

TEST_F(Tables, HeroRowsAreExpanded) {
  const auto hero = TableOf<CsvPlayerCfg>("1,a,0,0,0,1;0;2.5,3")->GetData(1);
  // Both the position and the distance are doubled: 1;0;2.5 to (2, 0, 5) and 3 to 6.
  EXPECT_EQ(hero->FollowPos, Vector3(2, 0, 5));
  EXPECT_EQ(hero->ToFollowDis, 6);
  // Without a configured count the limit is the largest int32, so it does not restrict anything.
  EXPECT_EQ(hero->GetTriggerPassiveCountBySkillLv(1), INT32_MAX);

  const auto skills = TableOf<CsvPlayerInitSkillCfg>("1,10,,1,2,0,,0,0,1|5,0\n1,11,,1,3,0,,0,0,,1");
  // The highest level is the number of entries in the bonus list: 1|5 gives 2, an empty cell 0.
  EXPECT_EQ(skills->GetPlayerInitSkillByIndex(1, 2)->GetMaxLv(), 2);
  EXPECT_EQ(skills->GetPlayerInitSkillBySkillId(1, 11)->GetMaxLv(), 0);
  EXPECT_EQ(skills->GetPlayeSkillIndexBySkillId(2, 10), -1);

  // One row becomes one record per level: two from the first row and one from the second. Three
  // health entries for two levels and the x among the attacks are both reported, but do not stop
  // the load.
  const auto levels = TableOf<CsvPlayerLevelPropCfg>("7,2,1,1|2|3,4,5|x,7|8,9,10,11,12\n7,1,1,4,4,5,7,9,10,11,12");
  EXPECT_EQ(levels->m_map.At(7).size(), 3u);
  EXPECT_EQ(levels->GetHeroLevelPropConfor(7, 2)->nDefence, 8);
  // A cell with a single value applies to the expanded levels.
  EXPECT_EQ(levels->GetHeroLevelPropConfor(7, 2)->nBulletMax, 12);
  const auto stars = TableOf<CsvPlayerExtraCfg>("7,2,1|2,3|4,5|6");
  // Star 2 takes the second entry of 3|4.
  EXPECT_EQ(stars->GetData(7, 2)->AtkAdditional, 4);
  // An unknown star of a known hero gives nothing and stays silent; only the unknown hero 8 is
  // logged.
  EXPECT_FALSE(stars->GetData(7, 3));
  EXPECT_FALSE(stars->GetData(8, 1));
  EXPECT_THAT(log.Texts(),
              ElementsAre(HasSubstr("英雄的等级属性个数和总等级不匹配"), HasSubstr("英雄:7 的攻击配置有问题"),
                          HasSubstr("获取英雄星级失败 id:8 星级:1")));
}

TEST_F(Tables, BuildTablesAnswerTheTools) {
  const auto bundles = TableOf<CsvPrefab2Bundle>("a/b,,\n_,x,4");
  // The heading a/b and the entry x form the full name, compared without regard to case. The entry
  // alone is not found.
  EXPECT_EQ(bundles->GetAssetBundleIndex("A/b/X"), 4);
  EXPECT_EQ(bundles->GetAssetBundleIndex("x"), -1);
  // Only rows with 1 in the third column are listed.
  EXPECT_THAT(TableOf<CsvDPBundleTotal>("a,p,1\nb,q,0\nc,r,1")->GetAllFiles(), ElementsAre("p", "r"));

  log.Clear();
  // A record before any date ends the load, so the valid date behind it is not read either.
  EXPECT_THAT(TableOf<CsvDPFileRecord>("_,a\n05/06/2024 00:00:00,")->RecordList, IsEmpty());
  // A date that does not parse still opens a record group. The repeated a is reported, and so is
  // removing b, which was never there.
  TableOf<CsvDPFileRecord>("soon,\n_,a\n_,a")->RecordList[0]->RemoveRecord("b");
  EXPECT_THAT(log.Texts(),
              ElementsAre("CsvDPFileRecord load失败: 无changeDate信息", "DPFileRecord 转换时间失败:soon",
                          "解析DPFileRecord.csv文件出错 有两个相同记录:a", "DPFileRecord移除记录未找到 :b"));

  // Loaded only to give the save a four-column header; the pool itself is put in by hand. Its
  // heading line counts its resources, here one.
  const auto pools = TableOf<CsvObjectPool>("a,b,c,d");
  pools->allPoolDataDic["p"] =
      std::make_shared<ObjectPoolData>(ObjectPoolData{"p", {{"r", std::make_shared<ResStatisticData>("r", 2, 1)}}});
  EXPECT_EQ(SavedRows(*pools), "p 数量:1,,,\n_,r,2,1");
}

TEST_F(Tables, TheSampleLoadsAndWhatSavesReadsBackTheSame) {
  const std::string folder = InRepository("content/fight/tables");
  CsvMgr::Tables tables;
  // The tables go into a local map, so the registry singleton is not touched.
  for (const RegisteredTable& table : RegisteredTables()) tables.Add(table.id, table.create());
  ASSERT_TRUE(CsvBlob::Read(CsvBlob::FromFolder(folder), tables));
  EXPECT_THAT(log.Texts(), IsEmpty());
  // As many files as registered tables: a new table needs a sample file, and the other way round.
  EXPECT_EQ(Engine::Files::ListFiles(folder, ".csv").size(), RegisteredTables().size());

  const TemporaryFolder saves;
  for (const RegisteredTable& registered : RegisteredTables()) {
    const std::shared_ptr<CsvExWrapper> table = tables.At(registered.id), again = registered.create();
    // Both need the key, since some tables save only the chosen stage.
    table->SaveKey = again->SaveKey = 1;
    const std::string path = saves / std::string(registered.className);
    ASSERT_TRUE(table->Save(path, true)) << registered.className;
    // Tables that report no rows after the save are left out of the comparison.
    if (table->GetFileNums() == 0) continue;
    ASSERT_TRUE(again->Load(path));
    // Compares field by field through the class descriptions, so a field lost in the save shows up
    // by name.
    EXPECT_EQ(FieldsText(Engine::Record{&registered.classInfo(), again}),
              FieldsText(Engine::Record{&registered.classInfo(), table}));
  }
}

}  // namespace
}  // namespace MavoGame
