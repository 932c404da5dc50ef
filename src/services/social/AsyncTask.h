#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfoFwd.h"
#include "services/Once.h"

namespace Social {

// One operation of the social network, or a group of them: it is requested, and completes once when its answer comes.
// Always held by a shared_ptr. A pending task lives because the network holds its answer handler, and ends with that.
class ITask : public std::enable_shared_from_this<ITask> {
 public:
  using Listener = Engine::Callback<void(bool result)>;

  virtual ~ITask() = default;

  void Request() { RequestFor(nullptr); }
  void SetCallbackFinishedListener(Listener listener) { mCallbackFinishedListener = std::move(listener); }
  // The answer still comes, but is not handled: the result is false.
  void Cancel() { mMarkAsCanceled = true; }
  static void CancelAll();  // all that are pending

  static void Describe(Engine::TypeInfo<ITask>& type);

 protected:
  // Keeps a task alive, and the executors above it.
  using Run = std::shared_ptr<const void>;

  virtual void RequestInternal(const Run& run) = 0;
  // `handle` deals with the answer, calls the user and returns the task's result.
  void CallbackInternal(const std::function<bool()>& handle);

 private:
  friend class AsyncTaskExecutor;
  void RequestFor(Run ofExecutor);

  Listener mCallbackFinishedListener;
  bool mMarkAsCanceled = false;
};

// What a task throws in place of calling a script whose state has ended. CallbackInternal makes a warning of it.
struct DisposedCallback : Engine::ScriptError {
  DisposedCallback() : ScriptError("LuaFunction has been disposed") {}
};

template <class... Args>
void TellUser(const Engine::Callback<void(Args...)>& callback, std::type_identity_t<Args>... args) {
  if (callback.IsDead()) throw DisposedCallback();
  callback(std::move(args)...);
}

// A task of two functions: one starts the network's call, the other handles its answer.
template <class Answer>
class AsyncTask final : public ITask {
 public:
  using Done = Engine::Callback<void(Answer)>;

  AsyncTask(std::function<void(const Done&)> start, std::function<bool(const Answer&)> handle)
      : m_start(std::move(start)), m_handle(std::move(handle)) {}

 private:
  void RequestInternal(const Run& run) override {
    m_start(Services::Once<Answer>(
        [this, run](const Answer& answer) { CallbackInternal([&] { return m_handle(answer); }); }));
  }

  std::function<void(const Done&)> m_start;
  std::function<bool(const Answer&)> m_handle;
};

// A task made of others. It succeeds when all of them do; one without tasks fails.
class AsyncTaskExecutor : public ITask {
 public:
  void AddTask(std::shared_ptr<ITask> task);  // refuses one that contains this executor
  void Clear() { mTaskList.clear(); }

  Listener ExecuteFinishedCallback;

  static void Describe(Engine::TypeInfo<AsyncTaskExecutor>& type);

 protected:
  virtual void OnTaskFinished(bool result) = 0;

  bool Begin(const Run& run, const char* name);  // false when there is nothing to do, and it has completed
  void RequestTask(std::shared_ptr<ITask> task) { task->RequestFor(m_run.lock()); }
  void Complete(bool result);
  bool IsIn(const ITask& task) const;

  std::vector<std::shared_ptr<ITask>> mTaskList;
  size_t mFinishedCount = 0;

 private:
  std::weak_ptr<const void> m_run;
};

// One after another, up to the first that fails.
class SerialAsyncTaskExecutor final : public AsyncTaskExecutor {
 public:
  static void Describe(Engine::TypeInfo<SerialAsyncTaskExecutor>& type);

 private:
  void RequestInternal(const Run& run) override;
  void OnTaskFinished(bool result) override;
};

// All at once; it completes when the last has.
class ConcurrentAsyncTaskExecutor final : public AsyncTaskExecutor {
 public:
  static void Describe(Engine::TypeInfo<ConcurrentAsyncTaskExecutor>& type);

 private:
  void RequestInternal(const Run& run) override;
  void OnTaskFinished(bool result) override;

  bool mMarkAsFailed = false;
};

}  // namespace Social
