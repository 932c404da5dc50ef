/*
 * Checks cameras, the pipeline that draws for them and the features that add passes to it. Some
 * tests ask a camera directly, as for points and layers; others call world.Step(), which renders a
 * frame, and then read the commands kept by RenderRecord or what their listeners heard.
 * BlurFeature and BlurPass are put into a pipeline by UseBlur, while Watcher sits beside a camera
 * and works on its finished picture.
 */
#include "engine/render/Camera.h"

#include <fstream>

#include "engine/device/Screen.h"
#include "engine/render/Drawing.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Shader.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Takes a blurred picture of a quarter of the size.
class BlurPass final : public RenderPass {
 public:
  Ref<Material> material;
  Ref<RenderTexture> working, result;

  // The division is on whole numbers: 1080 by 1920 gives 270 by 480. Allocate keeps a texture that
  // already fits, so result stays the same object from frame to frame.
  void SetUpCamera(CommandBuffer&, const RenderingData& data) override {
    const RenderTextureSize size{data.targetSize.width / 4, data.targetSize.height / 4};
    RenderTexture::Allocate(working, size, "working");
    RenderTexture::Allocate(result, size, "result");
  }
  void Execute(RenderContext& context, const RenderingData&) override {
    CommandBuffer buffer("Blur");
    buffer.BeginScope("Blur");
    buffer.Copy({}, working, material);
    // The place between the copies counts: commands keep their order, and the second copy runs
    // with this value set.
    buffer.SetGlobalFloat("_offset", 0.1f);
    buffer.Copy(working, result, material);
    buffer.SetGlobalTexture("_GrabPassTexture", result);
    buffer.EndScope("Blur");
    context.Execute(buffer);
  }
  // Working is needed only within one camera; result lives on, since _GrabPassTexture still refers
  // to it after the frame.
  void CleanUpCamera(CommandBuffer&) override { DestroyNow(working); }
  void CleanUpFrame(CommandBuffer&) override { ++frames; }
  int frames = 0;
};

class BlurFeature final : public RenderFeature {
 public:
  static void Describe(TypeInfo<BlurFeature>& type) {
    type.Named("BlurFeature").Base<RenderFeature>().Field<&BlurFeature::material>("material");
  }
  Ref<Material> material;
  // Queued as this same object each frame, so its textures and its count outlast the frame.
  BlurPass pass;
  int creations = 0;
  // Runs once, not once a frame, so material must be set before the pipeline is used; a later
  // change would not reach the pass.
  void Create() override {
    ++creations;
    pass.material = material;
  }
  void AddPasses(PassQueue& queue, const RenderingData&) override { queue.Enqueue(pass); }
};

class Watcher final : public Component, public CameraListener, public PictureEffect {
 public:
  static void Describe(TypeInfo<Watcher>& type) { type.Base<Component>(); }
  Ref<Material> material;
  int rendered = 0;
  void OnCameraRendered(Camera&) override { ++rendered; }
  void OnPicture(RenderTexture& source, RenderTexture* target) override { Drawing::Copy(&source, target, material); }
};

class CameraTest : public RenderTest {
 protected:
  Camera* MakeCamera(float depth = 0, std::string_view name = "camera") {
    auto* camera = world.Make(name)->Add<Camera>();
    camera->depth = depth;
    return camera;
  }
  // Built from the inside out, and made current last, when the material is in place for Create.
  static BlurFeature* UseBlur() {
    auto* feature = New<BlurFeature>();
    feature->SetName("blur");
    feature->material = Material::Default();
    auto* renderer = New<PipelineRenderer>();
    renderer->features = {feature};
    auto* pipeline = New<PipelineSettings>();
    pipeline->renderers = {renderer};
    RenderPipeline::SetCurrent(pipeline);
    return feature;
  }
};

// Takes a point to the screen and back for wide, tall and orthographic views. The last case draws
// into a part of the screen: of 1280 by 720 it gets 640 by 360 pixels, starting at 640, 180.
TEST_F(CameraTest, PointsAgreeWithTheMatricesAtEveryAspect) {
  const struct {
    int32_t width, height;
    bool isOrthographic;
    Rectangle part;
  } cases[] = {{1280, 720, false, {0, 0, 1, 1}},
               {1080, 1920, false, {0, 0, 1, 1}},
               {1024, 768, true, {0, 0, 1, 1}},
               {1280, 720, true, {0.5f, 0.25f, 0.5f, 0.5f}}};
  for (const auto& [width, height, isOrthographic, part] : cases) {
    Screen::current.width = width;
    Screen::current.height = height;
    Camera* camera = MakeCamera();
    camera->isOrthographic = isOrthographic;
    camera->rectangle = part;
    camera->GetNode().SetPosition({1, 2, -3});
    camera->GetNode().SetEuler({10, 30, 5});
    const Vector3 world(2, 3, 9);
    const Vector3 screen = camera->WorldToScreen(world);
    // The depth of a screen point is measured along the view, not straight from the camera to the
    // point.
    EXPECT_NEAR(screen.z, Vector3::Dot(world - camera->GetNode().Position(), camera->GetNode().Forward()), 1e-4);
    EXPECT_LT((camera->ScreenToWorld(screen) - world).Length(), 1e-3);

    const Vector3 projected = (camera->Projection() * camera->WorldToCamera()).Point(world);
    const Vector3 viewport = camera->WorldToViewport(world);
    // The projection goes from -1 to 1 where the viewport goes from 0 to 1, so 0.75 there is 0.5
    // here.
    EXPECT_NEAR(projected.x, viewport.x * 2 - 1, 1e-4);
    EXPECT_NEAR(projected.y, viewport.y * 2 - 1, 1e-4);
    EXPECT_LT(std::abs(projected.z), 1);

    const Ray ray = camera->ScreenRay(screen);
    // The cross product vanishes when the point lies on the ray, so the ray through its pixel must
    // meet it again.
    const Vector3 across = Vector3::Cross(ray.direction, world - ray.origin);
    EXPECT_LT(across.Length(), 1e-3);
  }
}

TEST_F(CameraTest, ShowsTheMiddleOfTheScreenStraightAhead) {
  Camera* camera = MakeCamera();
  // At 90 degrees half the height equals the distance: at 5 the upper edge, pixel 720, is y 5. At
  // 9 half the width is 9 * 1280 / 720 = 16.
  camera->fieldOfView = 90;
  EXPECT_EQ(camera->WorldToScreen({0, 0, 5}), Vector3(640, 360, 5));
  EXPECT_EQ(camera->WorldToScreen({0, 5, 5}), Vector3(640, 720, 5));
  EXPECT_EQ(camera->ScreenToWorld({1280, 360, 9}), Vector3(16, 0, 9));
  // The plane of the camera itself, and a near plane behind it.
  EXPECT_EQ(camera->WorldToScreen({0, 0, 0}), Vector3(640, 360, 0));
  camera->isOrthographic = true;
  camera->orthographicSize = 1;
  camera->nearPlane = -1.5f;
  // Rays start on the near plane, here 1.5 behind the camera, and the upper edge lies at y 1, the
  // size itself.
  EXPECT_EQ(camera->ScreenRay({640, 720}).origin, Vector3(0, 1, -1.5f));
}

// The list goes by rising depth, -1 before 5, not by the order of making. Main needs the tag and
// an enabled camera, and ForLayer looks for the bit in the mask.
TEST_F(CameraTest, AreFoundByDepthAndLayer) {
  EXPECT_EQ(Camera::Main(), nullptr);
  Camera *back = MakeCamera(5), *front = MakeCamera(-1);
  back->cullingMask = 1 << 5;
  front->cullingMask = 1;
  front->GetNode().SetTag("MainCamera");
  EXPECT_EQ(Camera::All(), (std::vector<Camera*>{front, back}));
  EXPECT_EQ(Camera::Main(), front);
  EXPECT_EQ(Camera::ForLayer(5), back);
  EXPECT_EQ(Camera::ForLayer(7), nullptr);
  front->SetEnabled(false);
  EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(CameraTest, ABlurredPictureTakesTwoCopies) {
  Screen::current.width = 1080;
  Screen::current.height = 1920;
  MakeCamera();
  BlurFeature* feature = UseBlur();
  RenderRecord::Begin();
  world.Step();

  std::vector<std::string> record;
  for (const RenderRecord::Entry& entry : RenderRecord::Entries()) {
    const RenderCommand& command = entry.command;
    const std::string size = std::to_string(command.size.width) + "x" + std::to_string(command.size.height);
    if (command.kind == RenderCommand::Kind::Copy) record.push_back(command.material->Name() + " " + size);
    if (command.kind == RenderCommand::Kind::SetGlobalFloat) record.push_back(command.Name());
    if (command.kind == RenderCommand::Kind::SetGlobalTexture) record.push_back(command.Name());
  }
  EXPECT_EQ(record, (std::vector<std::string>{"default 270x480", "_offset", "default 270x480", "_GrabPassTexture"}));
  EXPECT_EQ(ShaderGlobals::Values().GetFloat("_offset"), 0.1f);
  EXPECT_EQ(ShaderGlobals::Values().GetTexture("_GrabPassTexture"), feature->pass.result.Get());
  EXPECT_EQ(feature->pass.working, nullptr);

  const Ref<RenderTexture> kept = feature->pass.result;
  // The size is the same, so there is neither a new result nor a second Create, but the pass still
  // cleans up each frame.
  world.Step();
  EXPECT_EQ(feature->pass.result, kept);
  EXPECT_EQ(feature->creations, 1);
  EXPECT_EQ(feature->pass.frames, 2);
}

// The listener renders the overlay itself, and if that called the listener again it would go on
// without end. The inner picture adds no line, and ui is heard of only in its own turn.
TEST_F(CameraTest, OneThatIsRenderedWithinAnotherTellsNobody) {
  MakeCamera(0, "scene");
  Camera* overlay = MakeCamera(1, "ui");
  std::vector<std::string> heard;
  Camera::BeginRendering().Add([&](Camera* camera) {
    heard.push_back(camera->GetNode().Name());
    overlay->Render();
  });
  Camera::FinishedRendering().Add([&](Camera* camera) { heard.push_back(camera->GetNode().Name() + " done"); });
  world.Step();
  EXPECT_EQ(heard, (std::vector<std::string>{"scene", "scene done", "ui", "ui done"}));
}

// Overlays are drawn right after their base in the order of its list: 9 comes before -9, so their
// depth does not count. Loose is in no list and is not drawn.
TEST_F(CameraTest, OverlaysFollowTheirBase) {
  Camera *base = MakeCamera(0, "base"), *other = MakeCamera(1, "other");
  Camera *first = MakeCamera(9, "first"), *second = MakeCamera(-9, "second"), *loose = MakeCamera(3, "loose");
  for (Camera* overlay : {first, second, loose}) overlay->renderType = CameraRenderType::Overlay;
  base->overlays = {first, second};
  std::vector<Camera*> drawn;
  Camera::BeginRendering().Add([&](Camera* camera) { drawn.push_back(camera); });
  world.Step();
  EXPECT_EQ(drawn, (std::vector<Camera*>{base, first, second, other}));
}

// The overlay gets no target of its own here; it answers with that of its base, and its aspect
// follows: 64 / 32 = 2.
TEST_F(CameraTest, OverlaysAreDrawnIntoTheTargetOfTheirBase) {
  Camera *base = MakeCamera(), *overlay = MakeCamera();
  overlay->renderType = CameraRenderType::Overlay;
  base->overlays = {overlay};
  EXPECT_EQ(overlay->Target(), nullptr);
  base->SetTarget(New<RenderTexture>(RenderTextureSize{64, 32, 16}));
  EXPECT_EQ(overlay->Target(), base->Target());
  EXPECT_EQ(overlay->Aspect(), 2);
}

// Visibility is settled by rendering, so each question moves the box and runs a frame first. With
// a camera the box must be in view, switched on and on a layer that the camera draws.
TEST_F(CameraTest, ARendererIsVisibleWhenACameraHadItInItsViewInTheLastFrame) {
  auto* renderer = world.Make("box")->Add<MeshRenderer>();
  const auto isVisibleAt = [&](Vector3 position) {
    renderer->GetNode().SetPosition(position);
    world.Step();
    return renderer->IsVisible();
  };
  EXPECT_TRUE(isVisibleAt({0, 0, -10}));  // there is no camera
  Camera* camera = MakeCamera();
  EXPECT_TRUE(isVisibleAt({0, 0, 10}));
  EXPECT_FALSE(isVisibleAt({0, 0, -10}));
  EXPECT_TRUE(isVisibleAt({0, 0, 10}));
  renderer->SetVisible(false);
  EXPECT_FALSE(isVisibleAt({0, 0, 10}));
  renderer->SetVisible(true);
  EXPECT_TRUE(isVisibleAt({0, 0, 10}));
  camera->cullingMask = 0;
  EXPECT_FALSE(isVisibleAt({0, 0, 10}));
}

// The copy of the effect must end in the camera's own target, and the temporary textures must be
// given back by the end of the frame.
TEST_F(CameraTest, ComponentsBesideItChangeThePicture) {
  Camera* camera = MakeCamera();
  auto* watcher = camera->GetNode().Add<Watcher>();
  watcher->material = Material::Default();
  camera->SetTarget(New<RenderTexture>(RenderTextureSize{64, 32, 16}));
  EXPECT_EQ(camera->Aspect(), 2);
  RenderRecord::Begin();
  world.Step();
  const auto copies = RenderRecord::Of(RenderCommand::Kind::Copy);
  ASSERT_EQ(copies.size(), 1u);
  EXPECT_EQ(copies[0].target.texture, camera->Target());
  EXPECT_EQ(copies[0].material, Material::Default());
  EXPECT_EQ(watcher->rendered, 1);
  EXPECT_EQ(RenderTexture::TemporaryCount(), 0);
}

// The first tag leaves near and far, as picture has another shader and hidden is switched off. The
// default order is nearest first, and Transparent turns it round. The transparent queues hold
// neither of the two, only picture, which shows under its own tag.
TEST_F(CameraTest, DrawsWhatTheFilterLetsThrough) {
  Camera* camera = MakeCamera();
  const auto make = [&](std::string_view name, std::string_view shader, float z) {
    auto* renderer = world.Make(name)->Add<MeshRenderer>();
    renderer->GetNode().SetPosition({0, 0, z});
    renderer->SetSharedMaterial(New<Material>(Shader::Find(shader)));
    return renderer;
  };
  Renderer *far = make("far", "NewP/Character_ShowSpec", 20), *near = make("near", "NewP/Character_ShowSpec", 10);
  make("picture", "Sprites-Default", 5);
  make("hidden", "NewP/Character_ShowSpec", 5)->SetVisible(false);

  const RenderingData data{*camera, {}};
  const RenderContext context(data);
  DrawSettings settings;
  const auto find = [&] {
    std::vector<Drawable*> found;
    for (const ShownList::Thing& thing : context.Find(settings)) found.push_back(thing.drawable);
    return found;
  };
  settings.shaderTags = {"ShadowPlanr"};
  EXPECT_EQ(find(), (std::vector<Drawable*>{near, far}));
  settings.order = DrawOrder::Transparent;
  EXPECT_EQ(find(), (std::vector<Drawable*>{far, near}));
  settings.queues = RenderQueueRange::Transparent();
  EXPECT_TRUE(find().empty());
  settings.shaderTags = {"UniversalForward"};
  EXPECT_EQ(find().size(), 1u);
}

// The class must be registered before loading, as the file names it by its element. UnknownFeature
// is skipped without spoiling the rest, so one feature remains.
TEST_F(CameraTest, PipelinesAreFilesThatNameTheirFeatures) {
  ClassRegistry::Instance().Add<BlurFeature>();
  std::ofstream(world.folder / "Main.pipeline") << R"(<PipelineSettings maximumSize="640" limitsSize="true">
  <PipelineRenderer>
    <BlurFeature name="blur" material="Grey" isActive="false" />
    <UnknownFeature />
  </PipelineRenderer>
</PipelineSettings>)";
  std::ofstream(world.folder / "Grey.material") << "float _Grey 1\n";
  Resources::SetFolder(world.folder.Path());
  auto* pipeline = dynamic_cast<PipelineSettings*>(Resources::Load<RenderPipeline>("Main"));
  ASSERT_NE(pipeline, nullptr);
  EXPECT_EQ(pipeline->CurrentWidth(), 640);
  ASSERT_EQ(pipeline->renderers.size(), 1u);
  EXPECT_EQ(pipeline->renderers[0]->features.size(), 1u);
  const Ref<RenderFeature> blur = pipeline->renderers[0]->Find("blur");
  ASSERT_NE(blur, nullptr);
  EXPECT_FALSE(blur->isActive);
  EXPECT_EQ(static_cast<BlurFeature*>(blur.Get())->material->GetFloat("_Grey"), 1);
  // The features go with their pipeline, which the Ref shows by turning null.
  DestroyNow(pipeline);
  EXPECT_EQ(blur, nullptr);
}

// Plain drawing is not in the record, so it is empty until RenderXray is active. Then it has one
// entry, with the character alone; the wall has a renderer too but is not picked.
TEST_F(CameraTest, TheGamesPipelineShowsCharactersBehindWalls) {
  auto* pipeline = Resources::Load<RenderPipeline>("Main");
  ASSERT_NE(pipeline, nullptr);
  RenderPipeline::SetCurrent(pipeline);
  Camera* camera = MakeCamera();
  camera->GetNode().SetPosition({0, 0, -10});
  auto* character = world.Make("character")->Add<MeshRenderer>();
  character->SetSharedMaterial(New<Material>(Shader::Find("NewP/Character_ShowSpec")));
  world.Make("wall")->Add<MeshRenderer>();
  RenderRecord::Begin();
  world.Step();
  EXPECT_TRUE(RenderRecord::Entries().empty()) << "until it is switched on";
  pipeline->RendererOf(*camera)->Find("RenderXray")->isActive = true;
  world.Step();
  ASSERT_EQ(RenderRecord::Entries().size(), 1u);
  const RenderRecord::Entry& entry = RenderRecord::Entries()[0];
  EXPECT_EQ(entry.command.material->Name(), "Xray");
  EXPECT_EQ(entry.drawn, (std::vector<Ref<Drawable>>{character}));
}

// The cap works only with limitsSize, and 0 means none. The height keeps the ratio: 640 of 1280
// makes 360 of 720.
TEST_F(CameraTest, ThePipelineCapsTheSize) {
  PipelineSettings* pipeline = New<PipelineSettings>();
  pipeline->maximumSize = 640;
  EXPECT_EQ(pipeline->CurrentWidth(), 1280);
  pipeline->limitsSize = true;
  EXPECT_EQ(pipeline->CurrentWidth(), 640);
  EXPECT_EQ(pipeline->CurrentHeight(), 360);
  pipeline->maximumSize = 0;
  EXPECT_EQ(pipeline->CurrentWidth(), 1280);

  // Each side has a cap of its own, and the narrower one counts.
  pipeline->maximumWidth = 960;
  // The width of 960 gives 720 * 960 / 1280 = 540. A height of 360 then allows a width of only
  // 640, which wins over 960.
  EXPECT_EQ(pipeline->CurrentHeight(), 540);
  pipeline->maximumHeight = 360;
  EXPECT_EQ(pipeline->CurrentWidth(), 640);
  EXPECT_EQ(pipeline->CurrentHeight(), 360);
}

}  // namespace
}  // namespace Engine
