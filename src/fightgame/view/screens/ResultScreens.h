#pragma once

#include <memory>

#include "fightgame/client/story/FrameTimer.h"
#include "fightgame/view/panels/UIBase.h"

namespace Engine {
class Animator;
class Image;
}  // namespace Engine

namespace MavoGame {

struct HeroShowCsvData;

// The victory: a closed treasure box. One tap opens it, the next one leaves the map.
class UIPanelResult final : public UIBase {
 public:
  void Init() override;
  void InitData() override;

  void OnClickOpenBox();
  void OnClickMask(Engine::Node* node);
  void OnClickQuit();
  void DelayDispatchStartGame();
  void Quit();  // the application

  static void Describe(Engine::TypeInfo<UIPanelResult>& type);

  Engine::Ref<Engine::Button> BtnQuit, OpenBox;
  Engine::Ref<Engine::Node> BoxRoot, Mask, BlurMask;

 private:
  void ResetBox(bool isOnView);

  Engine::Ref<Engine::Animator> m_boxAnimator;
  Engine::Ref<Engine::Image> m_openLid;
  Engine::Ref<Engine::Node> m_shine, m_items;
};

// The defeat. Its button leaves the map for the loading screen, and the scripts go on from there.
class UIPanelResultFail final : public UIBase {
 public:
  void Init() override;
  void OnClickQuit();
  void DelayDispatchStartGame() {}  // has no effect: no fight starts by itself

  static void Describe(Engine::TypeInfo<UIPanelResultFail>& type);

  Engine::Ref<Engine::Button> BtnQuit;
};

// Reveals the new hero: first the portrait alone, after three seconds the effects and the tip. A tap then fades to
// black and leaves the map. The scene camera is off meanwhile.
class UIPanelGetHero final : public UIBase {
 public:
  void Init() override;
  bool InitDynamicText() override;
  void ShowPanel(bool toShow) override;  // a show during the first loading reveals nothing

  void InitHeroData();
  void OnSelectHero();
  void OnClick();

  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(Engine::TypeInfo<UIPanelGetHero>& type);

  std::shared_ptr<HeroShowCsvData> heroData;
  Engine::Ref<Engine::Node> effctRoot, tipsRoot;
  Engine::Ref<Engine::Button> clickBtn;
  bool isFirstTime = true;  // it has not been shown yet

 private:
  void ShowRevealed(bool isRevealed);
  void EndReveal();

  Engine::Ref<Engine::Node> m_heroLabel;
  FrameTimer m_revealTimer;
  bool m_isRevealing = false;
};

}  // namespace MavoGame
