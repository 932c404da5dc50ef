#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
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
  // Saves a record after the jobs that have come by then. One that still waits is replaced.
  void SetRecordSave(std::function<void()> save);
  size_t BatchSize() const { return m_batchSize; }
  std::vector<SaveResult> TakeResults();

  // Runs the waiting jobs on the calling thread, unless the worker has a batch in hand.
  void RunOnePass();
  // Returns when all jobs are done, or the worker has ended.
  void Finish();
  // Drops all that waits, waits for what is in hand, and drops all results.
  void Clear();

 private:
  void Loop();
  void RunPass(std::unique_lock<std::mutex>& lock);
  void RunBatch(std::unique_lock<std::mutex>& lock);

  std::thread m_thread;
  std::mutex m_mutex;  // guards all below
  std::condition_variable m_changed;
  std::vector<SaveJob> m_jobs;
  std::function<void()> m_recordSave;
  std::vector<SaveResult> m_results;
  bool m_isRunning = false, m_isStopAsked = false;
  bool m_isInPass = false;  // on whichever thread
  std::atomic<size_t> m_batchSize = 0;
  std::atomic<bool> m_isDiskFull = false;
};

}  // namespace Assets
