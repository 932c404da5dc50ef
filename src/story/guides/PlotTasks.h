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
  bool IsAtomic = true;
  int32_t ForceType = 1;
  float BeginWaitTime = 0;
  std::string SyncCmd;  // a field that requests to the server carry while the guide runs
  int32_t StartOperationType = 1;
  bool NeedCBLog = false;

  static void Describe(Engine::TypeInfo<GuideOpera>& type);
};

// Runs its first child when the condition holds, else its second. The scripts are asked again after the child has run.
class PlotCondition final : public Engine::CompositeTask {
 public:
  std::shared_ptr<Plot::Condition> Condition = std::make_shared<Plot::Condition>();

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

// These two end a branch with a fixed result.
class Success final : public Engine::ActionTask {
 public:
  Engine::TaskStatus OnUpdate() override { return Engine::TaskStatus::Success; }

  static void Describe(Engine::TypeInfo<Success>& type);
};

class Failure final : public Engine::ActionTask {
 public:
  Engine::TaskStatus OnUpdate() override { return Engine::TaskStatus::Failure; }

  static void Describe(Engine::TypeInfo<Failure>& type);
};

// A tap on a highlighted control.
class PlotClick final : public Plot {
 public:
  bool AutoClick = false;
  std::shared_ptr<Plot::Focus> Focus = std::make_shared<Plot::Focus>();
  bool NeedFinishMessage = false;  // after the tap, the message with this tag must report success
  std::string MessageTag;

  bool EnableNeedFinishMessage() const { return Focus && Focus->HasTarget(); }
  bool EnableMessageTag() const { return EnableNeedFinishMessage() && NeedFinishMessage; }

  static void Describe(Engine::TypeInfo<PlotClick>& type);
};

class PlotDialog final : public Plot {
 public:
  std::shared_ptr<Plot::Dialog> Dialog = std::make_shared<Plot::Dialog>();

  static void Describe(Engine::TypeInfo<PlotDialog>& type);
};

class PlotDialogFocus final : public Plot {
 public:
  std::shared_ptr<Plot::Dialog> Dialog = std::make_shared<Plot::Dialog>();
  std::shared_ptr<Plot::Focus> Focus = std::make_shared<Plot::Focus>();

  static void Describe(Engine::TypeInfo<PlotDialogFocus>& type);
};

// Highlights until a message arrives.
class PlotMessageFocus final : public Plot {
 public:
  std::shared_ptr<Plot::Focus> Focus = std::make_shared<Plot::Focus>();
  std::shared_ptr<Plot::MessageHead> MessageHead = std::make_shared<Plot::MessageHead>();

  static void Describe(Engine::TypeInfo<PlotMessageFocus>& type);
};

// Broadcasts a message.
class PlotNotifyMessage final : public Plot {
 public:
  int32_t FinishType = 1;  // PlotFinishType
  std::shared_ptr<Plot::Message> Message = std::make_shared<Plot::Message>();

  static void Describe(Engine::TypeInfo<PlotNotifyMessage>& type);
};

class PlotWaitMessage final : public Plot {
 public:
  bool NeedBlackMask = true;
  std::shared_ptr<Plot::MessageHead> MessageHead = std::make_shared<Plot::MessageHead>();

  static void Describe(Engine::TypeInfo<PlotWaitMessage>& type);
};

}  // namespace BTGuide
