#include "engine/render/RenderTexture.h"

#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

int32_t g_taken = 0;

}  // namespace

RenderTexture::RenderTexture(const RenderTextureSize& size) : m_size(size) {
  if (size.width <= 0 || size.height <= 0) {
    throw ArgumentError("Nothing can be drawn into " + ToText(size.width) + " x " + ToText(size.height) + " pixels");
  }
  m_width = size.width;
  m_height = size.height;
  wrap = TextureWrap::Clamp;
}

RenderTexture* RenderTexture::TakeTemporary(const RenderTextureSize& size, std::string_view name) {
  RenderTexture* texture = New<RenderTexture>(size);
  texture->SetName(name);
  texture->m_isTemporary = true;
  ++g_taken;
  return texture;
}

void RenderTexture::ReleaseTemporary(RenderTexture* texture) {
  DestroyNow(texture);
}
int32_t RenderTexture::TemporaryCount() {
  return g_taken;
}

void RenderTexture::AtDestruction() {
  if (m_isTemporary) --g_taken;
}

void RenderTexture::Allocate(Ref<RenderTexture>& place, const RenderTextureSize& size, std::string_view name) {
  if (place && place->m_size == size) return;
  DestroyNow(place);
  place = New<RenderTexture>(size);
  place->SetName(name);
}

}  // namespace Engine
