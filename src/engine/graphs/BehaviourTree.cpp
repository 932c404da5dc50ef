/*
 * Loads, copies, ticks and destroys trees of tasks. Reading a file and copying a tree both go
 * through Add, which numbers the tasks and links them to their parents, and both finish with Awake
 * once the fields are filled. A tick runs the root, which runs its children in turn, and the
 * listeners hear of the end when the status is anything but Running. The flag m_isTicking keeps
 * ticks from nesting and decides whether Stop or the tick tells the listeners.
 */
#include "engine/graphs/BehaviourTree.h"

#include "engine/content/FieldCopy.h"
#include "engine/content/PartReader.h"
#include "engine/device/Guarded.h"

namespace Engine {
namespace {

// Far above any tree that somebody writes, far below what would overflow the stack.
constexpr int kDeepest = 200;

}  // namespace

class BehaviourTree::Reader {
 public:
  Reader(PartReader& fields, BehaviourTree& tree) : m_fields(fields), m_tree(tree) {}

  void Read(pugi::xml_node root) {
    m_fields.ReadFields(root, m_tree, {}, [&](pugi::xml_node element) {
      if (m_tree.m_root) return m_fields.Complain(element, "a tree must have exactly one root task");
      ReadTask(element, nullptr, 0);
    });
    // Tasks cannot be referred to by name within a tree, so the lookup finds nothing.
    m_fields.JoinReferences([](const std::string&, const ClassInfo&) { return nullptr; });
    m_tree.Awake();
  }

 private:
  void ReadTask(pugi::xml_node element, CompositeTask* parent, int depth) {
    // The root has depth 0, so a task at depth 200 is still read and one at 201 is not.
    if (depth > kDeepest) return m_fields.Complain(element, "tasks are nested too deeply");
    // Checked before the task is made. With a limit of 1, the second child finds one child there
    // already and is reported.
    if (parent && parent->ChildCount() >= parent->MaxChildren()) {
      return m_fields.Complain(element, "there are too many tasks in \"" + std::string(parent->Class().Name()) + "\"");
    }
    TreeTask* task = m_fields.Make<TreeTask>(element);
    if (!task) return;
    // Added before its fields are read, since reading them also reads the children. So a parent is
    // numbered before what lies in it: root 0, its first child 1, that one's child 2, the root's
    // second child 3.
    m_tree.Add(*task, parent);
    // Stays empty for a task that is no composite, which therefore takes no tasks inside it.
    FieldReader::ElementReader readChild;
    if (auto* composite = dynamic_cast<CompositeTask*>(task)) {
      readChild = [=, this](pugi::xml_node child) { ReadTask(child, composite, depth + 1); };
    }
    m_fields.ReadFields(element, *task, {}, readChild);
  }

  PartReader& m_fields;
  BehaviourTree& m_tree;
};

AssetKind BehaviourTree::Kind() {
  const auto load = [](AssetFile file) -> Asset* {
    return PartReader::Load<BehaviourTree>(
        file, [](PartReader& fields, pugi::xml_node root, BehaviourTree& tree) { Reader(fields, tree).Read(root); });
  };
  return {.classInfo = &ClassOf<BehaviourTree>, .endings = "tree", .load = load, .isForOneRun = true};
}

void BehaviourTree::Add(TreeTask& task, CompositeTask* parent) {
  task.m_tree = this;
  // The number is the index that the task gets in m_tasks, so it must be taken before the push.
  task.m_number = static_cast<int32_t>(m_tasks.size());
  m_tasks.push_back(&task);
  if (parent) {
    parent->m_children.push_back(&task);
  } else {
    m_root = &task;
  }
}

void BehaviourTree::Awake() {
  for (const Ref<TreeTask>& task : m_tasks) {
    if (task) Guarded([&] { task->OnAwake(); });
  }
}

TaskStatus BehaviourTree::Tick() {
  // A hook that ticks its own tree gets Running, and the outer tick goes on undisturbed.
  if (m_isTicking) return TaskStatus::Running;
  m_isTicking = true;
  const TaskStatus status = TreeTask::Run(m_root);
  // Cleared before the listeners are told, so that one of them can tick the tree anew.
  m_isTicking = false;
  // A stop during the tick arrives here as Inactive, so the listeners are told once. A tree
  // without a root tells them at every tick, too.
  if (status != TaskStatus::Running) TellEnd();
  return status;
}

void BehaviourTree::Stop() {
  if (!IsRunning()) return;
  m_root->End();
  if (!m_isTicking) TellEnd();  // else the tick does
}

void BehaviourTree::TellEnd() {
  ended.ForEach([this](const auto& listener) {
    // A listener may destroy the tree, and then the remaining ones are not called.
    if (!IsDestroyed()) Guarded([&] { listener(this); });
  });
}

std::vector<TreeTask*> BehaviourTree::Tasks(const ClassInfo& kind) const {
  std::vector<TreeTask*> tasks;
  for (TreeTask* task : m_tasks) {
    // Destroyed tasks are left out, so an index in the result need not be the task's number.
    if (task && task->Class().Is(kind)) tasks.push_back(task);
  }
  return tasks;
}

void BehaviourTree::TakeContent(const Asset& original) {
  // Works in two passes: first all tasks are made and paired with their originals, then the fields
  // are copied. That way a field that refers to another task can be led to its copy, wherever that
  // one stands in the tree.
  CopiedObjects copied;
  copied.Add(original, *this);
  const auto copy = [&](const auto& copy, const TreeTask& task, CompositeTask* parent) -> void {
    TreeTask* another = MakeAnother(task);
    Add(*another, parent);
    copied.Add(task, *another);
    const auto* composite = dynamic_cast<const CompositeTask*>(&task);
    if (!composite) return;
    for (const TreeTask* child : composite->Children()) {
      // The cast relies on the copy having the class of its original. Destroyed children are
      // skipped, so later tasks may get lower numbers than in the original.
      if (child) copy(copy, *child, static_cast<CompositeTask*>(another));
    }
  };
  if (const TreeTask* root = static_cast<const BehaviourTree&>(original).m_root) copy(copy, *root, nullptr);
  for (const CopiedObjects::Pair& pair : copied.Pairs()) CopyFields(*pair.original, *pair.copy, copied);
  Awake();
}

void BehaviourTree::AtDestruction() {
  // Cleared first, so that a hook that stops the tree while its tasks are being destroyed reaches
  // no listener.
  ended.Clear();
  DestroyNow(m_root);
}

}  // namespace Engine
