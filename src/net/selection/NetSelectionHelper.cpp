#include "net/selection/NetSelectionHelper.h"

#include <algorithm>

#include "net/selection/NetSelectionMgr.h"

namespace MV::NetSelection {

namespace {

// Whatever the configuration says: a pass asks every endpoint, and its ranking is written and reported.
constexpr int32_t kShortestInterval = 10;  // seconds

}  // namespace

void NetSelectionHelper::OnStart() {
  m_config = NetSelectionMgr::m_config;
  seconds = Engine::Seconds(std::max(m_config.m_interval, kShortestInterval));
  StartRoutine(Measure());
}

Engine::Routine NetSelectionHelper::Measure() {
  for (;;) {
    if (NetSelectionMgr::has_finish) {
      NetSelectionMgr::has_finish = false;
      m_pass = std::make_shared<MeasuringPass>(
          ThreadParameter{NetSelectionMgr::m_config, NetSelectionMgr::GetNetSelectionResultList()});
      m_pass->Start();
    }
    co_await seconds;
  }
}

}  // namespace MV::NetSelection
