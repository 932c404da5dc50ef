// Whatever an honest player does in whichever battle, a server that plays the record again comes to the same.

#include <cstdio>
#include <filesystem>
#include <random>

#include "app/cardbattle/BattleGame.h"
#include "app/tour/Environment.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "core/json/JSONObject.h"
#include "engine/device/Files.h"
#include "engine/values/Format.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/Repository.h"
#include "support/TemporaryFolder.h"

namespace {

constexpr int32_t kBuffKinds[] = {
#define BUFF(id, name, class_name) id,
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
};

constexpr int32_t kOwnSkills = 900000;  // plus the kind of the buff that it gives

// Shown battles with units, skills and inputs at random. The battles and their records go to the program `battle`.
struct RandomBattles : BattleGame {
  RandomBattles() {
    const std::string texts = "content/resources/UI/Scene/RpgBattle";
    std::filesystem::create_directories(m_folder / texts);
    std::filesystem::copy(InRepository(texts), m_folder / texts, std::filesystem::copy_options::recursive);
    std::filesystem::create_directories(m_folder / "content/battle");
    const std::string tables = MakeTables();
    Engine::Files::Write(m_folder / "content/battle/tables.json", tables);
    Lua("CardBattle.LoadTables([==[" + tables + "]==])");
  }

  // The sample's, and ultimates that give every kind of buff, half of them before the cast.
  static std::string MakeTables() {
    const JSONObject tables(Engine::Files::ReadText(InRepository("content/battle/tables.json")));
    JSONObject skills = tables.GetField("game_card_skill_cobra");
    for (const int32_t kind : kBuffKinds) {
      const int32_t target = kind % 3 == 0 ? 6 : kind % 3 == 1 ? 2 : 4;
      const std::string segment = R"({"t":1,"d":{"a0":2,"a1":[[1]],"a2":1,"a3":100000,"a4":100000},"e":[)";
      const auto effect = [&](int32_t condition) {
        return Engine::Format("[{0},{1},9000,{2},30000,0,0,0,0,0,1,10000,0,1]", condition, target, kind);
      };
      const bool isBefore = kind % 2 == 0;
      skills.AddField(
          std::to_string(kOwnSkills + kind),
          JSONObject(R"({"combo":0,"a":[0,2,0,1,0,1,0,0,20,1,0,1,200,0,0],"u":[[20000,0,0,0,0],[0,0,3000]],"n":[)" +
                     segment + (isBefore ? "" : effect(1)) + R"(]}],"p":)" + segment + (isBefore ? effect(7) : "") +
                     "]}}"));
    }
    return tables.TryPrint().value();
  }

  int Below(int end) { return static_cast<int>(m_chance() % end); }
  bool Chance(int of) { return Below(of) == 0; }

  Input MakeBattle() {
    constexpr size_t kHp = 5, kEnergy = 29, kType = 43;
    const Input input = Read("two_waves");
    input->random_seed = static_cast<int64_t>(m_chance()) << 31 ^ m_chance();
    input->is_auto_battle = Chance(4);
    input->skip_show = Chance(20);
    input->finalResult = Chance(2);
    input->players_soldier_factor = 5000 + Below(15000);
    const auto change = [&](RPGBattleDataStruct& unit) {
      unit.a.resize(44);
      unit.a[kType] = Below(5);
      unit.a[kHp] = 500 + Below(8000);
      unit.a[kEnergy] = Below(10001);
      if (!Chance(3)) unit.skill_id_list[0] = kOwnSkills + kBuffKinds[Below(std::size(kBuffKinds))];
    };
    std::ranges::for_each(input->players, change);
    for (RPGBattleInputWaveMonster& wave : input->enemies) std::ranges::for_each(wave.monster_list, change);
    // These end in their own ways.
    constexpr EnumRPGBattleType kSpecial[] = {EnumRPGBattleType::OnHook, EnumRPGBattleType::GreatArena,
                                              EnumRPGBattleType::UndergroundCardBattle};
    const auto type = [&] { return static_cast<EnumRPGBattleType>(input->battle_type); };
    do {
      input->battle_type = Below(107);
    } while (LogicBattleManager::IsTitanBattle(type()) || FindFault(*input));  // the sample has no titans
    if (Chance(3)) input->battle_type = static_cast<int32_t>(kSpecial[Below(std::size(kSpecial))]);
    return input;
  }

  void DoAnything(const RPGBattleInput& input) {
    const int what = Below(14);
    if (what < 8) return Send("hero_click", std::to_string(Below(7)));
    if (what == 8)
      return Send("set_auto_battle", Chance(2) ? R"({"is_auto_battle":true})" : R"({"is_auto_battle":false})");
    if (what == 9) return Send("change_priority", Engine::Format(R"({{"1":{0},"2":{1}}})", Below(5), Below(5)));
    if (what == 10)
      return Send("set_btn_speed_up", Engine::Format(R"({{"speed_up":{0},"time_speed":2}})", 10000 + Below(20000)));
    if (what == 11 && input.battle_type == static_cast<int32_t>(EnumRPGBattleType::OnHook)) {
      return Send("spawn_character", Engine::ToJson(RPGBattleSpawnCharacter{false, input.enemies[0].monster_list[0]}));
    }
    if (what != 12) return;
    const bool isGuide = Chance(3);
    Send(isGuide ? "set_in_guide" : "pause_game");
    for (int inputs = Below(6); inputs > 0; --inputs) {
      if (Chance(4)) world.Step(1, 0.1);
      DoAnything(input);
    }
    Send(isGuide ? "set_out_guide" : "restart_game");
  }

  // Gives the record as the scripts get it.
  std::string PlayRandomly(const Input& input) {
    Play(input);
    const bool isOnHook = input->battle_type == static_cast<int32_t>(EnumRPGBattleType::OnHook);
    const int lastFrame = isOnHook || Chance(3) ? Below(3000) : 1000000;
    const char* const ends[] = {"end_battle", "challenge_again", "skip_battle"};
    const char* end = ends[Below(isOnHook ? 2 : 3)];
    while (record.empty()) {
      if (!Battle().m_battle_end && Battle().CurrentFrame() >= lastFrame) {
        if (Chance(2)) DoAnything(*input);
        Send(end);
      } else if (Chance(3)) {
        DoAnything(*input);
      }
      world.Step(1, 0.02 + Below(30) / 100.0);
    }
    return record;
  }

  // What the documented command answers, a line for each battle.
  std::vector<std::string> Check(const std::string& pairs) {
    Engine::Files::Write(m_folder / "pairs", pairs);
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "bin/battle";
    const std::string command =
        Engine::Format("'{0}' --content '{1}/content' --check --lines <'{1}/pairs' >'{1}/out' 2>&1", program,
                       m_folder.Path().string());
    std::system(command.c_str());
    const std::string text = Engine::Files::ReadText(m_folder / "out");
    std::vector<std::string> answers;
    for (const std::string_view line : Engine::Split(text, "\n")) {
      if (line.starts_with("{")) answers.emplace_back(line);
    }
    return answers;
  }

  TemporaryFolder m_folder;
  std::mt19937 m_chance;
};

TEST_F(RandomBattles, AreTheSameOnAServer) {
  constexpr int kAtOnce = 100;
  const int first = NumberFromEnvironment("SEED", 1), end = first + NumberFromEnvironment("RUNS", 30);
  for (int start = first; start < end; start += kAtOnce) {
    std::string pairs;
    const int last = std::min(start + kAtOnce, end);
    for (int seed = start; seed < last; ++seed) {
      m_chance.seed(seed);
      const Input input = MakeBattle();
      pairs += Engine::ToJson(*input) + '\n';
      pairs += PlayRandomly(input) + '\n';
      Release();
      world.log.Clear();
    }
    const std::vector<std::string> answers = Check(pairs);
    ASSERT_EQ(answers.size(), static_cast<size_t>(last - start));
    for (int seed = start; seed < last; ++seed) {
      const std::string& answer = answers[seed - start];
      EXPECT_TRUE(answer.starts_with(R"({"same":true)")) << "seed " << seed << ": " << answer.substr(0, 300);
    }
  }
}

}  // namespace
