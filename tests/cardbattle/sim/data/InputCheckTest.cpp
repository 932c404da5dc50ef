/*
 * Checks the search for faults in a battle's input before a battle starts from it. FindFault looks
 * at the input together with the plugged-in tables and returns the first fault as a text with the
 * path to it, or nothing. The tests therefore keep a table source alive during the call, break one
 * thing in a sound battle and compare the whole text.
 */
#include "cardbattle/sim/data/InputCheck.h"

#include <gtest/gtest.h>

#include <functional>

#include "cardbattle/sim/BattleTables.h"
#include "cardbattle/sim/data/BattleFiles.h"
#include "engine/device/Files.h"
#include "support/Repository.h"
#include "support/ScopedPort.h"

namespace {

const std::string kContent = InRepository("content");

RPGBattleInput ReadBattle(const std::string& name) {
  return LogicBattleUtil::FromJsonToBattleInput(Engine::Files::ReadText(kContent + "/battle/" + name + ".json"));
}

// The tables of the files, but all skills want to join the first one.
class JoiningSkills : public BattleTables {
 public:
  // Current() is asked before m_plug puts this object in front, so m_files refers to the tables
  // below and not to itself. A BattleFiles must therefore be made first and live longer.
  JoiningSkills() : m_files(Current()) {
    m_skill.combo = 1;
    m_skill.a.resize(12);
  }

  const GameMaxHero* GetMaxHeroByID(int32_t id) const override { return m_files.GetMaxHeroByID(id); }
  const BattleTitan* GetTitanByID(int32_t id) const override { return m_files.GetTitanByID(id); }
  const CardSkillCobra* GetCardSkillCobraByID(int32_t) const override { return &m_skill; }
  const std::vector<int32_t>* GetBasicCobra() const override { return m_files.GetBasicCobra(); }
  const BattleConstCobra* GetBattleConstCobra() const override { return m_files.GetBattleConstCobra(); }

 private:
  BattleTables& m_files;
  CardSkillCobra m_skill;
  ScopedPort<BattleTables> m_plug{this};
};

}  // namespace

TEST(InputCheck, TheBattlesThatComeWithTheGameAreSound) {
  const BattleFiles files(kContent);
  for (const char* name : {"duel", "stalemate", "two_waves"}) EXPECT_EQ(FindFault(ReadBattle(name)), std::nullopt);
}

TEST(InputCheck, NamesWhatIsWrong) {
  const BattleFiles files(kContent);
  const RPGBattleInput sound = ReadBattle("two_waves");
  // Each change makes one fault in an otherwise sound battle. Some lists must grow with the input:
  // the centre points with the waves, initial_sequence with the players, and cooldown with the
  // skills plus one for the normal attack, so that three skills need four entries.
  const struct {
    const char* fault;
    std::function<void(RPGBattleInput&)> change;
  } cases[] = {
      {"players has 0 entries, not 1", [](auto& input) { input.players.clear(); }},
      {"enemies has 0 entries, not 1", [](auto& input) { input.enemies.clear(); }},
      {"no map for battle_type 13", [](auto& input) { input.battle_type = 13; }},
      {"players[2].a has 35 entries, not 36", [](auto& input) { input.players[2].a.pop_back(); }},
      {"players[0].m_pos is 6, but there are 5 slots", [](auto& input) { input.players[0].m_pos = 6; }},
      {"players[0].m_pos is 0, but there are 5 slots", [](auto& input) { input.players[0].m_pos = 0; }},
      {"waves_reference_centre_points has 3 entries, not 4", [](auto& input) { input.enemies.resize(4); }},
      {"game_max_hero 7 is missing", [](auto& input) { input.enemies[1].monster_list[0].a[0] = 7; }},
      {"game_titan_cobra 2001 is missing", [](auto& input) { input.players[0].is_titan = true; }},
      {"game_max_hero 2001.cooldown has 3 entries, not 4",
       [](auto& input) { input.players[0].skill_id_list.push_back(200101); }},
      {"game_max_hero 2001.initial_sequence has 5 entries, not 6",
       [](auto& input) { input.players.push_back(input.players[0]); }},
  };
  for (const auto& [fault, change] : cases) {
    // A fresh copy for each case, so that one fault cannot hide the next.
    RPGBattleInput input = sound;
    change(input);
    EXPECT_EQ(FindFault(input), fault);
  }
}

TEST(InputCheck, TitansSkillsNeverJoin) {
  const BattleFiles files(kContent);
  const JoiningSkills tables;
  RPGBattleInput input = ReadBattle("duel");
  RPGBattleDataStruct& unit = input.players[0];
  unit.skill_id_list = {1, 2};
  // In these tables both skills name place 1 as the one to join, and only one of them can.
  EXPECT_EQ(FindFault(input), "players[0] has two skills that join the same one");
  // The same two skills are fine for a titan, as its skills are not joined. The number of
  // cooldowns is still checked, now against the titan's row.
  unit.is_titan = true;
  unit.a[0] = 3002;
  EXPECT_EQ(FindFault(input), std::nullopt);
  unit.skill_id_list.push_back(3);
  EXPECT_EQ(FindFault(input), "game_titan_cobra 3002.cooldown has 3 entries, not 4");
}

TEST(InputCheck, WithoutTablesThereIsNoBattle) {
  // The files are closed when the inner function returns, so the input is sound but there are no
  // tables left to check it against.
  EXPECT_EQ(FindFault([] {
              const BattleFiles files(kContent);
              return ReadBattle("duel");
            }()),
            "game_basic_cobra is missing");
}
