#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Bundle.h"
#include "engine/content/LoadRequest.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"

namespace Assets {

// The callbacks that wait for paths, and how often each path has failed to load.
class PathWaiters {
 public:
  using Action = Engine::Callback<void()>;

  void Add(std::string_view path, Action callback) { m_callbacks[path].push_back(std::move(callback)); }
  std::vector<Action> Of(std::string_view path) const;
  void Drop(std::string_view path) { m_callbacks.Remove(path); }
  // Takes the list out first and guards each callback by itself: they load, unload and reload the game.
  void Call(std::string_view path);

  int32_t CountFailure(std::string_view path) { return ++failures[path]; }
  // Counts a failure, and says whether the callers of the path try once more. From the fourth on they are dropped.
  bool MayRetry(std::string_view path) { return CountFailure(path) <= kMostRetries; }
  void Fail(std::string_view path) { MayRetry(path) ? Call(path) : Drop(path); }

  const auto& Callbacks() const { return m_callbacks; }
  void Clear() { m_callbacks.Clear(); }

  Engine::Dictionary<std::string, int32_t> failures;  // never reset

 private:
  static constexpr int32_t kMostRetries = 3;

  Engine::Dictionary<std::string, std::vector<Action>> m_callbacks;
};

// One kind of asynchronous load of a pool: bundles, assets from bundles, or built-in resources. A path waits in the
// queue, is in flight, and is taken out when it is done; it is in the stage once at most.
class LoadStage {
 public:
  struct Entry {
    std::string path;
    std::string package = {};                           // of a bundle
    Engine::Ref<Engine::Bundle> bundle = {};            // of an asset
    std::shared_ptr<Engine::LoadRequest> request = {};  // in flight; none is a load that failed at once
  };

  bool IsWaiting(std::string_view path) const { return m_waiting.Contains(path); }
  bool IsInFlight(std::string_view path) const;
  bool Has(std::string_view path) const { return IsWaiting(path) || IsInFlight(path); }
  bool IsIdle() const { return m_order.empty() && m_inFlight.empty(); }

  void Queue(Entry entry);
  // The first waiting one, unless so many are in flight.
  std::optional<Entry> TakeNext(int32_t mostInFlight);
  void PutInFlight(Entry entry) { m_inFlight.push_back(std::move(entry)); }
  std::optional<Entry> TakeDone();

  size_t WaitingCount() const { return m_order.size(); }
  std::vector<Entry> Waiting() const;  // in order
  const std::vector<Entry>& InFlight() const { return m_inFlight; }

 private:
  Engine::Dictionary<std::string, Entry> m_waiting;
  std::deque<std::string> m_order;
  std::vector<Entry> m_inFlight;
};

}  // namespace Assets
