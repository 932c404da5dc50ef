#pragma once

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// The plugin "LogUtil": it sends the "log_content" of "system:action_send_operate_log" to the server's operation log.
class LogUtilCtl {
 public:
  // Begins to listen.
  static void Init();
  // Sends the table's "log_content".
  static void action_send_operate_log(Engine::Table param);

  static void Describe(Engine::TypeInfo<LogUtilCtl>& type);
};
