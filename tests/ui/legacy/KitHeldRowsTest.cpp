#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitInput.h"
#include "ui/legacy/KitWorld.h"
#include "ui/legacy/widgets/MVGrid.h"
#include "ui/legacy/widgets/MVList.h"
#include "ui/widgets/list/HeldRowsGame.h"

namespace {

template <class World>
class KitHeldRows : public HeldRowsGame<World> {
 protected:
  using Node = Engine::Node;
  using Vector2 = Engine::Vector2;

  static std::string Row() {
    return World::Box("row", 300, 90,
                      "<Node name='button'><KitSprite width='60' height='60'/><BoxCollider size='60 60 "
                      "0'/></Node><Node name='text'><KitLabel/></Node><Node name='field'><KitInput/></Node>");
  }

  void TypeInto(Node& row) override { row.template GetBelow<Engine::KitInput>()->SetSelected(true); }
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
  const Node* FrontAt(Vector2 screenPoint) override { return Engine::KitEventCamera::HitAt(screenPoint).node; }
  void Bind(Node* button, int32_t id) override {
    Engine::KitEventRelay::Of(*button).listeners.click = {};
    Engine::KitEventRelay::Of(*button).listeners.click.Add([this, id](Node*) { this->Hear(id); });
  }
};

class KitListViewRows : public KitHeldRows<KitViewWorld> {
 protected:
  KitListViewRows() { BuildView("MVListView", "Vertical", Row()); }

  Legacy::VirtualList& List() {
    return IsFirst() ? dynamic_cast<MVListView&>(*view).List() : dynamic_cast<MVListView2&>(*view).List();
  }
  const Node* CameraNode() const override { return At(IsFirst() ? "view/mover" : "camera"); }

  void Show(bool resetPos) override {
    const Legacy::VirtualList::HashFunc hash = [](Engine::Value value) { return std::optional(value.Text()); };
    List().AddItems("row", Below(2), Values(), fill, KnowsIds() && Below(2) ? hash : Legacy::VirtualList::HashFunc());
    List().UpdateView(resetPos, Below(4) == 0);
  }
  bool Change(int32_t index) override {
    if (Below(2)) {
      List().PreviewIndex(index, true, {}, {}, -1);
    } else {
      model[index] = NewId();
      List().ReplaceItems({index}, "row", Below(2), {model[index]}, fill, {});
    }
    return true;
  }
};

TEST_P(KitListViewRows, HearTypingAndTaps) {
  TypeWhileItChanges();
  Play(300);
}
INSTANTIATE_TEST_SUITE_P(Generation, KitListViewRows, testing::Values(1, 2));

class KitListRows : public KitHeldRows<KitWorld> {
 protected:
  void Show(bool) override {
    auto* list = At("widget")->Get<MVList>();
    auto* grid = At("widget")->Get<MVGrid>();
    if (list) list->AddItems("row", Values(), fill);
    if (list) list->UpdateView();
    if (grid) grid->AddItems("row", Values(), fill, [](Node*, int32_t) {});
    if (grid) grid->UpdateView(3, 0);
  }
};

TEST_F(KitListRows, HearTypingAndTapsInAList) {
  BuildScreen(
      "<Node name='widget'><MVList m_objects_panel_trans='widget/panel'/><RenderContainer m_size='300 50'/>"
      "<Node name='panel'><RenderContainer m_size='300 50' m_auto_height='true' m_pivot='CenterCenter'/>" +
      Row() + "</Node></Node>");
  TypeWhileItChanges();
  Play(300);
}

TEST_F(KitListRows, HearTypingAndTapsInATable) {
  BuildScreen(
      "<Node name='widget'><MVGrid m_objects_panel_trans='widget/rows' m_grid_root_trans='widget/rows' "
      "m_grid_pool_root='widget/pool' m_row_width='1000' m_col_style='1:3'/><RenderContainer/><Node "
      "name='rows'><RenderContainer m_size='1000 0' m_auto_height='true'/></Node><Node name='pool'>" +
      Box("grid_list_item", 1000, 90,
          "<Node name='cell_content'><Node name='cell_item_content'/><Node name='cell_line_content'/></Node>") +
      Box("row_line_item", 1000, 2) + "<Node name='cell_item'/>" + Box("cell_line", 2, 2) + Row() + "</Node></Node>");
  TypeWhileItChanges();
  Play(300);
}

}  // namespace
