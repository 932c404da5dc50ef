/*
 * Blurs textures in two ways: by repeating the CPU filter with an upload after each pass, or by
 * drawing back and forth between temporary targets with the blur material. The one tool lives
 * under a root node that the first GetInstance makes as it asks for the template; MakeBlurTool
 * fills in the instance when the template arrives. SmoothRepeatedly is static and works without
 * the tool.
 */
#include "worldmap/masks/OutBlurTex.h"

#include <string>
#include <utility>

#include "assets/resources/ResMgr.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/Log.h"
#include "engine/render/Drawing.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Shader.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "worldmap/masks/GenerateSDF.h"

namespace {

struct BlurToolState {
  Engine::Ref<Engine::Node> Root;
  Engine::Ref<OutBlurTex> instance;
};

BlurToolState& BlurTool() {
  return Engine::FreshState<BlurToolState>();
}

// A missing asset or one of another type leaves the instance null.
void MakeBlurTool(Engine::Asset* asset) {
  const auto* tool = dynamic_cast<Engine::Template*>(asset);
  if (tool) BlurTool().instance = Engine::Instantiate(*tool, BlurTool().Root)->Get<OutBlurTex>();
}

std::string BlurShaderName(const Engine::Material& material) {
  return material.GetShader() ? material.GetShader()->Name() : "";
}

// Holds a temporary target and gives it back when the scope ends, even by an exception. It must
// not be copied, as each copy would release the same target.
struct BlurTarget {
  explicit BlurTarget(const Engine::Texture& like)
      : texture(Engine::RenderTexture::TakeTemporary(
            {.width = like.Width(), .height = like.Height(), .format = Engine::TextureFormat::RgbaFloat})) {}
  ~BlurTarget() { Engine::RenderTexture::ReleaseTemporary(texture); }

  Engine::RenderTexture* texture;
};

}  // namespace

OutBlurTex* OutBlurTex::GetInstance() {
  BlurToolState& tool = BlurTool();
  // The root, not the instance, marks that loading has begun, so calls made meanwhile or after a
  // failed load don't ask again until UnInit.
  if (!tool.Root) {
    tool.Root = Engine::Node::Make("OutBlurTool");
    ResMgr::LoadObject("UI/Prefab/Kawase_Blur_Tools", {tool.Root.Get(), &MakeBlurTool});
  }
  return tool.instance;
}

void OutBlurTex::UnInit() {
  // The state is emptied before the root is destroyed, so the next GetInstance starts a new load.
  Engine::DestroyNow(std::exchange(BlurTool(), {}).Root);
}

void OutBlurTex::OnDestroyed() {
  Engine::DestroyNow(m_output);
}

void OutBlurTex::SmoothRepeatedly(Texture2D& source, Texture2D& destination, float radius, int32_t passes) {
  GenerateSDF::GenerateSDFTex2(source, destination, radius);
  destination.Upload();
  for (int32_t pass = 1; pass < passes; ++pass) {
    GenerateSDF::GenerateSDFTex2(destination, destination, radius);
    destination.wrap = Engine::TextureWrap::Clamp;
    destination.Upload();
  }
  // The count is compared with 1 as well, since a count of 0 still ran one pass. After 2 passes
  // the image is upright again; after 3, a fourth transposition has to follow.
  if (passes > 1 && passes % 2 == 0) return;
  // Each pass has transposed the image, and one of radius 0 does nothing else.
  GenerateSDF::GenerateSDFTex2(destination, destination, 0);
  destination.Upload();
}

void OutBlurTex::GenerateSDFTex2(Texture2D& source, Texture2D& destination, float radius, int32_t iterations) {
  SmoothRepeatedly(source, destination, radius == -1 ? BlurRadius : radius, iterations == -1 ? Iteration : iterations);
}

void OutBlurTex::GenerateSDFTex(Texture2D& source, Texture2D& destination, float radius, int32_t iterations) {
  using Engine::Drawing;
  using Engine::Log;
  if (source.Width() != destination.Width() || source.Height() != destination.Height()) {
    throw Engine::ArgumentError("The source and the destination of a blur must be of one size.");
  }
  if (radius == -1) radius = BlurRadius;
  if (iterations == -1) iterations = Iteration;
  const BlurTarget first(source), second(source), third(source);

  mat->SetFloat("_BlurRadius", radius);
  Log::Error("[OutBlurTex]mat1的shader名字为:" + BlurShaderName(*mat) + "  radiusValue:" + Engine::ToText(radius));
  Drawing::Copy(&source, first.texture, unlitMat);
  Log::Error("[OutBlurTex] unlitMat Shader为:" + BlurShaderName(*unlitMat));
  Drawing::Copy(first.texture, second.texture);
  Log::Error("[OutBlurTex] interation为:" + Engine::ToText(iterations));
  // Each round ends in second: pass 0 draws into third and pass 1 draws back, so no draw reads its
  // own target. With 0 iterations the picture stays unblurred.
  for (int32_t i = 0; i < iterations; ++i) {
    Drawing::Copy(second.texture, third.texture, mat, 0);
    Drawing::Copy(third.texture, second.texture, mat, 1);
  }
  Drawing::Copy(second.texture, first.texture);
  if (Drawing::Read(*first.texture, destination)) destination.Upload();
}

void OutBlurTex::OutTex() {
  GenerateSDFTex(*srcTex, ShowNewOutput());
}

void OutBlurTex::OutTex2() {
  constexpr float kRadius = 0.3f;
  // By default 1 + 2 = 3 passes. Unlike OutTex, this needs a square srcTex.
  SmoothRepeatedly(*srcTex, ShowNewOutput(), kRadius, 1 + Iteration2);
}

Engine::Texture2D& OutBlurTex::ShowNewOutput() {
  auto* output = Engine::New<Texture2D>(srcTex->Width(), srcTex->Height(), Engine::TextureFormat::RgbaFloat);
  Engine::Destroy(std::exchange(m_output, output));  // not at once: it may be the source
  const auto* renderer = GetNode().Get<Engine::MeshRenderer>();
  // The material is shared, so other renderers that use it show the output too.
  if (renderer && renderer->SharedMaterial()) renderer->SharedMaterial()->SetMainTexture(output);
  return *output;
}
