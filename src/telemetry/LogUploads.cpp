// How the behaviour records leave: the queue of immediate ones in batches, the files one after the other.

#include <utility>

#include "base/runtime/Debuger.h"
#include "core/account/ServerState.h"
#include "core/cipher/Secrets.h"
#include "core/files/GuardedFiles.h"
#include "core/settings/Const.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"
#include "telemetry/BehaviourQueue.h"
#include "telemetry/Collectors.h"
#include "telemetry/LogManager.h"
#include "telemetry/UDPSender.h"

using Engine::Files;
using Engine::Routine;
using Engine::WebRequest;

namespace {

constexpr size_t IMMEDIATE_SEND_COUNT = 50;  // records in a batch
constexpr int32_t kMostBatches = 2;          // in flight at once
constexpr size_t kMostFiles = 100;
constexpr int32_t kMostRefusals = 3;
constexpr double UPLOAD_INTERVAL = 5;
constexpr double UPLOAD_IDLE_INTERVAL = 120;
constexpr double CB_TIMEOUT = 60;

// An upload whose timeout doesn't depend on the game's time scale.
class Upload {
 public:
  explicit Upload(std::string body)
      : m_request(WebRequest::Post(LogManager::CB_URL(), std::move(body))), m_begin(Engine::Clock::AwakeTime()) {
    m_request.Send();
  }
  bool IsDone() const { return m_request.IsDone() || IsLate(); }
  bool IsLate() const { return Engine::Clock::AwakeTime() - m_begin > CB_TIMEOUT; }
  int32_t Status() const { return m_request.IsDone() ? m_request.Status() : 0; }  // 0 without an answer
  // Notes whether the collector can be reached, and returns false when it can't. A late upload may have arrived.
  bool NoteContact() const {
    if (!m_request.IsDone()) return true;
    if (Status() != 0) {
      Collectors::NoteAnswer(LogManager::CB_URL());
    } else {
      Collectors::NoteFailure(LogManager::CB_URL(), m_request.ErrorText());
    }
    return Status() != 0;
  }

 private:
  WebRequest m_request;
  double m_begin;
};

// A full disk or the program's end can leave half a record, and later ones may follow it.
std::string WholeRecords(std::string_view content) {
  constexpr std::string_view kBegin = "{\"headers\":\"{}\",\"body\":\"", kEnd = "\"},";
  std::string records;
  for (size_t at = content.find(kBegin); at != content.npos; at = content.find(kBegin, at + 1)) {
    const size_t end = content.find('"', at + kBegin.size());
    if (end == content.npos) break;
    if (content.substr(end, kEnd.size()) == kEnd) records += content.substr(at, end + kEnd.size() - at);
  }
  if (!records.empty()) records.pop_back();
  return records;
}

// A file without any records is deleted at once.
std::string ReadRecords(const std::string& path) {
  std::string content;
  if (path.empty() || GuardedFiles::LoadText(path, content) != 0) return {};
  std::string records = WholeRecords(content);
  if (records.empty()) GuardedFiles::DeleteFile(path);
  return records;
}

bool HasArrived(int32_t status) {
  return status >= 200 && status < 300;
}

}  // namespace

BehaviourQueue& BehaviourQueue::Get() {
  struct Uploads {
    BehaviourQueue queue;
  };
  return Engine::FreshState<Uploads>().queue;
}

std::string& LogManager::CB_URL() {
  static std::string address = Secrets::Get("addresses.behaviourLogs") +
                               (Const::IS_RELEASE ? "/access/cblog-mv5-prod" : "/access/cblog-all-dev");
  return address;
}

// ---- Immediate records ----

Routine LogManager::ImmediateSender() {
  for (;;) {
    co_await Engine::EndOfFrame();
    const BehaviourQueue& queue = BehaviourQueue::Get();
    if (queue.batchesOnTheirWay >= kMostBatches || queue.waiting.empty() || !Collectors::MaySend(CB_URL())) continue;
    StartRoutine(SendImmediate(TakeBatch()));
  }
}

std::vector<std::string> LogManager::TakeBatch() {
  WaitingReports& waiting = BehaviourQueue::Get().waiting;
  std::vector<std::string> records;
  while (records.size() < IMMEDIATE_SEND_COUNT && !waiting.empty()) records.push_back(waiting.Take());
  return records;
}

Routine LogManager::SendImmediate(std::vector<std::string> records) {
  // A slot for a batch in flight, released however the routine ends: a restart may stop it.
  struct Place {
    Place() { ++BehaviourQueue::Get().batchesOnTheirWay; }
    ~Place() { --BehaviourQueue::Get().batchesOnTheirWay; }
  } const place;
  const std::string batch = "[" + Engine::Join(records, ",") + "]";
  const Upload upload(batch);
  co_await upload;
  if (!upload.NoteContact()) {
    BehaviourQueue::Get().waiting.PutBack(std::move(records));
  } else if (HasArrived(upload.Status())) {
    Debuger::Log("upload cblog suc:" + batch);
    const size_t lost = BehaviourQueue::Get().waiting.TakeLostCount();
    if (lost > 0)
      Engine::Log::Warning(std::to_string(lost) + " behaviour records were dropped, the oldest that waited.");
  }
}

// ---- Files ----

Routine LogManager::Sender() {
  for (;;) {
    double pause = UPLOAD_INTERVAL;
    if (ServerState::Current().LoginOver()) {
      std::string path;
      if (kBehaviourFiles.Exists()) {
        GuardedFiles::FileAction([&] { path = ChooseUpload(); });
      } else {
        pause = UPLOAD_IDLE_INTERVAL;
      }
      const std::string records = !path.empty() && Collectors::MaySend(CB_URL()) ? ReadRecords(path) : "";
      if (!records.empty()) {
        const Upload upload("[" + records + "]");
        co_await upload;
        upload.NoteContact();
        const int32_t status = upload.Status();
        if (status == 0 && upload.IsLate()) pause = UPLOAD_IDLE_INTERVAL;
        EndUpload(path, status);
      }
    }
    co_await Engine::Seconds(pause);
  }
}

// The oldest finished file. Without one it finishes those that are being written, for the next time.
std::string LogManager::ChooseUpload() {
  const std::vector<std::string> files = kBehaviourFiles.Finished();
  if (files.size() > kMostFiles) {
    for (size_t i = 1; i < files.size(); ++i) Files::Delete(files[i]);
    UDPSender::sendMessageOnlyDeviceid("[LogManager]Too many cb log number:" + std::to_string(files.size()));
    return {};
  }
  if (!files.empty()) return files.front();
  for (const std::string& path : kBehaviourFiles.Unfinished()) FinishTmpLogFile(path);
  return {};
}

// A file that arrived is deleted, and so is one that the collector will never take; it would hold up all others.
void LogManager::EndUpload(const std::string& path, int32_t status) {
  if (path != m_refusedFile) m_refusals = 0;
  m_refusedFile = path;
  if (status >= 400 && status < 500) ++m_refusals;
  if (HasArrived(status)) Debuger::Log("upload log file: " + path);
  if (HasArrived(status) || m_refusals == kMostRefusals) GuardedFiles::DeleteFile(path);
}
