#pragma once

#include <vector>

#include "base/tween/Groups.h"
#include "base/tween/Steps.h"
#include "base/tween/TweenRunner.h"

namespace Engine {
class Graphic;
class Renderer;
}  // namespace Engine

// The other family of motions: more kinds, made with constructors, and each takes its whole time.
namespace cctween {

// The pace of a motion.
enum class SmoothType { None, Sin, Quadratic, Quarters, Back };
// In which space a motion moves the node: the world, its parent or its rectangle.
enum class PosType { world, local, rect };

struct Family {
  using SmoothType = cctween::SmoothType;
  using PosType = cctween::PosType;
  static constexpr const char* kName = "cctween";
  static constexpr const char* kCallName = "Callback";
  static constexpr bool kEndsWithSmoothedValue = false;
  static float Smooth(SmoothType type, float time);
};

using Motion = TweenActions::Motion<Family>;
using TimedMotion = TweenActions::TimedMotion<Family>;
using Sequence = TweenActions::Sequence<Family>;
using Spawn = TweenActions::Spawn<Family>;
using Repeat = TweenActions::Repeat<Family>;
using Callback = TweenActions::Call<Family>;
using Progress = TweenActions::Progress<Family>;
using Move = TweenActions::Move<Family>;
using Tween = TweenActions::Tween<Family>;

// Does nothing for its time.
class Delay final : public TimedMotion {
 public:
  explicit Delay(float duration) : TimedMotion(duration) {}
  static void Describe(Engine::TypeInfo<Delay>& type);

 private:
  void Show() override {}
};

// A move in hops, each a parabola of the same height.
class Jump final : public Move {
 public:
  Jump(float duration, Engine::Vector3 deltaPos, float height, uint32_t jumps, PosType posType)
      : Move(duration, deltaPos, posType), m_height(height), m_jumps(jumps) {}
  static void Describe(Engine::TypeInfo<Jump>& type);

 private:
  Engine::Vector3 Offset() const override;

  float m_height;
  uint32_t m_jumps;
};

// Points relative to the motion's start.
struct ccBezierConfig {
  Engine::Vector3 endPosition, controlPoint_1, controlPoint_2;
  static void Describe(Engine::TypeInfo<ccBezierConfig>& type);
};

// Moves the node along a curve, by distances from where it starts.
class Bezier final : public Move {
 public:
  Bezier(float duration, const ccBezierConfig& cfg) : Move(duration, {}, PosType::local), m_cfg(cfg) {}
  static float bezierat(float a, float b, float c, float d, float t);
  static void Describe(Engine::TypeInfo<Bezier>& type);

 private:
  Engine::Vector3 Offset() const override;

  ccBezierConfig m_cfg;
};

// Turns the node by an angle. Without its node it is an error.
class Rotate final : public TimedMotion {
 public:
  Rotate(float duration, Engine::Vector3 deltaAngle) : TimedMotion(duration), m_deltaAngle(deltaAngle) {}
  void Start(Engine::Node* target) override;
  static void Describe(Engine::TypeInfo<Rotate>& type);

 private:
  void Show() override;

  Engine::Vector3 m_deltaAngle, m_startAngle;
};

// Scales a node to another size.
class Scale final : public TimedMotion {
 public:
  Scale(float duration, Engine::Vector3 finalScale) : TimedMotion(duration), m_finalScale(finalScale) {}
  void Start(Engine::Node* target) override;
  static void Describe(Engine::TypeInfo<Scale>& type);

 private:
  void Show() override;

  Engine::Vector3 m_finalScale, m_startScale;
};

// Fades what is shown on the node, and with `includeChild` all below, hidden nodes too. It keeps what it found at its
// first start, also when it is started on another node.
template <class Shown>
class Alpha final : public TimedMotion {
 public:
  Alpha(float duration, float from, float to, bool includeChild)
      : TimedMotion(duration), m_startAlpha(from), m_finalAlpha(to), m_includeChild(includeChild) {}
  void Start(Engine::Node* target) override;

  float alpha() const;  // of the first target; 1 when there is none
  void SetAlpha(float alpha);
  static void Describe(Engine::TypeInfo<Alpha>& type);

 private:
  void Show() override;

  float m_startAlpha, m_finalAlpha;
  bool m_includeChild;
  bool m_hasCollected = false;
  std::vector<Engine::Ref<Shown>> m_renders;
};

// Fades the canvas alpha of graphics, not their colours.
using Alpha2D = Alpha<Engine::Graphic>;
// The colours of the renderers' own materials.
using Alpha3D = Alpha<Engine::Renderer>;

}  // namespace cctween
