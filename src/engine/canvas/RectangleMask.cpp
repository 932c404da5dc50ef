/*
 * Computes the area that a mask leaves visible and gives it a new change number when it differs.
 * Update needs the enclosing mask to be up to date already, since it reads its clip and its
 * number. Hits are tested on the current rectangle instead of the stored clip.
 */
#include "engine/canvas/RectangleMask.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/values/Rectangles.h"

namespace Engine {

void RectangleMask::AtJoining() {
  EnterPart(&CanvasParts::mask, *this);
}
void RectangleMask::AtDestruction() {
  LeavePart(&CanvasParts::mask, *this);
}
void RectangleMask::OnEnabled() {
  Canvas::MarkOrder(GetNode());
}
void RectangleMask::OnDisabled() {
  Canvas::MarkOrder(GetNode());
}

void RectangleMask::SetPadding(Vector4 padding) {
  m_padding = padding;
  m_isMarked = true;
}
void RectangleMask::SetSoftness(Vector2 softness) {
  m_softness = softness;
  m_isMarked = true;
}

Rectangle RectangleMask::CanvasRectangle() const {
  const Canvas* canvas = Canvas::Of(GetNode());
  return canvas ? canvas->RectangleOf(GetNode()) : Rectangle();
}

Rectangle RectangleMask::OwnClip(const Canvas& canvas) const {
  const Rectangle whole = canvas.RectangleOf(GetNode());
  return CommonPart(whole, {whole.x + m_padding.x, whole.y + m_padding.y, whole.width - m_padding.x - m_padding.z,
                            whole.height - m_padding.y - m_padding.w});
}

void RectangleMask::Update(const Canvas& canvas) {
  const uint32_t place = GetNode().PlaceNumber(), outer = m_outer ? m_outer->m_lastChange : 0;
  // Numbers differ between masks, so a change to another outer mask is noticed as well as a change
  // of the same one.
  if (!m_isMarked && place == m_seenPlace && outer == m_seenOuter) return;
  m_seenPlace = place;
  m_seenOuter = outer;
  Rectangle clip = OwnClip(canvas);
  if (m_outer) clip = CommonPart(clip, m_outer->m_clip);
  // An unchanged clip keeps its number, which spares the inner masks the work. A marked one goes
  // on even then, as its softness may have changed.
  if (clip == m_clip && !m_isMarked) return;
  m_isMarked = false;
  m_clip = clip;
  static uint32_t changes = 0;
  m_lastChange = ++changes;
}

// A rotated one clips by its bounding box, so taps do the same.
bool RectangleMask::AcceptsHit(Vector2 screenPoint, Camera* camera) {
  const Canvas* canvas = Canvas::Of(GetNode());
  if (!canvas) return false;
  const std::optional<Vector2> point = ScreenToLocal(canvas->Root().GetNode(), screenPoint, camera);
  // Only the mask's own clip counts here, not those of outer masks.
  return point && OwnClip(*canvas).Contains(*point);
}

}  // namespace Engine
