#pragma once

#include <vector>

#include "engine/content/Asset.h"
#include "engine/graphs/CompositeTask.h"
#include "engine/values/Listeners.h"

namespace Engine {

// A tree of tasks that somebody ticks, as guides are written. A file "NAME.tree" holds the task at the top, which holds
// the others between its fields:
//
//   <BehaviourTree>
//     <BTGuide.GuideOpera friendlyName="FirstSteps">
//       <BTGuide.PlotDialog friendlyName="praise the farm" disabled="true">
//         <Dialog><Descriptions><Item value="1" /></Descriptions></Dialog>
//       </BTGuide.PlotDialog>
//     </BTGuide.GuideOpera>
//   </BehaviourTree>
//
// A tick goes as far as it can: to a task that is still running, or to the end of the tree; the tick after that begins
// anew. Tasks hold the state of a run, so each load gives a tree of its own, and so does a copy. Whoever asked for it
// destroys it, and its tasks go with it.
class BehaviourTree : public Asset {
 public:
  static void Describe(TypeInfo<BehaviourTree>& type);
  static AssetKind Kind();

  // Returns Running, or the tree's final status. Inactive when nothing ran or somebody stopped it. A tick inside a tick
  // does nothing.
  TaskStatus Tick();
  // Ends all running tasks, the inner ones first.
  void Stop();
  bool IsRunning() const { return m_root && m_root->IsRunning(); }

  // The tree has ended or was stopped; it may be ticked or destroyed in there.
  Listeners<BehaviourTree*> ended;

  // In stored order: a task before those in it.
  std::vector<TreeTask*> Tasks(const ClassInfo& kind = ClassOf<TreeTask>()) const;
  template <std::derived_from<TreeTask> T>
  std::vector<T*> TasksOf() const {
    std::vector<T*> tasks;
    for (TreeTask* task : Tasks(ClassOf<T>())) tasks.push_back(static_cast<T*>(task));
    return tasks;
  }

  void TakeContent(const Asset& original) override;

 protected:
  void AtDestruction() override;

 private:
  class Reader;
  void Add(TreeTask& task, CompositeTask* parent);
  void Awake();
  void TellEnd();

  Ref<TreeTask> m_root;
  std::vector<Ref<TreeTask>> m_tasks;
  bool m_isTicking = false;
};

}  // namespace Engine
