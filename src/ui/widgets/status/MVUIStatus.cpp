/*
 * Collects the statuses of an item and passes a switch on to each of them, skipping empty
 * references. AddDirectChildStatus appends without clearing, so a second call lists the same
 * statuses again.
 */
#include "ui/widgets/status/MVUIStatus.h"

#include "ui/root/paths/Subtree.h"
#include "ui/widgets/ScopedFlag.h"
#include "ui/widgets/status/MVUIStatusTrans.h"

void MVUIStatusGroup::AddDirectChildStatus() {
  UiRoot::ForEach<MVUIStatusTrans>(GetNode(), UiRoot::Scope::All, [&](MVUIStatusTrans& status) {
    const Engine::Node& node = status.GetNode();
    if (&node == &GetNode() || node.GetAbove<MVUIStatusGroup>(true, true) == this) statusList.emplace_back(&status);
  });
}

void MVUIStatusGroup::SetStatus(std::string_view status) {
  // Ends the recursion when a member leads back to this group.
  if (m_isSwitching) return;
  const Widgets::ScopedFlag switching(m_isSwitching);
  for (size_t i = 0; i < statusList.size(); ++i) {
    if (statusList[i]) statusList[i]->SetStatus(status);
  }
}
