/*
 * Play copies a clip and shows its first picture; OnFrame then moves on whenever the next picture
 * is due, and EndClip reports the end and, in a circle, starts the next clip. An empty m_playing
 * means that nothing plays. SetCircleAnim has to come before PlayCircleAnim, which otherwise falls
 * back to the default clip.
 */
#include "ui/widgets/effects/MVSpriteAnimation.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

void MVSpriteAnimation::OnCreated() {
  if (!defaultClipName.empty()) Play(defaultClipName);
}

const SpriteArray* MVSpriteAnimation::FindClip(std::string_view name) const {
  const auto index = static_cast<size_t>(std::ranges::find(clipNames, name) - clipNames.begin());
  // The lists are matched by index, so a name without an entry in allSprites counts as unknown. Of
  // equal names the first wins.
  return index < std::min(clipNames.size(), allSprites.size()) ? &allSprites[index] : nullptr;
}

void MVSpriteAnimation::Play(std::string_view name, float normalizedTime, Engine::Callback<void()> onEnd,
                             bool stopCircle) {
  const SpriteArray* clip = FindClip(name);
  // An unknown name also ends a circle, whatever stopCircle says.
  if (!clip || stopCircle) m_isInCircle = false;
  if (!clip) return m_playing.reset();
  m_playing = std::string(name);
  m_clip = *clip;
  m_onEnd = std::move(onEnd);
  if (IsClipEmpty()) {
    // In a circle it ends with the next frame: one of nothing but empty clips would never let this call return.
    if (!m_isInCircle) EndClip();
    return;
  }
  const auto count = static_cast<int32_t>(m_clip.sprites.size());
  const int32_t first = normalizedTime > 0 ? Engine::ToInteger(static_cast<float>(count) * normalizedTime, 0) : 0;
  // Of 8 pictures, 0.5 begins at index 4, while 1 gives 8 and wraps to index 0.
  ShowFrame(first % count);
}

void MVSpriteAnimation::ShowFrame(int32_t index) {
  m_frame = index;
  ScheduleNextFrame();
  if (auto* renderer = GetNode().Get<Engine::SpriteRenderer>()) renderer->SetSprite(m_clip.sprites[index]);
}

void MVSpriteAnimation::ScheduleNextFrame() {
  // Rounded down to whole pictures a second: 10 at speed 0.25 gives 2, so one every half second.
  // Below 1 the clip stands still.
  const double fps = std::floor(static_cast<float>(m_clip.fps) * m_speed);
  m_nextFrameTime = fps > 0 ? Engine::Clock::Time() + 1 / fps : std::numeric_limits<double>::infinity();
}

void MVSpriteAnimation::SetSpeed(float speed) {
  m_speed = speed;
  // A clip that stands still has no frame due, and would never take up the new speed.
  if (std::isinf(m_nextFrameTime)) ScheduleNextFrame();
}

void MVSpriteAnimation::OnFrame() {
  if (!m_playing) return;
  if (IsClipEmpty()) return EndClip();
  // At most one picture per call, and the next is timed from now, so a delay is not caught up.
  if (Engine::Clock::Time() <= m_nextFrameTime) return;
  const auto count = static_cast<int32_t>(m_clip.sprites.size());
  const bool loops = m_clip.loop && !m_onEnd && !m_isInCircle;
  if (loops || m_frame + 1 < count) {
    ShowFrame((m_frame + 1) % count);
  } else {
    EndClip();
  }
}

void MVSpriteAnimation::EndClip() {
  m_playing.reset();
  // The callback is taken out before it runs, so that a Play inside it can set a new one.
  std::exchange(m_onEnd, {})();
  if (!m_isInCircle || IsDestroyed()) return;
  // The size is not 0 here, because SetCircleAnim leaves the circle when its list is empty.
  m_circleIndex = (m_circleIndex + 1) % m_circle.size();
  Play(m_circle[m_circleIndex], 0, {}, false);
}

float MVSpriteAnimation::GetLength(std::string_view name) const {
  const SpriteArray* clip = FindClip(name);
  return clip ? GetLengthByFrameCount(clip->fps, static_cast<int32_t>(clip->sprites.size())) : 0;
}

float MVSpriteAnimation::GetLengthByFrameCount(int32_t fps, int32_t frameCount) {
  return fps > 0 ? static_cast<float>(frameCount) / static_cast<float>(fps) : 0;
}

void MVSpriteAnimation::SetCircleAnim(std::vector<std::string> names) {
  m_circle = std::move(names);
  if (m_circle.empty()) m_isInCircle = false;
}

void MVSpriteAnimation::PlayCircleAnim(int32_t position, float normalizedTime) {
  if (m_circle.empty()) {
    Engine::Log::Error(GetNode().Name() + " not set circleanim");
    return Play(defaultClipName);
  }
  if (position < 1) throw Engine::RangeError("The positions of a circle count from 1.");
  m_isInCircle = true;
  // Positions past the end wrap: with 3 clips, position 5 gives index 1.
  m_circleIndex = static_cast<size_t>(position - 1) % m_circle.size();
  Play(m_circle[m_circleIndex], normalizedTime, {}, false);
}
