/*
 * Handles the steps of a window's life that its controllers share: it derives the plugin's name,
 * logs openings and renders the view with the messages that concern it. action_init has to run
 * first, because the log lines and the refresh use the name that it stores.
 */
#include "startup/windows/WindowBaseCtl.h"

#include "base/runtime/Debuger.h"
#include "core/bus/PluginManager.h"
#include "engine/scene/Node.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Text.h"
#include "services/reports/CrashReportAgentManager.h"
#include "telemetry/LogManager.h"

using Engine::Routine;
using Engine::Table;

Routine WindowBaseCtl::action_init(Table param) {
  // The class name without its ending, so ErrorCtl gives "Error".
  m_cur_plugin = Engine::Replace(Class().Name(), Plugin::CONTROLLER_END, "");
  RenderView(param);
  co_await Engine::NextFrame();
}

Routine WindowBaseCtl::action_uninit(Table param) {
  Debuger::LogWarning(GetNode().Name() + " action_uninit.");
  RenderView(param);
  co_return;
}

Routine WindowBaseCtl::action_open(Table param) {
  NoteOpening(param);
  co_await Engine::NextFrame();
}

void WindowBaseCtl::NoteOpening(const Table& param) {
  LogManager::CBLog(CB_LOG_TYPE::OTHER, "window_open:" + m_cur_plugin);
  CrashReportAgentManager::PrintLog("window_open:{0}", {Engine::Value(m_cur_plugin)});
  if (const auto isOnTop = param.Get("top").AsBool()) AddParam(param, "top", *isOnTop);
}

Routine WindowBaseCtl::action_close(Table) {
  co_await Engine::NextFrame();
}

Routine WindowBaseCtl::action_refresh_adv_window(Table param) {
  // The view needs the name to broadcast the opening action of this same plugin.
  AddParam(param, "cur_plugin", m_cur_plugin);
  RenderView(param);
  co_return;
}
