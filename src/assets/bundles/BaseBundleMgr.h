#pragma once

#include "engine/content/Bundle.h"

// The two bundles that all others rely on: the shaders and the fonts.
class BaseBundleMgr {
 public:
  static constexpr const char* BaseBundlePkgName = "basebundle";
  static constexpr const char* kFontBundle = "basebundle_font.assetbundle";
  static constexpr const char* kShaderBundle = "basebundle_shader.assetbundle";

  // Once the content is up to date. After a reload it loads both afresh.
  static void InitData();
};

// Keeps the shader bundle open, so that the materials of other bundles find their shaders.
class ShaderMgr {
 public:
  static ShaderMgr* GetInsance();

  void InitData() { LoadAssetBundle(); }
  void LoadAssetBundle();

 private:
  Engine::Ref<Engine::Bundle> shaderBundle;
};
