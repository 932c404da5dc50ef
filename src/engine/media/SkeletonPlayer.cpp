/*
 * Keeps the time of animations on numbered tracks and tells listeners about each completed pass.
 * SetAnimation puts a new track object into a slot, Advance goes through the tracks once a step,
 * and TellPasses compares the passes completed before and after the time is added.
 */
#include "engine/media/SkeletonPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Error.h"
#include "engine/values/Repeats.h"

namespace Engine {

constexpr int32_t kMostTracks = 64;
constexpr double kRounding = 1e-6;  // seconds; frame times add up with errors

const SkeletonClip* SkeletonData::Find(std::string_view name) const {
  const auto clip = std::ranges::find(animations, name, &SkeletonClip::name);
  return clip == animations.end() ? nullptr : &*clip;
}

const std::string& SkeletonPlayer::AnimationName() const {
  static const std::string none;
  return m_tracks.empty() || !m_tracks[0] ? none : m_tracks[0]->name;
}

void SkeletonPlayer::SetAnimationName(const std::string& name) {
  if (!name.empty()) return SetAnimation(0, name, loop);
  // The emptied slot remains, so StartFirstAnimation still finds a list that isn't empty and
  // starts nothing.
  if (!m_tracks.empty()) m_tracks[0] = nullptr;
}

void SkeletonPlayer::SetAnimation(int32_t track, const std::string& name, bool loop) {
  if (track < 0 || track >= kMostTracks) throw RangeError("There is no track " + std::to_string(track));
  const SkeletonClip* clip = skeleton ? skeleton->Find(name) : nullptr;
  // An unknown name only warns, and what was playing on the track goes on.
  if (!clip) {
    const std::string owner = skeleton ? "Skeleton \"" + skeleton->Name() + "\"" : "A missing skeleton";
    return WarnOfMistake(owner + " has no animation \"" + name + "\"");
  }
  if (m_tracks.size() <= static_cast<size_t>(track)) m_tracks.resize(track + 1);
  // Even the same animation gets a new object, by which TellPasses notices that a listener has
  // replaced the track.
  m_tracks[track] = std::make_shared<SkeletonTrack>(SkeletonTrack{name, loop, 0, 0, clip->length});
}

std::shared_ptr<SkeletonTrack> SkeletonPlayer::Track(int32_t index) const {
  return index >= 0 && static_cast<size_t>(index) < m_tracks.size() ? m_tracks[index] : nullptr;
}

void SkeletonPlayer::StartFirstAnimation() {
  // Tracks survive disabling, so enabling again continues them.
  if (!firstAnimation.empty() && m_tracks.empty()) SetAnimationName(firstAnimation);
}

void SkeletonPlayer::Advance(float seconds) {
  if (!(seconds > 0)) return;
  // Completion listeners may start something else, which begins with the next step.
  const auto playing = m_tracks;
  // The copied pointers also keep a track alive while its own listeners replace it.
  for (size_t i = 0; i < playing.size(); ++i) {
    if (playing[i]) TellPasses(playing[i], i, seconds);
  }
}

void SkeletonPlayer::TellPasses(const std::shared_ptr<SkeletonTrack>& track, size_t index, float seconds) {
  const double length = track->Length();
  const auto passes = [&] {
    // With a length of 1.5, going from 2.98 to 3.02 raises the count from 1 to 2, so one pass is
    // told. A clip without length completes once, as soon as any time has passed.
    const double count = length > 0 ? std::floor((track->time + kRounding) / length) : track->time > 0;
    return track->loop ? count : std::min(count, 1.0);
  };
  const double before = passes();
  track->time += seconds;
  const double after = passes();
  // The time has already been added in full, so passes beyond kMostRepeats are dropped, not told
  // later. The rest are also dropped once a listener changes the track.
  for (int left = static_cast<int>(std::min<double>(kMostRepeats, after - before));
       left > 0 && track == Track(static_cast<int32_t>(index)); --left) {
    completed(*track);
  }
}

}  // namespace Engine
