/*
 * Turns a sprite and the fill settings into a picture that is both drawn and hit-tested, and
 * supplies the texture for images and raw images. Setters ignore equal values and mark what
 * depends on the others. Picture gathers the current state anew for each use, so BuildMesh and
 * AcceptsHit work from the same mapping. A sprite whose texture isn't there yet leaves the mesh
 * empty until the sprite reports a change.
 */
#include "engine/canvas/Image.h"

#include <algorithm>

#include "engine/canvas/ScreenPoints.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {
namespace {

constexpr float kPixelsPerUnit = 100;  // of a sprite that is shown in its own size

// Without a texture a picture is a plain rectangle. One whose texture is gone shows this instead, into which nobody
// draws: nothing.
Texture& ClearTexture() {
  struct Kept {
    Ref<RenderTexture> texture;
  };
  Ref<RenderTexture>& texture = FreshState<Kept>().texture;
  if (!texture) texture = New<RenderTexture>(RenderTextureSize{.width = 1, .height = 1});
  return *texture;
}

float Along(Axis axis, float x, float y) {
  return axis == Axis::Horizontal ? x : y;
}

}  // namespace

Sprite* Image::GetSprite() const {
  return m_sprite;
}
void Image::SetSprite(Sprite* sprite) {
  if (m_sprite.IsSame(sprite)) return;
  m_sprite = sprite;
  MarkAll();
}
Texture* Image::MainTexture() const {
  // A sprite that was never set gives null, which is plain white. One that was set but is gone, or
  // has no texture, gives the clear texture, so that no white box appears in its place.
  if (!m_sprite.WasSet()) return nullptr;
  Texture* texture = m_sprite ? m_sprite->GetTexture() : nullptr;
  return texture ? texture : &ClearTexture();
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
  amount = amount > 0 ? std::min(amount, 1.0f) : 0;  // NaN counts as 0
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
  // The sprite's pixels are converted by its own density: 300 pixels at 200 per unit ask for a
  // length of 150.
  const Vector2 size = m_sprite->GetRectangle().Size() * (kPixelsPerUnit / m_sprite->PixelsPerUnit());
  return {0, Along(axis, size.x, size.y), -1};
}

PictureMesh Image::Picture() const {
  PictureMesh picture{.rectangle = Rect().Rect(), .colour = GetColour()};
  if (m_sprite) picture.outer = m_sprite->OuterCoordinates();
  // Slicing needs a sprite for its borders; without one the image stays a plain rectangle. Filling
  // works without a sprite, too.
  if (m_sprite && m_kind == ImageKind::Sliced) {
    picture.inner = m_sprite->InnerCoordinates();
    picture.border = m_sprite->Border() * (kPixelsPerUnit / m_sprite->PixelsPerUnit());
  } else if (m_kind == ImageKind::Filled) {
    picture.fillMethod = m_fillMethod;
    picture.fillAmount = m_fillAmount;
    // The direction matters for the full circle alone; other fill methods ignore the clockwise
    // setting.
    picture.fillsFromEnd = m_fillMethod == FillMethod::FullCircle && !m_fillsClockwise;
  }
  return picture;
}

bool Image::AcceptsHit(Vector2 screenPoint, Camera* camera) {
  // The alpha test needs a Texture2D to read pixels from. With a threshold of 0, or any other kind
  // of texture, the whole rectangle accepts the hit.
  const auto* texture = hitThreshold > 0 ? dynamic_cast<const Texture2D*>(MainTexture()) : nullptr;
  if (!texture) return true;
  const std::optional<Vector2> point = ScreenToLocal(GetNode(), screenPoint, camera);
  // What lies outside can only be meant for a node below.
  if (!point || !Rect().Rect().Contains(*point)) return true;
  const auto pixel = [](float coordinate, int32_t size) {
    // A coordinate of 1 on a texture 64 wide would give pixel 64, so it is held at 63, the last
    // one.
    return std::clamp(static_cast<int32_t>(coordinate * static_cast<float>(size)), 0, size - 1);
  };
  const auto [x, y] = Picture().TextureCoordinatesAt(*point);
  return texture->GetPixel(pixel(x, texture->Width()), pixel(y, texture->Height())).a >= hitThreshold;
}

void Image::BuildMesh(MeshBuilder& builder) {
  if (m_sprite && !m_sprite->GetTexture()) {
    // UpdateMesh has already cleared the mesh, so nothing is shown meanwhile. TakePicture marks
    // everything once the sprite has changed, which leads back here.
    m_sprite->Changed().AddOnce(this, &Image::TakePicture);
    return;
  }
  Picture().Build(builder);
}

void Image::TakePicture() {
  if (m_sprite) m_sprite->Changed().Remove(this, &Image::TakePicture);
  MarkAll();
}

Texture* RawImage::GetTexture() const {
  return m_texture;
}
void RawImage::SetTexture(Texture* texture) {
  if (m_texture.IsSame(texture)) return;
  m_texture = texture;
  MarkMaterial();
}
Texture* RawImage::MainTexture() const {
  // Tells a texture that was never set, which is plain white, from one that is gone, which must
  // show nothing.
  return m_texture || !m_texture.WasSet() ? m_texture.Get() : &ClearTexture();
}

}  // namespace Engine
