/*
 * Measures how long named functions take and logs the results. StatisticFuncTime is called in
 * pairs, at the start and the end of a function, and collects totals and the longest durations in
 * the dictionary that PrintStatisticFuncTime reports. ShowDeltaTime is separate and logs the time
 * since its own previous call.
 */
#include "core/clocks/FunctionTimes.h"

#include <algorithm>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"

namespace {

int64_t Ticks() {
  constexpr double kTicksPerSecond = 10'000'000;
  return Engine::ToInteger<int64_t>(Engine::Clock::PreciseRealTime() * kTicksPerSecond);
}

std::string Milliseconds(int64_t ticks) {
  // A tick is a ten-millionth of a second, so 25000 ticks give 2.5.
  return Engine::ToText(static_cast<float>(ticks) / 10000);
}

void NoteTop(TimeInfo& info, int32_t duration) {
  auto& top = info.topCostTimeList;
  // The list runs from longest to shortest and keeps its length: 6 put into 9, 5, 2 gives 9, 6, 5.
  // An equal duration doesn't displace an older one.
  const auto place = std::ranges::find_if(top, [duration](int32_t other) { return other < duration; });
  if (place == top.end()) return;
  std::move_backward(place, top.end() - 1, top.end());
  *place = duration;
}

}  // namespace

Engine::Dictionary<std::string, TimeInfo>& GetFunc2TimeDic() {
  struct Kept {
    Engine::Dictionary<std::string, TimeInfo> times;
  };
  return Engine::FreshState<Kept>().times;
}

void StatisticFuncTime(std::string_view name, bool isStart) {
  TimeInfo& info = GetFunc2TimeDic()[name];
  if (isStart) {
    info.curTime = Ticks();
    return;
  }
  ++info.calls;
  // 0 means that no start is pending.
  if (info.curTime == 0) return Engine::Log::Error("[StatisticFuncTime]统计错误");
  const int64_t duration = Ticks() - info.curTime;
  info.totalTime += duration;
  NoteTop(info, static_cast<int32_t>(duration));
  info.curTime = 0;
}

float ShowDeltaTime(int32_t index, bool init) {
  struct State {
    float last = 0, number = 0;
  };
  auto& [last, number] = Engine::FreshState<State>();
  if (index != 0) number = static_cast<float>(index);
  // Comes after the index is taken, so `init` wins over it. With `last` at 0, the time passed is
  // then the whole clock value.
  if (init) last = number = 0;
  const float now = Engine::Clock::RealTime();
  const float passed = now - std::exchange(last, now);
  Engine::Log::Info(Engine::ToText(number++) + " === " + Engine::ToText(passed));
  return passed;
}

void PrintStatisticFuncTime() {
  for (const auto& [name, info] : GetFunc2TimeDic()) {
    std::string report = "[函数] " + name + " 总耗时:" + Milliseconds(info.totalTime) +
                         " 调用次数:" + Engine::ToText(info.calls) +
                         " 单次耗时:" + Milliseconds(info.calls ? info.totalTime / info.calls : 0);
    for (const int32_t ticks : info.topCostTimeList) report += "\n最高耗时:" + Engine::ToText(ticks);
    Engine::Log::Error(report);
  }
}
