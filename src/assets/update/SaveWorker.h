#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "assets/update/SaveJob.h"

namespace Assets {

// The one thread of the update. It waits for jobs, runs all that have come as one batch, and hands their results back
// through one queue. The main thread calls all methods.
class SaveWorker {
 public:
  ~SaveWorker() { Stop(); }

  void Start();  // unless it is running
  void Stop();   // after the batch in hand
  // While the flag is set the thread ends after its batch, and a failure makes it forget what that batch had saved.
  void SetDiskFull(bool isFull);
  bool IsDiskFull() const { return m_isDiskFull; }

  void Add(SaveJob job);
  size_t BatchSize() const { return m_batchSize; }
  std::vector<SaveResult> TakeResults();

  // Runs the waiting jobs on the calling thread, unless the worker has a batch in hand.
  void RunOnePass();
  // Returns when all jobs are done, or the worker has ended.
  void Finish();
  // Drops the waiting jobs, waits for the batch in hand, and drops all results.
  void Clear();

 private:
  void Loop();
  void RunBatch(std::unique_lock<std::mutex>& lock);

  std::thread m_thread;
  std::mutex m_mutex;  // guards all below
  std::condition_variable m_changed;
  std::vector<SaveJob> m_jobs;
  std::vector<SaveResult> m_results;
  bool m_isRunning = false, m_isStopAsked = false;
  std::atomic<size_t> m_batchSize = 0;
  std::atomic<bool> m_isDiskFull = false;
};

}  // namespace Assets
