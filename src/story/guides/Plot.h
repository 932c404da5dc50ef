#pragma once

#include <cstdint>
#include <string>

#include "engine/graphs/TreeTask.h"
#include "engine/values/Callback.h"

namespace BTGuide {

// A step of a guide. It only describes what is to be done: when it starts the scripts get its id, read its fields,
// carry it out on the game's screens and call FinishPlot. Until then it is running.
class Plot : public Engine::ActionTask {
 public:
  using StepCallback = Engine::Callback<void(int32_t id)>;

  // The records of the steps (PlotRecords.h).
  struct Condition;
  struct Dialog;
  struct Focus;
  struct KeyValuePair;
  struct Message;
  struct MessageBody;
  struct MessageHead;

  // Seconds that the scripts wait before they begin the step.
  float PreWaitTime = 0.1f;
  // A text for the scripts.
  std::string Params;
  int32_t PlotForceType = 100;  // 100 keeps the guide's

  // Called with a step's number when it begins and when it ends, for all guides. The scripts carry the step out and
  // call its FinishPlot.
  static void SetEvent(StepCallback onStart, StepCallback onEnd);
  // Ends the step, well or not.
  void FinishPlot(bool success);
  Engine::TaskStatus ExecutionStatus() const { return m_status; }  // of the last update; Inactive once it has ended
  std::string ToString() const;

  void OnStart() override;
  Engine::TaskStatus OnUpdate() override;
  void OnEnd() override;

  static void Describe(Engine::TypeInfo<Plot>& type);

 private:
  bool _finished = false, _succeeded = false;
  Engine::TaskStatus m_status = Engine::TaskStatus::Inactive;
};

}  // namespace BTGuide
