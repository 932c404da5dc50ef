/*
 * Declares what the scene tools expose to the engine's type information and registers them.
 * Members that configure a tool are mostly described as fields, and values it works out while
 * running as state. DescribeSceneTools adds each class described here to the registry, so a new
 * tool needs both a Describe and a line there.
 */
#include "devtools/module.h"

#include "devtools/Describing.h"
#include "devtools/scene/DirectoryUtil.h"
#include "devtools/scene/PlayerController.h"
#include "devtools/scene/SmallTools.h"
#include "devtools/scene/Waypoints.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/canvas/Graphic.h"

using DevTools::DescribeMethods;
using Engine::DescribeFields;
using Engine::DescribeState;
using Engine::TypeInfo;

void DirectoryUtil::Describe(TypeInfo<DirectoryUtil>& type) {
  // Read-only, because OpenDirectory sets the path itself on each call that finds the directory.
  type.State<&DirectoryUtil::shellPath>("shellPath").ReadOnly();
  DescribeMethods<&DirectoryUtil::OpenDirectory>(type);
}

void WaypointCam::Describe(TypeInfo<WaypointCam>& type) {
  // The waypoint list is static, so every instance shows the same one.
  DescribeFields<&WaypointCam::WaypointsColor, &WaypointCam::draw, &WaypointCam::waypoints>(type);
}

void FlyCam::Describe(TypeInfo<FlyCam>& type) {
  DescribeFields<&FlyCam::currentWaypoint, &FlyCam::rotateSpeed, &FlyCam::moveSpeed, &FlyCam::magnitudeMax>(type);
}

void PlayerController::Describe(TypeInfo<PlayerController>& type) {
  using C = PlayerController;
  DescribeFields<&C::xFactor, &C::yFactor, &C::moveTranlateTime, &C::moveEndTranslateTime>(type);
  // These values change through input or at start, unlike the tuning fields above; `instance` is
  // static and shared.
  DescribeState<&C::instance, &C::animator, &C::horizonValue, &C::verticalValue, &C::isPlayPickUp, &C::JoyStickInput,
                &C::hasInput>(type);
  DescribeMethods<&C::GetInstance, &C::HandleInput, &C::OnPickUpEnd, &C::GetFactorX, &C::GetFactorY>(type);
}

void MyTest::Describe(TypeInfo<MyTest>& type) {
  DescribeFields<&MyTest::image, &MyTest::go, &MyTest::Speed>(type);
  DescribeMethods<&MyTest::OnJoystick>(type);
}

void AnimInfoShowUtility::Describe(TypeInfo<AnimInfoShowUtility>& type) {
  using C = AnimInfoShowUtility;
  DescribeFields<&C::statesShow, &C::Paras>(type);
  // OnStart fills these from the animator, whereas the lists above hold the inspector's own lines.
  DescribeState<&C::paraCount, &C::layerCount, &C::cacheAnimator>(type);
  DescribeMethods<&C::GetParas>(type);
}

void GunLook::Describe(TypeInfo<GunLook>& type) {
  DescribeFields<&GunLook::mubiao, &GunLook::speed>(type);
  // OnFrame replaces this reference in every frame, so only the name above selects the target.
  DescribeState<&GunLook::mubiaoobj>(type);
}

void DescribeSceneTools(Engine::ClassRegistry& registry) {
  registry.Add<DirectoryUtil>();
  registry.Add<WaypointCam>();
  registry.Add<FlyCam>();
  registry.Add<PlayerController>();
  registry.Add<MyTest>();
  registry.Add<AnimInfoShowUtility>();
  registry.Add<GunLook>();
}
