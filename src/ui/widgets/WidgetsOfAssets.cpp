/*
 * Answers the loaders by passing each request on to the widget layer: components for views and
 * effects, the atlas table in MVUISettings, the list in MVUITextureIndex and the sizing helpers in
 * UiUtil. The class adds no fields, so what changes lives in the nodes and in those shared places.
 */
#include "ui/widgets/WidgetsOfAssets.h"

#include "engine/render/Sprite.h"
#include "ui/root/MVUISettings.h"
#include "ui/widgets/older/UiUtil.h"
#include "ui/widgets/pictures/MVUITextureIndex.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"
#include "ui/widgets/windows/MVUIWindow.h"
#include "ui/widgets/windows/ViewBase.h"

void WidgetsOfAssets::MakeView(Engine::Node& view) {
  // GetOrAdd lets a view that already has its window or ViewBaseLua keep it.
  view.GetOrAdd<MVUIWindow>();
  view.SetSiblingIndex(-1);
  view.GetOrAdd<ViewBaseLua>();
}

void WidgetsOfAssets::AdaptEffect(Engine::Node& effect) {
  MVUILayerAdapter::AdaptEffect(&effect);
}

bool WidgetsOfAssets::IsUiAtlas(std::string_view name) {
  return MVUISettings::AtlasNameAndDir.Contains(name);
}

std::string WidgetsOfAssets::LoadingAtlasPath() {
  return MVUISettings::AtlasNameAndDir.At("Loading");
}

void WidgetsOfAssets::AddLoadingAtlas(Engine::SpriteAtlas& atlas) {
  MVUITextureIndex::atlasList().emplace_back(&atlas);
}

void WidgetsOfAssets::AdjustToMaxSize(Engine::Node& icon, float maxSize) {
  UiUtil::AdjustToMaxSize(&icon, maxSize);
}

void WidgetsOfAssets::SetObjAdaptTexture(Engine::Node& icon, float scale) {
  UiUtil::SetObjAdaptTexture(&icon, scale);
}

void WidgetsOfAssets::MakePixelPerfect(Engine::Node& icon) {
  UiUtil::MakePixelPerfect(&icon);
}
