/*
 * Turns short descriptions of windows and controls into nodes and checks sizes, names, components
 * and errors. Make sends a description through XmlDriver::Generate, writes the nodes out as a
 * template and builds a copy from that text, so most tests cover the writer along with the
 * generator. The error test calls Generate by script instead, to catch what it throws, and the
 * last two tests hand nodes of their own to the writer. Problems that do not stop the generator
 * are logged, and the tests pick them up with TakeErrors.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/kit/KitLabel.h"
#include "engine/render/Sprite.h"
#include "ui/legacy/xml/XmlDriver.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/groups/MVUIButtonGroup.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/list/MVUIListView.h"
#include "ui/widgets/pointer/EventAreas.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/text/EmojiInputField.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/text/MVUIInputField.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Xml2UPrefab::XmlDriver;

class XmlGenerator : public WidgetWorld {
 protected:
  // The styles that descriptions name with st are read from the game's resources.
  XmlGenerator() { GameWorld::UseResourcesOfGame(); }

  // What the game would show: a copy of the template that the description gives.
  Node* Make(const std::string& description) {
    Node* draft = XmlDriver::Generate(description);
    const std::string text = XmlDriver::Write(*draft);
    // Destroyed before the copy is built, so what a test finds comes from the written text alone.
    Engine::DestroyNow(draft);
    return Build(text);
  }
};

TEST_F(XmlGenerator, TheBodyTakesWhatHeadAndFootLeave) {
  Node* window = Make(R"(<win n="bag_main"><page n="p" st=""><body/>
    <head><div sz="10,100"/></head><foot><empty sz="10,50"/></foot></page></win>)");
  EXPECT_EQ(window->Name(), "BagMain_uiwindow");
  // Of a height of 750 the head takes 100 and the foot 50, which leaves 600. The middle of that
  // lies (50 - 100) / 2 = -25 from the middle of the screen.
  EXPECT_THAT(SizeOf(window->Find("p_full_page/body")), IsAt(1334, 600));
  EXPECT_THAT(PlaceOf(window->Find("p_full_page/body")), IsAt(0, -25));
  // A head higher than the screen leaves a body of height 0, not a negative one.
  EXPECT_THAT(SizeOf(Make("<pop><head><div sz='1,800'/></head><body/></pop>")->Find("body")), IsAt(1334, 0));
}

TEST_F(XmlGenerator, ErrorsNameTheirLineAndLeaveNoNode) {
  std::string deep;
  // 200 levels, more than the generator accepts.
  for (int i = 0; i < 200; ++i) deep = "<div>" + deep + "</div>";
  const std::pair<std::string, std::string> cases[] = {
      {"<empty sz='-5,3'/>", "line 1: empty: sz不能为负：-5,3"},
      {"<div>\n<div>\n</win>", "line 3"},
      {"", "line 1"},
      {"<div/>\n<div/>", "line 2"},
      {"<div>\n\n<marquis/></div>", "line 3: There is no tag <marquis>"},
      {"<img alpha='Infinity'/>", "line 1"},
      {"<img alpha='1e99'/>", "line 1"},
      {"<div>\n<btn n='ok'/></div>", "line 2: style 不能为空: ok"},
      {"<div><lbl/>\n<btn st='none'/></div>", "line 2: There is no style \"UI/Style/Button/none\""},
      {"<anim_tab n='t' anim='slide'/>", "anim=slide, name=t"},
      {"<div>\n<div sz='1,1'><st/><st/></div></div>", "line 2: status名不能为空"},
      {deep, "deep"},
  };
  Make("<pop/>");  // the style pool comes to stay
  world.Step();
  const int nodes = World::NodeCount();
  for (const auto& [description, error] : cases) {
    world.SetGlobal("text", description);
    EXPECT_THAT(world.ErrorOf("Xml2UPrefab.XmlDriver.Generate(text)"), HasSubstr(error));
    // A description can fail after some of its nodes were made, and these have to be gone by the
    // time the error arrives.
    EXPECT_EQ(World::NodeCount(), nodes) << description;
  }
}

TEST_F(XmlGenerator, SizesMarginsAndExtends) {
  // 100p fills the width of the parent, 30f fills its height less 30, and 10% is a margin by
  // share. An ext_src that is not found is reported, and the rest of the tag still applies.
  Node* box = Make(R"(<div sz="400,200"><empty n="a" sz="100p,30f" m="10%,5" align="tl"/>
    <img n="frame" align="ext" border="1,2,3,4" ext_src="none"/><btn n="b" st="" align="ext"/><empty n="last" sz="50,60"/></div>)");
  EXPECT_THAT(TakeErrors(), ElementsAre("can not find ext_src='none'"));
  const MVUILayout& layout = *box->Find("a_empty")->Get<MVUILayout>();
  EXPECT_TRUE(layout.fillHeight && layout.m_autoHeight && !layout.m_autoWidth && layout.marginByPercent.x);
  EXPECT_EQ(layout.fillPadding.y, -30);
  EXPECT_TRUE(box->Find("a_empty")->Get<MVUIFillParent>()->FillWidth);
  // The border is written as top, left, bottom, right, which is not the order that RectOffset
  // takes.
  EXPECT_EQ(box->Find("frame_img")->Get<MVUILayout>()->Padding(), (RectOffset{2, 4, 1, 3}));
  // Without an ext_src the button takes its size from the last sibling, even though that one comes
  // later in the description.
  EXPECT_EQ(box->Find("b_btn")->Get<MVUILayout>()->m_extendSrc, box->Find("last_empty"));
  EXPECT_THAT(SizeOf(box->Find("b_btn")), IsAt(50, 60));
}

TEST_F(XmlGenerator, ScrollingTagsFadeAlongTheirDirection) {
  struct Case {
    const char* description;
    Vector2 softness;
    bool horizontalRevert, verticalRevert;
  };
  // The fade of 10 lies along the directions that scroll, unless soft says otherwise. With
  // drag='b' the sideways list_view gets both revert flags, but a scroll_view those of its own
  // directions.
  for (const Case& test : {Case{"<list_view dir='h' drag='b'/>", {10, 0}, true, true},
                           {"<list_view soft='0,0'/>", {}, false, false},
                           {"<scroll_view dir='b' drag='b'/>", {10, 10}, true, true},
                           {"<scroll_view drag='b'/>", {0, 10}, false, true},
                           {"<scroll_view dir='none' drag='b'/>", {}, false, false}}) {
    const Node* node = Make(test.description);
    EXPECT_EQ(node->Get<Engine::RectangleMask>()->Softness(), test.softness) << test.description;
    EXPECT_EQ(node->Get<MVUIScrollView>()->HorizontalRevert, test.horizontalRevert) << test.description;
    EXPECT_EQ(node->Get<MVUIScrollView>()->VerticalRevert, test.verticalRevert) << test.description;
  }
  Node* list = Make("<list_view sz='100,100' padding='10:20'><item n='a' sz='10,10' single_panel='t'/></list_view>");
  const RectVector padding = list->Get<MVUIListView>()->padding;
  // The numbers start with top and left, and those left out are 0.
  EXPECT_THAT((std::vector{padding.top, padding.left, padding.bottom}), ElementsAre(10, 20, 0));
  // The item's proxy has to point to the mask of the list around it in the copy, not to the one of
  // the destroyed draft.
  EXPECT_EQ(list->Find("objects_panel/a_item")->Get<RectMask2DEventProxy>()->mask, list->Get<Engine::RectangleMask>());
}

TEST_F(XmlGenerator, ControlsTakeAfterTheirStyles) {
  Node* button = Make("<btn st='green' sz=',80' txt='Go' btn_scale='0.5'/>");
  // The width that the tag leaves out comes from the style.
  EXPECT_THAT(SizeOf(button), IsAt(220, 80));
  // No sound is given, so the name of the style serves as the click sound; for the clickable
  // picture below it is the name of the sprite.
  EXPECT_EQ(button->GetBelow<Engine::Text>()->GetText() + button->Get<MVUIEvent>()->clickSound, "Gogreen");
  EXPECT_EQ(button->Get<MVUIButtonScale>()->tweenScaleRate.x, 0.5f);

  Node* bar = Make("<progress_bar st='gold' sz='200,'/>");
  EXPECT_THAT(SizeOf(bar), IsAt(200, 24));
  // The area keeps 3 units off the bar on every side: 200 - 6 and 24 - 6.
  EXPECT_THAT(SizeOf(bar->Find("area")), IsAt(194, 18));

  Node* group = Make("<btns st='two' names='Cancel More'/>");
  // There is one name for the style's two buttons. Its space becomes an underline, the second
  // button is named by its number, and the shortage is reported.
  EXPECT_THAT(ActiveChildren(group), ElementsAre("cancel_more_group_btn", "2_group_btn"));
  EXPECT_EQ(group->Get<MVUIButtonGroup>()->SelectBtn(), "cancel_more_group_btn");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("数量少于")));

  // A single item describes the buttons for both names.
  Node* built = Make("<btns2 items='a,b' sz='200,40'><item sz='100,40' clk='t'/></btns2>");
  EXPECT_THAT(ActiveChildren(built), ElementsAre("a_group_btn", "b_group_btn"));
  EXPECT_THAT(ActiveChildren(Make("<tab active_tab='b'><div n='a'/><div n='b'/></tab>")), ElementsAre("b_tab_status"));

  // With clk the picture's name ends in _btn instead of _img.
  const Node* picture = Make("<img n='x' clk='t' sp='icon_a'/>");
  EXPECT_EQ(picture->Name() + " " + picture->Get<MVUIEvent>()->clickSound, "x_btn icon_a");
}

TEST_F(XmlGenerator, LabelsAndInputsFitTheirTexts) {
  // Without sz the label gets an MVUITextAutoSize, which fits it to its text.
  const Node* free = Make("<lbl txt='Hello' am='r' pt='t'/>");
  EXPECT_TRUE(free->Get<MVUITextAutoSize>());
  EXPECT_GT(SizeOf(free).x, 20);
  EXPECT_EQ(free->Get<Engine::Text>()->Anchor(), Engine::TextAnchor::UpperRight);
  // 3 is too low for a line of text, so the height is raised, with a warning and not an error.
  EXPECT_GT(SizeOf(Make("<lbl sz='100,3' of='cc'/>")).y, 15);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning), testing::Contains(HasSubstr("的高度不正确，将从 3 调整为")));

  Node* input =
      Make("<input st='plain' sz='300,100' border='5,10,5,10' txt_of='rh' pivot='l' max_line='3' input_type='pw'/>");
  // Several lines are allowed because of max_line, and the limit itself is kept by an
  // MVUIInputMaxLine.
  EXPECT_EQ(input->Get<Engine::InputField>()->Lines(), Engine::InputLines::SeveralWithLineBreaks);
  EXPECT_EQ(input->Get<Engine::InputField>()->CustomRules().kind, Engine::InputKind::Password);
  EXPECT_EQ(input->Get<MVUIInputMaxLine>()->MaxLine, 3);
  // The border takes 10 at the left and right and 5 above and below: 300 - 20 and 100 - 10.
  EXPECT_THAT(SizeOf(input->Find("text")), IsAt(280, 90));
  EXPECT_THAT(PlaceOf(input->Find("text")), IsAt(-150, 40));
  EXPECT_EQ(Make("<input st='none' limit='4'/>")->Get<Engine::InputField>()->Limit(), 4);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(XmlGenerator, AnEmojiInputKeepsItsOwnLineLimit) {
  // A style of the test's own, whose field is an EmojiInputField; max_line then goes into the
  // MaxLine of that component.
  AddResource("UI/Style/Input/chat.template",
              "<Node name='chat' size='9 9'><EmojiInputField label='text'/><Node name='text' size='9 "
              "9'><MVUIImgText/></Node></Node>");
  Node* input = Make("<input st='chat' sz='300,200' max_line='2' key='n' txt_of='rh'/>");
  EXPECT_EQ(input->Get<EmojiInputField>()->MaxLine, 2);
  world.Step();
  input->Get<EmojiInputField>()->SetText("a\nb\nc");
  // The text is read after a frame, by which time its third line has to be gone.
  world.Step();
  EXPECT_THAT(input->Get<EmojiInputField>()->GetText(), testing::Not(HasSubstr("c")));
  EXPECT_TRUE(input->GetBelow<MVUIImgText>()->EnableEmoji);
}

TEST_F(XmlGenerator, ASavedWindowKeepsTheRealPlacesOfItsMarks) {
  Node* built = Make(R"(<btns2 items='a,b' sz='200,40'><item sz='100,40' clk='t'>
    <img n='mark' sz='90,40' st_name='_' /></item></btns2>)");
  auto* group = built->Get<MVUIButtonGroup2>();
  const auto marks = built->GetAllBelow<Engine::Image>();
  ASSERT_EQ(marks.size(), 2u);
  // The first button starts out selected, so its mark is at its real place. The mark of an
  // unselected button is moved far away instead of being switched off, and that far place must not
  // be saved as its home: once b is selected, its mark has to stand where the mark of a stood.
  const Vector2 home = PlaceOf(&marks[0]->GetNode());
  group->SetSelectButton("b_group_btn");
  EXPECT_THAT(PlaceOf(&marks[1]->GetNode()), IsAt(home.x, home.y));
  EXPECT_GT((PlaceOf(&marks[0]->GetNode()) - home).Length(), 10000);
}

TEST_F(XmlGenerator, PicturesFromAnAtlasAreSavedByItsName) {
  auto* atlas = Engine::Resources::Load<Engine::SpriteAtlas>("spriteatlas/atlas_ugui/RW_ref");
  Node* node = world.Make("coin");
  // The image holds a copy of the atlas's sprite, so the writer cannot go by the object itself and
  // has to work out atlas and name.
  node->Add<Engine::Image>()->SetSprite(Engine::Instantiate(*atlas->Find("rw_coin")));
  EXPECT_THAT(XmlDriver::Write(*node), HasSubstr("sprite=\"spriteatlas/atlas_ugui/RW_ref#rw_coin\""));
}

TEST_F(XmlGenerator, WidgetsOfTheOlderKitAreSaved) {
  Node* node = world.Make("note");
  node->Add<Engine::KitLabel>();
  EXPECT_THAT(XmlDriver::Write(*node), HasSubstr("<KitLabel"));
}

}  // namespace
