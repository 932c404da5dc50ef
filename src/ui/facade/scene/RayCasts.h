#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/Rays.h"
#include "engine/render/Camera.h"
#include "engine/values/Conversion.h"
#include "ui/root/paths/Rows.h"

// Rays of unlimited length from a camera through a point of the screen. Several hits come in no order of distance.

namespace MVUINew {

Engine::Vector3 GetRayCastPoint(Engine::Camera& camera, Engine::Vector2 screenPoint);  // the world's origin for a miss
// The same in the space of the camera's parent, if it has one.
Engine::Vector3 GetRayCastLocalPoint(Engine::Camera& camera, Engine::Vector2 screenPoint);
Engine::Array<Engine::RayHit> GetRaycastHitList(Engine::Camera& camera, Engine::Vector3 screenPoint);
// Returns the facade's buffer of six, of which the first `hits` are new. Read it before the next call.
std::vector<Engine::RayHit>& GetRaycastHitListNonAlloc(Engine::Camera& camera, Engine::Vector3 screenPoint,
                                                       int32_t& hits);
Engine::RayHit GetRayCastHitListVector(Engine::Vector3 origin, Engine::Vector3 direction);

// The local position at which a dragged camera has the ground point of the last touch under the current one. It is the
// present one when a ray misses the ground, and zero for a node without a camera or a TouchCamera.
Engine::Vector3 UpdateSceneCameraPosition(Engine::Node* cameraNode);

}  // namespace MVUINew

namespace MVUI {

using MVUINew::GetRaycastHitList;
using MVUINew::GetRayCastHitListVector;
using MVUINew::GetRayCastLocalPoint;
using MVUINew::GetRayCastPoint;
std::vector<Engine::RayHit>& GetRaycastHitListNonAlloc(Engine::Camera& camera, Engine::Vector3 screenPoint,
                                                       int32_t& hits, int32_t layerMask = -1);
Engine::Vector3 UpdateSceneCameraPosition(Engine::Node* cameraNode);

}  // namespace MVUI
