#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

// Tells the server now and then that the game is still there. Like every request it waits for an answer, so a
// connection that has died silently is noticed.
class NetSocketHeartbeat {
 public:
  static constexpr float kNever = -2147483648.0f;

  virtual ~NetSocketHeartbeat() = default;
  // Seconds between two heartbeats. None is sent until `CanSend` is set again.
  void Init(float interval);
  // Counts the interval from that real time on.
  void UpdateLastSendTime(float time) { m_last_send_time = time; }
  // Queues a heartbeat when it is due at that real time.
  virtual void CheckSendHeartBeat(float time);

  // No heartbeat is sent before. The program sets it when the first login is answered; a script that connects by itself
  // later has to set it.
  bool CanSend = false;

  static void Describe(Engine::TypeInfo<NetSocketHeartbeat>& type);

 protected:
  void Check(float time, const char* command, int32_t service, int32_t requestType);

 private:
  float m_interval = 40;  // seconds
  float m_last_send_time = kNever;
};

// The heartbeat of a second connection for pushes. The program makes none: pushes come on the main one.
class NetSocketPushHeartbeat : public NetSocketHeartbeat {
 public:
  void CheckSendHeartBeat(float time) override;

  static void Describe(Engine::TypeInfo<NetSocketPushHeartbeat>& type);
};
