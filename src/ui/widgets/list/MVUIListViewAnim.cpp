/*
 * Animates the nodes of list items with tweens, which it keeps per item in m_tweenDict until they
 * end. Begin gets the tweens from Play, marks the item with the animation type and stores the
 * finish callback beside them. Both ways out lead through End: the completion of an item's last
 * tween, and a stop from outside. Init has to come before a horizontal first show for its curves
 * to be there; until they are, that show is a plain slide.
 */
#include "ui/widgets/list/MVUIListViewAnim.h"

#include "assets/resources/ResMgr.h"
#include "engine/content/Template.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/widgets/AnimCurve.h"
#include "ui/widgets/FadeGroup.h"
#include "ui/widgets/layout/MVUIUtils.h"

using Engine::Axis;
using Engine::Node;
using Engine::TweenHandle;
using Engine::Vector2;
using Engine::Vector3;
using Widgets::Along;
using Widgets::With;

namespace {

// The eases of the horizontal first show, for all list views.
struct ListCurves {
  bool hasInitAnimCurve = false;
  std::shared_ptr<const Engine::Curve> scaleAnimCurve, alphaAnimCurve, positionAnimCurve;
};

// A curve whose child or AnimCurve is missing becomes null, and PlayHorizontalNewItemAnim then
// does without it.
void TakeListCurves(Engine::Asset* asset) {
  const auto* content = dynamic_cast<Engine::Template*>(asset);
  if (!content) return;
  const auto curveOf = [&](std::string_view name) {
    const Node* child = content->Root().Find(name);
    const AnimCurve* holder = child ? child->Get<AnimCurve>() : nullptr;
    return holder ? holder->curve : nullptr;
  };
  ListCurves& curves = Engine::FreshState<ListCurves>();
  curves.scaleAnimCurve = curveOf("list_view_scale_curve");
  curves.alphaAnimCurve = curveOf("list_view_alpha_curve");
  curves.positionAnimCurve = curveOf("list_view_position_curve");
}

// The start counts at once, before any delay that the caller adds, so a waiting item already
// stands at `from`.
TweenHandle SlideItem(Node& node, Vector2 from, Vector2 to, float seconds) {
  node.Rect()->SetAnchoredPosition(from);
  return Engine::Tweens::MoveAnchoredTo(&node, to, seconds);
}

TweenHandle GrowItem(Node& node, float seconds) {
  node.SetLocalScale({});
  return Engine::Tweens::ScaleTo(&node, Vector3::One, seconds);
}

Engine::CanvasGroup& GetCanvasGroup(Node& node) {
  return *node.GetOrAdd<Engine::CanvasGroup>();
}

void PutAtRest(const MVUIListViewItem& item) {
  item.trans->Rect()->SetAnchoredPosition(item.pos);
  item.trans->SetLocalScale(Vector3::One);
  if (auto* group = item.trans->Get<Engine::CanvasGroup>()) group->SetAlpha(1);
}

TweenHandle FadeItemIn(Node& node, float seconds) {
  GetCanvasGroup(node).SetAlpha(0);
  return Widgets::FadeGroup(GetCanvasGroup(node), 1, seconds);
}

}  // namespace

void MVUIListViewAnimDefault::Init() {
  // The flag is shared by all instances and set before the load, so the curves are requested once,
  // even if that load brings none.
  if (std::exchange(Engine::FreshState<ListCurves>().hasInitAnimCurve, true)) return;
  ResMgr::LoadObject("UI/Scene/MainCity/city_anim_curve", &TakeListCurves);
}

void MVUIListViewAnimDefault::Begin(MVUIListViewAnimType animType, const Widgets::ListItems& itemList,
                                    FinishCallback onFinish) {
  for (int32_t i = 0; i < std::ssize(itemList); ++i) {
    // With maxAnimIdx 4, places 0 to 3 slide in. Items without a node use up places too, since `i`
    // counts the whole list.
    if (animType == MVUIListViewAnimType::New && maxAnimIdx > 0 && i == maxAnimIdx) break;
    MVUIListViewItem* item = itemList[i].get();
    if (!item->trans) continue;
    Tweens tweens = Play(animType, *item, i);
    if (tweens.empty()) continue;
    // The raw `item` is kept alive by the shared pointer that is stored with the tweens below.
    tweens.back()->OnComplete([weak = weak_from_this(), item] {
      if (const auto self = weak.lock()) self->End(item, true);
    });
    item->animState = animType;
    m_tweenDict.Set(item, {itemList[i], std::move(tweens), onFinish});
  }
}

void MVUIListViewAnimDefault::StopAllAnim() {
  for (MVUIListViewItem* item : m_tweenDict.Keys()) End(item, false);
}

void MVUIListViewAnimDefault::StopAnim(MVUIListViewItem& item) {
  End(&item, false);
}

// A finished animation leaves the node where the tweens brought it and calls onFinish. A stopped
// one puts the item at rest and reports nothing, except a removal, which counts as finished either
// way.
void MVUIListViewAnimDefault::End(MVUIListViewItem* item, bool isFinished) {
  Running* found = m_tweenDict.Find(item);
  if (!found) return;
  // The entry goes before the tweens are killed and the callback runs, so a nested call for this
  // item finds nothing and can't end it twice. `running` also keeps `item` valid until the end.
  const Running running = std::move(*found);
  m_tweenDict.Remove(item);
  const bool isRemoval = std::exchange(item->animState, MVUIListViewAnimType::None) == MVUIListViewAnimType::Remove;
  for (const TweenHandle& tween : running.tweens) tween->Kill();
  if (!isFinished && !isRemoval && item->trans) PutAtRest(*item);
  if (isFinished || isRemoval) running.onFinish(running.item);
}

auto MVUIListViewAnimDefault::Play(MVUIListViewAnimType animType, const MVUIListViewItem& item, int32_t order) const
    -> Tweens {
  switch (animType) {
    case MVUIListViewAnimType::New:
      return ScrollAxis() == Axis::Horizontal ? PlayHorizontalNewItemAnim(item, order) : PlayNewItemAnim(item, order);
    case MVUIListViewAnimType::Add:
      return PlayAddItemAnim(item);
    case MVUIListViewAnimType::Move:
      return PlayMoveItemAnim(item);
    case MVUIListViewAnimType::Remove:
      return PlayRemoveItemAnim(item);
    default:
      return {};
  }
}

// The items are visible from the start and slide into their places. The fade doesn't begin at 0, as the others do, so
// it normally runs from 1 to 1 and only shows on an item that has been dimmed.
auto MVUIListViewAnimDefault::PlayNewItemAnim(const MVUIListViewItem& item, int32_t order) const -> Tweens {
  constexpr float kSeconds = 0.15f;
  const float delay = 0.02f * static_cast<float>(order);
  return {Widgets::FadeGroup(GetCanvasGroup(*item.trans), 1, kSeconds)->SetDelay(delay),
          SlideItem(*item.trans, item.pos + Vector2{-50, 0}, item.pos, kSeconds)->SetDelay(delay)};
}

auto MVUIListViewAnimDefault::PlayHorizontalNewItemAnim(const MVUIListViewItem& item, int32_t order) const -> Tweens {
  constexpr float kSeconds = 2, kRise = 10;
  const ListCurves& curves = Engine::FreshState<ListCurves>();
  Node& node = *item.trans;
  Tweens tweens;
  if (curves.alphaAnimCurve) tweens.push_back(FadeItemIn(node, kSeconds)->SetEase(curves.alphaAnimCurve));
  if (curves.positionAnimCurve) {
    tweens.push_back(
        Engine::Tweens::MoveAnchoredAxisTo(&node, 1, item.pos.y + kRise, kSeconds)->SetEase(curves.positionAnimCurve));
  } else {
    tweens.push_back(SlideItem(node, item.pos - Vector2{0, kRise}, item.pos, kSeconds));
  }
  // The scale goes last because its delay makes it end last: with a horizontalAnimDelay of 0.1,
  // item 3 is done at 2.3 s, its other tweens at 2 s.
  if (curves.scaleAnimCurve) {
    const float delay = horizontalAnimDelay * static_cast<float>(order);
    tweens.push_back(GrowItem(node, kSeconds)->SetEase(curves.scaleAnimCurve)->SetDelay(delay));
  }
  return tweens;
}

// Scaling works about the pivot, which meanwhile travels from the edge point to item.pos. As long
// as both tweens share their duration and ease, the edge stands still and the item unfolds from
// it.
auto MVUIListViewAnimDefault::PlayAddItemAnim(const MVUIListViewItem& item) const -> Tweens {
  Node& node = *item.trans;
  return {GrowItem(node, UPDATE_ANIM_DURATION), FadeItemIn(node, UPDATE_ANIM_DURATION),
          SlideItem(node, EdgePoint(item), item.pos, UPDATE_ANIM_DURATION)};
}

auto MVUIListViewAnimDefault::PlayMoveItemAnim(const MVUIListViewItem& item) const -> Tweens {
  Vector2 start = item.previousPos;
  if (start == item.pos) {
    // It had no place before, and comes from just beyond the viewport's far edge.
    const Axis axis = ScrollAxis();
    const float farEdge =
        -Along(axis, MVUIUtils::GetLocalPos(contentTrans)) - TowardStart() * Along(axis, MVUIUtils::GetSize(viewTrans));
    // The way from the item's near edge to its pivot, as a share of its size. With TowardStart()
    // 1, the content at 300 and a viewport of 600, farEdge is -900; a pivot of 0.5 gives -0.5
    // here, so an item of 100 starts at -950, just outside.
    const float pivotFromEdge = Along(axis, item.trans->Rect()->Pivot()) - (TowardStart() + 1) / 2;
    start = With(axis, farEdge + pivotFromEdge * Along(axis, item.rect.Size()), start);
  }
  return {SlideItem(*item.trans, start, item.pos, UPDATE_ANIM_DURATION)};
}

// The reverse of PlayAddItemAnim. The node ends with scale and alpha 0, which End doesn't restore
// after a removal.
auto MVUIListViewAnimDefault::PlayRemoveItemAnim(const MVUIListViewItem& item) const -> Tweens {
  Node& node = *item.trans;
  return {Engine::Tweens::ScaleTo(&node, {}, UPDATE_ANIM_DURATION),
          Widgets::FadeGroup(GetCanvasGroup(node), 0, UPDATE_ANIM_DURATION),
          SlideItem(node, item.pos, EdgePoint(item), UPDATE_ANIM_DURATION)};
}

// Every direction but Horizontal counts as vertical, None included.
Axis MVUIListViewAnimDefault::ScrollAxis() const {
  return direction == MVUIScrollView::Direction::Horizontal ? Axis::Horizontal : Axis::Vertical;
}

float MVUIListViewAnimDefault::TowardStart() const {
  return Along(ScrollAxis(), Widgets::ScrollSigns(horizontalRevert, verticalRevert));
}

// The middle of the edge at which the item meets its predecessor.
Vector2 MVUIListViewAnimDefault::EdgePoint(const MVUIListViewItem& item) const {
  // From the pivot to the centre, then half a size toward the predecessor. In a vertical list with
  // TowardStart() 1, a centred pivot and a size of 200 by 100, the result is item.pos + (0, 50).
  const Vector2 fromPivot = Vector2{0.5f, 0.5f} - item.trans->Rect()->Pivot() + With(ScrollAxis(), TowardStart() / 2);
  return item.pos + Widgets::Times(fromPivot, item.rect.Size());
}
