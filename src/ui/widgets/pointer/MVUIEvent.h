#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// Turns a tap or a long press on its node into a message for the plugin of the window or scene around it:
// "Chat:action_close_btn", "Chat:action_press_close_btn". Native windows get it on the bus, script windows through the
// two callbacks that the scripts install for all nodes. Other widgets hook the callbacks of the single node.
//
// One finger holds the node; others that touch it meanwhile can only tap. The hold ends when that finger goes up, also
// while the node is hidden. One that is hidden and shown again meanwhile, as the rows of a list are at each refresh, is
// still held.
class MVUIEvent final : public Engine::Component,
                        public Engine::PointerDownHandler,
                        public Engine::PointerUpHandler,
                        public Engine::PointerClickHandler {
 public:
  using NodeCallback = Engine::Callback<void(Engine::Node*)>;
  using ClickFunction =
      Engine::Callback<void(std::string key, Engine::Node*, float clickDelay, std::string clickSound)>;
  using PressFunction = Engine::Callback<void(std::string key, Engine::Node*, bool pressed)>;

  static void Describe(Engine::TypeInfo<MVUIEvent>& type);

  static MVUIEvent& Bind(Engine::Node& node);  // the node's, which is added when missing
  // The function that hears of every tap on a node of a script's window or of a scene: called with (key, node,
  // clickDelay, clickSound), where the key is "Bag:action_" and the node's name without bracketed numbers such as
  // "[3]". On and below a UIMsgPlugin it hears of all taps, and the numbers stay. There is one for all nodes.
  static void SetClickCallback(ClickFunction callback);
  // The function that hears when a node of a script's window is held: called with (key, node, pressed), where the key
  // is "Bag:action_press_" and the name as for SetClickCallback. `pressed` is false when a finger touches the node, and
  // true once it has stayed for `timePressDuration`. There is one for all nodes.
  static void SetPressCallback(PressFunction callback);
  // Whether a finger is on the screen now.
  static bool IsTouchScreen();
  // Of the finger that holds the node, as others may be elsewhere on the screen; else of the last touch.
  static Engine::Vector3 FingerOn(const Engine::Node& node);
  // Whether a finger holds a node in this one, also when a scroll view has taken its drag (`compatibleScrollParent`).
  static bool IsHoldIn(const Engine::Node& node);
  // Where the last touch was, in pixels; zero without one, also for the mouse.
  static Engine::Vector3 GetCurrentPosition();

  // Called with the node at each tap on it, before the window's plugin hears of it.
  NodeCallback onClick;
  // Called with the node when a finger touches it.
  NodeCallback onDown;
  // Called with the node when the finger goes up, and once more when a tap has found its plugin.
  NodeCallback onUp;
  NodeCallback onRelease;  // once for each press, after onUp
  // Called with the node and the distance in pixels while the finger that holds it moves, also beyond its edge.
  Engine::Callback<void(Engine::Node*, Engine::Vector2 delta)> onDrag;
  // A value of your own for the node; the program never reads it.
  Engine::Value param;

  // A finger that has moved further than `m_ignoreClickDistance` doesn't tap.
  bool m_bIgnoreClickIfDrag = false;
  float m_ignoreClickDistance = 100;  // in squared pixels
  // Handed to the function of SetClickCallback, for the seconds in which the scripts ignore another tap.
  float clickDelay = 0;
  // Handed to the function of SetClickCallback, for the sound that the scripts play.
  std::string clickSound;
  // After so many seconds a touch counts as held.
  float timePressDuration = 0.1f;
  // The hold ends when the finger leaves the screen, and not with the pointer-up that a scroll view sends when it takes
  // the drag.
  bool compatibleScrollParent = false;

  // The node gets something else to show while a finger is on it, which it no longer hears of.
  void EndHold();

  void HandleClick();
  void HandlePress(bool pressed);

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnPointerClick(Engine::PointerEvent&) override { PointerClick(); }
  // From the older widget kit.
  void OnClick();
  void OnPress(bool pressed);
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void PointerDown() { BeginHold(std::nullopt); }
  void BeginHold(std::optional<int32_t> finger);
  void PointerUp();
  void PointerClick();
  void Release();
  bool IsHeld() const;
  Engine::Vector3 HoldPosition() const;
  Engine::Routine WaitForRelease();

  bool m_bDown = false;
  std::optional<int32_t> m_finger;  // the pointer that holds the node; none when a script has sent the pointer-down
  bool m_longPressTriggered = false;
  double m_timePressStarted = 0;
  Engine::Vector3 m_downPos, m_upPos, m_touchPos;
};
