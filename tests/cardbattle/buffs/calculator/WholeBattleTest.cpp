#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/battle/StateHash.h"

namespace {

struct WholeBattle : Battle {
  struct Rules : BuffRules {
    Rules() { PlugIn(this); }
    ~Rules() override { PlugIn(nullptr); }
  };
  ~WholeBattle() override { battle.reset(); }

  Rules rules;
  RecordingView view;
};

}  // namespace

TEST_F(WholeBattle, GoesTheSameWayShownAndHidden) {
  std::vector<uint64_t> hidden, shown;
  const auto fought = LogicBattleManager::PlayHidden(
      Read("two_waves"), [&](const LogicBattleManager& frame) { hidden.push_back(HashState(frame)); });
  EXPECT_EQ(fought->m_result_type, EnumRPGBattleResult::Win);

  view.operations.clear();
  Start("two_waves", [](RPGBattleInput& input) { input.skip_show = false; });
  while (!battle->m_battle_end) {
    Step();
    shown.push_back(HashState(*battle));
  }
  EXPECT_EQ(shown, hidden);
  EXPECT_GT(view.Count("ChangeHP"), 0);
}
