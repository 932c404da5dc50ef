#include "startup/windows/LogUtilCtl.h"

#include "core/bus/MsgManager.h"
#include "startup/windows/Parameters.h"
#include "telemetry/LogUtil.h"

void LogUtilCtl::Init() {
  // A link, because the broadcasts of scripts pass the C++ listeners by.
  MsgManager::AddListener("system:action_send_operate_log", "LogUtil:action_send_operate_log", true);
}

void LogUtilCtl::action_send_operate_log(Engine::Table param) {
  if (const auto content = Startup::FindText(param, "log_content")) LogUtil::OperateLog(*content);
}
