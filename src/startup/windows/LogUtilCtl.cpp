#include "startup/windows/LogUtilCtl.h"

#include "core/bus/MsgManager.h"
#include "startup/windows/Parameters.h"
#include "telemetry/LogUtil.h"

void LogUtilCtl::Init() {
  MsgManager::AddListener("system:action_send_operate_log", MsgManager::TableListener(&action_send_operate_log));
}

void LogUtilCtl::action_send_operate_log(Engine::Table param) {
  if (const auto content = Startup::FindText(param, "log_content")) LogUtil::OperateLog(*content);
}
