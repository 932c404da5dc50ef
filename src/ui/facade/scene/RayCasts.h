#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/Rays.h"
#include "engine/render/Camera.h"
#include "engine/values/Conversion.h"
#include "ui/root/paths/Rows.h"

// Rays of unlimited length from a camera through a point of the screen. Several hits come in no order of distance.

namespace MVUINew {

// Where the first collider lies under a point of the screen, in the world, and (0, 0, 0) when there is none. Screen
// points are in pixels from the lower left corner.
Engine::Vector3 GetRayCastPoint(Engine::Camera& camera, Engine::Vector2 screenPoint);
// GetRayCastPoint in the space of the camera's parent.
Engine::Vector3 GetRayCastLocalPoint(Engine::Camera& camera, Engine::Vector2 screenPoint);
// All colliders under a point of the screen, in no order of distance.
Engine::Array<Engine::RayHit> GetRaycastHitList(Engine::Camera& camera, Engine::Vector3 screenPoint);
// Up to six colliders under a point of the screen, in no order of distance, in a list that the next call writes anew;
// then how many of its entries count.
std::vector<Engine::RayHit>& GetRaycastHitListNonAlloc(Engine::Camera& camera, Engine::Vector3 screenPoint,
                                                       int32_t& hits);
// The first collider that a ray from `origin` in a direction meets. Its `collider` is nil for a miss.
Engine::RayHit GetRayCastHitListVector(Engine::Vector3 origin, Engine::Vector3 direction);

// Where a dragged camera has to stand so that the ground stays under the finger, as a local position. The node needs a
// camera and a TouchCamera, or it gives (0, 0, 0).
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
