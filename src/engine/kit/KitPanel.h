#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/Drawable.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class KitWidget;
class Material;
class Texture;

// How a panel cuts off what lies outside its region: not at all, sharply, or with edges that fade.
enum class KitClipping : int32_t { None, Hard, Soft };

// Widgets that are batched, because they follow each other and have the same material and texture.
struct KitDrawCall {
  std::string name;
  Ref<Material> material;
  Ref<Texture> texture;
  int32_t widgetCount = 0;
};

// Draws the widgets below it, down to the next panels, and may clip them to a region. Its alpha multiplies
// theirs. Scrolling moves the panel one way and its clip offset the other, so the region stands still on the screen.
//
// A camera that shows the panel's layer shows all of its widgets, and lets them be tapped: their own layers don't
// matter.
//
// Regions are (centre x, centre y, width, height) in the panel's own space.
class KitPanel final : public Drawable {
 public:
  static void Describe(TypeInfo<KitPanel>& type);
  // The nearest one at a node or above it, hidden ones too.
  static KitPanel* Of(const Node* node);

  // From 0 to 1, multiplied with that of each widget and of the panels above.
  float Alpha() const { return m_alpha; }
  void SetAlpha(float alpha) { m_alpha = alpha; }
  float FinalAlpha() const;  // with that of the panels above
  // Panels of a higher depth are drawn in front of others of the same sorting order.
  int32_t Depth() const { return m_depth; }
  void SetDepth(int32_t depth) { m_depth = depth; }
  // Comes before the depth: panels of a higher order are drawn in front.
  int32_t SortingOrder() const { return m_sortingOrder; }
  void SetSortingOrder(int32_t order) { m_sortingOrder = order; }
  // The id of the layer, which comes before the order.
  int32_t SortingLayer() const { return m_sortingLayer; }
  void SetSortingLayer(int32_t id) { m_sortingLayer = id; }

  KitClipping Clipping() const { return m_clipping; }
  void SetClipping(KitClipping clipping) { m_clipping = clipping; }
  // Moves the region in the panel's own space. Scrolling moves the panel the other way by as much.
  Vector2 ClipOffset() const { return m_clipOffset; }
  void SetClipOffset(Vector2 offset) { m_clipOffset = offset; }
  Vector2 ClipSoftness() const { return m_clipSoftness; }  // how wide the edges fade
  void SetClipSoftness(Vector2 softness) { m_clipSoftness = softness; }
  // The region before `clipOffset`: centre x and y, width, height.
  Vector4 BaseRegion() const { return m_baseRegion; }
  void SetBaseRegion(Vector4 region) { m_baseRegion = region; }
  Vector4 FinalRegion() const;  // the base region moved by the offset
  // From the bottom left corner; the offset stays as it is.
  void SetRectangle(float x, float y, float width, float height);
  // Width and height of the region.
  Vector2 ViewSize() const { return {m_baseRegion.z, m_baseRegion.w}; }

  // What can be seen of its content, with the regions of the panels above; nothing when it isn't clipped. Rotated
  // panels above clip by their bounding box.
  std::optional<Rectangle> VisibleRegion() const;

  std::optional<DrawPlace> FindPlace(const CameraView& view) const override;

  // Those that it shows now, the first one drawn at the back.
  std::vector<KitWidget*> Widgets() const;
  // Brings the draw calls up to date when something has changed. Readers call it first.
  void Refresh();
  void RebuildDrawCalls();  // changed or not
  const std::vector<KitDrawCall>& DrawCalls();

  // The names of those that all panels draw now, and of those that lie idle until a panel needs one more.
  static std::vector<std::string> ActiveDrawCallNames();
  static std::vector<std::string> IdleDrawCallNames();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float m_alpha = 1;
  int32_t m_depth = 0, m_sortingOrder = 0, m_sortingLayer = 0;
  KitClipping m_clipping = KitClipping::None;
  Vector2 m_clipOffset, m_clipSoftness{4, 4};
  Vector4 m_baseRegion{0, 0, 300, 200};
  bool m_isDrawn = false;
  uint32_t m_drawnChanges = 0;  // the change count that the draw calls were built from
  std::vector<KitDrawCall> m_drawCalls;
};

}  // namespace Engine
