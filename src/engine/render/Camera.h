#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/Vectors.h"

namespace Engine {

class RenderTexture;

// What a camera wipes before it draws. "Depth" keeps the picture below, and lies in front of all of it.
enum class CameraClear : int32_t { Nothing, Depth, Colour };
// Whether a camera shows the game or an editor's view of it.
enum class CameraKind : int32_t { Game = 1, SceneView = 2 };
// Whether a camera has a picture of its own, or draws over that of another one.
enum class CameraRenderType : int32_t { Base, Overlay };

// Looks along its node's forward axis and shows the scene on the screen or in a texture.
//
// Screen points are pixels from the bottom left of the screen or texture, viewport points go from 0 to 1 over the
// camera's part of it. The z of both is the distance in front of the camera, so that a point can go through one camera
// and out of another.
class Camera final : public Component {
 public:
  static void Describe(TypeInfo<Camera>& type);
  Camera();

  float depth = 0;  // higher ones are drawn later
  // The engine layers that the camera draws, with a bit for each; -1 is all.
  int32_t cullingMask = -1;
  // Of those, the layers whose colliders hear taps. The UI does, whatever this says.
  int32_t eventMask = -1;
  // Without perspective: far things are as large as near ones.
  bool isOrthographic = false;
  float fieldOfView = 60;      // degrees from bottom to top
  float orthographicSize = 5;  // half the height
  // The nearest distance at which something is drawn.
  float nearPlane = 0.3f;
  // The farthest distance at which something is drawn.
  float farPlane = 1000;
  Rectangle rectangle = {0, 0, 1, 1};  // its viewport, as fractions of the target
  // What is wiped before the camera draws: nothing, only the depth, or the picture with `background`, too. An overlay
  // keeps the picture.
  CameraClear clear = CameraClear::Colour;
  // The colour behind everything.
  Colour background;
  // Whether the camera belongs to the game or to an editor's view.
  CameraKind kind = CameraKind::Game;
  // Whether a back end may leave out what others hide. The desktop only stores it.
  bool usesOcclusion = true;
  // Whether a back end may compute colours that are brighter than white. The desktop only stores it.
  bool allowsHighRange = false;

  // Whether it has a picture of its own, or is only drawn as one of another camera's `overlays`.
  CameraRenderType renderType = CameraRenderType::Base;
  std::vector<Ref<Camera>> overlays;  // drawn over this one, in this order and into its target
  // Whether the pipeline's features draw in this camera, too.
  bool hasPipelineData = true;
  // Whether a back end must hand the camera's depth to shaders. The desktop only stores it.
  bool needsDepthTexture = false;
  // Whether a back end runs its own picture effects. The desktop only stores it.
  bool postProcessing = false;
  // Whether a back end draws each thing with its lights in one pass. The desktop only stores it.
  bool usesForwardPath = true;
  Ref<Component> director;  // the component that moves the camera, if any; only stored

  RenderTexture* Target() const;  // null is the screen
  void SetTarget(RenderTexture* target);
  float Aspect() const;  // of its viewport, unless it was set
  void SetAspect(float aspect) { m_aspect = aspect; }
  // Takes the aspect ratio of the camera's part of the screen again.
  void ResetAspect() { m_aspect = 0; }
  // The camera's part of the screen or of its texture, in pixels from the lower left corner.
  Rectangle PixelRectangle() const;
  // The width of the camera's part of the screen or of its texture, in pixels.
  int32_t PixelWidth() const;
  // The height of the camera's part of the screen or of its texture, in pixels.
  int32_t PixelHeight() const;

  // Where a point of the world is seen: in pixels from the lower left corner, with the distance in front of the camera
  // as z.
  Vector3 WorldToScreen(Vector3 world) const;
  // The point of the world that is seen at a point of the screen, at the distance z in front of the camera.
  Vector3 ScreenToWorld(Vector3 screen) const;
  // Where a point of the world is seen, from 0 to 1 over the camera's part of the screen, with the distance as z.
  Vector3 WorldToViewport(Vector3 world) const;
  // The point of the world that is seen at a point of the viewport (0 to 1), at the distance z.
  Vector3 ViewportToWorld(Vector3 viewport) const;
  // A point of the screen as a share of the camera's part of it, from 0 to 1.
  Vector3 ScreenToViewport(Vector3 screen) const;
  // A point of the viewport (0 to 1) in pixels.
  Vector3 ViewportToScreen(Vector3 viewport) const;
  // A ray from the camera through a point of the screen, to ask Engine.Rays what lies there.
  Ray ScreenRay(Vector3 screen) const;
  // A ray from the camera through a point of the viewport (0 to 1).
  Ray ViewportRay(Vector3 viewport) const;
  // In the camera's space z points backwards; what is shown lies between -1 and 1 on all axes after the projection.
  Matrix4 WorldToCamera() const;
  // How the camera turns its space into a picture.
  Matrix4 Projection() const;

  bool Shows(int32_t layer) const;  // false for an invalid layer

  // The first enabled one by depth whose node has the tag "MainCamera", or nil.
  static Camera* Main();
  static std::vector<Camera*> All();  // enabled and active ones by depth
  // The first active camera that draws an engine layer, or nil.
  static Camera* ForLayer(int32_t layer);

  // Raised before and after each camera that is rendered, except inside one of these events.
  static Listeners<Camera*>& BeginRendering();
  static Listeners<Camera*>& FinishedRendering();
  // Renders this one now.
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
