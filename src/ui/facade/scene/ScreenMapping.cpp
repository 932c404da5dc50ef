/*
 * Projects world points to the screen with one camera and back into the world with another, so
 * that things seen by two cameras lie over each other. CarryPoint does this for single points. For
 * areas, FlatScreenBox or SolidScreenBox measures the target as a ScreenBox, and CoverScreenBox
 * lays the other node over it. The MVUINew and MVUI functions share these helpers and differ in
 * how they measure, report null nodes and size the avatar's line.
 */
#include "ui/facade/scene/ScreenMapping.h"

#include <cmath>

#include "core/scene/NodeSearch.h"
#include "engine/device/Log.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitWidget.h"
#include "engine/physics/Collider.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/pictures/SetImg.h"

using Engine::Bounds;
using Engine::Camera;
using Engine::Node;
using Engine::Ref;
using Engine::Vector3;

namespace {

constexpr int32_t kLineHeight = 4;

// The screen point is passed on with its z, so the depth seen by `from` also enters the result.
// Callers that need a fixed depth overwrite it with PlaceAtDepth.
Vector3 CarryPoint(Vector3 world, const Camera& from, const Camera& to) {
  return to.ScreenToWorld(from.WorldToScreen(world));
}

void PlaceAtDepth(Node& node, Vector3 world, float z) {
  node.SetPosition({world.x, world.y, z});
}

// Two opposite corners, as screen points.
struct ScreenBox {
  Vector3 low, high;
};

// `low` comes from the box's minimum in the world and may lie right of or above `high` on the
// screen, if the camera is turned. CoverScreenBox therefore takes absolute differences.
ScreenBox FlatScreenBox(const Camera& camera, const Bounds& box) {
  return {camera.WorldToScreen(box.Min()), camera.WorldToScreen(box.Max())};
}

// The kind of collider decides before its place in the subtree: a box wins over a capsule, and a
// capsule over a mesh. Without any of them the result is a default Bounds.
Bounds FirstColliderBox(const Node& node) {
  const Engine::Collider* collider = node.GetBelow<Engine::BoxCollider>();
  if (!collider) collider = node.GetBelow<Engine::CapsuleCollider>();
  if (!collider) collider = node.GetBelow<Engine::MeshCollider>();
  return collider ? collider->WorldBounds() : Bounds();
}

// In perspective any corner of a collider may be the outermost, so the box grows around all eight, from `leastSize`.
ScreenBox SolidScreenBox(const Camera& camera, Node& node, float leastSize) {
  // Kit widgets take precedence, so colliders are only looked at on nodes without them.
  if (Engine::KitBounds::HasWidgets(node)) return FlatScreenBox(camera, Engine::KitBounds::InWorld(node));
  const Bounds box = FirstColliderBox(node);
  if (camera.isOrthographic) return FlatScreenBox(camera, box);
  // Bounds take half sizes. A `leastSize` of 1 starts with a box one pixel wide around the centre,
  // so even a tiny or distant target covers that much; 0 starts with a bare point.
  Bounds seen = {camera.WorldToScreen(box.centre), Vector3::One * (leastSize / 2)};
  for (int corner = 0; corner < 8; ++corner) {
    // The three bits of `corner` choose the signs of x, y and z. Corner 5, binary 101, gives (1,
    // -1, 1).
    const Vector3 signs(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    seen.Include(camera.WorldToScreen(box.centre + Vector3::Scale(box.extents, signs)));
  }
  return {seen.Min(), seen.Max()};
}

Bounds CoverScreenBox(const ScreenBox& box, const Camera& camera, Node& node, Engine::Vector2 offset) {
  const auto inParent = [&](Vector3 screenPoint) {
    const Vector3 world = camera.ScreenToWorld(screenPoint);
    return node.Parent() ? node.Parent()->ToLocal(world) : world;
  };
  const Vector3 low = inParent(box.low), high = inParent(box.high);
  // Corners at (2, 1) and (6, 4) in the parent's space give the centre (4, 2.5) and a size of 4 by
  // 3. The node keeps its own z.
  const Vector3 centre = {(low.x + high.x) / 2, (low.y + high.y) / 2, node.LocalPosition().z};
  // The offset moves the node alone; the returned bounds stay centred on the target's area.
  node.SetLocalPosition(centre + offset);
  return {centre, Vector3(std::abs(high.x - low.x), std::abs(high.y - low.y), centre.z) / 2};
}

void PlaceOverRoot(const std::vector<Ref<Node>>& nodes, const std::vector<Vector3>& offsets, const Node& root,
                   const Camera& sceneCamera, const Camera& uiCamera, Node& uiFollower, Node* panelFollower) {
  // Checked before anything moves, so an error leaves all nodes and followers where they were.
  if (offsets.size() < nodes.size())
    throw Engine::ArgumentError("UpdateObjectsScreenPos needs an offset for each node.");
  const Vector3 place = root.Position(), screenPoint = sceneCamera.WorldToScreen(place);
  for (size_t index = 0; index < nodes.size(); ++index) {
    // A null node is skipped along with its offset, so the later pairs still match. With the root
    // at (400, 300) on the screen, an offset of (0, 50, 0) puts the node over (400, 350).
    if (nodes[index]) PlaceAtDepth(*nodes[index], uiCamera.ScreenToWorld(screenPoint + offsets[index]), 0);
  }
  // The followers get the root's world position itself, not one carried into the UI camera's view.
  uiFollower.SetPosition(place);
  if (panelFollower) panelFollower->SetPosition(place);
}

// Returns the line's length.
int32_t PlaceAvatar(const Node& unit, Vector3 targetPosition, Node& avatar, Node& line, const Camera& sceneCamera,
                    const Camera& uiCamera) {
  constexpr float kStep = 0.1f;
  const Vector3 centre = unit.Position();
  // The direction is normalized, so the distance to the target doesn't matter. A unit at (5, 0, 0)
  // with its target at (2, 0, 0) has its avatar over (5.1, 0, 0).
  const Vector3 beside = CarryPoint(centre + (centre - targetPosition).Normalized() * kStep, sceneCamera, uiCamera);
  PlaceAtDepth(avatar, beside, 0);
  PlaceAtDepth(line, (beside + CarryPoint(centre, sceneCamera, uiCamera)) / 2, 0);
  // The line now stands midway between unit and avatar. With its parent over the unit, its local
  // position is half the way to the avatar, which gives both angle and length. It must be read
  // after the line is placed.
  const Vector3 half = line.LocalPosition();
  const float angle = Vector3::Angle(half, Vector3::Right);
  // Angle gives 0 to 180 without a sign, so directions below the horizontal are mirrored. A half
  // of (3, -4, 0) has an angle of about 53.1, so the line turns to 306.9, and its length is 10.
  line.SetEuler({0, 0, half.y < 0 ? 360 - angle : angle});
  return Engine::ToInteger(2 * half.Length());
}

}  // namespace

Vector3 MVUINew::SetEqualScreenPosition(Camera& targetCamera, Node& target, Camera& sourceCamera, Node& source) {
  source.SetPosition(CarryPoint(target.Position(), targetCamera, sourceCamera));
  return source.Position();
}

Bounds MVUINew::SetEqualScreenView(Camera& targetCamera, Node& target, Camera& sourceCamera, Node& source,
                                   Engine::Vector2 offset, float& width, float& height) {
  // Nodes with a rectangle are measured by MVUIUtils, all others by their widgets or collider.
  const ScreenBox box = target.Rect() ? FlatScreenBox(targetCamera, MVUIUtils::CalculateAbsoluteBounds(&target))
                                      : SolidScreenBox(targetCamera, target, 1);
  // Width and height are in units of the source's parent space, not in pixels.
  const Bounds covered = CoverScreenBox(box, sourceCamera, source, offset);
  width = covered.Size().x;
  height = covered.Size().y;
  return covered;
}

Bounds MVUI::SetEqualScreenView(Camera& targetCamera, Node& target, Camera& sourceCamera, Node& source,
                                Engine::Vector2 offset) {
  return CoverScreenBox(SolidScreenBox(targetCamera, target, 0), sourceCamera, source, offset);
}

void MVUINew::UIFollowTarget(Node& uiNode, Node& target, float z, Camera& uiCamera, Camera& sceneCamera) {
  PlaceAtDepth(uiNode, CarryPoint(target.Position(), sceneCamera, uiCamera), z);
}

void MVUINew::UIFollowTarget(Node& uiNode, Node& target, Node& zNode, Camera& uiCamera, Camera& sceneCamera) {
  UIFollowTarget(uiNode, target, zNode.Position().z, uiCamera, sceneCamera);
}

void MVUINew::UpdateObjectsScreenPos(const std::vector<Ref<Node>>& nodes, const std::vector<Vector3>& offsets,
                                     Node* root, Camera& sceneCamera, Camera& uiCamera, Node* uiFollower,
                                     Node* panelFollower) {
  // A null panelFollower is only named in the message. It is optional and doesn't stop the update
  // by itself.
  if (IsTransNull(root) || IsTransNull(uiFollower)) {
    return Engine::Log::Error(Engine::Format("Error!!!, Trans is Null: {0}, {1}, {2}, {3}", IsTransNull(root),
                                             IsTransNull(uiFollower), IsTransNull(panelFollower), nodes.size()));
  }
  PlaceOverRoot(nodes, offsets, *root, sceneCamera, uiCamera, *uiFollower, panelFollower);
}

void MVUI::UpdateObjectsScreenPos(const std::vector<Ref<Node>>& nodes, const std::vector<Vector3>& offsets, Node* root,
                                  Camera& sceneCamera, Camera& uiCamera, Node* uiFollower, Node* panelFollower) {
  if (!root || !uiFollower) return ReportError("UpdateObjectsScreenPos trans null");
  PlaceOverRoot(nodes, offsets, *root, sceneCamera, uiCamera, *uiFollower, panelFollower);
}

void MVUINew::UpdateBattleAvatarPosition(Node& unit, Vector3 targetPosition, Node& avatar, Node& line,
                                         Camera& sceneCamera, Camera& uiCamera) {
  // PlaceAvatar runs as an argument, so the line is placed and turned before it gets its size.
  Widgets::SetImgSize(line, PlaceAvatar(unit, targetPosition, avatar, line, sceneCamera, uiCamera), kLineHeight);
}

void MVUI::UpdateBattleAvatarPosition(Node& unit, Vector3 targetPosition, Node& avatar, Node& line, Camera& sceneCamera,
                                      Camera& uiCamera) {
  const int32_t length = PlaceAvatar(unit, targetPosition, avatar, line, sceneCamera, uiCamera);
  // Without a kit widget the line is still placed and turned, but keeps its size.
  if (auto* widget = line.Get<Engine::KitWidget>()) widget->SetSize(length, kLineHeight);
}

void MVUINew::SetWorldMarchRoadUITransFollowPos(float x, float y, float z, float offsetX, float offsetY, float offsetZ,
                                                float scale, Node* node) {
  if (!node) return;
  node->SetPosition({x, y, z});
  // The local position is read after the world position is set, so the offset adds to the new
  // place along the parent's axes. An offset of (0, 10, 0) with a scale of 0.5 moves the node by 5
  // along the parent's y.
  node->SetLocalPosition(node->LocalPosition() + Vector3(offsetX, offsetY, offsetZ) * scale);
}
