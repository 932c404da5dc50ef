/*
 * Turns elapsed time into fixed battle frames and runs them through the same queue as the actions.
 * Advance queues steps while the scaled time is ahead of the simulated time; actions for a battle
 * that hasn't started wait in a second list, which Start empties. Attach must come before both and
 * resets the clocks.
 */
#include "cardbattle/view/stage/BattleDriver.h"

#include <utility>

#include "cardbattle/sim/battle/StateHash.h"
#include "cardbattle/view/WatchedBattle.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Format.h"

namespace CardView {
namespace {

constexpr double kLogicStep = 0.016666668;

struct HashLogState {
  int32_t interval = 0;
};

void LogBattleHash(const LogicBattleManager& battle) {
  const int32_t interval = Engine::FreshState<HashLogState>().interval;
  if (interval == 0 || (battle.CurrentFrame() % interval != 0 && !battle.m_battle_end)) return;
  const auto hash = static_cast<int64_t>(HashState(battle));
  Engine::Log::Info(Engine::Format("battle hash {0} {1:x16}", battle.CurrentFrame(), hash));
}

}  // namespace

void BattleDriver::SetHashInterval(int32_t frames) {
  Engine::FreshState<HashLogState>().interval = frames;
}

void BattleDriver::Run(Work work) {
  m_waiting.push_back(std::move(work));
  // A nested call only queues its work and returns before it has run; the outermost call's loop
  // picks it up.
  if (std::exchange(m_isBusy, true)) return;
  while (!m_waiting.empty()) {
    const Work next = std::move(m_waiting.front());
    m_waiting.pop_front();
    try {
      next();
    } catch (const std::exception& error) {
      Engine::Log::Exception(error);
    }
  }
  m_isBusy = false;
}

void BattleDriver::RunOnceStarted(Work work) {
  m_battle->m_first_start_wave ? work() : m_waitingForStart.push_back(std::move(work));
}

void BattleDriver::Attach(LogicBattleManager* battle) {
  m_battle = battle;
  m_simulation_time = m_accum_time = 0;
  m_skipsAdvance = false;
  m_waitingForStart.clear();
}

void BattleDriver::Start() {
  if (!m_battle || m_battle->m_first_start_wave) return;
  m_battle->FirstStartCurWave();
  // The list is swapped out first, so work that attaches another battle, and so clears the list,
  // doesn't disturb this loop.
  for (const Work& work : std::exchange(m_waitingForStart, {})) work();
}

void BattleDriver::Advance(double unscaledSeconds) {
  if (!m_battle || !m_battle->m_first_start_wave || std::exchange(m_skipsAdvance, false)) return;
  m_accum_time += unscaledSeconds * m_battle->m_time.GetCurTimeScale().AsFloat();
  // At double speed 0.025 seconds add 0.05, which gives three frames; the small rest counts
  // towards the next call.
  while (m_accum_time > m_simulation_time) {
    // Simulated time moves on in a pause too, so missed frames aren't made up afterwards.
    m_simulation_time += kLogicStep;
    if (!m_battle->m_time.IsPaused()) Run([this] { Step(); });
  }
}

void BattleDriver::RunToEnd() {
  while (!m_battle->m_battle_end) Step();
}

// After its end a shown battle is stepped on until its units have come to rest.
void BattleDriver::Step() {
  // A queued step may come up after the battle was detached.
  if (m_battle) m_battle->m_battle_end ? m_battle->Step() : m_battle->Step(&LogBattleHash);
}

}  // namespace CardView
