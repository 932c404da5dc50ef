/*
 * Checks how sorting orders, render queues, shaders and a global scene colour reach the renderers
 * below a node. The tree is a root with back and front, and inner below front, so inherited
 * settings show on inner. The colour is read back from the shader globals, and tweens on it
 * advance only as the world is stepped.
 */
#include <gtest/gtest.h>

#include "core/scene/SceneColours.h"
#include "core/scene/SortingOrder.h"
#include "engine/motion/Ease.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

using Engine::Colour;
using Engine::Material;
using Engine::MeshRenderer;
using Engine::Node;

namespace {

// The type is known only to this test, so an offset on it can be found only through its base
// SortingOffset.
class Offset : public SortingOffset {};

class RenderersTest : public testing::Test {
 protected:
  static MeshRenderer* Make(std::string_view name, Node* parent) {
    return World::Make(name, parent)->Add<MeshRenderer>();
  }
  static Colour SceneColour() { return Engine::ShaderGlobals::Values().GetColour("_EnvirSystemColor"); }

  GameWorld world;
  Node* root = world.Make("root");
  MeshRenderer* back = Make("back", root);
  MeshRenderer* front = Make("front", root);
  MeshRenderer* inner = Make("inner", &front->GetNode());
};

TEST_F(RenderersTest, OffsetsLieOverTheSortingOrder) {
  front->GetNode().Add<Offset>()->m_sortorder = 5;
  // Hidden nodes are sorted as well: front and inner below it both get 100 + 5.
  front->GetNode().SetActive(false);
  AdjustSortingOrder(root, 100);
  EXPECT_EQ(back->SortingOrder(), 100);
  EXPECT_EQ(front->SortingOrder(), 105);
  EXPECT_EQ(inner->SortingOrder(), 105);
  // The nearest offset replaces the one above instead of adding to it, so inner gets 10 - 2 = 8,
  // not 13.
  inner->GetNode().Add<Offset>()->m_sortorder = -2;
  AdjustSortingOrder(root, 10);
  EXPECT_EQ(front->SortingOrder(), 15);
  EXPECT_EQ(inner->SortingOrder(), 8);
}

TEST_F(RenderersTest, QueueAndOrderAreSetApart) {
  auto* paint = Engine::New<Material>();
  paint->SetRenderQueue(2000);
  back->SetSharedMaterial(paint);
  // A value of -1 leaves that setting alone, so the material stays the shared one.
  AdjustRenderQueue(root, -1, 10);
  EXPECT_EQ(inner->SortingOrder(), 10);
  EXPECT_EQ(back->SharedMaterial(), paint);
  // Setting a queue gives the renderer a material of its own. Otherwise paint, which others may
  // share, would change from 2000 too.
  AdjustRenderQueue(root, 3100, -1);
  EXPECT_EQ(inner->SortingOrder(), 10);
  EXPECT_EQ(back->SharedMaterial()->RenderQueue(), 3100);
  EXPECT_EQ(paint->RenderQueue(), 2000);
}

TEST_F(RenderersTest, TheSceneTakesAColour) {
  InitSceneGlobalColor();
  EXPECT_EQ(SceneColour(), Colour::White);
  SetSceneGlobalColor("#FF0000");
  EXPECT_EQ(SceneColour(), Colour::Red);
  // Text that is no colour gives zero in all four channels, alpha included.
  SetSceneGlobalColor("no colour");
  EXPECT_EQ(SceneColour(), Colour(0, 0, 0, 0));

  TweenSceneGlobalColor("#000000", "#FFFFFF", 1, Engine::Ease::Linear);
  // Two steps of 0.25 are half of the one second, and linear easing makes that 0.5 in each colour
  // channel.
  world.Step(2, 0.25);
  EXPECT_EQ(SceneColour(), Colour(0.5f, 0.5f, 0.5f, 1));
  world.Step(2, 0.25);
  EXPECT_EQ(SceneColour(), Colour::White);

  // What comes later holds: a shorter tween ends a longer one, and so does a colour that is set.
  TweenSceneGlobalColor("#FFFFFF", "#000000", 8, Engine::Ease::Linear);
  world.Step();
  TweenSceneGlobalColor("#000000", "#FF0000", 1, Engine::Ease::Linear);
  // These 2 seconds finish the short tween but not the one of 8 seconds, which would still write
  // greys if it were running.
  world.Step(8, 0.25);
  EXPECT_EQ(SceneColour(), Colour::Red);
  TweenSceneGlobalColor("#FFFFFF", "#000000", 1, Engine::Ease::Linear);
  SetSceneGlobalColor("#FF0000");
  // A tween left running would have reached black by now.
  world.Step(8, 0.25);
  EXPECT_EQ(SceneColour(), Colour::Red);
}

TEST_F(RenderersTest, CharactersGetTheShaderThatThrowsShadows) {
  world.Write("resources/Shaders/NewP/Character_ShowSpec.shader", "queue 2000");
  world.Write("resources/Shaders/NewP/Character_ShowSpec_H.shader", "queue 2000");
  for (MeshRenderer* renderer : {back, front}) {
    renderer->SetSharedMaterial(Engine::New<Material>(Engine::Shader::Find("NewP/Character_ShowSpec")));
  }
  // Stops the test if the shader was not found, since the name is read through this pointer below.
  ASSERT_NE(back->SharedMaterial()->GetShader(), nullptr);
  // Hidden renderers keep their shader. Each renderer has its own material, so the change on back
  // cannot show on front.
  front->GetNode().SetActive(false);
  EnableCharacterRealtimeShadow(root);
  EXPECT_EQ(back->SharedMaterial()->GetShader()->Name(), "NewP/Character_ShowSpec_H");
  EXPECT_EQ(front->SharedMaterial()->GetShader()->Name(), "NewP/Character_ShowSpec");
}

}  // namespace
