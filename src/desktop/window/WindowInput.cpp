/*
 * Translates SDL events into the engine's touches, buttons, keys, scrolls and Gui calls. Poll
 * notes where the mouse was, passes each waiting event through Take to the handler for its type,
 * and then lets the pinch act on the wheel turns gathered from them. m_mouse counts from the top
 * left for Gui, and MousePosition flips it for InputControl. While a Gui text field has the
 * keyboard, key presses and text go to m_typing instead of the game.
 */
#include "desktop/window/WindowInput.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <utility>

#include "engine/device/Application.h"
#include "engine/device/Clipboard.h"
#include "engine/device/Guarded.h"
#include "engine/device/InputControl.h"
#include "engine/device/Keystrokes.h"
#include "engine/device/Screen.h"
#include "engine/pointer/Pointers.h"
#include "engine/render/GuiControl.h"
#include "engine/scene/FrameLoop.h"

namespace Desktop {
namespace {

using Engine::InputControl;
using Engine::Key;
using Engine::TouchPhase;

// Left and right variants share one key, and the Windows or Command key counts as Control.
constexpr std::pair<SDL_Keycode, Key> kNamedKeys[] = {
    {SDLK_UP, Key::Up},         {SDLK_DOWN, Key::Down},         {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right},   {SDLK_HOME, Key::Home},         {SDLK_END, Key::End},
    {SDLK_PAGEUP, Key::PageUp}, {SDLK_PAGEDOWN, Key::PageDown}, {SDLK_LSHIFT, Key::Shift},
    {SDLK_RSHIFT, Key::Shift},  {SDLK_LALT, Key::Alt},          {SDLK_RALT, Key::Alt},
    {SDLK_LCTRL, Key::Control}, {SDLK_RCTRL, Key::Control},     {SDLK_LGUI, Key::Control},
    {SDLK_RGUI, Key::Control},  {SDLK_KP_ENTER, Key::Return},   {SDLK_AC_BACK, Key::Escape}};

Key KeyOf(SDL_Keycode code) {
  if (code >= 0 && code < 128) return static_cast<Key>(code);  // both are ASCII
  // This needs the engine's F1 to F12 to be consecutive, as SDL's are: SDLK_F3 is SDLK_F1 + 2 and
  // becomes Key::F1 + 2.
  if (code >= SDLK_F1 && code <= SDLK_F12) return static_cast<Key>(static_cast<int32_t>(Key::F1) + (code - SDLK_F1));
  const auto named = std::ranges::find(kNamedKeys, code, &std::pair<SDL_Keycode, Key>::first);
  return named == std::end(kNamedKeys) ? Key::None : named->second;
}

std::string ReadClipboard() {
  // SDL hands over a copy that must go back through SDL_free, which happens once the returned
  // string has been built.
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void WriteClipboard(const std::string& text) {
  SDL_SetClipboardText(text.c_str());
}

}  // namespace

WindowInput::WindowInput() {
  Engine::Clipboard::Connect(ReadClipboard, WriteClipboard);
}
WindowInput::~WindowInput() {
  Engine::Clipboard::Connect({}, {});
}

void WindowInput::Poll(float pixelsPerUnit) {
  m_pixelsPerUnit = pixelsPerUnit;
  m_mouseBeforeFrame = m_mouse;
  // Gui calls its listeners at once, and they may fail.
  for (SDL_Event event; SDL_PollEvent(&event);) Engine::Guarded([&] { Take(event); });
  m_pinch.BeforeFrame();
}

void WindowInput::Take(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      return Engine::Application::Quit();
    case SDL_WINDOWEVENT:
      return TakeWindow(event.window);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return TakeKey(event.key);
    case SDL_TEXTINPUT:
      // The letter of a shortcut, such as the v of Control+V, must not be typed as well.
      if (m_isControlHeld) return;
      return m_typing.IsInGui() ? m_typing.Type(event.text.text) : Engine::Keystrokes::Type(event.text.text);
    case SDL_MOUSEMOTION:
      return MoveMouse(event.motion.x, event.motion.y);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return TakeButton(event.button);
    case SDL_MOUSEWHEEL:
      return TurnWheel(event.wheel.preciseY);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return TakeFinger(event.tfinger);
  }
}

void WindowInput::TakeWindow(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: {
      const bool isMinimised = event.event == SDL_WINDOWEVENT_MINIMIZED;
      // Restored and maximised both count as not minimised. The exchange lets only a change
      // through, so the loop is not paused or resumed twice in a row.
      if (std::exchange(m_isMinimised, isMinimised) != isMinimised) Engine::FrameLoop::SetPaused(isMinimised);
      return;
    }
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return Engine::Pointers::SetFocus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // The button may be released where the window no longer hears of it, so the press ends here,
      // cancelled and without a click. If a release still arrives, TakeButton finds m_pressedAt
      // empty and ignores it.
      if (std::exchange(m_pressedAt, std::nullopt)) {
        InputControl::SetTouch(0, TouchPhase::Cancelled, MousePosition());
        InputControl::SetButton(0, false);
      }
      return Engine::Pointers::SetFocus(false);
  }
}

void WindowInput::TakeKey(const SDL_KeyboardEvent& event) {
  const Key key = KeyOf(event.keysym.sym);
  const bool isDown = event.type == SDL_KEYDOWN;
  if (key == Key::None) return;
  if (key == Key::Control) m_isControlHeld = isDown;
  // Only presses are kept from the game. Releases still reach it, so that a key held since before
  // the click on the field does not stay down.
  if (isDown && m_typing.IsInGui()) return m_typing.Press(key, m_isControlHeld);
  InputControl::SetKey(key, isDown);
}

Engine::Vector2 WindowInput::MousePosition() const {
  // On a screen 1080 high, 100 from the top becomes 980 from the bottom.
  return {m_mouse.x, static_cast<float>(Engine::Screen::current.height) - m_mouse.y};
}

void WindowInput::MoveMouse(int32_t x, int32_t y) {
  // A finger never leaves the screen, but a mouse that drags is followed beyond the window.
  const Engine::Screen& screen = Engine::Screen::current;
  // With 2 pixels per unit and a width of 1920, an x of 500 becomes 1000, and an x of 1000 is held
  // at 1919.
  const Engine::Vector2 position(
      std::clamp(static_cast<float>(x) * m_pixelsPerUnit, 0.0f, static_cast<float>(screen.width - 1)),
      std::clamp(static_cast<float>(y) * m_pixelsPerUnit, 0.0f, static_cast<float>(screen.height - 1)));
  if (std::exchange(m_mouse, position) == position) return;
  InputControl::MoveMouse(MousePosition());
  if (!m_pressedAt) return;
  InputControl::SetTouch(0, TouchPhase::Moved, MousePosition());
  Engine::GuiControl::Drag(m_mouseBeforeFrame, m_mouse - m_mouseBeforeFrame);
}

void WindowInput::TakeButton(const SDL_MouseButtonEvent& event) {
  const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
  // This comes before the press is recorded, so the way to the button's position is not reported
  // as a drag.
  MoveMouse(event.x, event.y);
  if (event.button == SDL_BUTTON_RIGHT) InputControl::SetButton(1, isDown);
  if (event.button == SDL_BUTTON_MIDDLE) InputControl::SetButton(2, isDown);
  // Drops a second press while one is held, and a release whose press has already ended.
  if (event.button != SDL_BUTTON_LEFT || isDown == m_pressedAt.has_value()) return;

  InputControl::SetTouch(0, isDown ? TouchPhase::Began : TouchPhase::Ended, MousePosition(),
                         std::max<int32_t>(1, event.clicks));
  InputControl::SetButton(0, isDown);
  if (isDown) {
    // Drags are measured from m_mouseBeforeFrame. Moving it to the press leaves out the way the
    // mouse came earlier in this frame.
    m_pressedAt = m_mouseBeforeFrame = m_mouse;
  } else if ((*std::exchange(m_pressedAt, std::nullopt) - m_mouse).Length() < Engine::Pointers::dragDistance) {
    // Gui gets a click only when the release is nearer to the press than dragDistance; otherwise
    // it was a drag.
    m_typing.ClickGui(m_mouse);
  }
}

void WindowInput::TurnWheel(float notches) {
  constexpr float kGuiPixelsPerNotch = 40;
  // The pinch needs fingers 0 and 1, and a held left button is already finger 0, so the wheel then
  // scrolls as usual.
  if (m_isControlHeld && !m_pressedAt) return m_pinch.Turn(MousePosition(), notches);
  InputControl::Scroll(notches);
  Engine::GuiControl::Scroll(m_mouse, {0, -notches * kGuiPixelsPerNotch});
}

// The system counts the clicks of a mouse, but not the taps of fingers.
int32_t WindowInput::CountTap(uint32_t milliseconds, Engine::Vector2 position) {
  constexpr uint32_t kLongestPause = 500;
  constexpr float kReach = 1.0f / 20;  // of the screen's shorter side: fingers are less exact than a mouse
  const auto side = static_cast<float>(std::min(Engine::Screen::current.width, Engine::Screen::current.height));
  // The unsigned difference stays right when the millisecond counter wraps around. On a screen of
  // 1920 by 1080, a tap at most 500 ms after the last and at most 54 pixels from it raises the
  // count from 1 to 2; otherwise the count starts again at 1.
  const bool goesOn = m_lastTap.count > 0 && milliseconds - m_lastTap.milliseconds <= kLongestPause &&
                      (position - m_lastTap.position).Length() <= side * kReach;
  m_lastTap = {milliseconds, position, goesOn ? m_lastTap.count + 1 : 1};
  return m_lastTap.count;
}

void WindowInput::TakeFinger(const SDL_TouchFingerEvent& event) {
  if (event.type == SDL_FINGERDOWN) {
    // When fingers 0 and 1 are down and 0 lifts, the next finger to come down is 0 again.
    int32_t id = 0;  // the lowest free one, as on a phone
    while (std::ranges::any_of(m_fingers, [&](const auto& finger) { return finger.second == id; })) ++id;
    m_fingers.emplace(event.fingerId, id);
  }
  const auto finger = m_fingers.find(event.fingerId);
  // A motion or lift of a finger whose start was not taken has no id here and is dropped.
  if (finger == m_fingers.end()) return;
  const Engine::Screen& screen = Engine::Screen::current;
  // SDL gives fractions of the window from the top left: a y of 0.25 on a height of 1000 becomes
  // 750 from the bottom.
  const Engine::Vector2 position(event.x * static_cast<float>(screen.width),
                                 (1 - event.y) * static_cast<float>(screen.height));
  const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                           : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                        : TouchPhase::Moved;
  const int32_t taps = phase == TouchPhase::Began ? CountTap(event.timestamp, position) : 1;
  InputControl::SetTouch(finger->second, phase, position, taps);
  // The id becomes free only after SetTouch has read it through this iterator.
  if (phase == TouchPhase::Ended) m_fingers.erase(finger);
}

}  // namespace Desktop
