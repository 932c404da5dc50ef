/*
 * Builds one mesh from a map's table of levels. Draw empties the lists, checks the size of the
 * table, lets DrawArea append a quad for each known level and then has SetMesh pass the lists to
 * the mesh and the mesh to the renderer. The steps can also be run one by one: appended quads
 * don't show until SetMesh.
 */
#include "worldmap/masks/ResourceRichnessRenderer.h"

#include <string>

#include "core/json/JSONObject.h"
#include "engine/device/ContentMistakes.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "worldmap/map/MVMapUtil.h"

namespace {

struct RichnessTile {
  Engine::Vector2 min, max;
};

constexpr RichnessTile kRichnessTiles[] = {{{0.10f, 0.85f}, {0.15f, 0.90f}}, {{0.35f, 0.85f}, {0.40f, 0.90f}},
                                           {{0.60f, 0.85f}, {0.65f, 0.90f}}, {{0.85f, 0.85f}, {0.90f, 0.90f}},
                                           {{0.10f, 0.60f}, {0.15f, 0.65f}}, {{0.35f, 0.60f}, {0.40f, 0.65f}}};

// The table is a list of columns.
bool IsWholeRichnessTable(const JSONObject& table) {
  const auto isLongEnough = [](const JSONObject& list) {
    return list.IsArray() && list.list_count() >= ResourceRichnessRenderer::BlockSize;
  };
  // Longer lists pass, and their extra entries are ignored. The levels aren't looked at here; Draw
  // skips those that aren't integers.
  if (!isLongEnough(table)) return false;
  for (int32_t column = 0; column < ResourceRichnessRenderer::BlockSize; ++column) {
    if (!isLongEnough(table.GetListAt(column))) return false;
  }
  return true;
}

}  // namespace

void ResourceRichnessRenderer::Init() {
  if (!_mesh) _mesh = Engine::New<Engine::Mesh>();
}

void ResourceRichnessRenderer::AtDestruction() {
  Engine::DestroyNow(_mesh);
}

void ResourceRichnessRenderer::Draw(int32_t mapId) {
  // Done before the file is read, so that a bad one can't leave the last map's quads on show.
  Clear();
  const std::string file = ResRichnessJsonPath + Engine::ToText(mapId);
  const JSONObject data = MVMapUtil::GetMapDataText(file);
  const JSONObject table = JSONObject::IsObject(data) ? data.GetField("richness") : JSONObject();
  if (!IsWholeRichnessTable(table)) {
    return Engine::ReportMistake("The map file \"" + file + "\" has no table \"richness\" of 40 x 40 levels.");
  }
  for (int32_t row = 0; row < BlockSize; ++row) {
    for (int32_t column = 0; column < BlockSize; ++column) {
      const JSONObject level = table.GetListAt(column).GetListAt(row);
      if (level.IsInt()) DrawArea(row, column, level.AsInt());
    }
  }
  SetMesh();
}

void ResourceRichnessRenderer::Clear() {
  if (_mesh) _mesh->Clear();
  _vertices.clear();
  _triangles.clear();
  _uv.clear();
}

void ResourceRichnessRenderer::DrawArea(int32_t row, int32_t column, int32_t level) {
  if (level < 1 || level > std::ssize(kRichnessTiles)) return;
  const auto [min, max] = kRichnessTiles[level - 1];
  _uv.insert(_uv.end(), {min, {min.x, max.y}, max, {max.x, min.y}});

  // The block becomes a float first, so the division cuts nothing off. Column 2 in row 0 spans x 6
  // to 9 and z 0 to 3; the 40 blocks reach 120.
  const auto edge = [](int32_t block) { return static_cast<float>(block) * BlockBase / World2LocalRatio; };
  const float left = edge(column), right = edge(column + 1), near = edge(row), far = edge(row + 1);
  const auto first = static_cast<int32_t>(_vertices.size());
  _vertices.insert(_vertices.end(), {{left, 0, near}, {left, 0, far}, {right, 0, far}, {right, 0, near}});
  // The two triangles share the corners first and first + 2: the second quad gets 4, 5, 6 and 6,
  // 7, 4.
  _triangles.insert(_triangles.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void ResourceRichnessRenderer::SetMesh() {
  Init();
  _mesh->SetVertices(_vertices);
  _mesh->SetTriangles(_triangles);
  _mesh->SetTextureCoordinates(_uv);
  if (auto* renderer = GetNode().Get<Engine::MeshRenderer>()) renderer->SetMesh(_mesh);
}
