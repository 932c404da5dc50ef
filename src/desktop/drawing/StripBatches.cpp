#include "desktop/drawing/StripBatches.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/render/EffectRenderers.h"

namespace Desktop {
namespace {

using Engine::Vector3;

// A straight part of a strip. The points between its ends only tell how far texture and colours have come there.
struct StripLeg {
  size_t first = 0, last = 0;  // indices of the points
  Vector3 along, across;       // of length 1; across points from the middle to the high edge
  float length = 0;
  std::array<float, 2> taken{};  // how much shorter the corners make the low and the high edge
};

// What the low and the high edge pass at one distance along a leg.
struct StripCut {
  float distance = 0;
  std::array<Vector3, 2> edges;
};

// Where two legs meet. They share their corners. After a very sharp turn, or when they are short, they lie over each
// other instead, which shows where the strip is translucent. The gap that this leaves on the outer side is filled from
// the pivot to the tip.
struct StripJoint {
  std::array<Vector3, 2> before, after;
  size_t outer = 0;  // which of the edges
  Vector3 pivot;
  std::optional<Vector3> tip;
};

class StripBuilder {
 public:
  StripBuilder(const Engine::StripRenderer& strip, std::span<const StripPoint> points, bool isClosed,
               const StripView& view)
      : m_gradient(strip.GetGradient()),
        m_halfWidth(strip.widthMultiplier / 2),
        m_points(points),
        m_isClosed(isClosed),
        m_view(view) {}

  void Build(const Look& look, BatchList& list) {
    FindLegs();
    if (m_legs.empty()) return;
    const StripJoint seam = m_isClosed ? Join(m_legs.back(), m_legs.front()) : StripJoint();
    StripJoint start = m_isClosed ? seam : EndOf(m_legs.front(), m_legs.front().first);
    for (size_t i = 0; i < m_legs.size(); ++i) {
      StripLeg& leg = m_legs[i];
      const bool isLast = i + 1 == m_legs.size();
      const StripJoint end = !isLast ? Join(leg, m_legs[i + 1]) : m_isClosed ? seam : EndOf(leg, leg.last);
      AddLeg(leg, start.after, end.before, look, list);
      if (end.tip) FillGap(end, m_points[leg.last].place, look, list);
      start = end;
    }
  }

 private:
  bool IsOnTheWay(Vector3 from, Vector3 point, Vector3 to) const {
    const Vector3 way = to - from;
    const float squared = way.SquaredLength(), part = Vector3::Dot(point - from, way);
    if (squared == 0 || part < 0 || part > squared) return false;
    const float tolerance = m_halfWidth * 1e-3f;
    return (from + way * (part / squared) - point).SquaredLength() <= tolerance * tolerance;
  }

  // Legs that the viewer sees from their end, or that have no length, are only a point to him.
  void FindLegs() {
    constexpr float kSmallestSine = 1e-4f;
    for (size_t first = 0, last = 1; last < m_points.size(); first = last++) {
      const Vector3 from = m_points[first].position;
      while (last + 1 < m_points.size() && IsOnTheWay(from, m_points[last].position, m_points[last + 1].position))
        ++last;
      const Vector3 way = m_points[last].position - from;
      const float length = way.Length();
      if (!(length > 0)) continue;
      const Vector3 across = Vector3::Cross(m_view.At(from).Normalized(), way / length);
      if (across.Length() > kSmallestSine) m_legs.push_back({first, last, way / length, across.Normalized(), length});
    }
  }

  std::array<Vector3, 2> Edges(const StripLeg& leg, Vector3 middle) const {
    return {middle - leg.across * m_halfWidth, middle + leg.across * m_halfWidth};
  }
  StripJoint EndOf(const StripLeg& leg, size_t point) const {
    const std::array<Vector3, 2> edges = Edges(leg, m_points[point].position);
    return {edges, edges, 0, {}, {}};
  }

  // How far the edge of `leg` that ends at `end` goes on, or back, until the viewer sees it cross that of `other`.
  float DistanceToCrossing(const StripLeg& leg, Vector3 end, const StripLeg& other, Vector3 otherEnd) const {
    const Vector3 planeOfOther = Vector3::Cross(m_view.At(otherEnd), other.along);  // its normal
    return Vector3::Dot(planeOfOther, otherEnd - end) / Vector3::Dot(planeOfOther, leg.along);
  }
  // Ends both edges of one side where the viewer sees them cross. False when that is at no common place on the legs.
  bool EndAtCrossing(StripLeg& before, StripLeg& after, size_t side, StripJoint& joint) const {
    const Vector3 first = joint.before[side], second = joint.after[side];
    const float sign = side == joint.outer ? 1 : -1;
    const float beyond = sign * DistanceToCrossing(before, first, after, second);
    const float ahead = -sign * DistanceToCrossing(after, second, before, first);
    const auto hasRoom = [side](const StripLeg& leg, float distance) {
      return distance >= 0 && distance <= leg.length - leg.taken[side];
    };
    if (!hasRoom(before, beyond) || !hasRoom(after, ahead)) return false;
    const Vector3 onBefore = first + before.along * (sign * beyond), onAfter = second - after.along * (sign * ahead);
    // To the viewer the two are one point, but one may lie far behind the other. At a slant even a gentle turn has some
    // depth, which shows less than legs that lie over each other.
    const bool isGentle = Vector3::Dot(before.across, after.across) > 0;
    const float farthest = (isGentle ? 4 : 1) * m_halfWidth;
    if ((onBefore - onAfter).SquaredLength() > farthest * farthest) return false;
    joint.before[side] = joint.after[side] = (onBefore + onAfter) / 2;
    if (side != joint.outer) {
      before.taken[side] += beyond;
      after.taken[side] += ahead;
    }
    return true;
  }

  StripJoint Join(StripLeg& before, StripLeg& after) const {
    constexpr float kStraight = 0.999999f;
    // Of 152 degrees, whose inner corner lies two widths back. Up to there the texture may be distorted.
    constexpr float kSharpestCorner = -0.88f;
    constexpr float kSharpestMitre = -0.5f;  // of 120 degrees; its mitre is twice as long as the edges are away
    // What the viewer sees as one point may be a leg between the two, of which he sees the end.
    const Vector3 end = m_points[before.last].position, start = m_points[after.first].position;
    StripJoint joint{Edges(before, end), Edges(after, start), 0, start, {}};
    const float turn = Vector3::Dot(before.across, after.across);  // its cosine
    if (turn > kStraight) {
      joint.after = joint.before;
      return joint;
    }
    const Vector3 view = m_view.At(start).Normalized();
    joint.outer = Vector3::Dot(Vector3::Cross(before.across, after.across), view) > 0 ? 0 : 1;
    const size_t inner = 1 - joint.outer;
    const bool hasInnerCorner = turn > kSharpestCorner && EndAtCrossing(before, after, inner, joint);
    if (hasInnerCorner) joint.pivot = joint.before[inner];
    if (turn < kSharpestMitre) {
      joint.tip = start + Vector3::Cross(before.across - after.across, view).Normalized() * m_halfWidth;
    } else if (!hasInnerCorner || !EndAtCrossing(before, after, joint.outer, joint)) {
      const Vector3 mitre = (before.across + after.across) / (1 + turn) * m_halfWidth;
      joint.tip = joint.outer == 1 ? start + mitre : start - mitre;
    }
    return joint;
  }

  void FillGap(const StripJoint& joint, float place, const Look& look, BatchList& list) const {
    const Engine::Colour32 colour = m_gradient.At(place);
    const auto outer = static_cast<float>(joint.outer);
    const auto vertex = [&](Vector3 position, float height) { return Vertex{position, {place, height}, colour}; };
    const std::array corners = {vertex(joint.pivot, 1 - outer), vertex(joint.before[joint.outer], outer),
                                vertex(*joint.tip, outer), vertex(joint.after[joint.outer], outer)};
    std::ranges::copy(corners, list.Add(look, corners.size(), BatchList::kQuadIndices).begin());
  }

  // The slanted ends of a leg, and what keeps the texture straight between them.
  void FindCuts(const StripLeg& leg, const std::array<Vector3, 2>& start, const std::array<Vector3, 2>& end) {
    const Vector3 from = m_points[leg.first].position, to = m_points[leg.last].position;
    const auto slant = [&](const std::array<Vector3, 2>& edges, Vector3 middle) {
      return std::max(std::abs(Vector3::Dot(edges[0] - middle, leg.along)),
                      std::abs(Vector3::Dot(edges[1] - middle, leg.along)));
    };
    const float slantAtStart = slant(start, from), slantAtEnd = slant(end, to);
    m_cuts.assign(1, {0, start});
    if (const float room = 2 * (slantAtStart + slantAtEnd); room < leg.length) {
      const float noticeable = m_halfWidth / 4;
      for (const float distance : {slantAtStart > noticeable ? 2 * slantAtStart : 0.0f,
                                   slantAtEnd > noticeable ? leg.length - 2 * slantAtEnd : leg.length}) {
        if (distance > 0 && distance < leg.length)
          m_cuts.push_back({distance, Edges(leg, from + leg.along * distance)});
      }
    }
    m_cuts.push_back({leg.length, end});
  }

  // The two vertices at one place of a leg.
  std::array<Vertex, 2> Row(const std::array<Vector3, 2>& edges, float place) const {
    const Engine::Colour32 colour = m_gradient.At(place);
    return {Vertex{edges[0], {place, 0}, colour}, Vertex{edges[1], {place, 1}, colour}};
  }

  void AddLeg(const StripLeg& leg, const std::array<Vector3, 2>& start, const std::array<Vector3, 2>& end,
              const Look& look, BatchList& list) {
    FindCuts(leg, start, end);
    std::array<Vertex, 2> last = Row(start, m_points[leg.first].place);
    const auto goTo = [&](const std::array<Vector3, 2>& edges, float place) {
      const std::array<Vertex, 2> next = Row(edges, place);
      const std::array corners = {last[0], last[1], next[1], next[0]};
      std::ranges::copy(corners, list.Add(look, corners.size(), BatchList::kQuadIndices).begin());
      last = next;
    };
    size_t cut = 1;  // the next one
    float before = 0;
    for (size_t i = leg.first + 1; i <= leg.last; ++i) {
      const float place = m_points[i - 1].place, step = m_points[i].place - place;
      const Vector3 way = m_points[i].position - m_points[leg.first].position;
      const float after = i == leg.last ? leg.length : std::clamp(Vector3::Dot(way, leg.along), before, leg.length);
      for (; m_cuts[cut].distance < after; ++cut)
        goTo(m_cuts[cut].edges, place + step * (m_cuts[cut].distance - before) / (after - before));
      goTo(i == leg.last ? end : Between(m_cuts[cut - 1], m_cuts[cut], after), m_points[i].place);
      before = after;
    }
  }

  static std::array<Vector3, 2> Between(const StripCut& behind, const StripCut& ahead, float distance) {
    const float part = (distance - behind.distance) / (ahead.distance - behind.distance);
    return {Vector3::Lerp(behind.edges[0], ahead.edges[0], part), Vector3::Lerp(behind.edges[1], ahead.edges[1], part)};
  }

  const Engine::Gradient& m_gradient;
  float m_halfWidth;
  std::span<const StripPoint> m_points;
  bool m_isClosed;
  StripView m_view;
  std::vector<StripLeg> m_legs;
  std::vector<StripCut> m_cuts;  // of the leg at hand
};

}  // namespace

void AddStrip(const Engine::StripRenderer& strip, std::span<const StripPoint> points, bool isClosed,
              const StripView& view, const Look& look, BatchList& list) {
  if (points.size() >= 2 && strip.widthMultiplier > 0) StripBuilder(strip, points, isClosed, view).Build(look, list);
}

}  // namespace Desktop
