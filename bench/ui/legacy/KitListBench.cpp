// A list view of the older kit must not get slower with its length.

#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitPicture.h"
#include "engine/physics/Collider.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/TypeInfo.h"
#include "support/Compare.h"
#include "ui/legacy/list/MVListView.h"
#include "ui/widgets/older/RenderContainer.h"

namespace {

using Engine::Node;

// Returns a list that is filled and already stands at its last row. The view is 600 units high and
// a row 100, so about six rows show at a time.
MVListView2* MakeKitList(int32_t rows) {
  Node* node = Node::Make("view");
  auto* list = node->Add<MVListView2>();
  list->m_direction = ScrollDirction::Vertical;
  Node* content = list->m_objects_panel_trans = Node::Make("content", node);
  content->Add<Engine::KitPanel>()->SetBaseRegion({0, 0, 300, 600});
  content->Add<Engine::KitScrollView>();
  content->Add<RenderContainer>()->m_size = {300, 600};
  Node* drag = list->m_drag_scrollview_trans = Node::Make("drag", node);
  drag->Add<Engine::BoxCollider>();
  drag->Add<Engine::KitScrollDragRelay>();
  // The pattern of the rows, which AddItems below refers to by this name.
  Node* row = Node::Make("row", content);
  row->Add<RenderContainer>()->m_size = {300, 100};
  row->Add<Engine::KitSprite>()->SetSize(300, 100);

  // Neighbouring rows get different colours, as index % 7 changes with each row, so a node that is
  // used for another row has real work to do. Row 8 gets 1/7.
  const auto tint = [](Node* instance, Engine::Value, int32_t index) {
    instance->Get<Engine::KitSprite>()->SetColour({static_cast<float>(index % 7) / 7, 1, 1});
  };
  // The values are all empty; only their number matters, since tint goes by the index.
  list->List().AddItems("row", true, std::vector<Engine::Value>(rows), tint, {});
  list->UpdateView(true);
  list->List().PreviewIndex(rows - 1, true, {}, {}, -1);
  return list;
}

// Frames of 100 units each, fifty towards the beginning and fifty back. Only this list is shown meanwhile.
void ScrollKitList(MVListView2& list) {
  list.GetNode().SetActive(true);
  for (int frame = 0; frame < 200; ++frame) {
    // Fifty steps of 100 units cover 5,000, which fits into the 10,000 of the short list. The
    // steps cancel out after 100 frames, so each call ends where it began and can be repeated.
    list.MoveRelative(0, frame % 100 < 50 ? -100 : 100, 0);
    Engine::FrameLoop::Run(0.02, 0.02);
  }
  list.GetNode().SetActive(false);
}

void KitListScrollsNearItsEnd(benchmark::State& state) {
  MVListView2 *longList = MakeKitList(100'000), *shortList = MakeKitList(100);
  // Both lists are scrolled once untimed, so nodes that are made on the first way through don't
  // count.
  ScrollKitList(*longList);
  ScrollKitList(*shortList);
  Compare(
      state, "x list of 100", [&] { ScrollKitList(*longList); }, [&] { ScrollKitList(*shortList); });
  // Zero when both lists get by with the same number of nodes. One node for each row would give
  // 99,900.
  state.counters["more nodes"] =
      longList->m_objects_panel_trans->ChildCount() - shortList->m_objects_panel_trans->ChildCount();
  Engine::SceneControl::Reset();
}
BENCHMARK(KitListScrollsNearItsEnd)->UseManualTime()->Unit(benchmark::kMillisecond);

void KitListIsFilledAndJumpsToItsEnd(benchmark::State& state) {
  // Clearing the scene and the frame after it are timed as well, so taking the lists down counts
  // like filling them, and no round inherits nodes from the last.
  const auto fill = [](int32_t lists, int32_t rows) {
    for (int32_t i = 0; i < lists; ++i) MakeKitList(rows);
    Engine::Scene::Clear();
    Engine::FrameLoop::Run(0.02, 0.02);
  };
  // Both sides fill 100,000 rows, so a cost that grows faster than the length shows as a ratio
  // above 1.
  Compare(
      state, "x ten of 10,000", [&] { fill(1, 100'000); }, [&] { fill(10, 10'000); });
  Engine::SceneControl::Reset();
}
BENCHMARK(KitListIsFilledAndJumpsToItsEnd)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
