/*
 * Holds the pixels of a texture in one byte vector and turns them into colours and back. A single
 * pixel passes RequirePixels, then Fit for reading or a bounds test for writing, then Index, and
 * at last Read or Write. Width, height, format and the length of the vector must agree, so Resize,
 * LoadPicture and TakeContent change them together. LoadPicture and CopyPart call Upload
 * themselves; after Resize or the setters that is left to the caller.
 */
#include "engine/render/Texture.h"

#include <png.h>

#include <algorithm>
#include <cstring>

#include "engine/content/AssetKinds.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

constexpr int32_t kLargestSide = 16384;
constexpr int32_t kBlockSide = 4;  // of compressed formats
constexpr size_t kBlockBytes = 16;

size_t PixelBytes(TextureFormat format) {
  switch (format) {
    case TextureFormat::Alpha8:
      return 1;
    case TextureFormat::RgbaFloat:
      return 4 * sizeof(float);
    default:
      return 4;
  }
}

// Compressed textures are rows of blocks, all others rows of pixels.
struct Layout {
  int32_t side;
  size_t bytes;
  explicit Layout(TextureFormat format)
      : side(format == TextureFormat::Etc2Rgba8 ? kBlockSide : 1),
        bytes(format == TextureFormat::Etc2Rgba8 ? kBlockBytes : PixelBytes(format)) {}
  // Rounds up, so a block that is only partly covered counts whole: 5 pixels with a side of 4 give
  // (5 + 3) / 4 = 2 blocks, and a compressed texture of 5 x 5 takes 2 * 2 * 16 = 64 bytes.
  size_t Count(int32_t length) const { return static_cast<size_t>((length + side - 1) / side); }
  size_t Size(int32_t width, int32_t height) const { return Count(width) * Count(height) * bytes; }
};

// Brings a coordinate into 0 to length - 1; the length must be above 0. For a length of 4, Repeat
// turns -1 into 3. Mirror works with a period of 8: 4 becomes 8 - 1 - 4 = 3, and -1 becomes first
// 7, then 0.
int32_t Fit(int32_t place, int32_t length, TextureWrap wrap) {
  if (wrap == TextureWrap::Clamp) return std::clamp(place, 0, length - 1);
  const int32_t period = wrap == TextureWrap::Mirror ? 2 * length : length;
  // The remainder of a negative number is negative or 0 in C++, hence the added period and the
  // second remainder.
  const int32_t within = (place % period + period) % period;
  return within < length ? within : period - 1 - within;
}

void RequirePixels(TextureFormat format) {
  if (format == TextureFormat::Etc2Rgba8) throw ArgumentError("The pixels of a compressed texture cannot be accessed");
}

}  // namespace

Texture2D::Texture2D(int32_t width, int32_t height, TextureFormat format, Options options) : m_options(options) {
  Resize(width, height, format);
}

void Texture2D::Resize(int32_t width, int32_t height, TextureFormat format) {
  if (width < 0 || height < 0 || width > kLargestSide || height > kLargestSide) {
    throw ArgumentError("A texture cannot be " + ToText(width) + " x " + ToText(height) + " pixels large");
  }
  // The old picture is lost, even at the same size. The fields follow only after the memory was
  // obtained. A side of 0 is allowed and leaves the vector empty.
  m_bytes.assign(Layout(format).Size(width, height), 0);
  m_width = width;
  m_height = height;
  m_format = format;
}

// Widened before it is multiplied. It checks nothing; with x = 0 and y = m_height it gives the
// number of all pixels, as GetPixels and SetPixels use it.
size_t Texture2D::Index(int32_t x, int32_t y) const {
  return static_cast<size_t>(y) * static_cast<size_t>(m_width) + static_cast<size_t>(x);
}

// Expects a pixel within the texture and a format that is not compressed. Alpha8 drops red, green
// and blue; RgbaFloat stores the colour as it is, without the way through Colour32.
void Texture2D::Write(size_t pixel, const Colour& colour) {
  uint8_t* const place = &m_bytes[pixel * PixelBytes(m_format)];
  const Colour32 rounded = colour;
  switch (m_format) {
    case TextureFormat::Alpha8:
      *place = rounded.a;
      break;
    case TextureFormat::RgbaFloat:
      std::memcpy(place, &colour, sizeof(colour));
      break;
    default:
      std::memcpy(place, &rounded, sizeof(rounded));
  }
}

Colour Texture2D::Read(size_t pixel) const {
  const uint8_t* const place = &m_bytes[pixel * PixelBytes(m_format)];
  // Only alpha was stored, so the colour comes back white: a byte of 51 gives {1, 1, 1, 0.2}.
  if (m_format == TextureFormat::Alpha8) return {1, 1, 1, static_cast<float>(*place) / 255};
  if (m_format == TextureFormat::RgbaFloat) {
    Colour colour;
    std::memcpy(&colour, place, sizeof(colour));
    return colour;
  }
  return Colour32(place[0], place[1], place[2], place[3]);
}

Colour Texture2D::GetPixel(int32_t x, int32_t y) const {
  RequirePixels(m_format);
  // Fit would divide by a length of 0 otherwise.
  if (m_bytes.empty()) return {};
  return Read(Index(Fit(x, m_width, wrap), Fit(y, m_height, wrap)));
}

void Texture2D::SetPixel(int32_t x, int32_t y, const Colour& colour) {
  RequirePixels(m_format);
  if (x >= 0 && y >= 0 && x < m_width && y < m_height) Write(Index(x, y), colour);
}

std::vector<Colour> Texture2D::GetPixels() const {
  RequirePixels(m_format);
  std::vector<Colour> colours(Index(0, m_height));
  for (size_t i = 0; i < colours.size(); ++i) colours[i] = Read(i);
  return colours;
}

void Texture2D::SetPixels(std::span<const Colour> colours) {
  RequirePixels(m_format);
  if (colours.size() != Index(0, m_height)) throw ArgumentError("A texture needs one colour for each of its pixels");
  for (size_t i = 0; i < colours.size(); ++i) Write(i, colours[i]);
}

void Texture2D::SetBytes(std::vector<uint8_t> bytes) {
  // Only the length is compared. Size and format stay as they are, so the bytes must already be in
  // that format, which may be the compressed one.
  if (bytes.size() != m_bytes.size()) {
    throw ArgumentError("A texture of " + ToText(int64_t(m_bytes.size())) + " bytes cannot take " +
                        ToText(int64_t(bytes.size())));
  }
  m_bytes = std::move(bytes);
}

// Decodes into a vector of its own and touches the members only after the last step that can fail.
bool Texture2D::LoadPicture(std::span<const uint8_t> file) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return false;
  if (image.width > kLargestSide || image.height > kLargestSide) {
    // Reading has begun, so libpng holds memory that must be given back here. Further down
    // png_image_finish_read frees it, also when it fails.
    png_image_free(&image);
    return false;
  }
  // libpng converts whatever the file holds to four bytes per pixel, which is what Rgba32 stores.
  image.format = PNG_FORMAT_RGBA;
  std::vector<uint8_t> pixels(PNG_IMAGE_SIZE(image));
  // A negative stride flips the rows: files begin at the top.
  const auto stride = -static_cast<png_int_32>(PNG_IMAGE_ROW_STRIDE(image));
  if (!png_image_finish_read(&image, nullptr, pixels.data(), stride, nullptr)) return false;
  m_width = static_cast<int32_t>(image.width);
  m_height = static_cast<int32_t>(image.height);
  m_format = TextureFormat::Rgba32;
  m_bytes = std::move(pixels);
  Upload();
  return true;
}

bool Texture2D::CopyPart(const Texture2D& from, int32_t fromX, int32_t fromY, int32_t width, int32_t height,
                         Texture2D& to, int32_t toX, int32_t toY) {
  const auto holds = [&](const Texture2D& texture, int32_t x, int32_t y) {
    // Compares with what is left beyond x and y instead of adding, since a sum of large numbers
    // could overflow.
    return x >= 0 && y >= 0 && width >= 0 && height >= 0 && width <= texture.m_width - x &&
           height <= texture.m_height - y;
  };
  const Layout layout(from.m_format);
  const auto isWhole = [&](int32_t place) { return place % layout.side == 0; };
  const char* reason = nullptr;
  // The first reason that applies is logged. All tests come before the first byte is copied, so a
  // refused copy leaves the target as it was.
  if (Device::current.textureCopy == TextureCopy::None) {
    reason = "the device cannot copy between textures";
  } else if (from.m_format != to.m_format) {
    reason = "their formats differ";
  } else if (!holds(from, fromX, fromY) || !holds(to, toX, toY)) {
    reason = "the region is out of bounds";
  } else if (!isWhole(fromX) || !isWhole(fromY) || !isWhole(toX) || !isWhole(toY)) {
    reason = "the region is not aligned to the compressed blocks";
  }
  if (reason) {
    Log::Error("Texture \"" + from.Name() + "\" was not copied into \"" + to.Name() + "\": " + reason);
    return false;
  }
  // Counted in blocks, or in pixels for the other formats, where a block has a side of 1. In a
  // compressed texture 16 pixels wide, the place 8, 4 lies at (1 * 4 + 2) * 16 = byte 96.
  const size_t length = layout.Count(width) * layout.bytes;
  for (size_t row = 0; row < layout.Count(height); ++row) {
    const auto place = [&](const Texture2D& texture, int32_t x, int32_t y) {
      return ((layout.Count(y) + row) * layout.Count(texture.m_width) + layout.Count(x)) * layout.bytes;
    };
    std::copy_n(from.m_bytes.begin() + static_cast<ptrdiff_t>(place(from, fromX, fromY)), length,
                to.m_bytes.begin() + static_cast<ptrdiff_t>(place(to, toX, toY)));
  }
  to.Upload();
  return true;
}

Asset* Texture2D::Load(AssetFile file) {
  Texture2D* texture = New<Texture2D>();
  if (texture->LoadPicture(file.bytes)) return texture;
  // Nobody else would get hold of the new texture once the error is thrown.
  DestroyNow(texture);
  throw FormatError(file.path + " is not a valid image");
}

void Texture2D::TakeContent(const Asset& original) {
  // The cast is unchecked: the original must be a Texture2D. Its bytes are copied, so later
  // changes to one do not show in the other.
  const auto& other = static_cast<const Texture2D&>(original);
  m_width = other.m_width;
  m_height = other.m_height;
  m_format = other.m_format;
  m_options = other.m_options;
  m_bytes = other.m_bytes;
}

}  // namespace Engine
