#include <gmock/gmock.h>
#include <png.h>

#include <filesystem>
#include <fstream>

#include "engine/content/AssetStore.h"
#include "engine/content/AtlasRequests.h"
#include "engine/device/Device.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// Two rows of two pixels, the upper one first: red and green over blue and half white.
std::vector<uint8_t> MakePicture() {
  const uint8_t pixels[] = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 128};
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = image.height = 2;
  image.format = PNG_FORMAT_RGBA;
  std::vector<uint8_t> file(4096);
  png_alloc_size_t size = file.size();
  png_image_write_to_memory(&image, file.data(), &size, 0, pixels, 0, nullptr);
  file.resize(size);
  return file;
}

class PictureTest : public RenderTest {
 protected:
  void Write(const std::string& name, const std::string& text) {
    std::filesystem::create_directories((world.folder / name).parent_path());
    std::ofstream(world.folder / name, std::ios::binary) << text;
  }
  void WritePicture(const std::string& name) {
    const std::vector<uint8_t> file = MakePicture();
    Write(name, std::string(file.begin(), file.end()));
  }
};

TEST_F(PictureTest, RoundsColoursToBytesAndBack) {
  Texture2D* mask = New<Texture2D>(3, 1, TextureFormat::Alpha8);
  const struct {
    float given;
    uint8_t byte;
  } cases[] = {{0.5f, 128}, {77 / 255.0f, 77}, {-1, 0}, {2, 255}, {0.001f, 0}, {0.002f, 1}};
  for (const auto& [given, byte] : cases) {
    mask->SetPixel(1, 0, {0, 0, 0, given});
    EXPECT_EQ(mask->Bytes()[1], byte) << given;
    EXPECT_EQ(mask->GetPixel(1, 0).a, static_cast<float>(byte) / 255);
  }
  EXPECT_EQ(mask->Uploads(), 0);
  mask->Upload();
  EXPECT_EQ(mask->Uploads(), 1);
  EXPECT_THROW(mask->SetPixels(std::vector<Colour>(2)), ArgumentError);
  EXPECT_THROW(New<Texture2D>(-1, 4), ArgumentError);
}

TEST_F(PictureTest, ReadsFilesWithTheFirstRowAtTheBottom) {
  Texture2D* texture = New<Texture2D>(0, 0);
  ASSERT_TRUE(texture->LoadPicture(MakePicture()));
  EXPECT_EQ(texture->Width(), 2);
  EXPECT_EQ(texture->GetPixel(0, 0), Colour::Blue);
  EXPECT_EQ(texture->GetPixel(0, 1), Colour::Red);
  EXPECT_EQ(texture->Bytes()[7], 128);

  std::vector<uint8_t> damaged = MakePicture();
  damaged.resize(damaged.size() / 2);
  EXPECT_FALSE(texture->LoadPicture(damaged));
  EXPECT_EQ(texture->GetPixel(0, 1), Colour::Red);
}

TEST_F(PictureTest, CopiesPartsBlockByBlock) {
  Texture2D* from = New<Texture2D>(8, 8, TextureFormat::Etc2Rgba8);
  Texture2D* to = New<Texture2D>(16, 16, TextureFormat::Etc2Rgba8);
  std::vector<uint8_t> bytes(64);
  for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<uint8_t>(i + 1);
  from->SetBytes(bytes);

  EXPECT_FALSE(Texture2D::CopyPart(*from, 0, 0, 8, 8, *to, 4, 8));  // the device can't
  Device::current.textureCopy = TextureCopy::Basic;
  EXPECT_TRUE(Texture2D::CopyPart(*from, 0, 0, 8, 8, *to, 4, 8));
  EXPECT_EQ(to->Uploads(), 1);
  EXPECT_EQ(to->Bytes()[(2 * 4 + 1) * 16], 1);
  EXPECT_EQ(to->Bytes()[(3 * 4 + 2) * 16 + 15], 64);
  EXPECT_FALSE(Texture2D::CopyPart(*from, 0, 0, 8, 8, *to, 12, 0));
  EXPECT_FALSE(Texture2D::CopyPart(*from, 0, 0, INT32_MAX, 4, *to, 4, 0));
  EXPECT_FALSE(Texture2D::CopyPart(*from, 0, 0, 4, 4, *New<Texture2D>(8, 8), 0, 0));
}

TEST_F(PictureTest, AtlasesHoldSpritesByName) {
  WritePicture("icons.png");
  Write("Common.atlas", "texture icons\nsprite red 0 1 1 1\nsprite all 0 0 2 2 border 0 1 1 0\n");
  Resources::SetFolder(world.folder.Path());
  auto* atlas = Resources::Load<SpriteAtlas>("Common");
  ASSERT_NE(atlas, nullptr);
  EXPECT_EQ(atlas->Find("green"), nullptr);
  EXPECT_EQ(atlas->Find("red")->OuterCoordinates(), (Vector4{0, 0.5f, 0.5f, 1}));
  EXPECT_EQ(atlas->Find("all")->Border(), (Vector4{0, 1, 1, 0}));
  EXPECT_EQ(FindAsset("Common#red", ClassOf<Sprite>()), atlas->Find("red"));

  const std::vector<Sprite*> copies = atlas->CopyAll();
  ASSERT_EQ(copies.size(), 2u);
  EXPECT_EQ(copies[0]->Name(), "red(Clone)");
  EXPECT_EQ(copies[0]->GetTexture(), Resources::Load<Texture2D>("icons"));
  EXPECT_EQ(Resources::Load<Sprite>("icons")->GetTexture(), copies[0]->GetTexture());
}

TEST_F(PictureTest, MistakesAreNamedByLineAndTheRestIsRead) {
  WritePicture("icons.png");
  Write("bad.png", "no picture");
  Write("Common.atlas",
        "\xEF\xBB\xBF"
        "texture\ticons\r\nsprite red 0 x 1 1\nsprite\tall 0 0 2 2\n");
  Write("Lost.atlas", "texture bad\nsprite all 0 0 2 2\n");
  Write("m.material", "queue many\ntexture _MainTex bad\n\n# a comment\nfloat _A 2\n");
  Write("t.template", "<Node>\n<SpriteRenderer sprite=\"Lost#all\"/></Node>");
  Resources::SetFolder(world.folder.Path());
  EXPECT_EQ(Resources::Load<SpriteAtlas>("Common")->Count(), 1);
  EXPECT_EQ(Resources::Load<Material>("m")->GetFloat("_A"), 2);
  EXPECT_THAT(world.log.Texts(), testing::ElementsAre("Common.atlas:2: \"x\" is not a valid number",
                                                      "m.material:1: \"many\" is not a valid number",
                                                      "m.material:2: bad.png is not a valid image"));
  world.log.Clear();
  EXPECT_NE(Resources::Load("t"), nullptr);
  EXPECT_THAT(world.log.Texts(),
              testing::ElementsAre(
                  "Lost.atlas:1: bad.png is not a valid image",
                  "t.template:2: the Sprite \"Lost#all\" cannot be used: Lost.atlas: the atlas has no texture"));
}

TEST_F(PictureTest, MistakesThatLeaveAnAssetUsableAreNamedToo) {
  WritePicture("icons.png");
  Write("Common.atlas", "texture icons\nsprite a 0 0 2 3\nsprite b 0 0 0 1\nsprite c 0 0 1 1\nsprite c 1 1 1 1\n");
  Write("Shaders/Paint.shader", "float _Amount 1\ntexture _MainTex\npass Default\n");
  Write("m.material", "vector _MainTex_ST 1 1 0 0\nfloat _Amuont 2\nfloat _Amount 3\nshader Paint\n");
  Resources::SetFolder(world.folder.Path());
  EXPECT_EQ(Resources::Load<SpriteAtlas>("Common")->Count(), 4);
  EXPECT_EQ(Resources::Load<Material>("m")->GetFloat("_Amount"), 3);
  EXPECT_THAT(
      world.log.Texts(),
      testing::ElementsAre("Common.atlas:2: the sprite \"a\" reaches beyond its texture",
                           "Common.atlas:3: the sprite \"b\" has no size",
                           "Common.atlas:5: the sprite \"c\" is never used, because an earlier one has its name",
                           "m.material:2: the shader \"Paint\" has no property \"_Amuont\""));
}

TEST_F(PictureTest, SpritesThatTouchShowNothingOfEachOther) {
  WritePicture("icons.png");
  Write("Common.atlas", "texture icons\nsprite left 0 0 1 2 border 0 1 0 1\nsprite right 1 0 1 1\n");
  Resources::SetFolder(world.folder.Path());
  const Sprite* left = Resources::Load<SpriteAtlas>("Common")->Find("left");
  EXPECT_EQ(left->OuterCoordinates(), (Vector4{0.25f, 0.25f, 0.25f, 0.75f}));
  EXPECT_EQ(left->InnerCoordinates(), (Vector4{0.25f, 0.5f, 0.25f, 0.5f}));
}

TEST_F(PictureTest, SpritesOfAnAtlasThatComesLaterWaitForIt) {
  WritePicture("icons.png");
  Write("Late.atlas", "texture icons\nsprite red 0 1 1 1\n");
  Resources::SetFolder(world.folder.Path());
  std::string asked;
  AtlasRequests::Deliver deliver;
  AtlasRequests::SetHandler([&](const std::string& name, const AtlasRequests::Deliver& whom) {
    asked = name;
    deliver = whom;
  });
  auto* sprite = static_cast<Sprite*>(FindAsset("Elsewhere/Late#red", ClassOf<Sprite>()));
  ASSERT_NE(sprite, nullptr);
  EXPECT_EQ(asked, "Late");
  EXPECT_EQ(sprite->GetTexture(), nullptr);
  deliver(nullptr);
  EXPECT_TRUE(world.log.Has(LogType::Warning, "There is no sprite \"Elsewhere/Late#red\""));
  deliver(Resources::Load<SpriteAtlas>("Late"));
  EXPECT_EQ(sprite->GetTexture(), Resources::Load<Texture2D>("icons"));
  AtlasRequests::SetHandler({});
  EXPECT_EQ(FindAsset("Elsewhere/Late#red", ClassOf<Sprite>()), nullptr);
}

TEST_F(PictureTest, RenderersKnowTheirBounds) {
  auto* picture = world.Make("picture")->Add<SpriteRenderer>();
  picture->SetSprite(Sprite::Make(New<Texture2D>(200, 100), {0, 0, 200, 100}, {0, 0.5f}));
  picture->GetNode().SetPosition({10, 0});
  picture->GetNode().SetLocalScale({2, 2, 2});
  EXPECT_EQ(picture->Size(), (Vector2{2, 1}));
  EXPECT_EQ(picture->WorldBounds().Min(), Vector3(10, -1));
  EXPECT_EQ(picture->WorldBounds().Max(), Vector3(14, 1));
  picture->SetDrawMode(SpriteDrawMode::Tiled);
  picture->SetSize({5, 1});
  EXPECT_EQ(picture->WorldBounds().Max(), Vector3(20, 1));

  Node* ball = Mesh::MakeSphereNode();
  ball->SetPosition({0, 3, 0});
  EXPECT_NEAR(ball->Get<MeshRenderer>()->WorldBounds().Max().y, 3.5f, 1e-5);
}

TEST_F(PictureTest, MeshesRefuseWhatDoesNotFit) {
  Mesh* mesh = New<Mesh>();
  mesh->SetVertices(std::vector<Vector3>(70000));
  mesh->SetTriangles({0, 1, 69999});
  EXPECT_EQ(mesh->Triangles()[2], 69999);
  EXPECT_THROW(mesh->SetTriangles({0, 1, 70000}), ArgumentError);
  EXPECT_THROW(mesh->SetColours(std::vector<Colour>(3)), ArgumentError);
  mesh->SetVertices({{0, 0, 0}, {1, 0, 0}, {0, 2, 0}});
  EXPECT_TRUE(mesh->Triangles().empty());
  EXPECT_EQ(mesh->GetBounds().Size(), Vector3(1, 2));
}

TEST_F(PictureTest, GradientsBlendOrStep) {
  Gradient gradient;
  gradient.SetKeys({{Colour::Red, 0}, {Colour::Blue, 1}}, {{0, 0.5f}, {1, 1}});
  EXPECT_EQ(gradient.At(0.25f), Colour(0.75f, 0, 0.25f, 0));
  EXPECT_EQ(gradient.At(0.75f), Colour(0.25f, 0, 0.75f, 0.5f));
  gradient.mode = GradientMode::Stepped;
  EXPECT_EQ(gradient.At(0.25f), Colour(0, 0, 1, 0));
  EXPECT_EQ(gradient.At(0), Colour(1, 0, 0, 0));

  auto* line = world.Make("line")->Add<LineRenderer>();
  line->SetStartColour(Colour::Red);
  line->SetEndColour(Colour::Green);
  EXPECT_EQ(line->StartColour(), Colour::Red);
  EXPECT_EQ(line->GetGradient().At(0.5f), Colour(0.5f, 0.5f, 0, 1));
}

}  // namespace
}  // namespace Engine
