#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "net/selection/NetSelectionRecords.h"
#include "net/transport/Socket.h"

namespace MV::NetSelection {

// Measures how fast each endpoint answers, one after the other, and ranks them. That takes long: there is a
// pause after each attempt, because the servers shall not be flooded.
//
// The thread works on copies and posts its results to the main thread, which ends the pass with the program or its
// restart. The results of an ended pass are dropped.
class MeasuringPass : public std::enable_shared_from_this<MeasuringPass> {
 public:
  explicit MeasuringPass(ThreadParameter parameter);

  void Start();
  void Run();  // what the thread does
  void End();

 private:
  void Post(std::function<void()> work);
  void Finish(const std::exception_ptr& failure);

  void Measure(const NetSelectionResult& endPoint);
  // None when it takes too long.
  std::vector<HostAddress> Resolve(const std::string& host) const;
  // Adds the attempt's times. False when it failed.
  bool Attempt(const HostAddress& address, NetSelectionResult& measured);
  bool Ping();

  const ThreadParameter m_parameter;
  const std::vector<uint8_t> m_ping;
  Socket m_socket;
  bool m_isOver = false;  // the main thread's
};

}  // namespace MV::NetSelection
