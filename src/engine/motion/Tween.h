#pragma once

#include <cstdint>
#include <memory>

#include "engine/motion/Ease.h"
#include "engine/values/Callback.h"
#include "engine/values/Value.h"

namespace Engine {

class Tween;
using TweenHandle = std::shared_ptr<Tween>;

// The object that a tween belongs to: a node, a component, or any other object by its address.
class TweenTarget {
 public:
  TweenTarget() = default;
  template <class T>
  TweenTarget(T* target) {
    if constexpr (std::derived_from<T, Object>) {
      m_object = Ref<Object>(target);
    } else {
      m_address = target;
    }
  }
  template <class T>
  TweenTarget(const Ref<T>& target) : m_object(target) {}

  bool operator==(const TweenTarget& other) const {
    return m_address == other.m_address && m_object.IsSame(other.m_object);
  }
  bool IsDestroyed() const { return m_object.WasSet() && !m_object.Get(); }
  Object* GetObject() const { return m_object.Get(); }
  // The target for a described object that is not an engine object.
  static TweenTarget At(const void* address) {
    TweenTarget target;
    target.m_address = address;
    return target;
  }

 private:
  const void* m_address = nullptr;
  Ref<Object> m_object;
};

// A motion over time: it runs a value from where it is to an end value (Tweens.h).
//
// It lives by itself from the call that makes it until its end; the handle controls it. Each frame it moves
// on by the frame's time, writes its value, then calls the step callback. At its end come the completion callback,
// once, and the ended callback, which follows a kill, too. All callbacks may kill, restart and make tweens, this one
// included, but the ended callback comes too late to restart it. A tween whose target was destroyed ends without
// callbacks.
class Tween : public std::enable_shared_from_this<Tween> {
 public:
  // Whether each pass begins anew, or runs back the way it came.
  enum class LoopStyle : uint8_t { Restart, BackAndForth };

  virtual ~Tween() = default;
  static void Describe(TypeInfo<Tween>& type);

  // The pace: a name such as "OutQuad" or "InOutSine", its number, or a curve of your own. Set it and the other options
  // before the first step; each returns the tween, so that calls can be chained.
  TweenHandle SetEase(Ease ease);
  // Begins after so many seconds.
  TweenHandle SetDelay(float seconds);
  TweenHandle SetLoops(int32_t count, LoopStyle style = LoopStyle::Restart);  // -1 is endless
  TweenHandle SetUnscaled(bool unscaled = true);                              // runs on at time scale 0
  TweenHandle SetLate(bool late = true);                                      // steps after the late frame hooks
  // The node, component or asset that the tween belongs to: Engine.Tweens.Kill finds it by that, and the tween ends
  // when that is destroyed. With a table or text of the script's own it belongs to nobody.
  TweenHandle SetTarget(TweenTarget target);
  // A number by which Engine.Tweens finds the tween among others of its target.
  TweenHandle SetId(int64_t id);
  // Called after each step.
  TweenHandle OnStep(Callback<void()> callback);
  // Called once when the end value is reached, also by a kill with `complete`, but not after any other kill.
  TweenHandle OnComplete(Callback<void()> callback);
  // Called once when the tween ends in whatever way, but not when its target was destroyed.
  TweenHandle OnEnd(Callback<void()> callback);

  // Leaves the value where it is, or writes the end value and completes.
  void Kill(bool complete = false);
  // Holds the value where it is until Play.
  void Pause() { m_isPaused = true; }
  // Goes on after Pause.
  void Play() { m_isPaused = false; }
  void Restart();  // from the start value, with the delay; one that has ended stays ended
  // Jumps to that time, counted without the delay, and goes on from there or, with `play` false, pauses.
  void GoTo(float seconds, bool play = true);

  // The tween has not ended yet.
  bool IsAlive() const { return !m_hasEnded; }
  // It runs, or waits for its delay to pass.
  bool IsPlaying() const { return !m_hasEnded && !m_isPaused; }
  // The end value has been reached.
  bool IsCompleted() const { return m_isCompleted; }
  bool IsDone() const { return m_hasEnded; }  // for routines that wait for it
  float Position() const;                     // seconds since the delay passed, all loops counted
  float Duration() const { return static_cast<float>(m_duration); }  // of one loop
  const TweenTarget& Target() const { return m_target; }
  int64_t Id() const { return m_id; }
  bool IsLate() const { return m_isLate; }
  virtual Value EndValue() const { return {}; }

 protected:
  // Play calls the callbacks of everything passed, Jump only the tween's own, Silent none.
  enum class Way : uint8_t { Play, Jump, Silent };

  explicit Tween(float seconds);

  virtual void Begin() {}  // called after the delay: reads the start value
  // Writes the value at which it will begin, when it is drawn before its first step.
  virtual void Preview() {}
  // Writes the value for a fraction of the duration, from 0 to 1, before easing.
  virtual void Show(double part, int64_t loop, Way way) = 0;
  virtual void Rewind();
  virtual void EndParts(bool /*isSilent*/) {}

  double m_duration;
  Ease m_ease;

 private:
  friend class Sequence;
  friend class Tweens;

  void Step(double seconds);
  void ShowBeginning();
  void MoveTo(double time, Way way);
  double Length() const { return m_delay + m_duration * m_loops; }
  bool IsBackwards(int64_t loop) const { return m_loopStyle == LoopStyle::BackAndForth && loop % 2 == 1; }
  void Complete();
  void End(bool isSilent);

  double m_delay = 0;
  double m_time = 0;  // since the start, the delay included
  int32_t m_loops = 1;
  LoopStyle m_loopStyle = LoopStyle::Restart;
  bool m_isUnscaled = false;
  bool m_isLate = false;
  bool m_isPart = false;  // it belongs to a sequence, which steps it
  bool m_isPaused = false;
  bool m_hasBegun = false;
  bool m_isCompleted = false;
  bool m_hasEnded = false;
  TweenTarget m_target;
  int64_t m_id = 0;
  Callback<void()> m_onStep, m_onComplete, m_onEnd;
};

// From scripts, too, the target may be any object of the program. What else they give counts as no target.
template <>
struct Conversion<TweenTarget> {
  static constexpr Type::Kind kind = Type::Kind::Value;
  static Value To(const TweenTarget& target);
  static TweenTarget From(const Value& value);
};

}  // namespace Engine
