/*
 * Keeps track of what has become outdated in a graphic and rebuilds its mesh. A change of geometry
 * notifies listeners at once but only queues the mesh at CanvasStage, which later calls
 * UpdateMesh; that fills the builder through BuildMesh, lets the node's effects change it and
 * measures the result. Clipping runs beside this: the canvas assigns a mask with SetMask, and
 * FollowMask copies the mask's state when its change number differs.
 */
#include "engine/canvas/Graphic.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/CanvasStage.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/MeshEffect.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Material.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/Rectangles.h"

namespace Engine {

Graphic::Graphic() : m_view(RectangleMask::kEverything) {
  CanvasStage::Join();
}

void Graphic::AtJoining() {
  EnterPart(&CanvasParts::graphic, *this);
}
void Graphic::AtDestruction() {
  LeavePart(&CanvasParts::graphic, *this);
}

void Graphic::OnEnabled() {
  Destruction::NoteArrival();
  Canvas::MarkOrder(GetNode());
  MarkAll();
}
void Graphic::OnDisabled() {
  Canvas::MarkOrder(GetNode());
  // Goes to Layout directly, because MarkLayout does nothing unless the graphic is active and
  // enabled.
  Layout::Mark(GetNode());
}
void Graphic::OnRectangleChanged() {
  MarkGeometry();
  MarkLayout();
}

NodeRectangle& Graphic::Rect() const {
  return *GetNode().Rect();
}
Canvas* Graphic::GetCanvas() const {
  return Canvas::Of(GetNode());
}

void Graphic::SetColour(const Colour& colour) {
  const bool isOther = colour != m_colour;
  m_colour = colour;
  if (isOther) MarkGeometry();
}

Material* Graphic::GetMaterial() const {
  return m_material ? m_material.Get() : Material::Default();
}
void Graphic::SetMaterial(Material* material) {
  if (material == m_material.Get()) return;
  m_material = material;
  MarkMaterial();
}

void Graphic::FadeAlpha(float alpha, float seconds) {
  // A target of its own, so that killing the graphic's other tweens leaves this one.
  const TweenTarget fade = TweenTarget::At(&m_canvasAlpha);
  // A running fade has to end first, or it would go on to overwrite the alpha that is set at once
  // below.
  Tweens::Kill(fade);
  if (seconds <= 0 || !IsActiveAndEnabled()) return SetCanvasAlpha(alpha);
  Tweens::To<float>({this, &Graphic::CanvasAlpha}, {this, &Graphic::SetCanvasAlpha}, alpha, seconds)
      ->SetEase(Ease::Linear)
      ->SetUnscaled()
      ->SetTarget(fade);
}

void Graphic::MarkGeometry() {
  if (!IsActiveAndEnabled()) return;
  // The flag keeps the graphic from being queued again while it waits. Listeners are told each
  // time all the same.
  if (!m_waitsForMesh) {
    m_waitsForMesh = true;
    CanvasStage::AddMesh(*this);
  }
  m_geometryChanged();
}
void Graphic::MarkMaterial() {
  if (IsActiveAndEnabled()) m_materialChanged();
}
void Graphic::MarkLayout() {
  if (!IsActiveAndEnabled()) return;
  Layout::Mark(GetNode());
  m_layoutChanged();
}
void Graphic::MarkAll() {
  MarkLayout();
  MarkMaterial();
  MarkGeometry();
}

void Graphic::UpdateMesh() {
  // Cleared here too, as the mesh may be asked for before the stage gets to it; the stage then
  // skips the queued entry.
  m_waitsForMesh = false;
  m_mesh.Clear();
  BuildMesh(m_mesh);
  ReusableList<MeshEffect> effects;
  GetNode().GetAll(*effects);
  for (MeshEffect* effect : effects) {
    if (effect->IsActiveAndEnabled()) effect->ChangeMesh(m_mesh);
  }
  // Measured after the effects, so that what they draw beyond the rectangle counts when IsCulled
  // compares it with the clip.
  m_bounds = m_mesh.BoundsWith(Rect().Rect());
}

void Graphic::BuildMesh(MeshBuilder& builder) {
  const std::array<Vector2, 4> places = CornersOf(Rect().Rect()), textures = CornersOf({0, 0, 1, 1});
  std::array<CanvasVertex, 4> corners;
  for (size_t i = 0; i < corners.size(); ++i) {
    corners[i].position = places[i];
    corners[i].texture = textures[i];
    corners[i].colour = m_colour;
  }
  builder.AddQuad(corners);
}

void Graphic::Cull(const Rectangle& clip, bool isValid) {
  // The empty rectangle stands for no visible area, and IsCulled takes it as culled without
  // looking at the position.
  m_view = isValid ? clip : Rectangle();
}

bool Graphic::IsCulled() const {
  if (m_view == RectangleMask::kEverything) return false;
  const Canvas* canvas = GetCanvas();
  return m_view == Rectangle() || (canvas && !m_view.Overlaps(canvas->RectangleOf(GetNode(), m_bounds)));
}

void Graphic::SetClip(const Rectangle& clip, bool isValid) {
  m_clip = clip;
  m_isClipped = isValid;
}

bool Graphic::SetMask(RectangleMask* mask) {
  m_mask = mask;
  // Without a mask, a change number other than 0 means that the state of an earlier one is still
  // applied and FollowMask has to run once more.
  return mask || m_maskChange != 0;
}

void Graphic::FollowMask() {
  // 0 stands for no mask. A graphic that has left one at change 7 thus sees 0 against 7, and
  // resets its view to everything and its clipping to off.
  const uint32_t change = m_mask ? m_mask->LastChange() : 0;
  if (change == m_maskChange) return;
  m_maskChange = change;
  const bool showsAnything = !m_mask || m_mask->ShowsAnything();
  Cull(m_mask ? m_mask->Clip() : RectangleMask::kEverything, showsAnything);
  // A mask that shows nothing turns clipping off as well; the invalid view given to Cull is what
  // hides the graphic then.
  SetClip(m_mask ? m_mask->Clip() : Rectangle(), m_mask && showsAnything);
  if (m_mask) SetClipSoftness(m_mask->Softness());
}

}  // namespace Engine
