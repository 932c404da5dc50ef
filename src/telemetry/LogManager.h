#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/Files.h"
#include "engine/scene/Routine.h"
#include "engine/values/TypeInfoFwd.h"
#include "telemetry/Collectors.h"

namespace Engine {
class Node;
class TextBuilder;
}  // namespace Engine

struct BehaviourBatch;

// The kinds of behaviour records.
enum class CB_LOG_TYPE : int32_t { OTHER, LOADING, NEW_USER, IAP, ERROR, APPLE_AD, SDK };
// The kinds of lines that AddDebugLog keeps.
enum class LOG_TYPE : int32_t { DEBUG, CB, TYPE_COUNT };

// The processes whose steps CBLogProcess reports.
enum class SDK_LOG_PROCESS : int32_t {
  IAP_INIT = 1,
  IAP_PURCHASE = 2,
  IAP_REISSUE = 3,
  FACEBOOK_INIT = 4,
  FIREBASE_INIT = 5,
  MAXSDK_INIT = 6,
  LOADING = 7,
};

// Tells the collector of behaviour records what the client and its player do.
//
// Immediate records wait in a queue that is sent in batches at the end of a frame. A batch that the collector refuses
// is lost; one that did not reach it, or came while it was overloaded, waits on. The others count only after the
// login. They are written to files of a hundred, which survive the program's end and go out one by one. It also keeps
// the latest lines that the scripts want to read again.
//
//   LogManager::CBLog(CB_LOG_TYPE::LOADING, "step 3", "", true);
class LogManager : public Engine::Component {
 public:
  // All records go out like immediate ones.
  static inline bool ForceSendImmediately = false;
  // The node of the instance.
  static inline Engine::Ref<Engine::Node> m_manager;

  // The component that does the work, on a node of its own; null once the program ends.
  static LogManager* Instance();
  // The program calls it.
  static void Init() { ForceSendImmediately = false; }
  static void UnInit() {}

  // `parameters` is a JSON object whose members go into the record.
  static void CBLog(CB_LOG_TYPE kind, std::string_view content, std::string_view parameters = {},
                    bool isImmediate = false, bool isDeviceIdOnly = false);
  // Reports an event to the collector: its kind, a text, and a JSON object with more members. With `isImmediate` it
  // doesn't wait for others; without, it is lost before the login.
  static void CBLog(std::string_view kind, std::string_view content, std::string_view parameters = {},
                    bool isImmediate = false, bool isDeviceIdOnly = false);
  // From any thread. The step that was reached when `success` is 1, else the reason of the failure.
  static void CBLogProcess(int32_t process, int32_t success, int32_t step);

  // The collector's URL, which is fixed by the first use.
  static std::string& CB_URL();

  // The steps of CBLog.
  void AddCBLog(LOG_TYPE type, std::string_view kind, std::string_view content, std::string_view parameters,
                bool isImmediate, bool isDeviceIdOnly);
  // The record as it would be sent: enciphered, in a JSON envelope. Sends nothing.
  std::string GenCBLogString(std::string_view kind, std::string_view content, std::string_view parameters,
                             bool isDeviceIdOnly);
  void InitCbLogCommonData(Engine::TextBuilder& record, bool isDeviceIdOnly);
  // Appends a record to the present file. Does nothing until AddCBLog has saved one.
  void SaveLog(std::string_view envelope);
  // The path for a new file of records, named by that local time in ticks; -1 is now.
  std::string GetTmpLogFileName(int64_t time = -1) const;
  // Closes a file of records, so that it is sent.
  void FinishTmpLogFile(const std::string& path);

  // Sends the files of records, one after another. It runs for as long as the component.
  Engine::Routine Sender();
  // Sends what must not wait. It runs for as long as the component.
  Engine::Routine ImmediateSender();
  Engine::Routine SendImmediate(BehaviourBatch batch);

  // The line that AddDebugLog keeps for this text, with the type and the time.
  std::string GenLogString(int32_t type, std::string_view content) const;
  // Keeps a line for GetAllLog.
  void AddDebugLog(int32_t type, std::string_view content);
  // The latest lines that AddDebugLog was given.
  const std::string& GetAllLog() const { return m_record_cache; }
  // Has no effect.
  static void DebugLog(std::string_view) {}
  // Has no effect.
  static void LocalLog(std::string_view) {}

  // Has no effect.
  static void AddBuglyAgentTraceBack() {}
  // Has no effect.
  static void RemoveBuglyAgentTraceBack() {}
  // The text with the scripts' present traceback behind it. Nothing is sent.
  static std::string HandleBuglyTraceback(const std::string& text);

  void OnQuitting() override;

  static void Describe(Engine::TypeInfo<LogManager>& type);

 private:
  void AddSaveLog(std::string_view line);
  static BehaviourBatch TakeBatch();
  std::string ChooseUpload();
  void EndUpload(const std::string& path, Collectors::Outcome outcome);

  std::string m_record_cache;

  int32_t m_log_count = 0;  // records in the file that is being written
  std::string m_cur_logfile_name;
  std::unique_ptr<Engine::FileWriter> m_writer;

  std::string m_refusedFile;  // the file that the collector has refused or failed at, and how many times
  int32_t m_refusals = 0, m_failures = 0;
};
