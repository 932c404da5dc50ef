/*
 * Fits rectangles to their surroundings or their content: to the parent less a padding, to a size
 * fitter that other nodes follow, or to a label's text. For labels, a change of the vertices leads
 * to AdjustSize, which remembers the text and width that it handled last and does nothing while
 * they still hold. SizeHiddenLabels brings hidden labels through the same step before something
 * measures them.
 */
#include "ui/widgets/layout/Sizing.h"

#include <cmath>

#include "engine/canvas/LayoutGroup.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/paths/Effects.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/ScopedFlag.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/text/MVUIImgText.h"

using Engine::Node;
using Engine::NodeRectangle;
using Engine::Vector2;

void Widgets::ParentFilling::Apply() const {
  if (!node || !node->Rect() || !node->Parent() || !node->Parent()->Rect()) return;
  const Vector2 own = node->Rect()->Size(), room = node->Parent()->Rect()->Size() - padding;
  // An axis that is not filled keeps its own size. A parent 300 wide with a padding of 20 gives
  // 280.
  if (fillsWidth || fillsHeight) node->Rect()->SetSize({fillsWidth ? room.x : own.x, fillsHeight ? room.y : own.y});
}

Widgets::ParentFilling MVUIFillParent::Filling() {
  return {&GetNode(), FillWidth, FillHeight, {PaddingWidth, PaddingHeight}};
}

void UIContentSizeFitter::OnRectangleChanged() {
  SizeFitter::OnRectangleChanged();
  SynchronizationRectHeight();
}

void UIContentSizeFitter::SynchronizationRectHeight() {
  const Node& node = GetNode();
  // A fitter that names its own node has no follower: it would add `m_extraHight` to its own
  // height on every pass.
  const auto follower = [&](const Node* other) { return other && other != &node ? other->Rect() : nullptr; };
  if (NodeRectangle* rect = follower(m_synHeightRect)) {
    rect->SetSizeDelta({rect->SizeDelta().x, NodeRectangle::Of(node).SizeDelta().y + m_extraHight.y});
  }
  NodeRectangle* rect = follower(m_synWidthRect);
  // The fight game's rich text stands in a later folder.
  auto* richText = rect ? dynamic_cast<Engine::LayoutSource*>(node.Get("UIRichText")) : nullptr;
  if (!richText) return;
  const float width =
      m_staticWigth != 0 ? m_staticWigth : richText->WishFor(Engine::Axis::Horizontal).preferred + m_extraHight.x;
  rect->SetSizeDelta({width, rect->SizeDelta().y});
}

void ScaleController::SetScale() {
  GetNode().SetLocalScale(GetNode().LocalScale() * Scale);
  if (!std::exchange(m_hasSet, true)) UiRoot::ScaleActiveParticles(GetNode(), Scale);
}

void MVUITextAutoSize::OnCreated() {
  text = GetNode().Get<MVUIImgText>();
  if (m_missing.Check(text, *this, "MVUIImgText")) {
    text->RegisterVertexChangedCallback({this, &MVUITextAutoSize::OnTextChange});
  }
}

void MVUITextAutoSize::OnDestroyed() {
  if (text) text->UnRegisterVertexChangedCallback({this, &MVUITextAutoSize::OnTextChange});
}

void MVUITextAutoSize::Init() {
  if (!text) text = GetNode().Get<MVUIImgText>();
  AdjustSize();
}

void MVUITextAutoSize::OnTextChange() {
  // AdjustSize sets a size, which can change the mesh and lead back here; the flag ends that
  // circle.
  if (!m_verticesUpdating) AdjustSize();
}

void MVUITextAutoSize::AdjustSize() {
  if (!m_missing.Check(text, *this, "MVUIImgText")) return;
  MVUIImgText& label = *text;
  Vector2 size = label.Rect().Size();
  const bool wraps = label.Horizontal() == Engine::HorizontalOverflow::Wrap;
  // The width matters only to a wrapping label, whose height depends on it. Before the first run
  // `m_rawText` holds nothing, so it equals no text, not even an empty one.
  if (m_rawText == label.WrittenUnits() && (!wraps || std::abs(size.x - m_oldWidth) < 0.001f)) return;

  // Leaving before the text is remembered lets a later call size the label once no group does.
  if (Engine::LayoutGroup::GivesSizeTo(GetNode())) return;

  m_rawText = label.WrittenUnits();
  const Widgets::ScopedFlag updating(m_verticesUpdating);
  if (!wraps) size.x = label.PreferredWidth();
  if (label.Vertical() == Engine::VerticalOverflow::Overflow) size.y = label.PreferredHeight();
  label.Rect().SetSize(size);
  // The width just set is the one to compare with, so the label's own resizing does not count as a
  // change.
  m_oldWidth = size.x;
}

void MVUITextAutoSize::CatchUpWhileHidden() {
  if (!IsEnabled()) return;
  if (!text) text = GetNode().Get<MVUIImgText>();
  if (text) text->CatchUpWhileHidden();
  AdjustSize();
}

void Widgets::SizeHiddenLabels(const Node& node) {
  if (node.IsActiveInHierarchy()) return;
  UiRoot::ForEach<MVUITextAutoSize>(node, UiRoot::Scope::Measured, &MVUITextAutoSize::CatchUpWhileHidden);
}
