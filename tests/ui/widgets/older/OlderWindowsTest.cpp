/*
 * Exercises the window manager, the camera manager and the script helpers for nodes and widgets
 * against templates written into a test world. Windows are loaded by plugin name below a common
 * root and evicted when too many are loaded. The camera manager then gives each window a depth and
 * a layer, and scroll views inside it the depths directly above, so a window must have its camera
 * before its scroll views ask for theirs. The last two tests drive the helpers from script and
 * read the results from the components.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/bus/MsgManager.h"
#include "core/scene/SortingOrder.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/windows/WindowCache.h"
#include "ui/widgets/older/UICameraManeger.h"
#include "ui/widgets/older/WindowManager.h"

namespace {

using Engine::Node;
using testing::ElementsAre;

// The test sets the node count that eviction compares. Destruction leaves the node's name in the
// trace, which shows the windows that went and their order.
class OlderView : public Engine::Component, public CountedView {
 public:
  int32_t TotalNodeCount() const override { return nodeCount; }
  void OnDestroyed() override { World::Note(GetNode().Name()); }
  int32_t nodeCount = 0;
};

class OlderWindows : public testing::Test {
 protected:
  OlderWindows() {
    for (const std::string plugin : {"A", "B", "C", "D", "E", "F", "G", "Chat"}) {
      world.Write("resources/prefab/ui/ui_window/" + plugin + "_uiwindow.template",
                  "<Node name='" + plugin + "_uiwindow'/>");
    }
    // A exists three times under one name; only the tag tells which template was loaded.
    world.Write("resources/prefab/ui/ui_window_ipad/A_uiwindow.template", "<Node name='A_uiwindow' tag='squat'/>");
    world.Write("resources/prefab/ui/ui_window_other/A_uiwindow.template", "<Node name='A_uiwindow' tag='tall'/>");
    world.Write("resources/prefab/ui/UI_root.template", "<Node name='UI_root'/>");
    world.Write("resources/prefab/ui/UICamera.template", "<Node name='UICamera'><Camera/><KitEventCamera/></Node>");
    world.Run("WindowManager.Init()");
  }

  // With isWindow false the request is for a scroll view inside a window. A depth of 0 lets the
  // manager choose the depth itself.
  std::pair<int32_t, int32_t> DepthAndLayer(Node& node, bool isWindow, int32_t depth = 0) {
    const auto request = cameras.GetCamera(node, isWindow, depth);
    return {request->m_camera_depth, request->m_layer};
  }
  std::vector<std::string> Errors() const { return world.log.Texts(Engine::LogType::Error); }

  GameWorld world;
  UICameraManeger& cameras = UICameraManeger::GetInstance();
};

TEST_F(OlderWindows, AreLoadedByTheScreensShapeAndAnnounced) {
  MsgManager::AddListener("A:action_init", MsgManager::TableListener([](Engine::Table parameters) {
                            World::Note("init " + static_cast<Node*>(parameters.Get("trans").AsObject())->Tag());
                          }));
  MsgManager::AddListener("A:action_uninit", MsgManager::Listener([] { World::Note("uninit"); }));
  EXPECT_FALSE(WindowManager::GetPluginTrans("A"));
  Engine::Screen::current.width = 1080;
  // Height over width is about 2.17, 1.78 and 1.33, which selects the tall, the plain and the
  // squat template in turn. The window is removed before each change so that the next call loads
  // it again.
  for (const int32_t height : {2340, 1920, 1440}) {
    WindowManager::RemoveWindow("A_uiwindow");
    Engine::Screen::current.height = height;
    world.Run("WindowManager.GetPluginTrans('A', true)");
  }
  const Engine::Ref<Node> window = WindowManager::GetPluginTrans("A");
  EXPECT_TRUE(!window->IsActive() && window->Parent() == WindowManager::s_root);
  EXPECT_EQ(WindowManager::s_root->Position().y, 100);
  // The name is found from any depth: the button's window is A_uiwindow, and the suffix is
  // dropped.
  EXPECT_EQ(WindowManager::GetWindowName(world.Make("button", window)), "A");
  EXPECT_FALSE(WindowManager::GetPluginTrans("Z", true));
  EXPECT_THAT(Errors(), ElementsAre("[GetPluginTrans]: window not exist! : Z"));
  // The trace holds a single "uninit", from this call; the RemoveWindow calls in the loop
  // announced nothing. The Ref turns null because the window is destroyed.
  WindowManager::UnInit();
  EXPECT_FALSE(window);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("init tall", "init ", "init squat", "uninit"));
}

TEST_F(OlderWindows, EighthEvictsTheHiddenOnesLargestFirst) {
  int32_t nodeCount = 0;
  for (const std::string plugin : {"A", "B", "Chat", "C", "D", "E", "F"}) {
    Node* window = WindowManager::GetPluginTrans(plugin, true);
    window->SetActive(true);
    // Counts become A 1, B 2, Chat 3, D 4, E 5 and F 6. C gets no view, so its nodes cannot be
    // counted and eviction reports it as an error.
    if (plugin != "C") window->Add<OlderView>()->nodeCount = ++nodeCount;
    // The comparison is by text: A, B, Chat and C sort before "D" and are hidden, while D, E and F
    // stay shown and must survive.
    window->SetActive(plugin >= "D");
  }
  WindowManager::GetPluginTrans("G", true);
  // B with 2 goes before A with 1. Chat is hidden too and has more than either, yet it is not
  // evicted.
  EXPECT_THAT(world.TakeTrace(), ElementsAre("B_uiwindow", "A_uiwindow"));
  EXPECT_THAT(Errors(), ElementsAre("PREFAB_ERROR_NO_WindowBaseView:C_uiwindow"));
}

TEST_F(OlderWindows, EachGetsADepthALayerAndACamera) {
  Node &a = *world.Make("A_uiwindow"), &b = *world.Make("B_uiwindow"), &c = *world.Make("C_uiwindow");
  EXPECT_EQ(cameras.GetUICamera()->cullingMask, 0);
  EXPECT_EQ(DepthAndLayer(a, true), std::pair(20, 13));
  EXPECT_EQ(DepthAndLayer(b, true, 50), std::pair(50, 14));
  // Windows step by 14: 20, then 34. The explicit 50 of b does not move this count, or c would
  // land above it.
  EXPECT_EQ(DepthAndLayer(c, true), std::pair(34, 15));
  Engine::Camera* camera = cameras.GetUICameraByTrans(world.Make("button", &b));
  EXPECT_EQ(camera->GetNode().Name(), "UICamera_14");
  EXPECT_EQ(camera->cullingMask, 1 << 14);
  EXPECT_EQ(camera->GetNode().Get<Engine::KitEventCamera>()->eventMask, 1 << 14);

  // Asking again for a window that already has a camera must return the same one, not use up
  // another layer. Four cameras remain: the common one and one for each of the three windows.
  for (int i = 0; i < 30; ++i) EXPECT_EQ(DepthAndLayer(b, true, 50), std::pair(50, 14));
  EXPECT_EQ(WindowManager::s_root->GetAllBelow<Engine::Camera>().size(), 4u);
  EXPECT_TRUE(cameras.ReturnWindowCamera(b, false));
  EXPECT_FALSE(camera->IsEnabled());
  // The camera was already given back, so a second return reports false.
  EXPECT_FALSE(cameras.ReturnWindowCamera(b, false));
  // b comes back without an explicit depth and gets the next step, 34 + 14 = 48, along with its
  // old layer and the same camera, enabled again.
  EXPECT_EQ(DepthAndLayer(b, true), std::pair(48, 14));
  EXPECT_TRUE(camera->IsEnabled());

  Engine::DestroyNow(&c);
  // Destroying c frees layer 15 without an explicit return. Layers 15 to 31 then serve 17 more
  // windows; the next one falls back to layer 12 with an error.
  for (int32_t layer = 15; layer <= 31; ++layer) EXPECT_EQ(DepthAndLayer(*world.Make("w"), true).second, layer);
  EXPECT_EQ(DepthAndLayer(*world.Make("w"), true).second, 12);
  EXPECT_THAT(Errors(), ElementsAre("no free layer."));
}

TEST_F(OlderWindows, ScrollViewsGetTheDepthsAboveTheirWindow) {
  Node& window = *world.Make("A_uiwindow");
  std::vector<Node*> views;
  for (int i = 0; i < 14; ++i) views.push_back(world.Make("view", &window));
  views[0]->SetLocalPosition({10, 7});
  views[1]->SetLocalPosition({20, 0});
  // Asked too early: the window has no camera yet, so this only logs the first of the two errors
  // expected below.
  DepthAndLayer(*views[0], false);
  DepthAndLayer(window, true);
  // A window at depth 20 has room for 13 scroll views, 21 to 33, because 34 belongs to the next
  // window. The fourteenth gets depth 0 and layer 0.
  for (int32_t i = 0; i < 13; ++i) EXPECT_EQ(DepthAndLayer(*views[i], false), std::pair(21 + i, 13));
  EXPECT_EQ(DepthAndLayer(*views[13], false), std::pair(0, 0));
  EXPECT_THAT(Errors(), ElementsAre("ERROR: not window camera queue!", "ERROR: Scroll view camera use over!"));
  // Views with a camera are moved sideways while y is kept. The first goes from 10 to 10 + 1500;
  // the second ends at 20 + 1510 + 1500 = 3030, so its shift builds on where the first one ended.
  EXPECT_EQ(views[0]->LocalPosition(), Engine::Vector3(1510, 7));
  EXPECT_EQ(views[1]->LocalPosition().x, 3030);

  DepthAndLayer(window, true, 100);
  views[1]->SetActive(false);
  // Returning the camera of the hidden view puts it back at its own x of 20. Scroll depths now
  // count from the window's new depth, 100.
  cameras.ReturnWindowScrollCamera(window, true);
  EXPECT_EQ(views[1]->LocalPosition().x, 20);
  EXPECT_EQ(DepthAndLayer(*views[0], false).first, 101);

  // The 5 is the x that the content has relative to the view: it is added to the view's x while
  // the camera is in use and restored on return.
  const ScrollInfo content{world.Make("content"), 0, 0, 5};
  const auto special = cameras.HandleSpeicialCamera(*views[13], content);
  EXPECT_EQ(special->m_camera_depth, 102);
  EXPECT_EQ(content.m_trans->LocalPosition().x, views[13]->LocalPosition().x + 5);
  EXPECT_EQ(content.m_trans->Layer(), 13);
  cameras.ReturnSpecialCamera(*special, content);
  EXPECT_EQ(content.m_trans->LocalPosition().x, 5);
}

TEST(TransContainers, ScriptsReachNodesByName) {
  GameWorld world;
  Node* root = world.Make("root");
  // A second "title", deeper in the tree and created earlier. The name must resolve to the one
  // directly under the root.
  world.Make("title", world.Make("deep", root));
  Node* title = world.Make("title", root);
  auto* text = world.Make("label", title)->Add<Engine::Text>();
  auto* renderer = world.Make("glow", title)->Add<Engine::SpriteRenderer>();
  auto* panel = title->Add<Engine::KitPanel>();
  auto* widget = title->Add<Engine::KitWidget>();
  text->GetNode().SetActive(false);
  world.SetGlobal("root", root);
  // The rename comes after Prepare, and nodes.title still finds the node afterwards, so it is not
  // looked up by its current name again. A node can serve as key as well as a name.
  world.Run(R"(
    nodes = TransContainer(root)
    nodes:Prepare({'title', 'nowhere'})
    nodes.title.transform.name = 'renamed'
    nodes.title.text = 'Bag'
    nodes.title.active = true
    nodes.title.depth = 7
    nodes[root].sortingLayerID = 3)");
  EXPECT_EQ(text->GetText(), "Bag");
  EXPECT_TRUE(text->GetNode().IsActive());
  // The depth set on title reaches its widget and the renderer below it; the sorting layer set
  // through the root reaches the renderer and the panel.
  EXPECT_THAT((std::vector{widget->Depth(), renderer->SortingOrder(), renderer->SortingLayer(), panel->SortingLayer()}),
              ElementsAre(7, 7, 3, 3));
  EXPECT_EQ(world.Run("return nodes.title.label.text .. tostring(nodes.title.nowhere)"), "Bagnil");
  EXPECT_EQ(world.Run("return nodes.nowhere:IsNULL() and nodes.nowhere.depth == 0 and nodes[''] == nil"), "True");
}

TEST(KitHelpers, SizeWidgetsByTheirTexturesAndWriteColours) {
  GameWorld world;
  auto* icon = world.Make("icon")->Add<Engine::KitTexture>();
  world.SetGlobal("icon", &icon->GetNode());
  world.Run("UiUtil.AdjustToMaxSize(icon, 64)");
  // Without a texture there is nothing to measure, so the size stays as it was.
  EXPECT_EQ(icon->Width(), 100);
  icon->SetTexture(Engine::New<Engine::Texture2D>(128, 32));
  // Each size is worked out from the texture's 128 x 32, not from the previous result: 0.3 gives
  // 38.4 x 9.6, cut to 38 x 9.
  const std::pair<const char*, Engine::Vector2> cases[] = {{"UiUtil.AdjustToMaxSize(icon, 64)", {64, 16}},
                                                           {"UiUtil.SetObjAdaptTexture(icon, 0.3)", {38, 9}},
                                                           {"UiUtil.MakePixelPerfect(icon)", {128, 32}}};
  for (const auto& [call, size] : cases) {
    world.Run(call);
    EXPECT_EQ(icon->LocalSize(), size) << call;
  }
  // 0.5 * 255 is 127.5, which is cut to 127 and written as 7F.
  EXPECT_EQ(world.Run("return UiUtil.ColorToString(Engine.Colour(1, 0.5, 0, 1))"), "<color=#FF7F00>");
  EXPECT_EQ(world.Run("return UiUtil.IntToColor('nonsense').a"), "0");
}

}  // namespace
