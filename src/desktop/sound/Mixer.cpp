#include "desktop/sound/Mixer.h"

#include <algorithm>

namespace Desktop {
namespace {

// Less drift than this is the device's buffer or an uneven frame, and a jump would be heard as a click.
constexpr size_t kToleratedDrift = Mixer::kRate / 8;

size_t FramesOf(const Mixer::Voice& voice) {
  return voice.samples->size() / Mixer::kChannels;
}

bool IsInStep(const Mixer::Voice& played, const Mixer::Voice& wanted) {
  const size_t drift = std::max(played.frame, wanted.frame) - std::min(played.frame, wanted.frame);
  return drift <= kToleratedDrift || (wanted.loops && drift + kToleratedDrift >= FramesOf(wanted));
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
  m_voices.swap(voices);
}

void Mixer::Mix(std::span<float> output) {
  std::ranges::fill(output, 0.0f);
  const std::lock_guard lock(m_lock);
  for (Voice& voice : m_voices) {
    const size_t frames = FramesOf(voice);
    for (size_t at = 0; at + kChannels <= output.size(); at += kChannels, ++voice.frame) {
      if (voice.frame >= frames && voice.loops) voice.frame = 0;
      if (voice.frame >= frames) break;
      for (size_t channel = 0; channel < kChannels; ++channel) {
        output[at + channel] += (*voice.samples)[voice.frame * kChannels + channel] * voice.volume;
      }
    }
  }
  for (float& sample : output) sample = std::clamp(sample, -1.0f, 1.0f);
}

}  // namespace Desktop
