#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/Drawable.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Camera;
class Graphic;
class Node;
class RectangleMask;

// Where a canvas is shown: flat in front of its camera, or as a thing in the world.
enum class CanvasMode : int32_t { BeforeCamera, InWorld };

// Shows the graphics below its node. A canvas below another one is a part of that, unless it has its own sorting. One
// that is switched off hides all below it, and so does one on a layer that the camera doesn't show, unless it is a part
// of another. The layers of the graphics themselves don't matter.
//
// The outermost one may be placed in front of a camera: then its rectangle is as large as the camera's viewport, in
// pixels by the scale factor, and fills what the camera sees at the plane's distance. It follows the camera; only when
// the camera is a descendant of the canvas itself does it stay where its node is. Without a camera it lies over
// everything, and pixels are the world's units. In the world a canvas is a rectangle like any other.
class Canvas final : public Drawable {
 public:
  static void Describe(TypeInfo<Canvas>& type);
  Canvas();

  // Whether the canvas covers what its camera shows, or lies in the scene like a sign.
  CanvasMode Mode() const { return m_mode; }
  void SetMode(CanvasMode mode);
  // The outermost canvas's camera: the one it is placed in front of, or that hit tests use. In world space it defaults
  // to the main camera.
  Camera* GetCamera() const;
  void SetCamera(Camera* camera);
  float PlaneDistance() const { return m_planeDistance; }
  void SetPlaneDistance(float distance);

  // The canvas has a place of its own among others, and not that of the canvas around it.
  bool HasOwnSorting() const { return m_hasOwnSorting; }
  void SetOwnSorting(bool own);
  // The sorting layer, by its number; higher ones are in front.
  int32_t SortingLayer() const { return Leader().m_sortingLayer; }
  void SetSortingLayer(int32_t layer);
  // The sorting layer's number as text.
  std::string SortingLayerName() const;
  void SetSortingLayerName(const std::string& name);
  // The order within the sorting layer; a greater one is in front.
  int32_t SortingOrder() const { return Leader().m_sortingOrder; }
  void SetSortingOrder(int32_t order);

  // Pixels per unit of its rectangle, taken from the outermost canvas, where a CanvasScaler sets it.
  float ScaleFactor() const;
  static float ScaleAt(const Node& node);  // also of a hidden one; 1 without a canvas
  void SetScaleFactor(float factor);
  // Takes size and position from the camera now. It happens in each frame, too.
  void FollowCamera() { FollowCamera(false); }

  // Whether that camera draws it, as a canvas that sorts itself; null is the overlay over all cameras. In the world
  // each camera does that shows its layer.
  bool IsShownBy(const Camera* camera) const;
  DrawPlace Place() const;
  std::optional<DrawPlace> FindPlace(const CameraView& view) const override;

  Canvas& Root() const;  // the outermost one above, or itself
  // No other canvas lies around this one.
  bool IsRoot() const { return &Root() == this; }
  // Its graphics in drawing order, back to front.
  const std::vector<Graphic*>& Graphics();
  // The rectangle of a node below, or one in its space, in the space of the outermost canvas.
  Rectangle RectangleOf(const Node& node) const;
  Rectangle RectangleOf(const Node& node, const Rectangle& local) const;

  // The nearest enabled one at or above the node, or null.
  static Canvas* Of(const Node& node);
  // Enabled and active ones, those in front last.
  static std::vector<Canvas*> All();
  // Updates the dirty layouts, clipping and meshes now instead of at the frame's end.
  static void UpdateAll();

  // Marks the drawing order dirty: a graphic at or below the node was added, removed or reordered.
  static void MarkOrder(Node& node);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class CanvasStage;
  void AtJoining() override;
  void AtDestruction() override;
  void FollowCamera(bool isFrame);
  void Scale(double factor);
  const Canvas& Leader() const;  // the canvas whose sorting applies here
  Canvas* Above() const;
  // The masks matter only to the leader, which clips what it shows.
  void Collect(Node& node, RectangleMask* mask, bool isLeader);
  // Passes changed clip rectangles on to its graphics.
  void Clip();

  CanvasMode m_mode = CanvasMode::InWorld;
  Ref<Camera> m_camera;
  float m_planeDistance = 100;
  double m_scaleFactor = 1;  // precise, so that a size comes out as it was asked for
  bool m_hasOwnSorting = false;
  int32_t m_sortingLayer = 0, m_sortingOrder = 0;

  // The cached lists, in tree order, are valid until MarkOrder is called.
  bool m_orderIsCurrent = false;
  std::vector<Graphic*> m_graphics;
  std::vector<Graphic*> m_clipped;      // of those, the ones below a mask, and those that have just left one
  std::vector<RectangleMask*> m_masks;  // outer ones first
};

}  // namespace Engine
