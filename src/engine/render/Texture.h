#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/Vectors.h"

namespace Engine {

enum class TextureWrap : int32_t { Repeat, Clamp, Mirror };
enum class TextureFilter : int32_t { Point, Bilinear, Trilinear };
// Etc2Rgba8 comes compressed from elsewhere; its bytes are only copied.
enum class TextureFormat : int32_t { Alpha8 = 1, Rgba32 = 4, RgbaFloat = 20, Etc2Rgba8 = 47 };

// Base of all textures that shaders can sample.
class Texture : public Asset {
 public:
  static void Describe(TypeInfo<Texture>& type);

  int32_t Width() const { return m_width; }
  int32_t Height() const { return m_height; }

  TextureWrap wrap = TextureWrap::Repeat;
  TextureFilter filter = TextureFilter::Bilinear;
  float mipmapBias = 0;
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
  bool HasMipmaps() const { return m_options.hasMipmaps; }
  bool IsLinear() const { return m_options.isLinear; }

  // Coordinates outside the texture are clamped or repeated, by the wrap mode; writing there does nothing.
  Colour GetPixel(int32_t x, int32_t y) const;
  void SetPixel(int32_t x, int32_t y, const Colour& colour);
  std::vector<Colour> GetPixels() const;
  // Throws ArgumentError unless there is one for each pixel.
  void SetPixels(std::span<const Colour> colours);
  // In the texture's own format.
  const std::vector<uint8_t>& Bytes() const { return m_bytes; }
  void SetBytes(std::vector<uint8_t> bytes);

  void Upload() { ++m_uploads; }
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
