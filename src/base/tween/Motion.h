#pragma once

#include <memory>

#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

// Motions of scene nodes that are put together like building blocks: one after another, side by side, again and again.
//
// The game has two families of them, MVTweenExtend and cctween. They share all code here and differ in their curves, in
// a few names and in when a smoothed motion ends; a Family says which (MVTweenExtend.h, cctween.h).
namespace TweenActions {

// Base of the motions. They are put together like building blocks and started by Tween.Run.
template <class Family>
class Motion : public std::enable_shared_from_this<Motion<Family>> {
 public:
  using SmoothType = typename Family::SmoothType;
  SmoothType smoothType = SmoothType::None;

  virtual ~Motion() = default;

  virtual float GetDuration() const { return 0; }  // seconds
  // It has reached its end, or was ended by Stop.
  virtual bool IsDone() const { return true; }
  // Begins to move the node. Tween.Run calls it.
  virtual void Start(Engine::Node* /*target*/) {}
  // Ends the motion where it is.
  virtual void Stop() {}
  // Its step in a frame.
  virtual void Update(float /*dt*/) {}
  // Whether it is that motion, or has it among its children at any depth.
  virtual bool Contains(const Motion& motion) const { return this == &motion; }

  // The pace of the motion; a Sequence, Spawn or Repeat has none of its own. Returns itself, for a chain of calls.
  std::shared_ptr<Motion> Smoothness(SmoothType st) {
    smoothType = st;
    return this->shared_from_this();
  }

  static void Describe(Engine::TypeInfo<Motion>& type);
};

template <class Family>
using MotionPtr = std::shared_ptr<Motion<Family>>;

// A motion of a given length. Its first update shows the start and counts no time; a motion that is started again has
// had that update, so its time runs at once.
template <class Family>
class TimedMotion : public Motion<Family> {
 public:
  float GetDuration() const override { return m_duration; }
  bool IsDone() const override { return m_completed; }
  void Start(Engine::Node* target) override;
  void Stop() override { m_completed = true; }
  void Update(float dt) override;

 protected:
  explicit TimedMotion(float duration = 0) : m_duration(duration) {}
  // Applies the value for m_progress.
  virtual void Show() = 0;

  Engine::Ref<Engine::Node> m_target;
  float m_duration;
  float m_elapsed = 0;
  float m_progress = 0;  // 0 to 1, smoothed; some curves go beyond for a while
  bool m_completed = false;

 private:
  bool m_isFirstTick = true;
};

}  // namespace TweenActions
