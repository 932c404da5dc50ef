#pragma once

#include "ui/root/RootAssetsUi.h"

// All that the loaders ask of the UI: the root's share and that of the widgets.
class WidgetsOfAssets final : public RootAssetsUi {
 public:
  void MakeView(Engine::Node& view) override;
  void AdaptEffect(Engine::Node& effect) override;

  bool IsUiAtlas(std::string_view name) override;
  std::string LoadingAtlasPath() override;
  void AddLoadingAtlas(Engine::SpriteAtlas& atlas) override;

  void AdjustToMaxSize(Engine::Node& icon, float maxSize) override;
  void SetObjAdaptTexture(Engine::Node& icon, float scale) override;
  void MakePixelPerfect(Engine::Node& icon) override;
};
