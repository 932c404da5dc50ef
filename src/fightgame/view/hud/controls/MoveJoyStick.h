#pragma once

#include <cstdint>
#include <utility>

#include "engine/pointer/FollowedPointer.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

// What the player has done to a stick.
enum class eJoyStickEvent { None, Up, Down, Drag };

// An on-screen stick. Its node is the touch area, the child "JoyStick" the base and that one's child "Core" the knob.
// It turns a press into offsets and an angle, which its callback reads, and knows nothing of heroes or commands.
//
// Offsets are in UI units, and are measured from the start point, wherever the base is drawn. That is where the press
// began, but on no axis below m_maxMinStartPos.
class MoveJoyStick final : public Engine::Component,
                           public Engine::PointerDownHandler,
                           public Engine::PointerUpHandler,
                           public Engine::DragHandler {
 public:
  using Handler = Engine::Callback<void(eJoyStickEvent, MoveJoyStick*)>;

  // Calls the function for each press, drag and release, in place of the earlier one.
  void SetJoyStickEvent(Handler controlEvent) { OnJoySticjEvent = std::move(controlEvent); }
  // How far the finger is from the start point; (0, 0) close to that.
  Engine::Vector2 GetOffset() const { return m_delta; }
  // Where the knob is: (1, 0) is at the right edge, (0, 1) at the upper one.
  Engine::Vector2 GetOffsetNormalize() const { return m_OffsetNormalize; }
  // How far the finger has moved last.
  Engine::Vector2 GetCurFrameOffset() const { return m_curFrameDelta; }
  // Where the knob points, in whole degrees clockwise from up: 90 is right, -91 left.
  int32_t GetMoveAngle() const { return m_angle; }

  // Moves the knob, but not beyond its edge, and takes direction and angle from it.
  void SetJoyCorePosition(Engine::Vector2 offset);
  // Puts base and knob back to their places.
  void ResetPosition();
  // Sets the offsets to 0. The angle stays.
  void ResetData();
  // Puts the stick back to rest, without an event. A finger that is still on it moves it no more; the event for its
  // release comes.
  void ReleasePress();

  void OnStart() override;
  void OnDisabled() override;
  void OnPointerDown(Engine::PointerEvent& eventData) override;
  void OnDrag(Engine::PointerEvent& eventData) override;
  void OnPointerUp(Engine::PointerEvent& eventData) override;
  static void Describe(Engine::TypeInfo<MoveJoyStick>& type);

  bool isDynamicPos = false;                   // the base jumps to the start point
  Engine::Vector2 m_maxMinStartPos{300, 300};  // the base's rest position, and the lowest start point on each axis
  float m_moveRadius = 150;                    // how far the knob goes
  Engine::Vector2 m_originalPos;               // for the scripts
  bool m_touchScale = false;                   // the knob shrinks while it is pressed

  Engine::Vector2 m_delta;            // from the start point to the finger; zero inside the dead zone
  Engine::Vector2 m_curFrameDelta;    // the finger's last step
  Engine::Vector2 m_OffsetNormalize;  // the knob's position over the radius
  Engine::Vector2 m_startPos;
  int32_t m_angle = 0;  // degrees clockwise from up, rounded down
  Engine::Ref<Engine::Node> JoyStick, JoyCore;
  Handler OnJoySticjEvent;

 private:
  void ScaleKnob(float scale);

  Engine::FollowedPointer m_pointer;
  bool m_isPressed = false;
};

}  // namespace MavoGame
