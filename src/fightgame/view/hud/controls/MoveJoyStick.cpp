/*
 * Turns one finger's touch into a knob position, offsets and an angle. A press fixes the start
 * point, drags are measured from there, and a release brings the stick back to rest; the callback
 * hears of all three and reads the values from the stick. m_pointer says whose finger counts,
 * m_isPressed whether it still moves the knob, so ReleasePress can end the movement before the
 * finger lifts.
 */
#include "fightgame/view/hud/controls/MoveJoyStick.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/scene/TemplateParts.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/views/Placement.h"

namespace MavoGame {
namespace {

constexpr float kDeadZone = 6;
constexpr float kPressedKnobScale = 0.6f;

Engine::Vector2 PixelsToUiUnits(Engine::Vector2 pixels) {
  return {pixels.x * GUIMgr::GetWidthScale(), pixels.y * GUIMgr::GetHeightScale()};
}

// Scripts know these roundings: exactly left is -91.
int32_t StickAngle(Engine::Vector2 offset) {
  // With x before y, atan2 measures clockwise from up: (0, 1) gives 0 and (1, 0) gives 90. As a
  // float, exactly left lies a hair beyond -90, which floor turns into -91. A zero offset gives 0,
  // the same as straight up.
  const auto radians = static_cast<float>(std::atan2(double{offset.x}, double{offset.y}));
  return Engine::ToInteger(std::floor(double{radians * 180.0f} / std::numbers::pi));
}

}  // namespace

void MoveJoyStick::OnStart() {
  JoyStick = GetNode().Find("JoyStick");
  JoyCore = FindPart(JoyStick, "Core");
  ReleasePress();
}

// A hidden stick gets no release, and would come back pushed.
void MoveJoyStick::OnDisabled() {
  m_pointer = {};
  ScaleKnob(1);
  ReleasePress();
}

void MoveJoyStick::OnPointerDown(Engine::PointerEvent& eventData) {
  const Engine::Vector2 press = PixelsToUiUnits(eventData.position);
  // The position is checked first, so that an unusable press doesn't claim the pointer.
  if (!IsFinite(press) || !m_pointer.Take(eventData.pointerId)) return;
  // With the limits at (300, 300), a press at (120, 500) starts from (300, 500).
  m_startPos = {std::max(m_maxMinStartPos.x, press.x), std::max(m_maxMinStartPos.y, press.y)};
  m_isPressed = true;
  if (isDynamicPos) PlacePart(JoyStick, m_startPos);
  ScaleKnob(kPressedKnobScale);
  Hud::Tell(OnJoySticjEvent, eJoyStickEvent::Down, this);
  ResetData();
}

void MoveJoyStick::OnDrag(Engine::PointerEvent& eventData) {
  const Engine::Vector2 offset = PixelsToUiUnits(eventData.position) - m_startPos;
  // The pointer alone isn't enough: after ReleasePress it is still followed, but must not move the
  // knob.
  if (!m_isPressed || !IsFinite(offset) || !m_pointer.Is(eventData.pointerId)) return;
  m_curFrameDelta = PixelsToUiUnits(eventData.delta);
  // The dead zone is a square: (5, 5) becomes zero, while (5, 7) counts in full, with nothing
  // taken off.
  m_delta = std::abs(offset.x) < kDeadZone && std::abs(offset.y) < kDeadZone ? Engine::Vector2() : offset;
  SetJoyCorePosition(m_delta);
  Hud::Tell(OnJoySticjEvent, eJoyStickEvent::Drag, this);
}

void MoveJoyStick::OnPointerUp(Engine::PointerEvent& eventData) {
  if (!m_pointer.Release(eventData.pointerId)) return;
  // Told before the reset, so the callback can still read the last offsets.
  Hud::Tell(OnJoySticjEvent, eJoyStickEvent::Up, this);
  ScaleKnob(1);
  ReleasePress();
}

void MoveJoyStick::SetJoyCorePosition(Engine::Vector2 offset) {
  if (!IsFinite(offset)) return;
  m_angle = StickAngle(offset);
  const float length = offset.Length();
  // With a radius of 150, an offset of (300, 0) puts the knob at (150, 0) and gives (1, 0) below.
  // m_delta keeps the full 300.
  const Engine::Vector2 knob = length > m_moveRadius && length > 0 ? offset * (m_moveRadius / length) : offset;
  PlacePart(JoyCore, knob);
  m_OffsetNormalize = m_moveRadius > 0 ? knob / m_moveRadius : Engine::Vector2();
}

void MoveJoyStick::ResetPosition() {
  PlacePart(JoyStick, m_maxMinStartPos);
  PlacePart(JoyCore, {});
}

void MoveJoyStick::ResetData() {
  m_OffsetNormalize = m_delta = m_curFrameDelta = {};
}

void MoveJoyStick::ReleasePress() {
  m_isPressed = false;
  ResetPosition();
  ResetData();
}

void MoveJoyStick::ScaleKnob(float scale) {
  if (m_touchScale) Hud::SetScale(JoyCore, scale);
}

}  // namespace MavoGame
