/*
 * Runs the testers' panels from bare nodes, from small templates written in the test and from the
 * game's own templates. Keys, GUI clicks, button signals and touches drive them, and the results
 * are read from labels, nodes and the log. A tool is given its references and list items before
 * the first step, since it sets itself up while the world runs. The store tests use the friendly
 * services and allow ten frames for an answer.
 */
#include "devtools/ToolTest.h"
#include "devtools/panels/BattlePanels.h"
#include "devtools/panels/EffectPlayHandle.h"
#include "devtools/panels/ServicePanels.h"
#include "devtools/panels/TestUIWindow.h"
#include "engine/controls/Button.h"
#include "engine/kit/KitHudText.h"
#include "engine/phone/FriendlyServices.h"
#include "engine/phone/Store.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "services/consent/PrivacyAlert.h"
#include "services/purchases/Payment.h"
#include "ui/legacy/list/MVListView.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"
#include "ui/widgets/older/RenderContainer.h"

using Engine::Node;
using Engine::Scene;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using TestPanels = ToolTest;

// Has hardly any expectations of its own: TearDown fails it if a tool logged an exception, and
// ClickGui if the button is missing.
TEST_F(TestPanels, EveryToolRunsWithoutItsChildrenAndSubsystems) {
  Engine::UseFriendlyServices();
  for (const char* name : {"RPGBattleTestUI", "ChangeSkillSpeed", "HudTestController", "EffectPlayHandle",
                           "TestUIWindow", "IAPExample", "PrivacyAlertTest", "MainCityPersonPathEditTool", "MyTest",
                           "AnimInfoShowUtility", "GunLook", "FlyCam", "PlayerController", "GizmoTest"}) {
    // Scripts see a tool under its name with an "a" in front, such as aFlyCam, which keeps the
    // global apart from the class of the same name.
    world.SetGlobal(std::string("a") + name, world.Make("tool")->Add(name));
  }
  world.Step();
  // A key's code is its character here, so the string is a list of keys that includes Space and
  // Return.
  for (const char key : std::string("15ra f\r")) PressKey(world, Engine::Key(key));
  ClickGui(world, "减速50%");
  // Calls the handlers directly, with plain nodes or nil in place of the widgets that would
  // normally be passed.
  world.Run(R"(local panel, node = aRPGBattleTestUI, aFlyCam.node
    panel:OnSkillBtnClicked(node) panel:OnInfiniteHpCheckBoxClicked(node) panel:OnInterruptBtnClicked() panel:OnPvpAutoBtn()
    aEffectPlayHandle:Next() aMainCityPersonPathEditTool:OnClick(nil))");
}

TEST_F(TestPanels, TheEffectBrowserWrapsBothWays) {
  world.UseResourcesOfGame();
  auto* browser = AddTool<EffectPlayHandle>();
  browser->skill_name = &AddTool<Engine::Text>()->GetNode();
  auto *next = AddTool<Engine::Button>(), *previous = AddTool<Engine::Button>();
  browser->next_btn = &next->GetNode();
  browser->pre_btn = &previous->GetNode();
  world.Step();
  EXPECT_EQ(LabelText(browser->skill_name, ""), "技能名字:embers");
  // The browser starts at the first effect, so going back leads to the last one, and going on from
  // there returns to the first.
  previous->clicked();
  EXPECT_EQ(LabelText(browser->skill_name, ""), "技能名字:frost");
  // The effect shown before is removed at once, without waiting for a step.
  EXPECT_EQ(Scene::Find("embers"), nullptr);
  next->clicked();
  EXPECT_NE(Scene::Find("embers"), nullptr);
  EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TestPanels, SpaceAndRPopNumbersOnTheirKindOfText) {
  Node* scene = Build(R"(<Node name="scene" size="9 9"><Canvas/><HudTestController/>
    <Node name="kit"><KitHudText/></Node><Node name="battle" size="9 9"><HUDTextRpgBattle/></Node></Node>)");
  HUDTextRpgBattle::Init();
  world.Step();
  // The two keys are kept apart: Space reaches the kit's text and must leave the battle text
  // hidden until R is pressed.
  PressKey(world, Engine::Key::Space);
  EXPECT_TRUE(scene->GetBelow<Engine::KitHudText>()->IsShowing());
  EXPECT_FALSE(scene->GetBelow<HUDTextRpgBattle>()->isVisible());
  PressKey(world, Engine::Key('r'));
  EXPECT_THAT(scene->GetBelow<Engine::Text>()->GetText(), HasSubstr("233"));
}

TEST_F(TestPanels, ThePrivacyButtonHooksTheAlert) {
  Node* scene = Build(R"(<Node name="scene"><PrivacyAlertTest/>
    <Node name="Button"><Button/><Node name="Text"><Text/></Node></Node></Node>)");
  world.Step();
  scene->GetBelow<Engine::Button>()->clicked();
  // The click merely hooks the handler. The label changes once the alert reports an answer, which
  // the next call does in its place.
  EXPECT_EQ(LabelText(scene, "Button/Text"), "");
  PrivacyAlert::onClickButton("agree");
  EXPECT_EQ(LabelText(scene, "Button/Text"), "已点击");
}

TEST_F(TestPanels, ThePreviewFillsAListWithItemsThatTakeTurnsInTheirTabs) {
  // The paths in the template start below the preview's root, as "window/list/...". The second
  // MVTabGroup in a row has no tabs, and the preview has to pass over it.
  Node* preview = Build(R"(<Node name="preview"><TestUIWindow/><Node name="window"><RenderContainer m_size="400 400"/>
    <Node name="UICamera"><Camera renderType="Overlay"/></Node>
    <Node name="title"><RenderContainer m_size="400 50"/></Node>
    <Node name="list"><RenderContainer m_size="400 300"/>
      <MVList m_objects_panel_trans="window/list/items"/>
      <Node name="items"><RenderContainer m_size="400 300"/>
        <Node name="row"><RenderContainer m_size="400 50"/>
          <MVTabGroup><m_trans_list><Item value="window/list/items/row/a"/><Item value="window/list/items/row/b"/></m_trans_list></MVTabGroup>
          <Node name="a"/><Node name="b"/>
          <Node name="without tabs"><MVTabGroup/></Node>
        </Node></Node></Node></Node></Node>)");
  // Asks for three rows. The tabs take turns by row: the first shows a, the second b and the third
  // a again.
  world.Run("Engine.Scene.Find('list'):GetComponent('MVList'):SetEditorItems('1:3')");
  world.Step(2);
  std::vector<std::string> tabs;
  for (const MVTabGroup* group : preview->GetAllBelow<MVTabGroup>()) {
    // Leaves out the groups without tabs, which have no active one to compare.
    if (!group->m_trans_list.empty()) tabs.push_back(group->ActiveTabName);
  }
  EXPECT_THAT(tabs, ElementsAre("a", "b", "a"));
  // The template says Overlay; the preview has changed the camera to Base.
  EXPECT_EQ(preview->GetBelow<Engine::Camera>()->renderType, Engine::CameraRenderType::Base);

  Node* title = preview->Find("window/title");
  const float y = title->LocalPosition().y;
  title->Get<RenderContainer>()->m_margin.y = 20;
  // The new margin is applied in the next layout, which this flag requests. A margin of 20 at the
  // top moves the title down by 20.
  title->Get<RenderContainer>()->m_is_dirty = true;
  world.Step();
  EXPECT_EQ(title->LocalPosition().y, y - 20);
}

TEST_F(TestPanels, ThePreviewFillsTheListViewsOfBothGenerations) {
  world.UseResourcesOfGame();
  Node* preview = world.Make("preview");
  OpenTemplate("prefab/ui/ui_window/Kit_uiwindow")->SetParent(preview);
  auto* first = preview->GetBelow<MVListView>();
  auto* second = preview->GetBelow<MVListView2>();
  // The items are set before TestUIWindow is added, so they are there when it fills the lists. The
  // views have separate classes, and both must be found.
  first->SetEditorItems("1:3");
  second->SetEditorItems("1:4");
  preview->Add<TestUIWindow>();
  world.Step(3);
  EXPECT_EQ(first->List().GetIdxList("row").size(), 3u);
  EXPECT_EQ(second->List().GetIdxList("row").size(), 4u);
}

struct StoreScene : ToolTest {
  StoreScene() {
    world.UseResourcesOfGame();
    Engine::UseFriendlyServices();
    scene = OpenTemplate("DevTools/StoreTest");
    // Added before the first step, so this product gets a row like the ones from the template.
    scene->Get<IAPExample>()->m_product_id_list.push_back("30days");
    world.Step(10);
    rows = scene->Find("Canvas/itemsView/Viewport/Content");
  }
  void Tap(const std::string& path) {
    // Looks among the product rows first and then in the whole scene, so "200gems10/purchase" and
    // "Canvas/cleanBtn" both work. The ?: without a middle part is an extension of GCC and Clang;
    // a path found in neither place fails in TapNode.
    TapNode(world, rows->Find(path) ?: scene->Find(path));
    world.Step(10);
  }
  std::string Log() const { return LabelText(scene, "Canvas/logView/Viewport/Content"); }

  Node *scene, *rows;
};

TEST_F(StoreScene, ListsBuysAndConfirms) {
  EXPECT_EQ(LabelText(scene, "Canvas/errorInfo"), "Init Success, AppStore=GooglePlay");
  // The scene has initialised the payment already. A second call must not add the rows again.
  PayService::Payment::Initialize();
  ASSERT_EQ(rows->ChildCount(), 27);
  // A row takes 300 and the whole list 20 more: 300 * 27 + 20 = 8120.
  EXPECT_EQ(rows->Rect()->Size().x, 300 * 27 + 20);
  EXPECT_EQ(LabelText(rows, "30days/id"), "ID:30days | Subscription");
  EXPECT_EQ(LabelText(rows, "200gems10/id"), "ID:200gems10 | Consumable");
  EXPECT_EQ(LabelText(rows, "200gems10/price"), "$1.00  USD");

  Tap("200gems10/purchase");
  EXPECT_THAT(Log(), HasSubstr("OnPurchaseSuccess(Purchased)\n"));
  EXPECT_TRUE(rows->Find("200gems10/confirm")->IsActive());
  EXPECT_FALSE(rows->Find("100gems10/confirm")->IsActive());
  // The first purchase is still unconfirmed, so the store refuses another one of the same product.
  // Confirming it hides the button again.
  Tap("200gems10/purchase");
  EXPECT_THAT(Log(), HasSubstr("Purchase Failed, Error=DuplicateTransaction\n"));
  Tap("200gems10/confirm");
  EXPECT_FALSE(rows->Find("200gems10/confirm")->IsActive());
  Tap("Canvas/cleanBtn");
  EXPECT_EQ(Log(), "");

  // A purchase may succeed for a product whose row is gone. The panel then logs that and carries
  // on.
  Engine::DestroyNow(rows->Find("100gems10"));
  PayService::Payment::LaunchPurchase("100gems10");
  world.Step(10);
  EXPECT_THAT(Log(), HasSubstr("Not Found 100gems10 Item\n"));
}

TEST_F(StoreScene, TheBreakToggleMakesASuccessFail) {
  // With the toggle on, handling a successful purchase fails midway, so the confirm button never
  // appears.
  Tap("Canvas/breakToggle");
  Tap("100gems10/purchase");
  EXPECT_THAT(world.log.Texts(), testing::Contains(HasSubstr("break toggle")));
  EXPECT_FALSE(rows->Find("100gems10/confirm")->IsActive());
  // Empties the log before TearDown looks through it for exceptions.
  world.log.Clear();
}

}  // namespace
