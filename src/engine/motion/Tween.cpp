/*
 * Turns time into progress and carries a tween through its life. Step, GoTo, a completing Kill and
 * the owning sequence all go through MoveTo, which calls Begin once, then Show with the loop and
 * the part of it, and Complete on arrival. m_time includes the delay, and so does Length(). End is
 * final: after it neither Restart nor MoveTo has an effect.
 */
#include "engine/motion/Tween.h"

#include <algorithm>

#include "engine/device/Guarded.h"

namespace Engine {

// The comparison also turns NaN into 0.
Tween::Tween(float seconds) : m_duration(seconds > 0 ? seconds : 0) {}

TweenHandle Tween::SetEase(Ease ease) {
  m_ease = std::move(ease);
  return shared_from_this();
}

TweenHandle Tween::SetDelay(float seconds) {
  m_delay = seconds > 0 ? seconds : 0;
  return shared_from_this();
}

TweenHandle Tween::SetLoops(int32_t count, LoopStyle style) {
  m_loops = count < 0 ? -1 : std::max(count, 1);
  m_loopStyle = style;
  return shared_from_this();
}

TweenHandle Tween::SetUnscaled(bool unscaled) {
  m_isUnscaled = unscaled;
  return shared_from_this();
}

TweenHandle Tween::SetLate(bool late) {
  m_isLate = late;
  return shared_from_this();
}

TweenHandle Tween::SetTarget(TweenTarget target) {
  m_target = target;
  return shared_from_this();
}

TweenHandle Tween::SetId(int64_t id) {
  m_id = id;
  return shared_from_this();
}

TweenHandle Tween::OnStep(Callback<void()> callback) {
  m_onStep = std::move(callback);
  return shared_from_this();
}

TweenHandle Tween::OnComplete(Callback<void()> callback) {
  m_onComplete = std::move(callback);
  return shared_from_this();
}

TweenHandle Tween::OnEnd(Callback<void()> callback) {
  m_onEnd = std::move(callback);
  return shared_from_this();
}

void Tween::Kill(bool complete) {
  // A completed tween is about to end by itself, after its completion callback.
  if (m_hasEnded || m_isCompleted) return;
  // Callbacks may drop the last other handle while this function still runs.
  const TweenHandle keep = shared_from_this();
  if (!complete) return End(false);
  // For an endless tween the current loop becomes the last.
  if (m_loops < 0)
    m_loops = m_duration > 0 ? static_cast<int32_t>(std::max(m_time - m_delay, 0.0) / m_duration) + 1 : 1;
  // Length() counts the loops just set. With a delay of 1, a duration of 2 and m_time at 6.5, the
  // third loop is running, so m_loops became 3 and the end is at 7.
  MoveTo(Length(), Way::Play);
}

// m_hasBegun stays set, so the start value is not read again: the tween replays from the one it
// first began with.
void Tween::Restart() {
  if (m_hasEnded) return;
  if (!m_target.IsDestroyed()) Rewind();
  m_time = 0;
  m_isCompleted = false;
  m_isPaused = false;
}

void Tween::GoTo(float seconds, bool play) {
  if (m_hasEnded) return;
  const TweenHandle keep = shared_from_this();
  m_isPaused = !play;
  MoveTo(m_delay + std::max(seconds, 0.0f), Way::Jump);
}

float Tween::Position() const {
  const double run = std::max(m_time - m_delay, 0.0);
  return static_cast<float>(m_loops < 0 ? run : std::min(run, m_duration * m_loops));
}

void Tween::Rewind() {
  // Before Begin there is no start value to show.
  if (m_hasBegun) Show(0, 0, Way::Silent);
}

void Tween::Step(double seconds) {
  if (!IsPlaying()) return;
  try {
    MoveTo(m_time + seconds, Way::Play);
  } catch (const std::exception& error) {
    // It could not read or write its value, and would fail again each frame.
    Log::Exception(error);
    // Not silent, so the ended callback still comes.
    End(false);
  }
}

void Tween::ShowBeginning() {
  const bool isDue = IsPlaying() && !m_hasBegun && m_delay == 0 && m_duration > 0;
  if (isDue && !m_target.IsDestroyed()) Guarded([this] { Preview(); });
}

void Tween::MoveTo(double time, Way way) {
  if (m_hasEnded) return;
  if (m_target.IsDestroyed()) return End(true);
  const bool isBack = time < m_time;
  m_time = time;
  const double run = time - m_delay;
  if (run < 0) {
    if (isBack) Rewind();
    return;
  }
  if (!m_hasBegun) {
    m_hasBegun = true;
    Begin();
  }
  // The end needs a case of its own. With a duration of 2 and 3 loops, a run of 6 would otherwise
  // count as the beginning of a fourth loop and show the start value.
  const bool isAtEnd = m_loops >= 0 && time >= Length();
  const double loops = m_duration > 0 ? run / m_duration : 0;
  const int64_t loop = isAtEnd ? m_loops - 1 : static_cast<int64_t>(loops);
  const double part = isAtEnd || m_duration == 0 ? 1 : loops - static_cast<double>(loop);
  if (!isAtEnd) m_isCompleted = false;
  // With a duration of 2, back and forth, a run of 3.5 is loop 1 at part 0.75, shown as 0.25.
  Show(IsBackwards(loop) ? 1 - part : part, loop, way);
  if (way != Way::Silent) Guarded(m_onStep);
  // Show and the step callback may have restarted, moved or ended the tween, so the state is
  // checked anew. m_isCompleted keeps the completion from being called again while the tween rests
  // at its end.
  if (!isAtEnd || m_isCompleted || m_hasEnded || m_time < Length()) return;
  m_isCompleted = true;
  if (way != Way::Silent) Complete();
}

void Tween::Complete() {
  Guarded(m_onComplete);
  // The callback may have sent it back to an earlier time. A part ends with its sequence.
  if (m_isCompleted && !m_isPart) End(false);
}

void Tween::End(bool isSilent) {
  if (m_hasEnded) return;
  // Set before the callbacks, so that a kill from within them returns at once.
  m_hasEnded = true;
  EndParts(isSilent);
  if (!isSilent) Guarded(m_onEnd);
  // They often hold the tween itself.
  m_onStep = m_onComplete = m_onEnd = {};
}

Value Conversion<TweenTarget>::To(const TweenTarget& target) {
  return target.GetObject();
}
TweenTarget Conversion<TweenTarget>::From(const Value& value) {
  // A record is matched by the address of its object, as it is not an engine object.
  if (const Record* record = value.Find<Record>()) return TweenTarget::At(record->object.get());
  return value.AsObject();
}

}  // namespace Engine
