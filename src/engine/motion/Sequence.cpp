/*
 * Plays its parts by moving them to their own times whenever it is moved itself. Add keeps the
 * parts sorted by start and stretches the duration; Show turns loop and progress into a position,
 * and PlayTo goes there from m_position, forwards or backwards. Finished parts stay alive until
 * the sequence ends, so that they can be rewound and played again.
 */
#include "engine/motion/Sequence.h"

#include <algorithm>

#include "engine/motion/Tweens.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// A frame that leaps over more loops than this plays only the last of them.
constexpr int64_t kMostLoopsAStep = 100;

}  // namespace

Sequence::Sequence() : Tween(0) {
  m_ease = Ease::Linear;
}

// The start is noted before Add stretches the duration. After parts of 2 and 1 seconds m_lastStart
// is 2 and the duration 3; joining one of 3 seconds then makes it 5.
Sequence::Handle Sequence::Append(const TweenHandle& tween) {
  m_lastStart = m_duration;
  return Add(m_duration, tween);
}

Sequence::Handle Sequence::AppendCallback(Callback<void()> callback) {
  return Append(Tweens::Wait(0)->OnComplete(std::move(callback)));
}

Sequence::Handle Sequence::AppendInterval(float seconds) {
  return Append(Tweens::Wait(seconds));
}

Sequence::Handle Sequence::Join(const TweenHandle& tween) {
  return Add(m_lastStart, tween);
}

// Leaves m_lastStart alone, so a later Join still goes with the part appended last.
Sequence::Handle Sequence::Insert(float seconds, const TweenHandle& tween) {
  return Add(std::max(seconds, 0.0f), tween);
}

Sequence::Handle Sequence::InsertCallback(float seconds, Callback<void()> callback) {
  return Insert(seconds, Tweens::Wait(0)->OnComplete(std::move(callback)));
}

Sequence::Handle Sequence::Add(double start, const TweenHandle& tween) {
  // A sequence that is already nested accepts no further tweens, so none can come to contain itself.
  if (!tween || tween.get() == this || tween->m_isPart || tween->m_hasEnded || m_isPart) {
    throw ArgumentError("This tween cannot become a part of the sequence");
  }
  tween->m_isPart = true;
  if (tween->m_loops < 0) tween->m_loops = 1;  // it would never let the next one begin
  const auto place = std::upper_bound(m_parts.begin(), m_parts.end(), start,
                                      [](double value, const Part& part) { return value < part.start; });
  m_parts.insert(place, Part{start, tween});
  // The length is taken now: a delay or loops set on the part later do not stretch the sequence.
  m_duration = std::max(m_duration, start + tween->Length());
  return Self();
}

void Sequence::Show(double part, int64_t loop, Way way) {
  const Way partsWay = way == Way::Play ? Way::Play : Way::Silent;
  if (m_loop < loop - kMostLoopsAStep) m_loop = loop - kMostLoopsAStep;
  // Plays the loops that were passed to their ends first, so that their callbacks are not lost.
  // Going back and forth needs no rewinding, as the next loop starts where this one stopped.
  for (; m_loop < loop && IsAlive(); ++m_loop) {
    PlayTo(IsBackwards(m_loop) ? 0 : m_duration, partsWay);
    if (m_loopStyle == LoopStyle::Restart) RewindParts();
  }
  m_loop = loop;
  PlayTo(m_ease.At(part) * m_duration, partsWay);
}

void Sequence::Preview() {
  for (size_t i = 0; i < m_parts.size() && m_parts[i].start == 0; ++i) m_parts[i].tween->ShowBeginning();
}

void Sequence::Rewind() {
  RewindParts();
  m_loop = 0;
}

void Sequence::RewindParts() {
  // Last to first, so where several parts write the same value, the start value of the earliest
  // remains.
  for (size_t i = m_parts.size(); i-- > 0;) m_parts[i].tween->Restart();
  m_position = 0;
}

void Sequence::EndParts(bool isSilent) {
  for (size_t i = 0; i < m_parts.size(); ++i) m_parts[i].tween->End(isSilent);
}

void Sequence::PlayTo(double position, Way way) {
  if (position >= m_position) {
    PlayOn(position, way);
  } else {
    PlayBack(position, way);
  }
  m_position = position;
}

void Sequence::PlayOn(double position, Way way) {
  for (size_t i = 0; i < m_parts.size() && IsAlive(); ++i) {
    // A copy, because a callback may add parts and so move the vector's contents.
    const auto [start, tween] = m_parts[i];
    // What begins right where a jump lands is still to be played.
    if (start > position || (start == position && way == Way::Silent)) break;
    if (tween->m_isCompleted) continue;
    const double length = tween->Length();
    // The full length is passed as it is, since `position - start` could be rounded to just below
    // it and the part would not complete.
    tween->MoveTo(position >= start + length ? length : position - start, way);
  }
}

void Sequence::PlayBack(double position, Way way) {
  for (size_t i = m_parts.size(); i-- > 0 && IsAlive();) {
    const auto [start, tween] = m_parts[i];
    // Going from 3 back to 1 with parts at 0 to 2 and 2 to 3, the second restarts and the first
    // moves to 1. A part that ended before the position stays completed.
    if (start >= position) {
      tween->Restart();
    } else if (position < start + tween->Length()) {
      tween->MoveTo(position - start, way);
    }
  }
}

}  // namespace Engine
