/*
 * Checks templates from text to tree and back: reading, copying into the scene, writing, and what
 * happens to faulty input. Read stands between the text and the assets it names, and answers their
 * paths with fixed assets, errors or null. Small faults are told in the world's log with their
 * line and the rest is kept, while broken or boundless input throws. References are compared after
 * copying, since they must point into the copy and not back to the pattern.
 */
#include "engine/content/Template.h"

#include <gmock/gmock.h>

#include "engine/content/Furniture.h"
#include "engine/content/Instantiate.h"
#include "engine/content/ReadPart.h"
#include "engine/content/TemplateFormat.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Error.h"
#include "support/DamagedTexts.h"
#include "support/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Written exactly as WriteTemplate puts it, down to spaces and order, because it is compared
// whole. In the paths, "item[2]" is the second child of that name, "item#2" the second matching
// component on the first such child, "." the template's root, and an empty value no object. In
// "copy" the first Slider stands for the one that UI/Item brings, and the second is added.
constexpr const char* kShop =
    R"(<Node name="shop" tag="room" layer="5" position="1 2.5 3" rotation="0 45 0" scale="2 2 2">
  <Cupboard enabled="false" wood="Birch" colour="#FF800040" place="0 0.1 -4" title="Tea &amp; &quot;茶&quot;&#10;two" isOpen="true" text="Texts/hello">
    <drawers>
      <Item label="first" content="list/item[2]">
        <coins>
          <Item value="1" />
          <Item value="-5" />
        </coins>
      </Item>
      <Item />
    </drawers>
    <handles>
      <Item value="list/item" />
      <Item value="list/item#2" />
      <Item value="" />
    </handles>
    <top label="top" content="." />
    <curve>
      <keys>
        <Item value="0.25" />
      </keys>
    </curve>
    <locks>
      <Item value="true" />
      <Item value="false" />
    </locks>
  </Cupboard>
  <Node name="list" active="false" anchorMin="0 0" size="80 60">
    <Node name="item">
      <Slider value="0.1" />
      <Slider />
    </Node>
    <Node name="item" size="10 10" />
  </Node>
  <Node name="wide" rectangle="true" />
  <Node name="copy" template="UI/Item" layer="3">
    <Slider />
    <Slider />
    <Node name="fill" active="false">
      <Slider value="1" />
    </Node>
    <Node name="more" />
  </Node>
  <Node name="other" template="UI/Item">
    <Slider enabled="false" fill="list/item" />
  </Node>
</Node>
)";

class TemplateTest : public testing::Test {
 protected:
  TemplateTest() {
    DescribeFurniture();
    m_hello->SetPath("Texts/hello");
    // Nested by the other tests as UI/Item. Its own Slider refers to its own child, which shows
    // whether nested copies join their references rightly.
    m_item = Read("<Node name=\"Item\" layer=\"2\" size=\"7 7\"><Slider fill=\"fill\"/><Node name=\"fill\"/></Node>");
  }
  Template* Read(std::string_view text) {
    // The paths are looked up through this, so a text read later sees the m_item of that moment.
    return ReadTemplate(text, "test.template", [this](std::string_view path, const ClassInfo&) -> Asset* {
      if (path == "Texts/hello") return m_hello;
      // Fits both "Damaged" and "damaged", for a nested template as well as for an asset.
      if (path.ends_with("amaged")) throw FormatError("bad.txt: it is damaged");
      if (path == "Texts/cut") throw DamagedArchive("cut off");
      return path == "UI/Item" ? m_item : nullptr;
    });
  }

  World world;
  // Made after the world, which is declared before it.
  TextAsset* m_hello = New<TextAsset>();
  Template* m_item = nullptr;
};

TEST_F(TemplateTest, WritesWhatItReads) {
  EXPECT_EQ(WriteTemplate(*Read(kShop)), kShop);
  EXPECT_THAT(world.log.Texts(), ElementsAre());
}

TEST_F(TemplateTest, ARectanglesAttributesMayStandInAnyOrder) {
  // The same attributes in two orders, so the outcome can't depend on which is read first.
  for (const char* attributes :
       {R"(position="0 0 7" place="5 6" pivot="0 0" anchorMin="0 0" anchorMax="1 0" size="-10 30")",
        R"(size="-10 30" anchorMax="1 0" anchorMin="0 0" pivot="0 0" place="5 6" position="0 0 7")"}) {
    const std::string text = std::string(R"(<Node name="a" size="200 100"><Node name="b" )") + attributes +
                             R"(/><Node name="c" position="3 4 5"/></Node>)";
    Node* window = Instantiate(*Read(text));
    // The anchors run along the lower edge and the pivot is the lower left corner, at -100 and -50
    // from the parent's middle. Adding 5 and 6 gives -95 and -44, and 7 remains as the depth. The
    // width is 200 less 10.
    EXPECT_EQ(window->Child(0)->LocalPosition(), Vector3(-95, -44, 7));
    EXPECT_EQ(window->Child(0)->Rect()->Size(), Vector2(190, 30));
    // The whole position is dropped, its depth of 5 included, since x and y aren't 0.
    EXPECT_EQ(window->Child(1)->LocalPosition(), Vector3());
    EXPECT_THAT(world.log.Texts(), ElementsAre(HasSubstr("x and y must be 0 for a node with a rectangle")));
    world.log.Clear();
  }
}

TEST_F(TemplateTest, CopiesAreWholeAndTheirOwn) {
  Template* shop = Read(kShop);
  // The template's own nodes don't belong to the scene and can't be found there.
  EXPECT_TRUE(Scene::Roots().empty());
  EXPECT_EQ(Scene::Find("shop"), nullptr);
  Node* parent = World::Make("parent");
  Node* copy = Instantiate(*shop, parent);
  EXPECT_EQ(copy->Name(), "shop(Clone)");
  EXPECT_EQ(copy->Parent(), parent);
  EXPECT_EQ(copy->LocalPosition(), Vector3(1, 2.5f, 3));
  EXPECT_FALSE(copy->Child(0)->IsActive());
  EXPECT_EQ(copy->Child(0)->Rect()->SizeDelta(), Vector2(80, 60));

  auto* cupboard = copy->Get<Cupboard>();
  auto* pattern = shop->Root().Get<Cupboard>();
  Node* list = copy->Find("list");
  EXPECT_FALSE(cupboard->IsEnabled());
  EXPECT_EQ(cupboard->wood, Wood::Birch);
  EXPECT_EQ(cupboard->name, "Tea & \"茶\"\ntwo");
  EXPECT_EQ(cupboard->drawers[0].content, list->Child(1));
  EXPECT_THAT(cupboard->drawers[0].coins, ElementsAre(1, -5));
  // "." means the root, which in the copy is the copy itself.
  EXPECT_EQ(cupboard->top.content, copy);
  EXPECT_EQ(cupboard->handles[0], list->Child(0)->Components()[0]);
  EXPECT_EQ(cupboard->handles[1], list->Child(0)->Components()[1]);
  EXPECT_EQ(cupboard->handles[2], nullptr);
  // Assets are shared between pattern and copy, unlike the curve below, which is copied.
  EXPECT_EQ(cupboard->text, m_hello);
  EXPECT_THAT(cupboard->locks, ElementsAre(true, false));
  EXPECT_NE(cupboard->curve, pattern->curve);
  EXPECT_EQ(cupboard->curve->Keys().size(), 1u);

  // A nested copy joins its own references.
  Node* nested = copy->Find("copy");
  EXPECT_EQ(nested->Layer(), 3);
  EXPECT_EQ(nested->Get<Slider>()->fill, nested->Find("fill"));
  EXPECT_NE(nested->Find("more"), nullptr);
  // Its parts are adjusted, and what it lacks is added.
  EXPECT_EQ(nested->ChildCount(), 2);
  EXPECT_EQ(nested->GetAll<Slider>().size(), 2u);
  EXPECT_FALSE(nested->Find("fill")->IsActive());
  EXPECT_EQ(nested->Find("fill")->Get<Slider>()->value, 1);
  ASSERT_EQ(copy->Find("other")->GetAll<Slider>().size(), 1u);
  // The path was written in the outer template, so it is followed from the outer root and not from
  // the nested one.
  EXPECT_EQ(copy->Find("other")->Get<Slider>()->fill, list->Child(0));
}

TEST_F(TemplateTest, TellsWhatItDoesNotKnow) {
  Template* content = Read(R"(<Node name="a" colour="red">
  <Sofa/>
  <Slider value="much" length="2" fill="nobody"/>
  <Node name="b" layer="32"/>
  <Cupboard text="Texts/missing"><drawers/><drawers/></Cupboard>
  <Node template="UI/Missing"/>
  <Node template="UI/Damaged"/>
  <Cupboard text="Texts/damaged" title="kept"/>
  <Node template="UI/Item"><Node name="fill" template="UI/Item"/></Node>
</Node>)");
  EXPECT_THAT(
      world.log.Texts(),
      ElementsAre("test.template:1: a node has no \"colour\"", "test.template:2: there is no component \"Sofa\"",
                  "test.template:3: value: \"much\" doesn't fit", "test.template:3: \"Slider\" has no field \"length\"",
                  "test.template:4: layer: there is no layer 32", "test.template:5: drawers appears twice",
                  "test.template:6: there is no template \"UI/Missing\"",
                  "test.template:7: the template \"UI/Damaged\" cannot be used: bad.txt: it is damaged",
                  "test.template:9: \"fill\" is part of the nested template and cannot become a copy of another one",
                  "test.template:3: there is no Node \"nobody\"",
                  "test.template:5: there is no TextAsset \"Texts/missing\"",
                  "test.template:8: the TextAsset \"Texts/damaged\" cannot be used: bad.txt: it is damaged"));
  // The nodes whose template is missing or damaged are still there, without its content.
  EXPECT_EQ(content->Root().ChildCount(), 4);
  EXPECT_EQ(content->Root().GetAll<Cupboard>()[1]->name, "kept");
  // A value that doesn't fit leaves the field at its default.
  EXPECT_EQ(content->Root().Get<Slider>()->value, 0.5f);
}

TEST_F(TemplateTest, RefusesWhatWouldHurt) {
  // Unlike a FormatError for a single asset, which is told in the log, this one is passed on to
  // the caller.
  EXPECT_THROW(Read("<Node><Cupboard text=\"Texts/cut\"/></Node>"), DamagedArchive);  // its bundle is fetched again
  EXPECT_THROW(Read("<Node><Node></Node>"), FormatError);
  EXPECT_THROW(Read(""), FormatError);
  EXPECT_THROW(Read("<Slider/>"), FormatError);
  std::string deep;
  // A reader that calls itself for each level without a limit would run out of stack here.
  for (int i = 0; i < 100000; ++i) deep += "<Node>";
  for (int i = 0; i < 100000; ++i) deep += "</Node>";
  EXPECT_THROW(Read(deep), FormatError);
  // Each holds the last one a hundred times.
  const auto pile = [&] {
    std::string text = "<Node name=\"pile\">";
    for (int i = 0; i < 100; ++i) text += "<Node template=\"UI/Item\"/>";
    return Read(text + "</Node>");
  };
  // UI/Item has 2 nodes, so the first pile has 201 and the second 20,101. The third would have
  // over two million and is refused, though its text is short.
  m_item = pile();
  m_item = pile();
  EXPECT_THROW(pile(), FormatError);
  // What was begun before an error leaves nothing behind in the scene.
  EXPECT_TRUE(Scene::Roots().empty());
}

TEST_F(TemplateTest, RecordsInRecordsComeToAnEnd) {
  const auto repeated = [](std::string_view text) {
    std::string all;
    for (int i = 0; i < 100000; ++i) all += text;
    return all;
  };
  Template* content = Read("<Node><Cupboard title=\"deep\"><top>" + repeated("<behind>") + repeated("</behind>") +
                           "</top></Cupboard><Slider/></Node>");
  // One message for the whole depth. The fields outside the nest and the Slider after it are still
  // read.
  EXPECT_THAT(world.log.Texts(), ElementsAre("test.template:1: records are nested too deeply"));
  Cupboard* cupboard = content->Root().Get<Cupboard>();
  EXPECT_EQ(cupboard->name, "deep");
  EXPECT_TRUE(content->Root().Get<Slider>());

  const auto drawer = std::make_shared<Drawer>();
  // A drawer behind itself has no end, so writing must give up instead of following it.
  cupboard->top.behind = drawer->behind = drawer;
  EXPECT_THROW(WriteTemplate(*content), FormatError);
  // Breaks the circle; otherwise the drawer would hold itself and never be freed.
  drawer->behind = nullptr;
}

// Whatever is wrong in a text is refused or told; what it gives can be copied and written.
TEST_F(TemplateTest, SurvivesDamagedTexts) {
  const std::string_view text = kShop;
  const int refused = CountRefused(text, [&](const std::string& damaged) {
    Template* content = Read(damaged);
    Instantiate(*content);
    WriteTemplate(*content);
    // A tree is made for each damaged text that can be read, so it is destroyed at once rather
    // than left to pile up.
    DestroyNow(content);
  });
  EXPECT_GT(refused, 100);
  EXPECT_LT(refused, static_cast<int>(text.size()) - 100);
}

TEST_F(TemplateTest, NodesOfTheSceneAreCopiedAndWritten) {
  Node* original = World::Make("menu");
  Node* outside = World::Make("outside");
  Node* fill = World::Make("fill", original);
  original->SetPosition({1, 0, 0});
  Slider* inner = original->Add<Slider>();
  inner->fill = fill;
  inner->touches = 7;
  Slider* outer = original->Add<Slider>();
  outer->fill = outside;
  original->Add<HookTracer>();
  // Drops the notes of the original, so that those of the copy stand alone below.
  world.TakeTrace();

  // Below itself, as a list does with its first item.
  Node* copy = Instantiate(*original, original);
  EXPECT_EQ(copy->Parent(), original);
  // Its child is the copy of "fill"; the copy doesn't contain itself, although it was put below
  // its own original.
  EXPECT_EQ(copy->ChildCount(), 1);
  const auto sliders = copy->GetAll<Slider>();
  // A reference to a node within the original is turned to the copied node; one to a node outside
  // stays as it is.
  EXPECT_EQ(sliders[0]->fill, copy->Child(0));
  EXPECT_EQ(sliders[0]->touches, 0);
  EXPECT_EQ(sliders[1]->fill, outside);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("menu(Clone) created", "menu(Clone) enabled"));

  World::Make("moved")->SetPosition({10, 0, 0});
  // The position of 1 is taken as local to the parent at 10, which gives 11. With true the place
  // in the world is kept instead.
  EXPECT_EQ(Instantiate(*original, Scene::Find("moved"))->Position(), Vector3(11, 0, 0));
  EXPECT_EQ(Instantiate(*original, Scene::Find("moved"), true)->Position(), Vector3(1, 0, 0));
  // Copying a component copies its node and returns the matching component.
  EXPECT_EQ(Instantiate(*outer)->fill, outside);
  EXPECT_THAT(WriteTemplate(*fill), "<Node name=\"fill\" />\n");
}

TEST_F(TemplateTest, SharedDefaultsStayShared) {
  auto* cupboard = World::Make("a")->Add<Cupboard>();
  // Still the same object: the shared default isn't copied along, whereas a curve of one's own is,
  // as shown below.
  EXPECT_EQ(Instantiate(*cupboard)->curve, Cupboard::DefaultCurve());
  cupboard->curve = std::make_shared<Curve>();
  EXPECT_NE(Instantiate(*cupboard)->curve, cupboard->curve);
}

TEST_F(TemplateTest, AssetsAreCopiedToo) {
  m_hello->SetName("hello");
  m_hello->SetBytes({'h', 'i'});
  TextAsset* copy = Instantiate(*m_hello);
  EXPECT_EQ(copy->Name(), "hello(Clone)");
  EXPECT_EQ(copy->Text(), "hi");
}

TEST_F(TemplateTest, OpensAsTheScene) {
  World::Make("old");
  Scene::KeepThroughScenes(*World::Make("managers"));
  // "old" goes and "managers" stays. The opened root comes after what was kept, and under its own
  // name, without "(Clone)".
  Scene::Open(*Read("<Node name=\"city\"><HookTracer/></Node>"));
  ASSERT_EQ(Scene::Roots().size(), 2u);
  EXPECT_EQ(Scene::Roots()[0]->Name(), "managers");
  EXPECT_EQ(Scene::Roots()[1]->Name(), "city");
  EXPECT_EQ(Clock::TimeSinceSceneLoaded(), 0);
}

}  // namespace
}  // namespace Engine
