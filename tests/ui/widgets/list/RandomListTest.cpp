// Seeded random operations, scrolls and frames on a list view. After each, the list must agree with a plain model.

#include <set>

#include "engine/motion/Tweens.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/list/ListWorld.h"

namespace {

// Bits: horizontal, horizontally reverted, vertically reverted, hiding by moving.
class RandomList : public ListWorld, public testing::WithParamInterface<int> {
 protected:
  // The length of an item follows from its data: the templates "s" and "l" are static, "d" is sized by its callback.
  static const char* KindOf(int32_t id) { return id % 3 == 0 ? "s" : id % 3 == 1 ? "l" : "d"; }
  // For "d" the length is 30 to 150: id 5 gives 30 + 5 * 20 = 130.
  static float LengthOf(int32_t id) { return id % 3 == 0 ? 40 : id % 3 == 1 ? 170 : 30 + id % 7 * 20; }

  RandomList() {
    // Tests one bit of the parameter: 5 is 1 + 4, horizontal with the vertical revert set.
    const auto flag = [](int bit) { return std::string(GetParam() & bit ? "'true'" : "'false'"); };
    std::string templates;
    for (const auto& [name, length] : {std::pair{"s", "40"}, {"l", "170"}, {"d", "1"}}) {
      // The 1 for "d" is a placeholder that the callback overwrites, so an item that is placed
      // before it is measured shows up as an error in Check.
      const std::string size = GetParam() & 1 ? std::string(length) + " 600" : "300 " + std::string(length);
      templates += "<Node name='" + std::string(name) + "' size='" + size + "'><Image/></Node>";
    }
    MakeList(std::string(GetParam() & 1 ? "direction='Horizontal'" : "direction='Vertical'") +
                 " _horizontalRevert=" + flag(2) + " _verticalRevert=" + flag(4),
             templates, "UseGameObjectActive=" + flag(8));
    if (GetParam() % 3 == 0) list->SetReuseByHash();
  }

  int32_t Below(size_t end) { return random.Below(0, static_cast<int32_t>(end)); }
  Vector2 OnAxis(float length) const { return Widgets::With(axis, length); }
  bool IsStatic(int32_t id) const { return id % 3 != 2; }

  void Refresh(bool resetPos, bool needAnim) {
    // About one id in six goes and up to 24 come in at random places, so most rows survive a
    // refresh and have to be matched with their old nodes.
    std::erase_if(model, [&](int32_t) { return Below(6) == 0; });
    for (int32_t count = Below(25); count > 0; --count)
      model.insert(model.begin() + Below(model.size() + 1), Below(400));
    for (const int32_t id : model) list->AddItems(KindOf(id), IsStatic(id), {id}, fill, hash);
    list->UpdateView(resetPos, needAnim);
  }

  void ChangeItems() {
    const int32_t index = Below(model.size()), id = Below(400);
    // An empty model only allows an addition, which does not use the index.
    const int32_t choice = model.empty() ? 0 : Below(5);
    if (choice == 0) {
      model.push_back(id);
      list->AddExtraItems(KindOf(id), IsStatic(id), {id}, fill, hash);
    } else if (choice == 1) {
      model.erase(model.begin() + index);
      // The index is given twice and must still remove just one item.
      list->RemoveItems({index, index});
    } else if (choice == 2) {
      list->ReplaceItems({index}, KindOf(id), IsStatic(id), {model[index] = id}, fill, hash);
    } else if (choice == 3) {
      // Adding 3 keeps the remainder by 3 and so the template, which UpdateItem does not change.
      // For "d" the length still becomes another one.
      list->UpdateItem(index, model[index] += 3, {}, hash);
    } else {
      list->RestoreItem();
      list->UpdateView(false, Below(2));
    }
  }

  void DoSomething() {
    switch (Below(11)) {
      case 0:
        return Refresh(Below(4) == 0, Below(2));
      case 1:
      case 2:
        return ChangeItems();
      case 3:
        // The index can be one past the end, and in an empty list there is no valid one at all.
        return list->PreviewIndex(Below(model.size() + 1), Below(3) != 0, {});
      case 4:
        return list->ScrollTo(OnAxis(Below(4000)));
      case 5:
        // Often no item has this name, and then the list has to stay as it is.
        list->PreviewTrans(AddParam(Below(400)) + "l", true, {}, 0.0f);
        return;
      case 6:
        return world.Step(Below(20));
      case 7:
        if (Below(2)) list->ScrollTo(OnAxis(Below(4000)));
        list->ResetScroll();
        return world.Step();
      // Three of the eleven numbers end here, so scrolling is the most frequent operation. Several
      // others return without a frame, and Check then sees the list right after the call.
      default:
        const Vector2 way = OnAxis(random.Between(-300, 400));
        list->ScrollRelative(way.x, way.y);
        return world.Step();
    }
  }

  void Check() {
    ASSERT_EQ(list->Items().size(), model.size());
    const float viewStart = Widgets::Along(axis, list->GetScrollPos());
    const float viewEnd = viewStart + Widgets::Along(axis, SizeOf(&list->GetNode()));
    const float sign = -Widgets::Along(axis, Widgets::ScrollSigns(list->HorizontalRevert, list->VerticalRevert));
    std::set<const Node*> held;
    // The three templates are the children 0 to 2, so rows have to come after them.
    int32_t lastSibling = 2;
    float start = 0;
    // The step of the loop adds the length, so `start` stays right when the body leaves early with
    // continue.
    for (size_t i = 0; i < model.size(); start += LengthOf(model[i++])) {
      SCOPED_TRACE(i);
      const MVUIListViewItem& item = *list->Items()[i];
      const bool isInView = start < viewEnd && start + LengthOf(model[i]) > viewStart;
      // Rows in view must be shown, but more may be shown than are in view.
      ASSERT_TRUE(item.isShown || !isInView);
      // A node is either shown or kept in the cache, never both, and an item in neither state has
      // none.
      ASSERT_EQ(item.isShown + item.inCache, item.trans ? 1 : 0);
      if (!item.trans) continue;
      ASSERT_TRUE(held.insert(item.trans).second);
      if (item.isShown) {
        // The shown rows have to lie among the children in the order of the items.
        ASSERT_GT(item.trans->SiblingIndex(), std::exchange(lastSibling, item.trans->SiblingIndex()));
        ASSERT_EQ(item.trans->Name(), AddParam(model[i]) + KindOf(model[i]));
      }
      // Place and scale are only settled once the animation is over.
      if (item.IsAnimating()) continue;
      ASSERT_NEAR(Widgets::Along(axis, PlaceOf(item.trans)), sign * (start + LengthOf(model[i]) / 2), 0.01);
      ASSERT_TRUE(item.trans->IsActive() && item.trans->LocalScale() == Engine::Vector3::One);
    }
    // Rows that have left the list may still be shrinking, so stray nodes are looked for only when
    // nothing moves.
    if (!Engine::Tweens::Live().empty()) return;
    for (const Node* node : list->content->Children()) {
      const Vector2 inView(list->GetNode().ToLocal(node->Position()));
      // A node without an item has to be inactive or, where hiding works by moving, far away. This
      // covers the templates too.
      ASSERT_TRUE(held.contains(node) || !node->IsActive() || inView.Length() > 5000) << node->Name();
    }
  }

  const Engine::Axis axis = GetParam() & 1 ? Engine::Axis::Horizontal : Engine::Axis::Vertical;
  // The seed depends on the parameter alone, so a failing run can be repeated.
  Engine::Random random{static_cast<uint64_t>(GetParam()) + 1};
  std::vector<int32_t> model;
  const Widgets::SetItemFunc fill = [this](Node* node, Engine::Value data, int32_t) {
    const int32_t id = *data.AsInt32();
    node->SetName(AddParam(id) + node->Name());
    // Sets the length along the list and keeps the size across it.
    node->Rect()->SetSize(Widgets::With(axis, LengthOf(id), SizeOf(node)));
  };
  // Some items share a hash, and some have none.
  const MVUIListView::GetHashFunc hash = [](Engine::Value data) { return *data.AsInt32() % 10 ? data.Text() : ""; };
};

TEST_P(RandomList, EveryItemInViewHasItsOwnNodeAtItsPlace) {
  Refresh(true, false);
  for (int step = 0; step < 1500; ++step) {
    DoSomething();
    // A failed ASSERT only leaves Check. The wrapper ends the test at the first bad step, before
    // later ones blur the cause.
    ASSERT_NO_FATAL_FAILURE(Check()) << "step " << step;
  }
  // Bounds the nodes that are left after all the steps, so they cannot pile up unnoticed.
  EXPECT_LT(list->content->ChildCount(), 120);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
}

// Covers the sixteen combinations of the four bits.
INSTANTIATE_TEST_SUITE_P(AllDirections, RandomList, testing::Range(0, 16));

}  // namespace
