/*
 * Checks how UI windows keep their depth, layer and size, and how the pieces inside them follow.
 * The fixture builds a window from markup and sets its depth; the tests then call the window, its
 * view component or the static layer adapter. Results are read back from sibling order, sorting
 * orders, layers and sizes, or from notes in a trace. Some changes show at once and others only
 * after a step of the world, so where a step stands matters.
 */
#include "engine/device/Screen.h"
#include "engine/pointer/Pointers.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/SpriteRenderer.h"
#include "ui/root/windows/ILoadLateUpdate.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/windows/DepthHelpers.h"
#include "ui/widgets/windows/IUIWindowListener.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"
#include "ui/widgets/windows/MVUIWindow.h"
#include "ui/widgets/windows/ViewBase.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class WindowSpy : public Engine::Component, public IUIWindowListener, public ILoadLateUpdate {
 public:
  Engine::Callback<void()> inLastPass;
  void OnWindowOpen(bool isFirstOpen) override { World::Note(isFirstOpen ? "first open" : "open"); }
  void OnWindowClose() override { World::Note("close"); }
  void OnLoadLateUpdate() override { inLastPass(); }
};

class WidgetWindows : public WidgetWorld {
 protected:
  MVUIWindow* MakeWindow(const std::string& name, int32_t depth, const std::string& inside = "") {
    Node* node =
        Build("<Node name='" + name + "' layer='5' size='1334 750'><MVUIWindow/><ViewBaseLua/>" + inside + "</Node>");
    node->Get<MVUIWindow>()->SetDepth(depth);
    return node->Get<MVUIWindow>();
  }
  static Texts WindowOrder() { return ActiveChildren(MVUIManager::root()->Find("Closed")); }

  const std::string effect = R"(<Node name='effect' layer='5'><Canvas ownSorting='true' sortingOrder='1'/>
    <Node name='spark'><SpriteRenderer sortingOrder='3'/></Node></Node>)";
};

TEST_F(WidgetWindows, AStaticDepthPlacesTheWindowAmongTheVisibleOnes) {
  MakeWindow("a", 2000);
  MakeWindow("b", 3000);
  MVUIWindow* window = MakeWindow("c", 9);
  window->SetStaticDepth(2500);
  EXPECT_THAT(WindowOrder(), ElementsAre("a", "c", "b"));
  window->SetStaticDepth(-4);
  EXPECT_THAT(WindowOrder(), ElementsAre("c", "a", "b"));
  EXPECT_EQ(window->SortingOrder(), 0);
  // b is no longer visible, so its depth of 3000 doesn't hold c back: only a at 2000 counts, and c
  // goes to the end.
  window->GetNode().Parent()->Find("b")->SetLayer(MVUIWindow::GetUIHideLayer());
  window->SetStaticDepth(2500);
  EXPECT_THAT(WindowOrder(), ElementsAre("a", "b", "c"));
}

TEST_F(WidgetWindows, AnAutomaticDepthLiesAboveTheVisibleWindowsOfItsBand) {
  MVUIWindow* window = MakeWindow("c", 0);
  window->SetAutoDepth(2, 5);
  EXPECT_EQ(window->Depth(), 2000);
  MakeWindow("a", 2000);
  MakeWindow("b", 6000);
  window->SetSiblingIndex(-1);
  // a at 2000 is the highest other window in the band, so c gets 2000 + 1000. b at 6000 lies
  // outside; counted, it would push c above itself.
  window->SetAutoDepth(2, 5);
  EXPECT_EQ(window->Depth(), 3000);
  EXPECT_THAT(WindowOrder(), ElementsAre("a", "c", "b"));
}

TEST_F(WidgetWindows, EffectsFollowTheDepthOfTheirWindow) {
  Node& window = MakeWindow("Bag_uiwindow", 5000, effect + "<Node name='bare'><SpriteRenderer/></Node>")->GetNode();
  const auto orders = [&] {
    return std::vector{window.Get<Engine::Canvas>()->SortingOrder(),
                       window.Find("effect")->Get<Engine::Canvas>()->SortingOrder(),
                       window.Find("effect/spark")->Get<Engine::Renderer>()->SortingOrder(),
                       window.Find("bare")->Get<Engine::Renderer>()->SortingOrder()};
  };
  // The canvas comes to lie 20 above the window's depth, the renderer below it 64 and the bare one
  // 1. The same distances hold at depth 7000.
  MVUILayerAdapter::AdaptEffect(window.Find("effect"), 2);
  MVUILayerAdapter::AdaptEffect(window.Find("bare"));
  EXPECT_THAT(orders(), ElementsAre(5000, 5020, 5064, 5001));
  world.Step();
  window.Get<ViewBase>()->SetWinDepth(7000);
  EXPECT_THAT(orders(), ElementsAre(7000, 7020, 7064, 7001));

  // One more offset is worth 20 to the renderer, 64 + 20 = 84, while the canvas stays 20 above. No
  // frame follows and the window is inactive, so the new depth has to reach the pieces within the
  // call itself.
  MVUILayerAdapter::AdaptEffectChildrenOffsetOrder(window.Find("effect"), 1);
  window.SetActive(false);
  window.Get<ViewBase>()->SetWinDepth(1000);
  EXPECT_THAT(orders(), ElementsAre(1000, 1020, 1084, 1001));
  EXPECT_THAT(TakeErrors(), IsEmpty());

  window.SetActive(true);
  // An offset as large as the interval between windows would lift the effect out of its own
  // window's range. It is refused with an error, and the renderer stays at 1000 + 1.
  MVUILayerAdapter::AdaptEffect(window.Find("bare"), 1000);
  EXPECT_THAT(TakeErrors(), ElementsAre("特效(bare/bare)的sortingOrder大于窗口间隔(1000),请使用菜单修复特效layer层级"));
  EXPECT_EQ(orders()[3], 1001);
  MVUILayerAdapter::AdaptEffectChildrenOffsetOrder(window.Find("bare"), 1);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Bag_uiwindow/bare")));
}

TEST_F(WidgetWindows, ACopiedEffectListsItselfWithItsOwnOrders) {
  MVUIWindow* window = MakeWindow("Bag_uiwindow", 5000, effect);
  Node* original = window->GetNode().Find("effect");
  MVUILayerAdapter::AdaptEffect(original, 2);
  // The original already carries 5064 when it is copied. The copy must not take that for its own
  // order: it ends at 2000 + 64.
  const Node* copy = Engine::Instantiate(*original, &window->GetNode());
  world.Step();
  window->SetDepth(2000);
  EXPECT_EQ(copy->GetBelow<Engine::Renderer>()->SortingOrder(), 2064);
}

TEST_F(WidgetWindows, ACanvasThatLeavesTheOrderKeepsItsOwn) {
  MVUIWindow* window = MakeWindow("Bag_uiwindow", 5000, effect);
  Node* node = window->GetNode().Find("effect");
  MVUILayerAdapter::RemoveSortEntryByTransform(node);  // before the first frame
  node->Get<Engine::Canvas>()->SetSortingOrder(7);
  // Two frames let start-up hooks run. If one of them listed the canvas again, the new depth would
  // overwrite the 7.
  world.Step(2);
  window->SetDepth(2000);
  EXPECT_EQ(node->Get<Engine::Canvas>()->SortingOrder(), 7);
}

TEST_F(WidgetWindows, HidingByLayerMovesAllPiecesAndTellsTheListeners) {
  Node& window =
      MakeWindow("Bag_uiwindow", 0, effect + "<Node name='model'><Node name='eye'><Camera/></Node></Node>")->GetNode();
  auto* view = window.Get<ViewBase>();
  auto* camera = window.GetBelow<Engine::Camera>();
  MVUILayerAdapter::AdaptEffect(window.Find("effect"));
  MVUILayerAdapter::AdaptModelTrans(window.Find("model"));
  MVUILayerAdapter::AdaptModelCamera(camera);
  Widgets::RegisterUIWindowListener(*window.Find("effect"), *window.Add<WindowSpy>());
  const auto layers = [&] {
    return std::vector{window.Layer(), window.Find("effect/spark")->Layer(), window.Find("model/eye")->Layer()};
  };

  view->SetAdaptLayerShow(&window, true);
  Engine::Pointers::Select(window.Find("effect"));
  view->SetAdaptLayerShow(&window, false);
  EXPECT_FALSE(Engine::Pointers::Selected()) << "what is typed now isn't for this window";
  view->SetCameraActive(true);  // only undoes a temporary hiding
  EXPECT_THAT(layers(), testing::Each(MVUIWindow::GetUIHideLayer()));
  EXPECT_FALSE(camera->IsEnabled());
  view->SetAdaptLayerShow(&window, true);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("first open", "close", "open"));
  // Temporary hiding has a layer of its own, so it can be told from a full hiding, which
  // SetCameraActive(true) leaves alone.
  view->SetCameraActive(false);
  EXPECT_THAT(layers(), testing::Each(MVUIWindow::GetUIHideTempLayer()));
  view->SetCameraActive(true);
  EXPECT_THAT(layers(), testing::Each(MVUIWindow::GetUIShowLayer()));
  EXPECT_TRUE(camera->IsEnabled());
  EXPECT_THROW(view->AddWindowListener(*camera), Engine::ArgumentError);
}

TEST_F(WidgetWindows, ANewWindowTakesItsPiecesToItsLayerAndHidesThemWithIt) {
  AddResource("prefab/ui/ui_window/Bag_uiwindow.template",
              "<Node name='Bag_uiwindow' layer='5' size='9 9'>" + effect +
                  "<Node name='model' layer='12'><SpriteRenderer/></Node></Node>");
  world.Run("MVUIManager.InitViewLayer({'Closed', 'Main', 'Loading'})");
  // The last argument picks the view layer by its index from 0, so 1 is 'Main' here.
  Node& window = MVUIManager::CreateWindow("Bag", true, {}, 1)->GetNode();
  auto* inner = window.Find("effect")->Get<Engine::Canvas>();
  auto* spark = window.GetAllBelow<Engine::SpriteRenderer>(true).front();
  const auto sortingLayers = [&] {
    return std::vector{window.Get<Engine::Canvas>()->SortingLayer(), inner->SortingLayer(), spark->SortingLayer()};
  };
  EXPECT_THAT(sortingLayers(), testing::Each(1));
  // Nothing here has called AdaptEffect: creating the window took in its pieces. Without the extra
  // offset of 2 the spark lies 24 above, not 64.
  window.Get<MVUIWindow>()->SetDepth(3000);
  EXPECT_EQ(inner->SortingOrder(), 3020);
  EXPECT_EQ(spark->SortingOrder(), 3024);
  // With 'Back' put in, 'Main' moves from index 1 to 2, and a window that already stands must
  // follow.
  world.Run("MVUIManager.InitViewLayer({'Closed', 'Back', 'Main', 'Loading'})");
  EXPECT_THAT(sortingLayers(), testing::Each(2));

  Node* late = Engine::Instantiate(*window.Find("effect/spark"), &window);
  const auto layers = [&] {
    return std::vector{window.Layer(), inner->GetNode().Layer(), late->Layer(), window.Find("model")->Layer()};
  };
  late->SetLayer(5);
  MVUIWindow::SetAdaptLayerShow(&window, false);
  EXPECT_THAT(layers(), testing::Each(MVUIWindow::GetUIHideLayer()));
  MVUIWindow::SetAdaptLayerShow(&window, true);
  EXPECT_THAT(layers(), ElementsAre(5, 5, 5, 12));
}

TEST_F(WidgetWindows, AViewFitsItsFullPagesToAWideScreen) {
  // The window keeps its height of 750 and widens to 750 * 2340 / 1080 = 1625.
  Engine::Screen::current.width = 2340;
  Engine::Screen::current.height = 1080;
  Engine::Screen::current.safeArea = {0, 0, 2340, 1080};
  const std::string parts = R"(<Node name='head' size='10 90'><Node name='win_title_root' size='10 5'>
    <Node name='cutbar_img' size='10 2'><Image/></Node></Node></Node><Node name='body' size='10 500'/><Node name='foot' size='10 9'/>)";
  Node& window =
      MakeWindow("w", 0,
                 "<Node name='a_page'>" + parts + "</Node><Node name='b_pop_page'>" + parts +
                     "</Node><Node name='back' size='1 30'><MVUIFillParent FillWidth='true' PaddingWidth='25'/></Node>")
          ->GetNode();
  EXPECT_THAT(SizeOf(&window), IsAt(1625, 750));
  EXPECT_THAT(SizeOf(window.Find("a_page/body")), IsAt(1625, 500));
  EXPECT_THAT(SizeOf(window.Find("a_page/head/win_title_root/cutbar_img")), IsAt(1625, 2));
  EXPECT_THAT(SizeOf(window.Find("b_pop_page/body")), IsAt(10, 500));
  // 1625 less the padding of 25. The component that asked for it is gone afterwards, yet the node
  // still follows later changes: 1334 - 25 = 1309.
  EXPECT_THAT(SizeOf(window.Find("back")), IsAt(1600, 30));
  EXPECT_FALSE(window.GetBelow<MVUIFillParent>());
  EXPECT_TRUE(window.Get<ViewBase>()->IsFullView());

  // 1440 : 1080 is narrower than 1334 : 750, so now the width stays and the height grows to 1334 *
  // 1080 / 1440 = 1000.5.
  Engine::Screen::current.width = 1440;  // the window is made smaller
  world.Step();
  EXPECT_THAT(SizeOf(&window), IsAt(1334, 1000.5));
  EXPECT_THAT(SizeOf(window.Find("a_page/body")), IsAt(1334, 500));
  EXPECT_THAT(SizeOf(window.Find("back")), IsAt(1309, 30));
  // Once the size has been set from outside, a change of the screen no longer touches the window.
  window.Rect()->SetSize({800, 600});
  Engine::Screen::current.width = 2340;
  world.Step();
  EXPECT_THAT(SizeOf(&window), IsAt(800, 600));
}

TEST_F(WidgetWindows, ScriptsHearOfTouchesDepthsAndHiding) {
  Node& own = MakeWindow("own", 0, "<Node name='inside' size='50 50' place='-200 0'><Image/></Node>")->GetNode();
  Node& other = MakeWindow("other", 0, "<Node name='outside' size='50 50' place='200 0'><Image/></Node>")->GetNode();
  world.SetGlobal("view", own.Get<ViewBase>());
  world.Run(R"(heard = {}
    local function Note(what) return function(node) heard[#heard + 1] = what .. (node and node.name or "nil") end end
    view:SetTouchSelfCallback(Note("self ")) view:SetTouchOtherCallback(Note("other "))
    ViewBase.SetCameraCallback(function(node, v, show) assert(v == view) Note(tostring(show) .. " ")(node) end))");
  // Both images lie 200 away from the middle and are 50 wide, so the tap on the window itself hits
  // neither. It counts as a touch elsewhere, with nil as the node.
  for (const Node* node : {own.Find("inside"), other.Find("outside"), &own}) Tap(node);
  own.Get<ViewBase>()->SetAdaptLayerShow(&own, false);
  Tap(other.Find("outside"));
  own.Get<ViewBase>()->SetAdaptLayerShow(&own, true);
  // The camera callback is set on ViewBase rather than on one view, so it is cleared here, or it
  // could outlive the view that it was meant for.
  world.Run(
      "view:SetWinDepth(3000) view.node:SetActive(false) view:SetWinAutoDepth(1, 2) ViewBase.SetCameraCallback(nil)");
  EXPECT_EQ(world.Run("return table.concat(heard, ',')"), "self inside,other outside,other nil,true own,false own");
}

TEST_F(WidgetWindows, TheLastPassRunsOnceAfterAllLateHooksAndSurvivesErrors) {
  auto* failing = world.Make("failing")->Add<WindowSpy>();
  auto* spy = world.Make("spy")->Add<WindowSpy>();
  // Adding during the pass is refused with an error, and the exception thrown after it must not
  // keep the later entries from running.
  failing->inLastPass = [&] {
    MVUIManager::AddLastLateUpdate(spy);
    throw Engine::ArgumentError("broken");
  };
  spy->inLastPass = Notes("last pass");
  MakeWindow("w", 0)->GetNode().Get<ViewBase>()->LateUpdateCallback = Notes("late");
  // The spy goes in three times and one removal takes out one entry, so two passes remain for the
  // first frame. The list is then used up, and the second frame brings only the late hook.
  for (WindowSpy* object : {failing, spy, spy, spy}) MVUIManager::AddLastLateUpdate(object);
  MVUIManager::RemoveLastLateUpdate(spy);
  world.Step(2);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("late", "last pass", "last pass", "late"));
  EXPECT_THAT(TakeErrors(), ElementsAre("Exception: Add Load while LateUpdating", HasSubstr("broken")));
}

TEST_F(WidgetWindows, TheVisibleBorderIsMadeAndThenSized) {
  GameWorld::UseResourcesOfGame();
  MVUIVisible::CheckVisible();
  const Node* border = MVUIManager::root()->Find("visible_border");
  ASSERT_TRUE(border);
  // A wrong size makes sure that the frame has something to correct. The expected width is 750 *
  // 16 / 9 = 1333.33.
  border->Rect()->SetSize({1, 1});
  MVUIVisible::NeedChange = true;
  world.Step();
  EXPECT_THAT(SizeOf(border), IsAt(1333.33, 750));
  EXPECT_FALSE(MVUIVisible::NeedChange);
}

}  // namespace
