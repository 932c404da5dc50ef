#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "city/input/PointerStep.h"
#include "engine/device/Input.h"
#include "engine/physics/Rays.h"
#include "ui/root/TouchCamera.h"

// Turns the fingers or the mouse into events on the nodes that a ray from this node's camera hits: presses, clicks,
// drags, hovering, the wheel and pinches. It moves no camera; its owner does that in the events. While a press lasts
// that began on the UI it only ends presses, unless a drag or a zoom is under way. Hovering and the wheel also reach
// what lies behind the UI.
class SceneCamera final : public TouchCamera, public City::PointerEvents {
 public:
  using Pointer = std::shared_ptr<City::MouseOrTouch>;

  // For scripts that keep touches of their own.
  struct Touch {
    int32_t fingerId = 0;
    Engine::TouchPhase phase = Engine::TouchPhase::Began;
    Engine::Vector2 position;
    int32_t tapCount = 0;

    static void Describe(Engine::TypeInfo<Touch>& type);
  };

  static constexpr int32_t kNoTouchId = -100;

  // The engine layers whose nodes get events, with a bit for each; -1 is all.
  int32_t eventReceiverMask = -1;
  bool useMouse = false, useTouch = false;  // chosen by the platform when it is created
  bool allowMultiTouch = true;              // else every finger has the id 1
  // A press of the mouse that moves by more pixels is a drag, and no click unless it comes back.
  float mouseDragThreshold = 4;
  // A drag of the mouse that has gone farther than this is no click, even if it comes back.
  float mouseClickThreshold = 10;
  // A finger that moves by more pixels drags, and doesn't click unless it comes back.
  float touchDragThreshold = 40;
  // A finger that has dragged farther than this doesn't click, even if it comes back.
  float touchClickThreshold = 40;
  // The axis of Engine.Input that is the wheel.
  std::string scrollAxisName = "Mouse ScrollWheel";
  // Gets the events when the ray hits nothing. Unless it is set before the camera starts, it is the older kit's root
  // above the camera or, without one, the node's parent; a node without a parent takes itself.
  Engine::Ref<Engine::Node> fallThrough;

  // Raised when the screen or window has another size.
  Engine::Listeners<> onScreenResize;
  // Raised with the distance in pixels when the mouse moves.
  Engine::Listeners<Engine::Vector2> onMouseMove;
  // Raised with the node under the pointer and the notches by which the wheel was turned.
  Engine::Listeners<Engine::Node*, float> onScroll;
  // Raised when a pinch or a turn of the wheel begins, with nil and the point of the screen.
  Engine::Listeners<Engine::Node*, Engine::Vector2> onScaleStart;
  // Raised with the node that the first finger has pressed and the pixels by which the fingers have moved apart.
  Engine::Listeners<Engine::Node*, float> onScale;
  // Raised with nil when a pinch ends. The wheel has no such end.
  NodeEvent onScaleEnd;
  Engine::Listeners<Engine::Node*, Engine::Key> onKey;  // only scripts raise it
  // Two fingers are pinching, or the wheel is being turned.
  bool isZooming = false;

  // The last hit.
  Engine::RayHit lastHit;
  // The point in the world where the last ray hit something.
  Engine::Vector3 lastWorldPosition;
  // The node under the pointer.
  Engine::Ref<Engine::Node> hoveredObject;

  // The camera whose events are being raised.
  static inline Engine::Ref<Engine::Camera> currentCamera;
  // Whether the present event comes from the mouse, a finger or a controller.
  City::ControlScheme currentScheme = City::ControlScheme::Controller;
  int32_t currentTouchID = kNoTouchId;  // a finger's id, or -1 - button
  // The key of the present event.
  Engine::Key currentKey = Engine::Key::None;
  // The finger or mouse button of the present event.
  Pointer currentTouch;

  SceneCamera();

  // The camera on the node.
  Engine::Camera* cachedCamera();
  // The ray from the camera through the present event's point.
  Engine::Ray currentRay() const;
  // Casts a ray from the camera through a point of the screen. What it hits is then in `lastHit`.
  bool Raycast(Engine::Vector3 screenPoint);
  // Whether a finger or mouse button holds the node.
  bool IsPressed(const Engine::Node* node) const;

  Pointer GetMouse(int32_t button) const;  // throws RangeError beyond 0 to 2
  Pointer GetTouch(int32_t id);            // a new one for an unknown finger
  // Forgets a finger.
  void RemoveTouch(int32_t id);

  // Handles the fingers of this frame. The camera does so itself.
  void ProcessTouches();
  // Handles the mouse in this frame. The camera does so itself.
  void ProcessMouse();
  void ProcessTouch(bool isPressed, bool isReleased);  // of currentTouch

  int32_t GetActiveHeight() const { return mActiveHeight; }  // of the older kit's root above it, else 0
  float GetCameraSize() const { return mCamSize; }           // only kept for the scripts
  // Keeps a number of the scripts' own.
  void SetCameraSize(float size) { mCamSize = size; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

  static void Describe(Engine::TypeInfo<SceneCamera>& type);

 private:
  struct Finger {
    int32_t id;
    Pointer pointer;
  };

  Engine::Node* NodeUnder(Engine::Vector2 screenPoint);
  void Select(const Pointer& pointer, int32_t id);
  void KeepPressedCamera(City::MouseOrTouch& pointer, bool isPressed);
  void LetReleasedPointersGo();
  void LetLiftedFingersGo();
  void LetReleasedButtonsGo();
  void LetGo(const Pointer& pointer, int32_t id);
  int32_t IdOf(const Engine::Touch& touch) const { return allowMultiTouch ? touch.id : 1; }
  void ProcessFinger(const Engine::Touch& touch);
  void ProcessPinch();
  void FollowMouse(bool isBusy);
  void ProcessButton(int32_t button);
  void ProcessWheel();

  std::array<Pointer, 3> mMouse;
  Pointer controller;
  std::vector<Finger> m_fingers;
  int32_t mWidth = 0, mHeight = 0, mActiveHeight = 0;
  Engine::Ref<Engine::Camera> mCam;
  float mNextRaycast = 0;
  float mCamSize = 1;
};
