/*
 * Builds small node trees from markup, drives them with touches, mouse moves, scripts and stepped
 * time, and checks the looks, scales, sibling order, reference counts and log messages that the
 * widgets leave behind. Tests on the panel fixture put their nodes under GUIMgr::m_PanelRoot and
 * share that fixture's world; the others make a World or GameWorld of their own. Where layout,
 * loading or delayed destruction is involved, the world is stepped before the check.
 */
#include "engine/animation/Animation.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/Shadow.h"
#include "engine/content/Instantiate.h"
#include "engine/device/InputControl.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/ConstantFont.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "fightgame/view/PanelWorld.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/widgets/UIAnimationHelp.h"
#include "fightgame/view/widgets/UIButton.h"
#include "fightgame/view/widgets/UICircleItem.h"
#include "fightgame/view/widgets/UIItem.h"
#include "fightgame/view/widgets/UIMatAnimation.h"
#include "fightgame/view/widgets/UIStaticResHandler.h"
#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {
namespace {

using Engine::Node, Engine::TouchPhase, Engine::Vector3;
using testing::ElementsAre;

class FightWidgets : public PanelTest {
 protected:
  static Node* Build(const std::string& text) { return BuildNodes(text, GUIMgr::m_PanelRoot); }
  // Gives a node's look as the last part of its shader's name. The default material counts as
  // "_plain", so both branches go through the same cut: the underscore is at 0 and substr(1) is
  // "plain". A name without an underscore comes back whole, since npos + 1 wraps to 0.
  static std::string LookOf(Node* node) {
    const Engine::Material* material = node->Get<Engine::Graphic>()->GetMaterial();
    const std::string shader = material == Engine::Material::Default() ? "_plain" : material->GetShader()->Name();
    return shader.substr(shader.rfind('_') + 1);
  }
  Node* BuildGrid() {
    Node* grid = Build("<Node name='item_parent' size='400 100'><GridLayout/></Node>");
    for (const std::string name : {"a", "b", "c"}) {
      BuildNodes("<Node name='" + name + "' pivot='0 1'><Image/><MavoGame.UIButton/></Node>", grid);
    }
    // Lets the grid place its items before a test reads their positions.
    world.Step();
    return grid;
  }
  static std::string OrderOf(const Node* grid) {
    std::string names;
    for (const Node* child : grid->Children()) names += child->Name();
    return names;
  }
  // Offset from an item's pivot. The pivot (0, 1) is a corner, so a touch moves 20 right and 20
  // down to land inside.
  static constexpr Engine::Vector2 kInItem{20, -20};
};

TEST_F(FightWidgets, AButtonShowsItsLooksAndAGreyOneKeepsItsOwn) {
  Node* node = Build(R"(<Node name="b" size="80 80"><Image/><Node name="icon"><Image/></Node>
                        <Node name="own"><Image/><MavoGame.UIGray/></Node></Node>)");
  world.SetGlobal("node", node);
  // heard and button are globals because later Run calls use them. The log gets v for a press, ^
  // for a release and the node's name for a click.
  world.Run(R"(heard = ""
    local listener = MavoGame.UIEventListener.Get(node, true)
    listener.onClick = function(go) heard = heard .. go.name end
    listener.onPress = function(_, isDown) heard = heard .. (isDown and "v" or "^") end
    button = MavoGame.UIButton.Get(node))");
  world.Step();
  TouchNode(world, TouchPhase::Began, *node);
  EXPECT_EQ(LookOf(node) + LookOf(node->Find("icon")) + LookOf(node->Find("own")), "darkdarkplain");
  EXPECT_EQ(node->LocalScale(), Vector3(1, 1, 1));  // no grid
  TouchNode(world, TouchPhase::Ended, *node);
  EXPECT_EQ(LookOf(node), "plain");

  // Three taps follow the press above: on a greyed button, on one switched off, and on one whose
  // listener has SetButton(false). Out of these four touches heard ends up with only two rounds of
  // down, up and click.
  world.Run("button:SetEnable(false)");
  TapNode(world, *node);
  EXPECT_EQ(LookOf(node), "gray");
  world.Run("button:SetActiveNew(false)");
  TapNode(world, *node);
  world.Run("button:SetActiveNew(true) MavoGame.UIEventListener.Get(node):SetButton(false)");
  TapNode(world, *node);
  EXPECT_EQ(world.Run("return heard"), "v^bv^b");

  // Destroy, unlike DestroyNow, gets two steps to take effect. Then three materials must be gone
  // with the node, or each destroyed button would leave some behind.
  const int materials = world.CountOf<Engine::Material>();
  Engine::Destroy(node);
  world.Step(2);
  EXPECT_EQ(world.CountOf<Engine::Material>(), materials - 3);
}

TEST_F(FightWidgets, AGridsButtonGrowsInFrontAndReturnsHoweverItsPressEnds) {
  Node* grid = BuildGrid();
  Node *first = grid->Find("a"), *second = grid->Find("b");
  const Vector3 place = first->LocalPosition(), neighbour = second->LocalPosition();
  // A press can end because the finger lifts, the button is disabled or the grid is switched off
  // and on. Each way must undo everything the press did.
  const std::function<void()> endings[] = {[&] { TouchNode(world, TouchPhase::Ended, *first); },
                                           [&] { first->Get<UIButton>()->SetEnable(false); },
                                           [&] { grid->SetActive(false), grid->SetActive(true); }};
  for (const auto& end : endings) {
    TouchNode(world, TouchPhase::Began, *first, kInItem);
    EXPECT_EQ(OrderOf(grid), "bca");
    EXPECT_EQ(first->LocalScale().x, 1.1f);
    // This is the shift that moving the pivot from the corner (0, 1) to the centre gives an item
    // of 100 by 100: 100 * 0.5 to the right and 100 * 0.5 down. The item then grows around its
    // middle.
    EXPECT_EQ(first->LocalPosition(), place + Vector3(50, -50, 0));
    // An active grid would place its items anew for the changed order, so the layout has to rest
    // during the press and be enabled again afterwards.
    EXPECT_EQ(second->LocalPosition(), neighbour);
    end();
    EXPECT_EQ(OrderOf(grid), "abc");
    EXPECT_EQ(first->LocalPosition(), place);
    EXPECT_EQ(first->LocalScale().x, 1);
    EXPECT_EQ(first->Rect()->Pivot(), Engine::Vector2(0, 1));
    EXPECT_TRUE(grid->Get<Engine::GridLayout>()->IsEnabled());
    // Prepares the next round: two of the endings leave the finger down, and one leaves the button
    // disabled.
    TouchNode(world, TouchPhase::Ended, *first);
    first->Get<UIButton>()->SetEnable(true);
  }

  // Two fingers hold two items, and b is hidden while held. Releasing both must restore the order,
  // yet b keeps its zero scale, so a release may not simply write back 1.
  TouchNode(world, TouchPhase::Began, *first, kInItem, 0);
  TouchNode(world, TouchPhase::Began, *second, kInItem, 1);
  UIItem::SetMark(grid, "b", false);
  TouchNode(world, TouchPhase::Ended, *first, {}, 0);
  TouchNode(world, TouchPhase::Ended, *second, {}, 1);
  EXPECT_EQ(OrderOf(grid), "abc");
  EXPECT_EQ(second->LocalScale(), Vector3());

  TouchNode(world, TouchPhase::Began, *first, kInItem);
  // Counted during the press: the drop of four is the grid and its three items, so the press has
  // put no extra node under the grid.
  const int nodes = world.NodeCount();
  Engine::DestroyNow(grid);
  EXPECT_EQ(world.NodeCount(), nodes - 4);
}

TEST_F(FightWidgets, GreyCoversTheNodeAndItsLabel) {
  Node* node = Build("<Node name='g'><Image/><Node name='text'><Text/></Node><Node name='icon'><Image/></Node></Node>");
  const auto looks = [&] { return LookOf(node) + LookOf(node->Find("text")) + LookOf(node->Find("icon")); };
  // SetItemIsGray changes no look on these nodes, whereas SetGray below does. The two take the
  // flag and the node in opposite order.
  UIItem::SetItemIsGray(true, node);
  EXPECT_EQ(looks(), "plainplainplain");
  UIItem::SetGray(node, true, false);
  EXPECT_EQ(looks(), "graygrayplain");
  UIItem::SetGray(node, false, true);
  EXPECT_EQ(looks(), "plainplainplain");
}

TEST_F(FightWidgets, AHoveredButtonIsLightAndCanBeGreyed) {
  Node* node = Build("<Node name='b' size='80 80'><Image/><MavoGame.UIButton/></Node>");
  world.Step();
  Engine::InputControl::MoveMouse(Engine::Vector2(node->ToWorld({})));
  world.Step(2);
  EXPECT_EQ(LookOf(node), "light");
  UIItem::SetGray(node, true, true);
  // The grey was set while the mouse hovered. Leaving must show it and not go back to the plain
  // look from before the hover.
  Engine::InputControl::MoveMouse({1, 1});
  world.Step(2);
  EXPECT_EQ(LookOf(node), "gray");
}

TEST_F(FightWidgets, ACircleItemReportsATapOnceWithOrWithoutAButton) {
  for (const std::string button : {"", "<Button/>"}) {
    auto* item =
        Build("<Node name='i' size='80 80'><Image/>" + button + "<MavoGame.UICircleItem/></Node>")->Get<UICircleItem>();
    item->Init();
    int clicks = 0;
    // Adds 1 only when the callback gets this very item.
    item->m_onClickItem = [&](UICircleItem* clicked) { clicks += clicked == item; };
    Tap(item);
    EXPECT_EQ(clicks, 1) << button;
    Engine::DestroyNow(&item->GetNode());
  }
}

TEST_F(FightWidgets, AnItemHoldsThePictureThatWasAskedForLast) {
  Node* item = Build("<Node name='item'><Node name='icon'><Image/></Node><Node name='late'><RawImage/></Node></Node>");
  const auto* icon = item->Find("icon")->Get<Engine::Image>();
  UIItem::SetImage(item, "icon", "7001");
  UIItem::SetRawImage(item, "late", 7001);
  // Follows the request for 7001 without a step in between. The node must end without a texture;
  // picture 7001 turning up late would show here and as a third reference below.
  UIItem::SetRawImage(item, "late", 100001);  // a model
  const std::shared_ptr<Resource> picture = ResourceFactory::Required().LoadResource(7001, nullptr);
  StepUntil([&] { return icon->GetSprite(); });
  EXPECT_FALSE(item->Find("late")->Get<Engine::RawImage>()->GetTexture());
  // One reference is the test's own, the other the icon's.
  EXPECT_EQ(picture->GetRef(), 2);

  // The copy holds a reference of its own: the count is still 2 after the original lets go, and
  // falls to 1 only when the copy is destroyed.
  Node* copy = Engine::Instantiate(*item, item->Parent());
  UIItem::SetImage(item, "icon", 0);
  EXPECT_EQ(icon->GetNode().LocalScale(), Vector3());
  EXPECT_EQ(picture->GetRef(), 2);
  Engine::DestroyNow(copy);
  EXPECT_EQ(picture->GetRef(), 1);
  UIItem::SetRawImage(item, "icon", -1);
  EXPECT_THAT(Errors(), ElementsAre("rawImage is null : icon"));
}

TEST_F(FightWidgets, AnAnimatedImageTakesItsColumnsFromTheName) {
  auto* image = Build("<Node name='fire'><RawImage/></Node>")->Get<Engine::RawImage>();
  // The markup has no UIMatAnimation, so Get has to add one.
  UIMatAnimation& animation = *UIMatAnimation::Get(&image->GetNode());
  // The number behind the last @ is the column count: a@2@8 gives 8. A name without @ is read
  // whole, so 6 gives 6. A text such as fire and a zero both become 1.
  for (const auto& [name, columns] : {std::pair{"a@2@8", 8}, {"fire", 1}, {"a@0", 1}, {"6", 6}}) {
    animation.SetAnimTexture(name);
    EXPECT_EQ(image->GetMaterial()->GetFloat("_ColCount"), columns) << name;
  }
  animation.EnableAnim(false);
  EXPECT_EQ(image->GetMaterial(), Engine::Material::Default());
  // A material set from outside must survive enabling and disabling; the two calls together log
  // one conflict.
  auto* foreign = Engine::New<Engine::Material>();
  image->SetMaterial(foreign);
  for (const bool enable : {true, false}) animation.EnableAnim(enable);
  EXPECT_EQ(image->GetMaterial(), foreign);
  EXPECT_THAT(Errors(), ElementsAre("ui shader 和其他的冲突"));
}

TEST(FightItems, ScriptsFillAndAlignAList) {
  GameWorld world;
  world.SetGlobal("root", BuildNodes(R"(<Node name="root" size="10 10"><MavoGame.UIPanelMask/><Node name="list"/>
    <Node name="item" size="100 40"><Node name="bg"/><Node name="choice"/><Node name="cd"><Image/></Node>
      <Node name="name"><Text fontSize="20"/></Node>
      <Node name="star"><Node name="0"/><Node name="1"/><Node name="6"/><Node name="7"/></Node></Node></Node>)"));
  world.SetGlobal("font", Engine::Font::TestFont());
  // Globals, so that the cases below can use them. Index 1 is asked for twice and then hidden,
  // which matters to the alignment.
  world.Run(R"(Item, list = MavoGame.UIItem, root:Find("list")
    root:Find("item/name"):GetComponent("Text").font = font
    for _, index in ipairs({ 0, 1, 2, 3, 1 }) do Item.CreateItem(list, root:Find("item"), index) end
    first, last = Item.GetItem(list, 0), Item.GetBtn(list, 3)
    Item.SetMark(list, "1", false)
    function Shown(node, ...)
      local text = ""
      for _, path in ipairs({ ... }) do text = text .. math.floor(node:Find(path).localScale.x) end
      return text
    end)");
  // The cases run in order on one list: the second reads the position that the first has set. Item
  // 1 is hidden and its repeated index adds no place, so three items of width 100 count: centred,
  // the last stands at 200 and the list at -100. Vertically, with height 40, the sum is -80 + 40 =
  // -40. A total of 0 in SetCD gives 0, not a division. The emoji takes two UTF-16 units, does not
  // fit behind two characters in a limit of 3, and is dropped whole.
  const std::pair<const char*, const char*> cases[] = {
      {"Item.SetItemAlign(MavoGame.eItemAlignType.Center, list) return last.localPosition.x", "200"},
      {"return list.localPosition.x", "-100"},
      {"Item.SetItemAlign(MavoGame.eItemAlignType.VCenter, list) return last.localPosition.y + list.localPosition.y",
       "-40"},
      {"Item.SetStarNum(first, 1) return Shown(first, 'star/0', 'star/1', 'star/6', 'star/7')", "1001"},
      {"Item.SetItemChoice(first) Item.SetItemChoice(last) return Shown(list, '0/choice', '3/choice')", "01"},
      {"Item.SetTxtLength(first, 'name', 'abc', 5) return first:Find('bg').sizeDelta.x", "35"},
      {"Item.SetCD(first, 'cd', 1, 4) return Item.GetChildComp(first, 'cd', 'Engine.Image').fillAmount", "0.25"},
      {"Item.SetCD(first, 'cd', 1, 0) return Item.GetComponent(first, 'cd', 'Engine.Image').fillAmount", "0"},
      {"return tostring(Item.SetText(first, 'none', 'x')) .. tostring(Item.GetText(first, 'bg'))", "nilnil"},
      {"return Item.InterceptString('一二三四五', 5) .. Item.InterceptString('一二😀四五', 3)", "一二三四五一二..."},
      {"return Item.GetHierarchyPath(last, 1) .. Item.GetHierarchyPath(nil, 0) .. Item.GetHierarchyPath(last, 0)",
       "list/3../root/list/3"},
      {"return Item.GetParentUI(last).node == root and Item.GetParentUI(root) == nil", "True"},
      {"return Item.GetOrInstantChild(last, 'new', first) == Item.GetOrInstantChild(last, 'new', first)", "True"},
      {"Item.GetOrCreateComp(last, 'MavoGame.UIEventListener').parameter = 12 return Item.GetIndex(last)", "12"}};
  // Run gives the result as text, so numbers and booleans are compared as strings.
  for (const auto& [lua, result] : cases) EXPECT_EQ(world.Run(lua), result) << lua;
  EXPECT_THAT(world.ErrorOf("Item.CreateItem(list, first, -1)"), testing::HasSubstr("negative"));
}

TEST(FightItems, ACircleItemShowsWithinItsLimits) {
  World world;
  auto* item =
      BuildNodes("<Node name='i'><Canvas/><MavoGame.UICircleItem m_maxCicleID='5' m_maxLayoutIndex='3'/></Node>")
          ->Get<UICircleItem>();
  item->Init();
  // The largest id is still allowed, the largest layout index is not: id 5 of 5 shows, place 3 of
  // 3 does not.
  for (const auto& [id, place, isShown] : {std::tuple{-1, 0, false}, {5, 2, true}, {6, 0, false}, {0, 3, false}}) {
    item->m_circleID = id;
    item->m_layoutIndex = place;
    item->OnReset();
    EXPECT_EQ(item->GetNode().Get<Engine::Canvas>()->IsEnabled(), isShown) << id;
  }
}

TEST(FightItems, ADownloadedFontReplacesItsNamesakeOnce) {
  World world;
  const auto makeFont = [](const char* name) {
    Engine::Font* font = Engine::New<Engine::ConstantFont>();
    font->SetName(name);
    return font;
  };
  Engine::Font *shipped = makeFont("F"), *other = makeFont("G"), *downloaded = makeFont("F");
  Node* root = world.Make("root");
  // The cast gives the four entries one type, without which the braced list cannot be deduced.
  for (Engine::Font* font : {shipped, other, shipped, static_cast<Engine::Font*>(nullptr)}) {
    world.Make("label", root)->Add<Engine::Text>()->SetFont(font);
  }
  // An inactive label must get the new font too. The labels are finished before the handler is
  // added, because adding it already reports the one without a font.
  root->Child(2)->SetActive(false);
  root->Add<UIStaticResHandler>();
  EXPECT_TRUE(world.log.Has(Engine::LogType::Warning, "Font is null at path : root/label"));
  UIStaticResHandler::Inst()->ReplaceAllSameFonts(downloaded);
  UIStaticResHandler::Inst()->ReplaceAllSameFonts(makeFont("F"));
  const auto fontOf = [&](int index) { return root->Child(index)->Get<Engine::Text>()->GetFont(); };
  EXPECT_THAT((std::vector{fontOf(0), fontOf(1), fontOf(2)}), ElementsAre(downloaded, other, downloaded));
  EXPECT_EQ(UIStaticResHandler::Inst()->m_staticFontList.size(), 1u);
}

TEST(FightItems, AClipIsDrawnFromTheNamedOnesAndReportsItsEndOnce) {
  World world;
  Node* node = BuildNodes("<Node name='n'><Text colour='1 1 1 0.25'/><Outline/><Shadow/><Animation/></Node>");
  auto* animation = node->Get<Engine::Animation>();
  for (const char* name : {"a", "b", "c"}) {
    auto* clip = Engine::New<Engine::AnimationClip>();
    clip->SetName(name);
    animation->AddClip(clip);
  }
  auto* help = node->Add<UIAnimationHelp>();
  help->m_animaList = {"b", "c"};
  help->m_param = "done";
  help->Init();
  int timesB = 0;
  // Enough rounds to see both clips: if b and c are equally likely, one of them fails to appear
  // with a chance of 2 / 2^60.
  for (int round = 0; round < 60; ++round) {
    help->Play([](const Engine::Value& parameter) { World::Note(parameter.Text()); });
    ASSERT_TRUE(animation->IsPlaying("b") || animation->IsPlaying("c"));
    timesB += animation->IsPlaying("b");
  }
  EXPECT_TRUE(timesB > 0 && timesB < 60);
  // Four steps of 0.25 make one second without a report; three more reach 1.75. The 60 plays leave
  // a single report, so a new play drops the callback before it.
  world.Step(4, 0.25);
  EXPECT_THAT(world.TakeTrace(), testing::IsEmpty());
  world.Step(3, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("done"));
  // The effects carry the text's alpha. 0.25 is exact in binary, so the plain comparison holds.
  for (const Engine::Shadow* effect : node->GetAll<Engine::Shadow>()) EXPECT_EQ(effect->EffectColour().a, 0.25f);
}

}  // namespace
}  // namespace MavoGame
