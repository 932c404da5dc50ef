/*
 * Handles size, fill amount and image source of widgets that show a sprite or a whole texture. The
 * base class gets the border and the native size from its subclasses and uses them when it sets a
 * size. A sprite isn't stored but looked up in the atlas by name at each call, so border, texture
 * and native size follow what the atlas holds at that moment. Setters that change the image or its
 * shader end with MarkChanged.
 */
#include "engine/kit/KitPicture.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

// Pictures with one shader share a material, so that they are drawn together.
Material* MaterialOf(Shader& shader) {
  static std::vector<Ref<Material>> known;
  // Has to come before the search, which calls GetShader on each entry and would fail on an empty
  // Ref.
  std::erase_if(known, [](const Ref<Material>& material) { return !material; });
  const auto entry = std::ranges::find(known, &shader, [](const auto& material) { return material->GetShader(); });
  if (entry != known.end()) return *entry;
  auto* material = New<Material>(&shader);
  material->SetName(shader.Name());
  return known.emplace_back(material);
}

}  // namespace

void KitPicture::SetDrawType(KitDrawType type) {
  m_drawType = type;
  // Sets the present size once more, because a switch to Sliced may have to enlarge the widget.
  SetSize(Width(), Height());
}

void KitPicture::SetFillAmount(float amount) {
  m_fillAmount = std::clamp(amount, 0.0f, 1.0f);
}

void KitPicture::SetSize(int32_t width, int32_t height) {
  if (m_drawType == KitDrawType::Sliced) {
    const Vector4 border = Border();
    // With borders of 12 left and 12 right, a width of 10 becomes 24.
    width = std::max(width, static_cast<int32_t>(std::lround(border.x + border.z)));
    height = std::max(height, static_cast<int32_t>(std::lround(border.y + border.w)));
  }
  KitWidget::SetSize(width, height);
}

void KitPicture::TakeNativeSize() {
  const Vector2 size = NativeSize();
  // Without a sprite or texture the native size is zero, and the widget keeps the size it has.
  if (size.x > 0 && size.y > 0) {
    SetSize(static_cast<int32_t>(std::lround(size.x)), static_cast<int32_t>(std::lround(size.y)));
  }
}

SpriteAtlas* KitSprite::Atlas() const {
  return m_atlas;
}
void KitSprite::SetAtlas(SpriteAtlas* atlas) {
  m_atlas = atlas;
  MarkChanged();
}
void KitSprite::SetSpriteName(std::string_view name) {
  m_spriteName = name;
  MarkChanged();
}
Sprite* KitSprite::GetSprite() const {
  // Null without an atlas as well as for an unknown name, so callers test the result.
  return m_atlas ? m_atlas->Find(m_spriteName) : nullptr;
}
Vector4 KitSprite::Border() const {
  const Sprite* sprite = GetSprite();
  return sprite ? sprite->Border() : Vector4();
}
Texture* KitSprite::GetTexture() const {
  const Sprite* sprite = GetSprite();
  return sprite ? sprite->GetTexture() : nullptr;
}
Vector2 KitSprite::NativeSize() const {
  const Sprite* sprite = GetSprite();
  return sprite ? sprite->GetRectangle().Size() : Vector2();
}

Texture* KitTexture::GetTexture() const {
  return m_texture;
}
void KitTexture::SetTexture(Texture* texture) {
  m_texture = texture;
  MarkChanged();
}
Material* KitTexture::SharedMaterial() const {
  return m_shader ? MaterialOf(*m_shader) : nullptr;
}
Shader* KitTexture::GetShader() const {
  const Material* material = DrawnMaterial();
  // DrawnMaterial may give none, as when neither a material nor a shader is set; the default
  // material's shader counts then.
  return (material ? material : Material::Default())->GetShader();
}
void KitTexture::SetShader(Shader* shader) {
  ForgetOwnMaterial();
  m_shader = shader;
  MarkChanged();
}
Vector2 KitTexture::NativeSize() const {
  if (!m_texture) return {};
  return {static_cast<float>(m_texture->Width()), static_cast<float>(m_texture->Height())};
}

}  // namespace Engine
