// Random lines with sharp turns are looked at by random cameras: each leg is as wide as its line.

#include <gmock/gmock.h>

#include <array>
#include <cmath>
#include <optional>
#include <random>

#include "desktop/drawing/RendererBatches.h"
#include "engine/render/Camera.h"
#include "support/World.h"

using namespace Engine;

namespace {

using Desktop::Vertex;

// Builds a line and a camera from a seed and has the line's triangles put into m_list once, in the
// constructor. The checks afterwards read those triangles and the line's points and change
// neither. The member initialisers already make nodes, so the test makes its World before this.
class RandomLine {
 public:
  explicit RandomLine(uint32_t seed) : m_random(seed) {
    m_camera->isOrthographic = Chance(0.3);
    m_camera->GetNode().SetPosition({Between(-3, 3), Between(3, 9), Between(-9, -3)});
    m_camera->GetNode().LookAt({});
    m_line->widthMultiplier = Between(0.02f, 0.3f);
    m_line->liesOnGround = Chance(0.5);
    m_line->isClosed = Chance(0.2);
    // Each turn is by at least 100 degrees, so that legs come back toward the camera and go away from it.
    const int count = 3 + static_cast<int>(Between(0, 4));
    std::vector<Vector3> points;
    Vector3 point(Between(-1, 1), 0, Between(-1, 1));
    float direction = Between(0, 360);
    for (int i = 0; i < count; ++i) {
      points.push_back(point);
      const float length = Between(1.5f, 3);
      point += Vector3(std::sin(direction * kRadians), 0, std::cos(direction * kRadians)) * length;
      if (!m_line->liesOnGround) point.y = Between(-1, 1);
      direction += (Chance(0.5) ? 1.0f : -1.0f) * Between(100, 178);
    }
    m_line->SetPoints(points);
    Desktop::RendererBatches().Add(*m_line, *m_camera, nullptr, m_list);
  }

  void CheckLegs() {
    const std::vector<Vector3>& points = m_line->Points();
    const size_t legs = points.size() - (m_line->isClosed ? 0 : 1);
    for (size_t leg = 0; leg < legs; ++leg) {
      const Vector3 from = points[leg], to = points[(leg + 1) % points.size()];
      // Each leg has an equal share of the texture, whatever its length: the second of three legs
      // owns texture.x from 1/3 to 2/3.
      CheckWidth(from, to, static_cast<float>(leg) / static_cast<float>(legs),
                 static_cast<float>(leg + 1) / static_cast<float>(legs));
    }
  }

  // Whatever is drawn at one point has one place in the texture and one colour.
  void CheckSeams() {
    if (m_line->isClosed) return;  // its last point is the first
    for (const Vertex& a : m_list.Vertices()) {
      for (const Vertex& b : m_list.Vertices()) {
        if ((a.position - b.position).Length() > 1e-5f) continue;
        EXPECT_NEAR(a.texture.x, b.texture.x, 1e-3f);
      }
    }
  }

 private:
  float Between(float low, float high) { return std::uniform_real_distribution(low, high)(m_random); }
  bool Chance(double share) { return std::bernoulli_distribution(share)(m_random); }

  // A direction of length 1, so that PlaceAt can use multiples of it as distances. It is the same
  // everywhere for an orthographic camera; otherwise it runs from the camera to the point.
  Vector3 ViewAt(Vector3 point) const {
    if (m_camera->isOrthographic) return m_camera->GetNode().Forward();
    return (point - m_camera->GetNode().Position()).Normalized();
  }

  // Looks at five points straight across the middle of the leg. With a width of 0.2, the points
  // 0.095 to either side must be drawn and those 0.105 to either side must not.
  void CheckWidth(Vector3 from, Vector3 to, float startPlace, float endPlace) {
    const Vector3 middle = (from + to) / 2;
    // A line on the ground faces up; any other turns its flat side to the viewer, so its width is
    // measured at a right angle to the view.
    const Vector3 face = m_line->liesOnGround ? Vector3::Up : ViewAt(middle);
    const Vector3 across = Vector3::Cross(face, to - from).Normalized() * (m_line->widthMultiplier / 2);
    for (const float part : {-0.95f, 0.0f, 0.95f}) {
      const std::optional<float> place = PlaceAt(middle + across * part, startPlace, endPlace);
      // A failure here leaves just CheckWidth, before the empty place could be read; the other
      // legs are still checked.
      ASSERT_TRUE(place) << "the leg from " << from.x << ", " << from.z << " is too narrow at " << part;
      // The corners of a short leg leave no room where the texture could be straight.
      const bool isShort = (to - from).Length() < m_line->widthMultiplier * 8;
      // The middle of the leg shows the middle of its share, within 0.002. On a short leg any
      // place within the share will do.
      EXPECT_NEAR(*place, (startPlace + endPlace) / 2, isShort ? (endPlace - startPlace) / 2 : 2e-3f);
    }
    for (const float part : {-1.05f, 1.05f}) {
      EXPECT_FALSE(PlaceAt(middle + across * part, startPlace, endPlace))
          << "the leg from " << from.x << ", " << from.z << " is too wide at " << part;
    }
  }

  // Which part of the texture the camera sees at a point of a leg, if the leg is drawn there, and not at another depth.
  std::optional<float> PlaceAt(Vector3 point, float startPlace, float endPlace) const {
    const std::span<const uint32_t> indices = m_list.Indices();
    for (size_t i = 0; i < indices.size(); i += 3) {
      const std::array corners = {&m_list.Vertices()[indices[i]], &m_list.Vertices()[indices[i + 1]],
                                  &m_list.Vertices()[indices[i + 2]]};
      // The mean of the three corners tells which leg a triangle belongs to, because a corner on a
      // seam has a place that both legs share. For a leg from 1/3 to 2/3, corners at 1/3, 1/3 and
      // 2/3 give 4/9, which is inside.
      const float place = (corners[0]->texture.x + corners[1]->texture.x + corners[2]->texture.x) / 3;
      if (place <= startPlace || place >= endPlace) continue;  // of another leg
      const Vector3 a = corners[0]->position, b = corners[1]->position, c = corners[2]->position;
      const Vector3 normal = Vector3::Cross(b - a, c - a), view = ViewAt(point);
      const float slope = Vector3::Dot(normal, view);
      // The triangle is seen edge-on or has no area. Going on would divide by nearly zero here
      // and, without an area, by a zero normal below.
      if (std::abs(slope) < 1e-9f) continue;
      const float depth = Vector3::Dot(normal, a - point) / slope;
      const Vector3 seen = point + view * depth;
      // The signed area that seen makes with one edge, as a share of the whole triangle. The three
      // shares add up to 1, and at least one is negative when seen is outside.
      const auto share = [&](Vector3 from, Vector3 to) {
        return Vector3::Dot(normal, Vector3::Cross(to - from, seen - from)) / normal.SquaredLength();
      };
      // Each share belongs to the corner opposite its edge, so the order is that of a, b and c, as
      // the sum below needs.
      const std::array shares = {share(b, c), share(c, a), share(a, b)};
      if (std::ranges::min(shares) < -1e-4f || std::abs(depth) > m_line->widthMultiplier / 10) continue;
      return corners[0]->texture.x * shares[0] + corners[1]->texture.x * shares[1] + corners[2]->texture.x * shares[2];
    }
    return std::nullopt;
  }

  std::mt19937 m_random;
  Camera* m_camera = World::Make("camera")->Add<Camera>();
  LineRenderer* m_line = World::Make("line")->Add<LineRenderer>();
  Desktop::BatchList m_list;
};

}  // namespace

// The seeds are fixed, so a failing scene can be made again from the number in the trace. An
// ASSERT in a helper returns from that helper alone, hence the look at HasFailure, which stops at
// the first seed that fails.
TEST(Lines, EachLegIsAsWideAsItsLineHoweverSharplyItTurns) {
  for (uint32_t seed = 0; seed < 500; ++seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    World world;
    RandomLine line(seed);
    line.CheckLegs();
    line.CheckSeams();
    if (testing::Test::HasFailure()) return;
  }
}

// A route has a point every few millimetres, and the last before a corner is nearer than the others.
TEST(Lines, PointsOnALegDontChangeItsShape) {
  World world;
  auto* camera = World::Make("camera")->Add<Camera>();
  camera->GetNode().SetPosition({0, 5, -5});
  camera->GetNode().LookAt({});
  auto* line = World::Make("line")->Add<LineRenderer>();
  line->widthMultiplier = 0.3f;
  const auto outline = [&](std::vector<Vector3> points) {
    line->SetPoints(std::move(points));
    Desktop::BatchList list;
    Desktop::RendererBatches().Add(*line, *camera, nullptr, list);
    std::vector<Vector3> corners;
    for (const Vertex& vertex : list.Vertices()) {
      const auto isKnown = [&](Vector3 corner) { return (corner - vertex.position).Length() < 1e-3f; };
      if (std::ranges::none_of(corners, isKnown)) corners.push_back(vertex.position);
    }
    return corners;
  };
  const std::vector<Vector3> plain = outline({{-2, 0, 0}, {0, 0, 0}, {-1, 0, 1.5f}});
  // The same two legs with points added on them. The points beside the corner are 0.001 and about
  // 0.0018 from it, far less than the width of 0.3, so the corner reaches well past them.
  const std::vector<Vector3> divided =
      outline({{-2, 0, 0}, {-1, 0, 0}, {-0.001f, 0, 0}, {0, 0, 0}, {-0.001f, 0, 0.0015f}, {-1, 0, 1.5f}});
  // Compared one way, since the added points may bring corners of their own along the legs.
  for (const Vector3 corner : plain) {
    EXPECT_TRUE(std::ranges::any_of(divided, [&](Vector3 other) { return (corner - other).Length() < 1e-3f; }))
        << corner.x << ", " << corner.y << ", " << corner.z;
  }
}

// Otherwise a translucent line has bright spots.
TEST(Lines, LegsDontLieOverEachOther) {
  World world;
  auto* camera = World::Make("camera")->Add<Camera>();
  auto* line = World::Make("line")->Add<LineRenderer>();
  line->liesOnGround = true;
  std::vector<Vector3> zigzag, wave;  // turns by 144 degrees, and crests almost as narrow as the line
  // Each leg goes 0.24 across and 0.75 along, which is 17.7 degrees off the z axis, so the turn is
  // 180 - 2 * 17.7, about 144.5 degrees.
  for (int i = 0; i < 6; ++i) zigzag.emplace_back(0.24f * static_cast<float>(i), 0.0f, i % 2 == 0 ? 0.0f : 0.75f);
  for (int i = 0; i < 20; ++i) {
    const auto step = static_cast<float>(i);
    wave.emplace_back(0.12f * step, 0.0f, 0.45f * std::sin(0.6f * step));
  }
  // Either winding counts: the three cross products must all be positive or all negative. A point
  // on an edge is in neither triangle, so neighbours that share an edge don't count as two layers.
  const auto isInside = [](Vector3 point, const std::array<Vector3, 3>& corners) {
    const auto side = [&](int i) {
      const Vector3 from = corners[i], to = corners[(i + 1) % 3];
      return Vector3::Cross(to - from, point - from).y;
    };
    const auto [low, high] = std::minmax({side(0), side(1), side(2)});
    return low > 1e-5f || high < -1e-5f;
  };
  for (const auto& [points, width] : {std::pair(zigzag, 0.15f), std::pair(wave, 0.25f)}) {
    line->widthMultiplier = width;
    line->SetPoints(points);
    Desktop::BatchList list;
    Desktop::RendererBatches().Add(*line, *camera, nullptr, list);
    const std::span<const uint32_t> indices = list.Indices();
    for (float x = -0.3f; x < 2.6f; x += 0.0173f) {
      for (float z = -0.7f; z < 1; z += 0.0173f) {
        int layers = 0;
        for (size_t i = 0; i < indices.size(); i += 3) {
          const auto at = [&](size_t corner) { return list.Vertices()[indices[i + corner]].position; };
          layers += isInside({x, 0, z}, {at(0), at(1), at(2)});
        }
        ASSERT_LE(layers, 1) << x << ", " << z;
      }
    }
  }
}

// A river that winds away from the viewer: at its gentle turns, what he sees as one corner lies at two depths.
TEST(Lines, LegsThatAreSeenAtASlantDontLieOverEachOther) {
  World world;
  auto* camera = World::Make("camera")->Add<Camera>();
  camera->GetNode().SetPosition({0, 3, -7});
  camera->GetNode().LookAt({});
  auto* line = World::Make("line")->Add<LineRenderer>();
  line->widthMultiplier = 0.35f;
  std::vector<Vector3> river;
  for (int i = 0; i < 15; ++i) {
    const auto step = static_cast<float>(i);
    river.emplace_back(-3.5f + 0.5f * step, 0.0f, 2.2f * std::sin(0.55f * step));
  }
  line->SetPoints(river);
  Desktop::BatchList list;
  Desktop::RendererBatches().Add(*line, *camera, nullptr, list);
  std::vector<Vector3> seen;
  // Each vertex is projected once, and the viewport's 0 to 1 becomes 0 to 1000, so one unit below
  // is a thousandth of the view.
  for (const Vertex& vertex : list.Vertices()) seen.push_back(camera->WorldToViewport(vertex.position) * 1000);
  const std::span<const uint32_t> indices = list.Indices();
  for (float x = 0; x < 1000; x += 2.3f) {
    for (float y = 300; y < 700; y += 2.3f) {
      int layers = 0;
      for (size_t i = 0; i < indices.size(); i += 3) {
        const auto side = [&](int corner) {
          const Vector3 from = seen[indices[i + corner]], to = seen[indices[i + (corner + 1) % 3]];
          // Dividing by the length turns the cross product into a distance from the edge, to be
          // compared with the half unit below. The lower limit avoids a division by zero for an
          // edge that is seen as a point.
          const float length = std::max(std::hypot(to.x - from.x, to.y - from.y), 1e-3f);
          return ((to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x)) / length;
        };
        const auto [low, high] = std::minmax({side(0), side(1), side(2)});
        layers += low > 0.5f || high < -0.5f;  // the seams may be off by half a pixel
      }
      ASSERT_LE(layers, 1) << x << ", " << y;
    }
  }
}
