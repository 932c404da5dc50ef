#pragma once

#include <limits>
#include <memory>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

// A cubic curve from p0 to p3; p1 and p2 are its handles, seen from the ends.
class Bezier {
 public:
  Engine::Vector3 p0, p1, p2, p3;

  Bezier(Engine::Vector3 v0, Engine::Vector3 v1, Engine::Vector3 v2, Engine::Vector3 v3)
      : p0(v0), p1(v1), p2(v2), p3(v3) {}

  Engine::Vector3 GetPointAtTime(float t);
  void CheckConstant();  // GetPointAtTime calls it
  void SetConstant();

  static void Describe(Engine::TypeInfo<Bezier>& type);

 private:
  Engine::Vector3 m_known[4];  // the points from which the coefficients were computed
  Engine::Vector3 m_a, m_b, m_c;
};

// Moves a point along a curve as fast as its caller hands it time: the flight of a skill.
class TweenCurve {
 public:
  std::shared_ptr<Bezier> m_curveTween;
  bool m_bAutoDir = false;
  // Where the curve begins.
  Engine::Vector3 from;
  // The handle of the beginning, seen from there.
  Engine::Vector3 front;
  // The handle of the end, seen from there.
  Engine::Vector3 back;
  // Where the curve ends.
  Engine::Vector3 to;
  float duration = 5;

  float amountPerDelta();
  void Start();
  // Takes the points over. The position on the curve stays: a second call goes on from there. `forward` has no effect.
  void Play(bool forward);
  // Moves on by so many seconds and returns the point; zero before the start.
  Engine::Vector3 OnUpdate(float delta);

  static void Describe(Engine::TypeInfo<TweenCurve>& type);

 private:
  float m_rateDuration = std::numeric_limits<float>::quiet_NaN();  // none yet
  float m_rate = 1;
  float m_factor = 0;
};

}  // namespace MavoGame
