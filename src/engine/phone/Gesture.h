#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/device/Input.h"
#include "engine/physics/Collider.h"
#include "engine/values/Callback.h"

namespace Engine {

// How far a gesture is.
enum class GestureState : int32_t { Possible, Began, Executing, Ended, Failed };

// A gesture recogniser for one finger: a tap, a pan. It waits for a finger to go down and follows it until the gesture
// ends or fails; then it forgets that finger. Only recognisers that were added to Gestures get input.
class Gesture : public std::enable_shared_from_this<Gesture> {
 public:
  virtual ~Gesture() = default;
  static void Describe(TypeInfo<Gesture>& type);

  Ref<PolygonCollider> area;  // only fingers that go down in it count
  // Else no other gesture may be under way when this one begins, except those that have this set.
  bool runsWithOthers = false;
  // Called when it begins, ends or fails, and in each frame in which it is under way.
  Callback<void(Gesture*)> updated;

  GestureState State() const { return m_state; }
  bool IsUnderWay() const { return m_state == GestureState::Began || m_state == GestureState::Executing; }
  Vector2 StartPosition() const { return m_start; }  // in pixels from the bottom left
  Vector2 Position() const { return m_position; }

  void See(const Touch& touch);
  void Cancel();  // it waits for a new finger

 protected:
  virtual void Follow(const Touch& touch) = 0;
  void Tell(GestureState state);
  // Reports the state, or Failed when another gesture blocks this one.
  void TellUnlessOthers(GestureState state);
  double Age() const;  // seconds since the finger went down

 private:
  GestureState m_state = GestureState::Possible;
  std::optional<int32_t> m_finger;
  Vector2 m_start, m_position;
  double m_startTime = 0;
};

// A finger that goes up soon where it went down.
class TapGesture final : public Gesture {
 public:
  static void Describe(TypeInfo<TapGesture>& type);

 protected:
  void Follow(const Touch& touch) override;
};

// A finger that moves, from its first movement on.
class PanGesture final : public Gesture {
 public:
  static void Describe(TypeInfo<PanGesture>& type);

 protected:
  void Follow(const Touch& touch) override;
};

// The registered gesture recognisers, in the order of adding.
class Gestures {
 public:
  static void Describe(TypeInfo<Gestures>& type);
  static void Add(const std::shared_ptr<Gesture>& gesture);
  static void Remove(const std::shared_ptr<Gesture>& gesture);
  static bool IsRunning();  // from the first one on
  static bool AllowOthers(const Gesture& gesture);
};

// The point of the scene below a pixel, as deep as the node is.
Vector3 PointAt(Vector2 pixel, const Node& node);

}  // namespace Engine
