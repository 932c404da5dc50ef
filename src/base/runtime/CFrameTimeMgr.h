#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/runtime/Singleton.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// A function that CFrameTimeMgr calls after a time.
struct CFrameEvent {
  int32_t curTime = 0;  // milliseconds of that time since it was registered, without pauses
  int32_t maxTime = 0;
  bool isPause = false;
  Engine::Callback<void()> endEvent;  // empty once it has been called

  static void Describe(Engine::TypeInfo<CFrameEvent>& type);
};

// Calls functions after a span of time that is counted in fixed steps. In a running fight this time passes twice as
// fast as the clock, and they come in the same frame on every device. Otherwise, as in a pause, it keeps to the clock.
class CFrameTimeMgr : public ServerSingleton<CFrameTimeMgr> {
 public:
  static constexpr int32_t kStepMilliseconds = 63;

  // Calls the function after so many milliseconds of that time: in a running fight after half as long. Returns the
  // event's id.
  int32_t RegisterEvent(int32_t maxTime, Engine::Callback<void()> func);
  // Drops an event. False when there is none of that id.
  bool UnRegisterEvent(int32_t eventId);
  std::shared_ptr<CFrameEvent> GetEventData(int32_t eventId) const;  // null for an unknown one
  const Engine::Dictionary<int32_t, std::shared_ptr<CFrameEvent>>& Events() const { return m_timeEvent; }
  // Stops the time of an event. False when there is none of that id.
  bool PauseEvent(int32_t eventId) { return SetPause(eventId, true); }
  // Lets the time of an event go on. False when there is none of that id.
  bool ResumeEvent(int32_t eventId) { return SetPause(eventId, false); }
  // Ids start at 1 again, so an id must not be kept beyond a battle.
  void ClearAllEvents();

  // An error in a callback reaches the caller when all events have had their step.
  void Step();
  // The registry's steps are for the time outside of a fight. A running one steps by itself, twice a frame.
  void FixedUpdate() override;
  void SetStepsByRegistry(bool stepsByRegistry) { m_stepsByRegistry = stepsByRegistry; }

  static void Describe(Engine::TypeInfo<CFrameTimeMgr>& type);

 private:
  bool SetPause(int32_t eventId, bool isPause);
  void StepEvent(int32_t eventId);

  Engine::Dictionary<int32_t, std::shared_ptr<CFrameEvent>> m_timeEvent;
  int32_t m_startId = 0;
  std::vector<int32_t> m_delList;
  std::vector<int32_t> m_syncKeyList;
  bool m_stepsByRegistry = true;
};

}  // namespace MavoGame
