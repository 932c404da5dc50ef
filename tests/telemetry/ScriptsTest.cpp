/*
 * Runs Lua snippets against the script side of the telemetry classes, then checks what came out at
 * the other end. The fixture is both the world with the collector and the receiver of server logs,
 * so one test sees the server text in `sent` and the behaviour records in `posts`. The snippets
 * share one world and run in order, and the checks after the loop count on all of them having run.
 */
#include "TelemetryWorld.h"
#include "telemetry/ServerLog.h"

namespace {

struct TelemetryScripts : TelemetryWorld, ServerLog {
  // Only the content of the last call is kept, and neither answer is called.
  int32_t Send(std::string_view content, int32_t, const Answer&, const Answer&) override {
    sent = content;
    return 0;
  }
  std::string sent;
  // Hides the base's member of the same name, which goes on serving as the port for ServerState.
  ScopedPort<ServerLog> plug{this};
};

TEST_F(TelemetryScripts, ReachEverything) {
  const std::pair<const char*, const char*> cases[] = {
      {"LogManager.CBLog(CB_LOG_TYPE.NEW_USER, 'a', nil, true, false)", "nil"},
      {"LogManager.CBLog('own', 'b', '{\"c\":1}', true, false)", "nil"},
      {"LogManager.ForceSendImmediately = true LogManager.CBLog('own', 'd') LogManager.Init() "
       "return LogManager.ForceSendImmediately",
       "false"},
      {"LogManager.CBLogProcess(7, true, 100) return LogManager.m_manager.name", "LogManager"},
      {"LogManager.Instance:AddDebugLog(1, 'line') return LogManager.Instance:GetAllLog()", "<1><0>line\n"},
      {"local record = Engine.TextBuilder() LogManager.Instance:InitCbLogCommonData(record, true) "
       "return record:ToString():sub(1, 9)",
       "\"ksid\":0,"},
      {"Log4NetManager.needReportUnhandled = true return Log4NetManager.needReportUnhandled", "true"},
      {"return Log4NetManager.GetCbTypeInfo(LOG4Net_CB_TYPE.SYSTEMINFO).StrValue", "systeminfo"},
      {"return Log4NetManager.AppendAsList('x')", "[x]"},
      {"MonitorLogManager.Instance:Log(MonitorLogType.NetTrack, {1, 'a'})", "nil"},
      {"LogUtil.OperateLog('text')", "nil"},
      {"local p = ProfileMgr.GetInstance() p.useLog4 = true p:OpenStatistic(true) p:AddProtoData('a', 5, false) "
       "return ProfileMgr.GetInstance().useLog4",
       "true"},
  };
  for (const auto& [script, expected] : cases) {
    // The function around each snippet turns a missing return into nil, and tostring makes nil and
    // booleans comparable as text.
    ASSERT_EQ(
        world.Scripts().Run("local r = (function() " + std::string(script) + " end)() result = tostring(r)", "test"),
        "")
        << script;
    EXPECT_EQ(world.Run("return result"), expected) << script;
  }
  EXPECT_EQ(sent, "text");
  world.Step(3);
  std::string kinds;
  for (const std::string& post : posts) {
    for (const std::string& record : OpenAll(post)) kinds += FieldOf(record, "log_type") + " ";
  }
  // The two "own" records come from the snippets that log 'b' and 'd'.
  EXPECT_EQ(kinds, "new_user own own sdk ");
}

}  // namespace
