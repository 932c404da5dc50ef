#pragma once

#include "assets/AssetsUi.h"

// The UI root's share of what the loaders ask of the UI. The widgets derive from it and add theirs.
class RootAssetsUi : public AssetsUi {
 public:
  void UpdateClip(Engine::Node& node) override;
  void UpdateKitClip(Engine::Node& node) override;
  void LayerChanged(Engine::Node& node, int32_t layer) override;
  std::string WindowName(Engine::Node& node) override;
};
