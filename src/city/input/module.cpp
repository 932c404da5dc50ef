/*
 * Describes the scene camera, its touches and its pointer records to the engine's type registry,
 * under the names that scripts use. Each Describe fills the TypeInfo of one type with its fields,
 * computed properties and methods, and DescribeCityInput adds the three classes to the registry.
 * The members of PointerEvents are listed as the camera's own.
 */
#include "city/module.h"

#include "city/input/SceneCamera.h"
#include "engine/device/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/StateFields.h"

using Engine::DescribeFields;
using Engine::DescribeState;
using Engine::TypeInfo;

// The enum lives in the namespace City, but its registered name puts it inside SceneCamera, as
// with the other types from PointerStep.h.
void City::Describe(Engine::EnumDescription<ControlScheme>& type) {
  type.Named("SceneCamera.ControlScheme");
}

void City::Describe(Engine::EnumDescription<ClickNotification>& type) {
  type.Named("SceneCamera.ClickNotification");
}

void City::MouseOrTouch::Describe(TypeInfo<MouseOrTouch>& type) {
  using P = MouseOrTouch;
  type.Named("SceneCamera.MouseOrTouch").Constructor<>();
  // framesHeld isn't in this list, so a new field of the struct has to be added here by hand to be
  // described.
  DescribeState<&P::pos, &P::lastPos, &P::delta, &P::totalDelta, &P::pressedCam, &P::last, &P::current, &P::pressed,
                &P::dragged, &P::pressTime, &P::clickTime, &P::clickNotification, &P::touchBegan, &P::pressStarted,
                &P::dragStarted>(type);
  // Despite its name this is the time since the press, worked out at each reading: pressed at 10 s
  // and read at 12.5 s, it gives 2.5.
  type.ExtensionProperty<[](const P& pointer) { return Engine::Clock::RealTime() - pointer.pressTime; }>("deltaTime");
}

void SceneCamera::Touch::Describe(TypeInfo<Touch>& type) {
  DescribeFields<&Touch::fingerId, &Touch::phase, &Touch::position, &Touch::tapCount>(type.Constructor<>());
}

void SceneCamera::Describe(TypeInfo<SceneCamera>& type) {
  using C = SceneCamera;
  // PointerEvents isn't named as a base, so its events and state have to appear in the lists
  // below. onClick and onPress belong to TouchCamera and are left out here.
  type.Base<TouchCamera>();
  DescribeFields<&C::eventReceiverMask, &C::allowMultiTouch, &C::mouseDragThreshold, &C::mouseClickThreshold,
                 &C::touchDragThreshold, &C::touchClickThreshold, &C::scrollAxisName, &C::fallThrough>(type);
  DescribeState<&C::onScreenResize, &C::onDoubleClick, &C::onHover, &C::onScroll, &C::onDrag, &C::onDragStart,
                &C::onDragEnd, &C::onDragOver, &C::onDragOut, &C::onDrop, &C::onKey, &C::onMouseMove, &C::onScale,
                &C::onScaleStart, &C::onScaleEnd, &C::onAllClick, &C::onAllDragStart, &C::onAllDragEnd>(type);
  DescribeState<&C::useMouse, &C::useTouch, &C::lastWorldPosition, &C::lastHit, &C::currentCamera, &C::currentScheme,
                &C::currentTouchID, &C::currentKey, &C::currentTouch, &C::mHover, &C::controller, &C::mWidth,
                &C::mHeight, &C::mActiveHeight, &C::mCam, &C::mNextRaycast, &C::mCamSize, &C::isDragging, &C::isZooming,
                &C::hoveredObject>(type);

  type.Property<&C::cachedCamera>("cachedCamera")
      .Property<&C::currentRay>("currentRay")
      .ExtensionProperty<[](const C& camera) {
        // The array is a new one at each reading, but it shares the button records: a change to a
        // record reaches the camera, a replaced entry doesn't.
        return Engine::Array<Pointer>(camera.mMouse.begin(), camera.mMouse.end());
      }>("mMouse")
      .ExtensionProperty<[](const C& camera) {
        std::vector<Pointer> pointers;
        for (const Finger& finger : camera.m_fingers) pointers.push_back(finger.pointer);
        return pointers;
      }>("activeTouches")
      .ExtensionProperty<[](const C& camera) {
        std::vector<int32_t> ids;
        // Both lists follow the order of m_fingers, so an id and the pointer at the same index of
        // activeTouches belong together until a finger is added or removed.
        for (const Finger& finger : camera.m_fingers) ids.push_back(finger.id);
        return ids;
      }>("mTouchIDs");

  // ProcessTouch works on currentTouch and does nothing while that is null.
  type.Method<&C::IsPressed>("IsPressed")
      .Method<&C::Raycast>("Raycast")
      .Method<&C::GetMouse>("GetMouse")
      .Method<&C::GetTouch>("GetTouch")
      .Method<&C::RemoveTouch>("RemoveTouch")
      .Method<&C::ProcessMouse>("ProcessMouse")
      .Method<&C::ProcessTouches>("ProcessTouches")
      .Method<&C::ProcessTouch>("ProcessTouch")
      .Method<&C::GetActiveHeight>("GetActiveHeight")
      .Method<&C::GetCameraSize>("GetCameraSize")
      .Method<&C::SetCameraSize>("SetCameraSize");
}

void DescribeCityInput(Engine::ClassRegistry& registry) {
  registry.Add<SceneCamera>();
  registry.Add<SceneCamera::Touch>();
  registry.Add<City::MouseOrTouch>();
}
