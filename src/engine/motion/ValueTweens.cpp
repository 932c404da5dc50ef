/*
 * Tweens plain values: `To` and `Turn` hand StartShape a getter, a setter and a recipe that turns
 * the start value into a function from progress to value. That function blends with `Between` and,
 * when snapping, rounds with `Whole`, so both need an overload that fits each type `To` is
 * instantiated with. `Count` and `Wait` are thin layers on `To`.
 */
#include <cmath>

#include "engine/motion/ShapeTween.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

template <class T>
T Between(const T& from, const T& to, double part) {
  return from + (to - from) * static_cast<float>(part);
}
// Preferred to the template for doubles, so the part isn't narrowed to float.
double Between(double from, double to, double part) {
  return from + (to - from) * part;
}
int64_t Between(int64_t from, int64_t to, double part) {
  // The difference is taken in double because it could overflow in int64_t. From 10 to 20 at 0.5
  // it adds 5 and gives 15.
  return from + ToInteger<int64_t>((static_cast<double>(to) - static_cast<double>(from)) * part);
}
Quaternion Between(const Quaternion& from, const Quaternion& to, double part) {
  return Quaternion::SlerpUnclamped(from, to, static_cast<float>(part));
}

float Whole(float value) {
  return static_cast<float>(RoundHalfEven(value));
}
double Whole(double value) {
  return RoundHalfEven(value);
}
int64_t Whole(int64_t value) {
  return value;
}
Vector2 Whole(Vector2 v) {
  return {Whole(v.x), Whole(v.y)};
}
Vector3 Whole(Vector3 v) {
  return {Whole(v.x), Whole(v.y), Whole(v.z)};
}
Vector4 Whole(const Vector4& v) {
  return {Whole(v.x), Whole(v.y), Whole(v.z), Whole(v.w)};
}
// Rounding the four parts would spoil the rotation, so snapping has no effect here.
Quaternion Whole(const Quaternion& turn) {
  return turn;
}
Colour Whole(const Colour& c) {
  return {Whole(c.r), Whole(c.g), Whole(c.b), Whole(c.a)};
}

// The equivalent end angle that is at most 180 degrees away.
float Nearest(float from, float to) {
  // The remainder lies between -180 and 180: from 350 to 10, the difference -340 becomes 20 and
  // the result is 370.
  const float turn = std::remainder(to - from, 360.0f);
  return from + turn;
}

}  // namespace

template <class T>
TweenHandle Tweens::To(Getter<T> get, Setter<T> set, T end, float seconds, bool snapping) {
  const auto makeShape = [end, snapping](T start) -> Shape<T> {
    return [start, end, snapping](double part) -> T {
      // The very end value, without a rounding error.
      const T value = part == 1 ? end : Between(start, end, part);
      // The end is rounded too: a snapping tween to 9.6 finishes at 10.
      return snapping ? Whole(value) : value;
    };
  };
  return StartShape<T>(seconds, std::move(get), std::move(set), makeShape, end);
}

// The header only declares the template, so a type missing from this list fails to link.
template TweenHandle Tweens::To(Getter<float>, Setter<float>, float, float, bool);
template TweenHandle Tweens::To(Getter<double>, Setter<double>, double, float, bool);
template TweenHandle Tweens::To(Getter<int64_t>, Setter<int64_t>, int64_t, float, bool);
template TweenHandle Tweens::To(Getter<Vector2>, Setter<Vector2>, Vector2, float, bool);
template TweenHandle Tweens::To(Getter<Vector3>, Setter<Vector3>, Vector3, float, bool);
template TweenHandle Tweens::To(Getter<Vector4>, Setter<Vector4>, Vector4, float, bool);
template TweenHandle Tweens::To(Getter<Quaternion>, Setter<Quaternion>, Quaternion, float, bool);
template TweenHandle Tweens::To(Getter<Colour>, Setter<Colour>, Colour, float, bool);

TweenHandle Tweens::Turn(Getter<Vector3> get, Setter<Vector3> set, Vector3 endDegrees, float seconds, RotateMode mode) {
  const auto makeShape = [endDegrees, mode](Vector3 start) -> Shape<Vector3> {
    Vector3 end = endDegrees;
    if (mode == RotateMode::ShortWay) {
      end = {Nearest(start.x, end.x), Nearest(start.y, end.y), Nearest(start.z, end.z)};
    }
    // From 350 to 10 the short way climbs towards 370, then part 1 writes the 10 that was asked
    // for.
    return [start, end, endDegrees](double part) { return part == 1 ? endDegrees : Between(start, end, part); };
  };
  return StartShape<Vector3>(seconds, std::move(get), std::move(set), makeShape, endDegrees);
}

TweenHandle Tweens::Count(float from, float to, float seconds, Setter<float> step) {
  return To<float>([from] { return from; }, std::move(step), to, seconds);
}

TweenHandle Tweens::Wait(float seconds) {
  return Count(0, 0, seconds, [](float) {});
}

}  // namespace Engine
