#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/Vectors.h"

namespace Engine {

// What is seen beyond the edges of a texture: it again, its last pixels, or it mirrored.
enum class TextureWrap : int32_t { Repeat, Clamp, Mirror };
// How a texture is seen at another size: in hard pixels, smooth, or smooth also between its smaller copies.
enum class TextureFilter : int32_t { Point, Bilinear, Trilinear };
// Etc2Rgba8 comes compressed from elsewhere; its bytes are only copied.
enum class TextureFormat : int32_t { Alpha8 = 1, Rgba32 = 4, RgbaFloat = 20, Etc2Rgba8 = 47 };

// Base of all textures that shaders can sample.
class Texture : public Asset {
 public:
  static void Describe(TypeInfo<Texture>& type);

  // The width in pixels.
  int32_t Width() const { return m_width; }
  // The height in pixels.
  int32_t Height() const { return m_height; }

  // What lies beyond the edges: the texture again, its last pixels, or its mirror image.
  TextureWrap wrap = TextureWrap::Repeat;
  // Whether pixels are seen as squares or blended.
  TextureFilter filter = TextureFilter::Bilinear;
  // How much sooner smaller versions of the texture are taken, seen from afar. The desktop only stores it.
  float mipmapBias = 0;
  // How carefully the texture is drawn on slanted surfaces, from 1. The desktop only stores it.
  int32_t anisotropy = 1;

 protected:
  Texture() = default;
  int32_t m_width = 0, m_height = 0;
};

// A texture whose pixels the game may read and write. They lie row by row, the first row at the bottom. Changes are
// seen when they were uploaded.
class Texture2D final : public Texture {
 public:
  struct Options {
    bool hasMipmaps = false, isLinear = false;
  };
  static void Describe(TypeInfo<Texture2D>& type);
  Texture2D() = default;
  Texture2D(int32_t width, int32_t height, TextureFormat format = TextureFormat::Rgba32)
      : Texture2D(width, height, format, {}) {}
  // Throws ArgumentError for a size below 0 or beyond all devices.
  Texture2D(int32_t width, int32_t height, TextureFormat format, Options options);

  TextureFormat Format() const { return m_format; }
  // It has smaller versions of itself for far surfaces.
  bool HasMipmaps() const { return m_options.hasMipmaps; }
  // Its numbers are no colours, and are read as they are.
  bool IsLinear() const { return m_options.isLinear; }

  // Coordinates outside the texture are clamped, repeated or mirrored, by the wrap mode.
  Colour GetPixel(int32_t x, int32_t y) const;
  // Colours a pixel, counted from 0 at the lower left; Upload shows it. Outside the texture nothing happens.
  void SetPixel(int32_t x, int32_t y, const Colour& colour);
  // The colours of all pixels, row by row from the lower left.
  std::vector<Colour> GetPixels() const;
  // Throws ArgumentError unless there is one for each pixel.
  void SetPixels(std::span<const Colour> colours);
  // In the texture's own format.
  const std::vector<uint8_t>& Bytes() const { return m_bytes; }
  void SetBytes(std::vector<uint8_t> bytes);

  // Shows what was changed since the last call.
  void Upload() { ++m_uploads; }
  // How often it was uploaded.
  int32_t Uploads() const { return m_uploads; }

  void Resize(int32_t width, int32_t height, TextureFormat format = TextureFormat::Rgba32);
  // Decodes and uploads a PNG file. False when it is invalid; the texture is unchanged then.
  bool LoadPicture(std::span<const uint8_t> file);

  // Copies a part of a texture of the same format into another one. False, with an error in the log, when the device
  // can't, the formats differ or a part lies outside.
  static bool CopyPart(const Texture2D& from, int32_t fromX, int32_t fromY, int32_t width, int32_t height,
                       Texture2D& to, int32_t toX, int32_t toY);

  static Asset* Load(AssetFile file);
  void TakeContent(const Asset& original) override;

 private:
  size_t Index(int32_t x, int32_t y) const;
  void Write(size_t pixel, const Colour& colour);
  Colour Read(size_t pixel) const;

  std::vector<uint8_t> m_bytes;
  TextureFormat m_format = TextureFormat::Rgba32;
  Options m_options;
  int32_t m_uploads = 0;
};

}  // namespace Engine
