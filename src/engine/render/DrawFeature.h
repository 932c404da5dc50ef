#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/RenderPass.h"

namespace Engine {

// Draws some of what a camera sees once more, with another material: characters behind walls, for instance.
class DrawFeature final : public RenderFeature {
 public:
  static void Describe(TypeInfo<DrawFeature>& type);

  Ref<Material> material;  // nothing is drawn without one
  int32_t layerMask = -1;
  std::vector<std::string> shaderTags = {"SRPDefaultUnlit", "UniversalForward"};
  int32_t event = RenderPass::kAfterTransparents;

  void AddPasses(PassQueue& queue, const RenderingData& data) override;

 private:
  struct Pass final : RenderPass {
    DrawSettings settings;
    void Execute(RenderContext& context, const RenderingData&) override { context.Draw(settings); }
  };
  Pass m_pass;
};

}  // namespace Engine
