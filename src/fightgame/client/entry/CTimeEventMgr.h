#pragma once

#include <memory>
#include <vector>

#include "base/runtime/Singleton.h"
#include "engine/values/Callback.h"
#include "engine/values/DateTime.h"
#include "engine/values/Value.h"

namespace MavoGame {

using TimeEventCallback = Engine::Callback<void(const Engine::Value& arguments)>;

// It waits for its due time, fires on every frame of its life time and once at its end, and begins the next cycle after
// its interval. All times are seconds, in doubles, because an event may be due in days.
struct CTimeEvent {
  uint32_t m_uiID = 0;
  TimeEventCallback m_kFunction;
  Engine::Value m_objArguments;
  int32_t m_iIterations = 1;  // cycles left; 0 or less is endless
  double m_fInterval = -1, m_fDueTime = 0, m_fLifeTime = 0, m_fLeftLifeTime = 0;
  bool m_isPaused = false;

  static void Describe(Engine::TypeInfo<CTimeEvent>& type);
};

// Timers for the presentation, on the scaled time of the rendered frames, and a light server clock. No stage uses it.
class CTimeEventMgr : public ServerSingleton<CTimeEventMgr> {
 public:
  // Calls the function after `fDueTime` seconds, in each frame for `fLifeTime` seconds, and begins anew after
  // `fInterval` seconds, `iIterations` times in all; 0 is for ever. Returns the event's id.
  uint32_t RegisterEvent(double fDueTime, double fLifeTime, double fInterval, int32_t iIterations,
                         TimeEventCallback kFunction, Engine::Value objArguments);
  // Makes the event when there is none of that id.
  void ResetEvent(uint32_t uiEventID, double fDueTime, double fLifeTime, double fInterval, int32_t iIterations,
                  TimeEventCallback kFunction, Engine::Value objArguments);
  void UnRegisterEvent(uint32_t uiID);  // it goes when the next update begins
  // Stops or resumes the time of an event.
  void PauseEvent(uint32_t uiID, bool isPaused);
  // nil when there is none of that id.
  std::shared_ptr<CTimeEvent> GetEvent(uint32_t uiID) const;
  // Takes all events out now that were unregistered.
  void RemoveAllDelayEventList();

  void Update(float fTime, float fDTime) override;
  void Clear();         // the clocks too
  void UnInitModule();  // only the events

  // Sets what the server's tick is now, in milliseconds. The second number is only kept, as m_disTime.
  void SetServerTime(int64_t dwTickCoutTime, int64_t disTime);
  // The server's tick in milliseconds, cut to 32 bits: that of SetServerTime and the frames' time since.
  int32_t GetServerTickCountTime() const;

  // The game's time of day in minutes; -1 until it is set.
  void SetServerGameTime(int32_t nTimeMin) { m_nCurGameServerTime = nTimeMin; }
  // The game's time of day in minutes; -1 until it is set.
  int32_t GetServerGameTime() const { return m_nCurGameServerTime; }
  bool IsGameTimeDay() const;  // from 06:00 to 17:59
  // Has no effect.
  void UpdateServerGameTime(const Engine::Value& /*arguments*/) {}

  static int32_t GetCurTime();  // Unix seconds
  static int64_t getNowTick();  // milliseconds since the start of year 1

  // Unix seconds in the server's time zone, UTC+8.
  static Engine::DateTime TransformServerTimeToDateTime(int64_t nServerTime);
  static std::string ChangeServerTime2Data(int64_t nServerTime);
  static std::string ChangeServerTime2DataSimple(int64_t nServerTime);

  static void Describe(Engine::TypeInfo<CTimeEventMgr>& type);

  int64_t m_disTime = 0;  // for the scripts

 private:
  void Advance(CTimeEvent& event, uint32_t id, double seconds);

  Engine::Dictionary<uint32_t, std::shared_ptr<CTimeEvent>> m_kTimeEventMap;
  std::vector<uint32_t> m_kDelayRemoveEventList, tmpKeys;
  uint32_t m_uiStartID = 0;
  int64_t m_dwTickCoutTime = 0;
  double m_totalFdTime = 0;
  int32_t m_nCurGameServerTime = -1;
};

}  // namespace MavoGame
