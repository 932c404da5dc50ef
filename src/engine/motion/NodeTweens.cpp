/*
 * Builds the tweens that move, turn and scale a node, and ends those of one sort on request. Each
 * one joins a getter and a setter of the node or its rectangle into a tween from Tweens, with the
 * node as target. Moves and scalings are also marked with what they change. EndMoves and
 * EndScaling go by target and mark together, so a new tween of this sort has to pass through
 * Moving or Scaling to be found.
 */
#include "engine/motion/Moves.h"
#include "engine/motion/ShapeTween.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {
namespace {

// A property of a node or of its rectangle as a getter and a setter. A node that is destroyed in the middle of a step
// is left alone.
template <class T>
Getter<T> Reading(Node* node, T (Node::*get)() const) {
  // Holds a Ref and not the bare pointer, because the tween may outlive the node. A read then
  // gives an empty T, and the matching write does nothing.
  return [node = Ref<Node>(node), get] { return node ? (node.Get()->*get)() : T(); };
}
// The parameter type of the setter stands apart from T, so that it may be a value or a const
// reference. T can't be deduced from it, which is why callers write Writing<Vector3>.
template <class T, class Parameter>
Setter<T> Writing(Node* node, void (Node::*set)(Parameter)) {
  return [node = Ref<Node>(node), set](T value) {
    if (node) (node.Get()->*set)(value);
  };
}

template <class T>
Getter<T> Reading(Node* node, T (NodeRectangle::*get)() const) {
  // Looks the rectangle up from the node on each call, so no reference to it is kept between
  // steps.
  return [node = Ref<Node>(node), get] { return node ? (NodeRectangle::Of(*node).*get)() : T(); };
}
template <class T>
Setter<T> Writing(Node* node, void (NodeRectangle::*set)(T)) {
  return [node = Ref<Node>(node), set](T value) {
    if (node) (NodeRectangle::Of(*node).*set)(value);
  };
}

// Any axis other than 0 and 1 counts as z.
float& AxisOf(Vector3& value, int axis) {
  return axis == 0 ? value.x : axis == 1 ? value.y : value.z;
}

// Tweens a single number and puts it into the vector at each step. The vector is read afresh
// before each write, so the other axes keep what others gave them meanwhile: with (2, 5, 0) and 3
// for axis 0, (3, 5, 0) is written. Two tweens on different axes can therefore run side by side.
template <class Owner>
TweenHandle AxisTo(Node* node, Vector3 (Owner::*get)() const, void (Owner::*set)(Vector3), int axis, float end,
                   float seconds, bool snapping) {
  const auto read = [whole = Reading(node, get), axis] {
    Vector3 value = whole();
    return AxisOf(value, axis);
  };
  const auto write = [get = Reading(node, get), set = Writing<Vector3>(node, set), axis](float part) {
    Vector3 value = get();
    AxisOf(value, axis) = part;
    set(value);
  };
  return Tweens::To<float>(read, write, end, seconds, snapping)->SetTarget(node);
}

TweenHandle Changing(Node* node, ValueTween::Changes part, const TweenHandle& tween) {
  // The cast is not checked at run time, so only handles that hold a ValueTween may be passed in.
  static_cast<ValueTween&>(*tween).changes = part;
  return tween->SetTarget(node);
}
TweenHandle Moving(Node* node, const TweenHandle& tween) {
  return Changing(node, ValueTween::Changes::Place, tween);
}
TweenHandle Scaling(Node* node, const TweenHandle& tween) {
  return Changing(node, ValueTween::Changes::Scale, tween);
}

void EndThoseOf(Node& node, ValueTween::Changes part) {
  for (const TweenHandle& tween : Tweens::Of(&node)) {
    // Tweens of other types, such as sequences, give null here and go on, as do value tweens with
    // another mark.
    const auto* change = dynamic_cast<const ValueTween*>(tween.get());
    if (change && change->changes == part) tween->Kill();
  }
}

}  // namespace

void EndMoves(Node& node) {
  EndThoseOf(node, ValueTween::Changes::Place);
}
void EndScaling(Node& node) {
  EndThoseOf(node, ValueTween::Changes::Scale);
}

TweenHandle Tweens::MoveTo(Node* node, Vector3 end, float seconds, bool snapping) {
  return Moving(node,
                To(Reading(node, &Node::Position), Writing<Vector3>(node, &Node::SetPosition), end, seconds, snapping));
}

TweenHandle Tweens::MoveLocalTo(Node* node, Vector3 end, float seconds, bool snapping) {
  return Moving(node, To(Reading(node, &Node::LocalPosition), Writing<Vector3>(node, &Node::SetLocalPosition), end,
                         seconds, snapping));
}

TweenHandle Tweens::MoveAxisTo(Node* node, int axis, float end, float seconds, bool snapping) {
  return Moving(node, AxisTo(node, &Node::Position, &Node::SetPosition, axis, end, seconds, snapping));
}

TweenHandle Tweens::MoveLocalAxisTo(Node* node, int axis, float end, float seconds, bool snapping) {
  return Moving(node, AxisTo(node, &Node::LocalPosition, &Node::SetLocalPosition, axis, end, seconds, snapping));
}

// Changes the rectangle and not the position, but is marked as a move too, so EndMoves ends it.
TweenHandle Tweens::MoveAnchoredTo(Node* node, Vector2 end, float seconds, bool snapping) {
  return Moving(node, To(Reading(node, &NodeRectangle::AnchoredPosition),
                         Writing(node, &NodeRectangle::SetAnchoredPosition), end, seconds, snapping));
}

TweenHandle Tweens::MoveAnchoredAxisTo(Node* node, int axis, float end, float seconds, bool snapping) {
  // Takes the three-part anchored position, because AxisTo works on a Vector3; axis 2 is thus
  // possible as well.
  return Moving(node, AxisTo(node, &NodeRectangle::AnchoredPosition3, &NodeRectangle::SetAnchoredPosition3, axis, end,
                             seconds, snapping));
}

TweenHandle Tweens::RotateTo(Node* node, Vector3 endDegrees, float seconds, RotateMode mode) {
  // Gets the node as its target but no mark from Moving or Scaling, which lets a turn go on when
  // moves or scalings are ended.
  return Turn(Reading(node, &Node::Euler), Writing<Vector3>(node, &Node::SetEuler), endDegrees, seconds, mode)
      ->SetTarget(node);
}

TweenHandle Tweens::RotateLocalTo(Node* node, Vector3 endDegrees, float seconds, RotateMode mode) {
  return Turn(Reading(node, &Node::LocalEuler), Writing<Vector3>(node, &Node::SetLocalEuler), endDegrees, seconds, mode)
      ->SetTarget(node);
}

TweenHandle Tweens::ScaleTo(Node* node, Vector3 end, float seconds) {
  return Scaling(node,
                 To(Reading(node, &Node::LocalScale), Writing<Vector3>(node, &Node::SetLocalScale), end, seconds));
}

TweenHandle Tweens::ScaleAxisTo(Node* node, int axis, float end, float seconds) {
  // Scaling offers no snapping, so it is switched off here.
  return Scaling(node, AxisTo(node, &Node::LocalScale, &Node::SetLocalScale, axis, end, seconds, false));
}

TweenHandle Tweens::MoveAlong(Node* node, Path path, float seconds) {
  // The path is this function's own copy and is handed on without copying it again.
  return Moving(node, Along(Reading(node, &Node::Position), Writing<Vector3>(node, &Node::SetPosition), std::move(path),
                            seconds));
}

TweenHandle Tweens::MoveLocalAlong(Node* node, Path path, float seconds) {
  return Moving(node, Along(Reading(node, &Node::LocalPosition), Writing<Vector3>(node, &Node::SetLocalPosition),
                            std::move(path), seconds));
}

}  // namespace Engine
