#pragma once

#include <memory>
#include <vector>

#include "engine/values/Dictionary.h"
#include "ui/widgets/list/MVUIListViewItem.h"
#include "ui/widgets/scroll/MVUIScrollView.h"

// Moves the nodes of a list view's items in an animated refresh. The list view decides which items those are and gives
// them their nodes. While an item's animState is not None, it keeps its node even outside the window.
class MVUIListViewAnim {
 public:
  using FinishCallback = Engine::Callback<void(const Widgets::ListItem&)>;

  static void Describe(Engine::TypeInfo<MVUIListViewAnim>& type);
  virtual ~MVUIListViewAnim() = default;

  // Of the list view; see MVUIListView::InitAnim.
  MVUIScrollView::Direction direction = MVUIScrollView::Direction::None;
  Engine::Ref<Engine::Node> viewTrans, contentTrans;
  bool horizontalRevert = false, verticalRevert = false;

  virtual void Init() = 0;
  virtual void Begin(MVUIListViewAnimType animType, const Widgets::ListItems& itemList, FinishCallback onFinish) = 0;
  // The items take their final places, sizes and alphas, since nothing else would: a list that is hidden meanwhile
  // isn't filled anew when it is shown. Removals are finished, so that their nodes get back to the pool.
  virtual void StopAllAnim() = 0;
  virtual void StopAnim(MVUIListViewItem& item) = 0;  // it is about to lose its node, or was placed anew
};

// Items slide in when a refresh scrolls back to the start; in others they grow in, glide to their new places and shrink
// away.
class MVUIListViewAnimDefault final : public MVUIListViewAnim,
                                      public std::enable_shared_from_this<MVUIListViewAnimDefault> {
 public:
  static constexpr float UPDATE_ANIM_DURATION = 0.3f;

  static void Describe(Engine::TypeInfo<MVUIListViewAnimDefault>& type);

  float horizontalAnimDelay = 0;  // between two items of a horizontal list that slide in
  int32_t maxAnimIdx = -1;        // above 0: only so many items slide in

  void Init() override;
  void Begin(MVUIListViewAnimType animType, const Widgets::ListItems& itemList, FinishCallback onFinish) override;
  void StopAllAnim() override;
  void StopAnim(MVUIListViewItem& item) override;

 private:
  // The last tween ends the item's animation. As it is also the last to step, the others have arrived by then.
  using Tweens = std::vector<std::shared_ptr<Engine::Tween>>;
  struct Running {
    Widgets::ListItem item;
    Tweens tweens;
    FinishCallback onFinish;
  };

  Tweens Play(MVUIListViewAnimType animType, const MVUIListViewItem& item, int32_t order) const;
  Tweens PlayNewItemAnim(const MVUIListViewItem& item, int32_t order) const;
  Tweens PlayHorizontalNewItemAnim(const MVUIListViewItem& item, int32_t order) const;
  Tweens PlayAddItemAnim(const MVUIListViewItem& item) const;
  Tweens PlayMoveItemAnim(const MVUIListViewItem& item) const;
  Tweens PlayRemoveItemAnim(const MVUIListViewItem& item) const;
  void End(MVUIListViewItem* item, bool isFinished);

  Engine::Axis ScrollAxis() const;
  float TowardStart() const;  // the sign of the way to an item's predecessor
  Engine::Vector2 EdgePoint(const MVUIListViewItem& item) const;

  Engine::Dictionary<MVUIListViewItem*, Running> m_tweenDict;
};
