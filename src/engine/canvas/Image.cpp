#include "engine/canvas/Image.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/ScreenPoints.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {
namespace {

constexpr float kPixelsPerUnit = 100;  // of a sprite that is shown in its own size

float Along(Axis axis, float x, float y) {
  return axis == Axis::Horizontal ? x : y;
}

}  // namespace

Sprite* Image::GetSprite() const {
  return m_sprite;
}
void Image::SetSprite(Sprite* sprite) {
  if (sprite == m_sprite.Get()) return;
  m_sprite = sprite;
  MarkAll();
}
Texture* Image::MainTexture() const {
  return m_sprite ? m_sprite->GetTexture() : nullptr;
}

void Image::SetKind(ImageKind kind) {
  if (kind == m_kind) return;
  m_kind = kind;
  MarkGeometry();
}
void Image::SetFillMethod(FillMethod method) {
  if (method == m_fillMethod) return;
  m_fillMethod = method;
  MarkGeometry();
}
void Image::SetFillAmount(float amount) {
  amount = amount > 0 ? std::min(amount, 1.0f) : 0;  // no number is nothing
  if (amount == m_fillAmount) return;
  m_fillAmount = amount;
  MarkGeometry();
}
void Image::SetFillsClockwise(bool clockwise) {
  if (clockwise == m_fillsClockwise) return;
  m_fillsClockwise = clockwise;
  MarkGeometry();
}

LayoutWish Image::WishFor(Axis axis) {
  if (!m_sprite) return {0, 0, -1};
  const Vector2 size = m_sprite->GetRectangle().Size() * (kPixelsPerUnit / m_sprite->PixelsPerUnit());
  return {0, Along(axis, size.x, size.y), -1};
}

Image::Cuts Image::CutsAlong(Axis axis) const {
  const Rectangle& rect = Rect().Rect();
  const float low = Along(axis, rect.x, rect.y), size = Along(axis, rect.width, rect.height), high = low + size;
  if (!m_sprite) return {{low, low, high, high}, {0, 0, 1, 1}};
  const Vector4 outer = m_sprite->OuterCoordinates();
  const float first = Along(axis, outer.x, outer.y), last = Along(axis, outer.z, outer.w);
  if (m_kind != ImageKind::Sliced) return {{low, low, high, high}, {first, first, last, last}};

  const Vector4 inner = m_sprite->InnerCoordinates();
  const Vector4 border = m_sprite->Border() * (kPixelsPerUnit / m_sprite->PixelsPerUnit());
  float before = Along(axis, border.x, border.y), after = Along(axis, border.z, border.w);
  if (before + after > size) {  // both give way
    const float part = std::max(size, 0.0f) / (before + after);
    before *= part;
    after *= part;
  }
  return {{low, low + before, high - after, high},
          {first, Along(axis, inner.x, inner.y), Along(axis, inner.z, inner.w), last}};
}

float Image::Cuts::CoordinateAt(float place) const {
  size_t part = 0;
  while (part < 2 && place > places[part + 1]) ++part;
  const float room = places[part + 1] - places[part];
  const float way = room > 0 ? std::clamp((place - places[part]) / room, 0.0f, 1.0f) : 1;
  return coordinates[part] + (coordinates[part + 1] - coordinates[part]) * way;
}

bool Image::AcceptsHit(Vector2 screenPoint, Camera* camera) {
  const auto* texture = hitThreshold > 0 ? dynamic_cast<const Texture2D*>(MainTexture()) : nullptr;
  if (!texture) return true;
  const std::optional<Vector2> point = ScreenToLocal(GetNode(), screenPoint, camera);
  // What lies outside can only be meant for a node below.
  if (!point || !Rect().Rect().Contains(*point)) return true;
  const auto pixel = [](float coordinate, int32_t size) {
    return std::clamp(static_cast<int32_t>(coordinate * static_cast<float>(size)), 0, size - 1);
  };
  const float x = CutsAlong(Axis::Horizontal).CoordinateAt(point->x);
  const float y = CutsAlong(Axis::Vertical).CoordinateAt(point->y);
  return texture->GetPixel(pixel(x, texture->Width()), pixel(y, texture->Height())).a >= hitThreshold;
}

void Image::BuildMesh(MeshBuilder& builder) {
  if (m_sprite && !m_sprite->GetTexture()) {
    m_sprite->Changed().AddOnce(this, &Image::TakePicture);
    return;
  }
  if (m_kind == ImageKind::Filled && m_fillMethod == FillMethod::FullCircle && m_fillAmount < 1) {
    AddCircle(builder);
  } else {
    AddParts(builder);
  }
}

void Image::TakePicture() {
  if (m_sprite) m_sprite->Changed().Remove(this, &Image::TakePicture);
  MarkAll();
}

CanvasVertex Image::VertexAt(Vector2 place, Vector2 coordinate) const {
  CanvasVertex vertex;
  vertex.position = place;
  vertex.texture = coordinate;
  vertex.colour = GetColour();
  return vertex;
}

// Up to nine rectangles; those without any size are left out.
void Image::AddParts(MeshBuilder& builder) const {
  Cuts x = CutsAlong(Axis::Horizontal), y = CutsAlong(Axis::Vertical);
  if (m_kind == ImageKind::Filled && m_fillAmount < 1) {
    Cuts& cuts = m_fillMethod == FillMethod::Horizontal ? x : y;
    const float end = cuts.places[0] + (cuts.places[3] - cuts.places[0]) * m_fillAmount;
    const float coordinate = cuts.CoordinateAt(end);
    cuts.places[2] = cuts.places[3] = end;
    cuts.coordinates[2] = cuts.coordinates[3] = coordinate;
  }
  const auto corner = [&](size_t i, size_t j) {
    return VertexAt({x.places[i], y.places[j]}, {x.coordinates[i], y.coordinates[j]});
  };
  for (size_t i = 0; i < 3; ++i) {
    for (size_t j = 0; j < 3; ++j) {
      if (x.places[i + 1] <= x.places[i] || y.places[j + 1] <= y.places[j]) continue;
      builder.AddQuad(std::array{corner(i, j), corner(i, j + 1), corner(i + 1, j + 1), corner(i + 1, j)});
    }
  }
}

// A fan around the middle, from the top to where the hand of the clock stands.
void Image::AddCircle(MeshBuilder& builder) const {
  if (m_fillAmount <= 0) return;
  const Cuts x = CutsAlong(Axis::Horizontal), y = CutsAlong(Axis::Vertical);
  const auto add = [&](float right, float up) {  // each from -1 to 1
    const float wayX = (right + 1) / 2, wayY = (up + 1) / 2;
    const auto between = [](const std::array<float, 4>& ends, float way) {
      return ends[0] + (ends[3] - ends[0]) * way;
    };
    builder.AddVertex(VertexAt({between(x.places, wayX), between(y.places, wayY)},
                               {between(x.coordinates, wayX), between(y.coordinates, wayY)}));
  };
  const float side = m_fillsClockwise ? 1.0f : -1.0f;
  add(0, 0);
  add(0, 1);
  // The corners lie at one, three, five and seven eighths of the way round.
  constexpr std::array<Vector2, 4> kCorners = {Vector2{1, 1}, Vector2{1, -1}, Vector2{-1, -1}, Vector2{-1, 1}};
  for (size_t i = 0; i < kCorners.size() && m_fillAmount * 8 > static_cast<float>(2 * i + 1); ++i) {
    add(kCorners[i].x * side, kCorners[i].y);
  }
  const float angle = m_fillAmount * 2 * kPi;
  const Vector2 hand(std::sin(angle), std::cos(angle));
  const float reach = std::max(std::abs(hand.x), std::abs(hand.y));
  add(hand.x / reach * side, hand.y / reach);
  for (int32_t i = 2; i < builder.VertexCount(); ++i) builder.AddTriangle(0, i - 1, i);
}

Texture* RawImage::GetTexture() const {
  return m_texture;
}
void RawImage::SetTexture(Texture* texture) {
  if (texture == m_texture.Get()) return;
  m_texture = texture;
  MarkMaterial();
}

}  // namespace Engine
