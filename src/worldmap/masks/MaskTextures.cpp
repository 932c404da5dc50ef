/*
 * Makes textures with clamped edges, fills textures with bytes from the CPU and hands a texture to
 * the materials below a node. Both upload helpers set the bytes first, because Upload passes on
 * what the texture then holds.
 */
#include "worldmap/masks/MaskTextures.h"

#include <utility>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace WorldMap {

Engine::Texture2D* MakeClampedTexture(int32_t width, int32_t height, Engine::TextureFormat format,
                                      Engine::Texture2D::Options options) {
  auto* texture = Engine::New<Engine::Texture2D>(width, height, format, options);
  texture->wrap = Engine::TextureWrap::Clamp;
  return texture;
}

void UploadAlphas(Engine::Texture2D& texture, std::vector<uint8_t> alphas) {
  texture.SetBytes(std::move(alphas));
  texture.Upload();
}

void UploadColours(Engine::Texture2D& texture, std::span<const Engine::Colour32> colours) {
  // The colours are handed over as raw bytes, so three of them must take exactly 12.
  static_assert(sizeof(Engine::Colour32) == 4);
  const auto* bytes = reinterpret_cast<const uint8_t*>(colours.data());
  texture.SetBytes({bytes, bytes + colours.size_bytes()});
  texture.Upload();
}

void SetTextureBelow(const Engine::Node& node, Engine::PropertyKey property, Engine::Texture* texture) {
  for (Engine::Renderer* renderer : node.GetAllBelow<Engine::Renderer>()) {
    // A renderer that gives no material is passed over.
    if (Engine::Material* material = renderer->OwnMaterial()) material->SetTexture(property, texture);
  }
}

}  // namespace WorldMap
