/*
 * Looks once per interval whether a measuring pass is under way, and begins one with copies of the
 * manager's configuration and endpoints if not.
 */
#include "net/selection/NetSelectionHelper.h"

#include "net/selection/NetSelectionMgr.h"

namespace MV::NetSelection {

void NetSelectionHelper::OnStart() {
  m_config = NetSelectionMgr::m_config;
  // An interval of 0 would ask every endpoint all the time.
  const int32_t interval = m_config.m_interval > 0 ? m_config.m_interval : NetSelectionConfig().m_interval;
  seconds = Engine::Seconds(interval);
  StartRoutine(Measure());
}

Engine::Routine NetSelectionHelper::Measure() {
  for (;;) {
    if (NetSelectionMgr::has_finish) {
      // Cleared before Start, because a thread that cannot be started makes Finish set it again at
      // once.
      NetSelectionMgr::has_finish = false;
      m_pass = std::make_shared<MeasuringPass>(
          ThreadParameter{NetSelectionMgr::m_config, NetSelectionMgr::GetNetSelectionResultList()});
      m_pass->Start();
    }
    co_await seconds;
  }
}

}  // namespace MV::NetSelection
