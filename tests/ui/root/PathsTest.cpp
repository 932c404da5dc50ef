/*
 * Small trees are grown under one root, and the path helpers of the two facades, MVUI and MVUINew,
 * are run on them side by side. Much of what is checked is where the facades differ: how a miss is
 * reported, where a walk upward starts and stops, and whose callback hears of a layer change. The
 * rest covers searches, copying and destroying, parameters in names, display styles, clipping and
 * text measures.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitRoot.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/paths/Activity.h"
#include "ui/root/paths/Children.h"
#include "ui/root/paths/Components.h"
#include "ui/root/paths/Effects.h"
#include "ui/root/paths/FacadeState.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Measures.h"
#include "ui/root/paths/Names.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Searches.h"
#include "ui/root/paths/Styles.h"

namespace {

using Engine::Colour;
using Engine::Image;
using Engine::Node;
using testing::ElementsAre;
using testing::IsEmpty;

class Paths : public testing::Test {
 protected:
  // Makes the nodes of a path that are not there yet, and returns the last one.
  Node* Grow(std::string_view path) {
    // For "a/b" the start goes 0, 2, 4 and the loop ends, as 4 is past the size of 3. In the last
    // part find returns npos, and substr cuts the oversized length down to what is left. An empty
    // path gives the root itself.
    Node* node = root;
    for (size_t start = 0; start < path.size();) {
      const std::string_view name = path.substr(start, path.find('/', start) - start);
      node = node->Find(name) ? node->Find(name) : world.Make(name, node);
      start += name.size() + 1;
    }
    return node;
  }
  // The whole log is cleared, not just its errors, so the next check sees only what was logged
  // after this call.
  std::vector<std::string> TakeErrors() {
    std::vector<std::string> errors = world.log.Texts(Engine::LogType::Error);
    world.log.Clear();
    return errors;
  }

  GameWorld world;
  Node* root = world.Make("root");
};

// A new image has a fill of 1, so the expected results below are the amount plus one.
float AddToFill(Image& image, float amount) {
  return image.FillAmount() + amount;
}

TEST_F(Paths, EachKindOfRowResolvesAndReportsInItsFacadesManner) {
  Grow("a/b")->Add<Image>();
  // The kinds differ in the order of their arguments: At takes the function's own first and then
  // root and path, On takes the node first, and From takes root and path first. AtFirst gets no
  // path and finds the image two levels below the root.
  constexpr MVUI::At<AddToFill, "no node {path}", "no image on {name}"> at;
  constexpr MVUI::On<AddToFill, "no node", "no image"> on;
  constexpr MVUI::From<AddToFill, "no node"> from;
  constexpr MVUI::AtFirst<AddToFill> first;
  constexpr MVUINew::At<AddToFill> silent;

  EXPECT_EQ(at(1, root, "a/b"), 2);
  EXPECT_EQ(on(Grow("a/b"), 2), 3);
  EXPECT_EQ(from(root, "a/b", 3), 4);
  EXPECT_EQ(first(4, root), 5);
  // A miss returns 0, so the sum stays 0 only if all four calls miss. From has a text for a
  // missing node but none for a missing image, which is why its call on "a" is quiet too.
  EXPECT_EQ(silent(1, nullptr, "a") + silent(1, root, "x") + silent(1, root, "a") + from(root, "a", 1), 0);
  EXPECT_THAT(TakeErrors(), IsEmpty());

  // A null root is reported twice, first by the path lookup and then by the row with its own text.
  EXPECT_EQ(at(1, nullptr, "a"), 0);
  EXPECT_THAT(TakeErrors(), ElementsAre("[MVUI Error]:GetTrans trans null : path is a", "[MVUI Error]:no node a"));
  EXPECT_EQ(at(1, root, "a/x") + at(1, root, "a") + on(nullptr, 1) + on(root, 1) + from(root, "x", 1), 0);
  EXPECT_THAT(TakeErrors(), ElementsAre("[MVUI Error]:no node a/x", "[MVUI Error]:no image on a",
                                        "[MVUI Error]:no node", "[MVUI Error]:no image", "[MVUI Error]:no node"));

  // Four calls give three reports: GetComponent on a null node without a path says nothing.
  MVUINew::SetAsFront(root, "x");
  MVUINew::GetComponent("Image", root, "x");
  MVUINew::GetComponent("Image", nullptr);
  MVUI::SetActive(true, root, "x");
  EXPECT_THAT(TakeErrors(), ElementsAre("SetAsFront: trans is null, path = x", "path: x",
                                        "[MVUI Error]:SetActive trans null,path:x"));
}

TEST_F(Paths, TheErrorLevelMakesReportsThrowOrKeepQuiet) {
  // At level 1 a miss is reported without throwing; the report is dropped here so that the last
  // check starts from an empty log.
  MVUINew::SetErrorLevel(1);
  EXPECT_NO_THROW(MVUI::GetActive(root, "x"));
  TakeErrors();
  MVUI::SetErrorLevel(MVUI::MVUIErrorLevel::Exception);
  EXPECT_THAT([&] { MVUI::GetActive(root, "x"); },
              testing::ThrowsMessage<Engine::Error>("[MVUI Error]:GetActive trans null"));
  // At level 2 the same miss neither throws nor logs, and the caller just gets false.
  MVUI::SetErrorLevel(static_cast<MVUI::MVUIErrorLevel>(2));
  EXPECT_FALSE(MVUI::GetActive(root, "x"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(Paths, SearchesGoByLevelsAndAskEachParentOnce) {
  Grow("panel/item")->SetActive(false);
  // Grow would return the item that is already there, so the second one of the same name is made
  // directly.
  world.Make("item", Grow("panel"));
  Node* deep = Grow("other/inner/item");
  EXPECT_EQ(MVUINew::FindTrans(root, "item"), Grow("panel/item"));
  // The panel's second item is active, yet it is not found: a parent is asked once for the name,
  // answers with its first match, and that one is hidden. The search then goes on to the deeper
  // level.
  EXPECT_EQ(MVUINew::FindTrans(root, "item", false), deep);
  EXPECT_EQ(MVUINew::FindTrans(root, "inner/item"), deep);
  EXPECT_EQ(MVUINew::FindTrans(root, "root"), root);
  EXPECT_EQ(MVUINew::FindTrans(root, "nothing"), nullptr);
  // A search by the end of a name looks at each child instead, so here the panel's second item is
  // found.
  EXPECT_EQ(MVUI::FindTransByEndName(root, "em", false), Grow("panel")->Child(1));

  // Being active is not enough for FindUITrans: a node at x = -50 still counts, while one at -60
  // is taken as out of view.
  deep->SetPosition({-50, 0, 0});
  EXPECT_EQ(MVUINew::FindUITrans(root, "item", false), deep);
  deep->SetPosition({-60, 0, 0});
  EXPECT_EQ(MVUINew::FindUITrans(root, "item", false), nullptr);

  // Four nodes are now called "item", but two of them share the panel as parent, which answers
  // once. That leaves three.
  Grow("other/inner/item/item");
  EXPECT_EQ(MVUINew::GetAllTrans(root, "item").size(), 3u);
  EXPECT_FALSE(MVUINew::HasTrans(root, ""));
  EXPECT_THROW(MVUINew::GetRectTrans(root), Engine::InvalidCast);
}

TEST_F(Paths, TheFacadesDifferInWhereTheirWalksUpwardStop) {
  Node* button = Grow("City_scene/a_sub_scene/Bag_uiwindow/ok_btn");
  Node* outer = Grow("City_scene/a_sub_scene/Bag_uiwindow/ok_btn/inner_btn");
  // MVUINew starts with the node itself, MVUI with its parent, so the same call gives the inner
  // button in one and the outer in the other.
  EXPECT_EQ(MVUINew::FindParentTransByEndName(outer, "_btn"), outer);
  EXPECT_EQ(MVUI::FindParentTransByEndName(outer, "_btn"), button);

  // Cameras of one name hang in the scene, the sub scene and the window. From the button MVUINew
  // goes up to the scene's, while MVUI takes the window's. Asked about the window itself, MVUI
  // passes over the window's own camera and the sub scene's.
  auto* ofScene = Grow("City_scene/UICamera")->Add<Engine::Camera>();
  Grow("City_scene/a_sub_scene/UICamera")->Add<Engine::Camera>();
  auto* ofWindow = world.Make("UICamera", button->Parent())->Add<Engine::Camera>();
  EXPECT_EQ(MVUINew::GetTransCamera(button), ofScene);
  EXPECT_EQ(MVUI::GetTransCamera(button), ofWindow);
  EXPECT_EQ(MVUI::GetTransCamera(button->Parent()), ofScene);

  EXPECT_EQ(MVUINew::GetTransViewNames(button), "Bag");
  // The window is not counted as its own view, so asking from the window gives an empty text.
  EXPECT_EQ(MVUINew::GetTransViewNames(button->Parent()), "");
  EXPECT_EQ(MVUINew::GetTransUIWindow(button), button->Parent());
  EXPECT_EQ(MVUINew::GetTransUIWindow(world.Make("Top_uiwindow")), nullptr);
}

TEST_F(Paths, ACopyKeepsItsHiddenNodesAndTellsOnlyItsOwnFacadeOfItsLayer) {
  Node* original = world.Make("item");
  original->SetLocalPosition({1, 2, 3});
  world.Make("hidden", original)->SetActive(false);
  root->SetLayer(5);
  // Each facade has its own callback, and the prefix in the trace tells which of them was called.
  MVUINew::State().SetLayerCb = [](Node* node, int32_t) { World::Note("scripts " + node->Name()); };
  MVUI::State().SetLayerCb = [](Node* node, int32_t) { World::Note("system " + node->Name()); };

  // Under a parent the copy loses its local position and takes over the parent's layer, down to
  // its hidden child. Without a parent, as below, it keeps the position and no callback is called.
  Node* copy = MVUI::AddChild(root, original);
  EXPECT_EQ(copy->LocalPosition(), Engine::Vector3());
  EXPECT_FALSE(copy->Child(0)->IsActive());
  EXPECT_EQ(copy->Child(0)->Layer(), 5);
  EXPECT_EQ(MVUINew::AddChild(nullptr, original)->LocalPosition(), Engine::Vector3(1, 2, 3));
  MVUINew::SetChild(root, original);
  MVUINew::SetLayer(6, root, "missing");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("system item(Clone)", "scripts item"));

  // The copy's change of layer does not reach the child, which stays on 5. SetActive does reach it
  // and turns on a child that was hidden by itself.
  MVUINew::ChangeLayer(copy, 31, true);
  EXPECT_EQ(copy->Child(0)->Layer(), 5);
  MVUINew::SetActive(true, copy);
  EXPECT_TRUE(copy->Child(0)->IsActive());

  // Negative places count from the end: with two children, -2 is index 0 and -1 is index 1.
  MVUINew::SetSiblingIndex(-2, original);
  EXPECT_EQ(original->SiblingIndex(), 0);
  MVUINew::SetSiblingIndex(-1, original);
  EXPECT_EQ(original->SiblingIndex(), 1);
}

// Destroys the next sibling and adds a new one when it ends.
class Meddler : public Engine::Component {
 public:
  Engine::Ref<Node> parent;
  void OnDestroyed() override {
    Engine::DestroyNow(parent->Find("next"));
    Node::Make("new", parent);
  }
};

// While the children are being destroyed, the hook of "first" removes "next" before its turn and
// adds "new". The one child left is the added one, since it was not there at the start.
TEST_F(Paths, DestroyingAllChildrenEndsWhateverTheirHooksDo) {
  Grow("first")->Add<Meddler>()->parent = root;
  Grow("next");
  Grow("last");
  MVUINew::DestroyAllChilds(root);
  ASSERT_EQ(root->ChildCount(), 1);
  // This variant only marks the children; they are still counted until the frame has ended.
  MVUINew::DestroyChildrenWhenFrameEnd(root);
  EXPECT_EQ(root->ChildCount(), 1);
  world.Step();
  EXPECT_EQ(root->ChildCount(), 0);
}

TEST_F(Paths, NamesCarryParameters) {
  // The numbers replace the bracketed ones in order, and the rest of the name is kept.
  EXPECT_EQ(MVUI::SetParams("[3][7]hp_bar", {5, -2}), "[5][-2]hp_bar");
  EXPECT_EQ(MVUI::RemoveParams("a]b]c"), "c");
  EXPECT_THAT(MVUI::GetParams("x[ 1 ]2[4]name"), ElementsAre(1, 4));
  // A closing bracket without an opening one of its own reaches back to the last opening one, so
  // the text gives 1 and then 12.
  EXPECT_THAT(MVUI::GetParams("[1]2]"), ElementsAre(1, 12));
  EXPECT_THROW(MVUI::GetParams("[]a"), Engine::FormatError);
  // The pattern also matches the empty text between the digits, but empty matches are left out.
  EXPECT_THAT(MVUI::Matches("a1é22c", "[0-9]*"), ElementsAre("1", "22"));
  EXPECT_THROW(MVUI::Matches("a", "("), Engine::ArgumentError);
}

TEST_F(Paths, DisplayStylesPaintEachKindOfGraphic) {
  GameWorld::UseResourcesOfGame();
  auto* image = Grow("image")->Add<Image>();
  auto* text = Grow("image/text")->Add<Engine::Text>();
  auto* sprite = Grow("sprite")->Add<Engine::KitSprite>();
  auto* label = Grow("sprite/label")->Add<Engine::KitLabel>();
  // The text is hidden before the styles are applied, so the steps also show that hidden graphics
  // are painted.
  text->GetNode().SetActive(false);
  const Colour textGrey = UiRoot::ReadColour("#b7b7b7");
  // The steps build on each other, so their order matters. A style with three parts and
  // "normal:blue" change nothing and repeat the row before. "gray" leaves the image's colour alone
  // but paints the sprite black, and "default" brings back white without resetting the colour of
  // the texts.
  const struct {
    const char* style;
    Colour image, text, sprite, label;
    bool isGrey;
  } steps[] = {
      {"dark:red", Colour::Red, Colour::Red, Colour::Red, Colour::Red, false},
      {"dark:blue:x", Colour::Red, Colour::Red, Colour::Red, Colour::Red, false},
      {"gray", Colour::Red, textGrey, Colour::Black, textGrey, true},
      {"normal:blue", Colour::Red, textGrey, Colour::Black, textGrey, true},
      {"default", Colour::White, textGrey, Colour::White, textGrey, false},
  };
  for (const auto& step : steps) {
    SCOPED_TRACE(step.style);
    MVUINew::SetDisplayStyle(root, step.style);
    MVUI::SetDisplayStyle(root, step.style);
    EXPECT_EQ(image->GetColour(), step.image);
    EXPECT_EQ(text->GetColour(), step.text);
    EXPECT_EQ(sprite->GetColour(), step.sprite);
    EXPECT_EQ(label->GetColour(), step.label);
    // Grey images are told by their material, as their colour does not change with the style.
    EXPECT_EQ(image->GetMaterial() != Engine::Material::Default(), step.isGrey);
  }
}

TEST_F(Paths, EffectsAreClippedToTheNearestMaskOrPanelThatClips) {
  auto* renderer = Grow("outer/inner/effect")->Add<Engine::MeshRenderer>();
  auto* shared = Engine::New<Engine::Material>();
  renderer->SetSharedMaterial(shared);
  Grow("outer")->Add<Engine::RectangleMask>();
  Grow("outer")->MakeRect().SetSize({40, 20});
  // The nearer mask is disabled and must be skipped, so the outer one sets the area: half of 40 by
  // 20 on each side of the centre.
  Grow("outer/inner")->Add<Engine::RectangleMask>()->SetEnabled(false);
  MVUINew::UpdateClip(&renderer->GetNode());
  EXPECT_EQ(renderer->SharedMaterial()->GetVector("_Area"), (Engine::Vector4{-20, -10, 20, 10}));
  EXPECT_TRUE(renderer->SharedMaterial()->IsKeywordEnabled("_PARTICILE_CLIP"));
  // The clip goes to a material of the renderer's own, so others that use the shared one are not
  // clipped along with it.
  EXPECT_FALSE(shared->IsKeywordEnabled("_PARTICILE_CLIP"));

  Engine::Screen::current.width = 750;
  Engine::Screen::current.height = 1600;
  root->Add<Engine::KitRoot>();
  auto* panel = Grow("outer")->Add<Engine::KitPanel>();
  panel->SetClipping(Engine::KitClipping::Soft);
  // The region has its centre at (0, 400) and is 800 wide and high, so it spans -400 to 400 and 0
  // to 800. Divided by 800, half the screen height, this gives the expected area.
  panel->SetBaseRegion({0, 400, 800, 800});
  // This panel is nearer but has no clipping set, so it is passed over.
  Grow("outer/inner")->Add<Engine::KitPanel>();
  MVUI::UpdateClip(&renderer->GetNode());
  EXPECT_EQ(renderer->SharedMaterial()->GetVector("_Area"), (Engine::Vector4{-0.5f, 0, 0.5f, 1}));
}

TEST_F(Paths, MeasuresForLayouts) {
  GameWorld::UseResourcesOfGame();
  float spacing = -1;
  // The order of the two names matters: this pair has no entry, and the output keeps its value of
  // -1.
  EXPECT_FALSE(MVUI::GetBlockSpacingInfo("text", "title", spacing));
  EXPECT_EQ(spacing, -1);
  EXPECT_TRUE(MVUI::GetBlockSpacingInfo("title", "text", spacing));
  EXPECT_EQ(spacing, 12);

  // The text has two lines when it is measured, but the minimum is the height of a single one.
  auto* text = root->Add<Engine::Text>();
  text->SetText("one");
  const float line = text->PreferredHeight();
  text->SetText("one\ntwo");
  EXPECT_EQ(MVUINew::CalculateMinTextHeight(text), line);
}

}  // namespace
