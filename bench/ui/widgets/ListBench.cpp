// A list must not get slower with its length or its age, and a layout pass must be linear in the nodes.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/TypeInfo.h"
#include "support/Compare.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/list/MVUIListView.h"

namespace {

using Engine::Node;

// A null parent makes the box the root of its own tree, as the canvases and the window below are.
Node* MakeBox(std::string_view name, Node* parent, Engine::Vector2 size) {
  Node* node = Node::Make(name, parent);
  node->MakeRect().SetSize(size);
  return node;
}

// Serves for the list and for the scroll view around it. The fields are set before InitClipProxy
// is called.
template <class View>
View* MakeScrolling(Node* parent) {
  Node* node = MakeBox("view", parent, {300, 600});
  node->Add<Engine::RectangleMask>();
  auto* view = node->Add<View>();
  view->content = MakeBox("content", node, {300, 600});
  view->direction = MVUIScrollView::Direction::Vertical;
  view->Draggable(true);
  view->InitClipProxy();
  return view;
}

// On a canvas of its own, which is hidden.
MVUIListView* MakeRowList(int32_t rows, bool isInScrollView) {
  Node* canvas = MakeBox("canvas", nullptr, {1334, 750});
  // Hidden from the beginning, so that frames run for one list don't include the others.
  // ScrollToAndFro shows it for as long as it needs it.
  canvas->SetActive(false);
  canvas->Add<Engine::Canvas>();
  // In the nested case the list becomes a child of the outer view's content, so there is one more
  // scroll view and mask above its rows.
  auto* list =
      MakeScrolling<MVUIListView>(isInScrollView ? MakeScrolling<MVUIScrollView>(canvas)->content.Get() : canvas);
  Node* row = MakeBox("row", list->content, {300, 100});
  row->Add<Engine::Image>();
  MakeBox("icon", row, {80, 80})->Add<Engine::Image>();
  // The colour depends on the index, so a row's node has to change whenever it is used for a
  // neighbouring row.
  const auto tint = [](Node* node, Engine::Value, int32_t index) {
    node->Get<Engine::Image>()->SetColour({static_cast<float>(index % 7) / 7, 1, 1});
  };
  list->AddItemsByIndexOneType("row", true, rows, list->AddSetItemFunc(tint));
  list->UpdateView(true);
  return list;
}

// Frames of 40 units each, a hundred in one direction and a hundred back. Only this list is shown meanwhile.
void ScrollToAndFro(MVUIListView& list, int frames) {
  list.GetNode().Root()->SetActive(true);
  for (int frame = 0; frame < frames; ++frame) {
    // A hundred steps of 40 units are 4,000, or 40 rows, and the next hundred undo them. The
    // number of frames should be a multiple of 200, or the list ends elsewhere than it began.
    list.ScrollRelative(0, frame % 200 < 100 ? 40 : -40);
    Engine::FrameLoop::Run(0.02, 0.02);
  }
  list.GetNode().Root()->SetActive(false);
}

void ListScrollsNearItsEnd(benchmark::State& state) {
  MVUIListView *longList = MakeRowList(100'000, state.range(0)), *shortList = MakeRowList(100, state.range(0));
  // Leaves 100 rows up to the end, more than the 40 that the scrolling covers, so it doesn't run
  // against the end.
  longList->PreviewIndex(99'900, true, {});
  // Fifty times to and fro make the long list old before it is timed, while the short one only
  // gets a single warm-up. A cost that grows with use would thus show in the ratio.
  ScrollToAndFro(*longList, 10'000);
  ScrollToAndFro(*shortList, 200);
  Compare(
      state, "x list of 100", [&] { ScrollToAndFro(*longList, 200); }, [&] { ScrollToAndFro(*shortList, 200); });
  // Stays at zero if neither length nor age leaves additional nodes in the content.
  state.counters["more nodes"] = longList->content->ChildCount() - shortList->content->ChildCount();
  Engine::SceneControl::Reset();
}
BENCHMARK(ListScrollsNearItsEnd)
    ->ArgName("inScrollView")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

void ListIsFilledAndJumpsToItsEnd(benchmark::State& state) {
  // The time includes taking the lists down, and the scene is empty again for the next round.
  const auto fill = [](int32_t lists, int32_t rows) {
    for (int32_t i = 0; i < lists; ++i) MakeRowList(rows, false)->PreviewIndex(rows - 1, true, {});
    Engine::Scene::Clear();
    Engine::FrameLoop::Run(0.02, 0.02);
  };
  // 100,000 rows on either side. The ten lists also pay ten times for their canvas and view, so a
  // linear list comes out at 1 or a little below.
  Compare(
      state, "x ten of 10,000", [&] { fill(1, 100'000); }, [&] { fill(10, 10'000); });
  Engine::SceneControl::Reset();
}
BENCHMARK(ListIsFilledAndJumpsToItsEnd)->UseManualTime()->Unit(benchmark::kMillisecond);

// Panels of nine flowed boxes, each as tall as its rows.
MVUILayoutTree MakeWindowTree(int nodes) {
  const auto add = [](Node* parent, Engine::Vector2 size) {
    auto* layout = MakeBox("box", parent, size)->Add<MVUILayout>();
    layout->m_align = MVUILayout::Align::Auto;
    return layout;
  };
  Node& window = add(nullptr, {1334, 750})->GetNode();
  // A panel and its nine boxes are ten nodes, so 10,000 gives 1,000 panels, and the window comes
  // on top.
  for (int i = 0; i < nodes / 10; ++i) {
    // The height of 1 is only a start, as m_autoHeight lets the panel follow its rows. At most
    // three boxes of 80 fit side by side into 300, which makes at least three rows.
    MVUILayout* panel = add(&window, {300, 1});
    panel->m_autoHeight = true;
    for (int box = 0; box < 9; ++box) add(&panel->GetNode(), {80, 30});
  }
  MVUILayoutTree tree;
  // The tree is collected once here, so the benchmark times the layout passes and not the
  // collecting.
  MVUILayout::GetLayoutTree(&window, tree);
  return tree;
}

void WindowIsLaidOut(benchmark::State& state) {
  const MVUILayoutTree large = MakeWindowTree(10'000), small = MakeWindowTree(1'000);
  const auto passes = [](const MVUILayoutTree& tree, int count) {
    for (int i = 0; i < count; ++i) MVUILayout::UpdateView(tree);
  };
  // One pass over 10,001 nodes against ten over 1,001, which is nearly the same number, so a
  // linear pass gives a ratio close to 1.
  Compare(
      state, "x ten of 1,000", [&] { passes(large, 1); }, [&] { passes(small, 10); });
  Engine::SceneControl::Reset();
}
BENCHMARK(WindowIsLaidOut)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
