/*
 * Keeps a single list of animator calls for tests to query. Add appends to it only while recording
 * is on, and Begin empties it and turns recording on.
 */
#include "engine/animation/AnimatorRecord.h"

#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct AnimatorRecording {
  bool isOn = false;
  std::vector<AnimatorRecord::Entry> entries;
};
AnimatorRecording& Recording() {
  return FreshState<AnimatorRecording>();
}

}  // namespace

void AnimatorRecord::Begin() {
  Recording().entries.clear();
  Recording().isOn = true;
}

bool AnimatorRecord::IsOn() {
  return Recording().isOn;
}

// The names keep the order of the calls, repeats included: playing "Run" twice gives it twice.
std::vector<std::string> AnimatorRecord::Of(Kind kind, const Animator* animator) {
  std::vector<std::string> names;
  for (const Entry& entry : Recording().entries) {
    if (entry.kind == kind && (!animator || entry.animator.Get() == animator)) names.push_back(entry.name);
  }
  return names;
}

void AnimatorRecord::Add(const Animator& animator, Kind kind, std::string_view name) {
  if (Recording().isOn) Recording().entries.push_back({&animator, kind, std::string(name)});
}

}  // namespace Engine
