#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/render/PropertyValues.h"
#include "engine/render/Texture.h"

namespace Engine {
class Node;
}

// How the fogs and masks get their pixels to the shaders.
namespace WorldMap {

// Its owner destroys it.
Engine::Texture2D* MakeClampedTexture(int32_t width, int32_t height, Engine::TextureFormat format,
                                      Engine::Texture2D::Options options = {});

void UploadAlphas(Engine::Texture2D& texture, std::vector<uint8_t> alphas);
void UploadColours(Engine::Texture2D& texture, std::span<const Engine::Colour32> colours);

// On the own material of each renderer of the node and of its active descendants.
void SetTextureBelow(const Engine::Node& node, Engine::PropertyKey property, Engine::Texture* texture);

}  // namespace WorldMap
