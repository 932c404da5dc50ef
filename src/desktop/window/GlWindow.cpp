#include "desktop/window/GlWindow.h"

#include <SDL2/SDL.h>
#include <malloc.h>
#include <png.h>

#include <cstdlib>
#include <stdexcept>

#include "desktop/drawing/GlDevice.h"
#include "desktop/drawing/Graphics.h"
#include "engine/device/Files.h"
#include "engine/device/Screen.h"
#include "engine/render/Drawing.h"

namespace Desktop {
namespace {

bool HasDisplay() {
  for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"}) {
    if (const char* value = std::getenv(name); value && *value) return true;
  }
  return false;
}

void RequireSdl(bool succeeded) {
  if (!succeeded) throw std::runtime_error(SDL_GetError());
}

// Software OpenGL takes megabytes for the triangles of a frame and frees them with it. The C library would return them
// to the system, which would have to clear them for the next frame.
void KeepMemoryOfFrames() {
  constexpr int kMegabyte = 1 << 20;
  mallopt(M_MMAP_THRESHOLD, 32 * kMegabyte);
  mallopt(M_TRIM_THRESHOLD, 64 * kMegabyte);
}

std::vector<uint8_t> EncodeOpaquePng(std::vector<Engine::Colour32> pixels, int32_t width, int32_t height) {
  for (Engine::Colour32& pixel : pixels) pixel.a = 255;
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width);
  image.height = static_cast<png_uint_32>(height);
  image.format = PNG_FORMAT_RGBA;
  std::vector<uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(image));
  png_alloc_size_t size = file.size();
  const int32_t bottomRowFirst = -4 * width;
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), bottomRowFirst, nullptr)) {
    throw std::runtime_error(image.message);
  }
  file.resize(size);
  return file;
}

}  // namespace

GlWindow::GlWindow(Kind kind) {
  try {
    Open(kind);
  } catch (...) {
    Close();
    throw;
  }
  Engine::RenderDevice::PlugIn(m_device.get());
  Engine::Drawing::Join();  // frames are drawn even while there is no camera
}

GlWindow::~GlWindow() {
  Engine::RenderDevice::PlugIn(nullptr);
  Close();
}

void GlWindow::Open(Kind kind) {
  const bool isShown = kind == Kind::OnDisplay;
  if (isShown && !HasDisplay()) throw std::runtime_error("there is no display");
  // Mesa then opens its shader cache here. Left to itself it makes files while the game draws, when only the data
  // folder can be written (app/OwnFiles.h), and complains about each in the terminal.
  setenv("MESA_DISK_CACHE_SINGLE_FILE", "1", 0);
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  // WindowInput decides itself which mouse events are also touches.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  const char* const displays = std::getenv("WAYLAND_DISPLAY") ? "x11,wayland" : "x11";
  // Left to itself, SDL falls back to drawing off screen when it cannot reach the display.
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, isShown ? displays : "offscreen",
                          isShown ? SDL_HINT_NORMAL : SDL_HINT_OVERRIDE);
  const bool hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
  RequireSdl(hasVideo);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  const Engine::Screen& screen = Engine::Screen::current;
  m_window = SDL_CreateWindow("game", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, screen.width, screen.height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  RequireSdl(m_window);
  m_context = SDL_GL_CreateContext(m_window);
  RequireSdl(m_context);
  KeepMemoryOfFrames();
  SDL_GL_SetSwapInterval(0);  // the frame loop keeps the frame rate
  m_device = std::make_unique<GlDevice>();
  Graphics::ReadCard();
}

void GlWindow::Close() {
  m_device.reset();
  if (m_context) SDL_GL_DeleteContext(m_context);
  if (m_window) SDL_DestroyWindow(m_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

float GlWindow::UpdateScreen() const {
  int width = 0, height = 0, units = 0;
  SDL_GL_GetDrawableSize(m_window, &width, &height);
  SDL_GetWindowSize(m_window, &units, nullptr);
  if (width <= 0 || height <= 0 || units <= 0) return 1;  // the game keeps its last size
  Engine::Screen& screen = Engine::Screen::current;
  if (width != screen.width || height != screen.height) {
    screen.width = width;
    screen.height = height;
    screen.safeArea = {0, 0, static_cast<float>(width), static_cast<float>(height)};
  }
  SDL_DisplayMode mode{};
  if (SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(m_window), &mode) == 0 && mode.refresh_rate > 0) {
    screen.refreshRate = static_cast<float>(mode.refresh_rate);
  }
  return static_cast<float>(width) / static_cast<float>(units);
}

void GlWindow::Present() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(m_window, &width, &height);
  m_device->Present(width, height);
  SDL_GL_SwapWindow(m_window);
}

void GlWindow::SaveScreenshot(const std::string& path) {
  const GlSurface& screen = m_device->Screen();
  // Not safely: the program may have the right to write this file, but none beside it.
  Engine::Files::Write(path, EncodeOpaquePng(m_device->ReadScreen(), screen.Width(), screen.Height()));
}

}  // namespace Desktop
