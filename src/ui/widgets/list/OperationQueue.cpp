#include "ui/widgets/list/OperationQueue.h"

#include "base/runtime/Debuger.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Format.h"

namespace Widgets {
namespace {

// No std::exception, so that nothing on the way up takes it for an error.
struct OwnerDestroyed {};

}  // namespace

void OperationQueue::RunOutermost(const std::function<void()>& operation) {
  struct Idle {
    OperationQueue& queue;
    ~Idle() {
      queue.m_isBusy = false;
      queue.m_waiting.clear();
    }
  } const idle{*this};
  m_isBusy = true;
  try {
    operation();
    RunWaiting();
  } catch (const OwnerDestroyed&) {
  }
}

void OperationQueue::RunWaiting() {
  // A refresh callback that asks for a refresh would never let the frame end.
  constexpr size_t kMaxFollowUps = 10'000;
  for (size_t left = m_waiting.size() + kMaxFollowUps; !m_waiting.empty(); --left) {
    if (left == 0) {
      return Debuger::LogError(Engine::Format("[{0}] The callbacks of \"{1}\" keep changing it; the rest is dropped.",
                                              m_owner.Class().Name(), m_owner.DisplayName()));
    }
    EndIfDestroyed();
    const std::function<void()> operation = std::move(m_waiting.front());
    m_waiting.pop_front();
    Engine::Guarded(operation);
  }
}

void OperationQueue::EndIfDestroyed() const {
  if (m_owner.IsDestroyed()) throw OwnerDestroyed();
}

}  // namespace Widgets
