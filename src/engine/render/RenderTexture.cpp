#include "engine/render/RenderTexture.h"

#include <algorithm>

#include "engine/render/Description.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

int32_t g_taken = 0;

}  // namespace

RenderTexture::RenderTexture(const RenderTextureSize& size) : m_size(size) {
  if (size.width <= 0 || size.height <= 0) {
    throw ArgumentError("A render texture cannot have " + ToText(size.width) + " x " + ToText(size.height) + " pixels");
  }
  m_width = size.width;
  m_height = size.height;
  wrap = TextureWrap::Clamp;
}

Asset* RenderTexture::Load(AssetFile file) {
  constexpr int32_t kLongestSide = 16384;
  RenderTextureSize size;
  for (const DescriptionLine& line : ReadDescription(file)) {
    if (line.Word(0) == "size") {
      size.width = ToInteger(line.Number(1));
      size.height = ToInteger(line.Number(2));
    } else if (line.Word(0) == "depth") {
      size.depthBits = ToInteger(line.Number(1));
    } else {
      throw FormatError(file.path + ": a render texture has no \"" + std::string(line.Word(0)) + "\"");
    }
  }
  if (std::min(size.width, size.height) < 1 || std::max(size.width, size.height) > kLongestSide) {
    throw FormatError(file.path + ": each side must have from 1 to " + ToText(kLongestSide) + " pixels");
  }
  return New<RenderTexture>(size);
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
