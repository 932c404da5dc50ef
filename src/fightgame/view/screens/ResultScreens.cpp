/*
 * Runs the screens that follow a fight: the treasure box of a victory, the defeat, and the reveal
 * of a new hero. Victory and defeat leave the map through one shared helper, while the reveal
 * fades to black first and then hands over to LayoutMgr. The reveal is a small state machine:
 * showing the panel starts it, a timer or the frame check completes it, and EndReveal undoes it
 * when the panel is hidden or destroyed. The scene camera is switched off and on along with it.
 */
#include "fightgame/view/screens/ResultScreens.h"

#include "core/scene/TemplateParts.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Button.h"
#include "engine/device/Application.h"
#include "engine/device/ContentMistakes.h"
#include "engine/render/Camera.h"
#include "engine/values/Format.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/panels/FlowIds.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/screens/LoadingScreens.h"
#include "fightgame/view/widgets/UIEventListener.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/stage/HeroPhotoMgr.h"
#include "framework/runtime/stage/MaskMgr.h"

namespace MavoGame {
namespace {

constexpr int32_t kHeroRevealMilliseconds = 3000;

void LeaveMapAndClosePanels() {
  FGLua::ForceLeaveMapDestroy(true, true);
  LayoutMgr::Required().CloseAllWidget(eLM_None);
}

// Does nothing without a camera manager or a camera, so EndReveal can also call it when the stage
// has none.
void EnableSceneCamera(bool isEnabled) {
  const CameraMgr* cameras = CameraMgr::Instance();
  if (cameras && cameras->m_cam) cameras->m_cam->SetEnabled(isEnabled);
}

// A label without text in the configuration empties the node's text.
void WriteCommonLabel(Engine::Node* node, FGDocmData::CommonLabelText label) {
  SetPartText(node, FGDocmData::GetLabelByCfg(static_cast<int32_t>(label)).value_or(""));
}

// A free function that holds no pointer to the screen, so the fade does not depend on the screen
// still being there when it ends.
void OnHeroRevealFaded() {
  MaskMgr::Required().HideMask();
  LayoutMgr::Required().ClosePanel(eLM_PanelGetHero);
  LayoutMgr::Required().OnMap5GetHero();
}

}  // namespace

void UIPanelResult::Init() {
  UIBase::Init();
  FindParts({{"panel/dynamic/BtnQuit", BtnQuit},
             {"panel/dynamic/BoxRoot", BoxRoot, ScreenPart::Optional},  // the next row reports it
             {"panel/dynamic/BoxRoot", m_boxAnimator},
             {"panel/dynamic/BoxRoot/UnOpen", OpenBox},
             {"panel/dynamic/BoxRoot/Mask", Mask},
             {"panel/dynamic/BoxRoot/BlurMask", BlurMask},
             {"panel/dynamic/BoxRoot/Open", m_openLid},
             {"panel/dynamic/BoxRoot/Open/Effect_Shiny", m_shine},
             {"panel/dynamic/BoxRoot/ItemRoot", m_items}});
  BindClick(BtnQuit, {this, &UIPanelResult::OnClickQuit});
  BindClick(OpenBox, {this, &UIPanelResult::OnClickOpenBox});
  // Mask is a plain node and no button, so its click has to come through an event listener.
  if (Mask) UIEventListener::Get(*Mask)->onClick = {this, &UIPanelResult::OnClickMask};
  if (m_boxAnimator) m_boxAnimator->SetEnabled(true);
}

// True prepares the closed box, with animator, lid and shine on; false turns these off before
// leaving. Both hide the items and the blur mask, which only OnClickOpenBox shows.
void UIPanelResult::ResetBox(bool isOnView) {
  if (m_boxAnimator) m_boxAnimator->SetEnabled(isOnView);
  if (m_openLid) m_openLid->SetEnabled(isOnView);
  SetActiveSelf(m_shine, isOnView);
  SetActiveSelf(m_items, false);
  SetActiveSelf(BlurMask, false);
}

void UIPanelResult::InitData() {
  UIBase::InitData();
  if (m_boxAnimator) m_boxAnimator->Rebind();  // one that was disabled when its node was hidden has kept the open box
  ResetBox(true);
  // Leaving does not depend on this button, because a tap on Mask ends in OnClickQuit as well.
  if (BtnQuit) BtnQuit->GetNode().SetActive(false);
  // The first loading passes without the sound, just as it passes without a hero reveal in
  // UIPanelGetHero::ShowPanel.
  if (!ClientInit::isFirstLoading) SoundMgr::Required().PlaySound(FlowIds::kVictorySound);
}

void UIPanelResult::OnClickOpenBox() {
  if (m_boxAnimator) m_boxAnimator->Play("OpenBox");
  SetActiveSelf(m_items, true);
  Stat::TrackFacebookEvent(FlowIds::kOpenBoxReport);
  SetActiveSelf(BlurMask, true);
  SoundMgr::Required().PlaySound(FlowIds::kOpenBoxSound);
}

void UIPanelResult::OnClickMask(Engine::Node*) {
  ResetBox(false);
  OnClickQuit();
}

void UIPanelResult::OnClickQuit() {
  Stat::TrackFacebookEvent(FlowIds::kQuitReport);
  LeaveMapAndClosePanels();
}

void UIPanelResult::DelayDispatchStartGame() {
  StartGamePara::Dispatch(0);
}

void UIPanelResult::Quit() {
  Engine::Application::Quit();
}

void UIPanelResultFail::Init() {
  UIBase::Init();
  FindParts({{"panel/dynamic/BtnQuit", BtnQuit}});
  BindClick(BtnQuit, {this, &UIPanelResultFail::OnClickQuit});
}

void UIPanelResultFail::OnClickQuit() {
  LeaveMapAndClosePanels();
  // Comes after the panels are closed. The screen is taken from the client because a hidden one
  // cannot be found in the scene.
  if (UIPanelResInit* loading = UIPanelResInit::OfClient()) loading->ShowPanel(true);
  CallLater("DelayDispatchStartGame", 0.1);
}

void UIPanelGetHero::Init() {
  UIBase::Init();
  FindParts({{"panel/dynamic/click", clickBtn},
             {"panel/dynamic/content/effectRoot", effctRoot},
             {"panel/dynamic/content/GerHeroText", m_heroLabel},
             {"panel/dynamic/tips", tipsRoot}});
  BindClick(clickBtn, {this, &UIPanelGetHero::OnClick});
  if (clickBtn) clickBtn->isInteractable = true;
  InitHeroData();
}

void UIPanelGetHero::InitHeroData() {
  // Without that row heroData stays null, which is reported only when the reveal starts.
  heroData = FightTable<CsvHeroShowCfg>(eAC_CsvHeroShowCfg)->GetData(FlowIds::kRevealedHero);
}

bool UIPanelGetHero::InitDynamicText() {
  if (!UIBase::InitDynamicText()) return false;
  WriteCommonLabel(tipsRoot, FGDocmData::CommonLabelText::TapScreenToContinue);
  WriteCommonLabel(m_heroLabel, FGDocmData::CommonLabelText::GetNewHero);
  InitDynamicTextFinish = true;
  return true;
}

void UIPanelGetHero::ShowPanel(bool toShow) {
  UIBase::ShowPanel(toShow);
  // Hiding ends the reveal even if none was started, as after a show during the first loading, so
  // EndReveal has to cope with an idle timer.
  if (!toShow) return EndReveal();
  isFirstTime = false;
  if (ClientInit::isFirstLoading) return;
  OnSelectHero();
  EnableSceneCamera(false);
}

void UIPanelGetHero::OnSelectHero() {
  ShowRevealed(false);
  // Started before heroData is checked, so a missing row costs only the portrait: the tip still
  // appears after 3000 milliseconds and the player can leave.
  m_revealTimer.Start(kHeroRevealMilliseconds, {this, [this] { ShowRevealed(true); }});
  if (heroData) return HeroPhotoMgr::Required().ShowPhoto(heroData);
  Engine::ReportMistake(Engine::Format("UIPanelGetHero: the hero-show table has no row {0}", FlowIds::kRevealedHero));
}

// Effects, tip and button change together, so the player cannot tap the screen away before the tip
// invites it.
void UIPanelGetHero::ShowRevealed(bool isRevealed) {
  m_isRevealing = !isRevealed;
  SetActiveSelf(effctRoot, isRevealed);
  SetActiveSelf(tipsRoot, isRevealed);
  if (clickBtn) clickBtn->isInteractable = isRevealed;
}

// The start of a stage clears the frame timer, and the screen could never be left.
void UIPanelGetHero::OnFrame() {
  // Revealing without a pending timer means that the timer was cleared, and the reveal is then
  // completed at once. ShowRevealed(true) resets m_isRevealing, so this happens once per reveal.
  if (m_isRevealing && !m_revealTimer.IsPending()) ShowRevealed(true);
}

void UIPanelGetHero::EndReveal() {
  m_revealTimer.Cancel();
  // Has to go along with the cancelled timer, or OnFrame would take it for a cleared one and bring
  // up the effects and the tip.
  m_isRevealing = false;
  if (HeroPhotoMgr* photos = HeroPhotoMgr::Instance()) photos->ResetData();
  EnableSceneCamera(true);
}

// A reload destroys the screen without hiding it.
void UIPanelGetHero::OnDestroyed() {
  // A hidden screen has already ended its reveal in ShowPanel(false); this covers the one
  // destroyed while it is still shown.
  if (isShow) EndReveal();
}

void UIPanelGetHero::OnClick() {
  // Locked before the fade begins, so that a second tap cannot start another fade or report twice.
  // The end of the next reveal unlocks it.
  if (clickBtn) clickBtn->isInteractable = false;
  Stat::TrackFacebookEvent(FlowIds::kHeroRevealReport);
  MaskMgr::CreateInstance(false)->ShowFadeInEffect(OnHeroRevealFaded, 1);
}

}  // namespace MavoGame
