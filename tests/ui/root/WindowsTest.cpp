/*
 * Windows are made by MVUIManager from templates that the fixture writes into a test world, and
 * the tests follow them through their life: creation, the announcement to listeners, their place
 * in a layer, caching while hidden, and removal. Init has to run after the templates are written
 * and before the first window is created. Frame work, such as resizing the layers or reading
 * touches, happens in world.Step, so checks of it come after a step. The trace records hooks and
 * messages in the order in which they ran.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "assets/legacy/ResourceManager.h"
#include "core/bus/MsgManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/content/FieldText.h"
#include "engine/content/RenewResources.h"
#include "engine/controls/Toggle.h"
#include "engine/device/InputControl.h"
#include "engine/device/Screen.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/MVUISettings.h"
#include "ui/root/RootWidgets.h"
#include "ui/root/paths/Children.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/SystemLayer.h"
#include "ui/root/windows/WindowCache.h"

namespace {

using Engine::Node;
using testing::ElementsAre;
using testing::IsEmpty;

class WindowHandle : public Engine::Component {};

// The manager gets its handle for a window from here. GetOrAdd returns the handle already on the
// node, so a window asked for again keeps the same one.
struct HandleWidgets : RootWidgets {
  Engine::Component* GetOrAddWindow(Node& window) override { return window.GetOrAdd<WindowHandle>(); }
};

// Gives the cache a node count to weigh a window by. When it is destroyed it first notes its
// window's name, so the trace shows the order of removal, and then runs the test's own hook.
class SizedView : public Engine::Component, public CountedView {
 public:
  int32_t nodeCount = 0;
  Engine::Callback<void()> onDestroyed;
  int32_t TotalNodeCount() const override { return nodeCount; }
  void OnDestroyed() override {
    World::Note(GetNode().Name());
    onDestroyed();
  }
};

class RootWindows : public testing::Test {
 protected:
  RootWindows() {
    for (const std::string plugin : {"A", "B", "C", "D", "E", "F", "G", "H", "I", "Bag", "Chat", "Shop", "Loading"}) {
      world.Write("resources/prefab/ui/ui_window/" + plugin + "_uiwindow.template",
                  "<Node name='" + plugin + "_uiwindow'><Canvas/></Node>");
    }
    MVUIManager::Init();
  }

  // Returns null when the manager gives no handle, as for a window that a listener removed during
  // its creation.
  Node* Create(const std::string& plugin, int32_t layer = 1) {
    const Engine::Component* handle = MVUIManager::CreateWindow(plugin, true, {}, layer);
    return handle ? &handle->GetNode() : nullptr;
  }
  // Count and visibility are set after the window has entered the cache, so they take effect when
  // a later creation has to make room.
  SizedView* CreateCounted(const std::string& plugin, int32_t nodeCount, bool isShown = false) {
    Node* window = Create(plugin);
    window->SetActive(true);
    auto* view = window->Add<SizedView>();
    view->nodeCount = nodeCount;
    window->SetActive(isShown);
    return view;
  }
  static int32_t CachedCount() { return MVUIManager::s_window_pool()->GetUsedSize(); }

  GameWorld world;
  Plugged<HandleWidgets> widgets;
};

TEST_F(RootWindows, LayersFillTheScreenInTheOrderOfTheirList) {
  EXPECT_EQ(MVUIManager::width, 1334);
  EXPECT_EQ(MVUIManager::GetViewLayerByName("Loading"), 1);
  // The window is made before the list is replaced. It follows its layer by name: "Loading" was at
  // index 1 and is at index 2 afterwards.
  Node* window = Create("Loading");
  world.Run("MVUIManager.InitViewLayer({'Closed', 'Main', 'Loading'})");
  world.Step();

  // Two other children of the root come before the layers, so the first layer has sibling index 2
  // and sorting layer 0. After three layers the index is 5.
  int32_t index = 2;
  for (const Node* layer : MVUIManager::GetAllLayerTrans()) {
    EXPECT_EQ(layer->Get<Engine::Canvas>()->SortingLayer(), index - 2);
    EXPECT_EQ(layer->SiblingIndex(), index++);
    // The height is fixed at 750, and 750 * 16 / 9 gives 1333.33. The manager's own width is the
    // whole number 1334.
    EXPECT_NEAR(layer->Rect()->Size().x, 1333.33, 0.01);
    EXPECT_NEAR(layer->Rect()->Size().y, 750, 0.01);
  }
  EXPECT_EQ(index, 5);
  EXPECT_EQ(MVUIManager::GetViewLayer(window), 2);
  EXPECT_EQ(window->Get<Engine::Canvas>()->SortingLayerName(), "2");
  EXPECT_EQ(MVUIManager::GetViewTrans("Loading"), window);

  // A rejected call must leave everything as it was: the window is still found after all three,
  // and the failed creation has added no node.
  EXPECT_THROW(MVUIManager::InitViewLayer({"A", "B", "A"}), Engine::DuplicateKey);
  EXPECT_THROW(MVUIManager::SetViewLayer(window, 3), Engine::RangeError);
  const int nodes = world.NodeCount();
  EXPECT_THROW(Create("Bag", -1), Engine::RangeError);
  EXPECT_EQ(world.NodeCount(), nodes);
  EXPECT_EQ(MVUIManager::GetViewTrans("Loading"), window);

  // The layers are destroyed along with their windows, and only the root's two other children
  // stay.
  MVUIManager::DestroyAll(true);
  EXPECT_EQ(MVUIManager::root()->ChildCount(), 2);
  EXPECT_EQ(MVUIManager::GetViewTrans("Loading"), nullptr);
}

TEST_F(RootWindows, ASquarerScreenKeepsTheDesignWidthAndTheMainCameraGetsAnOverlay) {
  // The root made by the fixture has to go first, so that Instance builds a new one for the screen
  // size and main camera set here.
  Engine::DestroyNow(MVUIManager::root());
  EXPECT_EQ(MVUIManager::uiCamera(), nullptr);
  Engine::Screen::current.width = 1024;
  Engine::Screen::current.height = 768;
  auto* main = world.Make("camera")->Add<Engine::Camera>();
  main->GetNode().SetTag("MainCamera");
  MVUIManager::Instance();

  // The width is reckoned from the height of 750: 750 * 1024 / 768 = 1000. The root itself keeps
  // the design width of 1334 on such a screen and grows in height instead.
  EXPECT_EQ(MVUIManager::width, 1000);
  EXPECT_NEAR(MVUIManager::root()->Rect()->Size().x, 1334, 0.01);
  EXPECT_TRUE(world.log.Has(Engine::LogType::Log, "[竖屏] 以宽度为基准校准Canvas"));
  EXPECT_THAT(main->overlays, ElementsAre(MVUIManager::uiCamera()));
  EXPECT_EQ(MVUIManager::uiCamera()->renderType, Engine::CameraRenderType::Overlay);

  Node& ownLayer = SystemLayer::GetOrMake();
  // 750 * 1366 / 768 is about 1333.98, so the screen is wide enough again and the height goes back
  // to 750. The separate system layer has to follow in the same step.
  Engine::Screen::current.width = 1366;  // the window is made wider
  world.Step();
  EXPECT_EQ(MVUIManager::width, 1334);
  for (const Node* node : {MVUIManager::root(), &ownLayer}) EXPECT_NEAR(node->Rect()->Size().y, 750, 0.01);
}

TEST_F(RootWindows, ElementsAreCopiesOfTheBaseTemplates) {
  const auto* image = MVUIManager::CreateElement<Engine::Image>();
  EXPECT_EQ(image->GetNode().Parent(), MVUIManager::root());
  EXPECT_EQ(image->Rect().SizeDelta(), Engine::Vector2());
  // An empty element gets a scale of 0 in z, not 1.
  const Node* empty = MVUINew::CreateEmptyRectTransform("slot", &image->GetNode());
  EXPECT_EQ(empty->Name(), "slot");
  EXPECT_EQ(empty->LocalScale(), Engine::Vector3(1, 1, 0));

  // A type without a registered template gives null and an error instead of an exception.
  EXPECT_EQ(MVUIManager::CreateElement<Engine::Toggle>(), nullptr);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), ElementsAre("un registered 'Toggle' base type"));
}

TEST_F(RootWindows, ANewWindowIsAnnouncedOnceWhileHidden) {
  MsgManager::AddListener("Bag:action_init", MsgManager::TableListener([](Engine::Table parameters) {
                            const auto* node = static_cast<Node*>(parameters.Get("trans").AsObject());
                            World::Note(node->Parent()->Name() + (node->IsActive() ? " shown" : " hidden"));
                          }));
  // With false as second argument nothing is created, so the first call gives null and sends no
  // message.
  EXPECT_EQ(MVUIManager::CreateWindow("Bag", false, {}, 1), nullptr);
  Node* bag = Create("Bag");
  Create("Shop");
  // The window exists now, so the same false returns it, and the other layer number does not
  // matter. Asking also moves it behind "Shop", from index 0 to 1, but does not announce it again.
  EXPECT_EQ(world.Evaluate("return MVUIManager.CreateWindow('Bag', false, nil, 0).node").AsObject(), bag);
  EXPECT_EQ(bag->SiblingIndex(), 1);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("Loading hidden"));

  bag->SetActive(true);
  // UnInit hides the windows but keeps them, while RemoveWindow destroys one even if it is shown.
  MVUIManager::UnInit();
  EXPECT_FALSE(bag->IsActive());
  bag->SetActive(true);
  MVUIManager::RemoveWindow("Bag_uiwindow");
  EXPECT_TRUE(bag->IsDestroyed());

  // There is no template for this name, so the caller gets null and the log an error.
  EXPECT_EQ(MVUIManager::CreateWindow("Mail", true, "Other", 1), nullptr);
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "[GetPluginTrans]: window not exist! : Mail"));
}

// Seven windows fit. The eighth makes the cache drop its hidden ones by falling node count, 40
// before 12. The four shown ones stay, and so does "Chat", although it is hidden and has the
// highest count. With the new window that makes six.
TEST_F(RootWindows, AFullCacheDestroysAllHiddenWindowsLargestFirst) {
  CreateCounted("E", 12);
  CreateCounted("F", 40);
  CreateCounted("Chat", 99);
  for (const char* plugin : {"A", "B", "C", "D"}) CreateCounted(plugin, 50, true);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  Create("G");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("F_uiwindow", "E_uiwindow"));
  EXPECT_EQ(CachedCount(), 6);
}

TEST_F(RootWindows, ALargerCacheKeepsMoreHiddenWindows) {
  MVUIManager::s_window_pool()->SetMaxPoolSize(9);
  for (const char* plugin : {"A", "B", "C", "D", "E", "F", "G", "H"}) CreateCounted(plugin, 10);
  EXPECT_EQ(CachedCount(), 8);
}

TEST_F(RootWindows, UncountedWindowsLeaveOnlyByTheLimitAndShownOnesNever) {
  // The reference turns false once its node is destroyed, which shows that the oldest window was
  // the one to go.
  const Engine::Ref<Node> oldest = Create("A");
  for (const char* plugin : {"B", "C", "D", "E", "F", "G", "H"}) Create(plugin);
  EXPECT_FALSE(oldest);
  // Without a view to count, just one window is dropped to get back to seven. Each of the seven
  // that were cached at that moment is reported once.
  EXPECT_EQ(CachedCount(), 7);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error, Engine::LogSource::Console),
              testing::AllOf(testing::SizeIs(7), testing::Contains("[ERROR]NO WindowBaseView: A_uiwindow")));

  // With all windows shown none can be dropped, so the cache grows past its limit to eight.
  for (const auto& [key, window] : MVUIManager::s_window_pool()->GetObjectHash()) window->SetActive(true);
  Create("I");
  EXPECT_EQ(CachedCount(), 8);
}

TEST_F(RootWindows, HooksMayCreateAndRemoveWindowsWhileOneIsCreated) {
  // This runs in the middle of the clean-up. It shows "F", which was next in line and must now be
  // spared, removes "G", which was still waiting, and creates a window while another is being
  // created.
  CreateCounted("E", 30)->onDestroyed = [&] {
    MVUIManager::GetWindow("F_uiwindow")->SetActive(true);
    MVUIManager::RemoveWindow("G_uiwindow");
    Create("H");
  };
  CreateCounted("F", 20);
  CreateCounted("G", 10);
  Engine::DestroyNow(Create("Bag"));
  for (const char* plugin : {"A", "B", "C", "D"}) CreateCounted(plugin, 50, true);
  EXPECT_THAT(world.TakeTrace(), IsEmpty()) << "a window that was destroyed elsewhere takes no place";

  MsgManager::AddListener("I:action_init",
                          MsgManager::TableListener([](Engine::Table) { MVUIManager::RemoveWindow("I_uiwindow"); }));
  // The listener removes the window during its own announcement, so the caller must get null and
  // not a destroyed node.
  EXPECT_EQ(Create("I"), nullptr);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("E_uiwindow", "G_uiwindow"));
  EXPECT_NE(MVUIManager::GetWindow("F_uiwindow"), nullptr);
  EXPECT_NE(MVUIManager::GetWindow("H_uiwindow"), nullptr);
  // Left are the four shown windows, "F" and "H".
  EXPECT_EQ(CachedCount(), 6);
}

TEST_F(RootWindows, ATouchThatBeganOnTheUiStaysOverItUntilItEnds) {
  // The image covers 100 by 100 around the centre of the screen, so (640, 360) hits it and (10,
  // 10) does not.
  MVUIManager::CreateElement<Engine::Image>()->Rect().SetSize({100, 100});
  // The touch is read during the step, so the answer is asked for after it.
  const auto touch = [&](Engine::TouchPhase phase, Engine::Vector2 position) {
    Engine::InputControl::SetTouch(0, phase, position);
    world.Step();
    return MVUIManager::IsOverUI();
  };
  world.Step();
  EXPECT_TRUE(touch(Engine::TouchPhase::Began, {640, 360}));
  // The finger has left the image, but where the touch began decides, and that holds the other way
  // round further down.
  EXPECT_TRUE(touch(Engine::TouchPhase::Moved, {10, 10}));
  touch(Engine::TouchPhase::Ended, {20, 10});
  EXPECT_EQ(MVUIManager::GetTouchScreenPos(), Engine::Vector2(20, 10));
  world.Step();
  EXPECT_FALSE(MVUIManager::IsOverUI());
  // The last position is kept after the touch is over.
  EXPECT_EQ(MVUIManager::GetTouchScreenPos(), Engine::Vector2(20, 10));
  EXPECT_FALSE(touch(Engine::TouchPhase::Began, {10, 10}));
  EXPECT_FALSE(touch(Engine::TouchPhase::Moved, {640, 360}));

  // The flag counts as a touch on the UI for the current frame only, and the next step clears it.
  MVUIManager::hasEventCurFrame = true;
  EXPECT_TRUE(MVUIManager::IsOverUI());
  world.Step();
  EXPECT_FALSE(MVUIManager::hasEventCurFrame);
}

// Handles presses but no clicks, which is what sets it apart from Clicked in the test below.
class Watcher : public Engine::Component, public Engine::PointerDownHandler {
 public:
  void OnPointerDown(Engine::PointerEvent&) override {}
};
class Clicked : public Engine::Component, public Engine::PointerClickHandler {
 public:
  void OnPointerClick(Engine::PointerEvent&) override {}
};

// Such as the bar over the sample's scenes.
TEST_F(RootWindows, WhatACanvasOverAllCamerasShowsTakesTheTap) {
  Node* bar = Node::Make("bar");
  bar->Add<Engine::Canvas>()->SetMode(Engine::CanvasMode::BeforeCamera);
  bar->Add<Engine::CanvasReceiver>();
  Node* part = Node::Make("part", bar);
  // The part is larger than the screen, so the tap hits it wherever the canvas is placed.
  part->MakeRect().SetSize({5000, 5000});
  auto* image = part->Add<Engine::Image>();
  const auto isTapOnUi = [&] {
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, {640, 360});
    world.Step();
    const bool isOnUi = MVUIManager::IsOverUI();
    // The touch is ended and two steps pass, so that one tap cannot influence the next.
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, {640, 360});
    world.Step(2);
    EXPECT_FALSE(MVUIManager::IsOverUI());
    return isOnUi;
  };
  EXPECT_TRUE(isTapOnUi());
  // A visible image takes the tap by itself. Once it is fully transparent, what counts is whether
  // the node handles clicks; handling presses is not enough.
  image->SetColour(Engine::Colour::Clear);
  part->Add<Watcher>();
  EXPECT_FALSE(isTapOnUi()) << "nobody sees it, and it hands presses on to the scene";
  part->Add<Clicked>();
  EXPECT_TRUE(isTapOnUi()) << "a click zone";
}

TEST(IntVector2Text, IsTwoIntegersWithABlank) {
  const Engine::Type& type = Engine::TypeOf<Engine::IntVector2>();
  Engine::IntVector2 size;
  // Leading and repeated blanks are accepted when reading, while writing puts a single one. One
  // number, three numbers or a fraction are refused.
  Engine::ReadText(type, &size, " 1334  750");
  EXPECT_EQ(size, MVUISettings::DesignSize);
  EXPECT_EQ(Engine::WriteText(type, &size), "1334 750");
  for (const char* text : {"3", "3 4 5", "3.5 4"})
    EXPECT_THROW(Engine::ReadText(type, &size, text), Engine::FormatError);
}

TEST_F(RootWindows, AReloadKeepsThoseWhoseContentIsStillCurrent) {
  const auto write = [&](const std::string& plugin, const std::string& content) {
    world.Write("resources/prefab/ui/ui_window/" + plugin + "_uiwindow.template", content);
  };
  // The nested template is set up first and the resources renewed, so that "Bag" is created from
  // it and not from the fixture's plain one.
  write("Bag", "<Node name='Bag_uiwindow'><Node name='row' template='row'/></Node>");
  world.Write("resources/row.template", "<Node/>");
  Engine::RenewResources();
  auto* icon = Engine::New<Engine::Texture2D>();
  const Engine::Ref<Node> kept = Create("A"), changed = Create("B"), nested = Create("Bag"), closed = Create("C");
  // Both windows show the icon, but "A" lets go of it again. When the icon is destroyed, only "C"
  // still refers to it.
  for (Node* window : {kept.Get(), closed.Get()}) window->Add<Engine::RawImage>()->SetTexture(icon);
  kept->Get<Engine::RawImage>()->SetTexture(nullptr);

  // The windows are hidden but alive while the files change under them. Which of them can be used
  // again is seen when they are next asked for, after Init.
  MVUIManager::UnInit();
  Engine::DestroyNow(icon);
  write("B", "<Node name='B_uiwindow'><Node name='new'/></Node>");
  world.Write("resources/row.template", "<Node><Node name='new'/></Node>");
  ResourceManager::UnInit();
  Engine::RenewResources();
  MVUIManager::Init();
  // "A" is the same node as before. "B" is made anew because its own template changed, "Bag"
  // because the template nested in it did, and "C" because its texture is gone.
  EXPECT_EQ(Create("A"), kept);
  EXPECT_NE(Create("B")->Find("new"), nullptr);
  EXPECT_NE(Create("Bag")->Find("row/new"), nullptr);
  EXPECT_NE(Create("C"), closed);
  // The outdated windows are destroyed, not just replaced, so none is left behind.
  EXPECT_FALSE(changed || nested || closed);
}

}  // namespace
