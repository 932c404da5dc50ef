/*
 * Keeps a node's registrations as pairs of key and delegate, and repeats each change on the bus
 * that belongs to the key's enum type. A second Add for the same key changes nothing, and neither
 * does a Remove for an unknown one.
 */
#include "story/graph/NodeListeners.h"

#include <algorithm>

#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/scene/Node.h"

namespace Story {
namespace {

EventManager& BusOf(GameEvent) {
  return *EventManager::GetInstance();
}

MavoGame::FG_EventSystemMgr& BusOf(MavoGame::FG_GameEvent) {
  return *MavoGame::FG_EventSystemMgr::Instance();
}

}  // namespace

void NodeListeners::Add(Key key, MavoGame::FGEventDelegate listener) {
  if (std::ranges::find(m_entries, key, &Entry::key) != m_entries.end()) return;
  std::visit([&](auto event) { BusOf(event).AddListener(event, listener); }, key);
  m_entries.push_back({key, std::move(listener)});
}

void NodeListeners::Remove(Key key) {
  const auto entry = std::ranges::find(m_entries, key, &Entry::key);
  if (entry == m_entries.end()) return;
  // Copied because the erase destroys the entry, while the bus still needs the delegate to find
  // the registration.
  const MavoGame::FGEventDelegate listener = entry->listener;
  m_entries.erase(entry);
  std::visit([&](auto event) { BusOf(event).RemoveListener(event, listener); }, key);
}

void NodeListeners::Clear() {
  while (!m_entries.empty()) Remove(m_entries.front().key);
}

}  // namespace Story
