/*
 * Carries clips and markers past a moving time and calls them in order. Play copies the timeline's
 * plan into a new Run, and Move then walks the plan's moments up to the frame's time, playing the
 * clips that are inside between one moment and the next. Clips, markers and listeners may pause,
 * jump, stop or restart the player from within their calls. So Move keeps its own hold on the Run
 * and asks between steps whether it is still the current one.
 */
#include "engine/animation/TimelinePlayer.h"

#include <algorithm>
#include <utility>

#include "engine/animation/ClipCursor.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

constexpr double kClose = ClipCursor::kClose;

}  // namespace

// The state of one run, from Begin to LeaveAll. behaviours and isInside share their index with
// plan.clips, and wasEmitted with plan.markers.
struct TimelinePlayer::Run {
  Timeline::Plan plan;
  double duration;
  std::vector<std::unique_ptr<ClipBehaviour>> behaviours;  // one for each clip
  std::vector<bool> isInside, wasEmitted;                  // of clips and of markers
  std::vector<size_t> entered;                             // the clips that are inside, in the order of their entry
  size_t next = 0;                                         // the index of the next moment
  bool hasJumped = true;
  bool wasHidden = false;  // the clips are paused until the next frame in which the player is shown
};

void TimelinePlayer::OnStart() {
  // Without the check of the phase, a player that was paused before its start would resume here,
  // because Play does that.
  if (m_playsAtStart && m_phase == Phase::Stopped) Play();
}
void TimelinePlayer::OnDisabled() {
  AnimatedComponent::OnDisabled();
  const std::shared_ptr<Run> run = m_run;
  if (!run) return;
  run->wasHidden = true;
  TellPaused(*run, true);
}
void TimelinePlayer::OnDestroyed() {
  LeaveAll();
}

void TimelinePlayer::SetTimeline(Timeline* timeline) {
  if (m_timeline.Get() == timeline) return;
  Stop();
  m_timeline = timeline;
}

void TimelinePlayer::Bind(std::string_view track, Node* node) {
  const auto binding = std::ranges::find(m_bindings, track, &TrackBinding::track);
  if (binding == m_bindings.end()) {
    m_bindings.push_back({std::string(track), node});
  } else {
    binding->node = node;
  }
}
Node* TimelinePlayer::BoundTo(std::string_view track) const {
  const auto binding = std::ranges::find(m_bindings, track, &TrackBinding::track);
  return binding == m_bindings.end() ? nullptr : binding->node.Get();
}

void TimelinePlayer::Play() {
  if (m_phase == Phase::Paused) return Resume();
  if (m_phase == Phase::Playing || !m_timeline) return;
  m_phase = Phase::Playing;
  Begin();
  if (IsActiveAndEnabled()) NoteBeginning();
}
void TimelinePlayer::Pause() {
  if (m_phase == Phase::Playing) SetPaused(true);
}
void TimelinePlayer::Resume() {
  if (m_phase == Phase::Paused) SetPaused(false);
}

void TimelinePlayer::SetPaused(bool isPaused) {
  m_phase = isPaused ? Phase::Paused : Phase::Playing;
  const std::shared_ptr<Run> run = m_run;
  // While wasHidden is set the clips are already paused, and Move tells them to go on in the next
  // frame that it plays. This also holds after a pause, a hiding and a showing, since Move returns
  // before it clears the flag.
  if (isPaused || !run->wasHidden) TellPaused(*run, isPaused);
}

void TimelinePlayer::TellPaused(Run& run, bool isPaused) {
  for (size_t clip = 0; clip < run.behaviours.size(); ++clip) {
    if (run.isInside[clip]) Guarded([&] { run.behaviours[clip]->OnPaused(isPaused); });
  }
}

void TimelinePlayer::Stop() {
  if (m_phase == Phase::Stopped) return;
  // Comes first, so that behaviours already see IsPlaying as false and a Stop from within their
  // calls returns at once.
  m_phase = Phase::Stopped;
  m_time = 0;
  LeaveAll();
  stopped.ForEach([this](const auto& listener) { Guarded([&] { listener(this); }); });
}

void TimelinePlayer::SetTime(double seconds) {
  m_time = std::max(seconds, 0.0);
  // Without a Run nothing needs noting, since each new one begins with hasJumped set.
  if (m_run) m_run->hasJumped = true;
}

void TimelinePlayer::Begin() {
  const auto run = std::make_shared<Run>();
  run->plan = m_timeline->MakePlan();
  run->duration = m_timeline->Duration();
  for (const Timeline::PlacedClip& placed : run->plan.clips) run->behaviours.push_back(placed.clip->MakeBehaviour());
  run->isInside.resize(run->plan.clips.size());
  run->wasEmitted.resize(run->plan.markers.size());
  m_run = run;
  for (const TimelineTrack* track : m_timeline->Tracks()) {
    if (track) Guarded([&] { track->OnStarted(BoundTo(track->Name()), m_time); });
  }
}

void TimelinePlayer::Move(const FrameTimes& times) {
  const std::shared_ptr<Run> run = m_run;  // clips and markers may end it
  if (m_phase != Phase::Playing) return;
  if (std::exchange(run->wasHidden, false)) TellPaused(*run, false);
  if (run->hasJumped) EnterAndLeave(*run);
  const auto goesOn = [&] { return m_run == run && m_phase == Phase::Playing && !run->hasJumped; };
  // With 1 s played, a frame of 0.5 s and a marker at 1.2 s, the clips play 0.2 s, the marker is
  // told, and they play another 0.3 s.
  const double until = std::min(m_time + times.game, run->duration);
  while (goesOn() && run->next < run->plan.moments.size()) {
    const Timeline::Moment moment = run->plan.moments[run->next];
    if (moment.time > until + kClose) break;
    PlayClips(*run, moment.time);
    // If a clip has paused the player here, next still points to this moment, which is then passed
    // after Resume. Once next has moved on, a pause within Pass can't repeat it.
    if (!goesOn()) return;
    ++run->next;
    // Clips that last to the end are left by the stop.
    if (moment.kind == Timeline::Moment::Kind::Leave && moment.time >= run->duration - kClose) continue;
    Pass(*run, moment);
  }
  if (!goesOn()) return;
  PlayClips(*run, until);
  if (goesOn() && until >= run->duration - kClose) Stop();
}

// After a jump, or at the beginning: enters the clips that contain the new time. Those that begin exactly then are
// entered as ordinary moments.
void TimelinePlayer::EnterAndLeave(Run& run) {
  // Cleared first, so that a SetTime from a clip below sets it again and the next Move repeats the
  // work for the newer time.
  run.hasJumped = false;
  const double time = m_time;
  run.next =
      std::ranges::lower_bound(run.plan.moments, time - kClose, {}, &Timeline::Moment::time) - run.plan.moments.begin();
  // Leaving comes first, so clips that enter cover only those that hold the new time as well.
  // After a jump to exactly 2 s, a clip of 2 to 5 s is left if it was inside, and its moment at 2
  // s enters it.
  for (const auto kind : {Timeline::Moment::Kind::Leave, Timeline::Moment::Kind::Enter}) {
    for (size_t clip = 0; clip < run.plan.clips.size() && m_run.get() == &run; ++clip) {
      const TimelineClip* source = run.plan.clips[clip].clip;
      const bool holdsTime = source && source->Start() < time - kClose && source->End() > time + kClose;
      if (holdsTime == (kind == Timeline::Moment::Kind::Enter)) Pass(run, {time, kind, clip});
    }
  }
}

void TimelinePlayer::PlayClips(Run& run, double until) {
  const double seconds = until - m_time;
  if (seconds <= 0) return;
  // Set before the calls, because a behaviour may read Time, as StatePlay does.
  m_time = until;
  for (size_t clip = 0; clip < run.behaviours.size(); ++clip) {
    if (run.isInside[clip]) Guarded([&] { run.behaviours[clip]->OnPlayed(seconds); });
  }
}

void TimelinePlayer::Pass(Run& run, const Timeline::Moment& moment) {
  if (moment.kind == Timeline::Moment::Kind::Marker) return Tell(run, moment.index);
  const bool enters = moment.kind == Timeline::Moment::Kind::Enter;
  if (run.isInside[moment.index] == enters) return;
  run.isInside[moment.index] = enters;
  ClipBehaviour& behaviour = *run.behaviours[moment.index];
  if (enters) {
    behaviour.player = this;
    const TimelineTrack* track = run.plan.clips[moment.index].track;
    behaviour.target = track ? BoundTo(track->Name()) : nullptr;
  }
  const auto isOnTrack = [&](size_t clip) {
    return run.plan.clips[clip].track.IsSame(run.plan.clips[moment.index].track);
  };
  if (enters) {
    for (const size_t clip : run.entered) run.behaviours[clip]->isCovered |= isOnTrack(clip);
    behaviour.isCovered = false;
    run.entered.push_back(moment.index);
    return Guarded([&] { behaviour.OnEntered(); });
  }
  // If A, B and C overlap on a track and C leaves, B is the last that remains: it is uncovered and
  // A stays covered. If B leaves first, C is found, which wasn't covered, so nothing is uncovered.
  std::erase(run.entered, moment.index);
  const auto last = std::ranges::find_if(run.entered.rbegin(), run.entered.rend(), isOnTrack);
  behaviour.othersGoOn = last != run.entered.rend();
  // Looked up before OnLeft, which may empty the entered list by stopping the player.
  ClipBehaviour* uncovered = behaviour.othersGoOn ? run.behaviours[*last].get() : nullptr;
  Guarded([&] { behaviour.OnLeft(); });
  if (uncovered && std::exchange(uncovered->isCovered, false)) Guarded([&] { uncovered->OnUncovered(); });
}

void TimelinePlayer::Tell(Run& run, size_t index) {
  const Timeline::PlacedMarker& placed = run.plan.markers[index];
  if (!placed.marker || (run.wasEmitted[index] && placed.marker->IsEmittedOnce())) return;
  run.wasEmitted[index] = true;
  Node* bound = placed.track ? BoundTo(placed.track->Name()) : nullptr;
  Node& node = bound ? *bound : GetNode();
  Guarded([&] { placed.marker->OnPassed(node); });
  const std::vector<Component*> components = node.Components();
  for (Component* component : components) {
    if (IsDestroyed() || !placed.marker) return;
    auto* receiver = component->IsDestroyed() ? nullptr : dynamic_cast<TimelineReceiver*>(component);
    if (receiver) Guarded([&] { receiver->OnMarker(*this, *placed.marker); });
  }
}

void TimelinePlayer::LeaveAll() {
  // Taken out of m_run first, so a second call finds nothing and a Play from OnLeft gets a Run of
  // its own.
  const std::shared_ptr<Run> run = std::move(m_run);
  if (!run) return;
  for (const size_t clip : std::exchange(run->entered, {})) {
    run->isInside[clip] = false;
    run->behaviours[clip]->othersGoOn = false;
    Guarded([&] { run->behaviours[clip]->OnLeft(); });
  }
}

}  // namespace Engine
