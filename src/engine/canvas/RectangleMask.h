#pragma once

#include <cstdint>

#include "engine/canvas/HitFilter.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Canvas;

// Clips the graphics below its node, and their taps, to its rectangle, up to the next canvas with its own sorting.
// Nested masks intersect. A rotated one clips to its bounding box on the canvas.
class RectangleMask final : public Component, public HitFilter {
 public:
  static void Describe(TypeInfo<RectangleMask>& type);
  static constexpr Rectangle kEverything = {-1e9f, -1e9f, 2e9f, 2e9f};

  Vector4 Padding() const { return m_padding; }  // left, bottom, right, top; shrinks the rectangle
  void SetPadding(Vector4 padding);
  Vector2 Softness() const { return m_softness; }  // how wide the edge fades, in UI units
  void SetSoftness(Vector2 softness);

  // Its whole rectangle in the space of the outermost canvas; empty without a canvas.
  Rectangle CanvasRectangle() const;
  // The visible area in the same space, without the padding and what outer masks clip. As of the last update.
  const Rectangle& Clip() const { return m_clip; }
  bool ShowsAnything() const { return m_clip.width > 0 && m_clip.height > 0; }
  // Lets every graphic below be clipped again with the next update.
  void MarkState() { m_isMarked = true; }

  bool AcceptsHit(Vector2 screenPoint, Camera* camera) override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectangleChanged() override { m_isMarked = true; }

 private:
  friend class Canvas;
  friend class Graphic;
  void AtJoining() override;
  void AtDestruction() override;
  Rectangle OwnClip(const Canvas& canvas) const;  // without the outer masks
  // Computes what it shows, when that may have changed.
  void Update(const Canvas& canvas);
  uint32_t LastChange() const { return m_lastChange; }

  Vector4 m_padding;
  Vector2 m_softness;
  RectangleMask* m_outer = nullptr;  // the enclosing mask, as found by the canvas
  Rectangle m_clip;
  bool m_isMarked = true;
  uint32_t m_lastChange = 0;  // no two changes of any mask have the same number
  uint32_t m_seenOuter = 0, m_seenPlace = 0;
};

}  // namespace Engine
