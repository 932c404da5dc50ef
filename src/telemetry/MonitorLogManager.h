#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Value;
}  // namespace Engine

// What an entry measures.
enum class MonitorLogType : int32_t { NetRspSpd = 100, ConnectErr, ReqTimedOut, FPS, NetTrack };

// Short entries on how fast the game and its connection are: "[103]1700000000|1700000000|59.5|21".
//
// They are gathered in memory and written to files of about a hundred every few seconds. After the login the game
// server gets one finished file at a time; it is deleted when the server has it. The frame rate is noted here, once a
// second.
class MonitorLogManager : public Engine::Component {
 public:
  static MonitorLogManager* Instance();  // null once the program ends
  void Init() {}

  void Log(MonitorLogType kind, const std::vector<Engine::Value>& values);
  // From any thread. Does nothing without values.
  static void RecordLog(MonitorLogType kind, std::span<const Engine::Value> values);

  // The steps of a frame; each gets the game's time that has passed.
  void CheckFPS(float seconds);
  void CheckSaveLog(float seconds);
  void CheckSavedLog(float seconds);

  void SaveLog();
  static std::string GetTmpLogFileName(int64_t time = -1);
  static void FinishTmpLogFile(const std::string& path);
  static void CheckExistsTempLogFiles();
  static void DeleteOldLogs(const std::vector<std::string>& files);
  void SendMonitorLogRequest(const std::string& path);
  void OnSendLogSucc(int32_t request);
  void OnSendLogFail(int32_t request);

  void OnFrame() override;
  void OnDestroyed() override;
  void OnQuitting() override;

  static void Describe(Engine::TypeInfo<MonitorLogManager>& type);

 private:
  void EndRequest(int32_t request);
  void NoteFailure();

  std::string m_cur_logfile_name;
  float m_log_save_time = 0;
  bool m_hasSaveFailed = false;

  float m_fps_check_time = 0;  // of the sample
  float m_frame_cost = 0;      // the longest frame in it
  int32_t m_last_frame_count = -1;

  Engine::Dictionary<int32_t, std::string> m_sending_log_dict;  // files by request
  bool m_is_sending_log = false;
  float m_log_send_time = 0;
  double m_log_request_time_out_time = 0;  // in awake time, like the next one
  double m_nextSendTime = 0;
  int32_t m_failures = 0;  // in a row
};
