/*
 * Works out which shared blocks are owned by scripts alone, by counting the owners it can find
 * against those that exist. AddRoot enters one script handle's pointer and empties a work list;
 * CountOwner queues a block once its last owner is seen, and the Visit methods then walk its
 * contents for further owners and script anchors. The queries read the maps this fills, so their
 * answers hold only after all roots have been added.
 */
#include "engine/script/OwnershipGraph.h"

#include <algorithm>

#include "engine/values/ClassInfo.h"
#include "engine/values/Conversion.h"

namespace Engine {
namespace {

// A static field belongs to no record, and a property that isn't stored has no place to look at.
bool HasStorage(const FieldInfo& field) {
  return !field.isStatic && (!field.isProperty || field.isStored);
}

bool IsRecordByValue(const Type& type) {
  return type.kind == Type::Kind::Record && !type.isShared && type.classInfo;
}

// The types that themselves hold a script reference or a shared block.
bool IsHolder(const Type& type) {
  return type.isOwner || type.kind == Type::Kind::Function || type.kind == Type::Kind::ScriptTable ||
         type.scriptListeners || &type == &TypeOf<Value>() || &type == &TypeOf<Table>() || &type == &TypeOf<List>();
}

// Declared ahead because the two overloads call each other.
bool LeadsToHolder(const Type& type, std::vector<const ClassInfo*>& visited);

bool LeadsToHolder(const ClassInfo& info, std::vector<const ClassInfo*>& visited) {
  // Ends the recursion of classes that contain each other. False is right for a class seen before:
  // either it is still being searched further up, or it led nowhere, since a find would have ended
  // the whole search.
  if (std::ranges::count(visited, &info) > 0) return false;
  visited.push_back(&info);
  return std::ranges::any_of(
      info.Fields(), [&](const FieldInfo& field) { return HasStorage(field) && LeadsToHolder(*field.type, visited); });
}

bool LeadsToHolder(const Type& type, std::vector<const ClassInfo*>& visited) {
  if (IsHolder(type)) return true;
  if (type.element) return LeadsToHolder(*type.element, visited);
  return IsRecordByValue(type) && LeadsToHolder(type.classInfo(), visited);
}

// Spares a walk over each element when the type rules out a find, as in a long list of numbers.
bool IsWorthVisiting(const Type& type) {
  std::vector<const ClassInfo*> visited;
  return LeadsToHolder(type, visited);
}

}  // namespace

bool OwnershipGraph::MayHoldScripts(const ClassInfo& info) {
  std::vector<const ClassInfo*> visited;
  return !info.asObject && LeadsToHolder(info, visited);
}

void OwnershipGraph::AddRoot(const std::shared_ptr<void>& record, const ClassInfo& info) {
  // The address of the pointer, not of the record, identifies an owner. The same handle added
  // twice counts once, but two handles to one record count as two.
  if (!m_seenHolders.insert(&record).second) return;
  CountOwner(record, {&info, nullptr, record.get()});
  while (!m_toVisit.empty()) {
    Block& block = *m_toVisit.back();
    m_toVisit.pop_back();
    // The contents are moved out first, because a visit can find another owner of this very block
    // and add to them during the loop.
    for (const Content& content : std::exchange(block.contents, {})) {
      if (content.info) {
        VisitFields(block, *content.info, content.address);
      } else {
        Visit(block, *content.type, content.address);
      }
    }
  }
}

OwnershipGraph::Block& OwnershipGraph::CountOwner(const std::weak_ptr<void>& shared, const Content& content) {
  // Keys compare by ownership, so pointers to different parts of one block meet in one entry.
  // use_count matters on first sight only. With two handles the count starts at 2, the first root
  // makes it 1, the second 0, and the block is queued. Map nodes don't move, so pointers to blocks
  // stay valid.
  Block& block = m_blocks.try_emplace(shared, Block{shared.use_count(), {}, {}, {}}).first->second;
  block.contents.push_back(content);
  if (--block.unseenOwners == 0) m_toVisit.push_back(&block);
  return block;
}

void OwnershipGraph::VisitFields(Block& block, const ClassInfo& info, void* record) {
  for (const FieldInfo& field : info.Fields()) {
    if (HasStorage(field) && !field.type->isPlain) Visit(block, *field.type, field.PlaceIn(record));
  }
}

// A record by value lies inside the block, so its fields belong to the same one. Only a holder can
// lead to another block, and each address of a holder counts once.
void OwnershipGraph::Visit(Block& block, const Type& type, void* address) {
  if (IsHolder(type)) {
    if (m_seenHolders.insert(address).second) VisitHolder(block, type, address);
  } else if (IsRecordByValue(type)) {
    VisitFields(block, type.classInfo(), address);
  } else if (type.at && IsWorthVisiting(*type.element)) {
    for (size_t i = 0; i < type.count(address); ++i) Visit(block, *type.element, type.at(address, i));
  } else if (type.keys && IsWorthVisiting(*type.element)) {
    for (const Value& key : type.keys(address)) {
      if (void* element = type.find(address, key)) Visit(block, *type.element, element);
    }
  }
}

void OwnershipGraph::VisitHolder(Block& block, const Type& type, void* address) {
  if (type.scriptListeners) {
    for (const ScriptFunction& function : type.scriptListeners(address)) CountAnchor(block, function);
    return;
  }
  if (!type.read) return;
  // Weak, so that it adds no owner itself. A Table held by one field has two owners while the
  // value below lives and one afterwards, which CountOwner brings to zero.
  std::weak_ptr<void> shared;
  Content content{};
  {
    // The value is one more owner, so it ends before the owners are counted.
    const Value value = type.read(address);
    if (const auto* function = value.Find<ScriptFunction>()) CountAnchor(block, *function);
    if (const auto* table = value.Find<ScriptTable>()) CountAnchor(block, *table);
    if (const auto* table = value.Find<Table>()) {
      shared = table->Storage();
      content = {nullptr, &TypeOf<Table::Entries>(), &table->Items()};
    } else if (const auto* list = value.Find<List>()) {
      shared = list->Storage();
      content = {nullptr, &TypeOf<std::vector<Value>>(), &list->Items()};
    } else if (const auto* record = value.Find<Record>(); record && type.isOwner) {
      // Not a record inside a Value: copies of a Value share one owner, so they cannot be counted.
      shared = record->object;
      content = {record->type, nullptr, record->object.get()};
    }
  }
  // Expired also when the value was empty or held just a function or script table, whose anchor is
  // already counted.
  if (!shared.expired()) block.owned.push_back(&CountOwner(shared, content));
}

void OwnershipGraph::CountAnchor(Block& block, const ScriptReference& reference) {
  block.anchors.push_back(reference.Anchor().get());
  ++m_anchorHolders[reference.Anchor().get()];
}

// A record that was never met is not internal.
bool OwnershipGraph::IsInternal(const std::shared_ptr<void>& record) const {
  const auto found = m_blocks.find(record);
  return found != m_blocks.end() && found->second.unseenOwners == 0;
}

long OwnershipGraph::InternalHolders(const ScriptAnchor& anchor) const {
  const auto found = m_anchorHolders.find(&anchor);
  return found == m_anchorHolders.end() ? 0 : found->second;
}

// Blocks with unseen owners were never walked, so they have no anchors or links and the search
// ends there. The root isn't marked as visited, so a cycle may pass it a second time and repeat
// its anchors.
std::vector<const ScriptAnchor*> OwnershipGraph::AnchorsOf(const std::shared_ptr<void>& record) const {
  const auto root = m_blocks.find(record);
  if (root == m_blocks.end()) return {};
  std::vector<const ScriptAnchor*> anchors;
  std::vector<const Block*> toVisit = {&root->second};
  std::unordered_set<const Block*> visited;
  while (!toVisit.empty()) {
    const Block& block = *toVisit.back();
    toVisit.pop_back();
    anchors.insert(anchors.end(), block.anchors.begin(), block.anchors.end());
    for (const Block* owned : block.owned) {
      if (visited.insert(owned).second) toVisit.push_back(owned);
    }
  }
  return anchors;
}

}  // namespace Engine
