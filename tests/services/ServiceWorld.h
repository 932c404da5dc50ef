#pragma once

#include <optional>
#include <string>
#include <vector>

#include "services/ServicePorts.h"
#include "support/GameWorld.h"
#include "support/ScopedPort.h"
#include "telemetry/ServerLog.h"

// A game world with the managers' node, which keeps what the services write to the operation log and the behaviour log.
// No outside service answers unless the test says how. Scripts note things with `note(...)`.
class ServiceWorld : public GameWorld, ServerLog {
 public:
  // With a folder, that is the data folder: it can outlive the world, like the files of a game that was killed.
  explicit ServiceWorld(const std::string& dataFolder = "");

  void StepFor(double seconds, double frame = 0.25) { Step(static_cast<int>(seconds / frame + 0.5), frame); }
  std::vector<std::string> TakeNotes();

  static std::vector<std::string> BehaviourRecords();
  // The records of one process as "200" for a step and "failed 7" for a failure.
  static std::vector<std::string> StepsOf(int32_t process);
  // Starts the datagram sender, which writes each datagram to the console too, and a crash service that keeps its
  // reports.
  void StartReporting();
  std::string EverythingLogged() const;  // console, operation log, behaviour records, datagrams and crash reports

  std::vector<std::string> operationLog, crashReports;

 private:
  int32_t Send(std::string_view content, int32_t, const Answer&, const Answer&) override;

  ScopedPort<ServerLog> m_plug{this};
  std::optional<Plugged<Services::CrashPort>> m_crashPort;
};
