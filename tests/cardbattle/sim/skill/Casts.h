/*
 * Lets a test script a skill's show as JSON, decide whom it reaches and read back in which steps
 * it struck. Host replaces one text and Rules puts TestCalculator into the battle, both through
 * ports that are plugged in before the first battle is set up. A test calls Prepare for a fresh
 * battle, then sets targets and hooks, then calls Cast and Step. Prepare brings a new calculator,
 * so whatever was set on the old one is lost.
 */
#pragma once

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/BattleRules.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "support/LogCapture.h"
#include "support/ScopedPort.h"

// Answers each question about targets as the test says, and writes down each blow.
struct TestCalculator : BattleCalculator {
  struct Blow {
    int32_t frame, segment;
    bool operator==(const Blow&) const = default;
  };

  explicit TestCalculator(LogicBattleManager* battle) : battle(battle) {}

  CharacterList CalculateSkillSegment(BSMSkillSegment* segment, LogicCharacter*, RPGBattleSkill*, SegmentTargets&,
                                      const DisPlaySkillExtraData*, int32_t, SegmentTargets&) override {
    // The blow is written down before the hook runs, so a hook that looks at blows.size() counts
    // the present blow too: it sees 1 in the first.
    blows.push_back({battle->CurrentFrame(), segment->index});
    if (on_blow) on_blow();
    return Answer();
  }
  CharacterList GetSkillSemgentDamageTargetList(BSMSkillSegment*, LogicCharacter*, SegmentTargets&, bool) override {
    return Answer();
  }
  CharacterList GetTargetCardList(LogicCharacter*, EnumBSMTargetType, ShapeType, fp, fp, SegmentTargets*, int32_t,
                                  BSMSkillSegment*, bool) override {
    return Answer();
  }
  CharacterList Answer() {
    ++questions;
    // A random answer draws from the battle's own generator. One question more or less therefore
    // shifts the later draws and changes the course of the battle.
    if (!is_random || targets.empty()) return targets;
    return {targets[battle->m_random_generator.PickIndex(static_cast<int32_t>(targets.size()))]};
  }

  LogicBattleManager* battle;
  CharacterList targets;
  bool is_random = false;  // one of the targets
  std::function<void()> on_blow;
  std::vector<Blow> blows;
  int questions = 0;
};

// One unit that casts skills whose shows the test writes, against enemies that stand where it puts them. Nobody does
// anything of his own accord.
struct Casts : Battle {
  struct Host : BattleHost {
    explicit Host(BattleHost& files) : files(files) {}
    std::optional<std::string> ReadText(std::string_view name) override {
      return name == "skill_show" ? shows : files.ReadText(name);
    }
    BattleHost& files;
    std::string shows;
    ScopedPort<BattleHost> plug{this};
  };
  struct Rules : BattleRules {
    std::unique_ptr<BattleCalculator> MakeCalculator(LogicBattleManager* battle) override {
      auto made = std::make_unique<TestCalculator>(battle);
      // The battle owns the calculator; this bare pointer holds only until that battle is
      // replaced.
      calculator = made.get();
      return made;
    }
    TestCalculator* calculator = nullptr;
    ScopedPort<BattleRules> plug{this};
  };

  Casts() { Prepare("duel"); }

  void Prepare(const std::string& name, bool is_shown = false) {
    SetUp(name, [is_shown](RPGBattleInput& input) { input.skip_show = !is_shown; });
    for (LogicCharacter* unit : battle->GetBothSides()) unit->m_need_stop = true;
    hero = Left();
    hero->SetPosition(At(0));
    for (size_t i = 0; i < battle->m_cur_right_wave_character->size(); ++i) {
      Right(i)->SetPosition(At(2 + static_cast<int>(i)));
    }
    // SetUp has made a new calculator with no targets. One enemy is the default that tests replace
    // after Prepare.
    rules.calculator->targets = {Right()};
  }

  static Vector3Fix At(int32_t x, int32_t z = 0) { return {fp(x), fp::_0, fp(z)}; }

  // `shows` are entries of the text "skill_show".
  void WriteShows(const std::string& shows) {
    // The text has to be in the host before the shows are loaded from it.
    host.shows = R"({"skill_show_list":[)" + shows + "]}";
    RPGBattleSkillShowModel::InitSkillShow(true, false);
  }
  void WriteShow(const std::string& actions) { WriteShows(R"({"id":"2001-2","action_list":[)" + actions + "]}"); }

  RPGBattleSkill* MakeSkill(int segments = 3) {
    // Skill and segments live in the arena of the present battle, so make them after Prepare.
    auto* skill = battle->m_arena.New<RPGBattleSkill>();
    skill->skill_id = "77";
    skill->skill_level = 1;
    skill->skill_index = 2;
    for (int i = 0; i < segments; ++i) {
      auto* segment = battle->m_arena.New<BSMSkillSegment>();
      segment->index = i;
      segment->source_skill = skill;
      skill->normal_skill.push_back(segment);
    }
    return skill;
  }

  // From the next frame on the cast steps.
  std::shared_ptr<LogicSkillPlayer> Cast(RPGBattleSkill* skill) {
    hero->CastPassiveSkill(skill, nullptr);
    Step();
    // The frame that begins the cast is step 0. Three actions without delay then strike in steps
    // 1, 2 and 3.
    start = battle->CurrentFrame();
    return hero->m_displayer;
  }
  std::shared_ptr<LogicSkillPlayer> Cast(const std::string& actions, int segments = 3) {
    WriteShow(actions);
    return Cast(MakeSkill(segments));
  }

  // The steps of the cast in which it struck.
  std::vector<int> BlowSteps() const {
    std::vector<int> steps;
    for (const auto& blow : rules.calculator->blows) steps.push_back(blow.frame - start);
    return steps;
  }
  // The steps until the caster is free again; -1 when it never is.
  int StepsToEnd(int most = 1000) {
    // Counting goes on from the present step: called after Step(35), it starts at 35 and still
    // returns the length of the whole cast.
    for (int step = battle->CurrentFrame() - start; step < most; ++step) {
      if (!hero->IsPlayingSkill()) return step;
      Step();
    }
    return -1;
  }

  // Current() is read before the new host plugs itself in, so this one wraps the host that was
  // there and passes other names on to it.
  Host host{BattleHost::Current()};
  Rules rules;
  LogicCharacter* hero = nullptr;
  int start = 0;
};
