/*
 * Opens the shader bundle, then the font bundle, each held by a shared object.
 */
#include "assets/bundles/BaseBundleMgr.h"

#include "assets/bundles/CloseBundle.h"
#include "assets/bundles/FontMgr.h"
#include "assets/update/Load.h"
#include "engine/scene/FreshState.h"

void BaseBundleMgr::InitData() {
  ShaderMgr::GetInsance()->LoadAssetBundle();
  FontMgr::GetInsance()->InitData();
}

ShaderMgr* ShaderMgr::GetInsance() {
  struct Instance : ShaderMgr {};
  return &Engine::FreshState<Instance>();
}

void ShaderMgr::LoadAssetBundle() {
  // A repeated call closes the earlier bundle before opening it anew; at first it is null.
  Assets::CloseBundle(shaderBundle, Assets::BundleAssets::Unload);
  shaderBundle = Load(BaseBundleMgr::BaseBundlePkgName, BaseBundleMgr::kShaderBundle, true).assetBundle();
}
