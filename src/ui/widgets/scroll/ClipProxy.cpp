/*
 * Receives the cull, clip and softness calls for one graphic and repeats them on a set of listed
 * graphics; a new clip also sets the clip area on a set of listed materials. FixClipRect cuts the
 * rectangle down by the extra clipper before it is used or passed on. The Add functions fill the
 * two sets, which hold references by object id, and entries whose object is gone leave when a set
 * is next walked. AddMaskGraphic marks the own mask at its end, so the mask has to be found first.
 */
#include "ui/widgets/scroll/ClipProxy.h"

#include <algorithm>

#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/render/Renderer.h"
#include "engine/values/Rectangles.h"
#include "ui/root/paths/Effects.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/ScopedFlag.h"

using Engine::CanvasParts;
using Engine::Node;
using Engine::Rectangle;
using Engine::Vector4;

namespace {

// Destroyed objects leave the set on the way.
template <class T, class Action>
void ForEachLiving(Engine::Dictionary<int32_t, Engine::Ref<T>>& set, const Action& act) {
  for (const auto& entry : set) {
    if (T* member = entry.value) {
      act(*member);
    } else {
      // The key is copied, because a reference into the entry would not outlive its removal.
      set.Remove(int32_t{entry.key});
    }
  }
}

}  // namespace

void ClipProxy::FindMask() {
  // A mask once found is kept; the search runs again only while the reference is empty.
  if (!m_ownMask) m_ownMask = GetNode().GetAbove<Engine::RectangleMask>(true);
}

void ClipProxy::SetExtraClipper(Engine::RectangleMask* clipper) {
  m_extraClipper = clipper;
}

void ClipProxy::ForcePerformClipping() {
  if (m_ownMask) m_ownMask->MarkState();
}

void ClipProxy::AddMaskGraphic(Node& trans, bool force, bool ignoreSelf) {
  // `ignoreSelf` counts only with `force`, and leaves out graphics on `trans` itself, not those
  // below it.
  if (force) {
    UiRoot::ForEach<Graphic>(trans, UiRoot::Scope::Active, [&](Graphic& graphic) {
      if (!ignoreSelf || &graphic.GetNode() != &trans) Add(graphic);
    });
  } else {
    FindMask();
    // The search only looks downwards, so whether `trans` already lies below a nested canvas has
    // to be worked out from its ancestors.
    SearchMaskGraphicUnderCanvas(trans, IsUnderNestedCanvas(trans));
  }
  ForcePerformClipping();
}

void ClipProxy::Add(Graphic& graphic) {
  // The searched nodes can include the proxy's own, and its overrides already serve the proxy
  // itself.
  if (&graphic != this) m_maskableSet.Set(graphic.Id(), &graphic);
}

// Whether a canvas lies between the node and the own mask. What is below another mask there is not the proxy's.
bool ClipProxy::IsUnderNestedCanvas(const Node& trans) const {
  bool hasCanvas = false;
  for (const Node* node = trans.Parent(); node; node = node->Parent()) {
    // The nearest mask decides. A canvas directly below the own mask gives true, but another mask
    // in between gives false. The mask is tested before the canvas, so a canvas on the mask's own
    // node does not count as nested.
    if (const auto* mask = PartOf(*node, &CanvasParts::mask)) return hasCanvas && mask == m_ownMask;
    hasCanvas |= PartOf(*node, &CanvasParts::canvas) != nullptr;
  }
  return false;
}

void ClipProxy::SearchMaskGraphicUnderCanvas(const Node& trans, bool underCanvas) {
  const bool isMaskNode = m_ownMask && &m_ownMask->GetNode() == &trans;
  underCanvas = underCanvas || (!isMaskNode && PartOf(trans, &CanvasParts::canvas));
  if (Graphic* graphic = underCanvas ? PartOf(trans, &CanvasParts::graphic) : nullptr) Add(*graphic);
  // Comes after the graphic is added: a graphic on another mask's node is still listed, but
  // nothing below it. The own mask's node does not stop the search.
  if (!isMaskNode && PartOf(trans, &CanvasParts::mask)) return;
  for (const Node* child : trans.Children()) SearchMaskGraphicUnderCanvas(*child, underCanvas);
}

void ClipProxy::AddAllEffMaterial(Node& trans) {
  // Inactive renderers count too, unlike the graphics above. A material shared by several
  // renderers is listed once, by its id.
  UiRoot::ForEach<Engine::Renderer>(trans, UiRoot::Scope::All, [&](Engine::Renderer& renderer) {
    for (Engine::Material* material : renderer.OwnMaterials()) {
      if (material) m_effMaterialSet.Set(material->Id(), material);
    }
  });
}

Rectangle ClipProxy::FixClipRect(const Rectangle& rect) const {
  if (!m_extraClipper) return rect;
  const Rectangle outer = m_extraClipper->CanvasRectangle();
  const Vector4 padding = m_extraClipper->Padding();
  // Padding moves the outer edges inwards. With `rect` from x 0 to 100, an outer mask from 50 to
  // 200 and a left padding of 10, the part from 60 to 100 remains.
  const Rectangle common = CommonPart(rect, Rectangle::FromMinMax(outer.Min() + Engine::Vector2{padding.x, padding.y},
                                                                  outer.Max() - Engine::Vector2{padding.z, padding.w}));
  return common.width > 0 && common.height > 0 ? common : Rectangle();
}

Vector4 ClipProxy::GetEffClipArea() const {
  const Vector4 own = MVUINew::CalcClipArea(m_ownMask);
  if (!m_extraClipper) return own;
  const Vector4 outer = MVUINew::CalcClipArea(m_extraClipper);
  // The larger minimum and the smaller maximum bound the common part: (0, 0, 10, 10) and (5, -5,
  // 20, 8) give (5, 0, 10, 8). Areas that merely touch count as having nothing in common.
  const Vector4 common{std::max(own.x, outer.x), std::max(own.y, outer.y), std::min(own.z, outer.z),
                       std::min(own.w, outer.w)};
  return common.x < common.z && common.y < common.w ? common : Vector4();
}

void ClipProxy::UpdateEffClip() {
  const Vector4 area = GetEffClipArea();
  ForEachLiving(m_effMaterialSet, [&](Engine::Material& material) { material.SetVector("_Area", area); });
}

template <class Action>
void ClipProxy::PassOn(const Action& act) {
  // The nested call still applies the rectangle to its own graphic; it just does not walk the list
  // again.
  if (m_isPassingOn) return;  // two proxies may list each other
  const Widgets::ScopedFlag passingOn(m_isPassingOn);
  ForEachLiving(m_maskableSet, act);
}

void ClipProxy::Cull(const Rectangle& clip, bool isValid) {
  const Rectangle fixed = FixClipRect(clip);
  Graphic::Cull(fixed, isValid);
  PassOn([&](Graphic& graphic) { graphic.Cull(fixed, isValid); });
}

void ClipProxy::SetClip(const Rectangle& clip, bool isValid) {
  const Rectangle fixed = FixClipRect(clip);
  Graphic::SetClip(fixed, isValid);
  PassOn([&](Graphic& graphic) { graphic.SetClip(fixed, isValid); });
  // Materials take an area in world coordinates, so it is worked out from the masks instead of
  // from `fixed`.
  if (!m_effMaterialSet.IsEmpty()) UpdateEffClip();
}

void ClipProxy::SetClipSoftness(Engine::Vector2 softness) {
  Graphic::SetClipSoftness(softness);
  PassOn([&](Graphic& graphic) { graphic.SetClipSoftness(softness); });
}
