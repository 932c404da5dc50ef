/*
 * Describes the classes of graphs and behaviour trees under the names that files and scripts use,
 * and registers them along with the two kinds of asset. The Describe methods stand together here,
 * away from the code that runs the graphs. DescribeGraphs is the entry: it adds the types first
 * and then the loaders for their files.
 */
#include "engine/graphs/module.h"

#include "engine/content/AssetKinds.h"
#include "engine/graphs/BehaviourTree.h"
#include "engine/graphs/Graph.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Scripts name the kind that they want; without a name they get all.
std::vector<TreeTask*> TasksOfKind(const BehaviourTree& tree, const std::string& className) {
  if (className.empty()) return tree.Tasks();
  const ClassInfo* kind = ClassRegistry::Instance().Find(className);
  // A misspelt class is an error, so that it is not mistaken for a tree without such tasks.
  if (!kind) throw ArgumentError("There is no class \"" + className + "\"");
  return tree.Tasks(*kind);
}

}  // namespace

void Graph::Describe(TypeInfo<Graph>& type) {
  type.Base<Asset>();
}
void GraphNode::Describe(TypeInfo<GraphNode>& type) {
  // Only the name is described. Ports are not, so Graph::TakeContent has to copy them itself.
  type.Base<Object>().Field<&GraphNode::m_name>("name");
}

void TreeTask::Describe(TypeInfo<TreeTask>& type) {
  // The first two are stored fields, written as attributes of a task in a tree file, so renaming
  // them breaks existing files. Number and tree have no setter, since BehaviourTree::Add assigns
  // them.
  type.Base<Object>()
      .Field<&TreeTask::m_friendlyName>("friendlyName")
      .Field<&TreeTask::m_isDisabled>("disabled")
      .Property<&TreeTask::Number>("number")
      .Property<&TreeTask::Tree>("tree")
      .Method<&TreeTask::OnAwake>("OnAwake")
      .Method<&TreeTask::OnStart>("OnStart")
      .Method<&TreeTask::OnUpdate>("OnUpdate")
      .Method<&TreeTask::OnEnd>("OnEnd")
      .Method<&TreeTask::IsRunning>("IsRunning");
}
void ActionTask::Describe(TypeInfo<ActionTask>& type) {
  type.Base<TreeTask>();
}
void ConditionTask::Describe(TypeInfo<ConditionTask>& type) {
  type.Base<TreeTask>();
}
void CompositeTask::Describe(TypeInfo<CompositeTask>& type) {
  // These are the points where a derived class can steer the run. The children themselves are not
  // described.
  type.Base<TreeTask>()
      .Method<&CompositeTask::CanExecute>("CanExecute")
      .Method<&CompositeTask::CurrentChildIndex>("CurrentChildIndex")
      .Method<&CompositeTask::OnChildExecuted>("OnChildExecuted")
      .Method<&CompositeTask::OverrideStatus>("OverrideStatus")
      .Method<&CompositeTask::MaxChildren>("MaxChildren");
}
void SelectorTask::Describe(TypeInfo<SelectorTask>& type) {
  // Adds nothing to its base: what sets it apart from a sequence is the status that its
  // constructor passes on.
  type.Base<CompositeTask>();
}
void SequenceTask::Describe(TypeInfo<SequenceTask>& type) {
  type.Base<CompositeTask>();
}
void BehaviourTree::Describe(TypeInfo<BehaviourTree>& type) {
  // Tasks is a free function that takes the tree as its first argument. Its default is the empty
  // class name, which TasksOfKind answers with all tasks.
  type.Base<Asset>()
      .Method<&BehaviourTree::Tick>("Tick")
      .Method<&BehaviourTree::Stop>("Stop")
      .Method<&BehaviourTree::IsRunning>("IsRunning")
      .State<&BehaviourTree::ended>("ended")
      .Extension<&TasksOfKind>("Tasks")
      .Defaults("");
}

void DescribeGraphs(ClassRegistry& registry) {
  // Base classes stand before the classes that derive from them, and a new task class of the
  // engine belongs after its base.
  registry.Add<Graph>();
  registry.Add<GraphNode>();
  registry.Add<TaskStatus>();
  registry.Add<TreeTask>();
  registry.Add<ActionTask>();
  registry.Add<ConditionTask>();
  registry.Add<CompositeTask>();
  registry.Add<SelectorTask>();
  registry.Add<SequenceTask>();
  registry.Add<BehaviourTree>();
  // Makes files with the endings "graph" and "tree" known as assets, each with its own loader.
  AssetKinds::Add(Graph::Kind());
  AssetKinds::Add(BehaviourTree::Kind());
}

}  // namespace Engine
