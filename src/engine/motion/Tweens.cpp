#include "engine/motion/Tweens.h"

#include <algorithm>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct TweenState {
  std::vector<TweenHandle> all;                 // in the order of making
  std::vector<std::weak_ptr<Tween>> beginning;  // made since the last tween stage
  bool isStepping = false;
  void ResetForTests() { Tweens::Clear(); }
};

std::vector<TweenHandle>& All() {
  return FreshState<TweenState>().all;
}

// A step drops the ended ones. Who ends and makes tweens a thousand times between two steps would search longer each
// time, so a search that meets mostly ended ones drops them, too.
template <class Chosen>
std::vector<TweenHandle> Choose(const Chosen& isChosen) {
  constexpr size_t kFew = 100;
  std::vector<TweenHandle> chosen;
  size_t ended = 0;
  for (const TweenHandle& tween : All()) {
    if (!tween->IsAlive()) {
      ++ended;
    } else if (isChosen(tween)) {
      chosen.push_back(tween);
    }
  }
  const bool isWorthIt = ended > kFew && ended > All().size() / 2;
  if (isWorthIt && !FreshState<TweenState>().isStepping) {
    std::erase_if(All(), [](const TweenHandle& tween) { return !tween->IsAlive(); });
  }
  return chosen;
}

void KillEach(const std::vector<TweenHandle>& tweens, bool complete) {
  for (const TweenHandle& tween : tweens) tween->Kill(complete);
}

void Each(const std::vector<TweenHandle>& tweens, void (Tween::*act)()) {
  for (const TweenHandle& tween : tweens) (tween.get()->*act)();
}

}  // namespace

TweenHandle Tweens::Start(TweenHandle tween) {
  FrameLoop::Set(FrameTask::Tweens, [] { Step(false, Clock::Delta(), Clock::UnscaledDelta()); });
  FrameLoop::Set(FrameTask::LateTweens, [] { Step(true, Clock::Delta(), Clock::UnscaledDelta()); });
  FrameLoop::Set(FrameTask::TweenBeginnings, ShowBeginnings);
  FrameLoop::NoteBeginning();
  All().push_back(tween);
  FreshState<TweenState>().beginning.push_back(tween);
  return tween;
}

Sequence::Handle Tweens::Row() {
  const auto sequence = std::make_shared<Sequence>();
  Start(sequence);
  return sequence;
}

std::vector<TweenHandle> Tweens::Live() {
  return Choose([](const TweenHandle& tween) { return !tween->m_isPart; });
}

std::vector<TweenHandle> Tweens::Of(const TweenTarget& target, Id id) {
  // Tweens without a target belong to nobody: whoever looks for those of a missing object must not get them all.
  if (target == TweenTarget() && !id) return {};
  return Choose([&](const TweenHandle& tween) {
    return tween->m_target == target && (!id || tween->m_id == *id) && !tween->m_isPart;
  });
}

void Tweens::Kill(const TweenTarget& target, bool complete, Id id) {
  KillEach(Of(target, id), complete);
}
void Tweens::KillAll(bool complete) {
  KillEach(Live(), complete);
}
void Tweens::Pause(const TweenTarget& target, Id id) {
  Each(Of(target, id), &Tween::Pause);
}
void Tweens::PauseAll() {
  Each(Live(), &Tween::Pause);
}
void Tweens::Play(const TweenTarget& target, Id id) {
  Each(Of(target, id), &Tween::Play);
}
void Tweens::PlayAll() {
  Each(Live(), &Tween::Play);
}
void Tweens::Restart(const TweenTarget& target, Id id) {
  Each(Of(target, id), &Tween::Restart);
}
void Tweens::RestartAll() {
  Each(Live(), &Tween::Restart);
}

void Tweens::ShowBeginnings() {
  for (const std::weak_ptr<Tween>& one : std::exchange(FreshState<TweenState>().beginning, {})) {
    const TweenHandle tween = one.lock();
    if (tween && !tween->m_isPart) tween->ShowBeginning();
  }
}

void Tweens::Step(bool late, float delta, float unscaledDelta) {
  if (!late) FreshState<TweenState>().beginning.clear();
  // Callbacks make and end tweens: new ones wait for the next frame, ended ones keep their slots until the loop is
  // over.
  const size_t count = All().size();
  FreshState<TweenState>().isStepping = true;
  for (size_t i = 0; i < count && i < All().size(); ++i) {
    const TweenHandle tween = All()[i];
    if (tween->m_isLate != late || tween->m_isPart) continue;
    tween->Step(tween->m_isUnscaled ? unscaledDelta : delta);
  }
  FreshState<TweenState>().isStepping = false;
  std::erase_if(All(), [](const TweenHandle& tween) { return tween->m_isPart || !tween->IsAlive(); });
}

void Tweens::Clear() {
  const std::vector<TweenHandle> tweens = std::move(All());
  All().clear();
  for (const TweenHandle& tween : tweens) tween->End(true);
}

}  // namespace Engine
