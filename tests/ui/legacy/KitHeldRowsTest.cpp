/*
 * Runs one shared game of typing, tapping and changing records against several list widgets: both
 * generations of the scrolling list view, MVList and MVGrid. HeldRowsGame drives the game and
 * calls the hooks here to press, type and look things up, while each fixture's Show hands the
 * model's records to its own widget. The templates from Rows() have to be in the built screen
 * before Show runs, because records refer to them by name. One further test leaves the game aside
 * and swaps a row's template under a resting finger.
 */
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitInput.h"
#include "ui/legacy/KitWorld.h"
#include "ui/legacy/widgets/MVGrid.h"
#include "ui/legacy/widgets/MVList.h"
#include "ui/widgets/list/HeldRowsGame.h"

namespace {

// Answers the game's questions by means of KitInput, KitLabel and KitEventRelay. ScreenPlace and
// ScreenAreaOf both go through CameraNode(), so a fixture whose rows are seen by another camera
// overrides that alone.
template <class World>
class KitHeldRows : public HeldRowsGame<World> {
 protected:
  using Node = Engine::Node;
  using Vector2 = Engine::Vector2;

  // Both templates have the same button, text and field, and end with an empty child that bears
  // the template's own name. That child tells which template an instance came from, whatever the
  // instance itself is called.
  static std::string Rows() {
    const std::string parts =
        "<Node name='button'><KitSprite width='60' height='60'/><BoxCollider size='60 60 "
        "0'/></Node><Node name='text'><KitLabel/></Node><Node name='field'><KitInput/></Node>";
    return World::Box("row", 300, 90, parts + "<Node name='row'/>") +
           World::Box("done", 300, 70, parts + "<Node name='done'/>");
  }

  void TypeInto(Node& row) override { row.template GetBelow<Engine::KitInput>()->SetSelected(true); }
  // The input sits on the row's child "field", so the parent of its node is the row. Null while
  // nothing is edited.
  const Node* TypedInto() const override {
    const auto* input = Engine::KitInput::Edited();
    return input ? input->GetNode().Parent() : nullptr;
  }

  void SetText(Node& row, const std::string& text) override {
    row.template GetBelow<Engine::KitLabel>(true)->SetText(text);
  }
  virtual const Node* CameraNode() const { return this->At("camera"); }
  Vector2 ScreenPlace(const Node* button) override {
    return Vector2(CameraNode()->template Get<Engine::Camera>()->WorldToScreen(button->Position()));
  }
  Engine::Rectangle ScreenAreaOf(const Node& row) override {
    // The size is taken as pixels, so this holds for an unscaled row whose camera shows one unit
    // as one pixel. A row of 300 by 90 centred at 640, 360 reaches from 490, 315 to 790, 405.
    const Vector2 size = row.Get<RenderContainer>()->m_size, centre = ScreenPlace(&row);
    return Engine::Rectangle::FromMinMax(centre - size / 2, centre + size / 2);
  }
  const Node* FrontAt(Vector2 screenPoint) override { return Engine::KitEventCamera::HitAt(screenPoint).node; }
  void Bind(Node* button, int32_t id) override {
    // An instance may be filled again for another record. Without emptying the listeners first,
    // one tap would also be heard under the earlier id.
    Engine::KitEventRelay::Of(*button).listeners.click = {};
    Engine::KitEventRelay::Of(*button).listeners.click.Add([this, id](Node*) { this->Hear(id); });
  }
};

class KitListViewRows : public KitHeldRows<KitViewWorld> {
 protected:
  KitListViewRows() { BuildView("MVListView", "Vertical", Rows()); }

  Legacy::VirtualList& List() {
    // The casts are to references, so a view of the wrong generation throws std::bad_cast instead
    // of giving null.
    return IsFirst() ? dynamic_cast<MVListView&>(*view).List() : dynamic_cast<MVListView2&>(*view).List();
  }
  const Node* CameraNode() const override { return At(IsFirst() ? "view/mover" : "camera"); }

  void Show(bool resetPos) override {
    const Legacy::VirtualList::HashFunc hash = [](Engine::Value value) { return std::optional(value.Text()); };
    // Ids are passed only if the model knows them, and even then by a draw, so that the list is
    // played both with and without them.
    const auto hashOf = KnowsIds() && Below(2) ? hash : Legacy::VirtualList::HashFunc();
    AddAll([&](const auto& name, const auto& value) { List().AddItems(name, Below(2), value, fill, hashOf); });
    List().UpdateView(resetPos, Below(4) == 0);
  }
  bool Change(int32_t index) override {
    if (Below(2)) {
      List().PreviewIndex(index, true, {}, {}, -1);
    } else {
      // The model changes first, since the template and the value passed below are both read from
      // it.
      ChangeModelAt(index);
      List().ReplaceItems({index}, TemplateOf(model[index]), Below(2), {model[index]}, fill, {});
    }
    return true;
  }
};

TEST_P(KitListViewRows, HearTypingAndTaps) {
  TypeWhileItChanges();
  Play(300);
}

// Nothing tells where it has gone, and only rows out of view have its template.
TEST_P(KitListViewRows, ForgetNoRowThatIsReplacedUnderAFinger) {
  const Legacy::VirtualList::Values days(40, Engine::Table{{"gold", 5}});
  std::vector<Engine::Ref<Node>> rows;
  // Keeps every instance that gets filled, of either template, so that the loop at the end can
  // also judge those the list no longer shows.
  const auto fillDay = [&](Node* row, const Engine::Value&, int32_t) { rows.emplace_back(row); };
  List().AddItems("row", true, days, fillDay, {});
  List().UpdateView(true, false);
  world.Step(2);
  const Vector2 finger = ScreenPlace(rows.front()->Find("button"));
  Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, finger);
  world.Step();
  // The record changes its template while the touch is still down on the row's button; the touch
  // ends only afterwards.
  List().ReplaceItems({0}, "done", true, {days.front()}, fillDay, {});
  Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, finger);
  world.Step();
  List().AddItems("done", true, days, fillDay, {});
  List().UpdateView(true, false);
  // By now all records use "done", so an active instance without that child would be a "row" the
  // list has lost track of.
  for (Node* row : rows) EXPECT_TRUE(row->Find("done") || !row->IsActiveInHierarchy());
}
INSTANTIATE_TEST_SUITE_P(Generation, KitListViewRows, testing::Values(1, 2));

class KitListRows : public KitHeldRows<KitWorld> {
 protected:
  // The widget node carries either an MVList or an MVGrid, so one of the two pointers is null and
  // its calls are skipped.
  void Show(bool) override {
    auto* list = At("widget")->Get<MVList>();
    auto* grid = At("widget")->Get<MVGrid>();
    AddAll([&](const auto& name, const auto& value) {
      if (list) list->AddItems(name, value, fill);
      if (grid) grid->AddItems(name, value, fill, [](Node*, int32_t) {});
    });
    if (list) list->UpdateView();
    if (grid) grid->UpdateView(3, 0);
  }
};

TEST_F(KitListRows, HearTypingAndTapsInAList) {
  BuildScreen(
      "<Node name='widget'><MVList m_objects_panel_trans='widget/panel'/><RenderContainer m_size='300 50'/>"
      "<Node name='panel'><RenderContainer m_size='300 50' m_auto_height='true' m_pivot='CenterCenter'/>" +
      Rows() + "</Node></Node>");
  TypeWhileItChanges();
  Play(300);
}

TEST_F(KitListRows, HearTypingAndTapsInATable) {
  // Unlike in the list, where the row templates lie in the panel that shows them, here they lie in
  // the pool beside the grid's own templates for lines and cells.
  BuildScreen(
      "<Node name='widget'><MVGrid m_objects_panel_trans='widget/rows' m_grid_root_trans='widget/rows' "
      "m_grid_pool_root='widget/pool' m_row_width='1000' m_col_style='1:3'/><RenderContainer/><Node "
      "name='rows'><RenderContainer m_size='1000 0' m_auto_height='true'/></Node><Node name='pool'>" +
      Box("grid_list_item", 1000, 90,
          "<Node name='cell_content'><Node name='cell_item_content'/><Node name='cell_line_content'/></Node>") +
      Box("row_line_item", 1000, 2) + "<Node name='cell_item'/>" + Box("cell_line", 2, 2) + Rows() + "</Node></Node>");
  TypeWhileItChanges();
  Play(300);
}

}  // namespace
