/*
 * Checks how map masks are computed, blurred and shown, mostly by comparing single colour channels
 * of tiny textures with values worked out by hand. Two helpers build a grey mask and read one
 * channel back. The first tests call the pixel arithmetic directly, the next ones go through the
 * blur tool and the sand controller that build on it, and the last turns a shipped level table
 * into a mesh. Calls made through scripts also check the argument types that scripts can pass.
 */
#include <gmock/gmock.h>

#include "assets/TestContent.h"
#include "assets/resources/ResMgr.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/RenderTexture.h"
#include "support/ScopedPort.h"
#include "worldmap/MapWorld.h"
#include "worldmap/WorldSceneLooks.h"
#include "worldmap/masks/CitySandMaterialController.h"
#include "worldmap/masks/GenerateSDF.h"
#include "worldmap/masks/OutBlurTex.h"
#include "worldmap/masks/ResourceRichnessRenderer.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Red and green carry the value, while blue 7 and alpha 9 are markers that show whether a pass
// overwrote those channels. The list needs side * side entries, row by row.
Engine::Texture2D& GreyMask(int side, const std::vector<uint8_t>& values) {
  auto* texture = Engine::New<Engine::Texture2D>(side, side);
  for (int i = 0; i < side * side; ++i)
    texture->SetPixel(i % side, i / side, Engine::Colour32(values[i], values[i], 7, 9));
  return *texture;
}

// Pixels take four bytes each, so starting at the channel's number and stepping by 4 stays within
// one channel.
std::vector<int> ChannelOf(const Engine::Texture2D& texture, size_t channel) {
  std::vector<int> values;
  for (size_t i = channel; i < texture.Bytes().size(); i += 4) values.push_back(texture.Bytes()[i]);
  return values;
}

TEST(GenerateSDF, ASmoothingPassWeighsItsNeighboursAndTransposes) {
  MapWorld world;
  // The radius is clamped to 0 to 1 and half of it goes to the neighbour on each side, with edge
  // pixels repeated. For 0.2 the weights are 0.1, 0.8, 0.1: the 200 at index 1 moves to index 3
  // and becomes 200 * 0.8 * 0.9 = 144, where 0.9 includes the repeated edge. A radius of 3 acts as
  // 1, which leaves the centre no weight and gives 200 * 0.5 * 0.5 = 50.
  const std::pair<float, std::vector<int>> cases[] = {{-1, {0, 0, 0, 200, 0, 0, 0, 0, 0}},
                                                      {0.2f, {18, 2, 0, 144, 16, 0, 18, 2, 0}},
                                                      {3, {50, 50, 0, 0, 0, 0, 50, 50, 0}}};
  for (const auto& [radius, greens] : cases) {
    Engine::Texture2D& mask = GreyMask(3, {0, 200, 0, 0, 0, 0, 0, 0, 0});
    GenerateSDF::GenerateSDFTex2(mask, mask, radius);
    EXPECT_EQ(ChannelOf(mask, 1), greens) << radius;
    EXPECT_EQ(ChannelOf(mask, 0), greens);
    EXPECT_THAT(ChannelOf(mask, 2), testing::Each(255));
    // The pass changes pixels only in memory; it does not upload them.
    EXPECT_EQ(mask.Uploads(), 0);
  }
  // Transposing in place needs a square, so a 2 x 1 texture is refused even with radius 0.
  auto* wide = Engine::New<Engine::Texture2D>(2, 1);
  EXPECT_THROW(GenerateSDF::GenerateSDFTex2(*wide, *wide, 0), Engine::ArgumentError);
}

TEST(GenerateSDF, TheDistanceFieldSpansZeroToOneInALopsidedWindow) {
  MapWorld world;
  std::vector<uint8_t> leftHalf;
  // Only a full 255 counts as inside; 254 is already outside, which puts the border between
  // columns 2 and 3.
  for (int i = 0; i < 36; ++i) leftHalf.push_back(i % 6 < 3 ? 255 : 254);
  Engine::Texture2D& mask = GreyMask(6, leftHalf);
  world.SetGlobal("mask", &mask);
  EXPECT_EQ(world.Run("return GenerateSDF.GenerateSDFTex(mask, mask, 2)[3][0].distance"), "-1");
  const std::vector<int> greens = ChannelOf(mask, 1);
  // Signed distances from -2 to 2 are spread over 0 to 255: 1 becomes 3/4, or 191, and -1 becomes
  // 1/4, or 64.
  EXPECT_THAT(std::vector(greens.begin(), greens.begin() + 6), ElementsAre(255, 255, 191, 64, 0, 0));
  EXPECT_THAT(ChannelOf(mask, 3), testing::Each(9));
  // A mask of one kind has no border to measure from, and the huge window must neither overflow
  // nor change the result.
  for (const uint8_t all : {0, 255}) {
    Engine::Texture2D& even = GreyMask(2, {all, all, all, all});
    GenerateSDF::GenerateSDFTex(even, even, 2000000000);
    EXPECT_THAT(ChannelOf(even, 1), testing::Each(all));
  }
}

TEST(GenerateSDF, ScriptsReadClampedColoursFromGridsAndFromFlatLists) {
  MapWorld world;
  world.SetGlobal("mask", &GreyMask(2, {0, 255, 0, 0}));
  // Position 9, -1 is clamped to 1, 0 in a 2 x 2 field. A flat list runs column by column, so that
  // is offset 1 * 2 + 0 = 2, the third entry of the script's table.
  EXPECT_EQ(world.ErrorOf(R"(local black, red = Engine.Colour.black, Engine.Colour.red
    assert(GenerateSDF.GetColor(GenerateSDF.GenerateSDFTex(mask, mask, 2), 9, -1, 2, 2).r == 1)
    assert(GenerateSDF.GetColor({black, black, red, black}, 9, -1, 2, 2) == red))"),
            "");
}

TEST(OutBlurTex, ThereIsOneToolWhichRecordsItsBlur) {
  MapWorld world;
  world.UseResourcesOfGame();
  ResMgr::Init();
  const Engine::Ref<OutBlurTex> tool = OutBlurTex::GetInstance();
  ASSERT_TRUE(tool);
  EXPECT_EQ(OutBlurTex::GetInstance(), tool.Get());
  Engine::Texture2D& mask = GreyMask(2, {0, 100, 0, 0});
  tool->GenerateSDFTex2(mask, mask, 0, 0);
  EXPECT_THAT(ChannelOf(mask, 1), ElementsAre(0, 100, 0, 0));

  world.log.Clear();
  Engine::RenderRecord::Begin();
  tool->GenerateSDFTex(mask, mask, 1.5f, 2);
  std::string passes;
  // A digit is the pass of a copy made with the blur material, a dash any other copy. Two rounds
  // thus read 0101, between two plain copies before and one after.
  for (const auto& copy : Engine::RenderRecord::Of(Engine::RenderCommand::Kind::Copy)) {
    passes += copy.material.Get() == tool->mat.Get() ? std::to_string(copy.pass) : "-";
  }
  EXPECT_EQ(passes, "--0101-");
  EXPECT_EQ(Engine::RenderTexture::TemporaryCount(), 0);
  EXPECT_THAT(ChannelOf(mask, 1), ElementsAre(0, 100, 0, 0)) << "nothing draws here";
  EXPECT_THAT(world.log.Texts(),
              ElementsAre("[OutBlurTex]mat1的shader名字为:WorldMap/Blur  radiusValue:1.5",
                          "[OutBlurTex] unlitMat Shader为:WorldMap/Flat", "[OutBlurTex] interation为:2"));
  OutBlurTex::UnInit();
  // The reference empties itself once its object is destroyed, so this shows that both the tool
  // and its node are gone.
  EXPECT_FALSE(tool || Engine::Scene::Find("OutBlurTool"));
}

// There is no blur tool in this world.
TEST(CitySand, RecedesByAreasAndCellsAndRemembersTheStateBefore) {
  MapWorld world;
  ResMgr::Init();
  Engine::Node* node = world.MakeShown("sand");
  world.AddTo<CitySandMaterialController>(node, [](auto& sand) { sand.exploredTex = &GreyMask(2, {1, 3, 1, 2}); });
  const Engine::PropertyValues& block = node->Get<Engine::Renderer>()->Block();
  // This one reference is read after each call, so the controller has to redraw the same texture
  // instead of replacing it.
  const auto& mask = static_cast<Engine::Texture2D&>(*block.GetTexture("_ExploredTex"));
  Plugged<WorldSceneLooks> looks;

  // Area numbers are cut to a byte: 259 - 256 = 3, the value at index 1, which therefore drops
  // lowest. The blur spreads the hole to its neighbours, and no pixel holds 77.
  world.Run("MVUINew.SetCitySandUnlock({259, 77}, sand)");
  const std::vector<int> first = ChannelOf(mask, 1);
  EXPECT_THAT(first, ElementsAre(217, 83, 246, 217));
  EXPECT_THAT(ChannelOf(mask, 0), testing::Each(255));

  // Without blur the values are plain 0 or 255. The cell at -1 lies outside and clears nothing.
  // Red takes over the former green, so both states are at hand for a transition.
  world.Run("it:SetBlurRadius(0) MVUINew.CitySandUnlockByPosList({1, 2, -1}, {0, 0, 0}, sand, '', 0.7, 0)");
  EXPECT_THAT(ChannelOf(mask, 1), ElementsAre(255, 0, 0, 255));
  EXPECT_EQ(ChannelOf(mask, 0), first);
  EXPECT_EQ(block.GetFloat("_StartExploreTime"), 0.7f);

  // The value runs from 0 to 2 within the given second: 0.5 after a quarter, then it stops at 2
  // although 1.25 seconds have passed.
  world.Run("MVUINew.TweenCitySandUnlock({}, sand, '', 1)");
  world.Step(1, 0.25);
  EXPECT_EQ(block.GetFloat("_StartExploreTime"), 0.5f);
  world.Step(4, 0.25);
  EXPECT_EQ(block.GetFloat("_StartExploreTime"), 2);
  EXPECT_EQ(std::ranges::count(Engine::Scene::Roots(), "OutBlurTool", &Engine::Node::Name), 1);
}

TEST(ResourceRichnessRenderer, MakesAQuadForEachBlockOfAKnownLevel) {
  MapWorld world;
  // The first table is complete but holds one unknown level, 7; the second lacks its last entry.
  TestContent content{world};
  const std::string table = R"(local t = {} for i = 1, 40 do t[i] = {} for j = 1, 40 do t[i][j] = 1 end end
                               t[40][1], t[1][2] = 6, 7 )";
  const std::string encode = " return require('rapidjson').encode({richness = t})";
  content.Ship("static_files/res_richness_1.txt", world.Run(table + encode));
  content.Ship("static_files/res_richness_2.txt", world.Run(table + "t[40][40] = nil" + encode));
  content.Start();
  Engine::Node* node = world.MakeShown("overlay");
  world.AddTo<ResourceRichnessRenderer>(node);
  world.Run("it:Init() it:Draw(1) it:Draw(1)");
  const Engine::Mesh& mesh = *node->Get<Engine::MeshRenderer>()->SharedMesh();
  // 1600 blocks of 4 vertices, less the one with level 7. Drawing twice must replace the quads,
  // not add to them.
  ASSERT_EQ(mesh.VertexCount(), 6400 - 4);
  // The first table index runs along x and blocks are 3 units wide, so t[40][1] is the 40th quad
  // and starts at x = 39 * 3 = 117. As t[1][2] is left out, the quad after it belongs to t[2][2].
  EXPECT_EQ(mesh.Vertices()[4 * 39 + 1], Engine::Vector3(117, 0, 3));
  EXPECT_EQ(mesh.TextureCoordinates()[4 * 39 + 1], (Engine::Vector2{0.35f, 0.65f}));
  EXPECT_EQ(mesh.Vertices()[4 * 40 + 3], Engine::Vector3(6, 0, 3));
  EXPECT_THAT(std::vector(&mesh.Triangles()[6], &mesh.Triangles()[12]), ElementsAre(4, 5, 6, 6, 7, 4));

  // An incomplete table empties the existing mesh, so no quads of the previous level remain, and
  // the error names the file.
  world.Run("it:Draw(2)");
  EXPECT_EQ(mesh.VertexCount(), 0);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), testing::Contains(HasSubstr("res_richness_2")));
}

}  // namespace
