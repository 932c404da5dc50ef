/*
 * Turns a picture into triangles in one of two ways. Each axis is first cut at the border lines,
 * which pairs positions in the rectangle with texture coordinates. AddSlices makes quads of the
 * parts between the cuts, while AddFan, for a circle that isn't full, takes only the outer cuts
 * and so stretches the border with the rest. TextureCoordinatesAt uses the same cuts to find the
 * place in the texture that belongs to a point.
 */
#include "engine/canvas/PictureMesh.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

// The two edges and the two border lines of a picture along one axis, in the rectangle and in the texture.
struct PictureCuts {
  std::array<float, 4> positions, coordinates;

  // Finds the part that holds the position and interpolates within it: with positions 0, 10, 90,
  // 100 and coordinates 0, 0.1, 0.9, 1, position 5 gives 0.05. Positions outside get the
  // coordinate of the nearer end, and a part without size gives its upper coordinate instead of
  // dividing by 0.
  float CoordinateAt(float position) const {
    size_t part = 0;
    while (part < 2 && position > positions[part + 1]) ++part;
    const float room = positions[part + 1] - positions[part];
    const float share = room > 0 ? std::clamp((position - positions[part]) / room, 0.0f, 1.0f) : 1;
    return coordinates[part] + (coordinates[part + 1] - coordinates[part]) * share;
  }

  void Fill(float amount, bool fromEnd) {
    const float position = positions[0] + (positions[3] - positions[0]) * (fromEnd ? 1 - amount : amount);
    const float coordinate = CoordinateAt(position);
    const size_t first = fromEnd ? 0 : 2;
    positions[first] = positions[first + 1] = position;
    coordinates[first] = coordinates[first + 1] = coordinate;
  }
};

PictureCuts CutPicture(float low, float size, Vector2 border, const std::array<float, 4>& coordinates) {
  const float high = low + size;
  if (border == Vector2()) {
    // The border lines fall on the edges, so only the middle part has a size on this axis.
    return {{low, low, high, high}, {coordinates[0], coordinates[0], coordinates[3], coordinates[3]}};
  }
  // Borders too large for the rectangle shrink in proportion, so that the cuts don't cross: 30 and
  // 10 in a size of 20 become 15 and 5.
  if (border.x + border.y > size) border = border * (std::max(size, 0.0f) / (border.x + border.y));
  return {{low, low + border.x, high - border.y, high}, coordinates};
}

PictureCuts HorizontalCuts(const PictureMesh& picture) {
  // A structured binding names every member in order of declaration, so a new field in PictureMesh
  // must be added here and in VerticalCuts.
  const auto& [rectangle, colour, outer, inner, border, method, amount, fromEnd] = picture;
  return CutPicture(rectangle.x, rectangle.width, {border.x, border.z}, {outer.x, inner.x, inner.z, outer.z});
}

PictureCuts VerticalCuts(const PictureMesh& picture) {
  const auto& [rectangle, colour, outer, inner, border, method, amount, fromEnd] = picture;
  return CutPicture(rectangle.y, rectangle.height, {border.y, border.w}, {outer.y, inner.y, inner.w, outer.w});
}

CanvasVertex PictureVertex(Vector2 position, Vector2 coordinates, Colour32 colour) {
  CanvasVertex vertex;
  vertex.position = position;
  vertex.texture = coordinates;
  vertex.colour = colour;
  return vertex;
}

// Up to nine rectangles; those without any size are left out.
void AddSlices(const PictureMesh& picture, MeshBuilder& builder) {
  PictureCuts x = HorizontalCuts(picture), y = VerticalCuts(picture);
  if (picture.fillAmount < 1) {
    (picture.fillMethod == FillMethod::Horizontal ? x : y).Fill(picture.fillAmount, picture.fillsFromEnd);
  }
  const Colour32 colour = picture.colour;
  const auto corner = [&](size_t i, size_t j) {
    return PictureVertex({x.positions[i], y.positions[j]}, {x.coordinates[i], y.coordinates[j]}, colour);
  };
  for (size_t i = 0; i < 3; ++i) {
    for (size_t j = 0; j < 3; ++j) {
      if (x.positions[i + 1] <= x.positions[i] || y.positions[j + 1] <= y.positions[j]) continue;
      builder.AddQuad(std::array{corner(i, j), corner(i, j + 1), corner(i + 1, j + 1), corner(i + 1, j)});
    }
  }
}

// A triangle fan around the centre, from the top to the fill angle.
void AddFan(const PictureMesh& picture, MeshBuilder& builder) {
  if (picture.fillAmount <= 0) return;
  const PictureCuts x = HorizontalCuts(picture), y = VerticalCuts(picture);
  const auto add = [&](float right, float up) {  // each from -1 to 1
    const auto between = [](const std::array<float, 4>& ends, float side) {
      return ends[0] + (ends[3] - ends[0]) * ((side + 1) / 2);
    };
    builder.AddVertex(PictureVertex({between(x.positions, right), between(y.positions, up)},
                                    {between(x.coordinates, right), between(y.coordinates, up)}, picture.colour));
  };
  const int32_t middle = builder.VertexCount();
  // A negative side mirrors the fan, which makes it run anticlockwise.
  const float side = picture.fillsFromEnd ? -1.0f : 1.0f;
  add(0, 0);
  add(0, 1);
  // The corners lie at one, three, five and seven eighths of the way round.
  constexpr std::array<Vector2, 4> kCorners = {Vector2{1, 1}, Vector2{1, -1}, Vector2{-1, -1}, Vector2{-1, 1}};
  // An amount of 0.5 passes two corners, as 4 is above 1 and 3 but not 5. Exactly one eighth adds
  // none, since the hand itself ends on the corner.
  for (size_t i = 0; i < kCorners.size() && picture.fillAmount * 8 > static_cast<float>(2 * i + 1); ++i) {
    add(kCorners[i].x * side, kCorners[i].y);
  }
  const float angle = picture.fillAmount * 2 * kPi;
  const Vector2 hand(std::sin(angle), std::cos(angle));
  // Stretches the hand from the circle to the edge of the square. The larger of sine and cosine is
  // at least about 0.7, so this never divides by 0.
  const float reach = std::max(std::abs(hand.x), std::abs(hand.y));
  add(hand.x / reach * side, hand.y / reach);
  for (int32_t i = middle + 2; i < builder.VertexCount(); ++i) builder.AddTriangle(middle, i - 1, i);
}

}  // namespace

void PictureMesh::Build(MeshBuilder& builder) const {
  if (fillMethod == FillMethod::FullCircle && fillAmount < 1) {
    AddFan(*this, builder);
  } else {
    AddSlices(*this, builder);
  }
}

// The fill plays no part, so a point in the unfilled area gets coordinates, too.
Vector2 PictureMesh::TextureCoordinatesAt(Vector2 point) const {
  return {HorizontalCuts(*this).CoordinateAt(point.x), VerticalCuts(*this).CoordinateAt(point.y)};
}

}  // namespace Engine
