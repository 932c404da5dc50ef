/*
 * Converts points between the world, the viewport and the screen, builds the camera's matrices and
 * finds cameras by depth, tag or layer. The conversions build on each other: the target gives the
 * pixel rectangle, that gives the aspect, and the aspect gives the size of the view at a distance.
 * Viewport coordinates run from 0 to 1 across the picture, and z carries the distance in front of
 * the camera through each step. Drawing does the rendering itself.
 */
#include "engine/render/Camera.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Screen.h"
#include "engine/render/Drawing.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

// Holds disabled cameras too, in the order of their construction. The pointers don't own anything,
// so a camera must take itself out in AtDestruction.
std::vector<Camera*>& Living() {
  static std::vector<Camera*> cameras;
  return cameras;
}

// An empty picture or a view without size gives 0 here, so no infinite values get into points and
// matrices.
float Divide(float value, float divisor) {
  return divisor == 0 ? 0 : value / divisor;
}

}  // namespace

Camera::Camera() {
  Drawing::Join();
  Living().push_back(this);
}

void Camera::AtDestruction() {
  std::erase(Living(), this);
}

// An overlay without a target of its own draws where its base does. If m_drawnOver is set, that
// base decides. Otherwise the active bases that list this overlay are searched: one that draws to
// the screen settles it as null, and if all of them have textures, the last one found counts.
RenderTexture* Camera::Target() const {
  if (m_target || renderType == CameraRenderType::Base) return m_target;
  if (m_drawnOver) return m_drawnOver->m_target;
  RenderTexture* target = nullptr;
  for (const Camera* base : Living()) {
    const auto isThis = [this](const Ref<Camera>& overlay) { return overlay.Get() == this; };
    if (!base->IsActiveAndEnabled() || std::ranges::none_of(base->overlays, isThis)) continue;
    if (!base->m_target) return nullptr;
    target = base->m_target;
  }
  return target;
}
void Camera::SetTarget(RenderTexture* target) {
  m_target = target;
}

Rectangle Camera::PixelRectangle() const {
  const RenderTexture* target = Target();
  const auto width = static_cast<float>(target ? target->Width() : Screen::current.width);
  const auto height = static_cast<float>(target ? target->Height() : Screen::current.height);
  // The edges are clamped, not the size. On a width of 800, a rectangle from -0.25 to 0.5 covers
  // the pixels 0 to 400.
  const auto within = [](float value) { return std::clamp(value, 0.0f, 1.0f); };
  const Vector2 min = rectangle.Min(), max = rectangle.Max();
  return Rectangle::FromMinMax({within(min.x) * width, within(min.y) * height},
                               {within(max.x) * width, within(max.y) * height});
}
int32_t Camera::PixelWidth() const {
  return static_cast<int32_t>(std::lround(PixelRectangle().width));
}
int32_t Camera::PixelHeight() const {
  return static_cast<int32_t>(std::lround(PixelRectangle().height));
}

float Camera::Aspect() const {
  // A positive m_aspect overrides the shape of the picture. An empty picture counts as square.
  if (m_aspect > 0) return m_aspect;
  const Rectangle pixels = PixelRectangle();
  return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Vector2 Camera::ViewHalfSize(float distance) const {
  // fieldOfView is the whole vertical angle, so half of it gives half the height: 90 degrees at
  // distance 10 give 10, and with an aspect of 2 the half width is 20. An orthographic view has
  // the same size at each distance.
  const float height = isOrthographic ? orthographicSize : distance * std::tan(fieldOfView * kRadians / 2);
  return {height * Aspect(), height};
}

Vector3 Camera::WorldToViewport(Vector3 world) const {
  // Undoes the node's position and rotation but not its scale. In a perspective view, a point
  // behind the camera gets a negative z and comes out mirrored in x and y, so callers have to look
  // at z as well.
  const Vector3 seen = GetNode().Rotation().Inverse() * (world - GetNode().Position());
  const Vector2 half = ViewHalfSize(seen.z);
  return {0.5f + Divide(seen.x, half.x) / 2, 0.5f + Divide(seen.y, half.y) / 2, seen.z};
}

Vector3 Camera::ViewportToWorld(Vector3 viewport) const {
  const Vector2 half = ViewHalfSize(viewport.z);
  // The reverse of WorldToViewport: a viewport x of 0.75 lies half of the half width to the right
  // of the middle.
  const Vector3 seen((viewport.x * 2 - 1) * half.x, (viewport.y * 2 - 1) * half.y, viewport.z);
  return GetNode().Position() + GetNode().Rotation() * seen;
}

Vector3 Camera::ViewportToScreen(Vector3 viewport) const {
  const Rectangle pixels = PixelRectangle();
  return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}
Vector3 Camera::ScreenToViewport(Vector3 screen) const {
  const Rectangle pixels = PixelRectangle();
  return {Divide(screen.x - pixels.x, pixels.width), Divide(screen.y - pixels.y, pixels.height), screen.z};
}
Vector3 Camera::WorldToScreen(Vector3 world) const {
  return ViewportToScreen(WorldToViewport(world));
}
Vector3 Camera::ScreenToWorld(Vector3 screen) const {
  return ViewportToWorld(ScreenToViewport(screen));
}

Ray Camera::ViewportRay(Vector3 viewport) const {
  // Two points at different depths give the direction for both kinds of view: parallel rays in an
  // orthographic one, spreading rays in a perspective one. The ray starts on the near plane, not
  // at the camera.
  const Vector3 near = ViewportToWorld({viewport.x, viewport.y, nearPlane});
  const Vector3 beyond = ViewportToWorld({viewport.x, viewport.y, nearPlane + 1});
  return {near, (beyond - near).Normalized()};
}
Ray Camera::ScreenRay(Vector3 screen) const {
  return ViewportRay(ScreenToViewport(screen));
}

Matrix4 Camera::WorldToCamera() const {
  Matrix4 matrix = Matrix4::Transform(GetNode().Position(), GetNode().Rotation(), {1, 1, 1}).Inverse();
  // Negates the third row, so that what lies in front of the camera has a negative z, as
  // Projection expects.
  for (float& value : matrix.m[2]) value = -value;
  return matrix;
}

Matrix4 Camera::Projection() const {
  // The half size at distance 1 is enough, because the perspective matrix puts the distance into w
  // and the later division by w does the rest.
  const Vector2 half = ViewHalfSize(1);
  const float depth = farPlane - nearPlane;
  Matrix4 matrix;
  matrix.m[0][0] = Divide(1, half.x);
  matrix.m[1][1] = Divide(1, half.y);
  if (isOrthographic) {
    // Depth runs from -1 at the near plane to 1 at the far one. With planes at 1 and 11, the
    // factors are -0.2 and -1.2, so z = -1 gives -1 and z = -11 gives 1.
    matrix.m[2][2] = Divide(-2, depth);
    matrix.m[2][3] = Divide(-(farPlane + nearPlane), depth);
    matrix.m[3][3] = 1;
  } else {
    matrix.m[2][2] = Divide(-(farPlane + nearPlane), depth);
    matrix.m[2][3] = Divide(-2 * farPlane * nearPlane, depth);
    matrix.m[3][2] = -1;
  }
  return matrix;
}

std::vector<Camera*> Camera::All() {
  std::vector<Camera*> cameras;
  std::ranges::copy_if(Living(), std::back_inserter(cameras), &Camera::IsActiveAndEnabled);
  // Lowest depth first. Cameras of equal depth stay in the order of their construction, which also
  // decides what Main and ForLayer return.
  std::ranges::stable_sort(cameras, {}, &Camera::depth);
  return cameras;
}

Camera* Camera::Main() {
  for (Camera* camera : All()) {
    if (camera->GetNode().Tag() == "MainCamera") return camera;
  }
  return nullptr;
}

bool Camera::Shows(int32_t layer) const {
  // The range is checked first, as a shift by 32 or more is undefined. A mask of 5 shows the
  // layers 0 and 2.
  return layer >= 0 && layer < 32 && static_cast<uint32_t>(cullingMask) >> layer & 1;
}

Camera* Camera::ForLayer(int32_t layer) {
  for (Camera* camera : All()) {
    if (camera->Shows(layer)) return camera;
  }
  return nullptr;
}

Listeners<Camera*>& Camera::BeginRendering() {
  // The struct is local, so it is a different type from the one in FinishedRendering, and the two
  // events keep separate listeners.
  struct Kept {
    Listeners<Camera*> listeners;
  };
  return FreshState<Kept>().listeners;
}
Listeners<Camera*>& Camera::FinishedRendering() {
  struct Kept {
    Listeners<Camera*> listeners;
  };
  return FreshState<Kept>().listeners;
}

void Camera::Render() {
  Drawing::Render(*this);
}

}  // namespace Engine
