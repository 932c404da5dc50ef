/*
 * Carries short measurements from memory through files to the server. Any thread may add an entry
 * to one shared text under a mutex; each frame the manager samples the frame rate, appends the
 * waiting text to a temporary file when it is due, and looks for a finished file to send. A file
 * is finished by moving it to its final name once it has its entries, and just finished files are
 * sent, one at a time. A file is deleted after the server's success answer, while a failure or a
 * timeout leaves it for another try.
 */
#include "telemetry/MonitorLogManager.h"

#include <algorithm>
#include <cmath>
#include <mutex>

#include "core/account/ServerState.h"
#include "core/clocks/TimerManager.h"
#include "core/files/GuardedFiles.h"
#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "telemetry/ServerLog.h"
#include "telemetry/SpoolFolder.h"

using Engine::Files;

namespace {

constexpr int32_t MAX_LOG_COUNT = 100;  // entries in a file
constexpr size_t MAX_FILE_COUNT = 100;
constexpr int64_t kMostFileBytes = 256 << 10;  // the main thread sends a file, and most have 5 KB
constexpr float SEND_LOG_INTERVAL = 3;
constexpr float SAVE_LOG_INTERVAL = 5;
constexpr float FPS_CHECK_INTERVAL = 1;
constexpr int32_t LOG_REQUEST_TIMEOUT_INTERVAL = 20;
constexpr size_t kMostBytesWaiting = 1 << 20;  // while they cannot be written

constexpr SpoolFolder kFiles("monitor_log", ".tmp");

// What any thread may add to.
struct Entries {
  std::recursive_mutex mutex;  // the handler of a full disk may add an entry
  std::string text;            // not written yet
  int32_t count = 0;           // in the current file, unwritten ones included
};

Entries& GetEntries() {
  static Entries entries;
  return entries;
}

struct State {
  Engine::Ref<MonitorLogManager> manager;
  bool isQuitting = false;
};

}  // namespace

// Takes over a node of this name if the scene has one, and otherwise makes it. Once quitting has
// begun no new manager is made, so a late caller gets null if there is none.
MonitorLogManager* MonitorLogManager::Instance() {
  State& state = Engine::FreshState<State>();
  if (!state.manager && !state.isQuitting) {
    Engine::Node* node = Engine::Scene::Find("MonitorLogManager");
    if (!node) node = Engine::Node::Make("MonitorLogManager");
    Engine::Scene::KeepThroughScenes(*node);
    state.manager = node->Add<MonitorLogManager>();
    // Runs before the new manager has a file of its own, so what gets finished here are leftovers
    // of earlier ones.
    CheckExistsTempLogFiles();
  }
  return state.manager;
}

void MonitorLogManager::OnFrame() {
  const float seconds = Engine::Clock::Delta();
  CheckFPS(seconds);
  CheckSaveLog(seconds);
  CheckSavedLog(seconds);
}

// The next one begins a file of its own.
void MonitorLogManager::OnDestroyed() {
  // Writes what still waits. The text and the count are then cleared even if that failed, so that
  // the next manager's file starts with its own header.
  SaveLog();
  Entries& entries = GetEntries();
  std::lock_guard lock(entries.mutex);
  entries.text.clear();
  entries.count = 0;
}

void MonitorLogManager::OnQuitting() {
  Engine::FreshState<State>().isQuitting = true;
}

// ---- Entries ----

void MonitorLogManager::Log(MonitorLogType kind, const std::vector<Engine::Value>& values) {
  RecordLog(kind, values);
}

// Builds the kind's number in brackets and then the values with bars between them: kind 103 with 5
// and 7 gives "[103]5|7". Two such entries in a new file read "[PERF_TRACK][103]5|7;[103]5|7".
void MonitorLogManager::RecordLog(MonitorLogType kind, std::span<const Engine::Value> values) {
  if (values.empty()) return;
  std::string entry = "[" + std::to_string(static_cast<int32_t>(kind)) + "]";
  for (size_t i = 0; i < values.size(); ++i) entry += (i > 0 ? "|" : "") + values[i].Text();

  Entries& entries = GetEntries();
  std::lock_guard lock(entries.mutex);
  // While the disk refuses the text, it stops growing at 1 MB; further entries are dropped and not
  // counted.
  if (entries.text.size() + entry.size() > kMostBytesWaiting) return;
  // The count decides about the header, not the text: the text is emptied after each save while
  // the file goes on, so a later batch has to begin with a semicolon.
  entries.text += (entries.count == 0 ? "[PERF_TRACK]" : ";") + entry;
  ++entries.count;
}

void MonitorLogManager::CheckFPS(float seconds) {
  const int32_t frame = Engine::Clock::FrameNumber();
  // The negative start value marks the first call, from whose frame the first sample counts.
  if (m_last_frame_count < 0) m_last_frame_count = frame;
  m_frame_cost = std::max(m_frame_cost, seconds);
  m_fps_check_time += seconds;
  if (m_fps_check_time < FPS_CHECK_INTERVAL) return;

  // Divides by the time that really passed, which is at least a second here: 60 frames in 1.008
  // seconds give "59.5".
  const float rate = static_cast<float>(frame - m_last_frame_count) / m_fps_check_time;
  const Engine::Value values[] = {TimerManager::UnixTime(), TimerManager::GameTime(), Engine::FormatNumber(rate, "0.#"),
                                  Engine::ToInteger(m_frame_cost * 1000)};
  RecordLog(MonitorLogType::FPS, values);
  m_last_frame_count = frame;
  m_frame_cost = m_fps_check_time = 0;
}

// ---- Files ----

void MonitorLogManager::CheckSaveLog(float seconds) {
  m_log_save_time += seconds;
  // A full file is finished at once, but the player isn't told of a full disk in every frame.
  const auto isFull = [this] {
    std::lock_guard lock(GetEntries().mutex);
    // After a failed save the short cut for full files is off, and the next try waits for the
    // usual five seconds.
    return GetEntries().count >= MAX_LOG_COUNT && !m_hasSaveFailed;
  };
  if (m_log_save_time < SAVE_LOG_INTERVAL && !isFull()) return;
  SaveLog();
  m_log_save_time = 0;
}

void MonitorLogManager::SaveLog() {
  Entries& entries = GetEntries();
  // Held through the write as well, so that an entry from another thread cannot slip in between
  // writing and clearing and be lost.
  std::lock_guard lock(entries.mutex);
  if (entries.text.empty()) return;
  GuardedFiles::CreateDirectory(kFiles.Path());
  if (m_cur_logfile_name.empty()) m_cur_logfile_name = GetTmpLogFileName();
  // On failure the text and the file's name are kept, and the next save tries the same text again.
  m_hasSaveFailed = GuardedFiles::AppendFileSameLine(m_cur_logfile_name, entries.text) != 0;
  if (m_hasSaveFailed) return;
  entries.text.clear();
  // A file may exceed the limit a little: with 98 entries in it and 5 waiting, all 103 go into the
  // same file before it is finished.
  if (entries.count < MAX_LOG_COUNT) return;
  FinishTmpLogFile(m_cur_logfile_name);
  m_cur_logfile_name = GetTmpLogFileName();
  // Zero makes the next entry open the new file with the header.
  entries.count = 0;
}

std::string MonitorLogManager::GetTmpLogFileName(int64_t time) {
  return kFiles.NameNew(time);
}

// Does nothing when the file is gone or the finished name is taken, so a finished file is not
// overwritten.
void MonitorLogManager::FinishTmpLogFile(const std::string& path) {
  const std::string finished = kFiles.FinishedPath(path);
  if (!Files::Exists(path) || Files::Exists(finished)) return;
  GuardedFiles::FileAction([&] { Files::Move(path, finished); });
}

// Leftover files are finished however few entries they have, so that they can be sent, too.
void MonitorLogManager::CheckExistsTempLogFiles() {
  if (!kFiles.Exists()) return;
  GuardedFiles::FileAction([] {
    for (const std::string& path : kFiles.Unfinished()) FinishTmpLogFile(path);
  });
}

void MonitorLogManager::DeleteOldLogs(const std::vector<std::string>& files) {
  // Deletes from the front, so the list must have the oldest first. Of 103 files those at 0, 1 and
  // 2 go. The sum on the left avoids a subtraction that would wrap around with fewer than 100
  // files.
  for (size_t i = 0; i + MAX_FILE_COUNT < files.size(); ++i) Files::Delete(files[i]);
}

// ---- Sending ----

void MonitorLogManager::CheckSavedLog(float seconds) {
  m_log_send_time += seconds;
  if (m_log_send_time < SEND_LOG_INTERVAL) return;
  if (m_is_sending_log) {
    // Looked at every three seconds, so a request may stay open somewhat longer than its twenty.
    // Its path is then forgotten, the file stays, and the timeout counts as a failure.
    if (Engine::Clock::AwakeTime() >= m_log_request_time_out_time) {
      m_is_sending_log = false;
      m_sending_log_dict.Clear();
      NoteFailure();
    }
  } else if (kFiles.Exists()) {
    std::vector<std::string> files;
    const int32_t status = GuardedFiles::FileAction([&] {
      files = kFiles.Finished();
      if (files.size() <= MAX_FILE_COUNT) return;
      DeleteOldLogs(files);
      // Listed again, so that the first name belongs to a file that is still there.
      files = kFiles.Finished();
    });
    if (status != 0) return;  // the next frame looks again
    const bool maySend = ServerState::Current().LoginOver() && ServerLog::Current().IsConnected() &&
                         Engine::Clock::AwakeTime() >= m_nextSendTime;
    if (maySend && !files.empty()) SendMonitorLogRequest(files.front());
  }
  m_log_send_time = 0;
}

void MonitorLogManager::SendMonitorLogRequest(const std::string& path) {
  if (m_is_sending_log) return;
  const std::optional<std::string> content = GuardedFiles::LoadKeptLog(path, kMostFileBytes);
  if (!content) return;
  // An empty file has nothing to send and would otherwise stay at the front and hold up those
  // behind it.
  if (content->empty()) {
    GuardedFiles::DeleteFile(path);
    return;
  }
  // The answer may come before the call returns, when the request is refused.
  m_is_sending_log = true;
  m_log_request_time_out_time = Engine::Clock::AwakeTime() + LOG_REQUEST_TIMEOUT_INTERVAL;
  const int32_t request = ServerLog::Current().Send(*content, 0, {this, &MonitorLogManager::OnSendLogSucc},
                                                    {this, &MonitorLogManager::OnSendLogFail});
  // If the answer has already come, the flag is down again; storing the path now would leave an
  // entry that nobody removes.
  if (m_is_sending_log) m_sending_log_dict.Set(request, path);
}

void MonitorLogManager::OnSendLogSucc(int32_t request) {
  // The file has to be deleted before EndRequest, which removes the path that this pointer refers
  // to.
  if (const std::string* path = m_sending_log_dict.Find(request)) GuardedFiles::DeleteFile(*path);
  EndRequest(request);
  m_failures = 0;
  m_nextSendTime = 0;
}

// The file stays for the next time.
void MonitorLogManager::OnSendLogFail(int32_t request) {
  EndRequest(request);
  NoteFailure();
}

void MonitorLogManager::EndRequest(int32_t request) {
  m_is_sending_log = false;
  m_sending_log_dict.Remove(request);
}

// The next two tries follow as usual, and later ones after ever longer pauses.
void MonitorLogManager::NoteFailure() {
  constexpr double kLongestPause = 300;
  if (++m_failures <= 2) return;
  // The third failure in a row gives 3 * 2 = 6 seconds, the fourth 12, the eighth 192; from the
  // ninth on the limit of 300 holds. The cap on the exponent keeps the power small however long
  // the failures go on.
  const double pause = SEND_LOG_INTERVAL * std::exp2(std::min(m_failures - 2, 10));
  m_nextSendTime = Engine::Clock::AwakeTime() + std::min(pause, kLongestPause);
}
