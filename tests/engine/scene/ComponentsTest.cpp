#include <gmock/gmock.h>

#include "engine/scene/Component.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Clickable {
  virtual ~Clickable() = default;
};
struct Graphic : Component {
  static void Describe(TypeInfo<Graphic>& type) { type.Base<Component>().OnePerNode(); }
};
struct Picture : Graphic, Clickable {
  static void Describe(TypeInfo<Picture>& type) { type.Base<Graphic>(); }
};
struct Label : Graphic {
  static void Describe(TypeInfo<Label>& type) { type.Base<Graphic>(); }
};
struct Sound : Component {
  static void Describe(TypeInfo<Sound>& type) { type.Base<Component>(); }
};

// window
//   list (hidden)
//     item
//   button
struct Tree {
  World world;
  Node* window = World::Make("window");
  Node* list = World::Make("list", window);
  Node* item = World::Make("item", list);
  Node* button = World::Make("button", window);
  Label* title = window->Add<Label>();
  Picture* icon = item->Add<Picture>();
  Picture* frame = button->Add<Picture>();
  Sound* click = button->Add<Sound>();
  Sound* hover = button->Add<Sound>();
  Tree() { list->SetActive(false); }
};

}  // namespace

TEST(Components, AreFoundInTreeOrderByClassBaseAndInterface) {
  const Tree tree;
  EXPECT_THAT(tree.window->GetAllBelow<Graphic>(), ElementsAre(tree.title, tree.frame));
  EXPECT_THAT(tree.window->GetAllBelow<Graphic>(true), ElementsAre(tree.title, tree.icon, tree.frame));
  EXPECT_EQ(tree.window->GetBelow<Clickable>(), tree.frame);
  EXPECT_EQ(tree.window->GetBelow<Clickable>(true), tree.icon);
  EXPECT_EQ(tree.item->Get<Graphic>(), tree.icon) << "on the node itself hidden ones count";
  EXPECT_EQ(tree.item->GetAbove<Label>(), tree.title);
  EXPECT_EQ(tree.item->GetAbove<Graphic>(false), tree.title) << "the hidden one is passed over";
  EXPECT_EQ(tree.item->GetAbove<Graphic>(true), tree.icon);
  EXPECT_EQ(tree.item->GetAbove<Graphic>(true, true), tree.title);
  EXPECT_THAT(tree.button->GetAll<Sound>(), ElementsAre(tree.click, tree.hover));
  EXPECT_THAT(Scene::FindAll<Picture>(), ElementsAre(tree.frame));
}

TEST(Components, AreFoundByTheNameOfTheirClass) {
  const Tree tree;
  EXPECT_EQ(tree.button->Get("Picture"), tree.frame);
  EXPECT_EQ(tree.button->Get("Graphic"), tree.frame) << "a derived one";
  EXPECT_EQ(tree.button->Get("Component"), tree.frame);
  EXPECT_EQ(tree.button->Get("Label"), nullptr);
  EXPECT_THAT(tree.button->GetAll("Component"), ElementsAre(tree.frame, tree.click, tree.hover));
}

TEST(Components, AreAddedByTheNameOfTheirClass) {
  ClassRegistry::Instance().Add<Sound>();
  ClassRegistry::Instance().Add<Node>();
  const World world;
  Node* node = World::Make("node");
  Component* sound = node->Add("Sound");
  EXPECT_EQ(sound, node->Get<Sound>());
  EXPECT_THROW(node->Add("Music"), ArgumentError);
  EXPECT_THROW(node->Add("Node"), ArgumentError) << "no component";
}

TEST(Components, SomeRefuseCompany) {
  const Tree tree;
  EXPECT_EQ(tree.button->Add<Label>(), nullptr);
  EXPECT_EQ(tree.button->Get<Label>(), nullptr);
  EXPECT_THAT(tree.world.log.Texts(LogType::Error),
              ElementsAre("Cannot add \"Label\" to \"button\": only one of its kind can be on a node"));
}

TEST(Components, AreAddedOnceWhenMissing) {
  const Tree tree;
  Sound* added = tree.window->GetOrAdd<Sound>();
  ASSERT_TRUE(added);
  EXPECT_EQ(tree.window->GetOrAdd<Sound>(), added);
  EXPECT_THAT(tree.window->GetAll<Sound>(), testing::SizeIs(1));
}

TEST(Components, AListFromThePoolIsEmptyAndUsedAgain) {
  const Tree tree;
  Graphic** storage = nullptr;
  {
    ReusableList<Graphic> graphics;
    tree.window->GetAllBelow(*graphics, true);
    EXPECT_THAT(*graphics, testing::SizeIs(3));
    storage = graphics->data();
  }
  ReusableList<Graphic> graphics;
  EXPECT_THAT(*graphics, IsEmpty());
  EXPECT_EQ(graphics->data(), storage);
}
