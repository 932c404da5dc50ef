#pragma once

#include <memory>
#include <string>

namespace Desktop {

class GlWindow;
class SoundDevice;
class WindowInput;

// What the program has of the desktop: a window with input and sound, only a picture for a screenshot, or nothing at
// all. No state of the game depends on which.
class Session {
 public:
  // A window that cannot be opened, or a missing sound device, costs one line on standard error. Throws when a picture
  // is needed and nothing can draw.
  Session(bool wantsWindow, bool needsPicture);
  ~Session();

  void BeforeFrame();
  void AfterFrame();
  // Whether the window is minimised: no frames are due then, and `WaitWhileAway` sleeps until its next event, or a
  // moment.
  bool IsAway() const;
  void WaitWhileAway();
  void SaveScreenshot(const std::string& path);  // of a session that needs a picture; throws when it fails

 private:
  void OpenWindow();

  std::unique_ptr<GlWindow> m_window;
  std::unique_ptr<WindowInput> m_input;  // only on a display
  std::unique_ptr<SoundDevice> m_sound;
};

}  // namespace Desktop
