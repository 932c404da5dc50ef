#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/graphs/CompositeTask.h"
#include "story/guides/PlotRecords.h"

// The tasks of a guide's tree. Records are shared, so that a script may keep one after its tree is destroyed.
namespace BTGuide {

using ConditionCheck = Engine::Callback<bool(std::shared_ptr<Plot::Condition>)>;

// The steps of one guide, in order. Its fields are for the scripts.
class GuideOpera final : public Engine::SequenceTask {
 public:
  // The guide is only done when all its steps are.
  bool IsAtomic = true;
  // How strictly the player is kept to the guide, as the scripts have it.
  int32_t ForceType = 1;
  // Seconds before the first step.
  float BeginWaitTime = 0;
  std::string SyncCmd;  // a field that requests to the server carry while the guide runs
  // What the scripts do before the first step.
  int32_t StartOperationType = 1;
  // The steps are reported to the server.
  bool NeedCBLog = false;

  static void Describe(Engine::TypeInfo<GuideOpera>& type);
};

// Runs its first child when the condition holds, else its second. The scripts are asked again after the child has run.
class PlotCondition final : public Engine::CompositeTask {
 public:
  // What is asked.
  std::shared_ptr<Plot::Condition> Condition = std::make_shared<Plot::Condition>();

  // Asked with the condition whether it holds, for all guides.
  static ConditionCheck OnCheck();
  static void SetOnCheck(ConditionCheck check);

  bool CanExecute() override;
  int32_t CurrentChildIndex() const override { return _executeChildIndex; }
  void OnChildExecuted(Engine::TaskStatus) override { _isFinished = true; }
  int32_t MaxChildren() const override { return 2; }
  void OnEnd() override;

  static void Describe(Engine::TypeInfo<PlotCondition>& type);

 private:
  int32_t _executeChildIndex = 0;
  bool _isFinished = false;
};

// Ends a branch as a success.
class Success final : public Engine::ActionTask {
 public:
  Engine::TaskStatus OnUpdate() override { return Engine::TaskStatus::Success; }

  static void Describe(Engine::TypeInfo<Success>& type);
};

// Ends a branch as failed.
class Failure final : public Engine::ActionTask {
 public:
  Engine::TaskStatus OnUpdate() override { return Engine::TaskStatus::Failure; }

  static void Describe(Engine::TypeInfo<Failure>& type);
};

// A tap on a highlighted control.
class PlotClick final : public Plot {
 public:
  // The control is tapped by itself.
  bool AutoClick = false;
  // The control, and how it is highlighted.
  std::shared_ptr<Plot::Focus> Focus = std::make_shared<Plot::Focus>();
  bool NeedFinishMessage = false;  // after the tap, the message with this tag must report success
  // The message whose success ends the step.
  std::string MessageTag;

  bool EnableNeedFinishMessage() const { return Focus && Focus->HasTarget(); }
  bool EnableMessageTag() const { return EnableNeedFinishMessage() && NeedFinishMessage; }

  static void Describe(Engine::TypeInfo<PlotClick>& type);
};

// Lets a character say something.
class PlotDialog final : public Plot {
 public:
  // What is said.
  std::shared_ptr<Plot::Dialog> Dialog = std::make_shared<Plot::Dialog>();

  static void Describe(Engine::TypeInfo<PlotDialog>& type);
};

// Lets a character say something about a highlighted control.
class PlotDialogFocus final : public Plot {
 public:
  // What is said.
  std::shared_ptr<Plot::Dialog> Dialog = std::make_shared<Plot::Dialog>();
  // The control, and how it is highlighted.
  std::shared_ptr<Plot::Focus> Focus = std::make_shared<Plot::Focus>();

  static void Describe(Engine::TypeInfo<PlotDialogFocus>& type);
};

// Highlights until a message arrives.
class PlotMessageFocus final : public Plot {
 public:
  // The control, and how it is highlighted.
  std::shared_ptr<Plot::Focus> Focus = std::make_shared<Plot::Focus>();
  // The message that ends the step.
  std::shared_ptr<Plot::MessageHead> MessageHead = std::make_shared<Plot::MessageHead>();

  static void Describe(Engine::TypeInfo<PlotMessageFocus>& type);
};

// Broadcasts a message.
class PlotNotifyMessage final : public Plot {
 public:
  int32_t FinishType = 1;  // PlotFinishType
  // The message that is sent.
  std::shared_ptr<Plot::Message> Message = std::make_shared<Plot::Message>();

  static void Describe(Engine::TypeInfo<PlotNotifyMessage>& type);
};

// Waits for a message.
class PlotWaitMessage final : public Plot {
 public:
  // The screen is dark meanwhile, and takes no taps.
  bool NeedBlackMask = true;
  // The message that ends the step.
  std::shared_ptr<Plot::MessageHead> MessageHead = std::make_shared<Plot::MessageHead>();

  static void Describe(Engine::TypeInfo<PlotWaitMessage>& type);
};

}  // namespace BTGuide
