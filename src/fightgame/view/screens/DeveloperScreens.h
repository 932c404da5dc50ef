#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "fightgame/view/panels/ScreenModule.h"

namespace Engine {
class LayoutGroup;
}

namespace MavoGame {

// The developers' buttons in a fight.
class UIPanelFight final : public UIBase {
 public:
  void Init() override;
  void SetPath();
  void SetGmVisible(bool isVisible);
  void SetLevelText(int32_t level);
  void SetCdText(bool isCd);
  void SetText() {}

  static void Describe(Engine::TypeInfo<UIPanelFight>& type);

  Engine::Ref<Engine::Button> m_btnLevel, m_btnCd, m_btnCall;
  Engine::Ref<Engine::Node> m_gmPanel;  // the buttons for the hero's level and the cooldowns
};

// The module of the developers' panel in a fight.
class FightModule final : public ScreenModule<UIPanelFight, eLM_PanelFight> {
 public:
  void Init() override;
  void InitData() override;

  void OnClickLevelBtn(Engine::Node* node);  // nothing in a room, where the peers would not follow
  void OnClickCdBtn(Engine::Node* node);
  void OnClickCallBtn(Engine::Node* node);

  static void Describe(Engine::TypeInfo<FightModule>& type);
};

// Lets a tester choose a test group, and jump to one of its nodes of the opening story.
class UIPanelABTest final : public UIBase {
 public:
  void Init() override;
  void SetSelectShow(Engine::Button* button, bool isSelect);
  void OnStageSelect(int32_t index);  // -1 is the default group, 0 is A, 1 is B
  void CloneNodeItems(std::optional<std::vector<int32_t>> ids);
  void OnNodeClose();
  void OnNodeClick(Engine::Button& button);  // its name is the node's number
  void OnClickSkip();

  static void Describe(Engine::TypeInfo<UIPanelABTest>& type);

  Engine::Ref<Engine::Node> nodeRoot;
  Engine::Ref<Engine::LayoutGroup> grip;
  Engine::Ref<Engine::Button> jumpNodePre, nodeClose, ABtn, BBtn, DefaultBtn, BtnSkip;

 private:
  void Highlight(const Engine::Button* selected);
  template <int32_t Group>
  void SelectGroup() {
    OnStageSelect(Group);
  }
};

}  // namespace MavoGame
