/*
 * Carries loads by path from the queue through flight to completion, and keeps the callbacks that
 * wait for them. Queue, TakeNext, PutInFlight and TakeDone belong in that order; between TakeNext
 * and PutInFlight only the caller holds the entry, so Has denies the path meanwhile. PathWaiters
 * is independent of the stage and shares nothing with it but the path as a key.
 */
#include "assets/pools/LoadStage.h"

#include <algorithm>

#include "engine/device/Guarded.h"

namespace Assets {

std::vector<PathWaiters::Action> PathWaiters::Of(std::string_view path) const {
  const std::vector<Action>* callbacks = m_callbacks.Find(path);
  return callbacks ? *callbacks : std::vector<Action>();
}

void PathWaiters::Call(std::string_view path) {
  const std::vector<Action> callbacks = Of(path);
  Drop(path);
  for (const Action& callback : callbacks) Engine::Guarded(callback);
}

bool LoadStage::IsInFlight(std::string_view path) const {
  return std::ranges::find(m_inFlight, path, &Entry::path) != m_inFlight.end();
}

void LoadStage::Queue(Entry entry) {
  if (Has(entry.path)) return;
  m_order.push_back(entry.path);
  // The key is read from m_order, because moving the entry may empty its own path.
  m_waiting.Add(m_order.back(), std::move(entry));
}

std::optional<LoadStage::Entry> LoadStage::TakeNext(int32_t mostInFlight) {
  if (m_order.empty() || std::ssize(m_inFlight) >= mostInFlight) return std::nullopt;
  Entry entry = std::move(m_waiting.At(m_order.front()));
  m_waiting.Remove(m_order.front());
  m_order.pop_front();
  return entry;
}

std::optional<LoadStage::Entry> LoadStage::TakeDone() {
  // An entry without a request counts as done, so a load that failed at once also leaves the
  // stage.
  const auto done =
      std::ranges::find_if(m_inFlight, [](const Entry& entry) { return !entry.request || entry.request->IsDone(); });
  if (done == m_inFlight.end()) return std::nullopt;
  Entry entry = std::move(*done);
  m_inFlight.erase(done);
  return entry;
}

std::vector<LoadStage::Entry> LoadStage::Waiting() const {
  std::vector<Entry> entries;
  for (const std::string& path : m_order) entries.push_back(m_waiting.At(path));
  return entries;
}

}  // namespace Assets
