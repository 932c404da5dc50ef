#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/kit/KitWidget.h"

namespace Engine {

class Shader;
class Sprite;
class SpriteAtlas;

// How a picture fills its widget.
enum class KitDrawType : int32_t {
  Simple = 0,
  Sliced = 1,  // the border keeps its size
  Filled = 2,  // only a part of it is seen
  Waiting = 6  // a texture that is still loading
};
// From where a filled picture grows: from the left, from the bottom, or clockwise from the top.
enum class KitFill : int32_t { Horizontal, Vertical, Circle };

// Base of the widgets that show a picture: a sprite of an atlas, or a whole texture.
class KitPicture : public KitWidget {
 public:
  static void Describe(TypeInfo<KitPicture>& type);

  KitDrawType DrawType() const { return m_drawType; }
  // "Filled" makes FillAmount count.
  void SetDrawType(KitDrawType type);
  virtual Vector4 Border() const = 0;  // left, bottom, right, top

  // The visible fraction of a filled picture: from the left, from the bottom, or clockwise from the top.
  float FillAmount() const { return m_fillAmount; }
  void SetFillAmount(float amount);  // clamped to 0..1
  void SetFillDirection(KitFill direction) { m_fillDirection = direction; }
  bool IsFillInverted() const { return m_isFillInverted; }  // from the other end
  void SetFillInverted(bool isInverted) { m_isFillInverted = isInverted; }

  // Resizes the widget to the size of its sprite or texture.
  void TakeNativeSize();
  // Sliced ones have room for their border at least.
  void SetSize(int32_t width, int32_t height) override;
  void BuildMesh(MeshBuilder& builder) override;

 protected:
  virtual Vector4 TextureCoordinates() const { return {0, 0, 1, 1}; }  // of one that has a texture
  virtual Vector2 NativeSize() const = 0;

 private:
  KitDrawType m_drawType = KitDrawType::Simple;
  KitFill m_fillDirection = KitFill::Horizontal;
  float m_fillAmount = 1;
  bool m_isFillInverted = false;
};

// Shows a sprite of an atlas by its name. A name that the atlas doesn't have shows nothing and waits for it.
class KitSprite final : public KitPicture {
 public:
  static void Describe(TypeInfo<KitSprite>& type);

  SpriteAtlas* Atlas() const;
  // The picture of the present name is taken from the new atlas.
  void SetAtlas(SpriteAtlas* atlas);
  const std::string& SpriteName() const { return m_spriteName; }
  void SetSpriteName(std::string_view name);
  Sprite* GetSprite() const;  // none when the atlas has no such entry

  Vector4 Border() const override;
  Texture* GetTexture() const override;

 private:
  Vector4 TextureCoordinates() const override;
  Vector2 NativeSize() const override;

  Ref<SpriteAtlas> m_atlas;
  std::string m_spriteName;
};

// Shows a texture, with a shader of its own or a material.
class KitTexture final : public KitPicture {
 public:
  static void Describe(TypeInfo<KitTexture>& type);

  Texture* GetTexture() const override;
  // The widget keeps its size; TakeNativeSize adapts it.
  void SetTexture(Texture* texture);
  Shader* GetShader() const;  // the material's, else its own, else the usual one
  // Without one the picture is drawn with the usual shader. A material counts before it.
  void SetShader(Shader* shader);
  Vector4 Border() const override { return m_border; }
  // What keeps its size when the picture is sliced: left, bottom, right and top, in pixels.
  void SetBorder(Vector4 border) { m_border = border; }

 private:
  Vector2 NativeSize() const override;
  Material* SharedMaterial() const override;

  Ref<Texture> m_texture;
  Ref<Shader> m_shader;
  Vector4 m_border;
};

}  // namespace Engine
