/*
 * Checks the CSV layer from the bottom up: splitting text into rows and reading cells, loading and
 * saving a table, the registry with its binary blob, the resource list, and the string helpers.
 * Input is mostly made with TableText, which puts three header lines before the rows. Log messages
 * are part of the expected behaviour, so a LogCapture is compared with exact texts. The registry
 * is a singleton, and its fixture empties it around each test.
 */
#include <gmock/gmock.h>

#include "TableTexts.h"
#include "base/containers/JGameStream.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/csv/CsvBlob.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/csv/StringCfgUtility.h"
#include "framework/config/csv/TextUtility.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/config/stage/PlacementTables.h"
#include "support/LogCapture.h"

namespace MavoGame {
namespace {

using Engine::BytesOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(CsvText, RowsEndAtTheFirstEmptyLine) {
  CsvEx rows;
  // The byte order mark and all three kinds of line end are accepted. A row with a blank first
  // cell is skipped, a cell keeps its leading space, and the empty line ends the table, so row 3
  // is not read.
  ASSERT_TRUE(
      rows.Load(BytesOf("\xEF\xBB\xBF"
                        "a,b\r\nA,B\rint,x\n1, x\n  ,skipped\n2,\r\n\r\n3,never")));
  EXPECT_THAT(rows.GetRow(0), ElementsAre("1", " x"));
  EXPECT_THAT(rows.GetRow(1), ElementsAre("2", ""));
  EXPECT_EQ(rows.GetRows(), 2);
}

TEST(CsvText, BadHeadersFail) {
  // Fewer than three header lines fail without a message. A name may not repeat within a header
  // line, and empty names count as well: in A,, the columns 1 and 2 are equal.
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {"", {}},
      {"a\nA\n", {}},
      {"a,b,a\nA,B,C\nint", {"第0列a和第2列a重复", "表头第一行重复！读取失败!a,b,a"}},
      {"a,b,c\nA,,\nint", {"第1列和第2列重复", "表头第二行重复！读取失败!A,,"}},
  };
  for (const auto& [text, errors] : cases) {
    const LogCapture log;
    EXPECT_FALSE(CsvEx().Load(BytesOf(text))) << text;
    EXPECT_EQ(log.Texts(), errors);
  }
}

TEST(CsvText, RowLengthsAreComparedInPairs) {
  const LogCapture log;
  // Rows are compared from both ends inwards. Lengths 2, 1, 1, 2 pass, because row 0 matches row 3
  // and row 1 matches row 2. Lengths 2, 2, 1 fail on rows 0 and 2. The header's single column
  // plays no part.
  EXPECT_TRUE(CsvEx().Load(BytesOf(TableText("1,2\n1\n1\n1,2"))));
  EXPECT_FALSE(CsvEx().Load(BytesOf(TableText("1,2\n3,4\n5"))));
  EXPECT_THAT(log.Texts(Engine::LogType::Warning),
              ElementsAre("表格行数：3", "第0行：列数2，内容:1、2、", "行列不匹配，第2行：列数1，内容:5、",
                          HasSubstr("中文逗号")));
}

TEST(CsvText, ReadersGiveDefaultsForWhatDoesNotParse) {
  const LogCapture log;
  CsvEx rows;
  ASSERT_TRUE(rows.Load(BytesOf(TableText(" +7 ,1.5,true,2;3;,1;2;3,0.5_0.5_0.5_1,0.5_x_0.5_1,4000000000,,Area"))));
  EXPECT_EQ(rows.GetIntData(0, 0), 7);
  // A number must parse whole: 1.5 is no integer and gives 0, not 1.
  EXPECT_EQ(rows.GetIntData(0, 1), 0);
  EXPECT_EQ(rows.GetFloatData(0, 1), 1.5f);
  EXPECT_FALSE(rows.GetBoolData(0, 2));
  // The trailing separator does no harm to two components, but as a third one it is empty, and the
  // whole vector falls back to zero.
  EXPECT_EQ(rows.GetVector2Data(0, 3, ';'), (Engine::Vector2{2, 3}));
  EXPECT_EQ(rows.GetVector3Data(0, 3, ';'), Engine::Vector3());
  // No value and an empty list differ: three numbers make no pairs and a column past the end has
  // no cell, so both give no value, while an empty cell gives an empty list.
  EXPECT_FALSE(rows.GetVector2ArrData(0, 4, ';'));
  EXPECT_THAT(rows.GetVector2ArrData(0, 8, ';').value(), IsEmpty());
  EXPECT_FALSE(rows.GetVector2ArrData(0, 99, ';'));
  EXPECT_THAT(rows.GetIntArrayData(0, 3, ';'), ElementsAre(2, 3));
  EXPECT_EQ(rows.GetColorData(0, 5), Engine::Colour(0.5, 0.5, 0.5, 1));
  EXPECT_EQ(rows.GetColorData(0, 6), Engine::Colour(0, 0, 0, 1));
  EXPECT_EQ(log.Texts(Engine::LogType::Warning).size(), 1u);
  // 4000000000 is above the int32 limit of 2147483647 but below the uint32 limit of 4294967295.
  EXPECT_EQ(rows.GetIntData(0, 7), 0);
  EXPECT_EQ(rows.GetUIntData(0, 7), 4000000000u);
  EXPECT_EQ(rows.GetData(1, 0), "");
  eSkillShowType type{};
  rows.GetEnumData(0, 9, type);
  EXPECT_EQ(type, eSkillShowType::Area);
  // Column 10 lies past the end. Other readers return a default there; the enum reader throws.
  EXPECT_THROW(rows.GetEnumData(0, 10, type), Engine::ArgumentError);
}

TEST(CsvTable, LoadsOnceAndKeepsNoRows) {
  const auto sounds = TableOf<CsvSoundCfg>("1,0,5,1,note");
  EXPECT_EQ(sounds->GetFileNums(), 0);
  // One byte is no table, yet Load returns true, because a loaded table ignores further input. Key
  // 2 below is ignored for the same reason.
  JGameStream other{Engine::Bytes{'x'}};
  EXPECT_TRUE(sounds->Load(other));
  EXPECT_TRUE(sounds->Load(BytesOf(TableText("2,0,5,1,"))));
  EXPECT_THAT(sounds->m_dicData.Keys(), ElementsAre(1));
}

TEST(CsvTable, AFailedSaveLeavesTheOldFile) {
  const LogCapture log;
  const TemporaryFolder folder;
  const std::string path = folder / "new/sounds.csv";
  const auto sounds = TableOf<CsvSoundCfg>("1,0,5,1,note\n2,0,6,0,");
  EXPECT_FALSE(sounds->Save("", true));
  // The folder "new" does not exist yet. With false the save fails to open the file; with true,
  // further down, it succeeds.
  EXPECT_FALSE(sounds->Save(path, false));
  EXPECT_THAT(log.Texts(), ElementsAre(HasSubstr("CSV_Save::请传入保存路径"), HasSubstr("Cann't Open csv  errinfo=")));

  ASSERT_TRUE(sounds->Save(path, true));
  // The header comes back as it was read, but the note column is saved empty.
  const std::string saved = TableText("1,0,5,1,\n2,0,6,0,", 5);
  EXPECT_EQ(Engine::Files::ReadText(path), saved);

  const auto again = CsvSoundCfg::CreateCSV();
  ASSERT_TRUE(again->Load(path));
  EXPECT_EQ(again->GetFileNums(), 2);
  // A comma would add a cell and a line break a row, so the save is refused and the file keeps its
  // old content.
  for (const char* note : {"a,b", "a\nb"}) {
    again->GetData(2)->describe = note;
    EXPECT_FALSE(again->Save("", true));
    EXPECT_EQ(Engine::Files::ReadText(path), saved);
  }
}

// The registry outlives a test, so it is cleared before and after each one.
class CsvRegistry : public testing::Test {
 protected:
  CsvRegistry() { CsvMgr::InstanceClear(); }
  ~CsvRegistry() override { CsvMgr::InstanceClear(); }
  static bool Read(const Engine::Bytes& blob) { return CsvBlob::Read(blob, CsvMgr::Instance()->m_mapCSV); }
  template <class Table>
  static std::shared_ptr<Table> Get(eAllCSV id) {
    return CsvMgr::Instance()->GetCsv<Table>(id);
  }
  LogCapture log;
};

TEST_F(CsvRegistry, KnowsTablesByIdAndLowerCaseName) {
  const std::shared_ptr<CsvMgr> registry = CsvMgr::Instance();
  EXPECT_EQ(registry->m_mapCSV.Count(), 48);
  EXPECT_EQ(registry->GetName(3), "场景配置表");
  EXPECT_EQ(registry->GetName(89), "cardbattlefield");
  EXPECT_EQ(registry->GetType("csvmapcfg"), eAC_CsvMapCfg);
  // Lookup wants the lower-case name; it does not convert its argument.
  EXPECT_EQ(registry->GetType("CsvMapCfg"), eAC_None);
  EXPECT_FALSE(Get<CsvSoundCfg>(eAC_LoadingTips));
  EXPECT_THROW(Get<CsvSoundCfg>(eAC_CsvMapCfg), Engine::InvalidCast);
  EXPECT_THROW(registry->AddCSVCreate(2, "other", nullptr), Engine::DuplicateKey);
  // A removed table is not created again on demand, but its name stays known.
  registry->RemoveCSV(2);
  EXPECT_FALSE(registry->GetOrCreateGetCsv(2));
  EXPECT_EQ(registry->GetName(2), "csvmapcfg");
}

TEST_F(CsvRegistry, ABlobLoadsUntilATableRefusesAKey) {
  const std::string monster = ",,,2,1,1,1,1,100,1,1001";
  // The order matters. The unknown id 40 is skipped, the empty text is logged, and the repeated 2
  // ends the texture table at 1, 2 while the effect table reads on to 3. The monster table throws
  // on its repeat, so the sound table behind it is never reached.
  const CsvBlob::Entry entries[] = {
      {40, "a table that nobody registered"},
      {eAC_CsvPlayerLevelPropCfg, TableText("7,3,1,100|150|210,5,1|2|3,4|5|6,0,0,0,0")},
      {eAC_CsvSkillShowCfg, ""},
      {eAC_CsvTextureCfg, TableText("1\n2\n2\n3")},
      {eAC_CsvEffectCfg, TableText("1\n2\n2\n3")},
      {eAC_CsvMapMonCfg, TableText("1,1,1,1;0;2.5,90,1;1;1,1,1,0,0,0,0", 12)},
      {eAC_CsvMonsterCfg, TableText("1" + monster + "\n2" + monster + "\n2" + monster)},
      {eAC_CsvSoundCfg, TableText("1")},
  };
  EXPECT_THAT([&] { Read(CsvBlob::Write(entries)); },
              testing::ThrowsMessage<Engine::DuplicateKey>("CsvMonsterCfg, data row 2: the key 2 is repeated"));
  EXPECT_THAT(log.Texts(), ElementsAre("策划请注意**************************加载csv错误:技能表现总表",
                                       "CsvTextureCfg表中有重复字段:2"));

  log.Clear();
  const auto levels = Get<CsvPlayerLevelPropCfg>(eAC_CsvPlayerLevelPropCfg);
  EXPECT_EQ(levels->GetHeroLevelPropConfor(7, 2)->nMaxHP, 150);
  // Level 9 is past the three configured ones: it is reported and answered with the last, 210.
  EXPECT_EQ(levels->GetHeroLevelPropConfor(7, 9)->nMaxHP, 210);
  EXPECT_THAT(log.Texts(), ElementsAre(HasSubstr("获取英雄类型:7 等级:9 失败，请检查配置表")));
  EXPECT_THAT(Get<CsvTextureCfg>(eAC_CsvTextureCfg)->m_dicData.Keys(), ElementsAre(1, 2));
  EXPECT_THAT(Get<CsvEffectCfg>(eAC_CsvEffectCfg)->m_dicData.Keys(), ElementsAre(1, 2, 3));
  EXPECT_TRUE(Get<CsvSoundCfg>(eAC_CsvSoundCfg)->m_dicData.IsEmpty());
  const auto placements = Get<CsvMapMonCfg>(eAC_CsvMapMonCfg);
  // Positions are doubled on reading, 1;0;2.5 to (2, 0, 5), and the save below writes the halves
  // again.
  EXPECT_EQ(placements->GetMonListFromSceneID(1)->front()->pos, Engine::Vector3(2, 0, 5));
  EXPECT_EQ(SavedRows(*placements), "1,1,1,1;0;2.5,90,1;1;1,1,1,0,0,0,0");

  CsvMgr::InstanceClear();
  EXPECT_TRUE(Get<CsvPlayerLevelPropCfg>(eAC_CsvPlayerLevelPropCfg)->m_map.IsEmpty());
  // A caller's pointer keeps its table alive after the registry has been cleared.
  EXPECT_EQ(levels->GetHeroLevelPropConfor(7, 1)->nMaxHP, 100);
}

TEST_F(CsvRegistry, ADamagedBlobKeepsTheTablesBeforeTheDamage) {
  const CsvBlob::Entry entries[] = {{eAC_CsvEffectCfg, TableText("1")}, {eAC_CsvSoundCfg, TableText("1")}};
  const Engine::Bytes whole = CsvBlob::Write(entries);
  EXPECT_FALSE(Read({}));
  EXPECT_TRUE(Read({0, 0, 0, 0}));
  // As a little-endian count these bytes ask for 2147483647 tables, which the input cannot hold.
  EXPECT_FALSE(Read({255, 255, 255, 127}));
  // Cuts the blob at each length short of the whole. Even one byte too few fails, with exactly one
  // message.
  for (size_t size = 1; size < whole.size(); ++size) {
    log.Clear();
    EXPECT_FALSE(Read({whole.begin(), whole.begin() + size})) << size;
    EXPECT_THAT(log.Texts(), ElementsAre(HasSubstr("damaged")));
  }
  EXPECT_TRUE(Get<CsvEffectCfg>(eAC_CsvEffectCfg)->GetData(1));
  EXPECT_FALSE(Get<CsvSoundCfg>(eAC_CsvSoundCfg)->GetData(1));
}

TEST(ResourceListBytes, TheFirstOfAnIdOrNameWinsAndDamageChangesNothing) {
  LogCapture log;
  // The second row repeats id 1 and is dropped, so b is unknown. Id 2 stays, but its name already
  // belongs to id 1, since names are compared in lower case. Id 3 has no name and is found by id
  // only.
  const auto records = TableOf<AllResInfoCsv>("1,Mo_A,a/b/c,ModelInfo,10,1,x\n1,b,,,0,0,\n2,mo_a,,,0,0,\n3,,,,0,0,");
  const Engine::Bytes bytes = ResourceList::Write(records->m_lstResinfo);
  ASSERT_TRUE(ResourceList::Read(bytes));
  EXPECT_FALSE(ResourceList::GetResInfo("b"));
  EXPECT_THAT(log.Texts(), ElementsAre("重复的资源ID---1", "无法获取资源:b"));

  for (size_t size = 0; size < bytes.size(); ++size) EXPECT_FALSE(ResourceList::Read(std::span(bytes).first(size)));
  EXPECT_THAT(ResourceList::Table()->m_mapIDResInfo.Keys(), ElementsAre(1, 2, 3));
  EXPECT_THAT(ResourceList::Table()->m_mapNameResInfo.Keys(), ElementsAre("mo_a"));
  const std::shared_ptr<ResInfo> info = ResourceList::GetResInfo("mo_a");
  EXPECT_EQ(info->GetAssetBundlePath(), "fightgame%a%b%c.assetbundle");
  EXPECT_EQ(std::tie(info->nResID, info->iType, info->m_size, info->m_bDepend), std::tuple(1, "ModelInfo", 10, true));

  log.Clear();
  const auto preloads = TableOf<PreLoadCsv>("x,5,1,a:mo_a||bad,a:none,b:mo_a\nx,5,2,a:mo_a,,");
  // Only the row with 1 in its third column answers, and only for 5. Its two valid entries both
  // name resource 1, and the repeat is kept.
  EXPECT_THAT(preloads->GetData(std::vector{5, 6}, 1), ElementsAre(1, 1));
  EXPECT_THAT(log.Texts(),
              ElementsAre("预加载资源所填格式不对：bad", "无法获取资源:none", "预加载资源表所填资源为空：none"));

  // An empty list also returns false, but unlike a damaged one it replaces the table.
  EXPECT_FALSE(ResourceList::Read(ResourceList::Write({})));
  EXPECT_TRUE(ResourceList::Table()->m_mapIDResInfo.IsEmpty());
}

TEST(ResourceNames, GiveTheirKind) {
  // The kind depends on the case of the prefix, being a main file does not: Fight_a has no kind
  // but is main. A .manifest file has a kind and is not main.
  const std::tuple<const char*, const char*, bool> cases[] = {{"fx_a_b", "effectInfo", true},
                                                              {"Fight_a", "nono", true},
                                                              {"fight_a", "panelInfo", true},
                                                              {"allcsvinfo", "csvInfo", true},
                                                              {"static_shader", "preShaderInfo", true},
                                                              {"plain", "nono", false},
                                                              {"ac_a", "nono", false},
                                                              {"c_a.manifest", "ModelInfo", false}};
  for (const auto& [name, kind, isMain] : cases) {
    EXPECT_EQ(ResInfo::PrefixString2Type(name), kind) << name;
    EXPECT_EQ(ResInfo::IsMainResFile(name), isMain) << name;
  }
}

TEST(ConfigStrings, ParseAndJoin) {
  using Strings = StringCfgUtility;
  // Empty parts are dropped, while a part that does not parse stays as 0.
  EXPECT_THAT(Strings::ParseIntArray("1;;2;x").value(), ElementsAre(1, 2, 0));
  EXPECT_FALSE(Strings::ParseIntArray("NULL"));
  EXPECT_EQ(Strings::ParseVector2("1;2;x"), (Engine::Vector2{1, 2}));
  EXPECT_THROW(Strings::ParseVector3("1;2"), Engine::FormatError);
  EXPECT_THROW(Strings::ParseColor32("1;2;3;256"), Engine::FormatError);
  EXPECT_EQ(Strings::ParseColor("").a, 1);
  EXPECT_EQ(Strings::ParseColor32("").a, 0);
  // The default replaces an empty integer array, but not an empty string array.
  EXPECT_EQ(Strings::JoinArray(";", Engine::Array<int32_t>(), "0"), "0");
  EXPECT_EQ(Strings::JoinArray(";", Engine::Array<std::string>(), "0"), "");
  // Doubled braces print one brace, and {0,3} pads 5 to three places behind the written space.
  EXPECT_EQ(TextUtility::Format("{{{1}}} {0,3}", 5, "a"), "{a}   5");
}

}  // namespace
}  // namespace MavoGame
