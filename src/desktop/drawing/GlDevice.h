#pragma once

#include <vector>

#include "desktop/drawing/GlDrawer.h"
#include "desktop/drawing/SceneBatches.h"
#include "engine/render/RenderDevice.h"

namespace Desktop {

// Draws the game's frames with OpenGL ES 3, whose context must be current while this lives. The screen is a surface of
// its own, as large as Engine::Screen::current: a window shows a copy of it, and a screenshot reads it. When the
// pipeline limits the size, the cameras draw a smaller picture, which is scaled up before the canvases without a camera
// follow.
class GlDevice final : public Engine::RenderDevice {
 public:
  void BeginFrame() override;
  void EndFrame() override;
  void BeginCamera(const Engine::RenderingData& data) override;
  void DrawOpaque(const Engine::RenderingData& data) override;
  void DrawTransparent(const Engine::RenderingData& data) override;
  void EndCamera() override;
  void Draw(const Engine::RenderingData& data, const Engine::DrawSettings& settings) override;
  void DrawLine(const Engine::Lines::Line& line) override;
  void SetTarget(Engine::RenderTexture* target) override;
  void Clear(const Engine::Colour& colour) override;
  void Copy(Engine::Texture* source, Engine::RenderTexture* target, Engine::Material* material, int32_t pass) override;
  bool Read(Engine::RenderTexture& source, Engine::Texture2D& target) override;

  // Copies the screen into the window's framebuffer, which has this size in pixels.
  void Present(int32_t width, int32_t height);
  const GlSurface& Screen() const { return m_screen; }
  std::vector<Engine::Colour32> ReadScreen() { return ReadPixels(m_screen); }  // the bottom row first
  const GlTextures& Textures() { return m_drawer.Textures(); }

 private:
  // A part of a surface, in pixels. Without a surface nothing is drawn.
  struct Viewport {
    const GlSurface* surface = nullptr;
    int32_t x = 0, y = 0, width = 0, height = 0;
  };
  struct CameraAtWork {
    Viewport picture, target;  // a pass may redirect the target
    Engine::Matrix4 worldToScreen;
    const Engine::Node* node = nullptr;
  };

  static Viewport Whole(const GlSurface* surface);
  static bool Select(const Viewport& viewport);
  static std::vector<Engine::Colour32> ReadPixels(const GlSurface& surface);
  // Null is the picture of the camera at work, else the screen.
  Viewport ViewportOf(const Engine::RenderTexture* texture);
  const GlSurface* SurfaceOf(const Engine::RenderTexture* texture);  // null is what cameras show on the screen
  void ResizeScreen();
  void ScaleToScreen();
  void Flush(bool isFogged = true);

  GlDrawer m_drawer;
  GlSurface m_screen, m_reduced, m_scratch;
  bool m_isReduced = false;  // the cameras of this frame draw into the reduced surface
  SceneBatches m_scene;
  BatchList m_list;  // what waits for the camera at work
  std::vector<CameraAtWork> m_cameras;
};

}  // namespace Desktop
