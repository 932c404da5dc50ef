/*
 * Owns the window, input and sound of a run and ties them to its frames. BeforeFrame polls the
 * input ahead of a frame and AfterFrame shows the result; while the window is minimised,
 * WaitWhileAway takes their place. A set m_input marks a session on a display and implies
 * m_window.
 */
#include "desktop/Session.h"

#include <SDL2/SDL.h>

#include <iostream>
#include <stdexcept>

#include "desktop/drawing/Graphics.h"
#include "desktop/sound/SoundDevice.h"
#include "desktop/window/GlWindow.h"
#include "desktop/window/WindowInput.h"
#include "engine/device/ApplicationControl.h"

namespace Desktop {

Session::Session(bool wantsWindow, bool needsPicture) {
  Graphics::NoteCommon();
  if (wantsWindow) OpenWindow();
  try {
    // This also steps in when OpenWindow has failed, since that leaves m_window null instead of
    // throwing.
    if (needsPicture && !m_window) m_window = std::make_unique<GlWindow>(GlWindow::Kind::OffScreen);
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(std::string("Nothing can draw the screenshot: ") + error.what());
  }
}

// The header only declares the classes behind the pointers; they are complete here, as deleting
// them requires.
Session::~Session() = default;

void Session::OpenWindow() {
  try {
    m_window = std::make_unique<GlWindow>(GlWindow::Kind::OnDisplay);
    m_window->UpdateScreen();
    m_input = std::make_unique<WindowInput>();
    m_sound = std::make_unique<SoundDevice>();
  } catch (const std::runtime_error& error) {
    // If the window itself fails, m_window is still null, which selects the text.
    std::cerr << (m_window ? "No sound: " : "No window: ") << error.what() << "\n";
  }
}

void Session::BeforeFrame() {
  Engine::FollowSystem();
  if (m_input) m_input->Poll(m_window->UpdateScreen());
}

void Session::AfterFrame() {
  if (!m_input) return;
  if (!IsAway()) m_window->Present();
  if (m_sound) IsAway() ? m_sound->Silence() : m_sound->FollowGame();
}

bool Session::IsAway() const {
  return m_input && m_input->IsMinimised();
}

void Session::WaitWhileAway() {
  constexpr int kMilliseconds = 100;
  // With a null event SDL leaves what arrived in the queue, so the poll in BeforeFrame still gets
  // it.
  SDL_WaitEventTimeout(nullptr, kMilliseconds);
  BeforeFrame();
}

void Session::SaveScreenshot(const std::string& path) {
  m_window->SaveScreenshot(path);
}

}  // namespace Desktop
