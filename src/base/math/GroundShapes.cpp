/*
 * Builds flat meshes at height 0, a rectangle and a sector of a ring, and returns each as a new
 * node with a renderer. DrawSector takes a strip of points from PointsOfRing, turns it to its
 * heading and cuts it into separate triangles. Both shapes end in Show.
 */
#include <algorithm>

#include "base/math/MathEx.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"

using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;

namespace MavoGame {
namespace {

// Vertices and coordinates must run in step, one pair of coordinates for each vertex, and
// triangles holds indices into them in threes.
Engine::Node* Show(const char* name, std::vector<Vector3> vertices, std::vector<int32_t> triangles,
                   std::vector<Vector2> coordinates, Engine::Material* material) {
  auto* mesh = Engine::New<Engine::Mesh>();
  mesh->SetVertices(std::move(vertices));
  mesh->SetTriangles(std::move(triangles));
  mesh->SetTextureCoordinates(std::move(coordinates));
  Engine::Node* node = Engine::Node::Make(name);
  auto* renderer = node->Add<Engine::MeshRenderer>();
  renderer->SetMesh(mesh);
  renderer->SetSharedMaterial(material);
  return node;
}

// Inner and outer points by turns.
std::vector<Vector3> PointsOfRing(float inner, float outer, float angle, int32_t step) {
  std::vector<Vector3> points = {{inner, 0, 0}, {outer, 0, 0}};
  const Quaternion turn = Quaternion::AngleAxis(static_cast<float>(step), Vector3::Up);
  // Sweeps in whole steps: 50 degrees by 20 take three turns and end at 60. The step must be
  // positive or the loop would not end, which DrawSector ensures.
  for (int64_t swept = 0; static_cast<float>(swept) < angle; swept += step) {
    // The list grows with each push, so the same index expression names the last inner point first
    // and then the last outer one.
    for (int i = 0; i < 2; ++i) points.push_back(turn * points[points.size() - 2]);
  }
  return points;
}

}  // namespace

Engine::Node* MathEx::DrawSquare(int32_t width, int32_t height, Engine::Material* material) {
  // Integer division: a width of 5 reaches 2 to each side.
  const auto w = static_cast<float>(width / 2);
  const auto h = static_cast<float>(height);
  return Show("Square", {{-w, 0, 0}, {-w, 0, h}, {w, 0, h}, {-w, 0, 0}, {w, 0, h}, {w, 0, 0}}, {0, 1, 2, 3, 4, 5},
              {{0, 0}, {0, 1}, {1, 1}, {0, 0}, {1, 1}, {1, 0}}, material);
}

Engine::Node* MathEx::DrawSector(float radiusLong, float radiusShort, float angle, int32_t precision,
                                 Engine::Material* material) {
  const std::vector<Vector3> points = PointsOfRing(radiusShort, radiusLong, angle, std::max(precision, 1));
  // Centres the sweep on 270 degrees whatever the angle is: 90 degrees run from 225 to 315.
  const Quaternion heading = Quaternion::AngleAxis(270 - angle / 2, Vector3::Up);
  std::vector<Vector3> vertices;
  std::vector<int32_t> triangles;
  std::vector<Vector2> coordinates;
  // Each point from the third on closes a triangle with the two before it. An angle of 0 leaves
  // two points and an empty mesh.
  for (size_t i = 2; i < points.size(); ++i) {
    const auto first = static_cast<int32_t>(vertices.size());
    for (size_t corner = i - 2; corner <= i; ++corner) {
      const Vector3 vertex = heading * points[corner];
      vertices.push_back(vertex);
      coordinates.push_back({vertex.x, vertex.z});
    }
    // Every other triangle of a strip has the opposite winding.
    const int32_t flip = i % 2 == 0 ? 0 : 2;
    triangles.insert(triangles.end(), {first + flip, first + 1, first + 2 - flip});
  }
  return Show("Sector", std::move(vertices), std::move(triangles), std::move(coordinates), material);
}

}  // namespace MavoGame
