/*
 * Computes each volume from the clock, not by adding steps, so that a slow frame doesn't stretch a
 * fade. Fades wait in two lists: m_fades holds those whose starting volume is known, m_laterFades
 * those that read it when they are due. OnFrame first hands the due ones to Begin, then moves the
 * running ones, and calls the completions last.
 */
#include "assets/audio/SoundHelper.h"

#include <algorithm>

#include "assets/audio/Players.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"

using Engine::Clock;

// Before its start a fade leaves the volume alone. From 1 to 0 in 2 s, it gives 0.75 after 0.5 s.
// A duration of 0 is over at once and sets `to`, so the division isn't reached.
bool SoundHelper::Fade::MoveTo(double time) const {
  if (time < start) return false;
  const bool isOver = !(time - start < duration);
  Assets::SetVolume(source, isOver ? to : from + (to - from) * static_cast<float>((time - start) / duration));
  return isOver;
}

void SoundHelper::TweenVolume(Engine::AudioSource& source, float to, float duration, float delay,
                              Engine::Callback<void()> call_func) {
  Begin({&source, source.volume, to, duration, Clock::AwakeTime() + delay, std::move(call_func)});
}

void SoundHelper::TweenVolumeLater(Engine::AudioSource& source, float to, float duration, float delay) {
  m_laterFades.push_back({&source, 0, to, duration, Clock::AwakeTime() + std::max(delay, 0.0f), {}});
}

void SoundHelper::Begin(Fade fade) {
  // The replaced fade goes without its completion. A later fade of the same player stays, so a
  // lowering and the rise after it can be queued together.
  std::erase_if(m_fades, [&](const Fade& other) { return other.source.IsSame(fade.source); });
  m_fades.push_back(std::move(fade));
}

void SoundHelper::StopTween(const Engine::AudioSource* source) {
  for (std::vector<Fade>* fades : {&m_fades, &m_laterFades}) {
    std::erase_if(*fades, [&](const Fade& fade) { return fade.source.Get() == source; });
  }
}

void SoundHelper::StopTween(std::string_view name) {
  for (std::vector<Fade>* fades : {&m_fades, &m_laterFades}) {
    std::erase_if(*fades, [&](const Fade& fade) {
      return fade.source && fade.source->clip && fade.source->clip->Name() == name;
    });
  }
}

void SoundHelper::OnFrame() {
  const double now = Clock::AwakeTime();
  std::erase_if(m_laterFades, [&](Fade& later) {
    if (!later.source || later.start > now) return !later.source;
    // It takes over at its own moment, not at this frame's.
    for (const Fade& running : m_fades) {
      if (running.source.IsSame(later.source)) running.MoveTo(later.start);
    }
    // With a start of 4.0 and a frame at 4.02, the fade begins from the volume at 4.0, and the
    // pass below moves it on by 0.02 s in the same frame.
    later.from = later.source->volume;
    Begin(later);
    return true;
  });

  // Collected first and called after the pass, because a completion may start or stop fades and so
  // change m_fades while erase_if walks it.
  std::vector<Engine::Callback<void()>> completions;
  std::erase_if(m_fades, [&](const Fade& fade) {
    const bool isOver = !fade.source || fade.MoveTo(now);
    if (isOver && fade.completion) completions.push_back(fade.completion);
    return isOver;
  });
  for (const auto& completion : completions) Engine::Guarded(completion);
}
