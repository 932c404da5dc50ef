#pragma once

#include <vector>

#include "engine/graphs/BehaviourTree.h"
#include "story/guides/Triggers.h"

// What the guide scripts ask of a loaded tree. They see these as methods of Engine.BehaviourTree.
namespace BTGuide::BehaviorExtend {

using EndHandler = Engine::Callback<void(Engine::BehaviourTree*)>;

// The tasks of a kind that are not disabled, in the tree's order.
template <class Task>
std::vector<Task*> EnabledTasks(const Engine::BehaviourTree& tree) {
  std::vector<Task*> tasks = tree.TasksOf<Task>();
  std::erase_if(tasks, [](const Task* task) { return task->IsDisabled(); });
  return tasks;
}

GuideOpera* GetGuideOpera(const Engine::BehaviourTree& tree);  // the first one

// The result serves to remove it.
EndHandler AddBehaviorEnd(Engine::BehaviourTree& tree, EndHandler action);
void RemoveBehaviorEnd(Engine::BehaviourTree& tree, const EndHandler& handler);

}  // namespace BTGuide::BehaviorExtend
