/*
 * Keeps OpenGL copies of the engine's textures and binds the right one for a draw call. Bind sorts
 * each texture: pixels in memory go through BindPixels, which uploads again only when the version
 * or size has changed, while a render texture shows the surface that SurfaceOf made for it. Single
 * pixels stand in for what can't be shown. Both paths share the entries by asset id, which last
 * until FreeDestroyed finds their asset gone. Every call, destructors included, needs the OpenGL
 * context to be current.
 */
#include "desktop/drawing/GlTextures.h"

#include <malloc.h>

#include <utility>

#include "desktop/drawing/GlyphSheet.h"
#include "engine/device/ContentMistakes.h"
#include "engine/text/ConstantFont.h"

namespace Desktop {
namespace {

void SetSampling(GLint minFilter, GLint magFilter, GLint wrap) {
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, minFilter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magFilter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

// Magnifying has no use for smaller levels, so mipmaps change only the minifying filter. A
// point-filtered texture stays at GL_NEAREST even with mipmaps, and a clamped edge overrides the
// texture's own wrap.
void SetSampling(const Engine::Texture& texture, bool hasMipmaps, GlTextures::Edge edge) {
  const GLint filter = texture.filter == Engine::TextureFilter::Point ? GL_NEAREST : GL_LINEAR;
  SetSampling(hasMipmaps && filter == GL_LINEAR ? GL_LINEAR_MIPMAP_LINEAR : filter, filter,
              edge == GlTextures::Edge::Clamped || texture.wrap == Engine::TextureWrap::Clamp ? GL_CLAMP_TO_EDGE
              : texture.wrap == Engine::TextureWrap::Mirror                                   ? GL_MIRRORED_REPEAT
                                                                                              : GL_REPEAT);
}

// One byte for each pixel reads as white with that alpha.
void UploadAlphas(int32_t width, int32_t height, const uint8_t* alphas) {
  glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, alphas);
  for (const GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B}) {
    glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
  }
  // The swizzle belongs to the texture object and outlasts a new glTexImage2D. An RGBA picture put
  // into the same object would still read as white, so BindPixels starts with a new one.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
}

void UploadPixels(const Engine::Texture2D& texture) {
  const int32_t width = texture.Width(), height = texture.Height();
  const std::vector<uint8_t>& bytes = texture.Bytes();
  switch (texture.Format()) {
    case Engine::TextureFormat::Alpha8:
      return UploadAlphas(width, height, bytes.data());
    case Engine::TextureFormat::Rgba32:
      return glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
    // Half floats can be filtered linearly in OpenGL ES 3.0, which full floats can't without an
    // extension. The driver converts while it copies.
    case Engine::TextureFormat::RgbaFloat:
      return glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA16F, width, height, 0, GL_RGBA, GL_FLOAT, bytes.data());
    // The byte count must match the size exactly, at 16 bytes for each started block of 4 by 4
    // pixels: 5 by 5 pixels need 2 by 2 blocks, so 64 bytes. Otherwise OpenGL refuses the upload.
    case Engine::TextureFormat::Etc2Rgba8:
      return glCompressedTexImage2D(GL_TEXTURE_2D, 0, GL_COMPRESSED_RGBA8_ETC2_EAC, width, height, 0,
                                    static_cast<GLsizei>(bytes.size()), bytes.data());
  }
}

}  // namespace

// OpenGL ignores the name 0, so this also works before the first Resize. The members keep their
// old names, so the caller must replace them at once or be the destructor.
void GlSurface::Free() {
  glDeleteFramebuffers(1, &m_framebuffer);
  glDeleteRenderbuffers(1, &m_depth);
  glDeleteTextures(1, &m_texture);
}

void GlSurface::Resize(int32_t width, int32_t height) {
  if (width == m_width && height == m_height) return;
  // Storage from glTexStorage2D can't change its size, so a new size needs new objects, and the
  // old picture is lost.
  Free();
  m_width = width;
  m_height = height;
  glGenTextures(1, &m_texture);
  glBindTexture(GL_TEXTURE_2D, m_texture);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  SetSampling(GL_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE);
  glGenRenderbuffers(1, &m_depth);
  glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
  glGenFramebuffers(1, &m_framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_texture, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_depth);
  // glClear obeys the scissor box and the depth mask, so what an earlier draw call left there
  // could keep parts uncleared. The caller finds these states changed after a real resize.
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

GlTextures::GlTextures() {
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &m_maxSize);
  // Rows are packed without padding. With the default alignment of 4, a row of 5 one-byte pixels
  // would be read as 8 and the picture would come out skewed.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  for (const auto& [texture, alpha] : {std::pair(&m_white, uint8_t{255}), {&m_clear, uint8_t{0}}}) {
    glGenTextures(1, texture);
    glBindTexture(GL_TEXTURE_2D, *texture);
    UploadAlphas(1, 1, &alpha);
    SetSampling(GL_NEAREST, GL_NEAREST, GL_REPEAT);
  }
}

GlTextures::~GlTextures() {
  glDeleteTextures(1, &m_white);
  glDeleteTextures(1, &m_clear);
}

// Finds or makes the entry. The pointer stays valid while others are added, since a map doesn't
// move its elements. A texture beyond the limit keeps its entry too, whose wasRefused limits the
// report to one.
GlTextures::Entry* GlTextures::Find(const Engine::Texture& texture) {
  Entry& entry = m_entries[texture.Id()];
  entry.asset = &texture;
  if (texture.Width() <= m_maxSize && texture.Height() <= m_maxSize) return &entry;
  if (!std::exchange(entry.wasRefused, true)) {
    Engine::ReportMistake("The texture \"" + texture.Name() + "\" is larger than the device's limit of " +
                          std::to_string(m_maxSize) + " pixels");
  }
  return nullptr;
}

GlSurface* GlTextures::SurfaceOf(const Engine::RenderTexture& texture) {
  Entry* entry = texture.Width() > 0 ? Find(texture) : nullptr;
  if (!entry) return nullptr;
  // Called at every use, so that the surface follows a render texture whose size has changed.
  entry->surface.Resize(texture.Width(), texture.Height());
  return &entry->surface;
}

void GlTextures::Bind(const Engine::Texture* texture, Edge edge) {
  // The font's sheet counts as filled whatever size it has, because its pixels come from
  // GlyphSheet and not from the texture.
  const bool isEmpty =
      !texture || (texture->Width() * texture->Height() == 0 && !Engine::ConstantFont::IsSheet(*texture));
  if (isEmpty) return glBindTexture(GL_TEXTURE_2D, m_white);
  // What isn't a Texture2D is treated as a render texture. It is looked up without Find, which
  // would make an entry.
  const auto* pixels = dynamic_cast<const Engine::Texture2D*>(texture);
  // A render texture gets its surface when it is first drawn into. Until then it has nothing to show.
  const auto known = pixels ? m_entries.end() : m_entries.find(texture->Id());
  if (!pixels && (known == m_entries.end() || !known->second.surface.Texture()))
    return glBindTexture(GL_TEXTURE_2D, m_clear);
  Entry* entry = Find(*texture);
  if (!entry) return glBindTexture(GL_TEXTURE_2D, m_white);
  if (pixels) {
    BindPixels(*pixels, *entry);
  } else {
    glBindTexture(GL_TEXTURE_2D, entry->surface.Texture());
  }
  // Sampling is state of the texture object, and two draw calls may want different edges of the
  // same texture, so it is set at each bind.
  SetSampling(*texture, entry->hasMipmaps, edge);
}

void GlTextures::BindPixels(const Engine::Texture2D& texture, Entry& entry) {
  const bool isSheet = Engine::ConstantFont::IsSheet(texture);
  const int32_t version =
      isSheet ? static_cast<int32_t>(Engine::ConstantFont::SheetCharacters().size()) : texture.Uploads();
  const std::array current = {version, texture.Width(), texture.Height()};
  // Stores the new state and compares the old one in one step. The initial version of -1 matches
  // no real upload count, so the first use uploads. For the sheet the count of characters is the
  // version: one more character paints it all anew.
  if (std::exchange(entry.uploaded, current) == current) return glBindTexture(GL_TEXTURE_2D, entry.name);

  glDeleteTextures(1, &entry.name);  // the format may have changed
  glGenTextures(1, &entry.name);
  glBindTexture(GL_TEXTURE_2D, entry.name);
  if (isSheet) {
    const GlyphSheet sheet = GlyphSheet::Paint(Engine::ConstantFont::SheetCharacters());
    UploadAlphas(sheet.width, sheet.height, sheet.coverage.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 1);  // smaller levels blur the glyphs
  } else {
    UploadPixels(texture);
  }
  // OpenGL can't generate levels for compressed formats. Bind reads this flag for the filter, and
  // a mipmap filter on a texture without its levels would sample black.
  entry.hasMipmaps = isSheet || (texture.HasMipmaps() && texture.Format() == Engine::TextureFormat::Rgba32);
  if (entry.hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  ++m_uploads;
}

void GlTextures::FreeDestroyed() {
  std::erase_if(m_entries, [&](const auto& entry) {
    if (entry.second.asset) return false;
    // Counted before the entry goes, as its destructor frees the surface.
    m_freedPixels += int64_t{entry.second.surface.Width()} * entry.second.surface.Height();
    return true;
  });
  // Software OpenGL takes its memory from the C library, which would keep the holes that old surfaces leave. Smaller
  // blocks that return by themselves would cost page faults in every frame.
  constexpr int64_t kWorthIt = 4'000'000;
  constexpr int32_t kRest = 60;  // frames, because passes take and free surfaces in each
  // Both conditions must hold. Two surfaces of 1920 by 1080 make 4,147,200 pixels, which is
  // enough, but the trim still waits for the 60th frame since the last one.
  if (++m_framesSinceTrim < kRest || m_freedPixels < kWorthIt) return;
  malloc_trim(0);
  m_freedPixels = m_framesSinceTrim = 0;
}

}  // namespace Desktop
