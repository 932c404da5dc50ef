#pragma once

#include <cstdint>
#include <memory>

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "engine/values/Curve.h"
#include "engine/values/Listeners.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;

// What a tween does at its end: stop, start over, or run back and forth.
enum class KitTweenStyle : int32_t { Once, Loop, PingPong };

// Base of the tweens that live on the nodes of the older screens. It runs while it is enabled, from its current
// progress, and disables itself at its end. It goes on at time scale 0, as screens do.
class KitTween : public Component {
 public:
  static void Describe(TypeInfo<KitTween>& type);

  float Duration() const { return m_duration; }  // of one direction
  // Seconds for one direction.
  void SetDuration(float seconds);
  KitTweenStyle Style() const { return m_style; }
  void SetStyle(KitTweenStyle style);
  const std::shared_ptr<Curve>& GetCurve() const { return m_curve; }
  // How the value runs from the first to the last one; nil is evenly.
  void SetCurve(std::shared_ptr<Curve> curve);

  // Plays from the current progress to the end, or back to the beginning. One that is already there starts over.
  void Play(bool forward = true);
  // From the current progress to the end; from the beginning when it is already there.
  void PlayForward() { Play(true); }
  // From the current progress to the beginning; from the end when it is already there.
  void PlayBackward() { Play(false); }
  // Jumps to the beginning or the end, and applies that value.
  void Reset(bool atEnd = false);
  float Part() const { return m_part; }  // the progress, from 0 to 1
  // It has reached the end to which it was played. Endless ones never do.
  Listeners<>& Finished() { return m_finished; }

  virtual void BeginFromCurrent() = 0;  // takes the value that is seen now as the first one

  void OnEnabled() override { Run(); }
  void OnDisabled() override;

 protected:
  KitTween();
  virtual void Show(float part) = 0;

 private:
  void Run();
  void MoveTo(float part);
  void End();

  float m_duration = 1, m_part = 0;
  KitTweenStyle m_style = KitTweenStyle::Once;
  std::shared_ptr<Curve> m_curve;
  bool m_isForward = true;
  TweenHandle m_motion;
  Listeners<> m_finished;
};

// One that runs between two values.
template <class T>
class KitValueTween : public KitTween {
 public:
  // The values at the progress 0 and 1.
  T from, to;
  void BeginFromCurrent() override { from = Current(); }
  virtual T Current() const = 0;
  virtual void SetCurrent(const T& value) = 0;

 protected:
  KitValueTween(const T& from, const T& to) : from(from), to(to) {}
  void Show(float part) override { SetCurrent(from + (to - from) * part); }
};

// Fades the node's panel, else its widget, else all widgets below it.
class KitAlphaTween final : public KitValueTween<float> {
 public:
  static void Describe(TypeInfo<KitAlphaTween>& type);
  KitAlphaTween() : KitValueTween(1, 1) {}
  float Current() const override;
  void SetCurrent(const float& alpha) override;
};

// Tweens the colour of the node's widget.
class KitColourTween final : public KitValueTween<Colour> {
 public:
  static void Describe(TypeInfo<KitColourTween>& type);
  KitColourTween() : KitValueTween({1, 1, 1, 1}, {1, 1, 1, 1}) {}
  Colour Current() const override;
  void SetCurrent(const Colour& colour) override;
};

// Tweens the node's scale.
class KitScaleTween final : public KitValueTween<Vector3> {
 public:
  static void Describe(TypeInfo<KitScaleTween>& type);
  KitScaleTween() : KitValueTween({1, 1, 1}, {1, 1, 1}) {}
  Vector3 Current() const override;
  void SetCurrent(const Vector3& scale) override;
};

// Tweens the local position.
class KitPositionTween final : public KitValueTween<Vector3> {
 public:
  static void Describe(TypeInfo<KitPositionTween>& type);
  KitPositionTween() : KitValueTween({}, {}) {}
  Vector3 Current() const override;
  void SetCurrent(const Vector3& position) override;
};

// Fades the node from what is seen now. It takes the node's own tween of that kind, if any.
KitAlphaTween* BeginAlphaTween(Node& node, float seconds, float alpha);

}  // namespace Engine
