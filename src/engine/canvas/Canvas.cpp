/*
 * Keeps the list of enabled canvases and the graphics that each one draws, both in drawing order.
 * Nothing is sorted at the moment of a change: setters and MarkOrder only mark the shared list or
 * a canvas's own lists as out of date, and All and Graphics rebuild them on the next request. A
 * canvas without its own sorting is drawn as part of the one above it, up to the canvas that
 * Leader finds.
 */
#include "engine/canvas/Canvas.h"

#include <algorithm>

#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/CanvasStage.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeOrder.h"
#include "engine/values/Rectangles.h"

namespace Engine {
namespace {

// The enabled, active canvases, in drawing order until something changes.
struct ShownCanvases {
  std::vector<Canvas*> canvases;
  bool isSorted = true;
};
ShownCanvases shown;

void SortShown() {
  struct Entry {
    Canvas* canvas;
    DrawPlace place;
  };
  std::vector<Entry> entries;
  for (Canvas* canvas : shown.canvases) {
    entries.push_back({canvas, canvas->Place()});
  }
  std::ranges::sort(entries, {}, &Entry::place);
  std::ranges::transform(entries, shown.canvases.begin(), &Entry::canvas);
  shown.isSorted = true;
}

}  // namespace

Canvas::Canvas() {
  CanvasStage::Join();
}

void Canvas::AtJoining() {
  EnterPart(&CanvasParts::canvas, *this);
}
void Canvas::AtDestruction() {
  LeavePart(&CanvasParts::canvas, *this);
}

void Canvas::OnEnabled() {
  Drawable::OnEnabled();
  shown.canvases.push_back(this);
  MarkOrder(GetNode());
  FollowCamera();
}
void Canvas::OnDisabled() {
  Drawable::OnDisabled();
  std::erase(shown.canvases, this);
  MarkOrder(GetNode());
}

void Canvas::SetOwnSorting(bool own) {
  MarkOrder(GetNode());
  m_hasOwnSorting = own;
  MarkOrder(GetNode());
}
void Canvas::SetSortingLayer(int32_t layer) {
  m_sortingLayer = layer;
  shown.isSorted = false;
}
std::string Canvas::SortingLayerName() const {
  return Scene::SortingLayerName(SortingLayer());
}
void Canvas::SetSortingLayerName(const std::string& name) {
  SetSortingLayer(Scene::SortingLayerByName(name));
}
void Canvas::SetSortingOrder(int32_t order) {
  m_sortingOrder = order;
  shown.isSorted = false;
}

// A canvas without its own sorting is drawn by its leader, so it is never shown by itself unless
// it is the root. On the way up every canvas must be enabled and, if there is a camera, on a layer
// that it shows. The topmost then decides: in the world any camera will do, but not null;
// otherwise the camera must equal its own, and null matches null.
bool Canvas::IsShownBy(const Camera* camera) const {
  if (!m_hasOwnSorting && !IsRoot()) return false;
  const Canvas* root = this;
  for (const Node* node = &GetNode(); node; node = node->Parent()) {
    const Canvas* canvas = PartOf(*node, &CanvasParts::canvas);
    if (!canvas) continue;
    if (!canvas->IsEnabled() || (camera && !camera->Shows(node->Layer()))) return false;
    root = canvas;
  }
  return root->m_mode == CanvasMode::InWorld ? camera != nullptr : root->m_camera.Get() == camera;
}

DrawPlace Canvas::Place() const {
  return {.layer = SortingLayer(),
          .order = SortingOrder(),
          .kind = DrawPlace::Kind::Canvas,
          .tree = TreeOrder::Of(GetNode())};
}

std::optional<DrawPlace> Canvas::FindPlace(const CameraView& view) const {
  if (!IsShownBy(&view.camera)) return {};
  return Place();
}

// Disabled canvases count here, and so for Leader and Root, whereas Of skips them.
Canvas* Canvas::Above() const {
  for (const Node* node = GetNode().Parent(); node; node = node->Parent()) {
    if (Canvas* canvas = PartOf(*node, &CanvasParts::canvas)) return canvas;
  }
  return nullptr;
}
const Canvas& Canvas::Leader() const {
  const Canvas* above = m_hasOwnSorting ? nullptr : Above();
  return above ? above->Leader() : *this;
}
Canvas& Canvas::Root() const {
  Canvas* above = Above();
  return above ? above->Root() : const_cast<Canvas&>(*this);
}

Canvas* Canvas::Of(const Node& node) {
  for (const Node* at = &node; at; at = at->Parent()) {
    if (Canvas* canvas = EnabledPartOf(*at, &CanvasParts::canvas)) return canvas;
  }
  return nullptr;
}

std::vector<Canvas*> Canvas::All() {
  if (!shown.isSorted) SortShown();
  return shown.canvases;
}

void Canvas::UpdateAll() {
  CanvasStage::Update();
}

void Canvas::MarkOrder(Node& node) {
  // A node inside canvas B with its own sorting, itself inside A, marks only B; B's own node marks
  // A as well.
  shown.isSorted = false;
  for (const Node* at = &node; at; at = at->Parent()) {
    Canvas* canvas = PartOf(*at, &CanvasParts::canvas);
    if (!canvas) continue;
    canvas->m_orderIsCurrent = false;
    // The canvases above don't draw its content, but whether they draw the canvas itself may be what has changed.
    if (canvas->m_hasOwnSorting && at != &node) return;
  }
}

const std::vector<Graphic*>& Canvas::Graphics() {
  if (!m_orderIsCurrent) {
    // Set before collecting, so that a MarkOrder during it isn't lost.
    m_orderIsCurrent = true;
    m_graphics.clear();
    m_clipped.clear();
    m_masks.clear();
    if (IsActiveAndEnabled()) Collect(GetNode(), nullptr, &Leader() == this);
  }
  return m_graphics;
}

// Goes depth first, so a node comes before its children and these before its next sibling. mask is
// passed by value: a mask clips what is below it, but neither its siblings nor its own graphic,
// which is handled before it. Only a leader hands out masks, since a nested canvas collects
// graphics that its leader lists too.
void Canvas::Collect(Node& node, RectangleMask* mask, bool isLeader) {
  if (const NodeRectangle* rectangle = node.Rect()) {
    const CanvasParts& parts = rectangle->parts;
    const bool isOther = parts.canvas && parts.canvas != this;
    // The whole branch is left out, as that canvas draws it itself or is disabled.
    if (isOther && (parts.canvas->m_hasOwnSorting || !parts.canvas->IsEnabled())) return;
    if (parts.graphic && parts.graphic->IsEnabled()) {
      m_graphics.push_back(parts.graphic);
      if (isLeader && parts.graphic->SetMask(mask)) m_clipped.push_back(parts.graphic);
    }
    if (isLeader && parts.mask && parts.mask->IsEnabled()) {
      parts.mask->m_outer = mask;
      mask = parts.mask;
      m_masks.push_back(mask);
    }
  }
  for (Node* child : node.Children()) {
    if (child->IsActiveInHierarchy()) Collect(*child, mask, isLeader);
  }
}

void Canvas::Clip() {
  // Called to bring the lists up to date. Collect adds outer masks before inner ones, so an inner
  // mask is updated after its m_outer.
  Graphics();
  for (RectangleMask* mask : m_masks) mask->Update(*this);
  // A copy: graphics that forward the clip rectangle may change what the canvas shows.
  const std::vector<Graphic*> clipped = m_clipped;
  for (Graphic* graphic : clipped) graphic->FollowMask();
}

Rectangle Canvas::RectangleOf(const Node& node) const {
  return RectangleOf(node, node.Rect() ? node.Rect()->Rect() : Rectangle());
}
// Carries the four corners up through each parent by scale, turn and place, and stops before the
// root, so the result is in the root's own coordinates. A corner at (10, 5) under a scale of 2 and
// a place of (100, 0) comes to (120, 10).
Rectangle Canvas::RectangleOf(const Node& node, const Rectangle& local) const {
  const Node& root = Root().GetNode();
  std::array<Vector3, 4> corners;
  std::ranges::copy(CornersOf(local), corners.begin());
  for (const Node* at = &node; at && at != &root; at = at->Parent()) {
    const Vector3 place = at->LocalPosition(), scale = at->LocalScale();
    const Quaternion turn = at->LocalRotation();
    const bool isTurned = turn.x != 0 || turn.y != 0 || turn.z != 0;  // hardly any rectangle is rotated
    for (Vector3& corner : corners) {
      corner = Vector3::Scale(corner, scale);
      corner = place + (isTurned ? turn * corner : corner);
    }
  }
  // Takes the upright box around the corners: a rectangle of 4 by 2, turned by 90 degrees in its
  // plane, gives one of 2 by 4.
  const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
  const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
  return Rectangle::FromMinMax({left, bottom}, {right, top});
}

}  // namespace Engine
