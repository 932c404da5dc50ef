/*
 * Runs Lua against the config tables to pin down what scripts get: shared records and lists
 * instead of copies, Lua tables for arrays, nil for absent keys, and errors that name the cause.
 * The fixture's Loaded function fetches a table from the registry and fills it from text behind a
 * common header.
 */
#include <gmock/gmock.h>

#include "TableTexts.h"
#include "support/GameWorld.h"

namespace {

class TablesInScripts : public testing::Test {
 protected:
  TablesInScripts() {
    // Twenty columns, enough for the tables here; short rows leave the rest empty.
    world.SetGlobal("head", TableText("", 20));
    world.SetGlobal("path", (world.folder / "saved.csv").string());
    world.Run(R"(
      function Loaded(name, rows)
        local csv = MavoGame.CsvMgr.Instance:GetOrCreateGetCsv(MavoGame.eAllCSV["eAC_" .. name])
        assert(csv:Load(head .. rows))
        return csv
      end)");
  }
  GameWorld world;
};

TEST_F(TablesInScripts, LookupsGiveTheTablesOwnRecordsAndLists) {
  // Both lookups and the field reach one record, so the changes add up: lMaxHp is 5 and lSkill
  // grows from two entries to three.
  EXPECT_EQ(world.Run(R"(
    local monsters = Loaded("CsvMonsterCfg", "1,,Wolf,2,1,1,1,1,100,1,7|8")
    monsters:GetMonsterCSV(1).lMaxHp = 5
    monsters:GetMonsterCSV(1, 0).lSkill:Add(9)
    local wolf = monsters.m_monsterCSV[1]
    return wolf.lMaxHp .. " " .. wolf.lSkill.Count .. " " .. tostring(monsters:GetMonsterCSV(2)))"),
            "5 3 nil");
  // Rows are ordered by their second column. Removing the first leaves 2, also seen through
  // allGuideDic, and Clear empties the very list the script still holds.
  EXPECT_EQ(world.Run(R"(
    local chats = Loaded("CsvBossChatCfg", "1,2\n1,1")
    local list = chats:GetChatDataList(1)
    list:RemoveAt(0)
    local first = chats.allGuideDic[1][0].chatIndex
    chats:Clear()
    return first .. " " .. list.Count .. " " .. tostring(chats:GetChatDataList(1)))"),
            "2 0 nil");
  // Lists count from 0, so [1] is the second entry.
  EXPECT_EQ(world.Run(R"(
    local sequences = Loaded("CsvBossSkillSequence", "1,1,5|6")
    return sequences:GetSkillSequence(1, MavoGame.CsvBossSkillSequence.Condition.Default)[1])"),
            "6");
}

TEST_F(TablesInScripts, ArraysAreLuaTables) {
  // Arrays become Lua tables and count from 1, so EventParas[2] is b; an empty cell gives nil.
  EXPECT_EQ(world.Run(R"(
    local shot = Loaded("CsvGameShotCfg", "1,2,3,,4;5,0"):GetCSVData(1, 2)
    local event = Loaded("CsvGameEventCfg", "1,2,3,a|b"):GetCSVData(1, 2)
    local strings = MavoGame.StringCfgUtility
    return table.concat({type(shot.StartEvents), shot.StartEvents[1], tostring(shot.EndEvents), event.EventParas[2],
                         strings.JoinArray("-", strings.ParseIntArray("1;2"), "0"), strings.JoinArray("-", nil, "0")}, " "))"),
            "table 4 nil b 1-2 0");
}

TEST_F(TablesInScripts, StepLookupsReturnTheFilledList) {
  // The Lua table {9} becomes a list that is filled and returned. The steps of 5 add 11 and 12,
  // skipping zeros, which makes 9, 11, 12.
  EXPECT_EQ(world.Run(R"(
    local steps = Loaded("CsvSkillShowStepCfg", "5,,,1,,11\n5,,,3,,0\n5,,,3,,12\n5,,,2,,0\n6,,,3,,13")
    local effects = steps:GetEffectResBySkillId({9}, 5, 0)
    return table.concat({steps:GetFlyData({}, 5).Count, steps:GetStep(5).Count, steps:GetCasterData(5).effectId,
                         effects.Count, effects[0], effects[2]}, " "))"),
            "2 4 11 3 9 12");
}

TEST_F(TablesInScripts, NilAndForeignValuesInStoresDoNoHarm) {
  // Lookup and save must cope with a nil in the list and a nil in the map. Replacing the
  // registry's map comes last, as Loaded depends on it.
  EXPECT_EQ(world.Run(R"(
    local impacts = Loaded("CsvStdImpactCfg", "7")
    impacts.m_skillBuffCSV:Insert(0, nil)
    local skills = Loaded("CsvSkillCfg", "1")
    skills.m_fileInfoCSV[2] = nil
    skills:GetSkillInfo(1).SkillLv = {}
    assert(not skills:GetSkillInfoByCdId(5) and impacts:Save(path, true) and skills:Save(path, true))
    MavoGame.CsvMgr.Instance.m_mapCSV = {[1] = MavoGame.CsvBuildShader.CreateCSV()}
    return impacts:GetImpactInfo(7).Id)"),
            "7");
  // The map now holds a table of another class under id 1, which the static lookup has to reject.
  EXPECT_THAT(world.ErrorOf("MavoGame.CsvTextCfg.GetGameText('a')"), testing::HasSubstr("is no CsvTextCfg"));
  EXPECT_THAT(world.ErrorOf("MavoGame.CsvMonsterCfg.CreateCSV():Load(head .. '1')"), testing::HasSubstr("column 10"));
}

}  // namespace
