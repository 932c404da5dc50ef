#pragma once

#include <cstdint>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/HitFilter.h"
#include "engine/canvas/LayoutSource.h"
#include "engine/canvas/PictureMesh.h"

namespace Engine {

class Sprite;

// How an image fills its rectangle: stretched, with a border that keeps its size, or only in part.
enum class ImageKind : int32_t { Simple, Sliced, Filled };

// Shows a sprite in its rectangle: stretched, with a border that keeps its size, or a part of it.
// Without a sprite it is a plain rectangle.
class Image : public Graphic, public HitFilter, public LayoutSource {
 public:
  static void Describe(TypeInfo<Image>& type);

  // The picture; nil shows a plain rectangle. One that is destroyed while it is shown leaves nothing to see.
  Sprite* GetSprite() const;
  void SetSprite(Sprite* sprite);
  Texture* MainTexture() const override;

  // How the sprite fills the rectangle: stretched, with a border that keeps its size, or only a part of it.
  ImageKind Kind() const { return m_kind; }
  void SetKind(ImageKind kind);
  // In which way a part of the image is shown: from the left, from the bottom, or around its centre.
  FillMethod GetFillMethod() const { return m_fillMethod; }
  void SetFillMethod(FillMethod method);
  float FillAmount() const { return m_fillAmount; }  // from 0 to 1
  void SetFillAmount(float amount);
  bool FillsClockwise() const { return m_fillsClockwise; }
  void SetFillsClockwise(bool clockwise);

  // Points where the sprite's alpha is below this are not hits. 0 accepts all.
  float hitThreshold = 0;
  bool AcceptsHit(Vector2 screenPoint, Camera* camera) override;

  // Prefers the size of its sprite.
  LayoutWish WishFor(Axis axis) override;

 protected:
  void BuildMesh(MeshBuilder& builder) override;

 private:
  PictureMesh Picture() const;
  void TakePicture();

  Ref<Sprite> m_sprite;
  ImageKind m_kind = ImageKind::Simple;
  FillMethod m_fillMethod = FillMethod::FullCircle;
  float m_fillAmount = 1;
  bool m_fillsClockwise = true;
};

// Shows a whole texture.
class RawImage : public Graphic {
 public:
  static void Describe(TypeInfo<RawImage>& type);

  // The texture; nil shows a plain rectangle. One that is destroyed while it is shown leaves nothing to see.
  Texture* GetTexture() const;
  void SetTexture(Texture* texture);
  Texture* MainTexture() const override;

 private:
  Ref<Texture> m_texture;
};

}  // namespace Engine
