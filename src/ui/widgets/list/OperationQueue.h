#pragma once

#include <deque>
#include <functional>
#include <utility>

#include "engine/device/Guarded.h"
#include "engine/scene/Component.h"

namespace Widgets {

// Keeps the operations of a list or grid from running inside each other. Their callbacks are script functions that may
// ask the same widget for anything; what they ask for runs when the outermost operation has ended, in order, before
// that returns.
//
//   void MVUIList::UpdateView() { m_operations.Run([this] { Rebuild(); }); }
//   ... m_operations.Call(item.onSetItem, node, item.data, index);
class OperationQueue {
 public:
  explicit OperationQueue(const Engine::Component& owner) : m_owner(owner) {}

  bool IsBusy() const { return m_isBusy; }

  // The operation may run later, so it has to own its arguments.
  template <class Operation>
  void Run(Operation operation) {
    if (m_isBusy) {
      m_waiting.emplace_back(std::move(operation));
    } else {
      RunOutermost(std::ref(operation));
    }
  }

  // Calls a callback from inside an operation. Its error is logged, and the result is then the default. When it has
  // destroyed the widget, the call doesn't return: the operation ends, and so do those that wait.
  template <class Function, class... Args>
  auto Call(const Function& callback, const Args&... args) {
    using Result = decltype(callback(args...));
    if constexpr (std::is_void_v<Result>) {
      Engine::Guarded([&] { callback(args...); });
      EndIfDestroyed();
    } else {
      Result result = Engine::Guarded(Result(), [&] { return callback(args...); });
      EndIfDestroyed();
      return result;
    }
  }

 private:
  void RunOutermost(const std::function<void()>& operation);
  void RunWaiting();
  void EndIfDestroyed() const;

  const Engine::Component& m_owner;
  bool m_isBusy = false;
  std::deque<std::function<void()>> m_waiting;
};

}  // namespace Widgets
