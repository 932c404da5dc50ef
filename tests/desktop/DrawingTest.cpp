// Small scenes are drawn off screen, and their pixels are looked at in chosen points.

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <vector>

#include "core/device/PostProcessingManager.h"
#include "desktop/Scenes.h"
#include "desktop/drawing/ClosedMesh.h"
#include "desktop/drawing/GlDevice.h"
#include "desktop/window/GlWindow.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/render/Drawing.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/SceneSettings.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/text/Text.h"
#include "fightgame/view/richtext/UIRichText.h"
#include "support/GameWorld.h"
#include "support/Repository.h"
#include "worldmap/effects/CameraEffects.h"
#include "worldmap/passes/KawaseMaskCacheManager.h"

using namespace Engine;

namespace {

// Allows a difference of 3 in each channel for rounding, and leaves alpha out. The unary plus
// makes the listener print bytes as numbers instead of characters.
MATCHER_P3(IsRgb, r, g, b, "") {
  *result_listener << +arg.r << " " << +arg.g << " " << +arg.b;
  return std::abs(arg.r - r) <= 3 && std::abs(arg.g - g) <= 3 && std::abs(arg.b - b) <= 3;
}

// Gives each test a world and an off-screen window of 100 by 100 pixels. The world is declared
// before the window, so the window is made after it and destroyed before it. Tests change the
// scene, step the world and then read the pixels of the last frame.
class Pixels : public testing::Test {
 protected:
  static constexpr int32_t kSide = 100;

  Pixels() { Screen::current.width = Screen::current.height = kSide; }

  // Rows count from the bottom: (15, 10) is element 1015. Each call reads the whole screen, so
  // loops over many pixels should keep one result of ReadScreen instead. The row length is fixed
  // at kSide, which makes this unusable after a test narrows the screen.
  Colour32 At(int32_t x, int32_t y) { return window.Device().ReadScreen()[static_cast<size_t>(y * kSide + x)]; }

  // One unit is a pixel, and the origin is the middle of the screen.
  Camera* MakeCamera() {
    auto* camera = world.Make("camera")->Add<Camera>();
    camera->isOrthographic = true;
    // This is half the height of the view: 50 units up and 50 down fill the 100 pixels.
    camera->orthographicSize = kSide / 2;
    camera->background = Colour::Black;
    camera->GetNode().SetPosition({0, 0, -100});
    return camera;
  }

  // Red at the bottom, blue at the top.
  static Texture2D* MakeFlag() {
    auto* texture = New<Texture2D>(1, 2);
    // Point filtering keeps the two halves sharp, so that a pixel anywhere in them has a pure
    // colour.
    texture->filter = TextureFilter::Point;
    texture->SetPixels(std::array{Colour::Red, Colour::Blue});
    return texture;
  }

  void WriteResource(const std::string& path, std::string_view text) {
    world.Write("resources/" + path, text);
    Resources::SetFolder(world.folder.Path() / "resources");  // lists its files anew
  }

  // The name is both that of the file and the one the shader is found by, so a second shader in a
  // test needs a name of its own.
  Material* MakeMaterial(const std::string& name, std::string_view shader) {
    WriteResource("Shaders/" + name + ".shader", shader);
    return New<Material>(Shader::Find(name));
  }

  // Writes the mesh as a text resource, loads it and shows it with a plain material. A box is
  // given by its centre and then its size: "box 27 0 0 50 100 1" reaches from x = 2 to x = 52,
  // which starts at pixel 52 on the screen.
  MeshRenderer* MakeWall(const std::string& name, std::string_view mesh) {
    WriteResource("" + name + ".mesh", mesh);
    auto* wall = world.Make(name)->Add<MeshRenderer>();
    wall->SetMesh(Resources::Load<Mesh>(name));
    wall->SharedMesh()->SetNormals({});  // unlit
    wall->SetSharedMaterial(MakeMaterial(name, "pass Default"));
    return wall;
  }

  GameWorld world;
  Desktop::GlWindow window{Desktop::GlWindow::Kind::OffScreen};
};

// The game's own pipeline and shaders, over a picture that is red on the left and blue on the right.
class PostProcessedPixels : public Pixels {
 protected:
  // The walls meet at x = 0, in the middle of the screen. The order matters: the walls are made
  // from the test's own folder, then take their own copies of the meshes, and after that the
  // folder changes to the game's, from which the pipeline is loaded.
  PostProcessedPixels() {
    left = MakeWall("left", "colour 1 0 0 1\nbox -25 0 0 50 100 1");
    left->SetSharedMaterial(New<Material>());
    MakeWall("right", "colour 0 0 1 1\nbox 25 0 0 50 100 1")->SetSharedMaterial(New<Material>());
    // The assets of the test's folder end with the change of folders.
    for (auto* wall : Scene::FindAll<MeshRenderer>()) wall->OwnMesh();
    GameWorld::UseResourcesOfGame();
    RenderPipeline::SetCurrent(Resources::Load<RenderPipeline>("Main"));
  }

  // Made before the constructor's body runs, when the world of the base class already exists. The
  // pointer to the left wall is set in that body.
  Camera* camera = MakeCamera();
  MeshRenderer* left;
};

// Exchanges red and green of the texture, scales both by a property of the material and takes blue
// from a global value. Red (1, 0, 0) at strength 1 becomes (0, 1, blue), so a test can tell which
// of the inputs arrived.
constexpr std::string_view kSwapRedAndGreen = R"(float _Strength 1
pass Default
fragment
  uniform float _Strength, _GlobalBlue;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    return vec4(texture(_MainTex, uv).gr * _Strength, _GlobalBlue, 1.0);
  }
end)";

}  // namespace

TEST_F(Pixels, TheGameKnowsWhatDraws) {
  const Engine::Device& device = Engine::Device::current;
  EXPECT_NE(device.graphicsName, "");
  // The comparison covers 11 characters, up to the major version, so any minor version will do.
  EXPECT_EQ(device.graphicsVersion.substr(0, 11), "OpenGL ES 3");
}

TEST_F(Pixels, GraphicsAreSortedClippedAndFaded) {
  Node* canvas = MakeScreenCanvas();
  Node& front = AddImage(canvas, {0, 0, 20, 20}, Colour::Red)->GetNode();
  // The red image was added first and would lie under the green one. Its own canvas with order 1
  // lifts it above, which shows at (15, 15), where both overlap.
  front.Add<Canvas>()->SetOwnSorting(true);
  front.Get<Canvas>()->SetSortingOrder(1);
  AddImage(canvas, {10, 10, 20, 20}, Colour::Green);
  AddImage(&AddAt<RectangleMask>(canvas, {50, 0, 10, 10})->GetNode(), {0, 0, 30, 30}, Colour::Blue);
  auto* group = AddAt<CanvasGroup>(canvas, {0, 50, 10, 10});
  group->SetAlpha(0.5f);
  AddImage(&group->GetNode(), {0, 0, 10, 10}, Colour::White);
  world.Step();
  EXPECT_THAT(At(15, 15), IsRgb(255, 0, 0));
  EXPECT_THAT(At(25, 25), IsRgb(0, 255, 0));
  // The mask covers the columns 50 to 59, while the image inside it is 30 wide. These two
  // neighbours are the last pixel inside and the first one outside.
  EXPECT_THAT(At(59, 9), IsRgb(0, 0, 255));
  EXPECT_THAT(At(60, 9), IsRgb(0, 0, 0));
  EXPECT_THAT(At(5, 55), IsRgb(128, 128, 128));
}

TEST_F(Pixels, TexturesAndScreenshotsStandTheRightWayUp) {
  AddAt<RawImage>(MakeScreenCanvas(), {0, 0, kSide, kSide})->SetTexture(MakeFlag());
  world.Step();
  EXPECT_THAT(At(50, 10), IsRgb(255, 0, 0));
  const std::string file = world.folder.Path() / "shot.png";
  window.SaveScreenshot(file);
  auto* shot = New<Texture2D>();
  ASSERT_TRUE(shot->LoadPicture(Files::ReadBytes(file)));
  // The screen was checked near the bottom and the saved picture is checked near the top, so a
  // picture saved upside down would show red here.
  EXPECT_EQ(shot->GetPixel(50, 90), Colour::Blue);
  // The path treats an existing file as a folder, so nothing can be written there and the failure
  // must reach the caller.
  EXPECT_ANY_THROW(window.SaveScreenshot(file + "/inside a file.png"));
}

TEST_F(Pixels, TheTestFontGetsRealGlyphs) {
  auto* text = AddAt<Text>(MakeScreenCanvas(), {0, 0, kSide, kSide});
  text->SetFont(Font::TestFont());
  // One letter as high as the screen has strokes many pixels wide, so single points can tell a
  // real T from a filled box.
  text->SetFontSize(kSide);
  text->SetText("T");
  world.Step();
  EXPECT_THAT(At(25, 40), IsRgb(255, 255, 255));  // the stem
  EXPECT_THAT(At(8, 40), IsRgb(0, 0, 0));
  EXPECT_THAT(At(8, 76), IsRgb(255, 255, 255));  // the bar
}

// Three kinds of text share the default font's texture. When new letters make that texture change,
// quads built earlier in the same frame could point at the wrong places in it. The test keeps a
// good screen, forces such a change and expects the same screen again.
TEST_F(Pixels, TextsKeepTheirLettersInTheFrameInWhichOthersFillTheFontTexture) {
  MakeCamera();
  Node* panel = world.Make("panel");
  panel->Add<KitPanel>();
  const auto writeLabel = [&](std::string_view text, int32_t size, Vector2 place) {
    auto* label = world.Make("label", panel)->Add<KitLabel>();
    label->GetNode().SetLocalPosition(place);
    label->SetFontSize(size);
    label->SetSize(100 * size, 2 * size);
    label->SetText(text);
  };
  Node* canvas = MakeScreenCanvas();
  writeLabel("kit", 20, {0, 35});
  AddAt<Text>(canvas, {0, 40, kSide, 25})->SetText("canvas");
  auto* rich = AddAt<MavoGame::UIRichText>(canvas, {0, 0, kSide, 40});
  rich->m_TColor = Colour::White;
  rich->SetText("rich");
  world.Step(2);
  const std::vector<Colour32> screen = window.Device().ReadScreen();
  // The bands of 25 rows from 0, 40 and 70 hold the rich text, the canvas text and the kit label.
  // A bright pixel in each proves that the screen kept for comparison has all three.
  for (const int32_t row : {0, 40, 70}) {
    const auto begin = screen.begin() + row * kSide;
    EXPECT_TRUE(std::any_of(begin, begin + 25 * kSide, [](Colour32 pixel) { return pixel.r > 200; })) << row;
  }
  const int32_t version = Font::Default()->TextureVersion();
  // Twenty-six large letters fill the texture, but the label lies far below the view, whose lower
  // edge is at -50. Any difference on the screen therefore comes from the older texts.
  writeLabel("ABCDEFGHIJKLMNOPQRSTUVWXYZ", 80, {0, -500});
  // The first step is the one in which the texture changes, the second shows that nothing stale
  // remains afterwards.
  for (const char* frame : {"filled", "next"}) {
    world.Step();
    EXPECT_TRUE(window.Device().ReadScreen() == screen) << frame;
  }
  // Without a new version the large letters would have fitted in, and the comparisons above would
  // have proved nothing.
  EXPECT_GT(Font::Default()->TextureVersion(), version);
}

TEST_F(Pixels, APictureDoesNotShowItsOppositeEdge) {
  Texture2D* flag = MakeFlag();
  flag->filter = TextureFilter::Bilinear;
  Node* canvas = MakeScreenCanvas();
  AddAt<RawImage>(canvas, {0, 0, 50, kSide})->SetTexture(flag);
  world.Step();
  // With bilinear filtering and a repeating texture, the lowest row would be mixed with blue from
  // the top. A pure colour in the outermost rows shows that the edges are held.
  EXPECT_THAT(At(25, 0), IsRgb(255, 0, 0));
  EXPECT_THAT(At(25, 99), IsRgb(0, 0, 255));

  // A material may repeat it, to let a pattern run along.
  auto* moved = AddAt<RawImage>(canvas, {50, 0, 50, kSide});
  moved->SetTexture(flag);
  moved->SetMaterial(New<Material>());
  // The picture runs twice over the height. Row 12 is at about 0.25 and row 62 at about 1.25 of
  // it, which is the same red place in the first and the second copy.
  moved->GetMaterial()->SetVector("_MainTex_ST", {1, 2, 0, 0});
  world.Step();
  EXPECT_THAT(At(75, 12), IsRgb(255, 0, 0));
  EXPECT_THAT(At(75, 62), IsRgb(255, 0, 0));
}

TEST_F(Pixels, CamerasDrawNoMorePixelsThanThePipelineAllows) {
  MakeCamera();
  MakeWall("wall", "colour 1 0 0 1\nbox 27 0 0 50 100 1");  // from the 52nd pixel on
  AddImage(MakeScreenCanvas(), {0, 0, 3, kSide}, Colour::White);
  const auto edge = [&] {
    // The pairs lie on both sides of an edge: 2 and 3 at the canvas image, 49 and 54 at the wall.
    // Pixel 75 is deep inside the wall.
    world.Step();
    return std::array{At(2, 50), At(3, 50), At(49, 50), At(54, 50), At(75, 50)};
  };
  const Colour32 white = Colour::White, black = Colour::Black, red = Colour::Red;
  EXPECT_THAT(edge(), testing::ElementsAre(white, black, black, red, red));
  auto* pipeline = New<PipelineSettings>();
  RenderPipeline::SetCurrent(pipeline);
  pipeline->limitsSize = true;
  // The scene is now drawn 10 pixels wide and enlarged to 100, which smears the wall's edge over
  // its neighbours. The canvas keeps the full size, so its edge stays sharp between 2 and 3.
  pipeline->maximumWidth = 10;
  EXPECT_THAT(edge(), testing::ElementsAre(white, black, testing::Ne(black), testing::Ne(red), red));
}

TEST_F(Pixels, ALineIsEquallyWideEverywhere) {
  MakeCamera();
  auto* line = world.Make("line")->Add<LineRenderer>();
  line->widthMultiplier = 10;
  line->SetSharedMaterial(New<Material>());
  struct Case {
    const char* name;
    bool isClosed;
    std::vector<Vector3> points;
  };
  // Besides plain corners, the cases have a closing segment, a turn almost straight back, and
  // steps shorter than the line is wide. The last one also repeats a point, which gives a segment
  // without a direction.
  const Case cases[] = {
      {"zigzag", false, {{-40, -20}, {-20, 20}, {0, -20}, {20, 20}, {40, -20}}},
      {"closed", true, {{-30, -30}, {-30, 30}, {30, 30}, {30, -30}}},
      {"hairpin", false, {{-30, 0}, {30, 0}, {-20, 3}}},
      {"short steps", false, {{-30, 0}, {-1, 0}, {0, 0}, {0, 0}, {0, 1}, {0, 30}}},
  };
  for (const Case& shape : cases) {
    SCOPED_TRACE(shape.name);
    line->isClosed = shape.isClosed;
    line->SetPoints(shape.points);
    world.Step();
    const std::vector<Colour32> screen = window.Device().ReadScreen();
    std::vector<Vector3> points = shape.points;
    // The list of a closed line doesn't repeat its start, so the last segment has to be added for
    // measuring.
    if (shape.isClosed) points.push_back(points.front());
    const auto distanceTo = [&](Vector3 pixel) {
      float nearest = INFINITY;
      for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vector3 along = points[i + 1] - points[i], from = pixel - points[i];
        // The lower bound keeps the repeated point of "short steps" from dividing zero by zero.
        // The share then is zero, and the distance is simply that to the point.
        const float share = Vector3::Dot(from, along) / std::max(along.SquaredLength(), 0.001f);
        // What is beyond the ends of the segments is left to the corners.
        if (share >= 0 && share <= 1) nearest = std::min(nearest, (from - along * share).Length());
      }
      return nearest;
    };
    int32_t missing = 0, surplus = 0;
    for (int32_t y = 0; y < kSide; ++y) {
      for (int32_t x = 0; x < kSide; ++x) {
        const bool isDrawn = screen[static_cast<size_t>(y * kSide + x)].r > 0;
        // Pixel centres lie half a unit off: column 49 covers -1 to 0, and its centre is 49 - 49.5
        // = -0.5.
        const float distance = distanceTo({static_cast<float>(x) - 49.5f, static_cast<float>(y) - 49.5f});
        // The line reaches 5 units to each side. Half a unit of doubt at its edge is left
        // uncounted. A pixel beside no segment has an infinite distance and fails both tests, so
        // it counts neither as missing nor as surplus.
        missing += !isDrawn && distance < 4.5f;
        surplus += isDrawn && distance > 5.5f && distance < 100;
      }
    }
    EXPECT_EQ(missing, 0);
    EXPECT_LT(surplus, 100);  // the tips of its corners
  }
}

TEST_F(Pixels, AMeshIsLitFromAboveAndFollowsItsChanges) {
  MakeCamera();
  MeshRenderer* box = MakeWall("box", "colour 1 1 1 1\nbox 0 0 0 40 40 40");
  // MakeWall takes the normals away to keep its colours unlit, so this test has to bring them
  // back.
  box->SharedMesh()->ComputeNormals();
  const auto brightness = [&](float angle) {
    box->GetNode().SetEuler({angle, 0, 0});
    world.Step();
    return At(50, 50).r;
  };
  // The calls run from left to right, so the box stays turned by 40 degrees for the checks below.
  const uint8_t downwards = brightness(-40), straight = brightness(0), upwards = brightness(40);
  EXPECT_LT(downwards, straight);
  EXPECT_LT(straight, upwards);
  // The box has four corners on each of six sides, hence 24 colours. The green must then be as
  // bright as the white was at the same angle, with no red left.
  box->SharedMesh()->SetColours(std::vector(24, Colour::Green));
  world.Step();
  EXPECT_EQ(At(50, 50).r, 0);
  EXPECT_EQ(At(50, 50).g, upwards);
}

TEST_F(Pixels, MeshesFadeIntoTheFogAndPicturesDoNot) {
  MakeCamera();  // 100 units in front of the origin
  MakeWall("wall", "colour 1 0 0 1\nbox 0 0 0.5 100 100 1");
  AddImage(MakeScreenCanvas(), {0, 0, 10, 10}, Colour::Red);
  SceneSettings& scene = SceneSettings::current;
  scene.fogColour = {0, 0, 1, 1};
  scene.fogStart = 50;
  scene.fogEnd = 150;
  // The canvas image is checked with each setting, as it must stay pure red whatever the fog does
  // to the wall.
  const auto shown = [&](bool fog, FogMode mode) {
    scene.fog = fog;
    scene.fogMode = mode;
    world.Step();
    EXPECT_THAT(At(5, 5), IsRgb(255, 0, 0));
    return At(50, 50);
  };
  EXPECT_THAT(shown(false, FogMode::Linear), IsRgb(255, 0, 0));
  // The near side of the wall is at z = 0, 100 units from the camera. Linear fog leaves (150 -
  // 100) / (150 - 50) = 0.5 of the red and fills the rest with blue.
  EXPECT_THAT(shown(true, FogMode::Linear), IsRgb(128, 0, 128));
  EXPECT_THAT(shown(true, FogMode::Exponential), IsRgb(94, 0, 161));  // 1 / e, at the density 0.01
}

TEST_F(Pixels, AFragmentFunctionHasDirectives) {
  MakeCamera();
  // Preprocessor lines have to reach the compiler as lines of their own. If the #if block were
  // kept, the wall would be white, and if the #define were lost, nothing would compile.
  MakeWall("wall", "box 0 0 0 100 100 1")->SetSharedMaterial(MakeMaterial("Directives", R"(pass Default
fragment
  #define GREEN 0.5
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
  #if 0
    return vec4(1.0);
  #endif
    return vec4(0.0, GREEN, 0.0, 1.0);
  }
end)"));
  world.Step();
  EXPECT_THAT(At(50, 50), IsRgb(0, 128, 0));
}

TEST_F(Pixels, AKitSpriteIsClippedByItsPanel) {
  MakeCamera();
  auto* panel = world.Make("panel")->Add<KitPanel>();
  panel->SetClipping(KitClipping::Hard);
  panel->SetBaseRegion({0, 0, 40, 100});
  // Cuts out the upper of the two pixels, so red anywhere in the sprite would mean that the whole
  // flag is drawn.
  Sprite* top = Sprite::Make(MakeFlag(), {0, 1, 1, 1});
  top->SetName("top");
  auto* atlas = New<SpriteAtlas>();
  atlas->SetSprites({top});
  auto* sprite = world.Make("sprite", &panel->GetNode())->Add<KitSprite>();
  sprite->SetAtlas(atlas);
  // The sprite is looked up in the atlas by this name, which must match the one given above.
  sprite->SetSpriteName("top");
  sprite->SetSize(80, 20);
  world.Step();
  // The panel shows x from -20 to 20, which is pixel 30 to 69, and the sprite covers the columns
  // 10 to 89 and the rows 40 to 59. The second point is inside the sprite but outside the panel,
  // the third above the sprite.
  EXPECT_THAT(At(50, 45), IsRgb(0, 0, 255));
  EXPECT_THAT(At(20, 45), IsRgb(0, 0, 0));
  EXPECT_THAT(At(50, 65), IsRgb(0, 0, 0));
}

TEST_F(Pixels, AKitTextureIsDrawnWithItsShader) {
  MakeCamera();
  auto* widget = world.Make("widget", &world.Make("panel")->Add<KitPanel>()->GetNode())->Add<KitTexture>();
  widget->SetTexture(MakeFlag());
  widget->SetSize(20, 20);
  widget->SetShader(MakeMaterial("Swap", kSwapRedAndGreen)->GetShader());
  world.Step();
  // Row 45 is in the lower, red half of the flag, which the shader turns green.
  EXPECT_THAT(At(50, 45), IsRgb(0, 255, 0));
  // The shader set before stays in place. Red instead of green tells that the material is
  // preferred to it.
  widget->SetMaterial(MakeMaterial("Plain", "pass Default"));
  world.Step();
  EXPECT_THAT(At(50, 45), IsRgb(255, 0, 0)) << "a material counts before it";
}

TEST_F(Pixels, ATiledSpriteRepeatsInItsOwnSize) {
  MakeCamera();
  auto* sprite = world.Make("sprite")->Add<SpriteRenderer>();
  sprite->SetSprite(Sprite::Make(MakeFlag(), {0, 0, 1, 2}, {0.5f, 0.5f}, 0.1f));  // 10 units wide, 20 high
  sprite->SetDrawMode(SpriteDrawMode::Tiled);
  // A height of 50 holds two and a half flags, counted from the bottom at row 25. Bands of 10 rows
  // alternate from there, and the rows checked below are their middles.
  sprite->SetSize({10, 50});
  world.Step();
  for (const int32_t y : {30, 50, 70}) EXPECT_THAT(At(50, y), IsRgb(255, 0, 0)) << y;
  for (const int32_t y : {40, 60}) EXPECT_THAT(At(50, y), IsRgb(0, 0, 255)) << y;
}

// Their far sides aren't drawn, which must not be seen.
TEST_F(Pixels, AClosedMeshShowsItsNearSideAndAnOpenOneItsInside) {
  Camera* camera = MakeCamera();
  MeshRenderer* box = MakeWall("box", "colour 1 0 0 1\nbox 0 0 0 40 40 40");
  // The last four corners are those of the side towards the camera.
  const auto make = [&](bool isOpen, bool isReversed) {
    const Mesh& red = *Resources::Load<Mesh>("box");
    std::vector<Colour> colours(red.Colours().begin(), red.Colours().end());
    std::ranges::fill(std::span(colours).last(4), Colour::Green);
    std::vector<int32_t> triangles = red.Triangles();
    // The last six indices are the two triangles of the green side. Without them the view goes
    // through the gap onto the red inside of the far side.
    if (isOpen) triangles.resize(triangles.size() - 6);
    // Reversing the whole list also swaps the corners within each triangle: (a, b, c) becomes (c,
    // b, a), so all sides face the other way.
    if (isReversed) std::ranges::reverse(triangles);
    auto* mesh = New<Mesh>();
    mesh->SetVertices(red.Vertices());
    mesh->SetColours(std::move(colours));
    mesh->SetTriangles(triangles);
    // The result is 1 or -1 for the two directions in which a closed mesh can be wound, and 0 for
    // a mesh that isn't closed, whose far sides must be kept.
    EXPECT_EQ(Desktop::TurnOfClosedMesh(mesh->Vertices(), triangles), isOpen ? 0 : isReversed ? -1 : 1);
    return mesh;
  };
  const auto shown = [&](Mesh* mesh, Vector3 scale = Vector3::One) {
    box->SetMesh(mesh);
    box->GetNode().SetLocalScale(scale);
    world.Step();
    return At(50, 50);
  };
  EXPECT_THAT(shown(make(false, false)), IsRgb(0, 255, 0));
  // A negative scale mirrors the box and with it the direction of its triangles. Leaving out sides
  // by the mesh's own direction alone would show red here.
  EXPECT_THAT(shown(make(false, false), {-1, 1, 1}), IsRgb(0, 255, 0));
  EXPECT_THAT(shown(make(false, true)), IsRgb(0, 255, 0));
  EXPECT_THAT(shown(make(true, false)), IsRgb(255, 0, 0));
  camera->isOrthographic = false;
  EXPECT_THAT(shown(make(false, false)), IsRgb(0, 255, 0));
  // One past the last opaque queue makes the material a transparent one, so hiding the far sides
  // can't be left to the order in which they are drawn.
  box->SharedMaterial()->SetRenderQueue(RenderQueueRange::kLastOpaque + 1);
  for (const bool isReversed : {false, true}) {
    EXPECT_THAT(shown(make(false, isReversed)), IsRgb(0, 255, 0)) << "its sides blend";
    EXPECT_THAT(shown(make(false, isReversed), {-1, 1, 1}), IsRgb(0, 255, 0));
  }
  box->SharedMaterial()->SetRenderQueue(-1);
  // The camera now stands in the middle of the box and looks away from the green side. What it
  // sees is the inside of the far side, which must not be left out here.
  camera->GetNode().SetPosition({});
  EXPECT_THAT(shown(make(false, false)), IsRgb(255, 0, 0)) << "from within";
}

TEST(ClosedMesh, SheetsWithTwoSidesAndRoundMeshesWithSeams) {
  const std::vector<Vector3> corners = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
  // Both triangles use the same corners in opposite order. Each edge has its partner, yet the
  // sheet encloses no space, so neither side may be left out.
  EXPECT_EQ(Desktop::TurnOfClosedMesh(corners, std::array{0, 1, 2, 0, 2, 1}), 0);
  const Mesh& sphere = *Mesh::Sphere();
  // Either direction will do, as the point is that the sphere counts as closed.
  EXPECT_NE(Desktop::TurnOfClosedMesh(sphere.Vertices(), sphere.Triangles()), 0);
}

// The smaller half of a solid figure of eight is inside out, so its near side would be taken for the far one.
TEST(ClosedMesh, ShapesThatCrossThemselves) {
  // Stretches an outline from z = 0 to z = 1. Corner i of the first layer has its twin at i +
  // count, so a closed mesh results without doubled vertices.
  const auto turnOfSolid = [](std::span<const Vector2> outline) {
    const auto count = static_cast<int32_t>(outline.size());
    std::vector<Vector3> vertices;
    for (const float z : {0.0f, 1.0f}) {
      for (const Vector2 point : outline) vertices.emplace_back(point.x, point.y, z);
    }
    std::vector<int32_t> triangles;
    for (int32_t i = 0; i < count; ++i) {
      const int32_t next = (i + 1) % count;
      triangles.insert(triangles.end(), {i, next, next + count, i, next + count, i + count});
      // Both ends are fans around the first corner, wound in opposite order so that both face
      // outwards. For four corners the first end is (0, 2, 1) and (0, 3, 2), the other (4, 5, 6)
      // and (4, 6, 7).
      if (i > 0 && i + 1 < count) triangles.insert(triangles.end(), {0, next, i, count, count + i, count + next});
    }
    return Desktop::TurnOfClosedMesh(vertices, triangles);
  };
  EXPECT_EQ(turnOfSolid(std::array<Vector2, 4>{{{0, 0}, {3, 0}, {3, 2}, {0, 2}}}), 1);
  // The edges (0, 0) to (3, 3) and (3, 0) to (0, 1) cross at (0.75, 0.75). The halves have areas
  // of 3.375 and 0.375 and turn in opposite directions, so no single answer fits both.
  EXPECT_EQ(turnOfSolid(std::array<Vector2, 4>{{{0, 0}, {3, 3}, {3, 0}, {0, 1}}}), 0);
}

TEST_F(Pixels, AMeshHidesTheOneBehindItInAnyOrder) {
  MakeCamera();
  MeshRenderer* near = MakeWall("near", "colour 1 0 0 1\nbox 0 0 0 20 20 1");
  MeshRenderer* far = MakeWall("far", "colour 0 1 0 1\nbox 10 0 5 20 20 1");
  // The higher order has the far box drawn later. In the columns 50 to 59, where both overlap,
  // only the depth can then keep the near one visible.
  far->SetSortingOrder(1);
  for (const bool hasMaterial : {true, false}) {
    if (!hasMaterial) {
      // A missing material and an empty list of materials are two different cases, and both must
      // still show the colours and depth of the mesh.
      near->SetSharedMaterial(nullptr);
      far->SetSharedMaterials({});
    }
    world.Step();
    EXPECT_THAT(At(55, 50), IsRgb(255, 0, 0));
    EXPECT_THAT(At(65, 50), IsRgb(0, 255, 0));
  }
}

TEST_F(Pixels, ACamerasTargetIsCopiedThroughAMaterialAndRead) {
  auto* drawn = New<RenderTexture>(RenderTextureSize{8, 8});
  Camera* camera = MakeCamera();
  camera->background = Colour::Red;
  camera->SetTarget(drawn);
  world.Step();
  Material* swap = MakeMaterial("Swap", kSwapRedAndGreen);
  swap->SetFloat("_Strength", 0.5f);
  ShaderGlobals::Values().SetFloat("_GlobalBlue", 1);
  // Source and destination are the same texture, which can't be read while it is being drawn into,
  // so the copy has to manage without that.
  Drawing::Copy(drawn, drawn, swap);
  auto* read = New<Texture2D>(8, 8);
  ASSERT_TRUE(Drawing::Read(*drawn, *read));
  // The red background (1, 0, 0) gives (0, 1) after the exchange, halved by the strength to 0.5.
  // Blue comes from the global value 1.
  EXPECT_THAT(Colour32(read->GetPixel(4, 4)), IsRgb(0, 128, 255));
}

TEST_F(Pixels, TexturesAreUploadedOnceForEachChangeAndFreedWithTheirAsset) {
  Texture2D* flag = MakeFlag();
  AddAt<RawImage>(MakeScreenCanvas(), {0, 0, kSide, kSide})->SetTexture(flag);
  world.Step(3);
  const Desktop::GlTextures& textures = window.Device().Textures();
  // Three frames with an unchanged texture may cost one upload. The count goes up again below only
  // after Upload announces the new pixel.
  EXPECT_EQ(textures.Uploads(), 1);
  flag->SetPixel(0, 0, Colour::Green);
  flag->Upload();
  world.Step(3);
  EXPECT_EQ(textures.Uploads(), 2);
  EXPECT_THAT(At(50, 10), IsRgb(0, 255, 0));
  DestroyNow(flag);
  world.Step();
  // The device lets go of its copy in the step after the asset is destroyed, so the count is
  // checked after one.
  EXPECT_EQ(textures.Count(), 0u);
  EXPECT_THAT(At(50, 10), IsRgb(0, 0, 0)) << "no white square in its place";
}

TEST_F(Pixels, WhatShowsADestroyedTextureVanishes) {
  MakeCamera();
  Texture2D* flag = MakeFlag();
  MeshRenderer* wall = MakeWall("wall", "vertex -40 -40 0 0 0\nvertex -40 0 0 0 1\nvertex 40 0 0 1 1\ntriangle 0 1 2");
  auto* line = world.Make("line")->Add<LineRenderer>();
  line->widthMultiplier = 10;
  line->SetPoints({{-40, 20}, {40, 20}});
  line->SetSharedMaterial(New<Material>());
  // The line gets the texture through its block and the wall through its material, so both ways of
  // passing it are covered.
  PropertyValues block;
  block.SetTexture("_MainTex", flag);
  line->SetBlock(block);
  wall->SharedMaterial()->SetTexture("_MainTex", flag);
  const auto isSeen = [&](int x, int y) { return At(x, y).r + At(x, y).g + At(x, y).b > 0; };
  world.Step();
  EXPECT_TRUE(isSeen(50, 70) && isSeen(30, 45));
  DestroyNow(flag);
  world.Step();
  // Both still refer to the destroyed texture and must disappear. That differs from having no
  // texture, which shows the plain white surface checked at the end.
  EXPECT_FALSE(isSeen(50, 70) || isSeen(30, 45));
  wall->SharedMaterial()->SetTexture("_MainTex", nullptr);
  world.Step();
  EXPECT_THAT(At(30, 45), IsRgb(255, 255, 255));
}

TEST_F(Pixels, BadContentCostsOneLineEachAndTheRestIsDrawn) {
  MakeCamera();
  MakeWall("broken", "colour 1 0 0 1\nbox 0 0 0 20 20 1")
      ->SetSharedMaterial(MakeMaterial("Typo", "pass Default\nfragment\n\n  # define A\nnonsense\nend"));
  Mesh* mesh = MakeWall("nan", "vertex 0 0 0\nvertex 0 1 0\nvertex 1 0 0\ntriangle 0 1 2")->SharedMesh();
  // Corners that are no finite numbers must neither cause an error nor keep the other meshes from
  // being drawn.
  mesh->SetVertices({{NAN, 0, 0}, {0, INFINITY, 0}, {1, 0, 0}});
  auto* huge = New<RenderTexture>(RenderTextureSize{1 << 20, 1});
  MakeCamera()->SetTarget(huge);
  // Several frames pass so that an error reported anew in each of them would break the count
  // below. The box with the faulty shader still appears in its own colour.
  world.Step(3);
  EXPECT_THAT(At(50, 50), IsRgb(255, 0, 0));
  EXPECT_THAT(world.log.Texts(LogType::Error),
              testing::UnorderedElementsAre(testing::ContainsRegex("\"Typo\" does not compile.*:5"),
                                            testing::HasSubstr("device's limit")));

  // A screen without any area must be passed over quietly, leaving the two earlier errors as they
  // are.
  Screen::current.width = Screen::current.height = 0;
  world.Step();
  EXPECT_THAT(world.log.Texts(LogType::Error), testing::SizeIs(2));
}

TEST_F(PostProcessedPixels, AFadeFollowsTheClockFromOrToBlack) {
  for (const bool isFadeIn : {false, true}) {
    auto* fade = camera->GetNode().Add<ScreenFadeController>();
    fade->duration = 1;
    fade->fade_in = isFadeIn;
    // The first step starts the fade at zero and the second adds 0.25 s. Fading in then shows a
    // quarter of 255, about 64, and fading out three quarters, about 191.
    world.Step(2, 0.25);
    EXPECT_THAT(At(10, 50), IsRgb(isFadeIn ? 64 : 191, 0, 0));
    world.Step(3, 0.25);
    EXPECT_THAT(At(90, 50), IsRgb(0, 0, isFadeIn ? 255 : 0));
    // By now the duration is over. The picture is back in full, even after the fade that ended in
    // black.
    world.Step(2, 0.25);
    EXPECT_THAT(At(10, 50), IsRgb(255, 0, 0));
  }
}

TEST_F(PostProcessedPixels, StackedCamerasFadeEachPixelOnce) {
  Camera* overlay = MakeCamera();
  overlay->renderType = CameraRenderType::Overlay;
  // The overlay draws no objects of its own, so what it changes can only come from its fade.
  overlay->cullingMask = 0;
  camera->overlays = {overlay};
  for (Camera* faded : {camera, overlay}) {
    auto* fade = faded->GetNode().Add<ScreenFadeController>();
    fade->duration = 1;
    fade->fade_in = false;
  }
  world.Step(3, 0.25);
  // Half of the second has passed, which leaves 128. If both fades were applied to the same pixel,
  // 64 would remain.
  EXPECT_THAT(At(10, 50), IsRgb(128, 0, 0));
  overlay->rectangle = {0.5f, 0, 0.5f, 1};
  // A step of no time keeps both fades at one half, while the cameras' areas change. The left
  // pixel is now outside the overlay and must get the fade of the base camera.
  world.Step(1, 0);
  EXPECT_THAT(At(10, 50), IsRgb(128, 0, 0));
  overlay->rectangle = {0, 0, 1, 1};
  overlay->SetEnabled(false);
  world.Step(1, 0);
  EXPECT_THAT(At(10, 50), IsRgb(128, 0, 0));
}

TEST_F(PostProcessedPixels, ABackdropShowsTheBlurredPictureOfItsGrabOrOfTheCache) {
  auto* cache = world.Make("cache")->Add<KawaseMaskCacheManager>();
  PostProcessingManager::StartGrabKawasePic({camera}, 1, {});
  PostProcessingManager::StartCacheKawasePic("Shop");
  world.Step();
  EXPECT_THAT(At(48, 50), IsRgb(255, 0, 0));  // the grab leaves the picture alone

  // From here on the scene has no red, so red in the backdrop can only come from the earlier grab.
  left->SetEnabled(false);
  AddImage(MakeScreenCanvas(), {0, 0, 100, 50}, Colour::White)
      ->SetMaterial(Resources::Load<Material>("Materials/BlurredBackdrop"));
  const auto expectBlurredEdge = [&] {
    world.Step();
    EXPECT_THAT(At(1, 25), IsRgb(255, 0, 0));
    EXPECT_THAT(At(98, 25), IsRgb(0, 0, 255));
    // Ten pixels from the edge, each side already has some of the other's colour, and blue grows
    // towards the right. A sharp copy would fail this.
    EXPECT_TRUE(At(40, 25).b > 30 && At(40, 25).b < At(50, 25).b && At(60, 25).r > 30);
    EXPECT_THAT(At(1, 75), IsRgb(0, 0, 0));
  };
  expectBlurredEdge();
  // A new grab replaces the first one, now without the left wall, so the backdrop turns black
  // there. The picture kept as "Shop" must survive that, and choosing it brings the red back.
  PostProcessingManager::StartGrabKawasePic({camera}, 2, {});
  world.Step();
  EXPECT_THAT(At(1, 25), IsRgb(0, 0, 0));
  cache->SetCurMask("Shop");
  expectBlurredEdge();

  Screen::current.width = kSide / 2;  // the window gets narrower
  world.Step();
  // A row now has 50 pixels, so the index is worked out here instead of by At. Both ends of the
  // picture must still fit into the narrower window.
  EXPECT_THAT(window.Device().ReadScreen()[25 * kSide / 2 + 1], IsRgb(255, 0, 0));
  EXPECT_THAT(window.Device().ReadScreen()[25 * kSide / 2 + 48], IsRgb(0, 0, 255));
}

TEST_F(PostProcessedPixels, TheRadialBlurSmearsAwayFromItsCentre) {
  Material* blur = Resources::Load<Material>("Materials/RadialBlur");
  blur->SetFloat("_BlurRadius", 0.5f);
  blur->SetFloat("_RadialCenter_X", 0);
  PostProcessingManager::OpenRadialGrab = true;
  world.Step();
  EXPECT_THAT(At(40, 50), IsRgb(255, 0, 0));
  // With the centre at the left edge, colours are carried to the right. Red therefore reaches into
  // the blue at column 66, while column 40 gets no blue.
  EXPECT_TRUE(At(66, 50).r > 90 && At(66, 50).b > 90);
}

TEST_F(PostProcessedPixels, XRayShowsOnlyWhatSomethingElseHides) {
  const auto addPart = [&](Vector3 place) {
    auto* part = world.Make("part")->Add<MeshRenderer>();
    part->SetMesh(Mesh::Sphere());
    part->SharedMesh()->SetNormals({});
    part->SetSharedMaterial(New<Material>(Shader::Find("NewP/Character_ShowSpec")));
    part->GetNode().SetPosition(place);
    part->GetNode().SetLocalScale({20, 20, 20});
    return part;
  };
  addPart({0, 0, -30});
  addPart({0, 10, -50});  // an arm in front of the body
  const auto picture = [&](bool hasXRay) {
    PostProcessingManager::m_RenderXray->isActive = hasXRay;
    world.Step();
    return window.Device().ReadScreen();
  };
  PostProcessingManager::Init();
  // The arm covers part of the body, but parts of a character hiding each other must not count.
  // Init comes first, as the setting used by the picture is reached through the manager.
  EXPECT_EQ(picture(true), picture(false));
  // The mesh itself lies left of the middle, so moving the wall nearer still covers just the
  // columns 0 to 49. Column 45 is therefore hidden and column 55 is not.
  left->GetNode().SetPosition({0, 0, -80});  // hides the left half of both
  const std::vector<Colour32> seen = picture(true), plain = picture(false);
  const auto at = [](const std::vector<Colour32>& picture, int32_t x, int32_t y) {
    return picture[static_cast<size_t>(y * kSide + x)];
  };
  EXPECT_NE(at(seen, 45, 50), at(plain, 45, 50));
  EXPECT_EQ(at(seen, 45, 55), at(seen, 45, 65));  // where both parts are hidden, each pixel is drawn once
  EXPECT_EQ(at(seen, 55, 50), at(plain, 55, 50));
}

TEST_F(PostProcessedPixels, TheOverdrawViewCountsWindowsToo) {
  RenderPipeline::SetCurrent(Resources::Load<RenderPipeline>("DevTools/Overdraw"));
  auto* canvas = world.Make("canvas")->Add<Canvas>();
  canvas->SetMode(CanvasMode::BeforeCamera);
  canvas->SetCamera(camera);
  AddImage(&canvas->GetNode(), {0, 0, 20, 40}, Colour::Blue);
  AddImage(&canvas->GetNode(), {0, 0, 20, 20}, Colour::Blue);
  auto* widget = world.Make("widget", &world.Make("panel")->Add<KitPanel>()->GetNode())->Add<KitTexture>();
  widget->SetTexture(MakeFlag());
  widget->SetSize(20, 20);
  world.Step();
  // Each layer adds to the green of the transparent ones; the blue is only that of the material.
  const int32_t wall = At(10, 70).g, window = At(10, 30).g, windows = At(10, 10).g;
  EXPECT_GT(window, wall + 10);
  EXPECT_GT(windows, window + 10);
  EXPECT_EQ(At(50, 50).g, window);
  EXPECT_LT(At(10, 10).b, 40);
}

TEST_F(PostProcessedPixels, HeatHazeRipplesTheEdgeBehindIt) {
  auto* haze = Instantiate(*left);
  haze->SetSharedMaterial(New<Material>(Shader::Find("Eff/HeatHaze")));
  // The copied mesh is centred at x = -25, so this shift puts it across the edge between red and
  // blue, and a little nearer to the camera.
  haze->GetNode().SetPosition({25, 0, -10});
  haze->GetNode().SetLayer(4);
  const auto redPixelsRightOfEdge = [&] {
    world.Step();
    int count = 0;
    for (int32_t y = 0; y < kSide; y += 4) count += At(51, y).r > 128;
    return count;
  };
  // Without the camera on the same layer as the haze, the edge stays straight.
  EXPECT_EQ(redPixelsRightOfEdge(), 0);
  camera->GetNode().SetLayer(4);
  // Of the 25 rows looked at, some but not most have red pushed over the edge. A shift of the
  // whole edge would give 0 or 25.
  EXPECT_THAT(redPixelsRightOfEdge(), testing::AllOf(testing::Gt(3), testing::Lt(15)));
}

TEST_F(Pixels, AllShadersOfTheContentCompile) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(InRepository("content"))) {
    if (file.path().extension() != ".shader") continue;
    // Copies the shader under its bare file name, so that it can be loaded by that name whatever
    // folder it came from.
    WriteResource("Shaders/" + file.path().filename().string(), Files::ReadText(file.path()));
    const auto* shader = Resources::Load<Shader>("Shaders/" + file.path().stem().string());
    ASSERT_TRUE(shader) << file;
    // Passes are compiled one by one in the window's context, so a failure is reported with its
    // file and the remaining passes are still tried.
    for (const Shader::Pass& pass : shader->Passes()) EXPECT_NO_THROW(Desktop::GlProgram(pass.fragment, {})) << file;
  }
}
