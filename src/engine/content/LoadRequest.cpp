/*
 * Runs asynchronous loads and gives tests control over them, with one shared state for both. Begin
 * lists a request as running and posts a task that finishes it later. If loads are held when that
 * task runs, the request stays listed until it is finished by name or all are released. The
 * loading itself happens in Finish, in one go.
 */
#include "engine/content/LoadRequest.h"

#include <algorithm>

#include "engine/content/LoadControl.h"
#include "engine/device/Guarded.h"
#include "engine/device/Work.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

struct LoadState {
  std::vector<std::shared_ptr<LoadRequest>> running;
  bool isHeld = false;
  std::vector<std::string> toFail, unloaded;
};
LoadState& Loads() {
  return FreshState<LoadState>();
}

// Gives the first match when several loads share a name. The returned pointer keeps the request
// alive while Finish takes it off the list.
std::shared_ptr<LoadRequest> FindRunning(std::string_view name) {
  const auto request =
      std::ranges::find_if(Loads().running, [&](const auto& running) { return running->Name() == name; });
  return request == Loads().running.end() ? nullptr : *request;
}

}  // namespace

std::shared_ptr<LoadRequest> LoadRequest::Begin(std::string_view name, Work work) {
  const auto request = std::make_shared<LoadRequest>();
  request->m_name = name;
  request->m_work = std::move(work);
  LoadControl::Enter(request);
  return request;
}

std::vector<Asset*> LoadRequest::Results() const {
  std::vector<Asset*> results;
  for (const Ref<Asset>& asset : m_results) {
    if (asset) results.push_back(asset);
  }
  return results;
}

void LoadRequest::Finish() {
  // A request can be finished by name before its posted task runs; the task then ends here.
  if (m_isDone) return;
  // Taken off the list before the work runs, so work that looks at the running loads doesn't meet
  // its own request.
  std::erase_if(Loads().running, [this](const auto& running) { return running.get() == this; });
  // If the work throws, the lines below still run, and the request is done without results.
  Guarded([&] {
    for (Asset* asset : m_work()) m_results.push_back(asset);
  });
  // Frees what the work has captured, since callers may keep a finished request for long.
  m_work = nullptr;
  m_progress = 1;
  m_isDone = true;
}

void LoadControl::Enter(const std::shared_ptr<LoadRequest>& request) {
  Loads().running.push_back(request);
  // The task shares ownership, so the load goes on even if the caller drops the request. Holding
  // is tested when the task runs, so it also catches loads begun before Hold.
  Post([request] {
    if (!Loads().isHeld) request->Finish();
  });
}

std::vector<std::string> LoadControl::Running() {
  std::vector<std::string> names;
  for (const auto& request : Loads().running) names.push_back(request->Name());
  return names;
}

void LoadControl::Hold() {
  Loads().isHeld = true;
}

void LoadControl::Finish(std::string_view name) {
  if (const auto request = FindRunning(name)) request->Finish();
}

void LoadControl::Release() {
  // Cleared first, so loads begun from now on end by themselves. The loop asks for the front anew
  // each time because finishing one load changes the list.
  Loads().isHeld = false;
  while (!Loads().running.empty()) std::shared_ptr(Loads().running.front())->Finish();
}

void LoadControl::FailNext(std::string_view name) {
  Loads().toFail.emplace_back(name);
}

void LoadControl::ThrowIfToFail(std::string_view name) {
  const auto failure = std::ranges::find(Loads().toFail, name);
  if (failure == Loads().toFail.end()) return;
  // Removes one entry only: a name noted twice makes two loads fail.
  Loads().toFail.erase(failure);
  throw FormatError("\"" + std::string(name) + "\" is damaged");
}

const std::vector<std::string>& LoadControl::Unloaded() {
  return Loads().unloaded;
}
void LoadControl::NoteUnloaded(std::string_view name) {
  // Only tests read them; a long game must not collect them without end.
  constexpr size_t kMost = 1000;
  if (Loads().unloaded.size() < kMost) Loads().unloaded.emplace_back(name);
}

}  // namespace Engine
