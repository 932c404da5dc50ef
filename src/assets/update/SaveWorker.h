#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "assets/update/SaveJob.h"
#include "assets/update/StoreSweep.h"

namespace Assets {

// The one thread of the update. It waits for jobs, runs all that have come as one batch, and hands their results back
// through one queue. The main thread calls all methods.
class SaveWorker {
 public:
  ~SaveWorker() { Stop(); }

  void Start();  // unless it is running
  void Stop();   // after the batch in hand; a sweep is called off
  // While the flag is set the thread ends after its batch, and a failure makes it forget what that batch had saved.
  void SetDiskFull(bool isFull);
  bool IsDiskFull() const { return m_isDiskFull; }

  void Add(SaveJob job);
  // Sweeps the store while no job waits.
  void AddSweep(StoreSweep sweep);
  bool IsRemovingTemporaryFiles() const { return m_temporarySweeps > 0; }
  // Saves a record after the jobs that have come by then. One that still waits is replaced.
  void SetRecordSave(std::function<void()> save);
  size_t BatchSize() const { return m_batchSize; }
  std::vector<SaveResult> TakeResults();

  // Runs the waiting jobs on the calling thread, unless the worker has a batch in hand.
  void RunOnePass();
  // Returns when all jobs are done, or the worker has ended.
  void Finish();
  // Drops all that waits, calls off a sweep, waits for what else is in hand, and drops all results.
  void Clear();

 private:
  void Loop();
  bool HasUrgentWork() const { return !m_jobs.empty() || m_recordSave; }
  bool CanSweep() const { return !m_sweeps.empty() && !m_isSweepCalledOff; }
  void RunPass(std::unique_lock<std::mutex>& lock);
  void RunSweeps(std::unique_lock<std::mutex>& lock);
  void EndSweeps(std::unique_lock<std::mutex>& lock);  // calls them off, unless they are done in a moment
  void RunBatch(std::unique_lock<std::mutex>& lock);

  std::thread m_thread;
  std::mutex m_mutex;  // guards all below
  std::condition_variable m_changed;
  std::vector<StoreSweep> m_sweeps;  // but for those in hand
  std::vector<SaveJob> m_jobs;
  std::function<void()> m_recordSave;
  std::vector<SaveResult> m_results;
  bool m_isRunning = false, m_isStopAsked = false;
  bool m_isInPass = false;  // on whichever thread
  size_t m_sweepCount = 0;  // with those in hand
  bool m_isSweepCalledOff = false;
  std::atomic<size_t> m_temporarySweeps = 0;
  std::atomic<size_t> m_batchSize = 0;
  std::atomic<bool> m_isDiskFull = false;
};

}  // namespace Assets
