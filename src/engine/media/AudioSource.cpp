/*
 * Works out from the clock which sounds of a source can be heard, how loud and at which position;
 * it plays nothing itself. A voice stores only its start, and its age is the difference to Now.
 * Pausing freezes Now, and GoOn shifts the starts by the length of the pause. Sounds gives the
 * current state to whoever asks, while Move clears away what has ended. Starts, pauses and ends
 * are also noted in SoundRecord.
 */
#include "engine/media/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Clock.h"
#include "engine/media/AudioListener.h"
#include "engine/media/SoundRecord.h"
#include "engine/scene/Moment.h"
#include "engine/scene/Node.h"

namespace Engine {

namespace {

std::vector<AudioSource*>& EnabledSources() {
  static std::vector<AudioSource*> sources;
  return sources;
}

}  // namespace

// This is the live list, so enabling or disabling a source while walking through it breaks the
// iteration.
const std::vector<AudioSource*>& AudioSource::Enabled() {
  return EnabledSources();
}

// Begins at 1, so the default id 0 of a PlayingSound belongs to no voice.
int64_t AudioSource::NextVoiceId() {
  static int64_t last = 0;
  return ++last;
}

double AudioSource::Now() const {
  return m_pausedAt.value_or(Clock::AwakeTime());
}

bool AudioSource::IsOver(const Voice& voice) const {
  return !voice.clip || HasCome(voice.start + voice.clip->Length(), Now());
}

// Assigning another clip ends the main voice at once. A looping one never ends by its age.
bool AudioSource::IsMainOver() const {
  if (!m_main || !m_main->clip || m_main->clip != clip) return true;
  return !loop && IsOver(*m_main);
}

void AudioSource::Play() {
  if (!IsActiveAndEnabled() || !clip) return;
  // The pause must end first: otherwise Now would still give the moment of the pause, and the
  // other voices would miss their shift.
  GoOn();
  m_main = Voice{clip, Now()};
  SoundRecord::Add(SoundRecord::Kind::Started, *this, clip);
}

void AudioSource::PlayOnce(AudioClip* sound, float loudness) {
  if (!IsActiveAndEnabled() || !sound) return;
  // During a pause this starts at the frozen moment, so the sound waits and begins with GoOn.
  m_others.push_back({sound, Now(), loudness});
  SoundRecord::Add(SoundRecord::Kind::StartedOnce, *this, sound);
}

void AudioSource::Pause() {
  // Also false when already paused, so a second call does not move the moment of the pause.
  if (!IsPlaying()) return;
  m_pausedAt = Now();
  SoundRecord::Add(SoundRecord::Kind::Paused, *this, clip);
}

void AudioSource::GoOn() {
  if (!m_pausedAt) return;
  // Started at 10, paused at 12 and resumed at 15, a voice gets the start 13 and is 2 seconds old,
  // as before.
  const double pause = Clock::AwakeTime() - *m_pausedAt;
  m_pausedAt.reset();
  if (m_main) m_main->start += pause;
  for (Voice& voice : m_others) voice.start += pause;
  SoundRecord::Add(SoundRecord::Kind::WentOn, *this, clip);
}

void AudioSource::Stop() {
  // Noted before the voices are cleared, since IsPlaying looks at them.
  if (IsPlaying() || m_pausedAt) SoundRecord::Add(SoundRecord::Kind::Stopped, *this, clip);
  m_main.reset();
  m_others.clear();
  m_pausedAt.reset();
}

bool AudioSource::IsPlaying() const {
  if (m_pausedAt) return false;
  return !IsMainOver() || std::ranges::any_of(m_others, [&](const Voice& voice) { return !IsOver(voice); });
}

float AudioSource::Time() const {
  if (IsMainOver()) return 0;
  const double time = Now() - m_main->start, length = m_main->clip->Length();
  return static_cast<float>(loop && length > 0 ? std::fmod(time, length) : time);
}

void AudioSource::SetTime(float seconds) {
  // Moves the start into the past instead of storing a position. Without a loop, the full length
  // ends the clip.
  if (!IsMainOver()) m_main->start = Now() - std::clamp<double>(seconds, 0, m_main->clip->Length());
}

// The attenuation by distance from the listener. Without a listener there is none.
float AudioSource::PartHeard() const {
  const AudioListener* listener = AudioListener::Current();
  if (!listener) return 1;
  const float distance = Vector3::Distance(GetNode().Position(), listener->GetNode().Position());
  // With a minimum of 1, a distance of 4 gives 0.25 when logarithmic. Beyond the maximum that part
  // stays constant, whereas the linear one is 0 there.
  const float counted = std::min(distance, maxDistance);
  float part = 1;
  if (rolloff == AudioRolloff::Logarithmic) {
    if (counted > minDistance) part = minDistance / counted;
  } else if (distance > minDistance) {
    // Divides only when the distance lies between the two limits, so the divisor is above 0.
    part = distance < maxDistance ? (maxDistance - distance) / (maxDistance - minDistance) : 0;
  }
  // Blends between no fading and all of it: a part of 0.25 at a blend of 0.5 becomes 0.625.
  return 1 + (part - 1) * std::clamp(spatialBlend, 0.0f, 1.0f);
}

std::vector<PlayingSound> AudioSource::Sounds() const {
  std::vector<PlayingSound> sounds;
  if (m_pausedAt) return sounds;
  // A muted source still lists its sounds, at volume 0, so they keep their ids and go on in time.
  const float heard = mute ? 0 : std::clamp(volume, 0.0f, 1.0f) * PartHeard();
  if (!IsMainOver()) sounds.push_back({m_main->clip, heard, m_main->id, Time(), loop});
  for (const Voice& voice : m_others) {
    if (!IsOver(voice)) sounds.push_back({voice.clip, heard * voice.loudness, voice.id, Now() - voice.start});
  }
  return sounds;
}

void AudioSource::OnEnabled() {
  AnimatedComponent::OnEnabled();
  EnabledSources().push_back(this);
  if (playOnAwake) Play();
}

void AudioSource::OnDisabled() {
  AnimatedComponent::OnDisabled();
  std::erase(EnabledSources(), this);
  Stop();
}

// Drops finished sounds and discounts the completed passes of a loop, so that it ends with the current pass when
// looping is switched off.
void AudioSource::Move(const FrameTimes& /*times*/) {
  if (m_pausedAt) return;
  std::erase_if(m_others, [&](const Voice& voice) { return IsOver(voice); });
  if (m_main && IsMainOver()) {
    // Names the voice's own clip, because the member may already hold another one.
    SoundRecord::Add(SoundRecord::Kind::Ended, *this, m_main->clip);
    m_main.reset();
  }
  if (!m_main || !loop) return;
  const double length = m_main->clip->Length();
  // With a length of 3 and an age of 7 the start moves by 6 and the age becomes 1. If looping is
  // switched off now, 2 seconds remain; at an age of 7 it would end at once.
  if (length > 0) m_main->start += std::floor((Now() - m_main->start) / length) * length;
}

}  // namespace Engine
