#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/RenderPass.h"

// Which objects are meant: solid ones, or those that let light through.
enum class RenderQueueType : int32_t { Opaque, Transparent };

// Draws chosen objects with a material that distorts what lies behind them. That material finds a copy of the camera's
// picture in the global texture "_RefrationTex" (spelt so).
class CustomRefractionFeature final : public Engine::RenderFeature {
 public:
  // Which objects are drawn.
  struct FilterSettings {
    RenderQueueType renderQueueType = RenderQueueType::Opaque;
    int32_t LayerMask = 0;
    std::vector<std::string> PassNames;  // their shader must have one of these

    static void Describe(Engine::TypeInfo<FilterSettings>& type);
  };

  // When the feature draws, for which cameras, and with what.
  struct MySetting {
    int32_t passEvent = Engine::RenderPass::kBeforeTransparents;
    Engine::Ref<Engine::Material> mymat;  // without it the feature does nothing
    int32_t cameraLayerMask = 0;          // the layers of the cameras that get the pass
    FilterSettings filterSettings;
    std::string RenderFeatherName = "CustomRefraction";

    static void Describe(Engine::TypeInfo<MySetting>& type);
  };

  static void Describe(Engine::TypeInfo<CustomRefractionFeature>& type);

  MySetting setting;

  void Create() override;
  void AddPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) override;

 private:
  struct CustomRenderPass final : Engine::RenderPass {
    std::string name;
    Engine::DrawSettings objects;
    Engine::RenderTarget passSource;
    Engine::Ref<Engine::RenderTexture> refractionRT;

    void SetUpCamera(Engine::CommandBuffer& buffer, const Engine::RenderingData& data) override;
    void Execute(Engine::RenderContext& context, const Engine::RenderingData& data) override;
    void CleanUpCamera(Engine::CommandBuffer& buffer) override;
  };
  CustomRenderPass m_pass;
};
