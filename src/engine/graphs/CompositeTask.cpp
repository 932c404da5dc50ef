/*
 * Runs the children of a composite one after another within a tick, until one is still running,
 * the results decide or no child may start. Between ticks m_running keeps the index of the child
 * to resume, and m_result keeps the last status that was not Inactive. Hooks may end the composite
 * at any point, so IsRunning is checked again after they have run.
 */
#include "engine/graphs/CompositeTask.h"

#include "engine/device/Guarded.h"
#include "engine/scene/Scene.h"

namespace Engine {

void CompositeTask::Prepare() {
  m_next = 0;
  m_running = kNone;
  m_result = TaskStatus::Inactive;
}

bool CompositeTask::ChooseChild() {
  if (IsDecided() || CurrentChildIndex() >= ChildCount()) return false;
  if (!Guarded(false, [&] { return CanExecute(); })) return false;
  // CanExecute may have moved the index, so it is read and checked again before it is used to
  // reach a child.
  const int32_t index = CurrentChildIndex();
  if (index < 0 || index >= ChildCount()) return false;
  m_running = index;
  return true;
}

TaskStatus CompositeTask::Continue() {
  while (m_running != kNone || ChooseChild()) {
    if (!IsRunning()) return TaskStatus::Inactive;
    const TaskStatus status = Run(m_children[m_running]);
    if (!IsRunning() || status == TaskStatus::Running) return status;
    m_running = kNone;
    // A skipped child leaves the earlier result: Success followed by Inactive still counts as
    // Success.
    if (status != TaskStatus::Inactive) m_result = status;
    Guarded([&] { OnChildExecuted(status); });
  }
  if (!IsRunning()) return TaskStatus::Inactive;
  return Guarded(TaskStatus::Failure, [&] { return OverrideStatus(Result()); });
}

TaskStatus CompositeTask::Result() const {
  // When all children were skipped nothing is decided, so a sequence succeeds and a selector
  // fails.
  if (m_decisive == TaskStatus::Failure) return IsDecided() ? TaskStatus::Failure : TaskStatus::Success;
  if (m_decisive == TaskStatus::Success) return IsDecided() ? TaskStatus::Success : TaskStatus::Failure;
  return m_result == TaskStatus::Inactive ? TaskStatus::Success : m_result;
}

void CompositeTask::EndChildren() {
  if (m_running == kNone) return;
  if (TreeTask* child = m_children[m_running]) child->End();
  m_running = kNone;
}

void CompositeTask::AtDestruction() {
  // Ends the task first, while its running child still exists and can be ended with it.
  TreeTask::AtDestruction();
  for (const Ref<TreeTask>& child : m_children) DestroyNow(child);
}

}  // namespace Engine
