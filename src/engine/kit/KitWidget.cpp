/*
 * Keeps a widget's box, colour, depth and material, and tells its node when something that affects
 * drawing changes. Size and pivot go through FollowBox, which also refits the collider if that is
 * wanted. The material is either one that was set, a private copy made on the first request, or
 * the shared one of the widget's kind. Subclasses take part through SetSize, SharedMaterial and
 * BuildMesh.
 */
#include "engine/kit/KitWidget.h"

#include <algorithm>
#include <cmath>

#include "engine/kit/KitNodes.h"
#include "engine/kit/KitPanel.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Rectangles.h"

namespace Engine {

// Relies on the order of the enum: the remainder by 3 is the column, the whole quotient the row
// from the top. CentreRight is 5, so column 2 and row 1 give (1, 0.5).
Vector2 PointOf(KitPivot pivot) {
  const auto place = static_cast<int32_t>(pivot);
  return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}

void KitWidget::AtJoining() {
  MarkChanged();
}
void KitWidget::OnEnabled() {
  Destruction::NoteArrival();
  MarkChanged();
}
void KitWidget::AtDestruction() {
  // The widget owns its private copy, so the copy goes with it. A material that was set from
  // outside is left alone.
  DestroyNow(m_ownMaterial);
  if (HasNode()) MarkChanged();
}

void KitWidget::MarkChanged() {
  GetNode().NoteChange();
}

void KitWidget::SetAlpha(float alpha) {
  Colour colour = m_colour;
  colour.a = alpha;
  SetColour(colour);
}

// Alpha 0.5 under a panel whose final alpha is 0.5 gives 0.25.
float KitWidget::FinalAlpha() const {
  const KitPanel* panel = GetPanel();
  return panel ? Alpha() * panel->FinalAlpha() : Alpha();
}

void KitWidget::SetSize(int32_t width, int32_t height) {
  width = std::max(width, 0);
  height = std::max(height, 0);
  if (width == m_width && height == m_height) return;
  m_width = width;
  m_height = height;
  FollowBox();
}

void KitWidget::SetPivot(KitPivot pivot) {
  if (pivot == m_pivot) return;
  m_pivot = pivot;
  FollowBox();
}

void KitWidget::SetDepth(int32_t depth) {
  if (depth == m_depth) return;
  m_depth = depth;
  MarkChanged();
}

void KitWidget::SetFitsCollider(bool fits) {
  m_fitsCollider = fits;
  FollowBox();
}

void KitWidget::FollowBox() {
  MarkChanged();
  BoxCollider* collider = m_fitsCollider ? GetNode().Get<BoxCollider>() : nullptr;
  // The change is noted before this return, because a new size or pivot matters for drawing
  // without a collider too.
  if (!collider) return;
  // The collider's z decides the hit order, so the widget leaves it alone.
  const float centre = collider->Centre().z, size = collider->Size().z;
  // The fit may write all three axes, so z has to be read before it and put back after it.
  FitCollider(*collider);
  collider->SetCentre({collider->Centre().x, collider->Centre().y, centre});
  collider->SetSize({collider->Size().x, collider->Size().y, size});
}

Rectangle KitWidget::LocalRectangle() const {
  return AroundPivot(LocalSize(), PointOf(m_pivot));
}

void KitWidget::SetRectangle(float x, float y, float width, float height) {
  SetSize(static_cast<int32_t>(std::lround(width)), static_cast<int32_t>(std::lround(height)));
  // Read only after SetSize, which may have corrected the size. With a centred pivot and a width
  // of 100 the box starts at -50, so an x of 10 puts the node at 60.
  const Rectangle box = LocalRectangle();
  GetNode().SetLocalPosition({x - box.x, y - box.y, GetNode().LocalPosition().z});
}

std::array<Vector3, 4> KitWidget::WorldCorners() const {
  std::array<Vector3, 4> corners;
  std::ranges::transform(CornersOf(LocalRectangle()), corners.begin(),
                         [this](Vector2 corner) { return GetNode().ToWorld(corner); });
  return corners;
}

Material* KitWidget::DrawnMaterial() const {
  return m_material ? m_material.Get() : SharedMaterial();
}
// Asking is enough to part the widget from the shared material, so code that only reads should use
// DrawnMaterial. It stays nil if the kind has no shared one.
Material* KitWidget::GetMaterial() {
  const Material* shared = m_material ? nullptr : SharedMaterial();
  if (shared) MakeOwnMaterial(*shared);
  return m_material;
}
// There is one for the whole life of the widget, so that whoever has read it may keep it.
void KitWidget::MakeOwnMaterial(const Material& original) {
  if (!m_ownMaterial) {
    m_ownMaterial = New<Material>();
    m_ownMaterial->SetOwner(this);
  }
  m_ownMaterial->SetName(original.Name());
  m_ownMaterial->TakeFrom(original);
  SetMaterial(m_ownMaterial);
}
// The copy is only taken out of use, not destroyed; MakeOwnMaterial fills the same object again at
// the next request.
void KitWidget::ForgetOwnMaterial() {
  if (m_ownMaterial && m_material.IsSame(m_ownMaterial)) SetMaterial(nullptr);
}
// The copy of a widget looks like it, but changes on its own.
void KitWidget::OnCreated() {
  // An owner marks a material as some widget's private copy. One without an owner was set on
  // purpose and stays shared between the original and its copy.
  if (m_material && m_material->HasOwner()) MakeOwnMaterial(*m_material);
}
void KitWidget::SetMaterial(Material* material) {
  m_material = material;
  MarkChanged();
}

KitPanel* KitWidget::GetPanel() const {
  return KitPanel::Of(&GetNode());
}

}  // namespace Engine
