// However a battle is watched, it is the same battle.

#include <algorithm>
#include <random>
#include <set>

#include "app/cardbattle/RichBattle.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "engine/device/Clock.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"

namespace {

using testing::IsEmpty;
using HashLines = std::vector<std::string>;

// Plays battles on the screen and compares them with hidden ones of the same input. A hash
// interval of 1 puts the hashes of the shown battle into the log, where TakeShownHashes collects
// them; LineOf makes such lines for a hidden battle.
struct WatchedBattle : RichBattle {
  WatchedBattle() { CardView::BattleDriver::SetHashInterval(1); }

  // The text has to equal what the shown battle logs, character by character. The frame stands in
  // front of the hash, so that a failure tells where two battles part.
  static std::string LineOf(const LogicBattleManager& battle) {
    return Engine::Format("battle hash {0} {1:x16}", battle.CurrentFrame(), static_cast<int64_t>(HashState(battle)));
  }

  // Without the last frame, in which a shown battle clears its buffs.
  HashLines TakeShownHashes() {
    HashLines lines = world.log.Texts();
    std::erase_if(lines, [](const std::string& line) { return !line.starts_with("battle hash"); });
    if (!lines.empty()) lines.pop_back();
    EXPECT_THAT(Exceptions(), IsEmpty());
    world.log.Clear();
    return lines;
  }

  // Shows only the first pair that differs, since a state that has gone astray tends to spoil the
  // later hashes too. If one list merely goes on, say 400 lines against 399 equal ones, only the
  // comparison of sizes fails.
  static void ExpectSame(const HashLines& shown, const HashLines& hidden) {
    EXPECT_EQ(shown.size(), hidden.size());
    const auto [own, other] = std::ranges::mismatch(shown, hidden);
    if (own != shown.end() && other != hidden.end()) ADD_FAILURE() << *own << " is not " << *other;
  }

  int Below(int end) { return static_cast<int>(chance() % end); }

  // A player who does one of all things, or nothing.
  void Fiddle(bool hasInputs) {
    // Of the 60 numbers, 0 changes the speed, 1 pauses and 2 enters a guide, both for two steps,
    // and 51 to 59 tap one of five heroes if inputs are allowed. Without them 57 of 60 calls do
    // nothing.
    const int what = Below(60);
    if (what == 0)
      Send("set_btn_speed_up", Engine::Format(R"({{"speed_up":{0},"time_speed":2}})", 10000 + Below(20000)));
    if (what == 1 || what == 2) {
      Send(what == 1 ? "pause_game" : "set_in_guide");
      world.Step(2, 0.1);
      Send(what == 1 ? "restart_game" : "set_out_guide");
    }
    if (hasInputs && what > 50) Send("hero_click", std::to_string(Below(5)));
  }

  // Pairs each hero with the next one in a circle: kind 3 goes with heroes 3 and 4, kind 4 with 4
  // and 0. Four kinds or more therefore need five heroes.
  static void GiveBuffs(LogicBattleManager& battle, const std::vector<int32_t>& kinds) {
    const CharacterList heroes = battle.m_cur_left_wave_character;
    for (size_t index = 0; index < kinds.size(); ++index)
      Give(kinds[index], *heroes[index % 5], *heroes[(index + 1) % 5]);
  }

  // What the ultimates of CrowdedWaves have brought onto the screen.
  void NoteNewcomers() {
    if (World::CountOf<RPGBattleBossBomb>() > 0) seen.insert("bomb");
    for (const LogicCharacter* unit : Battle().m_cur_left_wave_character) {
      Engine::Node* model = CardView::NodeOf(unit);
      if (!model) continue;
      if (unit->m_card->is_summon_hero) seen.insert("summon");
      if (unit->m_card->type_id == 2002 && unit != &OriginalOf(2002)) seen.insert("clone");
      if (unit->m_card->round_buff_impact.change_to_twin && !model->Find("Revise")->IsActive()) seen.insert("twin");
    }
  }

  static const LogicCharacter& OriginalOf(int32_t type) {
    // False comes before true, so units of the type win over others, and among them the smallest
    // id. With type 2001 as id 1 and type 2002 as ids 9 and 4, asking for 2002 gives id 4. The
    // list must not be empty, as the result is dereferenced.
    return **std::ranges::min_element(Battle().m_cur_left_wave_character, {}, [type](const LogicCharacter* unit) {
      return std::pair(unit->m_card->type_id != type, unit->m_card->id);
    });
  }

  std::set<std::string> seen;
  // The seed is fixed and each test has its own fixture, so a test draws the same numbers in every
  // run.
  std::mt19937 chance{7};
};

// Adds the nodes of this level to those below them: two roots, one of which has three children,
// give 2 + 3 = 5.
size_t CountNodes(const std::vector<Engine::Node*>& nodes) {
  size_t count = nodes.size();
  for (const Engine::Node* node : nodes) count += CountNodes(node->Children());
  return count;
}

constexpr int32_t kAllBuffKinds[] = {
#define BUFF(id, name, class_name) id,
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
};

// Whoever watches a record again taps as he did in the battle, and it goes the same way nevertheless.
TEST_F(WatchedBattle, ARecordIsShownAsItWasWhateverTheViewerDoes) {
  const Input input = Read("two_waves");
  Play(input);
  StepToResult(0.25);
  const auto played = Engine::FromJson<RPGBattleEndDataModel>(record);
  Release();

  const auto again = std::make_shared<RPGBattleInput>(*played.battle_input);
  // Assigns only the base part: what was recorded in the first battle replaces the inputs of the
  // copy, and its other fields stay.
  static_cast<RPGBattleRecordedInputs&>(*again) = played;
  again->is_record = true;
  again->is_win_already = played.result;
  Play(again);
  while (record.empty()) {
    Fiddle(true);
    Send("hero_click", std::to_string(Below(5)));
    if (Below(20) == 0) Send("set_auto_battle", R"({"is_auto_battle":true})");
    world.Step(1, 0.1);
  }
  const auto shown = Engine::FromJson<RPGBattleEndDataModel>(record);
  EXPECT_EQ(Engine::ToJson(shown.damage_statis), Engine::ToJson(played.damage_statis));
  EXPECT_TRUE(shown.record_cast_ultimate_skill_list.empty());
}

TEST_F(WatchedBattle, GoesAsItsReplayAtAnyPacePausedTappedSkippedOrHidden) {
  bool hasSkippedNewcomers = false;
  for (int seed = 0; seed < 9; ++seed) {
    SCOPED_TRACE(seed);
    const Input input = CrowdedWaves();
    input->random_seed = seed;
    input->is_auto_battle = seed % 2;
    input->skip_show = seed == 7;
    // Seeds 2, 5 and 8 skip as soon as a frame between 100 and 599 is reached. For the others the
    // number lies above the loop's limit of 100000, so they are never skipped.
    const int skipFrame = seed % 3 == 2 ? 100 + Below(500) : 1000000;
    answer = [](const std::string& key) {  // from inside a frame
      if (key == "user:action_check_card_battle_skill_guide") Send("hero_click", "0");
    };
    Play(input);
    while (record.empty() && Battle().CurrentFrame() < 100000) {
      NoteNewcomers();
      if (Battle().CurrentFrame() >= skipFrame && !Battle().m_battle_end) {
        hasSkippedNewcomers |= Battle().m_cur_left_wave_character.size() > 5;
        Send("skip_battle");
      }
      Fiddle(true);
      world.Step(1, 0.01 + Below(20) / 100.0);
    }
    auto shown = Engine::FromJson<RPGBattleEndDataModel>(record);
    Release();

    // The hidden battle sees no taps, so it is given the casts that were recorded while the player
    // tapped.
    input->record_cast_ultimate_skill_list = shown.record_cast_ultimate_skill_list;
    HashLines hidden;
    const auto replay = LogicBattleManager::PlayHidden(input, [&](auto& battle) { hidden.push_back(LineOf(battle)); });
    hidden.pop_back();
    ExpectSame(TakeShownHashes(), hidden);
    EXPECT_EQ(Engine::ToJson(shown.damage_statis), Engine::ToJson(replay->m_result_record->damage_statis));
    EXPECT_EQ(shown.cost_frame, replay->m_result_record->cost_frame);
    if (!input->is_auto_battle) {
      EXPECT_THAT(shown.record_cast_ultimate_skill_list, testing::Not(IsEmpty()));
    }
  }
  // A set is sorted, hence the alphabetical order. What is seen adds up over the nine battles, so
  // no single one has to show all four.
  EXPECT_THAT(seen, testing::ElementsAre("bomb", "clone", "summon", "twin"));
  EXPECT_TRUE(hasSkippedNewcomers);
}

TEST_F(WatchedBattle, GoesTheSameWayUnderEveryKindOfBuff) {
  constexpr size_t kKindsInABattle = 15;
  // The last battle takes what is left: 40 kinds would be split into 0 to 14, 15 to 29 and 30 to
  // 39.
  for (size_t first = 0; first < std::size(kAllBuffKinds); first += kKindsInABattle) {
    SCOPED_TRACE(first);
    const std::vector<int32_t> kinds(kAllBuffKinds + first,
                                     kAllBuffKinds + std::min(first + kKindsInABattle, std::size(kAllBuffKinds)));
    Play(Read("two_waves"));
    GiveBuffs(Battle(), kinds);
    while (Battle().CurrentFrame() < 400 && !Battle().m_battle_end) {
      Fiddle(false);
      world.Step(1, 0.1);
    }
    const HashLines shown = TakeShownHashes();
    Release();

    // The buffs have to come between the start of the wave and the first step, so this battle is
    // started and stepped by hand, until it has as many lines as the shown one.
    LogicBattleManager battle(BattleView::None());
    battle.action_init_battle(Read("two_waves"), "");
    battle.m_skip_show = true;
    battle.FirstStartCurWave();
    GiveBuffs(battle, kinds);
    HashLines hidden;
    while (hidden.size() < shown.size()) battle.Step([&](auto& now) { hidden.push_back(LineOf(now)); });
    ExpectSame(shown, hidden);
  }
}

TEST_F(WatchedBattle, GivesTheRecordOfAHiddenOneAlsoAfterAReload) {
  for (int run = 0; run < 2; ++run) {
    Play(Read("two_waves"));
    StepToResult(0.25);
    EXPECT_EQ(record, Engine::ToJson(*LogicBattleManager::PlayHidden(Read("two_waves"))->m_result_record));
    EXPECT_THAT(run == 0 ? Errors() : Exceptions(), IsEmpty());
    // The scripts leave their battle set up.
    MsgManager::Broadcast("system:reload");
    world.Step(50);
    WaitForScripts();
  }
}

TEST_F(WatchedBattle, LeavesNothingBehindWheneverItIsReleased) {
  const auto census = [] {
    return std::vector<size_t>{CountNodes(Engine::Scene::Roots()), size_t(World::CountOf<Engine::AudioSource>()),
                               Engine::Tweens::Live().size(), size_t(Engine::SceneControl::RoutinesOf(Manager()))};
  };
  // What exists after two battles is the measure, so things that are made once and kept don't
  // count; the 98 battles after them must add nothing.
  std::vector<size_t> afterSecond;
  CardView::BattleDriver::SetHashInterval(0);
  for (int battle = 0; battle < 100; ++battle) {
    const Input input = CrowdedWaves();
    input->is_auto_battle = true;
    Play(input);
    GiveBuffs(Battle(), {EnumBSMBuffType::SummonTotem, EnumBSMBuffType::UniversalShield});
    // Of four battles one is released in the middle of a focus, from inside its frame, and one at any time.
    answer = [battle](const std::string& key) {
      if (battle % 4 == 2 && key == "HeroBattleMain:action_show_skill_name") Send("release");
    };
    // Of each four battles the first runs 0 to 19 steps and the others 20, though the answer above
    // may release the third earlier.
    world.Step(battle % 4 == 0 ? Below(20) : 20, 0.5);
    Release();
    // Only what is heard after the release counts: a released battle must send nothing more.
    heard.clear();
    world.Step(5, 1);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(Engine::Clock::TimeScale(), 1);
    if (battle == 1) afterSecond = census();
  }
  EXPECT_EQ(census(), afterSecond);
  EXPECT_THAT(Exceptions(), IsEmpty());
}

TEST_F(WatchedBattle, GoesOnWithoutWhatTheScriptsDestroy) {
  Play(Read("two_waves"));
  world.Step(100, 0.1);
  Engine::DestroyNow(&View().GetNode());
  Engine::DestroyNow(Engine::Scene::Find("hero_battle_main_full_page"));
  Engine::DestroyNow(Manager().GetNode().Find("UI_Root"));
  Engine::DestroyNow(Manager().GetNode().Find("battle_state_root/eff_root"));
  StepToResult(0.25);
  EXPECT_EQ(record, Engine::ToJson(*LogicBattleManager::PlayHidden(Read("two_waves"))->m_result_record));
  Send("release");

  Play(Read("two_waves"));
  // More messages can follow once the manager is gone, hence the question for the instance before
  // it is destroyed.
  answer = [](const std::string&) {
    if (RPGBattleManager::Instance()) Engine::DestroyNow(&Manager().GetNode());
  };
  world.Step(20, 0.25);
  EXPECT_EQ(CardView::Battle(), nullptr);
  EXPECT_THAT(Exceptions(), IsEmpty());
}

}  // namespace
