/*
 * Gathers the widgets of each panel in drawing order and groups neighbours into draw calls. The
 * draw calls are kept until the node's change count differs from the one they were built at, and
 * those who read them go through Refresh first. Enabling and disabling a panel keep the shared
 * list up to date from which the static name queries read. Names of discarded draw calls go into a
 * pool that all panels share, and each new draw call takes one out. Alpha and clip regions aren't
 * stored but worked out through the panels above at each call.
 */
#include "engine/kit/KitPanel.h"

#include <algorithm>

#include "engine/kit/KitWidget.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/TreeOrder.h"
#include "engine/values/Rectangles.h"

namespace Engine {
namespace {

// These are plain pointers, so a panel has to pass through OnDisabled before it is destroyed.
std::vector<KitPanel*> g_shown;  // in the order of showing
struct KitDrawCallPool {
  std::vector<std::string> idle;  // reused last in, first out
};
KitDrawCallPool& DrawCallPool() {
  return FreshState<KitDrawCallPool>();
}

// Down to the next panels. Branches in which no widget was ever shown are skipped.
void CollectWidgets(const Node& node, std::vector<KitWidget*>& widgets) {
  for (Component* component : node.Components()) {
    auto* widget = dynamic_cast<KitWidget*>(component);
    if (widget && widget->IsShown()) widgets.push_back(widget);
  }
  // The tests apply to children only. The panel's own node would fail the last one.
  for (const Node* child : node.Children()) {
    if (child->IsActive() && child->ChangesBelow() && !child->Get<KitPanel>()) CollectWidgets(*child, widgets);
  }
}

std::string NameOf(const Material* material, const Texture* texture) {
  if (material) return material->Name();
  return texture ? texture->Name() : std::string();
}

}  // namespace

KitPanel* KitPanel::Of(const Node* node) {
  return node ? node->GetAbove<KitPanel>(true) : nullptr;
}

// Recurses to the topmost panel: 0.5 inside a panel of 0.8 gives 0.4.
float KitPanel::FinalAlpha() const {
  const KitPanel* above = GetNode().GetAbove<KitPanel>(true, true);
  return above ? m_alpha * above->FinalAlpha() : m_alpha;
}

Vector4 KitPanel::FinalRegion() const {
  return m_baseRegion + Vector4{m_clipOffset.x, m_clipOffset.y, 0, 0};
}

void KitPanel::SetRectangle(float x, float y, float width, float height) {
  // A corner at (10, 20) with a size of 100 by 40 gives the centre (60, 40).
  m_baseRegion = {x + width / 2, y + height / 2, width, height};
}

std::optional<Rectangle> KitPanel::VisibleRegion() const {
  const KitPanel* above = GetNode().GetAbove<KitPanel>(false, true);
  std::optional<Rectangle> region = above ? above->VisibleRegion() : std::nullopt;
  if (region) {
    const auto toOwn = [&](Vector2 point) { return GetNode().ToLocal(above->GetNode().ToWorld(point)); };
    // The box starts as a point on one of the corners. Starting it at the origin would pull the
    // origin into the region.
    Bounds box{toOwn(region->Min()), {}};
    for (const Vector2 corner : CornersOf(*region)) box.Include(toOwn(corner));
    region = {box.Min().x, box.Min().y, box.Size().x, box.Size().y};
  }
  // A panel that doesn't clip, or is disabled, still passes on the limits from above.
  if (m_clipping == KitClipping::None || !IsEnabled()) return region;
  const Vector4 own = FinalRegion();
  const Rectangle rectangle{own.x - own.z / 2, own.y - own.w / 2, own.z, own.w};
  return region ? CommonPart(rectangle, *region) : rectangle;
}

std::optional<DrawPlace> KitPanel::FindPlace(const CameraView& view) const {
  if (!view.camera.Shows(GetNode().Layer())) return {};
  return DrawPlace{.layer = m_sortingLayer,
                   .order = m_sortingOrder,
                   .kind = DrawPlace::Kind::KitPanel,
                   .rank = m_depth,
                   .tree = TreeOrder::Of(GetNode())};
}

std::vector<KitWidget*> KitPanel::Widgets() const {
  std::vector<KitWidget*> widgets;
  if (!IsActiveAndEnabled()) return widgets;
  CollectWidgets(GetNode(), widgets);
  // Must be stable: widgets of equal depth keep the order of the tree, with parents behind their
  // children.
  std::ranges::stable_sort(widgets, {}, &KitWidget::Depth);
  return widgets;
}

void KitPanel::Refresh() {
  // The count alone isn't enough, because OnDisabled clears the draw calls without changing
  // m_drawnChanges.
  if (!m_isDrawn || m_drawnChanges != GetNode().ChangesBelow()) RebuildDrawCalls();
}

void KitPanel::RebuildDrawCalls() {
  for (KitDrawCall& old : m_drawCalls) DrawCallPool().idle.push_back(std::move(old.name));
  m_drawCalls.clear();
  for (const KitWidget* widget : Widgets()) {
    Material* material = widget->DrawnMaterial();
    Texture* texture = widget->GetTexture();
    // Only the last draw call is compared. Widgets with textures A, B, A make three draw calls,
    // since joining the two A's would break the order of depth.
    const bool goesOn = !m_drawCalls.empty() && m_drawCalls.back().material == Ref<Material>(material) &&
                        m_drawCalls.back().texture == Ref<Texture>(texture);
    if (!goesOn) {
      // Only takes a name out of the pool; the new draw call is named after its own material or
      // texture. If a, b and c were given back and two draw calls are built, c and b go and a
      // stays idle.
      if (!DrawCallPool().idle.empty()) DrawCallPool().idle.pop_back();
      m_drawCalls.push_back({NameOf(material, texture), material, texture});
    }
    ++m_drawCalls.back().widgetCount;
  }
  m_isDrawn = true;
  m_drawnChanges = GetNode().ChangesBelow();
}

const std::vector<KitDrawCall>& KitPanel::DrawCalls() {
  Refresh();
  return m_drawCalls;
}

std::vector<std::string> KitPanel::ActiveDrawCallNames() {
  std::vector<std::string> names;
  for (KitPanel* panel : g_shown) {
    for (const KitDrawCall& call : panel->DrawCalls()) names.push_back(call.name);
  }
  return names;
}

std::vector<std::string> KitPanel::IdleDrawCallNames() {
  // All panels come up to date before the pool is read, as each rebuild both gives names back and
  // takes some.
  for (KitPanel* panel : g_shown) panel->Refresh();
  return DrawCallPool().idle;
}

void KitPanel::OnEnabled() {
  Drawable::OnEnabled();
  g_shown.push_back(this);
  m_isDrawn = false;
}

void KitPanel::OnDisabled() {
  Drawable::OnDisabled();
  std::erase(g_shown, this);
  for (KitDrawCall& old : m_drawCalls) DrawCallPool().idle.push_back(std::move(old.name));
  m_drawCalls.clear();
  m_isDrawn = false;
}

}  // namespace Engine
