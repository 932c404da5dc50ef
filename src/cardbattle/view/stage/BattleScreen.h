#pragma once

#include <optional>

#include "cardbattle/view/effects/HeldEffect.h"
#include "engine/scene/Routine.h"
#include "ui/widgets/older/MVItemPool.h"

class RPGBattleCharacter;

namespace Engine {
class Camera;
}

namespace CardView {

// The scripts' battle screen as the battle uses it: the heroes' avatars, the pool of the units' bars, and what it is
// told about waves.
class BattleScreen {
 public:
  void Open(Node& screen, const LogicBattleManager& battle);
  void Release();

  bool IsOpen() const { return m_isOpen; }
  Engine::Camera* MainViewCamera() const;
  MVItemPool* StatusBarPool() { return m_barPool ? &*m_barPool : nullptr; }
  void InitCharacterBar(RPGBattleCharacter& view);  // once for each view

  // Both wait for the wave's configured time.
  static Engine::Routine ShowCurWaveInfo(int32_t wave, int32_t waves);
  Engine::Routine ShowWaveBanner(int32_t wave);

  Ref<Node> foreignLandMasterBossHpBar;  // without one such a boss keeps its ordinary bar

 private:
  void ShowAvatars(const CharacterList& heroes);

  bool m_isOpen = false;
  Ref<Node> m_screen;
  Ref<Engine::Camera> m_camera;
  std::optional<MVItemPool> m_barPool;
  HeldEffect m_banner;
};

}  // namespace CardView
