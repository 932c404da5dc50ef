#include "engine/graphs/TreeTask.h"

#include "engine/device/Guarded.h"
#include "engine/graphs/BehaviourTree.h"

namespace Engine {

BehaviourTree* TreeTask::Tree() const {
  return m_tree;
}

TaskStatus TreeTask::Run(TreeTask* task) {
  if (!task) return TaskStatus::Inactive;
  if (task->m_isDisabled) {
    task->End();
    return TaskStatus::Inactive;
  }
  if (!task->m_isRunning) {
    task->m_isRunning = true;
    task->Prepare();
    Guarded([&] { task->OnStart(); });
  }
  // Each hook may stop the tree or destroy the task, which ends it inside the hook.
  const TaskStatus status = task->m_isRunning ? task->Continue() : TaskStatus::Inactive;
  if (!task->m_isRunning) return TaskStatus::Inactive;
  if (status != TaskStatus::Running) task->End();
  return status;
}

void TreeTask::End() {
  if (!m_isRunning) return;
  EndChildren();
  if (!m_isRunning) return;  // a child's end has stopped the tree
  m_isRunning = false;
  Guarded([&] { OnEnd(); });
}

TaskStatus TreeTask::Continue() {
  return Guarded(TaskStatus::Failure, [&] { return OnUpdate(); });
}

}  // namespace Engine
