#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <utility>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/scene/Ref.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Image;
class Node;
class Slider;
class Text;
class Value;
}  // namespace Engine

namespace MavoGame {

class UIBase;

// The boss's HP bar of UIPanelRotateTip, with portrait and cast bar. It slides in from the top. A second bar behind it
// shows the HP of some frames ago, which a ring of fractions remembers.
class BossBar {
 public:
  bool OnBossCreate(int32_t monsterId);  // false, and ignored, when it lacks a boss row or a monster row
  // Slides in the bar with the boss's HP; nothing before there is a boss.
  void ShowBossHP();
  // Slides the bar with the boss's HP out.
  void HideBossHP();
  void OnBossHPMove(float value);  // from 0, above the screen, to 1
  // Shows what part of its HP the boss has left, from 0 to 1.
  void UpdateBossHP(float value) { curHPPercent = value; }
  void RefreshBossHP(float value);   // hides the bar at 0
  void RefreshBossHP2(float value);  // the delayed bar
  // Fills the delayed bar again.
  void ResetCircleList();

  // Shows for so many seconds that the boss prepares a skill.
  void ShowBossCastSlider(float time);
  // Hides the bar of the boss's skill.
  void HideBossCastSlider();
  // Fills the bar of the boss's skill; from 0 to 1.
  void OnCastSliderChanged(float value);
  // Halts the bar of the boss's skill while the fight is paused.
  void OnGamePause(const Engine::Value& obj);

  bool isShowBossHP = false, isBossCreate = false;
  float curHPPercent = 0;
  int32_t maxBossHPNum = std::numeric_limits<int32_t>::max();
  int32_t DelayFrameCount = 30;  // the ring keeps the length that it had for the first boss
  Engine::Vector2 HPTopPosition{0, 50}, HPBottomPosition{0, -130};
  Engine::Ref<Engine::Node> BossHPRoot, CastSliderGo, Fill_HP2;
  Engine::Ref<Engine::Slider> BossHPSlider, CastSlider;
  Engine::Ref<Engine::Image> BossIcon;
  Engine::Ref<Engine::Text> BossLevel, BossName, HPText;
  Engine::TweenHandle BossHPMoveTweener, BossCastTweener;

 protected:
  explicit BossBar(UIBase& screen) : m_screen(screen) {}
  ~BossBar() = default;

  void InitBossBar();
  void StepBossBar();

 private:
  Engine::TweenHandle Slide(float from, float to, Engine::Ease ease);

  UIBase& m_screen;
  Engine::Ref<Engine::Text> m_nameOnBanner;
  std::vector<float> m_delayRing;
  size_t m_oldestInRing = 0;
  std::optional<std::pair<int32_t, int32_t>> m_writtenHp;  // what HPText says
};

}  // namespace MavoGame
