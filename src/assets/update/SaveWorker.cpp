/*
 * Runs update jobs, sweeps and record saves in passes, normally on one background thread and,
 * through RunOnePass, on the caller's. A pass takes its work from the shared members under
 * m_mutex, releases the lock for the slow part, and takes it again to hand over what came of it.
 * The order within a pass is sweeps, jobs, record. m_isInPass keeps two passes from overlapping,
 * and those who wait for a change of state sleep on m_changed.
 */
#include "assets/update/SaveWorker.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <utility>

#include "base/runtime/Debuger.h"
#include "core/device/GameUtil.h"
#include "core/files/CrashSink.h"

namespace Assets {
namespace {

// After an unexpected error the asset is fetched again like any other that failed.
SaveResult RunGuarded(const SaveJob& job) {
  // An exception that left the thread's function would terminate the program. The failed result
  // carries the asset, so that the receiver knows which one it was.
  try {
    return job.Run();
  } catch (const std::exception& error) {
    CrashSink::Current().ReportException(error, "ProcessAssetsLoading2SaveFile Error!");
    SaveResult failed;
    failed.asset = job.Asset();
    return failed;
  }
}

}  // namespace

void SaveWorker::Start() {
  std::unique_lock lock(m_mutex);
  if (m_isRunning) return;
  // A thread that ended by itself, say on a full disk, is still joinable, and assigning to
  // m_thread without the join would terminate the program.
  if (m_thread.joinable()) m_thread.join();  // it has left its loop and needs the lock no more
  m_isRunning = true;
  m_isStopAsked = m_isSweepCalledOff = false;
  m_thread = std::thread([this] { Loop(); });
}

void SaveWorker::Stop() {
  {
    // The lock must be released before the join, because Loop needs it to see the flag and to
    // leave.
    std::unique_lock lock(m_mutex);
    EndSweeps(lock);
    m_isStopAsked = true;
  }
  m_changed.notify_all();
  if (m_thread.joinable()) m_thread.join();
}

void SaveWorker::SetDiskFull(bool isFull) {
  const std::lock_guard lock(m_mutex);
  // The flag is atomic for those who read it without the lock. It is still set under the lock, so
  // that Loop can't miss it between its test and its sleep.
  m_isDiskFull = isFull;
  m_changed.notify_all();
}

void SaveWorker::Add(SaveJob job) {
  const std::lock_guard lock(m_mutex);
  m_jobs.push_back(std::move(job));
  m_changed.notify_all();
}

void SaveWorker::AddSweep(StoreSweep sweep) {
  const std::lock_guard lock(m_mutex);
  m_temporarySweeps += sweep.IsForTemporaryFiles();
  m_sweeps.push_back(std::move(sweep));
  ++m_sweepCount;
  m_changed.notify_all();
}

void SaveWorker::SetRecordSave(std::function<void()> save) {
  const std::lock_guard lock(m_mutex);
  m_recordSave = std::move(save);
  m_changed.notify_all();
}

std::vector<SaveResult> SaveWorker::TakeResults() {
  const std::lock_guard lock(m_mutex);
  return std::exchange(m_results, {});
}

void SaveWorker::RunOnePass() {
  std::unique_lock lock(m_mutex);
  // RunPass sets m_isInPass before it first releases the lock, so the test here can't be overtaken
  // by the worker. Sweeps alone start no pass on this thread.
  if (!m_isInPass && !m_isDiskFull && HasUrgentWork()) RunPass(lock);
}

void SaveWorker::Finish() {
  std::unique_lock lock(m_mutex);
  // Jobs in hand have already left m_jobs, so an empty queue isn't enough: with a batch of three,
  // m_batchSize stays 3 until their results are in m_results.
  m_changed.wait(lock, [this] { return m_batchSize == 0 && (m_jobs.empty() || !m_isRunning); });
}

void SaveWorker::Clear() {
  std::unique_lock lock(m_mutex);
  EndSweeps(lock);
  // Jobs and record go before the wait, so that no further pass takes them up. Sweeps and results
  // go after it, because the pass in hand may still put unfinished sweeps back and add results.
  m_jobs.clear();
  m_recordSave = nullptr;
  m_changed.wait(lock, [this] { return !m_isInPass; });
  m_sweeps.clear();
  m_sweepCount = m_temporarySweeps = 0;
  // Sweeps are allowed again, unless Stop has been called since the last Start.
  m_isSweepCalledOff = m_isStopAsked;
  m_results.clear();
}

void SaveWorker::Loop() {
  std::unique_lock lock(m_mutex);
  const auto mustEnd = [this] { return m_isStopAsked || m_isDiskFull || !GameUtil::IsPlaying(); };
  for (;;) {
    // The conditions to end are tested again after the wait and win over waiting work. Jobs that
    // are left then stay in m_jobs.
    m_changed.wait(lock, [&] { return mustEnd() || ((HasUrgentWork() || CanSweep()) && !m_isInPass); });
    if (mustEnd()) break;
    RunPass(lock);
  }
  m_isRunning = false;
  m_changed.notify_all();
  lock.unlock();
  Debuger::Log("[Download] Thread Stop");
}

void SaveWorker::RunPass(std::unique_lock<std::mutex>& lock) {
  m_isInPass = true;
  if (CanSweep()) RunSweeps(lock);
  if (!m_jobs.empty()) RunBatch(lock);
  // The record is taken only after the batch, so one that was set meanwhile is saved in this pass.
  // One that is set during save() stays for the next.
  if (const auto save = std::exchange(m_recordSave, nullptr)) {
    lock.unlock();
    save();
    lock.lock();
  }
  m_isInPass = false;
  m_changed.notify_all();
}

void SaveWorker::RunSweeps(std::unique_lock<std::mutex>& lock) {
  std::vector<StoreSweep> sweeps = std::exchange(m_sweeps, {});
  lock.unlock();
  // This takes the mutex itself, so the sweeps have to run with the lock released.
  const auto isInterrupted = [this] {
    const std::lock_guard guard(m_mutex);
    return m_isSweepCalledOff || HasUrgentWork();
  };
  std::vector<StoreSweep> unfinished;
  size_t temporary = 0;
  for (StoreSweep& sweep : sweeps) {
    if (!sweep.Run(isInterrupted)) {
      unfinished.push_back(std::move(sweep));
    } else if (sweep.IsForTemporaryFiles()) {
      ++temporary;
    }
  }
  lock.lock();
  // Unfinished sweeps stay counted: of three taken with one interrupted, the count falls by two.
  // The one that goes back keeps its list of files and continues from there.
  m_sweepCount -= sweeps.size() - unfinished.size();
  m_temporarySweeps -= temporary;
  std::ranges::move(unfinished, std::back_inserter(m_sweeps));
  m_changed.notify_all();
}

void SaveWorker::EndSweeps(std::unique_lock<std::mutex>& lock) {
  constexpr std::chrono::milliseconds kPatience(200);  // for what needn't be done again
  m_changed.wait_for(lock, kPatience, [this] { return m_sweepCount == 0 || !m_isRunning; });
  // A sweep in hand sees this before its next file, and CanSweep keeps the others from starting.
  m_isSweepCalledOff = true;
}

void SaveWorker::RunBatch(std::unique_lock<std::mutex>& lock) {
  const std::vector<SaveJob> batch = std::exchange(m_jobs, {});
  // It is set under the same lock that emptied m_jobs, so Finish never finds both at zero while
  // jobs are in hand.
  m_batchSize = batch.size();
  lock.unlock();

  std::vector<SaveResult> results;
  for (const SaveJob& job : batch) {
    SaveResult result = RunGuarded(job);
    // On a full disk the batch ends here. If the results so far are saved, failed, saved and the
    // fourth job fails, only the second result is handed on; the fourth job and those after it
    // leave none.
    if (!result.isSaved && m_isDiskFull) {
      std::erase_if(results, [](const SaveResult& earlier) { return earlier.isSaved; });
      break;
    }
    results.push_back(std::move(result));
  }

  lock.lock();
  for (SaveResult& result : results) m_results.push_back(std::move(result));
  m_batchSize = 0;
  m_changed.notify_all();
}

}  // namespace Assets
