/*
 * Keeps the playing voices and sums them into the device's buffer. Follow replaces the whole list,
 * but a voice known by its id keeps the place that Mix has reached, unless it has drifted too far.
 * Both hold the lock while they use the list.
 */
#include "desktop/sound/Mixer.h"

#include <algorithm>

namespace Desktop {
namespace {

// Less drift than this is the device's buffer or an uneven frame, and a jump would be heard as a click.
constexpr size_t kToleratedDrift = Mixer::kRate / 8;

// A loop may have turned round on one side only: of 48000 frames, places 47900 and 100 are 47800
// apart, and with the tolerated 6000 that reaches the length, so they are in step.
bool IsInStep(const Mixer::Voice& played, const Mixer::Voice& wanted) {
  const size_t drift = std::max(played.frame, wanted.frame) - std::min(played.frame, wanted.frame);
  return drift <= kToleratedDrift || (wanted.loops && drift + kToleratedDrift >= wanted.sound->Frames());
}

}  // namespace

void Mixer::Follow(std::vector<Voice> voices) {
  const std::lock_guard lock(m_lock);
  for (Voice& voice : voices) {
    const auto played = std::ranges::find(m_voices, voice.id, &Voice::id);
    if (played != m_voices.end()) {
      if (IsInStep(*played, voice)) voice.frame = played->frame;
    } else if (voice.frame <= kToleratedDrift) {
      voice.frame = 0;  // it began during this frame, and keeps its attack
    }
  }
  // The old voices go with the parameter, after the lock is released, so destroying a sound does
  // not hold up Mix.
  m_voices.swap(voices);
}

void Mixer::Mix(std::span<float> output) {
  std::ranges::fill(output, 0.0f);
  const std::lock_guard lock(m_lock);
  m_piece.resize(output.size());
  for (Voice& voice : m_voices) {
    const size_t frames = voice.sound->Frames();
    for (size_t at = 0; at + kChannels <= output.size();) {
      if (voice.frame >= frames && voice.loops) voice.frame = 0;
      if (voice.frame >= frames) break;
      const size_t wanted = std::min(output.size() - at, (frames - voice.frame) * kChannels);
      const size_t count = voice.sound->Read(voice.frame, {m_piece.data(), wanted / kChannels * kChannels});
      // The voice keeps its frame, so the next call asks for the same one again.
      if (count == 0) break;
      for (size_t sample = 0; sample < count * kChannels; ++sample)
        output[at + sample] += m_piece[sample] * voice.volume;
      voice.frame += count;
      at += count * kChannels;
    }
  }
  for (float& sample : output) sample = std::clamp(sample, -1.0f, 1.0f);
}

}  // namespace Desktop
