/*
 * Keeps the waits of script coroutines in a list of slots, where the index of a slot is the id of
 * its wait. AddWaitSeconds fills a slot, and CheckWait frees those whose time is over and passes
 * their ids to the scripts. The helper component drives CheckWait from its frames, and at the end
 * of a frame for waits of zero. Init must come first, as it sets up the helper and the script
 * function and empties the list.
 */
#include "core/lua/LuaWaitSeconds.h"

#include "core/bus/Manager.h"
#include "engine/device/Clock.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/Routine.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Conversion.h"
#include "engine/values/Error.h"

namespace {

// No wait may use this interval, since its slot would count as free.
constexpr float INVALID_INTERVAL = -1;

struct WaitSecondPair {
  double m_add_time = 0;                // in real time, which goes on while the player is away
  float m_interval = INVALID_INTERVAL;  // which marks a free slot

  bool IsFree() const { return m_interval == INVALID_INTERVAL; }
  // A wait of 2 begun at 10.0 is over once the clock has passed 12.0, not at 12.0 itself.
  bool IsOver() const { return !IsFree() && Engine::Clock::PreciseRealTime() - m_add_time > m_interval; }
};

struct WaitState {
  Engine::Ref<LuaWaitSecondsHelper> helper;
  Engine::ScriptFunction checkCoroutine;
  std::vector<WaitSecondPair> waits;
};

WaitState& GetWaitState() {
  return Engine::FreshState<WaitState>();
}

}  // namespace

void LuaWaitSeconds::Init(Engine::ScriptState& scripts) {
  Engine::Node* host = Manager::GetManagerObj();
  if (!host) throw Engine::NullReference("The managers have not started.");
  const Engine::Value function = scripts.Global("CheckCoroutine");
  const auto* checkCoroutine = function.Find<Engine::ScriptFunction>();
  GetWaitState() = {host->Add<LuaWaitSecondsHelper>(), checkCoroutine ? *checkCoroutine : Engine::ScriptFunction(), {}};
}

int32_t LuaWaitSeconds::AddWaitSeconds(float interval) {
  WaitState& state = GetWaitState();
  const auto place = std::ranges::find_if(state.waits, &WaitSecondPair::IsFree);
  // Taken before the list grows, which would invalidate `place`. With slots 0 and 2 in use the id
  // is 1; with three full slots it is 3.
  const auto index = static_cast<int32_t>(place - state.waits.begin());
  if (place == state.waits.end()) state.waits.emplace_back();
  state.waits[index] = {Engine::Clock::PreciseRealTime(), interval};
  // A zero wait can't rely on OnFrame, which may be up to five frames away.
  if (interval == 0 && state.helper) state.helper->CheckForEndOfFrame();
  return index;
}

void LuaWaitSeconds::RemoveWait(int32_t index) {
  std::vector<WaitSecondPair>& waits = GetWaitState().waits;
  // Unknown ids are ignored. Ids are reused, so removing one after its wait has ended may cancel a
  // newer wait.
  if (index >= 0 && index < static_cast<int32_t>(waits.size())) waits[index] = {};
}

void LuaWaitSeconds::CheckWait() {
  WaitState& state = GetWaitState();
  if (!state.checkCoroutine) return;
  // Resumed coroutines may begin new waits, in slots just freed.
  for (size_t index = 0; index < state.waits.size(); ++index) {
    if (!state.waits[index].IsOver()) continue;
    // Freed before the call, so that a wait begun during it may take this slot and isn't wiped
    // afterwards. The list may also grow then, hence access by index.
    state.waits[index] = {};
    state.checkCoroutine.Invoke(static_cast<int32_t>(index));
  }
}

void LuaWaitSecondsHelper::OnFrame() {
  constexpr int32_t kFrames = 5;
  if (Engine::Clock::FrameNumber() % kFrames == 0) LuaWaitSeconds::CheckWait();
}

void LuaWaitSecondsHelper::CheckForEndOfFrame() {
  StartRoutine(CheckAtEndOfFrame());
}

Engine::Routine LuaWaitSecondsHelper::CheckAtEndOfFrame() {
  co_await Engine::EndOfFrame();
  LuaWaitSeconds::CheckWait();
}
