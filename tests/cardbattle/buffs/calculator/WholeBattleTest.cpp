#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "engine/values/RecordJson.h"

namespace {

struct WholeBattle : Battle {
  ~WholeBattle() override { battle.reset(); }

  Plugged<BuffRules> rules;
  RecordingView view;
};

}  // namespace

TEST_F(WholeBattle, GoesTheSameWayShownSkippedAndHidden) {
  std::vector<uint64_t> hidden;
  const auto fought = LogicBattleManager::PlayHidden(
      Read("two_waves"), [&](const LogicBattleManager& frame) { hidden.push_back(HashState(frame)); });
  EXPECT_EQ(fought->m_result_type, EnumRPGBattleResult::Win);

  const size_t never = hidden.size(), halfway = never / 2;
  for (const size_t skipped_from : {never, halfway}) {
    view.operations.clear();
    Start("two_waves", [](RPGBattleInput& input) { input.skip_show = false; });
    std::vector<uint64_t> shown;
    while (!battle->m_battle_end) {
      if (shown.size() == skipped_from) battle->m_skip_show = true;
      Step();
      shown.push_back(HashState(*battle));
    }
    EXPECT_EQ(shown, hidden) << skipped_from;
    EXPECT_EQ(Engine::ToJson(*battle->m_result_record), Engine::ToJson(*fought->m_result_record)) << skipped_from;
    EXPECT_GT(view.Count("ChangeHP"), 0);
  }
}
