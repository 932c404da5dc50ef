#include "engine/content/LoadRequest.h"

#include <algorithm>

#include "engine/content/LoadControl.h"
#include "engine/device/Guarded.h"
#include "engine/device/Work.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

std::vector<std::shared_ptr<LoadRequest>> g_running;
bool g_isHeld = false;
std::vector<std::string> g_toFail, g_unloaded;

std::shared_ptr<LoadRequest> FindRunning(std::string_view name) {
  const auto request = std::ranges::find_if(g_running, [&](const auto& running) { return running->Name() == name; });
  return request == g_running.end() ? nullptr : *request;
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
  if (m_isDone) return;
  std::erase_if(g_running, [this](const auto& running) { return running.get() == this; });
  Guarded([&] {
    for (Asset* asset : m_work()) m_results.push_back(asset);
  });
  m_work = nullptr;
  m_progress = 1;
  m_isDone = true;
}

void LoadControl::Enter(const std::shared_ptr<LoadRequest>& request) {
  SceneControl::AtReset(Reset);
  g_running.push_back(request);
  Post([request] {
    if (!g_isHeld) request->Finish();
  });
}

std::vector<std::string> LoadControl::Running() {
  std::vector<std::string> names;
  for (const auto& request : g_running) names.push_back(request->Name());
  return names;
}

void LoadControl::Hold() {
  g_isHeld = true;
}

void LoadControl::SetProgress(std::string_view name, float progress) {
  if (const auto request = FindRunning(name)) request->m_progress = progress;
}

void LoadControl::Finish(std::string_view name) {
  if (const auto request = FindRunning(name)) request->Finish();
}

void LoadControl::Release() {
  g_isHeld = false;
  while (!g_running.empty()) std::shared_ptr(g_running.front())->Finish();
}

void LoadControl::FailNext(std::string_view name) {
  g_toFail.emplace_back(name);
}

void LoadControl::ThrowIfToFail(std::string_view name) {
  const auto failure = std::ranges::find(g_toFail, name);
  if (failure == g_toFail.end()) return;
  g_toFail.erase(failure);
  throw FormatError("\"" + std::string(name) + "\" is damaged");
}

const std::vector<std::string>& LoadControl::Unloaded() {
  return g_unloaded;
}
void LoadControl::NoteUnloaded(std::string_view name) {
  SceneControl::AtReset(Reset);
  // Only tests read them; a long game must not collect them without end.
  constexpr size_t kMost = 1000;
  if (g_unloaded.size() < kMost) g_unloaded.emplace_back(name);
}

void LoadControl::Reset() {
  g_running.clear();
  g_isHeld = false;
  g_toFail.clear();
  g_unloaded.clear();
}

}  // namespace Engine
