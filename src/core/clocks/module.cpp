/*
 * Describes the clock classes to the engine's registry: their fields, methods and constructor, and
 * the names these are reached by. DescribeClocks adds the three classes, and each one's Describe
 * supplies the details.
 */
#include "core/module.h"
#include "core/clocks/FunctionTimes.h"
#include "core/clocks/TimerManager.h"
#include "engine/values/Fields.h"

void TimeInfo::Describe(Engine::TypeInfo<TimeInfo>& type) {
  using T = TimeInfo;
  Engine::DescribeFields<&T::totalTime, &T::curTime, &T::calls, &T::topCostTimeList>(type);
}

void TimerInfo::Describe(Engine::TypeInfo<TimerInfo>& type) {
  using T = TimerInfo;
  // The types must follow the order of the C++ constructor. The two defaults belong to its last
  // two parameters, so a timer made without them has no type and no check.
  type.Constructor<int64_t, Engine::Callback<void(Engine::Table)>, int64_t, Check>()
      .Defaults(-1, nullptr)
      .Method<&TimerInfo::AddParam>("AddParam");
  Engine::DescribeFields<&T::m_run_time, &T::m_type, &T::m_call_back, &T::m_param, &T::m_check_can_request>(type);
}

void TimerManager::Describe(Engine::TypeInfo<TimerManager>& type) {
  // "AddTimer" is bound to the shared version, so the list holds the caller's own object and not a
  // new one made from it.
  type.Base<Manager>()
      .Property<&Interval, &SetInterval>("Interval")
      .Method<&AddSharedTimer>("AddTimer")
      .Method<&GetTimer>("GetTimer")
      .Method<&RemoveTimer>("RemoveTimer")
      .Method<&CheckTimer>("CheckTimer")
      .Method<&SetGameTime>("SetGameTime")
      .Method<&GameTime>("GameTime")
      .Method<&FrameGameTime>("FrameGameTime")
      .Method<&GameTimeMs>("GameTimeMs")
      .Method<&DeltaTime>("DeltaTime")
      .Method<&UnixTime>("UnixTime")
      .Method<&AccUnixTime>("AccUnixTime");
}

void DescribeClocks(Engine::ClassRegistry& registry) {
  registry.Add<TimeInfo>();
  registry.Add<TimerInfo>();
  registry.Add<TimerManager>();
}
