/*
 * Checks how the battle tables are read from JSON texts, each under its table's name, and looked
 * up by id. Init reads at once and throws on bad input; LoadJsonStr leaves the reading to a worker
 * and calls back on the main thread. The tables are static and a load replaces them, so each test
 * loads its own before looking anything up.
 */
#include "data/tables/JsonGameData.h"

#include <gmock/gmock.h>

#include "engine/device/WorkControl.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

using Engine::LogType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct BattleJson : testing::Test {
  // A full set of five tables, in which a test varies hero 1001 or skill 5. The rest must stay
  // readable, so that a message from Refusal is about the varied part.
  static JsonGameData::Texts Texts(const std::string& hero = "{}", const std::string& skill = "{}") {
    return {{"game_max_hero", R"({"1001":)" + hero + "}"},
            {"game_basic_cobra", "[3,4]"},
            {"game_skill_effect_cobra", R"({"7":{"a":[1],"icon":{}}})"},
            {"game_card_skill_cobra", R"({"5":)" + skill + "}"},
            {"game_battle_const_cobra", R"({"a0":9,"a4":[],"a15":[[1],[2,3]]})"}};
  }
  static std::string Refusal(const std::string& hero, const std::string& skill = "{}") {
    try {
      JsonGameData::Init(Texts(hero, skill));
      return "";
    } catch (const Engine::Error& error) {
      return error.Message();
    }
  }

  GameWorld world;
};

TEST_F(BattleJson, EmptyObjectsAreListsInSomeTables) {
  JsonGameData::Init(
      Texts(R"({"rpg":{"cooldown":{},"cooldown_init":[0,5],"a":{"a40":7}},"a":{"a9":{"x":{}},"a10":1}})"));
  const GameMaxHero* hero = JsonGameData::GetMaxHeroByID(1001);
  ASSERT_NE(hero, nullptr);
  EXPECT_THAT(hero->rpg.cooldown, IsEmpty());
  EXPECT_THAT(hero->rpg.cooldown_init, ElementsAre(0, 5));
  EXPECT_EQ(hero->rpg.a.a40, 7);
  EXPECT_EQ(hero->a.a10, 1);
  EXPECT_EQ(JsonGameData::GetMaxHeroByID(1002), nullptr);
  EXPECT_THAT(JsonGameData::GetSkillEffectCobraByID(7)->a, ElementsAre(1));
  EXPECT_THAT(*JsonGameData::GetBasicCobra(), ElementsAre(3, 4));
  EXPECT_THAT(JsonGameData::GetBattleConstCobra()->a15, ElementsAre(ElementsAre(1), ElementsAre(2, 3)));

  // The hero's list accepts an empty object but not a number, and the skill table refuses even the
  // empty object.
  EXPECT_THAT(Refusal(R"({"rpg":{"cooldown":5}})"), HasSubstr("Unexpected token type Integer"));
  EXPECT_THAT(Refusal("{}", R"({"a":{}})"), HasSubstr("Unexpected token type Object"));
}

TEST_F(BattleJson, LoadEndsAtTheFirstTableThatIsWrong) {
  JsonGameData::Init(Texts(R"({"a":{"a1":1}})"));
  JsonGameData::Texts texts = Texts(R"({"a":{"a1":2}})");
  texts.Set("game_basic_cobra", "[5]");
  texts.Remove("game_skill_effect_cobra");
  EXPECT_THROW(JsonGameData::Init(texts), Engine::KeyMissing);
  // Tables are replaced one by one, so the hero and basic tables are already new when the missing
  // one is noticed. a0 is 9 in both sets and shows just that the last table is still there.
  EXPECT_EQ(JsonGameData::GetMaxHeroByID(1001)->a.a1, 2);
  EXPECT_THAT(*JsonGameData::GetBasicCobra(), ElementsAre(5));
  EXPECT_EQ(JsonGameData::GetBattleConstCobra()->a0, 9);
}

TEST_F(BattleJson, WorkersReplaceTheTablesUnderTheMainThread) {
  JsonGameData::Init(Texts(R"({"a":{"a1":1}})"));
  const GameMaxHero* before = JsonGameData::GetMaxHeroByID(1001);
  int loads = 0;
  JsonGameData::LoadJsonStr(Texts(R"({"a":{"a1":2}})"), [&] { ++loads; });
  JsonGameData::LoadJsonStr(JSONObject(Texts(R"({"a":{"a1":2}})")).print(), [&] { ++loads; });
  JsonGameData::LoadJsonStr("{}", [&] { loads = 100; });
  // From here on the new tables are visible, but the callbacks wait for world.Step: 0 loads before
  // it, 2 after. The load of {} fails, so it logs an exception and its callback doesn't run.
  Engine::WorkControl::WaitForWorkers();
  // Replaced tables stay alive for pointers taken earlier; this one still reads 1.
  EXPECT_EQ(before->a.a1, 1);
  EXPECT_EQ(JsonGameData::GetMaxHeroByID(1001)->a.a1, 2);
  EXPECT_EQ(loads, 0);
  world.Step();
  EXPECT_EQ(loads, 2);
  EXPECT_THAT(world.log.Texts(LogType::Exception), ElementsAre(HasSubstr("The battle tables lack game_max_hero.")));
}

TEST_F(BattleJson, TablesOfTheSampleGameFit) {
  JsonGameData::LoadGameJson(InRepository("content/battle/tables.json"));
  EXPECT_EQ(JsonGameData::GetMaxHeroByID(2001)->rpg.a.a40, 1000);
  EXPECT_NE(JsonGameData::GetCardSkillCobraByID(200101), nullptr);
}

TEST_F(BattleJson, ScriptsLoadTheTables) {
  world.Run(R"(
    local texts = {game_max_hero = '{"1":{"a":{"a1":6}}}', game_basic_cobra = "[3,4]", game_skill_effect_cobra = "{}",
                   game_card_skill_cobra = "{}", game_battle_const_cobra = '{"a0":9}'}
    JsonGameData.LoadJsonStr(texts, function()
      result = table.concat({JsonGameData.GetMaxHeroByID(1).a.a1, tostring(JsonGameData.GetMaxHeroByID(2)),
                             JsonGameData.GetBasicCobra()[1], JsonGameData.GetBattleConstCobra().a0}, " ")
    end)
  )");
  // The callback sets `result`, so the workers must finish and a step must run before it is read.
  // The 4 stands at index 1, since lists count from 0 in scripts.
  Engine::WorkControl::WaitForWorkers();
  world.Step();
  EXPECT_EQ(world.Run("return result"), "6 nil 4 9");
}

}  // namespace
