/*
 * Builds the outline of a trapezoid from four bands and delivers it in two ways: as a mesh for a
 * renderer, or as vertices of a canvas graphic. Both take the 16 points of Bands in groups of
 * four, so the order of those points is shared by the two.
 */
#include "worldmap/view/MiniMapViewZone.h"

#include <cmath>
#include <vector>

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"

using Engine::Vector3;

std::array<Vector3, 16> WorldMap::ViewZoneOutline::Bands() const {
  // The horizontal width that gives a slanted side the line's width across it.
  const auto widthAlong = [&](Vector3 side) {
    // A line width of 2 on a side 60 degrees from the vertical needs 2 / cos 60 = 4 horizontally.
    // The side must run downwards, as a level one would divide by about 0.
    return LineWidth / std::cos(Vector3::Angle(side, {0, -1, 0}) * Engine::kRadians);
  };
  const Vector3 leftSide = (BotLeft - TopLeft).Normalized(), rightSide = (BotRight - TopRight).Normalized();
  const float leftWidth = widthAlong(leftSide), rightWidth = widthAlong(rightSide);
  const Vector3 leftAcross(leftWidth, 0), rightAcross(rightWidth, 0);
  // Going this far along the side drops by exactly LineWidth: in the same example 4 * cos 60 = 2.
  // The top and bottom bands thus get the right height and their ends follow the slant.
  const Vector3 leftDown = leftSide * leftWidth, rightDown = rightSide * rightWidth;
  // clang-format off
  return {TopLeft,            TopLeft + leftAcross,   BotLeft + leftAcross,   BotLeft,
          TopRight,           TopRight + rightAcross, BotRight + rightAcross, BotRight,
          TopLeft,            TopRight,               TopRight + rightDown,   TopLeft + leftDown,
          BotLeft - leftDown, BotRight - rightDown,   BotRight,               BotLeft};
  // clang-format on
}

void MiniMapViewZoneRenderer::Draw() {
  const auto points = Bands();
  std::vector<int32_t> triangles;
  std::vector<Engine::Vector2> coordinates;
  for (int32_t first = 0; first < std::ssize(points); first += 4) {
    // Two triangles share the diagonal of each quad: the second band, for instance, uses 4, 5, 6
    // and 6, 7, 4.
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    coordinates.insert(coordinates.end(), {{0, 1}, {1, 1}, {1, 0}, {0, 0}});
  }
  // One mesh is made on the first call and refilled later. This component owns it and destroys it
  // in AtDestruction.
  if (!m_mesh) m_mesh = Engine::New<Engine::Mesh>();
  m_mesh->Clear();
  m_mesh->SetVertices({points.begin(), points.end()});
  m_mesh->SetTriangles(std::move(triangles));
  m_mesh->SetTextureCoordinates(std::move(coordinates));
  if (auto* holder = GetNode().Get<Engine::MeshRenderer>()) holder->SetMesh(m_mesh);
  if (auto* renderer = GetNode().Get<Engine::Renderer>()) renderer->SetSortingLayerName("6");
}

void MiniMapViewZoneRenderer::AtDestruction() {
  Engine::DestroyNow(m_mesh);
}

void MiniMapViewZoneRenderer_UGUI::ChangeMesh(Engine::MeshBuilder& builder) {
  // With no vertex there is nothing to copy the look from, so the graphic stays empty.
  if (builder.VertexCount() == 0) return;
  const auto points = WorldMap::ViewZoneOutline{m_topLeft, m_botLeft, m_topRight, m_botRight, m_lineWidth}.Bands();
  std::array<Engine::CanvasVertex, 4> quad;
  // Must come before Clear. Each new vertex keeps all values of the graphic's first one except its
  // position.
  quad.fill(builder.Vertex(0));
  builder.Clear();
  for (size_t first = 0; first < points.size(); first += quad.size()) {
    for (size_t i = 0; i < quad.size(); ++i) quad[i].position = points[first + i];
    builder.AddQuad(quad);
  }
}

void MiniMapViewZoneRenderer_UGUI::ModifyMesh(Engine::Mesh*) {
  throw Engine::NotImplemented("MiniMapViewZoneRenderer_UGUI changes the vertices of its graphic, not a mesh");
}
