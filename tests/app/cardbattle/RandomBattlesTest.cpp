// Whatever an honest player does in whichever battle, a server that plays the record again comes to the same.

#include <cstdio>
#include <filesystem>
#include <random>

#include "app/cardbattle/BattleGame.h"
#include "app/tour/Environment.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/battle/RecordCheck.h"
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

// Each BUFF entry of the included list expands to its id and a comma, so the array follows that
// list by itself. BUFF has to be defined before the include and is undefined after it, so that
// another include can give it a different meaning.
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
    // The game in this process and the program must play from the same tables, or their battles
    // would differ for that reason alone. So one string goes both to the file and to the scripts.
    const std::string tables = MakeTables();
    Engine::Files::Write(m_folder / "content/battle/tables.json", tables);
    // The JSON contains "]]", as in [[1]], which would end a plain Lua long string. The level with
    // two equals signs ends only at "]==]".
    Lua("CardBattle.LoadTables([==[" + tables + "]==])");
  }

  // The sample's, and ultimates that give every kind of buff, half of them before the cast.
  static std::string MakeTables() {
    const JSONObject tables(Engine::Files::ReadText(InRepository("content/battle/tables.json")));
    // The new skills are added through this object but printed from tables, so the code counts on
    // GetField giving a view into the same tree and not a copy.
    JSONObject skills = tables.GetField("game_card_skill_cobra");
    for (const int32_t kind : kBuffKinds) {
      // Spreads the kinds over three targets by the remainder: kind 7 leaves 1 and gets target 2,
      // kind 8 leaves 2 and gets target 4, kind 9 leaves 0 and gets target 6.
      const int32_t target = kind % 3 == 0 ? 6 : kind % 3 == 1 ? 2 : 4;
      // The text stops inside the list "e", so that an effect or nothing can follow, and whoever
      // uses it closes it with "]}". Each skill uses it twice, under "n" and under "p".
      const std::string segment = R"({"t":1,"d":{"a0":2,"a1":[[1]],"a2":1,"a3":100000,"a4":100000},"e":[)";
      const auto effect = [&](int32_t condition) {
        return Engine::Format("[{0},{1},9000,{2},30000,0,0,0,0,0,1,10000,0,1]", condition, target, kind);
      };
      // An even kind gets its effect under "p" with condition 7, an odd one under "n" with
      // condition 1. The other list stays empty, so a cast gives the buff from one place only.
      const bool isBefore = kind % 2 == 0;
      skills.AddField(
          std::to_string(kOwnSkills + kind),
          JSONObject(R"({"combo":0,"a":[0,2,0,1,0,1,0,0,20,1,0,1,200,0,0],"u":[[20000,0,0,0,0],[0,0,3000]],"n":[)" +
                     segment + (isBefore ? "" : effect(1)) + R"(]}],"p":)" + segment + (isBefore ? effect(7) : "") +
                     "]}}"));
    }
    return tables.TryPrint().value();
  }

  // Gives 0 to end - 1, so end must be above zero. The draws come from the seeded generator, which
  // lets a seed bring back its battle; one more draw anywhere changes what follows it.
  int Below(int end) { return static_cast<int>(m_chance() % end); }
  // True for one draw in so many: Chance(4) holds for a quarter of them.
  bool Chance(int of) { return Below(of) == 0; }

  Input MakeBattle() {
    constexpr size_t kHp = 5, kEnergy = 29, kType = 43;
    const Input input = Read("two_waves");
    // The shift binds before the xor, so one 32-bit draw fills bits 31 to 62 and the other the
    // lowest 32. Bit 63 stays clear, so the seed is not negative.
    input->random_seed = static_cast<int64_t>(m_chance()) << 31 ^ m_chance();
    input->is_auto_battle = Chance(4);
    input->skip_show = Chance(20);
    input->finalResult = Chance(2);
    input->players_soldier_factor = 5000 + Below(15000);
    const auto change = [&](RPGBattleDataStruct& unit) {
      // The highest index written below is 43, so 44 places are needed whatever length the sample
      // has.
      unit.a.resize(44);
      unit.a[kType] = Below(5);
      unit.a[kHp] = 500 + Below(8000);
      unit.a[kEnergy] = Below(10001);
      // Two units in three get one of the made ultimates in the first place of their skills. The
      // others keep the sample's, which leaves ordinary casts in the mix.
      if (!Chance(3)) unit.skill_id_list[0] = kOwnSkills + kBuffKinds[Below(std::size(kBuffKinds))];
    };
    std::ranges::for_each(input->players, change);
    for (RPGBattleInputWaveMonster& wave : input->enemies) std::ranges::for_each(wave.monster_list, change);
    // These end in their own ways.
    constexpr EnumRPGBattleType kSpecial[] = {EnumRPGBattleType::OnHook, EnumRPGBattleType::GreatArena,
                                              EnumRPGBattleType::UndergroundCardBattle};
    // A function and not a value, since the loop has to test the type that it has just drawn.
    const auto type = [&] { return static_cast<EnumRPGBattleType>(input->battle_type); };
    // Only the type changes from round to round, while FindFault looks at the whole input.
    // Whatever is set above must therefore be valid for some type, or the loop would not end.
    do {
      input->battle_type = Below(107);
    } while (LogicBattleManager::IsTitanBattle(type()) || FindFault(*input));  // the sample has no titans
    // This comes after the check and is not checked again, so the three types have to be ones that
    // the sample fits as it is.
    if (Chance(3)) input->battle_type = static_cast<int32_t>(kSpecial[Below(std::size(kSpecial))]);
    return input;
  }

  // Of 14 draws, 0 to 7 click a hero and 8 to 11 send one message each. 12 opens a pause or a
  // guide, and 13 does nothing, as does 11 outside an OnHook battle.
  void DoAnything(const RPGBattleInput& input) {
    const int what = Below(14);
    // The sample fields five heroes, so 5 and 6 are clicks on pictures that have none.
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
    // Kept until the end of the block, so that what was opened is closed by its own message, even
    // when a nested call opens the other kind meanwhile.
    const bool isGuide = Chance(3);
    Send(isGuide ? "set_in_guide" : "pause_game");
    // The inputs come from this same method, so pauses and guides can nest. There are 2.5 on
    // average and one in 14 opens another block, about 0.18 for each block, so the nesting soon
    // ends.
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
    // An OnHook battle is always cut short at a frame below 3000, others one time in three. A
    // million stands for letting the battle run to its own end.
    const int lastFrame = isOnHook || Chance(3) ? Below(3000) : 1000000;
    const char* const ends[] = {"end_battle", "challenge_again", "skip_battle"};
    const char* end = ends[Below(3)];
    while (record.empty()) {
      // From that frame on the end is sent at each step until the battle is over, sometimes with
      // one more input just before it. After the end of the battle only the record is awaited.
      if (!Battle().m_battle_end && Battle().CurrentFrame() >= lastFrame) {
        if (Chance(2)) DoAnything(*input);
        Send(end);
      } else if (Chance(3)) {
        DoAnything(*input);
      }
      // Steps of 0.02 to 0.31 seconds make the battle's frames fall unevenly into those of the
      // game, which must leave no trace in the record.
      world.Step(1, 0.02 + Below(30) / 100.0);
    }
    return record;
  }

  // -- Records written by hand

  // Adds and repeats inputs, changes their order and the battle's end, whether a player could do it or not.
  void Falsify(RPGBattleEndDataModel& record) {
    // One to twelve changes, each working on what the ones before have left. Six draws in ten add
    // inputs and one in ten changes nothing.
    for (int changes = 1 + Below(12); changes > 0; --changes) {
      const int what = Below(10);
      if (what < 6) {
        AddInput(record, what);
      } else if (what == 6) {
        // The order holds only kinds of input. Shuffling it changes which kind comes when, while
        // the lists with the frames stay as they are.
        std::ranges::shuffle(record.record_input_order, m_chance);
      } else if (what == 7) {
        record.record_input_order.clear();
      } else if (what == 8) {
        // The inputs keep their frames, so some may now lie behind the end. The three flags are
        // drawn apart and can contradict each other.
        record.cost_frame = Below(3000);
        record.is_quit_game = Chance(2);
        record.is_skip_game = Chance(2);
        record.is_challenge_again = Chance(2);
      }
    }
  }

  void AddInput(RPGBattleEndDataModel& record, int what) {
    // Reaches a little beyond the battle on both sides: with a cost_frame of 100 it gives -5 to
    // 114.
    const int frame = Below(record.cost_frame + 20) - 5;
    // Puts 1 to 20 equal inputs at a random place in their list, without regard to the order of
    // frames. Only half the time are the kinds added to the end of the order, so that lists and
    // order also disagree in their counts.
    const auto add = [&](auto& list, const auto& input, RecordedInput kind) {
      const int copies = Chance(3) ? 1 + Below(20) : 1;
      list.insert(list.begin() + Below(static_cast<int>(list.size()) + 1), copies, input);
      if (Chance(2)) record.record_input_order.insert(record.record_input_order.end(), copies, static_cast<int>(kind));
    };
    if (what < 3) {
      // Of a hero, or of anybody else in the battle; once, or again and again until the end.
      const int32_t card = Below(Chance(2) ? 5 : 40), pause = Chance(2) ? 1000000 : 10 + Below(60);
      // A pause of a million leaves a single cast. With frame 50, a cost_frame of 100 and a pause
      // of 30 there are three, at 50, 80 and 110, since 140 is past the limit of 120.
      for (int32_t next = frame; next < record.cost_frame + 20; next += pause) {
        add(record.record_cast_ultimate_skill_list, RPGBattleCastUltimateSkill{card, next},
            RecordedInput::UltimateSkill);
      }
    } else if (what == 3) {
      // Draws 0, 1 or 2, so the switch is not always a plain off or on.
      add(record.record_change_auto_battle_list, RPGBattleChangeAutoBattle{frame, Below(3)}, RecordedInput::AutoBattle);
    } else if (what == 4) {
      RPGBattleChangePriorityList change{frame, std::vector<int32_t>(Below(6))};
      for (int32_t& type : change.priority_list) type = Below(6);
      add(record.record_change_priority_list, change, RecordedInput::Priority);
    } else if (record.battle_type == static_cast<int32_t>(EnumRPGBattleType::OnHook)) {
      RPGBattleJoinedMonster joined;
      joined.frame = frame;
      joined.enemy = Below(10);
      joined.m_pos = 1 + Below(6);
      // Thirds have no exact float, so such a position also tests that numbers survive the way
      // through the text.
      if (Chance(2)) joined.init_pos = {static_cast<float>(Below(10)) / 3, 0, static_cast<float>(Below(5))};
      add(record.record_joined_monster_list, joined, RecordedInput::JoinedMonster);
    }
  }

  // What the answer says, done in a shown battle by the messages of its window.
  std::string PlayByHand(const Input& input, const RPGBattleEndDataModel& answer) {
    Play(input);
    // Must not run past the frame, or the input would come late. Far away it takes 0.2 seconds for
    // 12 frames, which is 60 a second, with one frame to spare; from 13 frames on it takes 0.016,
    // less than one frame. With 20 to go it makes a long step, with 8 short ones.
    const auto waitFor = [this](int32_t frame) {
      while (Battle().CurrentFrame() < frame && !Battle().m_battle_end) {
        constexpr int32_t kFramesAtOnce = 12;
        world.Step(1, frame - Battle().CurrentFrame() > kFramesAtOnce + 1 ? 0.2 : 0.016);
      }
    };
    while (!Battle().m_first_start_wave) world.Step(1, 0.001);
    // One counter for each list: the order names only kinds, and an entry means the next unused
    // item of its kind. If it names more than a list holds, at() throws and the test fails.
    size_t casts = 0, switches = 0, changes = 0, joined = 0;
    for (const int32_t kind : answer.record_input_order) {
      switch (static_cast<RecordedInput>(kind)) {
        case RecordedInput::UltimateSkill: {
          const auto& [card, frame] = answer.record_cast_ultimate_skill_list.at(casts++);
          // The message is sent while the battle stands one frame earlier, so that it takes effect
          // in the frame of the record. The other inputs do the same.
          waitFor(frame - 1);
          Send("hero_click", std::to_string(PictureOf(*input, card)));
          break;
        }
        case RecordedInput::AutoBattle: {
          const auto& [frame, isOn] = answer.record_change_auto_battle_list.at(switches++);
          waitFor(frame - 1);
          Send("set_auto_battle", isOn ? R"({"is_auto_battle":true})" : R"({"is_auto_battle":false})");
          break;
        }
        case RecordedInput::Priority: {
          const auto& [frame, types] = answer.record_change_priority_list.at(changes++);
          waitFor(frame - 1);
          JSONObject message(JSONObject::Type::OBJECT);
          // The message counts the places from "1", while the list counts from 0.
          for (size_t i = 0; i < types.size(); ++i) message.AddField(std::to_string(i + 1), types[i]);
          Send("change_priority", message.print());
          break;
        }
        case RecordedInput::JoinedMonster: {
          const RPGBattleJoinedMonster& next = answer.record_joined_monster_list.at(joined++);
          waitFor(next.frame - 1);
          // The record holds only the place of the monster, so its data is looked up in the input.
          // The result is used unchecked: an answer must name monsters that the input has.
          Send("spawn_character", Engine::ToJson(RPGBattleSpawnCharacter{false, *input->FindJoined(next)}));
          break;
        }
      }
    }
    if (answer.is_quit_game || answer.is_challenge_again || answer.is_skip_game) {
      // Unlike an input, the end is sent at its own frame and not one before. If several flags are
      // set, quitting goes before skipping, and skipping before a new challenge.
      waitFor(answer.cost_frame);
      Send(answer.is_quit_game ? "end_battle" : answer.is_skip_game ? "skip_battle" : "challenge_again");
    }
    StepToResult(0.25);
    return record;
  }

  // Heroes are shown by slot, then in the order of the input, which also counts their cards.
  static int PictureOf(const RPGBattleInput& input, int32_t card) {
    // A card that belongs to no player has no picture, and the click goes out with -1.
    if (card < 0 || card >= std::ssize(input.players)) return -1;
    // Pairs compare by slot first and by index only between equal slots. With slots 3, 1 and 2,
    // card 0 has two cards before it and so picture 2, while card 1 has picture 0.
    const auto place = [&](int32_t other) { return std::pair(input.players[other].m_pos, other); };
    int picture = 0;
    for (int32_t other = 0; other < std::ssize(input.players); ++other) picture += place(other) < place(card);
    return picture;
  }

  // What the documented command answers, a line for each battle.
  std::vector<std::string> Check(const std::string& pairs) {
    Engine::Files::Write(m_folder / "pairs", pairs);
    // The link leads to the running test, so the program is looked for in bin beside it, whatever
    // the working directory is.
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "bin/battle";
    const std::string command =
        Engine::Format("'{0}' --content '{1}/content' --check --lines <'{1}/pairs' >'{1}/out' 2>&1", program,
                       m_folder.Path().string());
    // The exit code is not looked at. If the program fails, there are fewer answers than battles,
    // which the caller checks.
    std::system(command.c_str());
    const std::string text = Engine::Files::ReadText(m_folder / "out");
    std::vector<std::string> answers;
    for (const std::string_view line : Engine::Split(text, "\n")) {
      // The output also holds what the program writes to its error stream, so only lines that
      // begin like a JSON object count as answers.
      if (line.starts_with("{")) answers.emplace_back(line);
    }
    return answers;
  }

  TemporaryFolder m_folder;
  std::mt19937 m_chance;
};

TEST_F(RandomBattles, AreTheSameOnAServer) {
  // One start of the program serves up to 100 battles. With SEED=5 and RUNS=250 the batches are 5
  // to 104, 105 to 204 and 205 to 254.
  constexpr int kAtOnce = 100;
  const int first = NumberFromEnvironment("SEED", 1), end = first + NumberFromEnvironment("RUNS", 30);
  for (int start = first; start < end; start += kAtOnce) {
    std::string pairs;
    std::vector<std::string> records;
    const int last = std::min(start + kAtOnce, end);
    for (int seed = start; seed < last; ++seed) {
      // Seeding before each battle makes it independent of those before, so a failing seed can be
      // played alone with SEED and RUNS=1.
      m_chance.seed(seed);
      const Input input = MakeBattle();
      // The program reads two lines for each battle, first the input and then its record. The
      // answers are matched to the seeds by their order alone.
      pairs += Engine::ToJson(*input) + '\n';
      pairs += records.emplace_back(PlayRandomly(input)) + '\n';
      Release();
      world.log.Clear();
    }
    const std::vector<std::string> answers = Check(pairs);
    ASSERT_EQ(answers.size(), static_cast<size_t>(last - start));
    for (int seed = start; seed < last; ++seed) {
      const std::string& answer = answers[seed - start];
      EXPECT_EQ(answer, R"({"same":true,"record":)" + records[seed - start] + "}") << "seed " << seed;
    }
  }
}

// Whoever writes a record by hand knows what it comes to, so the server finds it the same. Then it is one that a player
// could have played.
TEST_F(RandomBattles, NoRecordSaysWhatNobodyCouldDo) {
  const int first = NumberFromEnvironment("SEED", 1), end = first + NumberFromEnvironment("RUNS", 10);
  for (int seed = first; seed < end; ++seed) {
    SCOPED_TRACE(seed);
    m_chance.seed(seed);
    const Input input = MakeBattle();
    const auto honest = Engine::FromJson<RPGBattleEndDataModel>(PlayRandomly(input));
    Release();
    for (int forgery = 0; forgery < 5; ++forgery) {
      // Each forgery starts from the honest record again, so the changes do not pile up over the
      // five rounds.
      RPGBattleEndDataModel forged = honest;
      Falsify(forged);
      // Each check gets its own copy of the input, so nothing that one of them writes there can
      // reach the next or the battle played by hand.
      const RecordCheck first_check = CheckRecord(std::make_shared<RPGBattleInput>(*input), Engine::ToJson(forged));
      ASSERT_TRUE(first_check.replay) << first_check.difference;
      // The falsified inputs lead to another outcome than the record still claims. Taking over the
      // replay's own outcome leaves the inputs as the only thing that is forged.
      forged.result = first_check.replay->result;
      forged.damage_statis = first_check.replay->damage_statis;
      forged.status = first_check.replay->status;
      const RecordCheck check = CheckRecord(std::make_shared<RPGBattleInput>(*input), Engine::ToJson(forged));
      ASSERT_EQ(check.difference, "");
      // The replay's record, not the forged one, is played by hand: it must hold just what the
      // window's messages can bring about, down to the same text.
      ASSERT_EQ(PlayByHand(input, *check.replay), Engine::ToJson(*check.replay));
      Release();
      world.log.Clear();
    }
  }
}

}  // namespace
