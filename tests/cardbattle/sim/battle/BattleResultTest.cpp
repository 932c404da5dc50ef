/*
 * Checks what a battle leaves behind: the result record, its JSON text, the shorter JSON document
 * and the text files and dumps for developers. The constructor of the fixture does the whole
 * battle: it starts one, sets cards to awkward values, adds one blow and ends it. The tests then
 * read the finished result, so a change to a unit inside a test comes too late for the record.
 */
#include "cardbattle/sim/battle/BattleResult.h"

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/battle/Battle.h"
#include "core/json/JSONObject.h"
#include "engine/values/RecordJson.h"
#include "support/ScopedPort.h"

namespace {

// A hero with a third of its health, a dead one with some energy and a summon, when the player quits in frame 125.
struct BattleResultTest : Battle {
  BattleResultTest() {
    Start("two_waves", [](RPGBattleInput& input) { input.players.resize(3); });
    battle->mLogicFrameUpdateMgr.m_cur_frame = 125;
    RPGBattleCard& hurt = *Left(0)->m_card;
    // A third does not divide evenly and so shows the rounding: the record has 3334 of 10000,
    // rounded up. The maximum energy of zero must give an energy of 0 and not a division by zero.
    hurt.m_real_max_hp = 3;
    hurt.m_real_cur_hp = 1;
    hurt.m_max_energy = 0;
    RPGBattleCard& dead = *Left(1)->m_card;
    // The dead unit has no current energy, but the record takes the 250 kept at its death and
    // writes 2500.
    dead.is_dead = true;
    dead.m_real_cur_hp = dead.m_cur_energy = 0;
    dead.m_die_energy = 250;
    Left(2)->m_card->is_summon_hero = true;
    Left(0)->SetPosition({fp::_1, fp::_0, fp(-2)});
    Left(0)->SetFaceDir(EnumTarget::TargetLeft);
    // The blow goes from right to left, so it appears as harm of the enemy and as sustained damage
    // of the hero.
    battle->m_statistics.StatusAddDamage(Right(0), Left(0), 300);
    // Ends the battle while both sides still stand, which is why the record says that the player
    // quit.
    battle->action_end_battle();
  }
};

}  // namespace

TEST_F(BattleResultTest, TellsWhatIsLeftOfTheUnits) {
  const RPGBattleEndDataModel& record = *battle->m_result_record;
  EXPECT_FALSE(record.result);
  EXPECT_TRUE(record.is_quit_game);
  EXPECT_EQ(record.m_quit_battle_duration, 125);
  EXPECT_EQ(record.cost_frame, 125);
  EXPECT_EQ(record.dead_num, 1);
  // The status list names all three units, with the summon. The brief result and the damage
  // figures below have two.
  ASSERT_EQ(record.status.card_status_list.size(), 3u);
  EXPECT_EQ(record.status.card_status_list[0].health, 3334);
  EXPECT_EQ(record.status.card_status_list[0].energy, 0);
  EXPECT_EQ(record.status.card_status_list[1].health, 0);
  EXPECT_EQ(record.status.card_status_list[1].energy, 2500);
  EXPECT_EQ(record.status.enemy_status_list.size(), 5u);

  // 125 frames at 60 a second are two whole seconds; the rest is dropped.
  EXPECT_EQ(record.brief_battle_result.time, 2);
  EXPECT_EQ(record.brief_battle_result.wave, 1);
  EXPECT_EQ(record.brief_battle_result.version_client_code, 6);
  EXPECT_EQ(record.brief_battle_result.player.size(), 2u);
  EXPECT_EQ(record.damage_statis.left.size(), 2u);
  EXPECT_EQ(record.damage_statis.left[0].sustain, 300);
  EXPECT_EQ(record.damage_statis.right.size(), 10u);  // of all waves
  EXPECT_EQ(record.damage_statis.right[0].harm, 300);

  ASSERT_EQ(record.hero_data_dict.size(), 2u);
  EXPECT_EQ(record.hero_data_dict[0].x, 1);
  EXPECT_EQ(record.hero_data_dict[0].z, -2);
  // Facing left is written as an angle of 270 degrees.
  EXPECT_EQ(record.hero_data_dict[0].ry, 270);
  ASSERT_EQ(record.hero_card_data_dict.size(), 3u);
  EXPECT_EQ(record.hero_card_data_dict[0].energy, 0);
  // The dead hero has 1 here although its status above has a health of 0.
  EXPECT_EQ(record.hero_card_data_dict[1].hp, 1);
}

TEST_F(BattleResultTest, GoesOutInTheOrderOfItsFields) {
  const std::string text = Engine::ToJson(*battle->m_result_record);
  // The order is checked on the text itself, by its beginning, a piece from the middle and its
  // end. The middle piece stops inside a key on purpose, to show which field follows the two
  // lists.
  const std::string_view begin =
      R"({"result":false,"dead_num":1,"floor_id":0,"damage_statis":{"left":[{"id":2001,"harm":0,"sustain":300,"cure":0,)"
      R"("level":1,"force":0,"pos":1,"star":1},)";
  EXPECT_EQ(text.substr(0, begin.size()), begin);
  const std::string_view inputs = R"("record_cast_ultimate_skill_list":[],"record_change_auto_battle_list":[],"brief)";
  EXPECT_NE(text.find(inputs), std::string::npos);
  EXPECT_TRUE(text.ends_with(R"("cost_frame":125,"record_change_priority_list":[],)"
                             R"("record_joined_monster_list":[],"record_input_order":[]})"));

  // The input comes back whole and is a battle again.
  const JSONObject input = JSONObject(text).GetField("battle_input");
  // The input is parsed, printed and parsed again before a new manager has to accept it, so
  // nothing needed for a battle may be lost on the way.
  LogicBattleManager again;
  EXPECT_TRUE(again.action_init_battle(
      std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(input.print())), ""));
}

TEST_F(BattleResultTest, IsADocumentToo) {
  const JSONObject& document = *battle->BattleResult;
  // Health is a percentage here and not a share of 10000. The long tail is a third of 100 in
  // single precision, and the dead hero again has 1.
  EXPECT_EQ(document.GetField("hero_card_data_dict").print(),
            R"({"2001":{"hp":33.3333358764648,"energy":0,"force":0},"2002":{"hp":1,"energy":0,"force":0},)"
            R"("2003":{"hp":100,"energy":0,"force":0}})");
  // The keys of the document are in alphabetical order, unlike those of the record, which follow
  // its fields.
  EXPECT_EQ(document.GetField("damage_statis").GetField("left").GetListAt(0).print(),
            R"({"cure":0,"force":0,"harm":0,"id":2001,"level":1,"pos":1,"star":1,"sustain":300})");
  EXPECT_EQ(document.GetField("m_quit_battle_duration").AsInt(), 125);
  // The document leaves out the input and the recorded actions, which the record keeps.
  EXPECT_FALSE(document.HasField("cost_frame"));
  EXPECT_FALSE(document.HasField("battle_input"));
  EXPECT_FALSE(document.HasField("record_cast_ultimate_skill_list"));
  EXPECT_FALSE(document.print().empty());
}

TEST_F(BattleResultTest, IsWrittenDownForDevelopers) {
  struct Host : BattleHost {
    void WriteResultFile(std::string_view name, std::string_view text, bool append) override {
      // Nine characters are just enough for the opening brace and the first key. The sign tells
      // whether the text is added to the file or replaces it.
      files.push_back(std::string(name) + (append ? " + " : " = ") + std::string(text.substr(0, 9)));
    }
    std::vector<std::string> files;
  } host;
  const ScopedPort<BattleHost> plug(&host);
  battle->m_log_builder = "notes";
  // Without a log name the file gets a name of zeros; with one, the name becomes the prefix.
  LogicBattleManager::StaticLogName = "";
  battle->PrintBattleResult(*battle->m_result_record);
  LogicBattleManager::StaticLogName = "run";
  battle->PrintBattleResult(*battle->BattleResult);
  battle->PrintLog();
  // A closed log writes nothing, so the detailed log adds no fourth entry below.
  battle->SetLogClosed(true);
  battle->PrintDetailLog();
  // The name is static and would otherwise reach the tests that run after this one.
  LogicBattleManager::StaticLogName = "";
  EXPECT_EQ(host.files, (std::vector<std::string>{"00000000000000_resultKing.json = {\"result\"",
                                                  "run_result.json = {\"result\"", "run_log.txt + notes"}));
}

TEST_F(BattleResultTest, DumpsAllValuesOfAUnit) {
  const std::string text = LogicBattleManager::LogCharacter(Left(0));
  // The Chinese headings are part of the dump, and truth values are written with a capital letter.
  EXPECT_TRUE(text.starts_with("角色属性\nid: 0\ntype_id: 2001\nis_player: True\nis_dead: False\n"));
  EXPECT_NE(text.find("m_die_energy: 0\n技能属性\nskill_id: a-2001\n"), std::string::npos);
  EXPECT_NE(text.find("is_real_active_skill: False\n\nbuff影响\n"), std::string::npos);
}

TEST_F(BattleResultTest, WritesPlacesInThousandths) {
  // One becomes 1000 and minus a half -500. A semicolon follows each point, the last one included.
  EXPECT_EQ(LogicBattleManager::Vec3ListToString({{fp::_1, fp::_0, -fp::half}, {}}), "1000,0,-500;0,0,0;");
}
