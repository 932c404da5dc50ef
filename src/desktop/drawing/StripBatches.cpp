#include "desktop/drawing/StripBatches.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/render/EffectRenderers.h"

namespace Desktop {
namespace {

using Engine::Vector3;

// Vectors and lengths count in half widths of the strip.
struct StripSegment {
  Vector3 across;  // from the middle to the edge, as the camera sees it
  float length = 0;
};

// Where two segments meet: the lower and upper edge of each as seen from the point. If they don't meet on the outer
// side, the gap there is filled from the pivot to the tip.
struct StripCorner {
  std::array<Vector3, 2> before, after;
  size_t outer = 0;  // which of the edges
  Vector3 pivot;
  std::optional<Vector3> tip;
};

std::vector<StripSegment> SegmentsOf(std::span<const StripPoint> points, Vector3 view, float halfWidth) {
  std::vector<StripSegment> segments(points.size() - 1);
  for (size_t i = 0; i < segments.size(); ++i) {
    const Vector3 seen = Vector3::Cross(view, points[i + 1].position - points[i].position);
    segments[i] = {seen.Normalized(), seen.Length() / halfWidth};
    if (i > 0 && segments[i].across == Vector3()) segments[i].across = segments[i - 1].across;
  }
  // What has no length goes on like the segment before it, and at the beginning like the one behind it.
  for (size_t i = segments.size() - 1; i > 0; --i) {
    if (segments[i - 1].across == Vector3()) segments[i - 1].across = segments[i].across;
  }
  return segments;
}

StripCorner Join(const StripSegment& before, const StripSegment& after, Vector3 view) {
  constexpr float kSharpestMitre = -0.5f;  // a turn by 120 degrees, whose mitre is twice as long as the edges are away
  const float turn = Vector3::Dot(before.across, after.across);  // its cosine
  const bool turnsLeft = Vector3::Dot(Vector3::Cross(before.across, after.across), view) > 0;
  const Vector3 inwards = (before.across + after.across) / std::max(1 + turn, 0.001f) * (turnsLeft ? 1.0f : -1.0f);
  StripCorner corner{{-before.across, before.across}, {-after.across, after.across}, turnsLeft ? 0u : 1u, {}, {}};
  // On segments that are too short for a common inner corner, the inner edges would cross.
  const bool hasInnerCorner =
      std::sqrt(std::max(inwards.SquaredLength() - 1, 0.0f)) <= std::min(before.length, after.length);
  if (hasInnerCorner) corner.pivot = corner.before[1 - corner.outer] = corner.after[1 - corner.outer] = inwards;
  if (turn < kSharpestMitre) {
    corner.tip = Vector3::Cross(before.across - after.across, view).Normalized();
  } else if (hasInnerCorner) {
    corner.before[corner.outer] = corner.after[corner.outer] = -inwards;
  } else {
    corner.tip = -inwards;
  }
  return corner;
}

}  // namespace

void AddStrip(const Engine::StripRenderer& strip, std::span<const StripPoint> points, bool isClosed, Vector3 view,
              const Look& look, BatchList& list) {
  const float halfWidth = strip.widthMultiplier / 2;
  if (points.size() < 2 || !(halfWidth > 0)) return;
  const std::vector<StripSegment> segments = SegmentsOf(points, view, halfWidth);
  const auto cornerAt = [&](size_t i) {
    const StripSegment& before = segments[i > 0 ? i - 1 : isClosed ? segments.size() - 1 : 0];
    const StripSegment& after = segments[i < segments.size() ? i : isClosed ? 0 : i - 1];
    return Join(before, after, view);
  };
  const auto add = [&](const std::array<Vertex, 4>& corners) {
    std::ranges::copy(corners, list.Add(look, corners.size(), BatchList::kQuadIndices).begin());
  };

  StripCorner corner = cornerAt(0);
  Engine::Colour32 colour = strip.GetGradient().At(points[0].place);
  const auto vertex = [&](size_t i, Vector3 shift, float height) {
    return Vertex{points[i].position + shift * halfWidth, {points[i].place, height}, colour};
  };
  for (size_t i = 0; i < segments.size(); ++i) {
    const Vertex low = vertex(i, corner.after[0], 0), high = vertex(i, corner.after[1], 1);
    corner = cornerAt(i + 1);
    colour = strip.GetGradient().At(points[i + 1].place);
    add({low, high, vertex(i + 1, corner.before[1], 1), vertex(i + 1, corner.before[0], 0)});
    if (!corner.tip) continue;
    const auto height = static_cast<float>(corner.outer);
    add({vertex(i + 1, corner.pivot, 1 - height), vertex(i + 1, corner.before[corner.outer], height),
         vertex(i + 1, *corner.tip, height), vertex(i + 1, corner.after[corner.outer], height)});
  }
}

}  // namespace Desktop
