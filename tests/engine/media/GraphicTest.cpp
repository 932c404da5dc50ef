/*
 * Checks that particle systems and skeletons can be shown inside a rectangle of the user
 * interface. The fixture puts a particle system below a window node; a ParticleGraphic on the
 * window then makes a picture child for each system, and stepping the world fills the meshes of
 * these pictures. The tests read the meshes back.
 */
#include "engine/media/MediaWorld.h"
#include "engine/media/ParticleGraphic.h"
#include "engine/media/ParticleSystem.h"
#include "engine/media/SkeletonGraphic.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Material.h"

namespace Engine {
namespace {

class GraphicTest : public MediaTest {
 protected:
  // Without speed or radius the three particles of the burst stay at the origin, so the corners of
  // their quads can be foretold.
  GraphicTest() {
    window = world.Make("window");
    window->MakeRect();
    system = world.Make("spark", window)->Add<ParticleSystem>();
    system->GetNode().Add<ParticleRenderer>()->SetSharedMaterial(New<Material>());
    system->emissionRate = 0;
    system->burst = 3;
    system->startSize = 0.5;
    system->startSpeed = 0;
    system->shape.radius = 0;
  }
  std::vector<Graphic*> Pictures() const {
    std::vector<Graphic*> pictures;
    for (Node* child : window->Children()) {
      if (child->Name() == ParticleGraphic::kPictureName) pictures.push_back(child->Get<Graphic>());
    }
    return pictures;
  }
  Node* window;
  ParticleSystem* system;
};

TEST_F(GraphicTest, ParticlesBecomeQuadsOfTheirMaterial) {
  auto* graphic = window->Add<ParticleGraphic>();
  // Size 0.5 times 100 is 50, so the corners lie 25 from the middle.
  graphic->scale = 100;
  ASSERT_EQ(Pictures().size(), 1);
  EXPECT_EQ(graphic->Systems(), std::vector{system});
  // The graphic takes over the material and switches the system's own renderer off; otherwise both
  // would draw the particles.
  EXPECT_FALSE(system->GetNode().Get<ParticleRenderer>()->IsEnabled());
  Graphic* picture = Pictures()[0];
  EXPECT_EQ(picture->GetMaterial(), system->GetNode().Get<ParticleRenderer>()->SharedMaterial());

  world.Step(2);
  // Three particles with four corners each.
  ASSERT_EQ(picture->GetMesh().VertexCount(), 12);
  EXPECT_EQ(picture->GetMesh().Vertex(0).position, Vector3(-25, -25));
  EXPECT_EQ(picture->GetMesh().Vertex(2).position, Vector3(25, 25));

  system->Stop();
  // Stop alone lets living particles go on, so the mesh would not become empty at once.
  system->Clear();
  world.Step();
  EXPECT_EQ(picture->GetMesh().VertexCount(), 0);
}

TEST_F(GraphicTest, RefreshingFindsNewSystemsAndLeavesNoOldPictures) {
  auto* graphic = window->Add<ParticleGraphic>();
  auto* second = world.Make("smoke", window)->Add<ParticleSystem>();
  second->GetNode().Add<ParticleRenderer>();
  // Refresh has to find inactive systems too.
  second->GetNode().SetActive(false);
  graphic->Refresh();
  EXPECT_EQ(Pictures().size(), 2);
  EXPECT_EQ(graphic->Systems(), (std::vector{system, second}));
  EXPECT_FALSE(window->Add<ParticleGraphic>());  // one graphic on a node
}

TEST_F(GraphicTest, SkeletonsPlayInACanvas) {
  auto* hero = world.Make("hero", window)->Add<SkeletonGraphic>();
  hero->skeleton = New<SkeletonData>();
  // The skeleton must know the animation before it is chosen by name.
  hero->skeleton->animations = {{"talk", 1}};
  hero->SetAnimationName("talk");
  hero->SetColour({1, 1, 1, 0.5});
  world.Step(1, 0.25);
  EXPECT_NEAR(hero->Track()->time, 0.25, 1e-5);
}

}  // namespace
}  // namespace Engine
