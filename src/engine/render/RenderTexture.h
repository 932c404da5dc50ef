#pragma once

#include <cstdint>
#include <string_view>

#include "engine/render/Texture.h"

namespace Engine {

// What a texture for cameras is like.
struct RenderTextureSize {
  int32_t width = 256, height = 256;
  int32_t depthBits = 0;
  TextureFormat format = TextureFormat::Rgba32;
  int32_t samples = 1;

  bool operator==(const RenderTextureSize&) const = default;
  static void Describe(TypeInfo<RenderTextureSize>& type);
};

// A texture that cameras and passes draw into. Its owner releases it.
class RenderTexture final : public Texture {
 public:
  static void Describe(TypeInfo<RenderTexture>& type);
  RenderTexture() = default;
  // Throws ArgumentError unless both sides are above 0.
  explicit RenderTexture(const RenderTextureSize& size);

  // A ".rendertexture" file has the lines "size 512 512" and "depth 24".
  static Asset* Load(AssetFile file);

  const RenderTextureSize& Size() const { return m_size; }
  int32_t DepthBits() const { return m_size.depthBits; }

  // Takes a temporary texture, which the caller must give back with ReleaseTemporary.
  static RenderTexture* TakeTemporary(const RenderTextureSize& size, std::string_view name = {});
  // Gives back a texture of TakeTemporary.
  static void ReleaseTemporary(RenderTexture* texture);
  static int32_t TemporaryCount();  // the number currently taken

  // For a texture that is kept across frames: reallocates it only when the size has changed.
  static void Allocate(Ref<RenderTexture>& place, const RenderTextureSize& size, std::string_view name);

 private:
  void AtDestruction() override;

  RenderTextureSize m_size;
  bool m_isTemporary = false;
};

}  // namespace Engine
