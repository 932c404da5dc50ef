#pragma once

#include <cstdint>

#include "engine/render/RenderPass.h"

// When the feature draws, and how strongly it blurs.
struct KawaseGrabPassSetting {
  Engine::Ref<Engine::Material> blurMaterial;  // reads the global value "_offset", in texels
  int32_t Event = Engine::RenderPass::kAfterTransparents;
  int32_t blurPasses = 1;
  float blueoffset = 0.1f;

  static void Describe(Engine::TypeInfo<KawaseGrabPassSetting>& type);
};

// Blurs the camera's picture by copying it between two small textures, with samples that lie further apart each time.
class KawaseGrabPass final : public Engine::RenderPass {
 public:
  static constexpr const char* m_GrabPassName = "_GrabPassTexture";

  void Configure(const KawaseGrabPassSetting& setting);
  void SetUp(const Engine::RenderTarget& cameraColorTarget) { m_source = cameraColorTarget; }
  void ReleaseTextures();

  void SetUpCamera(Engine::CommandBuffer& buffer, const Engine::RenderingData& data) override;
  void Execute(Engine::RenderContext& context, const Engine::RenderingData& data) override;
  void CleanUpCamera(Engine::CommandBuffer& buffer) override;

 private:
  KawaseGrabPassSetting m_setting;
  Engine::RenderTarget m_source;
  Engine::Ref<Engine::RenderTexture> m_TmpRT1, m_TmpRT2;
  Engine::Ref<Engine::RenderTexture> m_FinalRT;  // kept, because windows go on showing it
};

// The backdrop of windows. For each PostProcessingManager::StartGrabKawasePic it takes one blurred snapshot, of the
// first of the named cameras that renders, and publishes it as the global texture "_GrabPassTexture".
class KawaseGrabPassFeature final : public Engine::RenderFeature {
 public:
  static void Describe(Engine::TypeInfo<KawaseGrabPassFeature>& type);

  KawaseGrabPassSetting m_Setting;

  void Create() override { m_pass.Configure(m_Setting); }
  void SetUpPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) override;
  void AddPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) override;

 private:
  void AtDestruction() override { m_pass.ReleaseTextures(); }

  KawaseGrabPass m_pass;
};
