/*
 * Creates, loads and destroys the textures that cameras and passes draw into. Every way of making
 * one with a given size goes through the checking constructor. Temporary ones are also counted,
 * from TakeTemporary until their destruction.
 */
#include "engine/render/RenderTexture.h"

#include <algorithm>

#include "engine/content/Description.h"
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
  // Lines may come in any order, and what they leave out keeps its default: a file with just
  // "depth 24" gives 256 x 256 pixels.
  ReadDescription(file, [&](const DescriptionLine& line) {
    if (line.Word(0) == "size") {
      const int32_t width = ToInteger(line.Number(1)), height = ToInteger(line.Number(2));
      if (std::min(width, height) < 1 || std::max(width, height) > kLongestSide) {
        throw FormatError("each side must have from 1 to " + ToText(kLongestSide) + " pixels");
      }
      size.width = width;
      size.height = height;
    } else if (line.Word(0) == "depth") {
      size.depthBits = ToInteger(line.Number(1));
    } else {
      throw FormatError("a render texture has no \"" + std::string(line.Word(0)) + "\"");
    }
  });
  return New<RenderTexture>(size);
}

RenderTexture* RenderTexture::TakeTemporary(const RenderTextureSize& size, std::string_view name) {
  RenderTexture* texture = New<RenderTexture>(size);
  texture->SetName(name);
  texture->m_isTemporary = true;
  // Counted only after the constructor has succeeded, so a size that throws leaves the count as it
  // was.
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
  // Counting down here rather than in ReleaseTemporary covers a temporary texture that is
  // destroyed in another way.
  if (m_isTemporary) --g_taken;
}

void RenderTexture::Allocate(Ref<RenderTexture>& place, const RenderTextureSize& size, std::string_view name) {
  // The whole description is compared, so a change of depth, format or samples also replaces the
  // texture. When nothing differs, the old name stays too.
  if (place && place->m_size == size) return;
  DestroyNow(place);
  place = New<RenderTexture>(size);
  place->SetName(name);
}

}  // namespace Engine
