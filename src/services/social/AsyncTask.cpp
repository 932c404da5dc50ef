/*
 * Runs tasks alone or in groups and remembers those still unanswered, so that CancelAll can reach
 * them. RequestFor registers a task and starts it; CallbackInternal removes it, runs its handler
 * and tells the finished listener, through which an executor's OnTaskFinished learns the outcome.
 * An executor is a task too, so groups can be nested.
 */
#include "services/social/AsyncTask.h"

#include <algorithm>
#include <set>

#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "services/CaughtException.h"

namespace Social {
namespace {

struct PendingTasks {
  // Weak entries don't keep a task alive. Ordering by owner still works after a task has died,
  // which comparing its address through lock() wouldn't.
  std::set<std::weak_ptr<ITask>, std::owner_less<>> sTaskReferenceList;
};

auto& TaskRegistry() {
  return Engine::FreshState<PendingTasks>().sTaskReferenceList;
}

}  // namespace

void ITask::RequestFor(Run ofExecutor) {
  TaskRegistry().insert(weak_from_this());
  // The run passed on holds this task and the run around it, so whoever keeps it keeps the whole
  // chain alive.
  RequestInternal(std::make_shared<std::pair<std::shared_ptr<ITask>, Run>>(shared_from_this(), std::move(ofExecutor)));
}

void ITask::CallbackInternal(const std::function<bool()>& handle) {
  // Removed before the handler runs, so a handler that requests the task again leaves it
  // registered.
  TaskRegistry().erase(weak_from_this());
  bool result = false;
  try {
    // A cancelled task skips its handler but still reports false below, so an executor isn't left
    // waiting for it.
    result = !mMarkAsCanceled && handle();
  } catch (const DisposedCallback& error) {
    Engine::Log::Warning("FacebookSDKManager : lua state is destroyed , execute callback failed , exception info : " +
                         Services::ExceptionText(error));
  }
  mCallbackFinishedListener(result);
}

void ITask::CancelAll() {
  // The registry is emptied first, so a Cancel that changes it can't disturb this loop.
  for (const std::weak_ptr<ITask>& entry : std::exchange(TaskRegistry(), {})) {
    if (const std::shared_ptr<ITask> task = entry.lock()) task->Cancel();
  }
}

void AsyncTaskExecutor::AddTask(std::shared_ptr<ITask> task) {
  if (!task) return Engine::Log::Error("FacebookSDKManager : the task add to ConcurrentAsyncTaskExecutor is null");
  if (IsIn(*task)) return Engine::Log::Error("FacebookSDKManager : a task can't be added to itself");
  // The executor owns the task, so a strong reference back would keep both alive for ever.
  task->SetCallbackFinishedListener([this, self = weak_from_this()](bool result) {
    if (const auto alive = self.lock()) OnTaskFinished(result);
  });
  mTaskList.push_back(std::move(task));
}

bool AsyncTaskExecutor::IsIn(const ITask& task) const {
  if (&task == this) return true;
  const auto* executor = dynamic_cast<const AsyncTaskExecutor*>(&task);
  // Searches nested groups too: if B holds A, adding B to A is refused, since the two would start
  // each other without end.
  return executor && std::ranges::any_of(executor->mTaskList, [this](const auto& inner) { return IsIn(*inner); });
}

bool AsyncTaskExecutor::Begin(const Run& run, const char* name) {
  m_run = run;
  mFinishedCount = 0;
  if (!mTaskList.empty()) return true;
  Engine::Log::Info(std::string("FacebookSDKManager : task is empty in ") + name);
  Complete(false);
  return false;
}

void AsyncTaskExecutor::Complete(bool result) {
  CallbackInternal([&] {
    TellUser(ExecuteFinishedCallback, result);
    return result;
  });
}

void SerialAsyncTaskExecutor::RequestInternal(const Run& run) {
  if (Begin(run, "SerialAsyncTaskExecutor")) RequestTask(mTaskList.front());
}

void SerialAsyncTaskExecutor::OnTaskFinished(bool result) {
  // With three tasks, two successes start indexes 1 and 2, and the third makes the count 3 and
  // completes. A failure completes at once, and the rest aren't started.
  if (result && ++mFinishedCount < mTaskList.size()) return RequestTask(mTaskList[mFinishedCount]);
  Complete(result);
}

void ConcurrentAsyncTaskExecutor::RequestInternal(const Run& run) {
  mMarkAsFailed = false;
  if (!Begin(run, "ConcurrentAsyncTaskExecutor")) return;
  // Iterates over a copy, because a task may answer at once and its callback may change the list.
  for (const std::shared_ptr<ITask>& task : std::vector(mTaskList)) RequestTask(task);
}

void ConcurrentAsyncTaskExecutor::OnTaskFinished(bool result) {
  if (!result) {
    Engine::Log::Error(
        "FacebookSDKManager : task execute failed in concurrent async task executor , failed task index : " +
        std::to_string(mFinishedCount));
    mMarkAsFailed = true;
  }
  // A failure doesn't stop the others; the group answers after the last one, with false if one has
  // failed.
  if (++mFinishedCount == mTaskList.size()) Complete(!mMarkAsFailed);
}

}  // namespace Social
