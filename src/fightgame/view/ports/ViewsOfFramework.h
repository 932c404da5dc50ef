#pragma once

#include "framework/runtime/bridge/FightPresentation.h"

namespace MavoGame {

// The framework's way to the camera and the screens. It only forwards.
class ViewsOfFramework final : public FightPresentation {
 public:
  void ShakeCamera(int32_t type) override;
  void AddUIOverlyCameraToCamera(Engine::Camera& camera) override;
  void OnFightGameEnd() override;
  void HideMaskPanel() override;
  void ReplaceAllSameFonts(Engine::Font& font) override;
};

}  // namespace MavoGame
