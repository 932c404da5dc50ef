#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/Vectors.h"

namespace Engine {

class RenderTexture;

enum class CameraClear : int32_t { Nothing, Depth, Colour };
enum class CameraKind : int32_t { Game = 1, SceneView = 2 };
enum class CameraRenderType : int32_t { Base, Overlay };

// Looks along its node's forward axis and shows the scene on the screen or in a texture.
//
// Screen points are pixels from the bottom left, viewport points go from 0 to 1 over the camera's part of the screen. The
// z of both is the distance in front of the camera, so that a point can go through one camera and out of another.
class Camera final : public Component {
 public:
  static void Describe(TypeInfo<Camera>& type);
  Camera();

  float depth = 0;  // higher ones are drawn later
  int32_t cullingMask = -1, eventMask = -1;
  bool isOrthographic = false;
  float fieldOfView = 60;      // degrees from bottom to top
  float orthographicSize = 5;  // half the height
  float nearPlane = 0.3f, farPlane = 1000;
  Rectangle rectangle = {0, 0, 1, 1};  // its viewport, as fractions of the target
  CameraClear clear = CameraClear::Colour;
  Colour background;
  CameraKind kind = CameraKind::Game;
  bool usesOcclusion = true, allowsHighRange = false;

  // What the pipeline knows of a camera.
  CameraRenderType renderType = CameraRenderType::Base;
  std::vector<Ref<Camera>> overlays;  // drawn over this one, in this order and into its target
  bool hasPipelineData = true, needsDepthTexture = false, postProcessing = false, usesForwardPath = true;
  Ref<Component> director;  // the component that moves the camera, if any; only stored

  RenderTexture* Target() const;  // null is the screen
  void SetTarget(RenderTexture* target);
  float Aspect() const;  // of its viewport, unless it was set
  void SetAspect(float aspect) { m_aspect = aspect; }
  void ResetAspect() { m_aspect = 0; }
  Rectangle PixelRectangle() const;
  int32_t PixelWidth() const;
  int32_t PixelHeight() const;

  Vector3 WorldToScreen(Vector3 world) const;
  Vector3 ScreenToWorld(Vector3 screen) const;
  Vector3 WorldToViewport(Vector3 world) const;
  Vector3 ViewportToWorld(Vector3 viewport) const;
  Vector3 ScreenToViewport(Vector3 screen) const;
  Vector3 ViewportToScreen(Vector3 viewport) const;
  Ray ScreenRay(Vector3 screen) const;  // begins on the near plane
  Ray ViewportRay(Vector3 viewport) const;
  // In the camera's space z points backwards; what is shown lies between -1 and 1 on all axes after the projection.
  Matrix4 WorldToCamera() const;
  Matrix4 Projection() const;

  bool Shows(int32_t layer) const;  // false for an invalid layer

  // The first enabled one by depth whose node has the tag "MainCamera", or null.
  static Camera* Main();
  static std::vector<Camera*> All();  // enabled and active ones by depth
  static Camera* ForLayer(int32_t layer);

  // Raised before and after each camera that a frame renders.
  static Listeners<Camera*>& BeginRendering();
  static Listeners<Camera*>& FinishedRendering();
  // Renders this one now. It raises no events when it is called inside one of them.
  void Render();

 private:
  friend class Drawing;
  void AtDestruction() override;
  Vector2 ViewHalfSize(float distance) const;  // half the size of the view at that distance

  Ref<RenderTexture> m_target;
  Ref<Camera> m_drawnOver;  // while it is drawn as an overlay
  float m_aspect = 0;
};

// For components beside a camera that want to know when it has rendered.
class CameraListener {
 public:
  virtual ~CameraListener() = default;
  virtual void OnCameraRendered(Camera& camera) = 0;
};

// For components beside a camera that post-process its image: they copy it from the source to the target, through
// a material (Drawing::Copy). No target is the screen.
class PictureEffect {
 public:
  virtual ~PictureEffect() = default;
  virtual void OnPicture(RenderTexture& source, RenderTexture* target) = 0;
};

}  // namespace Engine
