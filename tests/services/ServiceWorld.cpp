/*
 * Builds a game world for the service tests and turns what the services write into plain strings
 * that a test can compare. Scripts collect lines through note, and operation log entries arrive
 * through Send. StartReporting sets hooks that feed crashReports, and EverythingLogged then pushes
 * out waiting datagrams and reports before it joins the logs.
 */
#include "services/ServiceWorld.h"

#include "core/bus/Manager.h"
#include "core/json/JSONObject.h"
#include "engine/device/Application.h"
#include "engine/device/WorkControl.h"
#include "engine/phone/CrashReports.h"
#include "engine/values/Text.h"
#include "services/reports/CrashReportAgentManager.h"
#include "services/reports/CrashReportManager.h"
#include "services/reports/FirebaseUtil.h"
#include "telemetry/BehaviourQueue.h"
#include "telemetry/LogManager.h"
#include "telemetry/Recorded.h"
#include "telemetry/UDPSender.h"

ServiceWorld::ServiceWorld(const std::string& dataFolder) {
  if (!dataFolder.empty()) Engine::Application::current.persistentDataPath = dataFolder;
  Manager::MakeManagerObj();
  // All records go to the queue, and stay there.
  LogManager::ForceSendImmediately = true;
  BehaviourQueue::Get().batchesOnTheirWay = 1000;
  // Counting with select keeps nil arguments, so note('a', nil) is kept as "a nil". The inner
  // parentheses cut select down to one value.
  Run(R"(notes = {}
         function note(...)
           local texts = {}
           for i = 1, select('#', ...) do texts[i] = tostring((select(i, ...))) end
           table.insert(notes, table.concat(texts, ' '))
         end)");
}

std::vector<std::string> ServiceWorld::TakeNotes() {
  // The script puts a new table in place before it returns the old one, so a note is handed out
  // once.
  const auto notes = Evaluate("local taken = notes notes = {} return taken").Get<Engine::ScriptTable>();
  std::vector<std::string> texts;
  for (const auto& [index, text] : notes.Entries()) texts.push_back(text.Text());
  return texts;
}

std::vector<std::string> ServiceWorld::BehaviourRecords() {
  return HeldBehaviourRecords();
}

std::vector<std::string> ServiceWorld::StepsOf(int32_t process) {
  std::vector<std::string> steps;
  for (const std::string& record : BehaviourRecords()) {
    const std::string plain = Engine::Replace(record, "\\", "");
    // The comma keeps process 6 from matching 60. The id has to come first in its object, and the
    // object must be flat, since it is cut at the first closing brace.
    const size_t begin = plain.find("{\"process_id\":" + std::to_string(process) + ",");
    if (begin == plain.npos) continue;
    const JSONObject json(plain.substr(begin, plain.find('}', begin) + 1 - begin));
    const JSONObject step = json.GetField("step_id");
    steps.push_back(step ? step.print() : "failed " + json.GetField("fail_reason").print());
  }
  return steps;
}

void ServiceWorld::StartReporting() {
  Engine::WorkControl::SetWorkersInline(true);
  UDPSender::Init();

  Engine::CrashReports& service = Engine::CrashReports::Current();
  service.log = [this](const std::string& line) { crashReports.push_back(line); };
  const auto keepBoth = [this](const std::string& a, const std::string& b) { crashReports.push_back(a + " " + b); };
  service.report = keepBoth;
  service.setCustomKey = keepBoth;
  Engine::Analytics::Current().checkDependencies = [](const auto& done) { done(Engine::DependencyStatus::Available); };
  FirebaseUtil::Init();
  CrashReportAgentManager::InitWithInfo({{ReportAgentType::FirebaseCrashlytics}});
  CrashReportManager::Init();
  m_crashPort.emplace();
}

// Without StartReporting the port is empty and nothing is pushed out. The rounds can add to the
// logs themselves, so they come before the joining.
std::string ServiceWorld::EverythingLogged() const {
  // What would leave in the next frames.
  for (int i = 0; m_crashPort && i < 1000; ++i) UDPSender::RealSendMessage(), CrashReportManager::ReportException();
  // No line break stands between the groups, so the last console line runs into the first
  // operation log entry.
  return Engine::Join(log.Texts(), "\n") + Engine::Join(operationLog, "\n") + Engine::Join(BehaviourRecords(), "\n") +
         Engine::Join(crashReports, "\n");
}

int32_t ServiceWorld::Send(std::string_view content, int32_t, const Answer&, const Answer&) {
  operationLog.emplace_back(content);
  return 0;
}
