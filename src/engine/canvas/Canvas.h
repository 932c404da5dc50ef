#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Camera;
class Graphic;
template <class Class>
class TypeInfo;

enum class CanvasMode : int32_t { BeforeCamera, InWorld };

// Shows the graphics below its node, up to the next canvas.
//
// Before a camera its rectangle fills what the camera sees at the plane's distance, and follows it; only when the camera
// hangs below the canvas itself does it stay where its node is. In the world it is a rectangle like any other. A canvas
// below another one belongs to that, unless it has its own sorting.
class Canvas final : public Component {
 public:
  static void Describe(TypeInfo<Canvas>& type);

  CanvasMode Mode() const { return m_mode; }
  void SetMode(CanvasMode mode);
  // Before which it stands, or through which a canvas in the world is hit.
  Camera* GetCamera() const;
  void SetCamera(Camera* camera);
  float PlaneDistance() const { return m_planeDistance; }
  void SetPlaneDistance(float distance);

  bool HasOwnSorting() const { return m_hasOwnSorting; }
  void SetOwnSorting(bool own);
  int32_t SortingLayer() const;  // of the canvas that it follows
  void SetSortingLayer(int32_t layer);
  int32_t SortingOrder() const;
  void SetSortingOrder(int32_t order);

  // Units of its rectangle in a pixel, the other way round.
  float ScaleFactor() const { return m_scaleFactor; }
  void SetScaleFactor(float factor);

  Canvas* Root();  // the outermost one above, or itself
  bool IsRoot() { return Root() == this; }
  // What it shows, in the order of drawing: those in front come last.
  const std::vector<Graphic*>& Graphics();

  // The nearest enabled one at or above the node, or null.
  static Canvas* Of(const Node& node);
  // Enabled and active ones, those in front last.
  static std::vector<Canvas*> All();
  // Layout, clipping and meshes of all that changed, now and not at the frame's end.
  static void UpdateAll();

 private:
  CanvasMode m_mode = CanvasMode::InWorld;
  Ref<Camera> m_camera;
  float m_planeDistance = 100, m_scaleFactor = 1;
  bool m_hasOwnSorting = false;
  int32_t m_sortingLayer = 0, m_sortingOrder = 0;
  std::vector<Graphic*> m_graphics;
};

}  // namespace Engine
