#include "cardbattle/sim/battle/LogicBattleManager.h"

LogicBattleManager::LogicBattleManager()
    : BattleField(*this),
      UnitLists(*this),
      TargetQueries(*this),
      BattleWaves(*this),
      BattleEnding(*this),
      BattleReport(*this),
      PlayerInputs(*this),
      BattleStatistics(*this),
      BattleTime(*this),
      mLogicFrameTimer(std::make_shared<LogicFrameTimer>(this)),
      m_view(&BattleView::Current()),
      m_rules(&BattleRules::Current()) {
  // The timer steps before everybody else: what falls due in a frame acts first.
  mLogicFrameTimer->StartFrameUpdate();
}

LogicBattleManager::~LogicBattleManager() = default;
