/*
 * Connects the buttons of a fight panel and of a panel for choosing a test group. UIPanelFight
 * finds its parts and writes their labels, while FightModule handles the clicks and passes the new
 * state back to it. UIPanelABTest does both itself: choosing a group stores it in Client and fills
 * a list with that group's archive nodes, and a click on one of them loads it and closes the
 * panel. Init of each must run before clicks can arrive, since it finds the parts and binds the
 * handlers.
 */
#include "fightgame/view/screens/DeveloperScreens.h"

#include "core/scene/NodeWork.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/content/Instantiate.h"
#include "engine/controls/Button.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/view/panels/FlowIds.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/widgets/UIEventListener.h"
#include "fightgame/view/widgets/UIItem.h"
#include "framework/runtime/bridge/FGLua.h"

namespace MavoGame {
namespace {

constexpr float kSelectedGroupScale = 1.5f;

void SetButtonLabel(Engine::Button* button, std::string_view text) {
  if (button) UIItem::SetText(&button->GetNode(), "Text", text);
}

}  // namespace

void UIPanelFight::Init() {
  UIBase::Init();
  SetPath();
}

void UIPanelFight::SetPath() {
  FindParts({{"panel/dynamic/top/gm", m_gmPanel},
             {"panel/dynamic/top/gm/btnLevel", m_btnLevel},
             {"panel/dynamic/top/gm/btnCd", m_btnCd},
             {"panel/dynamic/top/btnCall", m_btnCall}});
}

void UIPanelFight::SetGmVisible(bool isVisible) {
  // The level and cooldown buttons lie below this node and vanish with it. The call button lies
  // beside it and stays.
  SetActiveSelf(m_gmPanel, isVisible);
}

void UIPanelFight::SetLevelText(int32_t level) {
  SetButtonLabel(m_btnLevel, Engine::Format("等级({0})", level));
}

void UIPanelFight::SetCdText(bool isCd) {
  // The cross stands for a set flag, the tick for a cleared one.
  SetButtonLabel(m_btnCd, isCd ? "冷却(X)" : "冷却(√)");
}

void FightModule::Init() {
  ScreenModule::Init();
  const auto bind = [this](Engine::Button* button, void (FightModule::*onClick)(Engine::Node*)) {
    // The handler is assigned, so it replaces one that the listener already had. A button missing
    // from the layout is passed over.
    if (button) UIEventListener::Get(button->GetNode())->onClick = WeakCallback(onClick);
  };
  // The panel is read without a test, so it must exist once the base's Init has returned.
  bind(m_ui->m_btnLevel, &FightModule::OnClickLevelBtn);
  bind(m_ui->m_btnCd, &FightModule::OnClickCdBtn);
  bind(m_ui->m_btnCall, &FightModule::OnClickCallBtn);
}

void FightModule::InitData() {
  // The level and cooldown tools are shown only while bPve is set.
  if (m_ui) m_ui->SetGmVisible(FGLua::bPve);
}

void FightModule::OnClickLevelBtn(Engine::Node*) {
  CMasterPlayer* master = CPlayerMgr::GetMaster();
  // Does nothing without a master or outside a solo stage.
  if (!master || !master->Stage().IsSolo()) return;
  const int32_t level = master->GetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL);
  // The new level comes first, then the old one: from 7 the call gets 8 and 7.
  master->HandleLevelChange(level + 1, level);
  // The level is read back instead of assuming that it rose, so the label shows what the master
  // really has.
  if (m_ui) m_ui->SetLevelText(master->GetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL));
}

void FightModule::OnClickCdBtn(Engine::Node*) {
  Client& client = Client::Required();
  // The flag lives in Client, so it is flipped even when there is no panel to show it.
  client.m_cd = !client.m_cd;
  if (m_ui) m_ui->SetCdText(client.m_cd);
}

void FightModule::OnClickCallBtn(Engine::Node*) {
  FightScreens::Current().SetBgm(false);  // the port keeps the scene view
  GameServerManager::Instance()->Stop(false);
}

void UIPanelABTest::Init() {
  UIBase::Init();
  FindParts({{"panel/static/BG/TempFuncRoot/ABtn", ABtn},
             {"panel/static/BG/TempFuncRoot/BBtn", BBtn},
             {"panel/static/BG/TempFuncRoot/DefaultBtn", DefaultBtn},
             {"panel/static/BG/ArchiveNodes", nodeRoot},
             {"panel/static/BG/ArchiveNodes/Group", grip},
             {"panel/static/BG/ArchiveNodes/JumpNodePre", jumpNodePre},
             {"panel/static/BG/ArchiveNodes/Close", nodeClose},
             {"panel/static/BtnSkip", BtnSkip}});
  // The template argument is the group's number, the same that OnStageSelect tells apart: 0 for A,
  // 1 for B and -1 for the default.
  BindClick(ABtn, {this, &UIPanelABTest::SelectGroup<0>});
  BindClick(BBtn, {this, &UIPanelABTest::SelectGroup<1>});
  BindClick(DefaultBtn, {this, &UIPanelABTest::SelectGroup<-1>});
  BindClick(nodeClose, {this, &UIPanelABTest::OnNodeClose});
  BindClick(BtnSkip, {this, &UIPanelABTest::OnClickSkip});
  // This button is only the pattern for the list's entries. It stays hidden, and CloneNodeItems
  // switches on each copy.
  if (jumpNodePre) jumpNodePre->GetNode().SetActive(false);
  // Gives the panel its first state: the list hidden and no group enlarged.
  OnNodeClose();
}

void UIPanelABTest::SetSelectShow(Engine::Button* button, bool isSelect) {
  const float scale = isSelect ? kSelectedGroupScale : 1;
  if (button) button->GetNode().SetLocalScale({scale, scale, scale});
}

void UIPanelABTest::Highlight(const Engine::Button* selected) {
  // All three are set each time, so the one chosen before shrinks back. With null as the
  // selection, only a missing button could equal it, and SetSelectShow skips those.
  for (Engine::Button* button : {DefaultBtn, ABtn, BBtn}) SetSelectShow(button, button == selected);
}

void UIPanelABTest::OnStageSelect(int32_t index) {
  // The number is stored before it is checked, so one outside -1 to 1 reaches Client as well but
  // changes no highlight.
  Client::Required().test_ABTest = index;
  if (index >= -1 && index <= 1) {
    Highlight(index == -1 ? DefaultBtn : index == 0 ? ABtn : BBtn);
    if (const auto* nodes = GameArchiveMgr::VersionNodes.Find(index)) CloneNodeItems(*nodes);
  }
  SetActiveSelf(nodeRoot, true);
}

void UIPanelABTest::CloneNodeItems(std::optional<std::vector<int32_t>> ids) {
  // No list leaves the group as it is, while an empty list goes on and clears it.
  if (!ids || !grip || !jumpNodePre) return;
  Engine::Node& group = grip->GetNode();
  // Walks over a copy, because destroying a child changes the group's own list.
  for (Engine::Node* child : std::vector(group.Children())) Engine::DestroyNow(child);
  for (const int32_t id : *ids) {
    Engine::Button* button = Engine::Instantiate(*jumpNodePre, &group);
    Engine::Node& node = button->GetNode();
    if (auto* label = node.ChildCount() > 0 ? node.Child(0)->Get<Engine::Text>() : nullptr) {
      const std::string number = Engine::ToText(id);
      // The name carries the id: for node 12 it becomes "12", and OnNodeClick reads the number
      // back from there. Renaming the entries would break the jump.
      node.SetName(number);
      label->GetNode().SetName(number);
      label->SetText(number);
    }
    node.SetActive(true);
    // The pointer is captured by value, since the loop's variable is gone by the time of a click.
    BindClick(button, {this, [this, button] { OnNodeClick(*button); }});
  }
}

// Hides the list and takes back the highlight, but the group stored in Client stays chosen.
void UIPanelABTest::OnNodeClose() {
  SetActiveSelf(nodeRoot, false);
  Highlight(nullptr);
}

void UIPanelABTest::OnNodeClick(Engine::Button& button) {
  const std::string& name = button.GetNode().Name();
  const std::optional<int32_t> id = Engine::ReadInt32(name);
  // A name that is no number loads nothing and leaves the panel open.
  if (!id) return Engine::ReportMistake("UIPanelABTest: the button \"" + name + "\" is not named by a node's number");
  GameArchiveMgr::Required().Load(static_cast<GameArchiveNode>(*id));
  LayoutMgr::Required().ClosePanel(eLM_PanelABTest);
}

void UIPanelABTest::OnClickSkip() {
  TimelineManager::Required().ReleaseTimeline();
  FGLua::ForceLeaveMapDestroy(true, false);
  CGlobalCommonMgr::SwitchGameScene(true, -1);
  // The scripts hear of the skipped step last, after the timeline is released and the change of
  // scene has been requested.
  ReportGuideToScripts(FlowIds::kGuideStepAfterSkip);
}

}  // namespace MavoGame
