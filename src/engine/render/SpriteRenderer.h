#pragma once

#include <cstdint>

#include "engine/render/Renderer.h"

namespace Engine {

class Sprite;

// Whether a sprite has the size of its picture, or fills another: stretched but for its border, or repeated.
enum class SpriteDrawMode : int32_t { Simple, Sliced, Tiled };

// Shows a sprite in the scene, in its own size or in one that was set.
class SpriteRenderer final : public Renderer {
 public:
  static void Describe(TypeInfo<SpriteRenderer>& type);
  SpriteRenderer() { SetSharedMaterial(Material::DefaultOfSprites()); }

  // The picture that it shows, or nil.
  Sprite* GetSprite() const;
  void SetSprite(Sprite* sprite);

  // The colour with which the picture is multiplied.
  Colour colour = {1, 1, 1, 1};
  // Mirrors the picture sideways.
  bool flipX = false;
  // Turns the picture upside down.
  bool flipY = false;

  // Whether the sprite has its own size, or fills `drawnSize`: stretched but for its border, or repeated.
  SpriteDrawMode DrawMode() const { return m_drawMode; }
  void SetDrawMode(SpriteDrawMode mode) { m_drawMode = mode; }
  // In units. A simple one has the size of its sprite.
  Vector2 Size() const;
  void SetSize(Vector2 size) { m_size = size; }
  Bounds LocalBounds() const override;

 private:
  Ref<Sprite> m_sprite;
  SpriteDrawMode m_drawMode = SpriteDrawMode::Simple;
  Vector2 m_size{1, 1};
};

}  // namespace Engine
