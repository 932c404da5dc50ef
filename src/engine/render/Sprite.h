#pragma once

#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/Listeners.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Texture;
class Texture2D;

// A part of a texture that is shown as one picture.
class Sprite final : public Asset {
 public:
  static void Describe(TypeInfo<Sprite>& type);
  // A sprite that shows a part of a texture, in pixels from its lower left corner.
  static Sprite* Make(Texture* texture, const Rectangle& rectangle, Vector2 pivot = {0.5f, 0.5f},
                      float pixelsPerUnit = 100, Vector4 border = {});

  // The texture that it is a part of.
  Texture* GetTexture() const;
  const Rectangle& GetRectangle() const { return m_rectangle; }  // in pixels from the bottom left of the texture
  Vector4 Border() const { return m_border; }                    // left, bottom, right, top; slicing doesn't stretch it
  Vector2 Pivot() const { return m_pivot; }                      // from 0 to 1
  // How many pixels make a unit of the scene.
  float PixelsPerUnit() const { return m_pixelsPerUnit; }
  // Its part of the texture: left, bottom, right, top. Of one that touches another picture they lie half a pixel
  // inside, or a line of that would be seen at its edge.
  Vector4 OuterCoordinates() const;
  Vector4 InnerCoordinates() const;  // within the border
  Bounds GetBounds() const;          // in units around the pivot

  static Asset* Load(AssetFile file);
  // A placeholder for a sprite of an atlas that isn't loaded: it gets its texture when the atlas arrives.
  static Asset* Expect(std::string_view path);
  void TakeContent(const Asset& original) override;
  Listeners<>& Changed() { return m_changed; }  // raised when a placeholder gets its texture

 private:
  friend class SpriteAtlas;
  Vector4 CoordinatesWithin(Vector4 border) const;

  Ref<Texture> m_texture;
  Rectangle m_rectangle;
  Vector4 m_border;
  Vector2 m_pivot{0.5f, 0.5f};
  float m_pixelsPerUnit = 100;
  bool m_touchesOther = false;
  Listeners<> m_changed;
};

// Many sprites on one texture:
//
//   texture common.png
//   sprite btn_red 0 0 80 40 border 8 8 8 8
class SpriteAtlas final : public Asset {
 public:
  static void Describe(TypeInfo<SpriteAtlas>& type);
  static Asset* Load(AssetFile file);

  Sprite* Find(std::string_view name) const;  // null when there is none
  int32_t Count() const { return static_cast<int32_t>(m_sprites.size()); }
  const std::vector<Ref<Sprite>>& Sprites() const { return m_sprites; }  // in the order of the file
  // The atlas owns them from here on; those that it had are destroyed.
  void SetSprites(std::vector<Ref<Sprite>> sprites);
  Listeners<>& Changed() { return m_changed; }  // raised when the sprites are replaced
  // Copies that the caller owns, with "(Clone)" appended to their names.
  std::vector<Sprite*> CopyAll() const;

  Asset* FindPart(std::string_view name) override { return Find(name); }
  void TakeContent(const Asset& original) override;

 private:
  void AtDestruction() override;
  void FindTouching();
  std::vector<Ref<Sprite>> m_sprites;
  Listeners<> m_changed;
};

}  // namespace Engine
