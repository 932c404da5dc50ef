/*
 * Calls the static operations of MVUI directly from C++ on widgets placed below `root`, and checks
 * what they leave behind. NodeAt and AddAt build the nodes by path, an operation finds its widget
 * by root and path, and the test reads the widget, the trace or the errors. TakeErrors also
 * empties the error log, so a check covers what was logged since the one before. Only the last
 * test goes through a script and MVUINew.
 */
#include <functional>

#include "FacadeWorld.h"
#include "engine/device/Input.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitScrollView.h"
#include "engine/render/Material.h"
#include "engine/values/Error.h"
#include "ui/facade/kit/Colliders.h"
#include "ui/facade/kit/Containers.h"
#include "ui/facade/kit/Controls.h"
#include "ui/facade/kit/Labels.h"
#include "ui/facade/kit/OlderWidgets.h"
#include "ui/facade/kit/Widgets.h"
#include "ui/legacy/handles/ActionHandles.h"
#include "ui/legacy/widgets/MVTabGroup.h"

namespace {

using Engine::BoxCollider;
using Engine::FontStyle;
using Engine::KitSprite;
using Engine::Vector2;
using Engine::Vector3;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

using FacadeKit = FacadeWorld;

TEST_F(FacadeKit, ReportsWhatIsMissing) {
  NodeAt("bare");
  // `bare` exists but has no components and `x` does not exist, so the table tells a missing node
  // from a missing component.
  const std::pair<std::function<void()>, std::string> cases[] = {
      {[&] {
         MVUI::SetText({"a", "b"}, root, "x");
       },
       "SetText trans null,path:x,str:a,b"},
      {[&] { MVUI::SetText({"a"}, root, "bare"); }, "Text lbl null：bare"},
      {[&] { EXPECT_EQ(MVUI::GetTextFont(root, "bare"), -1); }, "Text lbl null"},
      {[&] { EXPECT_EQ(MVUI::GetClickCharacterIndex({}, root, "x"), -1); }, "GetClickCharacterIndex trans null"},
      {[&] { MVUI::SetTextShadow(true, root, "x"); }, "SetTextShadow trans null,path:x"},
      {[&] { MVUI::SetImg("a", root, "bare"); }, "component is null"},
      {[&] { MVUI::SetTab(root, "x"); }, "SetTabGroup trans null,path:x"},
      {[&] { MVUI::SetTabSelf(root, "bare"); }, "SetTabGroup group null"},
      {[&] { MVUI::SetBtn(root); }, "SetButtonGroup group null"},
      {[&] { MVUI::GetUIRootSize(root); }, "GetUIRootSize root null"},
      {[&] { MVUI::SetScrollView2Size(root, "bare", 1, 1); }, "SetScrollView2Size objects_panel null"},
      {[&] { MVUI::UpdateViewPort(root); }, "MVViewport component null"},
      {[&] { MVUI::AddBoxCollider(nullptr); }, "AddBoxCollider trans null"},
  };
  for (const auto& [operation, message] : cases) {
    operation();
    EXPECT_THAT(TakeErrors(), testing::Contains(EndsWith("[MVUI Error]:" + message)));
  }

  // A sprite is no texture, and these say nothing about a missing component.
  auto* sprite = AddAt<KitSprite>("bare");
  MVUI::SetTextureFillAmount(0.5f, root, "bare");
  MVUI::SetUseEmoji(true, nullptr);
  MVUI::SetInputHide(root);
  EXPECT_EQ(sprite->FillAmount(), 1);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(FacadeKit, LabelsKeepTheirSlantAndShowNothingWithoutStrings) {
  auto* label = AddAt<Engine::KitLabel>("l");
  // SetTextBold changes only the bold half of the style: Italic made bold becomes BoldAndItalic,
  // and taking bold away gives Italic back, not Normal.
  for (const auto& [before, isBold, after] : {std::tuple{FontStyle::Italic, true, FontStyle::BoldAndItalic},
                                              {FontStyle::BoldAndItalic, false, FontStyle::Italic},
                                              {FontStyle::Bold, false, FontStyle::Normal},
                                              {FontStyle::Normal, true, FontStyle::Bold}}) {
    label->SetStyle(before);
    MVUI::SetTextBold(isBold, root, "l");
    EXPECT_EQ(label->Style(), after);
  }
  MVUI::SetText({"😀", "unused"}, root, "l");
  // The length counts UTF-16 units, so one emoji is 2. The second string is not shown, as the
  // first has no place for it.
  EXPECT_EQ(MVUI::GetTextLength(root, "l"), 2);
  MVUI::SetText({}, root, "l");
  EXPECT_EQ(MVUI::GetText(root, "l"), "");
  EXPECT_THAT(TakeErrors(), ElementsAre(EndsWith("doc param null:l")));
}

TEST_F(FacadeKit, AnInputCanBeWrittenBehindItsCallback) {
  auto* input = root->Add<Engine::KitInput>();
  MVUI::SetInputChangeCallback([] { World::Note("replaced"); }, root);
  MVUI::SetInputChangeCallback([&] { World::Note(MVUI::GetInputText(root)); }, root);
  // The last argument writes the text without calling back. The number 42 does call back, and it
  // is logged as well as written.
  MVUI::SetInputText("silent", root, {}, true);
  MVUI::SetInputText(42, root);
  MVUI::InputActive(root, "/w ");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("42", "/w "));
  EXPECT_THAT(TakeErrors(), ElementsAre(EndsWith("42")));
  EXPECT_EQ(Engine::KitInput::Edited(), input);
  // Home puts the caret at the front. InputActive with the same text must move it to the end
  // again, or the typing would give `hi/w `.
  input->OnKeyPressed(Engine::Key::Home);
  MVUI::InputActive(root, "/w ");
  input->Type("hi");
  EXPECT_EQ(input->Value(), "/w hi");
  MVUI::HideKeyboard();
  EXPECT_EQ(Engine::KitInput::Edited(), nullptr);
}

TEST_F(FacadeKit, ACheckBoxCanIgnoreItsGroupAndASliderKeepsItsRange) {
  for (const char* name : {"a", "b"}) {
    AddAt<Engine::KitToggle>(name);
    MVUI::SetCheckBoxGroup(3, root, name);
    // With both trailing flags set, checking b leaves a checked, although the two share group 3.
    MVUI::SetCheckBox(true, root, name, true, true);
  }
  EXPECT_TRUE(MVUI::GetCheckBox(root, "a"));
  EXPECT_EQ(NodeAt("b")->Get<Engine::KitToggle>()->group, 3);

  root->Add<Engine::KitSlider>();
  MVUI::SetProgressBarValueRange(0.2f, 1.5f, root);
  // A range whose start lies above its end is refused with an error, and the range from the line
  // before stays in force.
  MVUI::SetProgressBarValueRange(0.8f, 0.2f, root);
  EXPECT_EQ(TakeErrors().size(), 1);
  // Values are held to the range, and its upper end of 1.5 is itself cut to 1: -0.2 shows 0.2 and
  // 1.7 shows 1.
  for (const auto& [value, shown] : {std::pair{-0.2f, 0.2f}, {1.7f, 1}}) {
    MVUI::SetProgressBar(value, root);
    EXPECT_EQ(MVUI::GetProgressBar(root), shown);
  }
}

TEST_F(FacadeKit, ClickableNodesGetAFittedColliderAndAHandle) {
  AddAt<KitSprite>("row/b")->SetSize(80, 30);
  auto* own = AddAt<BoxCollider>("row");
  Engine::Node* button = NodeAt("row/b");
  MVUI::AddBoxCollider(button);
  MVUI::AddBoxCollider(button);
  MVUI::SetTransPressed(button, true);
  // A second AddBoxCollider must add nothing, or this count would be higher. The collider takes
  // its 80 by 30 from the sprite.
  EXPECT_EQ(button->Components().size(), 4);
  EXPECT_EQ(button->Get<BoxCollider>()->Centre(), Vector3(0, 0, -10));
  EXPECT_EQ(MVUI::GetBoxColliderSize(button), Vector3(80, 30, 0));

  // One flag for two nodes raises the error before the first entry is applied, so the collider on
  // row is still enabled.
  EXPECT_THROW(MVUI::SetListClickableNew({root, root}, {"row", "row"}, {false}), Engine::ArgumentError);
  EXPECT_TRUE(own->IsEnabled());
  MVUI::SetListClickableNew({root}, {"row"}, {false});
  // The collider of row itself is disabled, while the button below loses its collider and its
  // click handle. Its press handle stays.
  EXPECT_FALSE(own->IsEnabled() || button->Get<BoxCollider>() || button->Get<OnClickHandle>());
  EXPECT_TRUE(button->Get<OnPressHandle>());
}

TEST_F(FacadeKit, TheChatBoxRoundsItsHeightToEven) {
  auto* container = root->Add<RenderContainer>();
  container->m_border = {0, 0, 6.25f, 6.25f};
  auto* sprite = root->Add<KitSprite>();
  root->Add<BoxCollider>();
  AddAt<Engine::KitLabel>("text");
  MVUI::UpdateChatInputSize(root, 40, 25);
  // 40 and the two borders of 6.25 make 52.5, which becomes 52. Sprite, collider and container
  // must agree on that height.
  EXPECT_EQ(sprite->Height(), 52);
  EXPECT_EQ(MVUI::GetBoxColliderSize(root), Vector3(1, 52, 0));
  EXPECT_EQ(container->m_size.y, 52);
  EXPECT_EQ(NodeAt("text")->LocalPosition().y, 12);
}

TEST_F(FacadeKit, AGeneratedScrollViewIsResizedInAllItsParts) {
  AddAt<KitSprite>("objects_panel/item")->SetSize(120, 30);
  auto* panel = AddAt<Engine::KitPanel>("objects_panel");
  panel->SetBaseRegion({5, 6, 1, 1});
  auto* view = AddAt<Engine::KitScrollView>("objects_panel");
  AddAt<BoxCollider>("click_zone");
  for (const char* path : {"", "objects_panel", "click_zone"}) AddAt<RenderContainer>(path);

  // A width of 0 is measured from the content, here the item 120 wide, and the height of 40 is
  // taken as given.
  MVUI::ForceSetRenderContainer(root, "", 0, 40);
  EXPECT_EQ(MVUI::GetRenderContainerSize(root), Vector2(120, 40));
  MVUI::SetScrollView2Size(root, "", 200.5f, 100);
  EXPECT_EQ(MVUI::GetRenderContainerSize(root, "click_zone"), Vector2(200.5f, 100));
  // The region keeps its first two values and only its size changes. The containers keep the half
  // unit of 200.5, but the collider gets 200.
  EXPECT_EQ(panel->BaseRegion(), Engine::Vector4(5, 6, 200.5f, 100));
  EXPECT_EQ(MVUI::GetBoxColliderSize(root, "click_zone"), Vector3(200, 100, 0));
  MVUI::SetScrollView2DragEffect(root, "", false, true);
  EXPECT_EQ(view->effect, Engine::KitDragEffect::Momentum);
}

TEST_F(FacadeKit, ADropListMovesItsHolderAndSpringsOpen) {
  AddAt<RenderContainer>("holder/body/list")->m_size = {0, 100};
  AddAt<RenderContainer>("holder/bg_sp")->m_border = {1, 2, 3, 4};
  auto* holder = AddAt<RenderContainer>("holder");
  holder->m_size = {0, 60};
  MVUI::SetPopListAnimate(NodeAt("holder/body/list"), false);
  // The list's height of 100 and the borders 3 and 4 make 107, by which the holder moves. The root
  // starts at half its height and has sprung to full size after 0.75 seconds.
  EXPECT_EQ(holder->m_margin.y, -107);
  EXPECT_EQ(root->LocalScale().y, 0.5f);
  world.Step(3, 0.25);
  EXPECT_EQ(root->LocalScale(), Vector3::One);
  MVUI::SetAimLayoutPopListAnimate(NodeAt("holder/body/list"), true);
  EXPECT_EQ(holder->m_margin.y, 30);
}

TEST_F(FacadeKit, SpritesAreSizedByTheRoot) {
  root->SetName("UI_root");
  root->Add<Engine::KitRoot>();
  auto* sprite = AddAt<KitSprite>("s");
  MVUI::SetUIRootSize(1000, 2000);
  MVUI::SetImgUIRootSize(10, 20, root, "s");
  EXPECT_EQ(sprite->LocalSize(), Vector2(1010, 2020));
  // A negative side is left as it is, so the width stays 1010, the root's 1000 and the 10 added to
  // it.
  MVUI::SetImgSize(-1, 50, root, "s");
  EXPECT_EQ(MVUI::GetWidgetSize(root, "s"), Vector2(1010, 50));
  MVUI::ResetUIRootSize();
  EXPECT_EQ(MVUI::GetUIRootSize(root, "s"), Vector2(750, 1334));
}

TEST_F(FacadeKit, TexturesFillAndTakeColours) {
  AddAt<KitSprite>("no material");
  auto* texture = AddAt<Engine::KitTexture>("t");
  texture->SetMaterial(Engine::New<Engine::Material>());
  // The sprite without a material is logged, and the texture is coloured all the same.
  MVUI::SetTextureMaterialColor(root, "_Color", "#FF0000");
  EXPECT_EQ(texture->GetMaterial()->MainColour(), Engine::Colour::Red);
  EXPECT_THAT(TakeErrors(), ElementsAre(EndsWith("SetTextureMaterialColor material null")));

  MVUI::ShowTextureFillAmountAnimation(root, "t", 0, 0.5f, 1);
  world.Step(5, 0.25);
  EXPECT_EQ(texture->FillAmount(), 0.5f);
  EXPECT_TRUE(texture->IsFillInverted() && texture->DrawType() == Engine::KitDrawType::Filled);
}

TEST_F(FacadeKit, TabsAndCamerasAreSwitched) {
  root->Add<MVTabGroup>()->m_trans_list = {NodeAt("a"), NodeAt("b")};
  MVUI::SetTab(root, "b");
  EXPECT_EQ(MVUI::GetTabActiveName(root), "b");

  NodeAt("b/UICamera/UICamera");
  NodeAt("b/list/view_camera");
  MVUI::HideOrShowView(root, false);
  // Cameras are found by name at different depths, but the search stops at a match: the UICamera
  // inside another one keeps its own flag.
  EXPECT_FALSE(NodeAt("b/UICamera")->IsActive() || NodeAt("b/list/view_camera")->IsActive());
  EXPECT_TRUE(NodeAt("b/UICamera/UICamera")->IsActive());
}

TEST_F(FacadeKit, ScriptsDriveTheOlderWidgets) {
  root->Add<MVDrag>();
  auto* label = AddAt<Engine::KitLabel>("count");
  world.Run(R"(
    MVUINew.SetDragCallback(root, function() heard = 'left' end, nil, 5)
    MVUINew.TweenLabel(root:Find('count'), 0, 3, 1, 0.1)
    MVUINew.StartCurveMove(root, {Engine.Vector3(0, 0, 0), Engine.Vector3(4, 0, 0)}, 0.1,
                           function() heard = heard .. ' there' end))");
  // Press, drag and release make one gesture to the left. `heard` is nil until the drag callback
  // sets it, so the curve's callback can append to it only if the drag was heard first.
  Engine::KitEvents::Send(Engine::KitEvents::kPress, root, true);
  Engine::KitEvents::Send(Engine::KitEvents::kDrag, root, {-9, 0});
  Engine::KitEvents::Send(Engine::KitEvents::kPress, root, false);
  world.Step(30);
  EXPECT_EQ(world.Run("return heard"), "left there");
  EXPECT_EQ(label->Text(), "3");
}

}  // namespace
