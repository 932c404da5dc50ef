#pragma once

#include <cstdint>

#include "engine/render/RenderPass.h"
#include "engine/scene/Component.h"

// Blurs the picture of every camera towards a centre, while PostProcessingManager::OpenRadialGrab is on.
class RadialBlurFeature final : public Engine::RenderFeature {
 public:
  // When the feature draws, and with what.
  struct FeatureSetting {
    Engine::Ref<Engine::Material> radialBlurMaterial;
    int32_t Event = Engine::RenderPass::kAfterTransparents;

    static void Describe(Engine::TypeInfo<FeatureSetting>& type);
  };

  static void Describe(Engine::TypeInfo<RadialBlurFeature>& type);

  FeatureSetting setting;

  void Create() override;
  void AddPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) override;

 private:
  struct FeaturePass final : Engine::RenderPass {
    Engine::Ref<Engine::Material> material;
    Engine::RenderTarget currentTarget;

    void Execute(Engine::RenderContext& context, const Engine::RenderingData& data) override;
    void CleanUpFrame(Engine::CommandBuffer& buffer) override;
  };
  FeaturePass m_pass;
};

// Lets clips, timelines and scripts drive the radial blur: they write the fields, and each frame applies those that
// have changed. Enabling it resets them, and disabling it ends the blur.
class RadialBlurControl final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RadialBlurControl>& type);

  Engine::Ref<Engine::Material> radialBlurMaterial;  // the feature's
  bool radialBlurEffectOn = false;
  float radialBlurRadius = 0;
  float raidalCenterX = 0.5f, radialCenterY = 0.5f;

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { ApplyDefaults(); }

 private:
  struct Applied {
    bool isOn = false;
    float radius = 0, centreX = 0.5f, centreY = 0.5f;
  };
  void ApplyDefaults();
  void SetMaterialValue(const char* name, float value) const;

  Applied m_applied;
};
