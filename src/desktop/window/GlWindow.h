#pragma once

#include <memory>
#include <string>

struct SDL_Window;

namespace Desktop {

class GlDevice;

// An OpenGL context, with a window or off screen, and the device that draws the game into it. The device is plugged in
// while this lives.
class GlWindow {
 public:
  enum class Kind { OnDisplay, OffScreen };

  explicit GlWindow(Kind kind);  // throws std::runtime_error with the reason
  ~GlWindow();
  GlWindow(const GlWindow&) = delete;
  GlWindow& operator=(const GlWindow&) = delete;

  // Makes Engine::Screen::current as large as the window. Returns the pixels per unit of the window's events.
  float UpdateScreen() const;
  void Present();
  // The last frame as a PNG file. Throws when it cannot be written.
  void SaveScreenshot(const std::string& path);

  GlDevice& Device() { return *m_device; }

 private:
  void Open(Kind kind);
  void Close();

  SDL_Window* m_window = nullptr;
  void* m_context = nullptr;
  std::unique_ptr<GlDevice> m_device;
};

}  // namespace Desktop
