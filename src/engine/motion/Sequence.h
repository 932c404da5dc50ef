#pragma once

#include <vector>

#include "engine/motion/Tween.h"

namespace Engine {

// Several tweens in a row or at the same time, which then count as one: only the sequence is found, killed and stepped.
// Its parts keep their own delays, loops and callbacks, but an endless one runs only once; their ended callbacks come
// when the sequence ends. A part that is played backwards does not complete.
class Sequence final : public Tween {
 public:
  using Handle = std::shared_ptr<Sequence>;

  Sequence();
  static void Describe(TypeInfo<Sequence>& type);

  // The tween begins when all parts so far have ended.
  Handle Append(const TweenHandle& tween);
  // Calls the function when all parts so far have ended.
  Handle AppendCallback(Callback<void()> callback);
  // Waits for so many seconds at the end.
  Handle AppendInterval(float seconds);
  // Together with the part appended last.
  Handle Join(const TweenHandle& tween);
  // At a time of its own.
  Handle Insert(float seconds, const TweenHandle& tween);
  // Calls the function at a time of its own, in seconds from the start.
  Handle InsertCallback(float seconds, Callback<void()> callback);

 private:
  struct Part {
    double start;
    TweenHandle tween;
  };

  Handle Self() { return std::static_pointer_cast<Sequence>(shared_from_this()); }
  Handle Add(double start, const TweenHandle& tween);
  void Show(double part, int64_t loop, Way way) override;
  void Preview() override;
  void Rewind() override;
  void EndParts(bool isSilent) override;
  void RewindParts();
  void PlayTo(double position, Way way);
  void PlayOn(double position, Way way);
  void PlayBack(double position, Way way);

  std::vector<Part> m_parts;  // by start, then in the order of adding
  double m_lastStart = 0;
  double m_position = 0;
  int64_t m_loop = 0;
};

}  // namespace Engine
