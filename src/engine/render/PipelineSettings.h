#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/RenderPass.h"

namespace Engine {

// How carefully the main light is computed. The desktop only stores it.
enum class MainLightMode : int32_t { Disabled, PerVertex, PerPixel };

// How cameras are drawn. There may be none, or one of another kind than PipelineSettings. A file says it like this,
// with the classes of the renderers' features and their fields:
//
//   <PipelineSettings maximumSize="1280" limitsSize="true">
//     <PipelineRenderer>
//       <DrawFeature name="xray" material="Materials/Xray" />
//     </PipelineRenderer>
//   </PipelineSettings>
class RenderPipeline : public Asset {
 public:
  static void Describe(TypeInfo<RenderPipeline>& type);
  static RenderPipeline* Current();
  static void SetCurrent(RenderPipeline* pipeline);

  static Asset* Load(AssetFile file);

  // The size at which the cameras render the screen; their picture is scaled up.
  static RenderTextureSize ScreenSize();
  virtual RenderTextureSize CurrentSize() const;
  // The part of its target that a camera draws: its PixelRectangle(), smaller where the screen is.
  static Rectangle RenderedPixels(const Camera& camera);

  virtual PipelineRenderer* RendererOf(const Camera& /*camera*/) const { return nullptr; }
  // Adds a renderer read from the file, in its order. The pipeline takes ownership.
  virtual void TakeRenderer(PipelineRenderer* renderer);
};

// The standard pipeline, which the game's settings use.
class PipelineSettings final : public RenderPipeline {
 public:
  static void Describe(TypeInfo<PipelineSettings>& type);

  bool limitsSize = false;
  int32_t maximumSize = 0;  // of the longer side in pixels; 0 is no cap
  // The caps of each side in pixels; 0 is none. The aspect ratio is kept.
  int32_t maximumWidth = 0, maximumHeight = 0;
  int32_t CurrentWidth() const { return CurrentSize().width; }
  int32_t CurrentHeight() const { return CurrentSize().height; }
  RenderTextureSize CurrentSize() const override;

  // What was drawn before the transparent things can be read. The desktop only stores it.
  bool hasOpaqueTexture = false;
  MainLightMode mainLightMode = MainLightMode::PerPixel;
  std::vector<Ref<PipelineRenderer>> renderers;

  PipelineRenderer* RendererOf(const Camera& camera) const override;
  void TakeRenderer(PipelineRenderer* renderer) override { renderers.emplace_back(renderer); }

 private:
  void AtDestruction() override;
};

}  // namespace Engine
