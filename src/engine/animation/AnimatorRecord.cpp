#include "engine/animation/AnimatorRecord.h"

#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

bool g_isOn = false;
std::vector<AnimatorRecord::Entry> g_entries;

}  // namespace

void AnimatorRecord::Begin() {
  SceneControl::AtReset(End);
  g_entries.clear();
  g_isOn = true;
}
void AnimatorRecord::End() {
  g_isOn = false;
  g_entries.clear();
}

bool AnimatorRecord::IsOn() {
  return g_isOn;
}

const std::vector<AnimatorRecord::Entry>& AnimatorRecord::Entries() {
  return g_entries;
}

std::vector<std::string> AnimatorRecord::Of(Kind kind, const Animator* animator) {
  std::vector<std::string> names;
  for (const Entry& entry : g_entries) {
    if (entry.kind == kind && (!animator || entry.animator.Get() == animator)) names.push_back(entry.name);
  }
  return names;
}

void AnimatorRecord::Add(const Animator& animator, Kind kind, std::string_view name) {
  if (g_isOn) g_entries.push_back({&animator, kind, std::string(name)});
}

}  // namespace Engine
