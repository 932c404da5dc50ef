#pragma once

#include <GLES3/gl3.h>

#include <cstdint>
#include <map>

#include "engine/render/RenderTexture.h"

namespace Desktop {

// A texture that can be drawn into, with a depth buffer.
class GlSurface {
 public:
  GlSurface() = default;
  ~GlSurface() { Free(); }
  GlSurface(const GlSurface&) = delete;
  GlSurface& operator=(const GlSurface&) = delete;

  // Makes it anew, transparent, when the size differs. It leaves any framebuffer and texture bound.
  void Resize(int32_t width, int32_t height);
  GLuint Texture() const { return m_texture; }
  GLuint Framebuffer() const { return m_framebuffer; }
  int32_t Width() const { return m_width; }
  int32_t Height() const { return m_height; }

 private:
  void Free();

  GLuint m_texture = 0, m_depth = 0, m_framebuffer = 0;
  int32_t m_width = 0, m_height = 0;
};

// The graphics card's copies of the game's textures. Each is uploaded at its first use and whenever its Uploads() have
// grown, and freed when its asset is gone.
class GlTextures {
 public:
  GlTextures();
  ~GlTextures();

  enum class Edge : uint8_t { AsSet, Clamped };  // what is seen beyond the texture's edge

  // Binds it to the active unit. Null, an empty texture and one beyond the device's limit are white.
  void Bind(const Engine::Texture* texture, Edge edge = Edge::AsSet);
  GlSurface* SurfaceOf(const Engine::RenderTexture& texture);  // null beyond the device's limit
  void FreeDestroyed();                                        // once a frame

  int32_t MaxSize() const { return m_maxSize; }
  size_t Count() const { return m_entries.size(); }
  int32_t Uploads() const { return m_uploads; }

 private:
  struct Entry {
    Engine::Ref<const Engine::Texture> asset;
    GLuint name = 0;                      // of one with pixels in memory
    GlSurface surface;                    // of a render texture
    std::array<int32_t, 3> uploaded{-1};  // version, width and height
    bool hasMipmaps = false, wasRefused = false;
    ~Entry() { glDeleteTextures(1, &name); }
  };
  Entry* Find(const Engine::Texture& texture);
  void BindPixels(const Engine::Texture2D& texture, Entry& entry);

  std::map<int32_t, Entry> m_entries;  // by the asset's id
  GLuint m_white = 0, m_clear = 0;     // single pixels
  GLint m_maxSize = 0;
  int32_t m_uploads = 0;
  int64_t m_freedPixels = 0;  // of surfaces, since memory was last given back to the system
  int32_t m_framesSinceTrim = 0;
};

}  // namespace Desktop
