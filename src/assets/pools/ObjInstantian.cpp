/*
 * Hands out scene nodes copied from a template and hides them for later reuse. One Init has to
 * come first and decides the mode: two overloads set up a single template whose copies live in
 * m_copies, the third fills m_groups for GopInstantiate. AddItem and Instantiate reuse a node or
 * make one through NewCopy, and HandOut brings both into the same state. The references to nodes
 * turn null when a node is destroyed elsewhere, which is why the methods check them before reuse.
 */
#include "assets/pools/ObjInstantian.h"

#include <algorithm>
#include <cmath>

#include "core/scene/NodeWork.h"
#include "engine/device/Log.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitWidget.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"

void ObjInstantian::Init(Node* parent, Engine::Object& instantiate, float height, float weight, float line_num) {
  cur_parent = parent;
  instantiate_obj = &instantiate;
  create_item_name = instantiate.DisplayName();
  Node* child = dynamic_cast<Node*>(&instantiate);
  // A template that is itself a child of the parent would stay visible among its copies. It is
  // therefore copied to a place without a parent, and the original is destroyed; the name was read
  // before that.
  if (child && parent && child->Parent() == parent) {
    instantiate_obj = InstantiateUnder(nullptr, child);
    Engine::DestroyNow(child);
  }
  create_item_height = height;
  create_item_weight = weight;
  create_item_line_num = line_num;
}

void ObjInstantian::Init(Node& parent, float height, float weight, float line_num, bool force_bouns) {
  if (parent.ChildCount() == 0) throw Engine::ArgumentError("\"" + parent.Name() + "\" has no item to copy.");
  Node& first = *parent.Child(0);
  for (Node* child : std::vector(parent.Children())) {
    m_copies.push_back({child, false});
    SetActive(child, false);
  }
  cur_parent = &parent;
  instantiate_obj = &first;
  create_item_name = first.Name();
  create_item_line_num = line_num;
  // The children have just been switched off, so measuring has to include inactive nodes. With
  // force_bouns the given weight and height are used as they are.
  const Engine::Vector3 size = force_bouns
                                   ? Engine::Vector3(weight, height, 0)
                                   : Engine::KitBounds::InOwnSpace(first, Engine::KitReach::WithInactive).Size();
  create_item_weight = size.x;
  create_item_height = size.y;
}

void ObjInstantian::Init(Node& parent, std::vector<Item> item_list) {
  cur_parent = &parent;
  m_groups.clear();
  for (Item& item : item_list) m_groups.push_back({std::move(item), {}, 0});
  // Goes from the last child to the first, so a kind hands out its last child first, and that
  // child is also the one further copies are made from.
  for (int index = parent.ChildCount() - 1; index >= 0; --index) {
    Node& child = *parent.Child(index);
    auto* widget = child.Add<Engine::KitWidget>();
    for (auto group = m_groups.rbegin(); group != m_groups.rend(); ++group) {
      if (group->item.m_name != child.Name()) continue;
      widget->SetRectangle(0, 0, static_cast<float>(group->item.m_width), static_cast<float>(group->item.m_height));
      group->copies.push_back(&child);
      SetActive(&child, false);
    }
  }
}

ObjInstantian::Node& ObjInstantian::NewCopy() {
  if (!instantiate_obj) throw Engine::NullReference("The item \"" + create_item_name + "\" has no template.");
  // Made under its parent, so that it is never shown elsewhere; the callers place it.
  return *InstantiateUnder(cur_parent, instantiate_obj);
}

// Resets whatever an earlier user may have changed, and activates the node last. The position is
// left to the callers, who set it afterwards.
void ObjInstantian::HandOut(Node& copy, const std::string& name) {
  if (copy.Parent() != cur_parent) copy.SetParent(cur_parent);
  copy.SetName(name);
  copy.SetLocalScale({1, 1, 1});
  copy.SetLocalRotation({});
  if (cur_parent) SetLayer(&copy, cur_parent->Layer());
  SetActive(&copy, true);
}

ObjInstantian::Node* ObjInstantian::AddItem() {
  const auto free = std::ranges::find(m_copies, false, &Copy::isInUse);
  Node* copy = nullptr;
  if (free != m_copies.end()) {
    free->isInUse = true;  // also that of a destroyed copy, which is so never met again
    copy = free->node;
  }
  // Reached with null when no copy is free, or when the free one was destroyed elsewhere.
  if (!copy) {
    copy = &NewCopy();
    m_copies.push_back({copy, true});
  }
  HandOut(*copy, create_item_name);
  copy->SetLocalPosition({});
  return copy;
}

void ObjInstantian::Instantiate(int32_t need_num, std::vector<Node*>& need_list, bool re_pos) {
  need_list.clear();
  // Written as a negation so that NaN is refused too. Zero would otherwise be a divisor in the row
  // computation below.
  if (re_pos && need_num > 0 && !(create_item_line_num >= 1)) {
    throw Engine::ArgumentError("Rows of \"" + create_item_name + "\" need at least one item each.");
  }
  for (int32_t index = 0; index < need_num; ++index) {
    // Slot and place go together: the copy at an index takes the same place on every call, and a
    // destroyed one is replaced in its own slot. NewCopy may throw, so the list grows only after
    // it.
    Node* copy = index < GetItemCount() ? m_copies[index].node.Get() : nullptr;
    if (!copy) copy = &NewCopy();
    if (index >= GetItemCount()) m_copies.resize(index + 1);
    m_copies[index] = {copy, true};
    HandOut(*copy, create_item_name);
    if (re_pos) {
      // With 3 items a row, width 100 and height 40, index 4 gives column 1 and row 1, hence x =
      // 100 and y = -(20 + 40) = -60. The half height puts the centre of the first row below the
      // parent's origin.
      const float column = std::fmod(static_cast<float>(index), create_item_line_num);
      const float row = std::trunc(static_cast<float>(index) / create_item_line_num);
      copy->SetLocalPosition({column * create_item_weight, -(create_item_height * 0.5f + create_item_height * row), 0});
    }
    // A child named "shadow_trans" is shown on every copy but the last one handed out.
    if (Node* shadow = copy->Find("shadow_trans")) SetActive(shadow, index + 1 != need_num);
    need_list.push_back(copy);
  }
  // A negative need_num takes back everything; without the max the index would start below zero.
  for (int32_t index = std::max(need_num, 0); index < GetItemCount(); ++index) {
    m_copies[index].isInUse = false;
    if (Node* copy = m_copies[index].node) {
      copy->SetName(create_item_name);
      SetActive(copy, false);
    }
  }
}

std::vector<ObjInstantian::Node*> ObjInstantian::Instantiate(int32_t need_num, bool re_pos) {
  std::vector<Node*> copies;
  Instantiate(need_num, copies, re_pos);
  return copies;
}

// Where the first row of a further group lies, below the groups before it.
float ObjInstantian::NextGroupOffset(const Item& item, bool isFirstLine, float gap) {
  // Positions are centres measured downwards. A first line of height 40 with gap 10 lies at 20 +
  // 10 = 30. A following group of height 60 with gap 10 lies at 30 + (60 / 20 + 30 + 20) + 10 =
  // 93, so its upper edge at 63 is 13 below the lower edge of the last row.
  const auto height = static_cast<float>(item.m_height);
  const float above = isFirstLine ? 0 : height / 20 + m_insert_position_y + m_last_trans_height * 0.5f;
  return height * 0.5f + above + gap;
}

void ObjInstantian::GopInstantiate(int32_t need_num, std::vector<Node*>& need_list, int32_t obj_index,
                                   bool is_first_line, float top_empty_gap) {
  const char* const missing = "ERROR, NO THIS OBJECT";
  if (obj_index < 0 || obj_index >= std::ssize(m_groups)) return Engine::Log::Error(missing);
  for (Group& group : m_groups) {
    const auto isGone = [](const Node* copy) { return !copy; };
    // The destroyed nodes among the used ones must be counted before they are erased, as `used`
    // marks the boundary by position. If one of 3 used copies is gone, 2 remain used.
    group.used -= std::count_if(group.copies.begin(), group.copies.begin() + group.used, isGone);
    std::erase_if(group.copies, isGone);
    // Only a first line starts the layout over, for all groups. Other calls keep what is shown and
    // continue below it.
    if (!is_first_line) continue;
    group.used = 0;
    for (Node* copy : group.copies) SetActive(copy, false);
  }
  need_list.clear();
  Group& group = m_groups[obj_index];
  // Without a surviving copy there is nothing to make further ones from.
  if (group.copies.empty()) return Engine::Log::Error(missing);

  const Item& item = group.item;
  for (int32_t index = 0; index < need_num; ++index) {
    if (group.used == group.copies.size()) group.copies.push_back(InstantiateUnder(cur_parent, group.copies.front()));
    Node& copy = *group.copies[group.used++];
    HandOut(copy, item.m_name);
    // An m_line_num of 0 means one row without end, so the column is never 0 again after the first
    // item.
    const int32_t column = item.m_line_num == 0 ? index : index % item.m_line_num;
    if (index == 0) {
      m_insert_position_y = NextGroupOffset(item, is_first_line, top_empty_gap);
    } else if (column == 0) {
      m_insert_position_y += static_cast<float>(item.m_height);
    }
    const auto width = static_cast<float>(item.m_width);
    // Centres a full row on the parent's origin: with 3 items of width 100, left is -100 and the
    // columns lie at -100, 0 and 100.
    const float left = width * 0.5f * static_cast<float>(1 - item.m_line_num);
    copy.SetLocalPosition({left + width * static_cast<float>(column), -m_insert_position_y, 0});
    // Together with m_insert_position_y this outlives the call, so that the next group finds the
    // end of this one.
    m_last_trans_height = static_cast<float>(item.m_height);
    need_list.push_back(&copy);
  }
  for (size_t index = group.used; index < group.copies.size(); ++index) {
    group.copies[index]->SetName(item.m_name);
    SetActive(group.copies[index], false);
  }
}

void ObjInstantian::ReturnItem(Node* return_trans, bool set_status) {
  if (!return_trans) return;
  SetActive(return_trans, set_status);
  if (return_trans->Parent() != cur_parent) return_trans->SetParent(cur_parent);
  // A node that isn't one of the copies has still been moved under the parent and switched as
  // asked, but it doesn't enter the list.
  const auto copy = std::ranges::find_if(m_copies, [&](const Copy& copy) { return copy.node.Get() == return_trans; });
  if (copy == m_copies.end()) return;
  copy->isInUse = false;
  return_trans->SetName(create_item_name);
}

void ObjInstantian::ReturnAllItem() {
  for (size_t index = 0; index < m_copies.size(); ++index) {
    m_copies[index].isInUse = false;
    Node* copy = m_copies[index].node;
    if (!copy) continue;
    if (copy->Parent() != cur_parent) copy->SetParent(cur_parent);
    copy->SetName(create_item_name);
    SetActive(copy, false);
  }
}

void ObjInstantian::DeleteItem(Node* delete_trans) {
  if (!delete_trans) return;
  // Only nodes from the list are destroyed; a foreign one is left alone.
  if (std::erase_if(m_copies, [&](const Copy& copy) { return copy.node.Get() == delete_trans; }) == 0) return;
  Engine::DestroyNow(delete_trans);
  // In the children mode the template is one of the copies.
  for (size_t index = 0; !instantiate_obj && index < m_copies.size(); ++index) instantiate_obj = m_copies[index].node;
}

void ObjInstantian::DestoryAllItem() {
  // Destroyed entries go first, so that the front one, which is kept, is a living node. The loop
  // walks a copy because DeleteItem erases from m_copies.
  std::erase_if(m_copies, [](const Copy& copy) { return !copy.node; });
  if (m_copies.empty()) return;
  for (const Copy& copy : std::vector(m_copies.begin() + 1, m_copies.end())) DeleteItem(copy.node);
  ReturnItem(m_copies.front().node, false);
}

void ObjInstantian::Clear() {
  // The list is emptied before the nodes are destroyed. The template reference isn't reset: a
  // separate template can go on making copies, but one that was among the children is gone, and
  // NewCopy then throws.
  for (const Copy& copy : std::exchange(m_copies, {})) Engine::DestroyNow(copy.node);
}
