// Reads ".mesh" files; Mesh.h has the format.

#include "engine/content/Description.h"
#include "engine/render/Mesh.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Rectangles.h"

namespace Engine {
namespace {

// Gathers the shapes of a whole file before a mesh exists. Every vertex is added through
// AddVertex(), which keeps coordinates and colours as long as the list of vertices. A colour stays
// in force until the next colour line; before the first it is white.
struct MeshFileContent {
  std::vector<Vector3> vertices;
  std::vector<Vector2> coordinates;
  std::vector<Colour> colours;
  std::vector<int32_t> triangles;
  Colour colour{1, 1, 1, 1};

  int32_t Count() const { return static_cast<int32_t>(vertices.size()); }

  void AddVertex(Vector3 position, Vector2 textureCoordinates) {
    vertices.push_back(position);
    coordinates.push_back(textureCoordinates);
    colours.push_back(colour);
  }

  // Each face has vertices of its own, so that its edges stay sharp.
  void AddBox(Vector3 centre, Vector3 size) {
    for (const Vector3 normal : {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
      // Top and bottom need another up than the sides: the cross product of parallel vectors would
      // be zero.
      const Vector3 up = normal.y == 0 ? Vector3{0, 1, 0} : Vector3{0, 0, 1}, right = Vector3::Cross(normal, up);
      const int32_t first = Count();
      for (const Vector2 corner : CornersOf({0, 0, 1, 1})) {
        // A point on a cube of side 1 around the origin, which is then stretched and moved. For
        // "box 0 1 0 1 2 1" the top face has unit.y 0.5, so its y is 1 + 0.5 * 2 = 2.
        const Vector3 unit = normal * 0.5f + right * (corner.x - 0.5f) + up * (corner.y - 0.5f);
        AddVertex(centre + Vector3{unit.x * size.x, unit.y * size.y, unit.z * size.z}, corner);
      }
      triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    }
  }

  void Read(const DescriptionLine& line) {
    const auto point = [&](size_t word) {
      return Vector3{line.Number(word), line.Number(word + 1), line.Number(word + 2)};
    };
    const std::string_view kind = line.Word(0);
    if (kind == "colour") {
      colour = {line.Number(1), line.Number(2), line.Number(3), line.Number(4)};
    } else if (kind == "vertex") {
      // The word "vertex" counts too, so a line with only a position has 4 words.
      AddVertex(point(1), line.words.size() > 4 ? Vector2{line.Number(4), line.Number(5)} : Vector2());
    } else if (kind == "box") {
      AddBox(point(1), point(4));
    } else if (kind == "triangle") {
      const Vector3 corners = point(1);
      for (const float corner : {corners.x, corners.y, corners.z}) {
        const int32_t index = ToInteger(corner);
        // Count() covers only the lines read so far, so a triangle must come after its vertices.
        if (index < 0 || index >= Count()) throw FormatError("a triangle names the unknown vertex " + ToText(index));
      }
      for (const float corner : {corners.x, corners.y, corners.z}) triangles.push_back(ToInteger(corner));
    } else {
      throw FormatError("a mesh has no \"" + std::string(kind) + "\"");
    }
  }
};

}  // namespace

Asset* Mesh::Load(AssetFile file) {
  MeshFileContent content;
  ReadDescription(file, [&](const DescriptionLine& line) { content.Read(line); });
  Mesh* mesh = New<Mesh>();
  // The order matters: triangles, coordinates and colours are checked against the vertices, and
  // the normals are computed from vertices and triangles.
  mesh->SetVertices(std::move(content.vertices));
  mesh->SetTriangles(std::move(content.triangles));
  mesh->SetTextureCoordinates(std::move(content.coordinates));
  mesh->SetColours(std::move(content.colours));
  mesh->ComputeNormals();
  return mesh;
}

}  // namespace Engine
