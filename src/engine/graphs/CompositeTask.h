#pragma once

#include <limits>
#include <vector>

#include "engine/graphs/TreeTask.h"

namespace Engine {

// A task that runs others, one after the other. Before each child it is asked whether it can go on and with which; then
// it is told how the child ended, Inactive for one that was skipped. A child that is still running is resumed with
// the next tick, without asking again. Once the results decide, no further child runs.
//
// By itself it runs all children and ends like the last one; with Success when there was none to run.
class CompositeTask : public TreeTask {
 public:
  static void Describe(TypeInfo<CompositeTask>& type);

  // Whether a further child may be started.
  virtual bool CanExecute() { return !IsDecided() && CurrentChildIndex() < ChildCount(); }
  // The child that runs or, while none does, the one that is started next; from 0.
  virtual int32_t CurrentChildIndex() const { return m_next; }
  // A child has ended, with that status.
  virtual void OnChildExecuted(TaskStatus /*status*/) { ++m_next; }
  // Lets a derived class replace the final status.
  virtual TaskStatus OverrideStatus(TaskStatus status) { return status; }
  // How many children it may have.
  virtual int32_t MaxChildren() const { return std::numeric_limits<int32_t>::max(); }

  // A destroyed child reads null; the indices of the others stay.
  const std::vector<Ref<TreeTask>>& Children() const { return m_children; }
  int32_t ChildCount() const { return static_cast<int32_t>(m_children.size()); }

 protected:
  // A child that ends with `decisive` ends the composite with the same status.
  explicit CompositeTask(TaskStatus decisive = TaskStatus::Inactive) : m_decisive(decisive) {}
  void AtDestruction() override;

 private:
  friend class BehaviourTree;
  static constexpr int32_t kNone = -1;

  bool IsDecided() const { return m_result != TaskStatus::Inactive && m_result == m_decisive; }
  bool ChooseChild();
  TaskStatus Result() const;
  void Prepare() override;
  TaskStatus Continue() override;
  void EndChildren() override;

  const TaskStatus m_decisive;
  std::vector<Ref<TreeTask>> m_children;
  int32_t m_next = 0;
  int32_t m_running = kNone;
  TaskStatus m_result = TaskStatus::Inactive;  // of the last child that ran
};

// Runs its children until one succeeds. Fails when none does.
class SelectorTask : public CompositeTask {
 public:
  static void Describe(TypeInfo<SelectorTask>& type);
  SelectorTask() : CompositeTask(TaskStatus::Success) {}
};

// Runs its children until one fails. Succeeds when none does.
class SequenceTask : public CompositeTask {
 public:
  static void Describe(TypeInfo<SequenceTask>& type);
  SequenceTask() : CompositeTask(TaskStatus::Failure) {}
};

}  // namespace Engine
