#pragma once

#include <cstdint>

#include "engine/values/PluggedIn.h"

namespace Engine {
class Camera;
class Font;
}  // namespace Engine

namespace MavoGame {

// What the framework asks of the fight game's camera and screens.
class FightPresentation : public Engine::PluggedIn<FightPresentation> {
 public:
  virtual ~FightPresentation() = default;

  virtual void ShakeCamera(int32_t /*type*/) {}
  virtual void AddUIOverlyCameraToCamera(Engine::Camera&) {}
  virtual void OnFightGameEnd() {}
  virtual void HideMaskPanel() {}  // the logic module eLM_PanelMask
  virtual void ReplaceAllSameFonts(Engine::Font&) {}
};

}  // namespace MavoGame
