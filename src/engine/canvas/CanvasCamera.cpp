// How a canvas follows its camera.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/CanvasScaler.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {
namespace {

// Sets only what differs, or the whole canvas would count as moved in each frame.
void PutAt(Node& node, Vector3 position, const Quaternion& rotation) {
  // Position and rotation are compared and set separately, by exact value, so a canvas that only
  // turns doesn't have its position set again.
  const Vector3 before = node.Position();
  const bool isThere = before.x == position.x && before.y == position.y && before.z == position.z;
  if (!isThere) node.SetPosition(position);
  if (node.Rotation() != rotation) node.SetRotation(rotation);
}

// Gives the node the world scale asked for by dividing it by the parent's scale on each axis: for
// a scale of 2 below a parent at 0.5 the local scale becomes 4. An axis that the parent has
// flattened to 0 gets 0, as no local scale could make up for it and the division would give
// infinity.
void ScaleTo(Node& node, float scale) {
  const Vector3 above = node.Parent() ? node.Parent()->Scale() : Vector3(1, 1, 1);
  const auto along = [&](float axis) { return axis == 0 ? 0 : scale / axis; };
  const Vector3 wanted(along(above.x), along(above.y), along(above.z)), now = node.LocalScale();
  if (wanted.x != now.x || wanted.y != now.y || wanted.z != now.z) node.SetLocalScale(wanted);
}

}  // namespace

void Canvas::SetMode(CanvasMode mode) {
  m_mode = mode;
  FollowCamera();
}

// An outermost canvas in front of a camera that has none answers null, which stands for the
// overlay. The main camera steps in only for one in the world.
Camera* Canvas::GetCamera() const {
  const Canvas& root = Root();
  if (root.m_camera || root.m_mode == CanvasMode::BeforeCamera) return root.m_camera;
  return Camera::Main();
}
void Canvas::SetCamera(Camera* camera) {
  m_camera = camera;
  FollowCamera();
}

void Canvas::SetPlaneDistance(float distance) {
  m_planeDistance = distance;
  FollowCamera();
}

float Canvas::ScaleFactor() const {
  return static_cast<float>(Root().m_scaleFactor);
}
float Canvas::ScaleAt(const Node& node) {
  for (const Node* at = &node; at; at = at->Parent()) {
    // PartOf rather than EnabledPartOf, so that a canvas that is switched off still tells its
    // factor.
    if (const Canvas* canvas = PartOf(*at, &CanvasParts::canvas)) return canvas->ScaleFactor();
  }
  return 1;
}
void Canvas::SetScaleFactor(float factor) {
  // Zero, negative and NaN factors are ignored. In front of a camera, an enabled CanvasScaler
  // beside the canvas replaces the factor again in the call below.
  if (factor > 0) Scale(factor);
  FollowCamera();
}

// A new scale factor changes the pixel size of rasterised text.
void Canvas::Scale(double factor) {
  // FollowCamera comes here in each frame when there is a scaler; without this test every graphic
  // below would be rebuilt each time.
  if (factor == m_scaleFactor) return;
  m_scaleFactor = factor;
  for (Graphic* graphic : GetNode().GetAllBelow<Graphic>()) graphic->MarkAll();
}

void Canvas::FollowCamera(bool isFrame) {
  if (m_mode != CanvasMode::BeforeCamera || !IsActiveAndEnabled() || !IsRoot()) return;
  const Camera* camera = m_camera;
  const Rectangle picture =
      camera ? camera->PixelRectangle()
             : Rectangle{0, 0, static_cast<float>(Screen::current.width), static_cast<float>(Screen::current.height)};
  // This also keeps a height of 0 from becoming a divisor below.
  if (picture.width <= 0 || picture.height <= 0) return;  // the window is minimised
  const auto* scaler = GetNode().Get<CanvasScaler>();
  // The factor has to be settled before the size is derived from it. With a reference size of 1280
  // x 720 and match 0, a picture of 1920 x 1080 gives a factor of 1.5 and a size of 1280 x 720
  // again.
  if (scaler && scaler->IsActiveAndEnabled()) Scale(scaler->FactorFor(picture.Size()));

  Node& node = GetNode();
  const Vector2 size(static_cast<float>(picture.width / m_scaleFactor),
                     static_cast<float>(picture.height / m_scaleFactor));
  node.Rect()->SetSize(size);
  if (!camera) {
    // One world unit is one pixel here, so a width of 1280 at factor 1.5 covers 1920 units.
    ScaleTo(node, static_cast<float>(m_scaleFactor));
    // A camera may be about to be added below the canvas, and the canvas must not have moved then.
    if (isFrame) PutAt(node, picture.Centre(), {});
    return;
  }
  // The distance between the bottom and top of the view at the plane, divided by the canvas's
  // height, is the world size of one canvas unit: 144 units seen by a canvas 720 high give a scale
  // of 0.2.
  const Vector3 bottom = camera->ViewportToWorld({0.5f, 0, m_planeDistance});
  const Vector3 top = camera->ViewportToWorld({0.5f, 1, m_planeDistance});
  ScaleTo(node, Vector3::Distance(bottom, top) / size.y);
  // Moving the canvas would take a camera below it along, and the place to follow would move away
  // again.
  if (camera->GetNode().IsBelow(node)) return;
  PutAt(node, camera->ViewportToWorld({0.5f, 0.5f, m_planeDistance}), camera->GetNode().Rotation());
}

}  // namespace Engine
