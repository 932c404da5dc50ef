#include "desktop/drawing/ClosedMesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <unordered_map>
#include <vector>

namespace Desktop {
namespace {

using Engine::Vector3;

// Seams have a corner twice, and the two may differ by a rounding error.
std::vector<int32_t> JoinEqualCorners(std::span<const Vector3> vertices, float tolerance) {
  const auto key = [&](int32_t vertex) {
    const Vector3& place = vertices[vertex];
    return std::array{std::lround(place.x / tolerance), std::lround(place.y / tolerance),
                      std::lround(place.z / tolerance)};
  };
  std::vector<int32_t> order(vertices.size()), corners(vertices.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::sort(order, {}, key);
  for (size_t i = 0; i < order.size(); ++i) {
    const bool isEqual = i > 0 && key(order[i]) == key(order[i - 1]);
    corners[order[i]] = isEqual ? corners[order[i - 1]] : order[i];
  }
  return corners;
}

// The pieces that hang together, each named by one of its triangles.
class Pieces {
 public:
  explicit Pieces(size_t count) : m_parents(count) { std::iota(m_parents.begin(), m_parents.end(), size_t{0}); }
  size_t Of(size_t triangle) {
    while (m_parents[triangle] != triangle) triangle = m_parents[triangle] = m_parents[m_parents[triangle]];
    return triangle;
  }
  void Join(size_t a, size_t b) { m_parents[Of(a)] = Of(b); }

 private:
  std::vector<size_t> m_parents;
};

// A surface that crosses itself, such as a solid figure of eight, may be inside out in parts: there the space outside
// lies behind the triangles. So a ray from the middle of each one counts how many layers of the body lie before it. Of
// large meshes only a sample is looked at.
bool IsInsideOutInParts(std::span<const Vector3> vertices, std::span<const int32_t> triangles, int32_t turn) {
  // Along no axis, so that rays from regular shapes don't meet edges.
  const Vector3 ray = Vector3(0.3713f, 0.5571f, 0.7429f).Normalized();
  const Vector3 right = Vector3::Cross(Vector3(0, 1, 0), ray).Normalized(), up = Vector3::Cross(ray, right);
  std::vector<Vector3> seen(vertices.size());  // with the ray as z axis
  std::ranges::transform(vertices, seen.begin(), [&](const Vector3& vertex) {
    const Vector3 place = vertex - vertices[0];
    return Vector3(Vector3::Dot(place, right), Vector3::Dot(place, up), Vector3::Dot(place, ray));
  });
  const auto side = static_cast<float>(turn);
  const auto area = [side](const Vector3& a, const Vector3& b, const Vector3& c) {
    return side * ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x));
  };
  // 1 where a ray from the point leaves the body through the triangle, -1 where it enters, 0 when they don't meet.
  const auto crossing = [&](const Vector3& point, size_t triangle) {
    const Vector3 &a = seen[triangles[triangle]], &b = seen[triangles[triangle + 1]],
                  &c = seen[triangles[triangle + 2]];
    const float atA = area(b, c, point), atB = area(c, a, point), atC = area(a, b, point), whole = atA + atB + atC;
    const bool isBeside = (atA < 0 || atB < 0 || atC < 0) && (atA > 0 || atB > 0 || atC > 0);
    if (isBeside || whole == 0 || (a.z * atA + b.z * atB + c.z * atC) / whole <= point.z) return 0;
    return whole > 0 ? 1 : -1;
  };
  constexpr size_t kMostCrossings = 200'000;  // which takes about a millisecond
  const size_t step = 3 * (1 + triangles.size() / 3 * (triangles.size() / 3) / kMostCrossings);
  for (size_t sample = 0; sample < triangles.size(); sample += step) {
    const Vector3 &a = seen[triangles[sample]], &b = seen[triangles[sample + 1]], &c = seen[triangles[sample + 2]];
    const float facing = area(a, b, c);
    if (facing == 0) continue;
    int32_t layersInFront = facing > 0 ? 0 : -1;
    for (size_t other = 0; other < triangles.size(); other += 3) {
      if (other != sample) layersInFront += crossing((a + b + c) / 3, other);
    }
    if (layersInFront < 0) return true;
  }
  return false;
}

uint64_t Edge(int32_t from, int32_t to) {
  return static_cast<uint64_t>(from) << 32 | static_cast<uint32_t>(to);
}

}  // namespace

int32_t TurnOfClosedMesh(std::span<const Vector3> vertices, std::span<const int32_t> triangles) {
  if (vertices.empty()) return 0;
  Engine::Bounds bounds{vertices[0], {}};
  for (const Vector3& vertex : vertices) bounds.Include(vertex);
  const float size = bounds.extents.Length();
  if (!(size > 0) || !std::isfinite(size)) return 0;
  const std::vector<int32_t> corners = JoinEqualCorners(vertices, size * 1e-5f);

  // Each edge has to be there once in either direction.
  std::unordered_map<uint64_t, size_t> edges;
  edges.reserve(triangles.size());
  std::vector<double> volumes(triangles.size() / 3);
  for (size_t triangle = 0; triangle < volumes.size(); ++triangle) {
    const int32_t* vertex = &triangles[triangle * 3];
    const std::array corner{corners[vertex[0]], corners[vertex[1]], corners[vertex[2]]};
    if (corner[0] == corner[1] || corner[1] == corner[2] || corner[2] == corner[0]) continue;  // a pole, say
    for (size_t i = 0; i < 3; ++i) {
      if (!edges.emplace(Edge(corner[i], corner[(i + 1) % 3]), triangle).second) return 0;
    }
    const Vector3 a = vertices[vertex[0]] - bounds.centre, b = vertices[vertex[1]] - bounds.centre;
    volumes[triangle] = Vector3::Dot(a, Vector3::Cross(b, vertices[vertex[2]] - bounds.centre)) / 6;
  }
  Pieces pieces(volumes.size());
  for (const auto& [edge, triangle] : edges) {
    const auto other = edges.find(edge << 32 | edge >> 32);
    if (other == edges.end()) return 0;
    pieces.Join(triangle, other->second);
  }

  std::unordered_map<size_t, double> sums;
  for (const auto& [edge, triangle] : edges) sums.try_emplace(pieces.Of(triangle), 0);
  for (size_t triangle = 0; triangle < volumes.size(); ++triangle) {
    if (const auto sum = sums.find(pieces.Of(triangle)); sum != sums.end()) sum->second += volumes[triangle];
  }
  // A sheet with a front and a back has no inside, and both are seen.
  const double least = std::pow(size, 3) * 1e-6;
  const auto isAll = [&](double sign) {
    return std::ranges::all_of(sums, [&](const auto& sum) { return sum.second * sign > least; });
  };
  const int32_t turn = sums.empty() ? 0 : isAll(1) ? 1 : isAll(-1) ? -1 : 0;
  return turn != 0 && IsInsideOutInParts(vertices, triangles, turn) ? 0 : turn;
}

}  // namespace Desktop
