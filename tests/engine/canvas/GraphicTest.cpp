/*
 * Checks what graphics draw and when: notices of change, the building of meshes, materials,
 * fading, effects, the kinds of image, lost textures and hits. Setters give notice at once, but a
 * mesh is built in the canvas update of a world step, so tests step before they read vertices.
 * Expected positions are relative to the pivot in the middle of the rectangle.
 */
#include "engine/canvas/Graphic.h"

#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Shadow.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Counts its meshes.
class Counted : public Graphic {
 public:
  static void Describe(TypeInfo<Counted>& type) { type.Base<Graphic>(); }
  int meshes = 0;

 protected:
  void BuildMesh(MeshBuilder& builder) override {
    ++meshes;
    Graphic::BuildMesh(builder);
  }
};

class CanvasGraphicTest : public CanvasWorld {
 protected:
  static std::vector<Vector2> PositionsOf(const Graphic& graphic) {
    std::vector<Vector2> positions;
    for (const CanvasVertex& vertex : graphic.GetMesh().Vertices()) positions.emplace_back(vertex.position);
    return positions;
  }
  static std::vector<Vector2> CoordinatesOf(const Graphic& graphic) {
    std::vector<Vector2> coordinates;
    for (const CanvasVertex& vertex : graphic.GetMesh().Vertices()) coordinates.push_back(vertex.texture);
    return coordinates;
  }
  // The sprite is the right half of a 40 × 20 texture, so its coordinates run from 0.5 to 1 across
  // and from 0 to 1 upwards.
  Image* ShowSprite(Vector2 size, Vector4 border = {}) {
    auto* texture = New<Texture2D>(40, 20);
    auto* image = Show<Image>("image", size);
    image->SetSprite(Sprite::Make(texture, {20, 0, 20, 20}, {0.5f, 0.5f}, 100, border));
    return image;
  }
  using Points = std::vector<Vector2>;
};

TEST_F(CanvasGraphicTest, NoticesComeAtOnceAndMeshesOnceAFrame) {
  auto* graphic = Show<Counted>("graphic", {10, 20});
  world.Step();
  EXPECT_EQ(graphic->meshes, 1);
  EXPECT_EQ(PositionsOf(*graphic), (Points{{-5, -10}, {-5, 10}, {5, 10}, {5, -10}}));

  int notices = 0;
  bool isAnswering = false;
  graphic->GeometryChanged().Add([&] {
    ++notices;
    // The colour set below calls this listener again. The inner call finds the flag set and
    // returns, which ends the recursion after the second notice.
    if (std::exchange(isAnswering, true)) return;
    graphic->SetColour(Colour::Red);  // a listener may change what it hears of
    isAnswering = false;
  });
  graphic->Rect().SetSize({20, 20});
  EXPECT_EQ(notices, 2);
  // Neither setting the same colour nor moving changes the mesh, so there is no notice.
  graphic->SetColour(Colour::Red);
  graphic->Rect().SetAnchoredPosition({3, 3});
  EXPECT_EQ(notices, 2);
  EXPECT_EQ(graphic->meshes, 1);
  // The size and the colour changed, and three frames went by, yet one new mesh is enough.
  world.Step(3);
  EXPECT_EQ(graphic->meshes, 2);
  EXPECT_EQ(graphic->GetMesh().Vertex(0).colour, Colour32(255, 0, 0));

  // A hidden one is silent, and comes back with all that has changed.
  graphic->GetNode().SetActive(false);
  graphic->SetColour(Colour::Blue);
  world.Step();
  EXPECT_EQ(notices, 2);
  graphic->GetNode().SetActive(true);
  Canvas::UpdateAll();
  EXPECT_EQ(graphic->meshes, 3);
  // Coming back gives one notice; the listener then turns blue into red again, which gives the
  // other.
  EXPECT_EQ(notices, 4);
}

TEST_F(CanvasGraphicTest, ANodeHasOne) {
  Graphic* image = Show<Image>("image", {10, 10});
  // Image and RawImage are both graphics, so the second is refused with null.
  EXPECT_EQ(image->GetNode().Add<RawImage>(), nullptr);
  DestroyNow(image);
  EXPECT_NE(image->GetNode().Add<RawImage>(), nullptr);
  // One on a plain node makes it a rectangle.
  EXPECT_NE(World::Make("plain")->Add<Image>()->GetNode().Rect(), nullptr);
}

TEST_F(CanvasGraphicTest, MaterialsAreSharedUntilOneIsChosen) {
  Graphic *first = Show("first", {}), *second = Show("second", {});
  EXPECT_EQ(first->GetMaterial(), second->GetMaterial());
  auto* grey = New<Material>();
  int notices = 0;
  first->MaterialChanged().Add([&] { ++notices; });
  first->SetMaterial(grey);
  EXPECT_EQ(first->GetMaterial(), grey);
  // Null stands for the shared default material, and going back to it gives notice too.
  first->SetMaterial(nullptr);
  EXPECT_EQ(first->GetMaterial(), Material::Default());
  EXPECT_EQ(notices, 2);
}

TEST_F(CanvasGraphicTest, FadesInRealTime) {
  Graphic* graphic = Show("graphic", {});
  graphic->FadeAlpha(0, 1);
  // No game time passes in these steps; only the real time in the third argument moves the fade.
  world.Step(1, 0, 0.25);
  EXPECT_FLOAT_EQ(graphic->CanvasAlpha(), 0.75f);
  // A new fade starts from the present value: halfway from 0.75 to 1 is 0.875.
  graphic->FadeAlpha(1, 0.5f);
  world.Step(1, 0, 0.25);
  EXPECT_FLOAT_EQ(graphic->CanvasAlpha(), 0.875f);
  world.Step(2, 0, 0.25);
  EXPECT_EQ(graphic->CanvasAlpha(), 1);
  // Fading is kept apart from the graphic's colour, whose own alpha stays as it was.
  EXPECT_EQ(graphic->GetColour().a, 1);
  graphic->FadeAlpha(0.5f, 0);
  EXPECT_EQ(graphic->CanvasAlpha(), 0.5f);
}

TEST_F(CanvasGraphicTest, BuildersReadAndWriteStreams) {
  MeshBuilder builder;
  std::array<CanvasVertex, 4> corners;
  for (size_t i = 0; i < corners.size(); ++i) corners[i].position.x = static_cast<float>(i);
  builder.AddQuad(corners);
  builder.AddQuad(corners);
  std::vector<CanvasVertex> stream;
  builder.ReadTriangles(stream);
  std::vector<float> places;
  for (const CanvasVertex& vertex : stream) places.push_back(vertex.position.x);
  // A quad is the triangles 0 1 2 and 2 3 0, so its 4 vertices become 6 in the stream.
  EXPECT_EQ(places, (std::vector<float>{0, 1, 2, 2, 3, 0, 0, 1, 2, 2, 3, 0}));
  // Seven vertices make two triangles; the odd one is kept but no index refers to it.
  stream.resize(7);
  builder.SetTriangles(stream);
  EXPECT_EQ(builder.VertexCount(), 7);
  EXPECT_EQ(builder.Indices().size(), 6);
  EXPECT_THROW(builder.Vertex(7), RangeError);
  EXPECT_THROW(builder.SetVertex(-1, {}), RangeError);
}

TEST_F(CanvasGraphicTest, EffectsChangeTheMeshInTheirOrder) {
  auto* image = Show<Image>("image", {10, 10});
  image->SetColour({1, 1, 1, 0.5f});
  auto* shadow = image->GetNode().Add<Shadow>();
  shadow->SetEffectColour(Colour::Black);
  shadow->SetDistance({2, -3});
  world.Step();
  // The reference is to the graphic's own mesh, so it shows each later build as well.
  const std::vector<CanvasVertex>& vertices = image->GetMesh().Vertices();
  ASSERT_EQ(vertices.size(), 12);
  // The shadow comes first and so lies underneath: (-5, -5) moved by (2, -3). Its alpha is
  // multiplied by the image's: 0.5 * 255 rounds to 128.
  EXPECT_EQ(vertices[0].position, Vector3(-3, -8));
  EXPECT_EQ(vertices[0].colour, Colour32(0, 0, 0, 128));
  EXPECT_EQ(vertices[6].position, Vector3(-5, -5));
  EXPECT_EQ(vertices[6].colour, Colour32(255, 255, 255, 128));

  image->GetNode().Add<Outline>();
  world.Step();
  // The outline makes four more copies of all that the shadow left it: 12 * 5 = 60. Without the
  // shadow it is 6 * 5 = 30.
  EXPECT_EQ(vertices.size(), 60);
  shadow->SetEnabled(false);
  world.Step();
  EXPECT_EQ(vertices.size(), 30);
}

TEST_F(CanvasGraphicTest, ImagesStretchSliceAndFill) {
  Image* image = ShowSprite({40, 40}, {5, 5, 5, 5});
  world.Step();
  EXPECT_EQ(CoordinatesOf(*image), (Points{{0.5f, 0}, {0.5f, 1}, {1, 1}, {1, 0}}));

  image->SetKind(ImageKind::Sliced);
  world.Step();
  // Nine parts of four vertices. The first part's upper right corner is 5 in from the edges: -20 +
  // 5 = -15, with the coordinates 0.5 + 5 / 40 and 5 / 20.
  EXPECT_EQ(image->GetMesh().VertexCount(), 36);
  EXPECT_EQ(PositionsOf(*image)[2], Vector2(-15, -15));
  EXPECT_EQ(CoordinatesOf(*image)[2], Vector2(0.625f, 0.25f));
  image->Rect().SetSize({5, 40});  // no room for the whole border
  world.Step();
  // Borders of 5 + 5 don't fit into a width of 5, so they shrink to 2.5 each and meet at 0. The
  // middle column is gone, which leaves 6 parts.
  EXPECT_EQ(image->GetMesh().VertexCount(), 24);
  EXPECT_EQ(PositionsOf(*image)[2], Vector2(0, -15));

  image->Rect().SetSize({40, 40});
  image->SetKind(ImageKind::Filled);
  image->SetFillMethod(FillMethod::Vertical);
  image->SetFillAmount(0.25f);
  world.Step();
  // A quarter of the height of 40 is filled from below, and the texture is cut with it, not
  // squeezed.
  EXPECT_EQ(PositionsOf(*image), (Points{{-20, -20}, {-20, -10}, {20, -10}, {20, -20}}));
  EXPECT_EQ(CoordinatesOf(*image)[1], Vector2(0.5f, 0.25f));
  // Not a number counts as nothing to fill, so that it never gets into the positions.
  image->SetFillAmount(std::numeric_limits<float>::quiet_NaN());
  world.Step();
  EXPECT_EQ(image->GetMesh().VertexCount(), 0);
}

TEST_F(CanvasGraphicTest, CirclesFillLikeAClock) {
  Image* image = ShowSprite({40, 20});
  image->SetKind(ImageKind::Filled);
  const struct {
    float amount;
    bool clockwise;
    Points positions;
  } cases[] = {{0.125f, true, {{0, 0}, {0, 10}, {20, 10}}},
               {0.25f, true, {{0, 0}, {0, 10}, {20, 10}, {20, 0}}},
               {0.25f, false, {{0, 0}, {0, 10}, {-20, 10}, {-20, 0}}},
               {0.5f, true, {{0, 0}, {0, 10}, {20, 10}, {20, -10}, {0, -10}}},
               {0, true, {}}};
  for (const auto& [amount, clockwise, positions] : cases) {
    image->SetFillAmount(amount);
    image->SetFillsClockwise(clockwise);
    world.Step();
    EXPECT_EQ(PositionsOf(*image), positions);
  }
  image->SetFillAmount(1);
  world.Step();
  // A full circle is drawn as a plain quad, without a centre point.
  EXPECT_EQ(image->GetMesh().VertexCount(), 4);
}

// A plain rectangle would be a white square in its place.
TEST_F(CanvasGraphicTest, ATextureThatGoesLeavesNothingToSee) {
  auto* image = Show<RawImage>("portrait", {10, 10});
  EXPECT_EQ(image->MainTexture(), nullptr);
  auto* portrait = New<Texture2D>(4, 4);
  image->SetTexture(portrait);
  EXPECT_EQ(image->MainTexture(), portrait);
  DestroyNow(portrait);
  EXPECT_EQ(image->GetTexture(), nullptr);
  EXPECT_NE(image->MainTexture(), nullptr) << "which is plain white";
  image->SetTexture(nullptr);
  EXPECT_EQ(image->MainTexture(), nullptr);

  Image* icon = ShowSprite({10, 10});
  Sprite* sprite = icon->GetSprite();
  // Both pointers are taken before anything is destroyed, as the texture can't be asked for once
  // the sprite is gone.
  for (Object* lost : {static_cast<Object*>(sprite->GetTexture()), static_cast<Object*>(sprite)}) {
    DestroyNow(lost);
    EXPECT_NE(icon->MainTexture(), nullptr);
  }
  icon->SetSprite(nullptr);
  EXPECT_EQ(icon->MainTexture(), nullptr);
}

TEST_F(CanvasGraphicTest, ImagesAreHitOnlyWhereTheirPictureIs) {
  Image* image = ShowSprite({40, 40});
  auto* texture = static_cast<Texture2D*>(image->MainTexture());
  // The columns 30 to 39 are the right half of the sprite, which takes up 20 to 39.
  for (int32_t x = 30; x < 40; ++x) {
    for (int32_t y = 0; y < 20; ++y) texture->SetPixel(x, y, {1, 1, 1, 0.5f});
  }
  const Vector2 left(640 - 10, 360), right(640 + 10, 360);
  // Without a threshold the transparent half is hit as well.
  EXPECT_TRUE(image->AcceptsHit(left, m_camera));
  image->hitThreshold = 0.1f;
  EXPECT_FALSE(image->AcceptsHit(left, m_camera));
  EXPECT_TRUE(image->AcceptsHit(right, m_camera));
}

}  // namespace
}  // namespace Engine
