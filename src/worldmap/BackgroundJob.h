#pragma once

#include <functional>
#include <memory>
#include <utility>

// Runs one task at a time on a worker and hands it back on the main thread. A task is a value with a method Run(). It
// owns its input and its output and touches no component, texture or script value, so nothing needs a lock. Nobody
// waits for it: a task that was abandoned, or whose BackgroundJob is gone, runs to its end and is dropped.
//
//   m_job.Start(BlurTask{cells}, [this](BlurTask& task) { Show(task.pixels); });
class BackgroundJob {
 public:
  BackgroundJob() = default;
  BackgroundJob(const BackgroundJob&) = delete;
  BackgroundJob& operator=(const BackgroundJob&) = delete;

  // Abandons the running task. `done` is called in a later frame, also when Run() has thrown; that error is logged.
  template <class Task, class Done>
  void Start(Task task, Done done) {
    const auto shared = std::make_shared<Task>(std::move(task));
    Launch([shared] { shared->Run(); }, [shared, done] { done(*shared); });
  }

  bool IsRunning() const { return m_done != nullptr; }  // false again inside `done`
  void Abandon() { m_done = nullptr; }

 private:
  using Action = std::function<void()>;
  void Launch(Action work, Action done);

  std::shared_ptr<Action> m_done;  // the worker only has a weak pointer to it
};
