#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"

namespace Engine {

class Node;

template <class T>
using Getter = Callback<T()>;
template <class T>
using Setter = Callback<void(T)>;

// Which way a rotation takes.
enum class RotateMode : uint8_t {
  ShortWay,  // each angle by half a turn at most
  Past360    // the angles count up to the end values: from 0 to 720 is two turns
};

// Whether a way leads through its points in straight lines or in a curve.
enum class PathType : uint8_t { Linear, CatmullRom };

// The way of MoveAlong: through all its points, in straight lines or in a curve.
struct Path {
  std::vector<Vector3> points;  // the waypoints after the start position
  PathType type = PathType::Linear;
  int32_t resolution = 10;  // the number of line segments by which each curved section is measured
  static void Describe(TypeInfo<Path>& type);
};

// A shake swings to and fro and ends exactly where it began.
struct Shake {
  // How far it shakes along each axis.
  Vector3 strength{1, 1, 1};
  int32_t vibrato = 10;   // swings a second
  float randomness = 90;  // by how many degrees a swing may miss the way straight back
  // Each offset from the resting place is a whole number.
  bool snapping = false;
  // It gets weaker and weaker.
  bool fadingOut = true;
  int64_t seed = 0;  // the same seed gives the same shake; 0 picks a random one
  static void Describe(TypeInfo<Shake>& type);
};

// Makes tweens, and controls those that run:
//
//   Tweens::MoveTo(node, target, 0.4f)->SetEase(Ease::OutQuart)->OnComplete([] { ... });
//
// Each begins in the motion stage of the frame, with the value that it finds then.
class Tweens {
 public:
  static void Describe(TypeInfo<Tweens>& type);

  // Any value behind a getter and a setter: float, double, int64_t, Vector2, Vector3, Vector4, Quaternion, Colour.
  // Snapping rounds what is written to whole numbers.
  template <class T>
  static TweenHandle To(Getter<T> get, Setter<T> set, T end, float seconds, bool snapping = false);
  // Turns something by its angles in degrees.
  static TweenHandle Turn(Getter<Vector3> get, Setter<Vector3> set, Vector3 endDegrees, float seconds,
                          RotateMode mode = RotateMode::ShortWay);
  static TweenHandle Along(Getter<Vector3> get, Setter<Vector3> set, Path path, float seconds);
  static TweenHandle Shaking(Getter<Vector3> get, Setter<Vector3> set, Shake shake, float seconds);
  // Runs a number from one to the other and hands it to a callback at each step.
  static TweenHandle Count(float from, float to, float seconds, Setter<float> step);
  // A tween that does nothing for so many seconds; OnComplete tells its end.
  static TweenHandle Wait(float seconds);
  // A sequence: tweens that run one after the other or together.
  static Sequence::Handle Row();

  // Moves the node to a point of the world.
  static TweenHandle MoveTo(Node* node, Vector3 end, float seconds, bool snapping = false);
  // Moves the node to a position relative to its parent.
  static TweenHandle MoveLocalTo(Node* node, Vector3 end, float seconds, bool snapping = false);
  // Moves the node along one axis of the world: 0 is x, 1 is y, 2 is z. Others may move it along the other two
  // meanwhile.
  static TweenHandle MoveAxisTo(Node* node, int axis, float end, float seconds, bool snapping = false);
  // Moves the node along one axis of its parent: 0 is x, 1 is y, 2 is z.
  static TweenHandle MoveLocalAxisTo(Node* node, int axis, float end, float seconds, bool snapping = false);
  // Of a node with a rectangle, from its anchors; the depth stays.
  static TweenHandle MoveAnchoredTo(Node* node, Vector2 end, float seconds, bool snapping = false);
  // Moves a node of the UI along one axis, by its anchored position: 0 is x, 1 is y.
  static TweenHandle MoveAnchoredAxisTo(Node* node, int axis, float end, float seconds, bool snapping = false);
  // Turns the node to these degrees around x, y and z in the world, by the shorter way unless `mode` says otherwise.
  static TweenHandle RotateTo(Node* node, Vector3 endDegrees, float seconds, RotateMode mode = RotateMode::ShortWay);
  // Turns the node to these degrees around x, y and z relative to its parent, by the shorter way unless `mode` says
  // otherwise.
  static TweenHandle RotateLocalTo(Node* node, Vector3 endDegrees, float seconds,
                                   RotateMode mode = RotateMode::ShortWay);
  // Scales the node to this size relative to its parent.
  static TweenHandle ScaleTo(Node* node, Vector3 end, float seconds);
  // Scales the node along one axis: 0 is x, 1 is y, 2 is z.
  static TweenHandle ScaleAxisTo(Node* node, int axis, float end, float seconds);
  // Moves the node along a path through the world.
  static TweenHandle MoveAlong(Node* node, Path path, float seconds);
  // Moves the node along a path relative to its parent.
  static TweenHandle MoveLocalAlong(Node* node, Path path, float seconds);
  // Shakes the node around its place; `strength` counts along the axes of its parent.
  static TweenHandle ShakePosition(Node* node, Shake shake, float seconds);

  // All live tweens in the order of creation, or those of a target: all of them, or those with that id. Parts of
  // sequences are not listed.
  using Id = std::optional<int64_t>;
  static std::vector<TweenHandle> Live();
  static std::vector<TweenHandle> Of(const TweenTarget& target, Id id = {});

  // Ends all tweens of an object, or only those with that id. With `complete` they jump to their end first.
  static void Kill(const TweenTarget& target, bool complete = false, Id id = {});
  // Ends all tweens there are. With `complete` they jump to their end first.
  static void KillAll(bool complete = false);
  // Holds all tweens of an object, or only those with that id, until Play.
  static void Pause(const TweenTarget& target, Id id = {});
  // Holds all tweens there are.
  static void PauseAll();
  // Lets all tweens of an object, or only those with that id, go on after Pause.
  static void Play(const TweenTarget& target, Id id = {});
  // Lets all tweens there are go on.
  static void PlayAll();
  // Starts all tweens of an object, or only those with that id, anew.
  static void Restart(const TweenTarget& target, Id id = {});
  // Starts all tweens there are anew.
  static void RestartAll();

  // Starts a tween of a custom class.
  static TweenHandle Start(TweenHandle tween);
  // Steps the late tweens, or all others, by one frame.
  static void Step(bool late, float delta, float unscaledDelta);
  // Those that were made since their stage write the value at which they begin.
  static void ShowBeginnings();
  // Drops all tweens without callbacks.
  static void Clear();
};

}  // namespace Engine
