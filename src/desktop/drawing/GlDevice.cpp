/*
 * Carries out the drawing commands of the render pipeline with OpenGL. Geometry collects in m_list
 * and is drawn by Flush with the matrix and target of the innermost camera, so whatever changes
 * the camera, the target or its pixels flushes first. A frame runs from BeginFrame through the
 * cameras to EndFrame, which scales a reduced picture up and adds the overlay; Present then copies
 * the screen surface to the window. Null as a render texture stands for the screen, or within a
 * camera for that camera's part of its own target.
 */
#include "desktop/drawing/GlDevice.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/device/Screen.h"
#include "engine/render/PipelineSettings.h"

namespace Desktop {
namespace {

void ClearSelected(GLbitfield buffers, const Engine::Colour& colour) {
  // glClear obeys the depth mask, so after a draw that left depth writing off the old depth would
  // remain.
  glDepthMask(GL_TRUE);
  glClearColor(colour.r, colour.g, colour.b, colour.a);
  glClear(buffers);
}

}  // namespace

GlDevice::Viewport GlDevice::Whole(const GlSurface* surface) {
  return surface ? Viewport{surface, 0, 0, surface->Width(), surface->Height()} : Viewport();
}

bool GlDevice::Select(const Viewport& viewport) {
  // An empty viewport binds nothing, so callers must not draw or clear after a false: the commands
  // would reach whichever surface was bound before.
  if (!viewport.surface || viewport.width <= 0 || viewport.height <= 0) return false;
  glBindFramebuffer(GL_FRAMEBUFFER, viewport.surface->Framebuffer());
  glViewport(viewport.x, viewport.y, viewport.width, viewport.height);
  // The viewport alone doesn't limit glClear; the scissor keeps a clear within the camera's part
  // of the surface.
  glEnable(GL_SCISSOR_TEST);
  glScissor(viewport.x, viewport.y, viewport.width, viewport.height);
  return true;
}

const GlSurface* GlDevice::SurfaceOf(const Engine::RenderTexture* texture) {
  if (texture) return m_drawer.Textures().SurfaceOf(*texture);
  return m_isReduced ? &m_reduced : &m_screen;
}

void GlDevice::ResizeScreen() {
  const auto resize = [&](GlSurface& surface, int32_t width, int32_t height) {
    const int32_t longest = m_drawer.Textures().MaxSize();
    surface.Resize(std::clamp(width, 1, longest), std::clamp(height, 1, longest));
  };
  // A surface has at least one pixel per side and at most what a texture can hold. The screen is
  // resized first because its clamped size decides whether a reduced surface is needed: a pipeline
  // size of 1280 x 720 on a screen of 1920 x 1080 needs one, an equal size does not.
  const Engine::RenderTextureSize size = Engine::RenderPipeline::ScreenSize();
  resize(m_screen, Engine::Screen::current.width, Engine::Screen::current.height);
  m_isReduced = size.width < m_screen.Width() || size.height < m_screen.Height();
  if (m_isReduced) resize(m_reduced, size.width, size.height);
}

void GlDevice::ScaleToScreen() {
  // Resetting the flag makes SurfaceOf(nullptr) mean the full screen from here on, and a second
  // call does nothing.
  if (!std::exchange(m_isReduced, false)) return;
  // The scissor would cut the blit down to the viewport selected last.
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, m_reduced.Framebuffer());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_screen.Framebuffer());
  glBlitFramebuffer(0, 0, m_reduced.Width(), m_reduced.Height(), 0, 0, m_screen.Width(), m_screen.Height(),
                    GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

GlDevice::Viewport GlDevice::ViewportOf(const Engine::RenderTexture* texture) {
  return texture || m_cameras.empty() ? Whole(SurfaceOf(texture)) : m_cameras.back().picture;
}

void GlDevice::Flush(bool isFogged) {
  // Without a camera there is no matrix to draw with, and what has collected is dropped.
  if (!m_cameras.empty() && Select(m_cameras.back().target)) {
    const CameraAtWork& camera = m_cameras.back();
    m_drawer.Draw(m_list, camera.worldToScreen, true, isFogged ? camera.node : nullptr);
  }
  m_list.Clear();
}

void GlDevice::BeginFrame() {
  m_drawer.FreeDestroyed();
  // The sizes must be settled before SurfaceOf chooses between the reduced and the full surface.
  ResizeScreen();
  Select(Whole(SurfaceOf(nullptr)));
  ClearSelected(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, Engine::Colour::Black);
}

void GlDevice::EndFrame() {
  // Scaling comes before the overlay, which is therefore drawn at full resolution and stays sharp.
  ScaleToScreen();
  SceneBatches::AddOverlay(m_list);
  Select(Whole(&m_screen));
  // Maps pixels to the range from -1 to 1: on a width of 1920, x = 0 becomes -1, 960 becomes 0 and
  // 1920 becomes 1. Depth is flattened to 0.
  const Engine::Vector3 scale(2 / static_cast<float>(m_screen.Width()), 2 / static_cast<float>(m_screen.Height()), 0);
  m_drawer.Draw(m_list, Engine::Matrix4::Transform({-1, -1, 0}, {}, scale), false);
  m_list.Clear();
  glFlush();  // off the screen nobody else does, and the commands of all frames would pile up
}

void GlDevice::BeginCamera(const Engine::RenderingData& data) {
  // Cameras form a stack, so anything still collected belongs to the outer camera and is drawn
  // before the new one goes on top.
  Flush();
  const Engine::Camera& camera = data.camera;
  const Engine::Rectangle pixels = Engine::RenderPipeline::RenderedPixels(camera);
  const auto rounded = [](float length) { return static_cast<int32_t>(std::lround(length)); };
  const Viewport picture{SurfaceOf(camera.Target()), rounded(pixels.x), rounded(pixels.y), rounded(pixels.width),
                         rounded(pixels.height)};
  // The target starts as the camera's own picture. SetTarget changes the target alone, so the
  // picture remains to return to.
  m_cameras.push_back({picture, picture, camera.Projection() * camera.WorldToCamera(), &camera.GetNode()});
  if (camera.clear == Engine::CameraClear::Nothing || !Select(picture)) return;
  // An overlay is drawn over its base camera's colours, whatever it says about clearing.
  const bool clearsColour =
      camera.clear == Engine::CameraClear::Colour && camera.renderType == Engine::CameraRenderType::Base;
  ClearSelected(GL_DEPTH_BUFFER_BIT | (clearsColour ? GL_COLOR_BUFFER_BIT : 0), camera.background);
}

void GlDevice::DrawOpaque(const Engine::RenderingData& data) {
  // An earlier pass may have left another target set; null goes back to the camera's picture.
  SetTarget(nullptr);
  m_scene.AddOpaque(data, m_list);
  Flush();
}

void GlDevice::DrawTransparent(const Engine::RenderingData& data) {
  SetTarget(nullptr);
  m_scene.AddTransparent(data, m_list);
  Flush();
}

void GlDevice::EndCamera() {
  // Flush reads the last camera, so it has to come before the pop.
  Flush();
  m_cameras.pop_back();
}

void GlDevice::Draw(const Engine::RenderingData& data, const Engine::DrawSettings& settings) {
  m_scene.AddWanted(data, settings, m_list);
  Flush(!settings.overrideMaterial);  // what a pass draws in one material of its own is a mask
}

void GlDevice::DrawLine(const Engine::Lines::Line& line) {
  if (m_cameras.empty()) return;
  static constexpr int32_t kEnds[] = {0, 1};
  // The line waits in the list until the next flush, and consecutive lines with the same material
  // and pass share a batch.
  const std::span<Vertex> ends = m_list.Add({.material = line.material, .pass = line.pass, .isLines = true}, 2, kEnds);
  ends[0] = {line.from, {}, line.colour};
  ends[1] = {line.to, {}, line.colour};
}

void GlDevice::SetTarget(Engine::RenderTexture* target) {
  // What was collected so far belongs to the old target.
  Flush();
  if (!m_cameras.empty()) m_cameras.back().target = ViewportOf(target);
}

void GlDevice::Clear(const Engine::Colour& colour) {
  Flush();
  if (Select(m_cameras.empty() ? ViewportOf(nullptr) : m_cameras.back().target)) {
    ClearSelected(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, colour);
  }
}

void GlDevice::Copy(Engine::Texture* source, Engine::RenderTexture* target, Engine::Material* material, int32_t pass) {
  Flush();
  const Viewport to = ViewportOf(target);
  const auto* drawn = dynamic_cast<const Engine::RenderTexture*>(source);
  // A plain texture has no surface here, so its viewport stays empty and the drawer reads it
  // directly. A null source means the picture of the current camera.
  const Viewport from = drawn || !source ? ViewportOf(drawn) : Viewport();
  // A shader can read neither a part of a surface as a whole texture, nor the surface that it writes.
  const bool needsScratch = !source || (drawn && from.surface == to.surface);
  if (needsScratch) {
    if (!Select(from)) return;
    m_scratch.Resize(from.width, from.height);
    // Selected again so that the copy reads from the source whatever framebuffer Resize has left
    // bound.
    Select(from);
    glBindTexture(GL_TEXTURE_2D, m_scratch.Texture());
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, from.x, from.y, from.width, from.height);
  }
  // A negative pass counts as the first one.
  if (Select(to))
    m_drawer.Fill({.texture = source, .material = material, .pass = std::max(pass, 0)},
                  needsScratch ? &m_scratch : nullptr);
}

std::vector<Engine::Colour32> GlDevice::ReadPixels(const GlSurface& surface) {
  // Rows come bottom first. Four bytes per pixel also satisfy OpenGL's default row alignment of
  // four, so no padding falls between them.
  std::vector<Engine::Colour32> pixels(static_cast<size_t>(surface.Width()) * static_cast<size_t>(surface.Height()));
  if (Select(Whole(&surface)))
    glReadPixels(0, 0, surface.Width(), surface.Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

bool GlDevice::Read(Engine::RenderTexture& source, Engine::Texture2D& target) {
  Flush();
  const GlSurface* surface = SurfaceOf(&source);
  // Etc2 stores pixels in compressed blocks, so single ones can't be set.
  if (!surface || target.Format() == Engine::TextureFormat::Etc2Rgba8) return false;
  // The texture takes what fits into it, from the bottom left.
  const std::vector<Engine::Colour32> pixels = ReadPixels(*surface);
  for (int32_t y = 0; y < std::min(source.Height(), target.Height()); ++y) {
    for (int32_t x = 0; x < std::min(source.Width(), target.Width()); ++x) {
      // The row length is that of the source: with 100 columns read into a texture of 64, pixel
      // (3, 2) comes from index 203 and columns from 64 on are left out.
      target.SetPixel(x, y, pixels[static_cast<size_t>(y * source.Width() + x)]);
    }
  }
  return true;
}

void GlDevice::Present(int32_t width, int32_t height) {
  // Select binds the screen surface for both reading and drawing. Only the drawing side is then
  // moved to the window's framebuffer 0, so the blit still reads from the surface.
  if (!Select(Whole(&m_screen))) return;
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, m_screen.Width(), m_screen.Height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

}  // namespace Desktop
