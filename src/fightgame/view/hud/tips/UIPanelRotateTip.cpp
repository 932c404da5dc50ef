/*
 * Runs the tip screen: the flash of a hit, the enemy banner and the boss banner, together with the
 * boss bar and item tips that it inherits. Init finds the parts and binds taps and events, and
 * OnFrame then steps the flash, the tips and the bar. The banners move by tweens instead; when one
 * has closed after a tap, its completion may start the fight. UnInitData puts all of this away
 * again at the end of a stage.
 */
#include "fightgame/view/hud/tips/UIPanelRotateTip.h"

#include <cmath>
#include <utility>

#include "core/scene/TemplateParts.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Button.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/SoundMgr.h"

namespace MavoGame {
namespace {

constexpr float kBannerSlideSeconds = 0.6f, kBannerFadeSeconds = 0.2f;
constexpr int32_t kBossWarningSound = 400071;

// Maps 4 and 5 share an event, and a map that is not in the table sends none.
constexpr std::pair<int32_t, StatEvent> kEnterBattleEventOfMap[] = {{3, StatEvent::RPG_ENTER_BATTLE},
                                                                    {4, StatEvent::RPG2_ENTER_BATTLE},
                                                                    {5, StatEvent::RPG2_ENTER_BATTLE},
                                                                    {6, StatEvent::RPG3_ENTER_BATTLE}};

void StartFightAfterBanner() {
  if (LayoutMgr* layout = LayoutMgr::Instance()) layout->EnterFightGame();
}

// The boss banner switches the heads off while it is up, so each way of closing it has to switch
// them on again.
void SwitchSkillHeads(bool on) {
  if (UIPanelBattleControl* controls = BattleControlModule::RegisteredScreen()) controls->SwitchSkillRoot(on);
}

void SetBannerLabel(Engine::Node* part, FGDocmData::CommonLabelText label) {
  SetPartText(part, FGDocmData::GetLabelByCfg(static_cast<int32_t>(label)).value_or(""));
}

}  // namespace

void UIPanelRotateTip::Init() {
  UIBase::Init();
  // The buttons have to be found before BindClick can use them below.
  FindBanners();
  InitBossBar();
  InitItemTips(*this);
  BindClick(m_enemyButton, {this, &UIPanelRotateTip::OnClickScreen});
  BindClick(m_bossButton, {this, &UIPanelRotateTip::OnClickBossWarning});
  m_listeners.Add(FG_GameEvent::PauseGame, {this, &UIPanelRotateTip::OnGamePause});
  m_listeners.Add(FG_GameEvent::ExitFightGame, {this, &UIPanelRotateTip::OnExitFightGame});
}

void UIPanelRotateTip::FindBanners() {
  FindParts({{"panel/dynamic/OnHitWarning", m_OnHitWarning},
             {"panel/dynamic/EnemyWarning", m_enemyButton},
             {"panel/dynamic/EnemyWarning/TopTips", m_Enemy_TopTips},
             {"panel/dynamic/EnemyWarning/BottomTips", m_Enemy_BottomTips},
             {"panel/dynamic/EnemyWarning/Mask", m_Ememy_Mask},
             {"panel/dynamic/BossWarning", m_bossButton},
             {"panel/dynamic/BossWarning/TopTips", _bossTopTips},
             {"panel/dynamic/BossWarning/BottomTips", _bossBottomTips},
             {"panel/dynamic/BossWarning/Mask", _bossMask}});
  m_EnemyWarning = Hud::NodeOf(m_enemyButton);
  _bossWarning = Hud::NodeOf(m_bossButton);
  _bossWarningCanvasGroup = Hud::ComponentOf<Engine::CanvasGroup>(_bossWarning);
}

bool UIPanelRotateTip::InitDynamicText() {
  // When the base is not ready nothing is written, and InitDynamicTextFinish is not set here.
  if (!UIBase::InitDynamicText()) return false;
  SetBannerLabel(FindPart(m_Enemy_TopTips, "tips"), FGDocmData::CommonLabelText::EnemyArrive);
  SetBannerLabel(m_Enemy_BottomTips, FGDocmData::CommonLabelText::TapScreenToFight);
  InitDynamicTextFinish = true;
  return true;
}

void UIPanelRotateTip::UnInitData() {
  ShowOnHitWarning(false);
  SetActiveSelf(m_EnemyWarning, false);
  HideBossHP();
  HideBossCastSlider();
  // Or the next stage would have no skill heads.
  if (_bossWarning && _bossWarning->IsActive()) EndBossAlarm();
  // The banner is switched off after the test above, which would otherwise find it inactive and
  // skip EndBossAlarm.
  SetActiveSelf(_bossWarning, false);
}

void UIPanelRotateTip::OnExitFightGame(const Engine::Value&) {
  Hud::UnloadTexture(BossIcon.Get());
  // From here on ShowBossHP does nothing until the next boss is created.
  isBossCreate = false;
}

void UIPanelRotateTip::OnFrame() {
  StepItemTips(Engine::Clock::Delta());
  if (isWarningShow) StepFlash(Engine::Clock::Delta());
  // This takes no seconds, unlike the two steps above: the delayed bar lags by a number of frames,
  // so its delay in time depends on the frame rate.
  StepBossBar();
}

void UIPanelRotateTip::ShowOnHitWarning(bool toshow) {
  isWarningShow = toshow;
  if (toshow) {
    // Both counters start again, so a new hit during a flash prolongs it.
    timeToLastHit = WarningTime = 0;
    // A step of no time sets the colour to full maxAlpha before the node appears.
    StepFlash(0);
  }
  SetActiveSelf(Hud::NodeOf(m_OnHitWarning), toshow);
}

void UIPanelRotateTip::StepFlash(float seconds) {
  WarningTime += seconds * WarningRate;
  timeToLastHit += seconds;
  // The absolute cosine makes the flash pulse: full at 0, gone at about 1.57 and full again at
  // about 3.14. With a WarningRate of 2 a pulse therefore lasts about 1.57 seconds.
  if (m_OnHitWarning) m_OnHitWarning->SetColour({1, 1, 1, maxAlpha * std::abs(std::cos(WarningTime))});
  if (timeToLastHit > timeToLastHitMax) ShowOnHitWarning(false);
}

void UIPanelRotateTip::ShowEnemyWarning(bool clickToHide) {
  Hud::ShowByScale(m_Enemy_BottomTips, clickToHide);
  SetActiveSelf(m_EnemyWarning, true);
  // The slide switches the button off, and a tap counts once the banner has arrived, provided that
  // clickToHide asks for it.
  SlideEnemyWarning(0, 1, Engine::Ease::OutSine)->OnComplete([button = m_enemyButton, clickToHide] {
    Hud::SetInteractable(button, clickToHide);
  });
}

void UIPanelRotateTip::HideEnemyWarning() {
  SlideEnemyWarningOut(false);
}

void UIPanelRotateTip::OnClickScreen() {
  Hud::PlaySound(Hud::kTapSound);
  for (const auto& [mapId, event] : kEnterBattleEventOfMap) {
    if (mapId == FGLua::MapId) Stat::TrackFacebookEvent(event);
  }
  // The fight starts when the banner has left, not at the tap itself.
  SlideEnemyWarningOut(true);
}

void UIPanelRotateTip::SlideEnemyWarningOut(bool startsFight) {
  SlideEnemyWarning(1, 0, Engine::Ease::InSine)->OnComplete([banner = m_EnemyWarning, startsFight] {
    SetActiveSelf(banner, false);
    if (startsFight) StartFightAfterBanner();
  });
}

Engine::TweenHandle UIPanelRotateTip::SlideEnemyWarning(float from, float to, Engine::Ease ease) {
  // Taps are blocked during either slide, so a second tap on the way out cannot start the fight
  // twice.
  Hud::SetInteractable(m_enemyButton, false);
  return Engine::Tweens::Count(from, to, kBannerSlideSeconds, {this, &UIPanelRotateTip::OnTweenValue})
      ->SetEase(ease)
      ->SetTarget(this);
}

void UIPanelRotateTip::OnTweenValue(float value) {
  if (!std::isfinite(value)) return;
  // At 0 the upper part is at y = 120 and the lower at -500; at 0.5 they are at -90 and -400; at 1
  // both are at -300. The mask darkens along with them, up to an alpha of 0.4.
  PlacePart(m_Enemy_TopTips, {0, (1 - value) * 120 - value * 300});
  PlacePart(m_Enemy_BottomTips, {0, (1 - value) * -500 - value * 300});
  if (m_Ememy_Mask) m_Ememy_Mask->SetColour({0, 0, 0, value * 0.4f});
}

void UIPanelRotateTip::ShowBossWarning(bool stopGame) {
  SwitchSkillHeads(false);
  SetActiveSelf(_bossWarning, true);
  // The id is kept because EndBossAlarm needs it to stop this sound.
  _bossWarningSoundId = Hud::PlaySound(kBossWarningSound);
  // An earlier fade has left the group at 0, and without this the banner would stay invisible.
  if (_bossWarningCanvasGroup) _bossWarningCanvasGroup->SetAlpha(1);
  startWithBossTip = stopGame;
  SetActiveSelf(_bossBottomTips, stopGame);
  // Without stopGame the button stays off until ShowBossWarningTapScreen. A tap then closes the
  // banner, but startWithBossTip is false and no fight starts.
  Hud::SetInteractable(m_bossButton, stopGame);
}

void UIPanelRotateTip::ShowBossWarningTapScreen() {
  Hud::SetInteractable(m_bossButton, true);
}

void UIPanelRotateTip::HideBossWarning() {
  // The alarm is ended just for a visible banner; otherwise this would switch on the skill heads
  // and remove a sound for a banner that is not up.
  if (_bossWarning && _bossWarning->IsActive()) EndBossAlarm();
  FadeBossWarning(false);
}

void UIPanelRotateTip::EndBossAlarm() const {
  SwitchSkillHeads(true);
  if (SoundMgr* sounds = SoundMgr::Instance()) sounds->Remove(_bossWarningSoundId);
}

void UIPanelRotateTip::OnClickBossWarning() {
  EndBossAlarm();
  // The button goes off before the fade, so that one tap closes the banner and further ones do
  // nothing.
  Hud::SetInteractable(m_bossButton, false);
  FadeBossWarning(true);
}

void UIPanelRotateTip::FadeBossWarning(bool mayStartFight) {
  const Engine::Ref<Engine::CanvasGroup> group = _bossWarningCanvasGroup;
  const auto end = [this, mayStartFight] {
    SetActiveSelf(_bossWarning, false);
    // Both conditions are needed: HideBossWarning passes false and so starts no fight, even for a
    // banner shown with stopGame. startWithBossTip is read when the fade ends, not when it begins.
    if (mayStartFight && startWithBossTip) StartFightAfterBanner();
  };
  // The fade begins at the present alpha, so a call in the middle of a fade does not flash the
  // banner back to full.
  Engine::Tweens::Count(group ? group->Alpha() : 1, 0, kBannerFadeSeconds,
                        {group.Get(), &Engine::CanvasGroup::SetAlpha})
      ->SetEase(Engine::Ease::Linear)
      ->SetTarget(this)
      ->OnComplete({this, end});
}

}  // namespace MavoGame
