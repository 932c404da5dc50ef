// How the behaviour records leave: the queue of immediate ones in batches, the files one after the other.

#include <optional>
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
using Outcome = Collectors::Outcome;

namespace {

constexpr size_t IMMEDIATE_SEND_COUNT = 50;  // records in a batch
constexpr int32_t kMostBatches = 2;          // in flight at once
constexpr size_t kMostFiles = 100;
constexpr int32_t kMostRefusals = 3;
constexpr double UPLOAD_INTERVAL = 5;
constexpr double UPLOAD_IDLE_INTERVAL = 120;
constexpr double CB_TIMEOUT = 60;

WebRequest SendRecords(const std::string& records) {
  WebRequest upload = WebRequest::Post(LogManager::CB_URL(), "[" + records + "]");
  upload.SetTimeout(CB_TIMEOUT);
  upload.Send();
  return upload;
}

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
  constexpr int64_t kMostBytes = 4 << 20;
  const std::optional<std::string> content = GuardedFiles::LoadKeptLog(path, kMostBytes);
  if (!content) return {};
  std::string records = WholeRecords(*content);
  if (records.empty()) GuardedFiles::DeleteFile(path);
  return records;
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
    const bool isEmpty = queue.waiting.empty() && queue.failed.empty();
    if (queue.batchesOnTheirWay >= kMostBatches || isEmpty || !Collectors::MaySend(CB_URL())) continue;
    StartRoutine(SendImmediate(TakeBatch()));
  }
}

BehaviourBatch LogManager::TakeBatch() {
  BehaviourQueue& queue = BehaviourQueue::Get();
  BehaviourBatch batch;
  if (queue.failed.empty()) {
    while (batch.records.size() < IMMEDIATE_SEND_COUNT && !queue.waiting.empty())
      batch.records.push_back(queue.waiting.Take());
  } else {
    batch = std::move(queue.failed.back());
    queue.failed.pop_back();
  }
  return batch;
}

Routine LogManager::SendImmediate(BehaviourBatch batch) {
  // A slot for a batch in flight, released however the routine ends: a restart may stop it.
  struct Place {
    Place() { ++BehaviourQueue::Get().batchesOnTheirWay; }
    ~Place() { --BehaviourQueue::Get().batchesOnTheirWay; }
  } const place;
  const std::string text = Engine::Join(batch.records, ",");
  const WebRequest upload = SendRecords(text);
  co_await upload;
  BehaviourQueue& queue = BehaviourQueue::Get();
  const Outcome outcome = Collectors::NoteEnd(CB_URL(), upload);
  if (outcome == Outcome::Missed) queue.waiting.PutBack(std::move(batch.records));
  if (outcome == Outcome::Taken) {
    Debuger::Log("upload cblog suc:[" + text + "]");
    const size_t lost = queue.waiting.TakeLostCount();
    if (lost > 0)
      Engine::Log::Warning(std::to_string(lost) + " behaviour records were dropped, the oldest that waited.");
  }
  if (outcome != Outcome::Failed) co_return;
  if (++batch.failures < Collectors::kMostFailures) {
    queue.failed.push_back(std::move(batch));
  } else {
    Engine::Log::Warning(std::to_string(batch.records.size()) +
                         " behaviour records were dropped, at which their collector fails: " + upload.ErrorText());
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
        const double begin = Engine::Clock::AwakeTime();
        const WebRequest upload = SendRecords(records);
        co_await upload;
        EndUpload(path, Collectors::NoteEnd(CB_URL(), upload));
        if (Engine::Clock::AwakeTime() - begin >= CB_TIMEOUT) pause = UPLOAD_IDLE_INTERVAL;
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
void LogManager::EndUpload(const std::string& path, Outcome outcome) {
  if (path != m_refusedFile) m_refusals = m_failures = 0;
  m_refusedFile = path;
  if (outcome == Outcome::Refused) ++m_refusals;
  if (outcome == Outcome::Failed) ++m_failures;
  const bool isHopeless = m_refusals == kMostRefusals || m_failures == Collectors::kMostFailures;
  if (outcome == Outcome::Taken) Debuger::Log("upload log file: " + path);
  if (isHopeless)
    Engine::Log::Warning("The collector can't take this file of behaviour records, so it is dropped: " + path);
  if (isHopeless || outcome == Outcome::Taken) GuardedFiles::DeleteFile(path);
}
