/*
 * Runs a value along a path or shakes it about. Along and Shaking give StartShape a factory, which
 * takes the start value read from the getter and returns a function from progress to value; Track
 * does the work for paths and MakeOffsets for shakes. ShakePosition starts a NodeShake instead,
 * which writes no position itself but hands its current offset to Shakes under its own address.
 */
#include <algorithm>
#include <cmath>

#include "engine/motion/Shakes.h"
#include "engine/motion/ShapeTween.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

// A path through points, travelled at constant speed. Its length is measured over short straight pieces, because a
// curve's own parameter runs faster where its points lie further apart.
class Track {
 public:
  // Measures the path as a running sum, with one entry more than there are pieces. Three points
  // after the start at a resolution of 10 make 30 pieces and 31 entries; a path without points
  // leaves just the 0, and AtPart then stays at the start.
  Track(Vector3 start, const Path& path) : m_points{start}, m_type(path.type) {
    m_points.insert(m_points.end(), path.points.begin(), path.points.end());
    m_pieces = m_type == PathType::Linear ? 1 : std::clamp(path.resolution, 1, 1000);
    const size_t count = (m_points.size() - 1) * m_pieces;
    m_lengths.reserve(count + 1);
    m_lengths.push_back(0);
    Vector3 last = start;
    for (size_t i = 1; i <= count; ++i) {
      const Vector3 next = At(static_cast<double>(i) / m_pieces);
      m_lengths.push_back(m_lengths.back() + Vector3::Distance(last, next));
      last = next;
    }
  }

  Vector3 AtPart(double part) const {
    const double length = part * m_lengths.back();
    // Points may lie so far apart that the length is infinite, or none at all.
    if (part >= 1 || !(m_lengths.back() > 0 && std::isfinite(m_lengths.back()))) return m_points.back();
    if (part <= 0) return m_points.front();
    // The first entry above `length` ends the piece to look in, so pieces of no length are passed
    // over and the divisor below is not zero. With straight pieces and lengths 0, 3 and 4, part
    // 0.875 asks for 3.5: `next` is 2, `before` is 3 and the place is 1.5, halfway from the second
    // point to the third.
    const size_t next = std::upper_bound(m_lengths.begin(), m_lengths.end(), length) - m_lengths.begin();
    const double before = m_lengths[next - 1];
    return At((next - 1 + (length - before) / (m_lengths[next] - before)) / m_pieces);
  }

 private:
  // The integer part of `place` is the index of the point that was passed last.
  Vector3 At(double place) const {
    const size_t index = std::min(static_cast<size_t>(place), m_points.size() - 1);
    const float t = static_cast<float>(place - static_cast<double>(index));
    const Vector3 from = m_points[index], to = PointAt(index + 1);
    if (m_type == PathType::Linear) return from + (to - from) * t;
    // A Catmull-Rom curve, which passes through its points. It needs a neighbour on either side,
    // so at the ends of the path the first or last point is used twice.
    const Vector3 before = m_points[index == 0 ? 0 : index - 1], after = PointAt(index + 2);
    const Vector3 bend = before * 2 - from * 5 + to * 4 - after;
    const Vector3 twist = from * 3 - before - to * 3 + after;
    return from + ((to - before) * t + bend * (t * t) + twist * (t * t * t)) * 0.5f;
  }
  Vector3 PointAt(size_t index) const { return m_points[std::min(index, m_points.size() - 1)]; }

  std::vector<Vector3> m_points;
  PathType m_type;
  int32_t m_pieces;
  std::vector<double> m_lengths;  // from the start to the end of each piece
};

// Each axis swings to the other side every time, by a random fraction of its strength.
std::vector<Vector3> MakeSwings(const Shake& shake, float seconds) {
  static Random seeds;
  // Seed 0 draws a new seed for this shake; another number gives the same swings every time.
  Random random(shake.seed ? shake.seed : seeds.Below(1, INT32_MAX));
  constexpr int32_t kMostSwings = 10000;
  const int32_t count = std::clamp(ToInteger(shake.vibrato * seconds), 2, kMostSwings);
  // The first and last offsets are left at zero, so that a shake starts and ends at rest. Fewer
  // than 2 swings would leave nothing in between.
  std::vector<Vector3> offsets(count + 1);
  float angles[3] = {};
  for (int32_t i = 1; i < count; ++i) {
    float reach[3];
    for (int axis = 0; axis < 3; ++axis) {
      angles[axis] += 180 + random.Between(-shake.randomness, shake.randomness);
      reach[axis] = std::cos(angles[axis] * kRadians);
    }
    // With 10 swings the factor falls from 1 at the first offset to 0.2 at the ninth.
    const float left = shake.fadingOut ? 1 - static_cast<float>(i - 1) / static_cast<float>(count) : 1;
    offsets[i] = Vector3::Scale(shake.strength, {reach[0], reach[1], reach[2]}) * left;
  }
  return offsets;
}

// The offset at each part of a shake's time.
Shape<Vector3> MakeOffsets(const Shake& shake, float seconds) {
  // The swings are drawn once, when the function is made, so later loops and restarts repeat them.
  return [snapping = shake.snapping, offsets = MakeSwings(shake, seconds)](double part) {
    const double place = std::clamp(part, 0.0, 1.0) * static_cast<double>(offsets.size() - 1);
    const size_t swing = static_cast<size_t>(place);
    // Part 1 lands on the last offset, which has no next one to blend with.
    if (swing + 1 == offsets.size()) return Vector3();
    const float t = static_cast<float>(Ease(Ease::InOutSine).At(place - static_cast<double>(swing)));
    const Vector3 offset = offsets[swing] + (offsets[swing + 1] - offsets[swing]) * t;
    if (!snapping) return offset;
    const auto whole = [](float value) { return static_cast<float>(RoundHalfEven(value)); };
    return Vector3(whole(offset.x), whole(offset.y), whole(offset.z));
  };
}

class NodeShake final : public Tween {
 public:
  NodeShake(Node* node, const Shake& shake, float seconds)
      : Tween(seconds), m_node(node), m_shake(shake), m_seconds(seconds) {
    m_ease = Ease::Linear;
  }
  // Shakes knows the tween by its address, so the entry must go before that memory can serve
  // another tween.
  ~NodeShake() override { Shakes::End(this); }

 private:
  void Begin() override { m_offsets = MakeOffsets(m_shake, m_seconds); }
  void Show(double part, int64_t, Way) override {
    if (m_node) Shakes::Set(this, *m_node, m_offsets(m_ease.At(part)));
  }
  void EndParts(bool) override { Shakes::End(this); }

  Ref<Node> m_node;
  Shake m_shake;
  float m_seconds;
  Shape<Vector3> m_offsets;
};

}  // namespace

TweenHandle Tweens::ShakePosition(Node* node, Shake shake, float seconds) {
  return Start(std::make_shared<NodeShake>(node, shake, seconds))->SetTarget(node);
}

TweenHandle Tweens::Along(Getter<Vector3> get, Setter<Vector3> set, Path path, float seconds) {
  // This must be read before the path is moved into the factory below.
  const Value end = path.points.empty() ? Value() : Value(path.points.back());
  const auto makeShape = [path = std::move(path)](Vector3 start) -> Shape<Vector3> {
    return [track = Track(start, path)](double part) { return track.AtPart(part); };
  };
  return StartShape<Vector3>(seconds, std::move(get), std::move(set), makeShape, end);
}

TweenHandle Tweens::Shaking(Getter<Vector3> get, Setter<Vector3> set, Shake shake, float seconds) {
  const auto makeShape = [shake, seconds](Vector3 start) -> Shape<Vector3> {
    // The offset is zero at both ends, so the value returns to `start`.
    return [start, offset = MakeOffsets(shake, seconds)](double part) { return start + offset(part); };
  };
  return StartShape<Vector3>(seconds, std::move(get), std::move(set), makeShape)->SetEase(Ease::Linear);
}

}  // namespace Engine
