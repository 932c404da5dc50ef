#include "engine/device/Work.h"

#include <locale.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/device/Guarded.h"
#include "engine/device/WorkControl.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

using Action = std::function<void()>;

// The one that runs the frames; before the first frame, the one that loaded the program.
std::atomic<std::thread::id> mainThread = std::this_thread::get_id();

// Scripts, and libraries that they call, write and compare by the thread's locale, and a toolkit may have set that to
// the user's. Then 2.25 would be "2,25", and a sorted list differ from one device to the next. Letters and messages
// stay the toolkit's.
void KeepPlainNumbers() {
  static const locale_t plain =
      newlocale(LC_NUMERIC_MASK | LC_COLLATE_MASK | LC_TIME_MASK, "C", duplocale(LC_GLOBAL_LOCALE));
  uselocale(plain);
}

// Actions on their way to the main thread. A frame takes what is there when it begins.
class PostBox {
 public:
  void Add(Action action) {
    std::lock_guard lock(m_mutex);
    m_posted.push_back(std::move(action));
  }
  void BeginFrame() {
    std::lock_guard lock(m_mutex);
    std::move(m_posted.begin(), m_posted.end(), std::back_inserter(m_due));
    m_posted.clear();
  }
  void Run() {
    // One by one: an action may itself wait in a loop that runs frames.
    while (!m_due.empty()) {
      const Action action = std::move(m_due.front());
      m_due.pop_front();
      Guarded(action);
    }
  }
  int Count() {
    std::lock_guard lock(m_mutex);
    return static_cast<int>(m_posted.size() + m_due.size());
  }
  void ResetForTests() {
    BeginFrame();
    m_due.clear();
  }

 private:
  std::mutex m_mutex;
  std::vector<Action> m_posted;
  std::deque<Action> m_due;  // touched by the main thread alone
};

// A few threads that take actions from one queue. They start when they are first needed.
class WorkerPool {
 public:
  ~WorkerPool() {
    End();
    {
      std::lock_guard lock(m_mutex);
      m_isEnding = true;
    }
    m_wake.notify_all();
    for (std::thread& thread : m_threads) thread.join();
  }

  void Add(Action action) {
    {
      std::lock_guard lock(m_mutex);
      if (m_isClosed) return;
      m_waiting.push_back(std::move(action));
      if (m_busy + m_waiting.size() > m_threads.size() && m_threads.size() < kThreads) {
        m_threads.emplace_back([this] { Serve(); });
      }
    }
    m_wake.notify_one();
  }

  // Drops the actions that have not begun, and those added until the running ones have ended.
  void End() {
    std::deque<Action> forgotten;
    {
      std::lock_guard lock(m_mutex);
      m_isClosed = true;
      forgotten.swap(m_waiting);
    }
    forgotten.clear();
    WaitUntilQuiet();
    std::lock_guard lock(m_mutex);
    m_isClosed = false;
  }

  void WaitUntilQuiet() {
    std::unique_lock lock(m_mutex);
    m_quiet.wait(lock, [this] { return m_waiting.empty() && m_busy == 0; });
  }

 private:
  static constexpr size_t kThreads = 4;

  void Serve() {
    std::unique_lock lock(m_mutex);
    for (;;) {
      m_wake.wait(lock, [this] { return m_isEnding || !m_waiting.empty(); });
      if (m_waiting.empty()) return;
      Action action = std::move(m_waiting.front());
      m_waiting.pop_front();
      ++m_busy;
      lock.unlock();
      Guarded(action);
      action = nullptr;  // its captures are destroyed before the pool counts as idle
      lock.lock();
      --m_busy;
      if (m_waiting.empty() && m_busy == 0) m_quiet.notify_all();
    }
  }

  std::mutex m_mutex;
  std::condition_variable m_wake;
  std::condition_variable m_quiet;
  std::deque<Action> m_waiting;
  std::vector<std::thread> m_threads;
  size_t m_busy = 0;
  bool m_isClosed = false;
  bool m_isEnding = false;
};

PostBox& Posted() {
  return FreshState<PostBox>();
}

WorkerPool& Workers() {
  static WorkerPool pool;
  return pool;
}

struct WorkerSettings {
  std::atomic<bool> areInline{false};
};
WorkerSettings& WorkSettings() {
  return FreshState<WorkerSettings>();
}

}  // namespace

void Post(Action action) {
  Posted().Add(std::move(action));
}

void RunOnWorker(Action action) {
  if (WorkSettings().areInline) {
    Guarded(action);
  } else {
    Workers().Add(std::move(action));
  }
}

bool IsMainThread() {
  return std::this_thread::get_id() == mainThread;
}

void WorkControl::BecomeMainThread() {
  mainThread = std::this_thread::get_id();
  KeepPlainNumbers();
}
void WorkControl::BeginFrame() {
  BecomeMainThread();
  Posted().BeginFrame();
}
void WorkControl::RunPosted() {
  Posted().Run();
}
int WorkControl::PostedCount() {
  return Posted().Count();
}
void WorkControl::WaitForWorkers() {
  Workers().WaitUntilQuiet();
}
void WorkControl::EndWorkers() {
  Workers().End();
}
void WorkControl::SetWorkersInline(bool isInline) {
  WorkSettings().areInline = isInline;
}

}  // namespace Engine
