/*
 * Turns a preview text into item entries, and serves a list's item nodes from one pool. Init has
 * to run first, as it gives the pool its panel and notes the view's name that later loads depend
 * on. A name then goes through Find, which brings a missing template into the pool, then Take, and
 * at last GiveBack. Names that failed are remembered until the next BeginRefresh.
 */
#include "ui/widgets/list/ItemTemplates.h"

#include "assets/resources/ResMgr.h"
#include "base/runtime/GameMistakes.h"
#include "engine/content/Template.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/widgets/windows/ViewBase.h"

using Engine::Node;

namespace Widgets {

std::vector<EditorItem> ReadEditorItems(std::string_view config, const Node& panel, UnknownChild unknown) {
  std::vector<EditorItem> items;
  if (config.empty()) {
    for (const Node* child : panel.Children()) items.push_back({child->Name(), 1});
    return items;
  }
  for (const std::string_view entry : Engine::Split(config, ",")) {
    const std::vector<std::string_view> fields = Engine::Split(entry, ":");
    const std::optional<int32_t> number = Engine::ReadInt32(fields[0]);
    // Without a colon the count is 1, but a count that can't be read drops the entry.
    const std::optional<int32_t> count = fields.size() > 1 ? Engine::ReadInt32(fields[1]) : 1;
    const bool isChild = number && *number >= 1 && *number <= panel.ChildCount();
    // On a panel with two children, "5:2" gives two of the first child with IsFirst, and a warning
    // with IsSkipped.
    if (!number || !count || panel.ChildCount() == 0 || (!isChild && unknown == UnknownChild::IsSkipped)) {
      Engine::WarnOfMistake(Engine::Format("The editor item \"{0}\" of \"{1}\" is skipped.", entry, panel.Name()));
      continue;
    }
    items.push_back({panel.Child(isChild ? *number - 1 : 0)->Name(), *count});
  }
  return items;
}

void ItemTemplates::Init(Node& panel, bool hidesByMoving) {
  m_isReady = true;
  // Without a ViewBase the name stays empty, and LoadItem then refuses every name.
  if (const auto* view = panel.GetAbove<ViewBase>(true)) m_viewName = view->GetNode().Name();
  m_pool.Init(&panel, true, hidesByMoving);
}

void ItemTemplates::BeginRefresh(bool hidesByMoving) {
  m_failed.clear();
  if (hidesByMoving) {
    m_pool.SetOtherPosition();
  } else {
    m_pool.DeactiveItems();
  }
}

Node* ItemTemplates::Find(const std::string& name, std::string_view itemPrefix) {
  if (m_pool.HasTemplate(name)) {
    if (Node* known = m_pool.GetTemplate(name)) return known;
    // The pool lists the name but its node is gone; the entry is cleared so that the template can
    // be loaded again.
    m_pool.Clear(name);
  }
  // Many items may share a missing template; this keeps it to one attempt and one message per
  // refresh.
  if (m_failed.contains(name)) return nullptr;
  Node* loaded = LoadItem(name, itemPrefix);
  if (!loaded) m_failed.insert(name);
  return loaded;
}

Node* ItemTemplates::LoadItem(const std::string& name, std::string_view itemPrefix) {
  if (m_viewName.empty() || itemPrefix.empty() || name.empty()) {
    LogMistake(Engine::Format("{0} itemPool not contain {1}, viewName is {2}, itemPrefix is {3}", m_logTag, name,
                              m_viewName, itemPrefix));
    return nullptr;
  }
  const std::string fullName = std::string(itemPrefix) + name;
  Engine::Asset* asset = ResMgr::LoadViewItem(m_viewName, fullName);
  const auto* content = dynamic_cast<Engine::Template*>(asset);
  if (!content) {
    LogMistake(Engine::Format("{0} Load item failed{1}, viewName is {2}, item name is {3}", m_logTag,
                              asset ? ", the asset is no node" : "", m_viewName, fullName));
    return nullptr;
  }
  Node& root = content->Root();
  // The prefix serves only to find the asset: prefix "Shop_" and name "Cell" load "Shop_Cell", but
  // pool and node use "Cell".
  root.SetName(name);
  m_pool.PrepareFromOutside(name, &root);
  return &root;
}

Node* ItemTemplates::Take(const std::string& name, MVUIPool::Hash hash) {
  const Engine::Ref<Node> node = m_pool.Pop(name, hash);
  if (!node) return nullptr;
  node->MakeRect();
  node->SetLocalScale(Engine::Vector3::One);
  node->SetActive(true);
  return node;
}

void ItemTemplates::GiveBack(const std::string& name, Node& node, MVUIPool::Hash hash) {
  if (!m_pool.HasTemplate(name)) return Engine::DestroyNow(&node);
  // Callbacks may have renamed the node while it was in use.
  node.SetName(name);
  m_pool.Push(name, &node, hash);
}

}  // namespace Widgets
