#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class BehaviourTree;

// How a step of a behaviour tree stands.
enum class TaskStatus : int32_t { Inactive, Failure, Success, Running };

// A step of a behaviour tree. It is started, updated once a tick until it says Success or Failure, and ended. An error
// that leaves a hook is logged; one in the update counts as Failure.
//
// A disabled task is skipped, and ended when it is running. The flag may change at any time, in the task's own hooks,
// too: what runs in this tick goes on until the tick is over.
class TreeTask : public Object {
 public:
  static void Describe(TypeInfo<TreeTask>& type);

  virtual void OnAwake() {}  // the tree is loaded
  // The task begins.
  virtual void OnStart() {}
  // Its step in a tick. Failure and Success end it.
  virtual TaskStatus OnUpdate() { return TaskStatus::Success; }
  // The task has ended, or was ended by others.
  virtual void OnEnd() {}

  int32_t Number() const { return m_number; }  // the task's index in the tree's stored order
  const std::string& FriendlyName() const { return m_friendlyName; }
  std::string_view DisplayName() const override { return m_friendlyName; }
  // A disabled task is skipped.
  bool IsDisabled() const { return m_isDisabled; }
  void SetDisabled(bool isDisabled) { m_isDisabled = isDisabled; }
  bool IsRunning() const { return m_isRunning; }
  // The tree that it belongs to.
  BehaviourTree* Tree() const;

 protected:
  TreeTask() = default;
  void AtDestruction() override { End(); }

 private:
  friend class BehaviourTree;
  friend class CompositeTask;

  // One tick of it. Inactive when there is nothing to run, or when somebody ended it meanwhile.
  static TaskStatus Run(TreeTask* task);
  void End();
  virtual void Prepare() {}
  virtual TaskStatus Continue();
  virtual void EndChildren() {}

  Ref<BehaviourTree> m_tree;
  int32_t m_number = 0;
  std::string m_friendlyName;
  bool m_isDisabled = false;
  bool m_isRunning = false;
};

// A step that does something itself and runs no others.
class ActionTask : public TreeTask {
 public:
  static void Describe(TypeInfo<ActionTask>& type);
};
// A step that answers a question at once, and does nothing else.
class ConditionTask : public TreeTask {
 public:
  static void Describe(TypeInfo<ConditionTask>& type);
};

}  // namespace Engine
