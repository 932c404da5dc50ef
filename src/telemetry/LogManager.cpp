#include "telemetry/LogManager.h"

#include "base/runtime/Debuger.h"
#include "core/account/ServerState.h"
#include "core/clocks/TimerManager.h"
#include "core/files/GuardedFiles.h"
#include "core/json/JsonText.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Log.h"
#include "engine/device/Work.h"
#include "engine/scene/Scene.h"
#include "engine/values/Characters.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Text.h"
#include "engine/values/TextBuilder.h"
#include "telemetry/BehaviourQueue.h"
#include "telemetry/Log4NetManager.h"

namespace {

constexpr int32_t SAVE_COUNT = 100;         // records in a file
constexpr int32_t MAX_RECORD_SIZE = 10240;  // characters of the lines that are kept

}  // namespace

// ---- The component ----

LogManager* LogManager::Instance() {
  BehaviourQueue& queue = BehaviourQueue::Get();
  if (!queue.sender && !queue.isQuitting) {
    Engine::Node* node = Engine::Scene::Find("LogManager");
    if (!node) node = Engine::Node::Make("LogManager");
    Engine::Scene::KeepThroughScenes(*node);
    m_manager = node;
    queue.sender = node->Add<LogManager>();
    queue.sender->StartRoutine(queue.sender->Sender());
    queue.sender->StartRoutine(queue.sender->ImmediateSender());
  }
  return queue.sender;
}

void LogManager::OnQuitting() {
  BehaviourQueue::Get().isQuitting = true;
}

// ---- Records ----

void LogManager::CBLog(CB_LOG_TYPE kind, std::string_view content, std::string_view parameters, bool isImmediate,
                       bool isDeviceIdOnly) {
  const std::string name = Engine::NameOf(kind);
  CBLog(Engine::ToLower(name), content, parameters, isImmediate, isDeviceIdOnly);
}

void LogManager::CBLog(std::string_view kind, std::string_view content, std::string_view parameters, bool isImmediate,
                       bool isDeviceIdOnly) {
  if (LogManager* manager = Instance()) {
    manager->AddCBLog(LOG_TYPE::DEBUG, kind, content, parameters, isImmediate, isDeviceIdOnly);
  }
}

void LogManager::CBLogProcess(int32_t process, int32_t success, int32_t step) {
  Engine::Post([=] {
    std::string content = "{";
    AddJsonInt(content, "process_id", process);
    AddJsonInt(content, "is_success", success);
    AddJsonInt(content, success == 1 ? "step_id" : "fail_reason", step);
    BehaviourRecords::End(content, {});
    CBLog(CB_LOG_TYPE::SDK, content, {}, true, false);
    Log4NetManager::CBLog4Net(LOG4Net_CB_TYPE::SDK, content, {}, true, false);
  });
}

void LogManager::AddCBLog(LOG_TYPE, std::string_view kind, std::string_view content, std::string_view parameters,
                          bool isImmediate, bool isDeviceIdOnly) {
  std::string envelope = GenCBLogString(kind, content, parameters, isDeviceIdOnly);
  if (isImmediate || ForceSendImmediately) {
    BehaviourQueue::Get().waiting.Add(std::move(envelope));
  } else if (ServerState::Current().LoginOver()) {
    ++m_log_count;
    SaveLog(envelope);
  }
}

std::string LogManager::GenCBLogString(std::string_view kind, std::string_view content, std::string_view parameters,
                                       bool isDeviceIdOnly) {
  std::string record = BehaviourQueue::Get().records.Begin(isDeviceIdOnly);
  AddJsonString(record, "log_type", kind);
  if (kind == "iap") {
    const std::vector<std::string_view> parts = Engine::Split(content, "|");
    AddJsonStringBetter(record, "operate", parts[0]);
    if (parts.size() > 1) AddJsonStringBetter(record, "project_id", parts[1]);
  } else {
    AddJsonStringBetter(record, "operate", content);
  }
  BehaviourRecords::End(record, parameters);
  return BehaviourRecords::Seal(record);
}

void LogManager::InitCbLogCommonData(Engine::TextBuilder& record, bool isDeviceIdOnly) {
  BehaviourQueue::Get().records.AddHeader(record.Text(), isDeviceIdOnly);
}

// ---- Files ----

void LogManager::SaveLog(std::string_view envelope) {
  GuardedFiles::CreateDirectory(kBehaviourFiles.Path());
  if (m_log_count < 1) return;
  if (m_log_count > SAVE_COUNT) {
    FinishTmpLogFile(m_cur_logfile_name);
    m_log_count = 1;
  }
  // The sender takes files away that are not full yet.
  if (!Engine::Files::Exists(m_cur_logfile_name)) {
    m_writer.reset();
    m_cur_logfile_name = GetTmpLogFileName();
  }
  AddSaveLog(std::string(envelope) + ",");
}

void LogManager::AddSaveLog(std::string_view line) {
  try {
    if (!m_writer) m_writer = std::make_unique<Engine::FileWriter>(m_cur_logfile_name);
    m_writer->Write(line);
  } catch (const std::exception& error) {
    Engine::Log::Error(std::string("AddSaveLog Error: ") + error.what());
  }
}

std::string LogManager::GetTmpLogFileName(int64_t time) const {
  return kBehaviourFiles.NameNew(time);
}

void LogManager::FinishTmpLogFile(const std::string& path) {
  if (!Engine::Files::Exists(path)) return;
  if (m_writer && m_writer->Path() == path) {
    Debuger::LogError("end save log :" + path);
    m_writer.reset();
  }
  GuardedFiles::FileAction([&] { Engine::Files::Move(path, kBehaviourFiles.FinishedPath(path)); });
}

// ---- Lines for the scripts ----

std::string LogManager::GenLogString(int32_t type, std::string_view content) const {
  return "<" + std::to_string(type) + "><" + std::to_string(TimerManager::GameTime()) + ">" + std::string(content) +
         "\n";
}

void LogManager::AddDebugLog(int32_t type, std::string_view content) {
  m_record_cache += GenLogString(type, content);
  const int32_t surplus = Engine::UnitCount(m_record_cache) - MAX_RECORD_SIZE;
  if (surplus > 0) m_record_cache.erase(0, Engine::ByteAtUnit(m_record_cache, surplus));
}

std::string LogManager::HandleBuglyTraceback(const std::string& text) {
  return text + "\n" + LuaManager::GetDebugTraceback().value_or("");
}
