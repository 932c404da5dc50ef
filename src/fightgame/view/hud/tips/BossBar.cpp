/*
 * Fills and moves the boss's HP bar, the delayed bar behind it and the cast bar. OnBossCreate
 * writes what stays fixed for a boss; after that UpdateBossHP just stores a fraction, and
 * StepBossBar draws it, at once on the front bar and through the ring on the bar behind.
 * isShowBossHP gates this stepping. InitBossBar has to run first, since the other methods work on
 * the parts it finds.
 */
#include "fightgame/view/hud/tips/BossBar.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "core/scene/TemplateParts.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"
#include "engine/values/Numbers.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/heads/FightGameConfig.h"
#include "fightgame/view/hud/tips/RotateTipModule.h"
#include "fightgame/view/panels/UIBase.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGDocmData.h"

namespace MavoGame {
namespace {

constexpr float kBossBarSlideSeconds = 0.6f;

}  // namespace

void BossBar::InitBossBar() {
  m_screen.FindParts({{"panel/dynamic/BossHPRoot", BossHPSlider},
                      {"panel/dynamic/BossHPRoot/Icon", BossIcon},
                      {"panel/dynamic/BossHPRoot/Icon/TextLevel", BossLevel},
                      {"panel/dynamic/BossHPRoot/Icon/TextName", BossName},
                      {"panel/dynamic/BossHPRoot/CastSlider", CastSlider},
                      {"panel/dynamic/BossHPRoot/Fill_HP2/Fill", Fill_HP2},
                      {"panel/dynamic/BossHPRoot/Fill HP1/HPText", HPText},
                      {"panel/dynamic/BossWarning/TopTips/tips", m_nameOnBanner}});
  BossHPRoot = Hud::NodeOf(BossHPSlider);
  CastSliderGo = Hud::NodeOf(CastSlider);
}

bool BossBar::OnBossCreate(int32_t monsterId) {
  const auto boss = FightTable<CsvBossInfoCfg>(eAC_CsvBossInfoCfg)->GetData(monsterId);
  const auto monster = FightTable<CsvMonsterCfg>(eAC_CsvMonsterCfg)->GetMonsterCSV(monsterId);
  // Both rows are tested before anything is written, so a refused id leaves the bar of an earlier
  // boss as it was.
  if (!boss || !monster) return false;
  isBossCreate = true;
  maxBossHPNum = monster->lMaxHp;
  DelayFrameCount =
      FightGameConfig::instance ? FightGameConfig::instance->HPDelayFrame : FightGameConfig::kDefaultDelayFrames;
  if (!Hud::LoadTexture(BossIcon.Get(), boss->IconId)) Hud::UnloadTexture(BossIcon.Get());
  Hud::SetText(BossLevel, boss->Level);
  const std::string name = FGDocmData::GetLabelByCfg(boss->NameIndex).value_or("");
  Hud::SetText(BossName, name);
  Hud::SetText(m_nameOnBanner, name);
  curHPPercent = 1;
  ResetCircleList();
  RefreshBossHP(1);
  const RotateTipModule* module = RotateTipModule::Registered();
  // This comes after isBossCreate is set, because ShowBossHP does nothing without it.
  if (module && Engine::Guarded(false, module->CheckShowBossHP)) ShowBossHP();
  return true;
}

void BossBar::ResetCircleList() {
  // The length is chosen while the ring is empty and then kept, so m_oldestInRing stays a valid
  // index. It is at least 1, as StepBossBar divides by it.
  m_delayRing.assign(m_delayRing.empty() ? std::max(DelayFrameCount, 1) : m_delayRing.size(), 1);
}

void BossBar::StepBossBar() {
  if (!isShowBossHP) return;
  if (m_delayRing.empty()) ResetCircleList();
  // The oldest fraction is taken out and the newest put in its slot before the index moves on.
  // With 30 slots, a fraction stored in one step reaches the delayed bar 30 steps later.
  RefreshBossHP2(std::exchange(m_delayRing[m_oldestInRing], curHPPercent));
  m_oldestInRing = (m_oldestInRing + 1) % m_delayRing.size();
  // At 0 HP this hides the bar and so ends the stepping; the delayed bar then stays where it is
  // while both slide out.
  RefreshBossHP(curHPPercent);
}

void BossBar::RefreshBossHP(float value) {
  Hud::SetBar(BossHPSlider, value);
  // The fraction of whole HP may be rounded down by one step of a float.
  constexpr double kRounding = std::numeric_limits<float>::epsilon();
  // For example, 7 of 10 HP arrive as about 0.69999999. Times 10 that is just below 7, and with
  // the addition just above it, so that dropping the decimals gives 7 and not 6.
  const std::pair hp(Engine::ToInteger(maxBossHPNum * (value + kRounding)), maxBossHPNum);
  // The text is built again just when one of the two numbers changes, though this runs in each
  // step of a visible bar.
  if (std::exchange(m_writtenHp, hp) != hp) {
    Hud::SetText(HPText, std::to_string(hp.first) + "/" + std::to_string(hp.second));
  }
  if (value <= 0) HideBossHP();
}

void BossBar::RefreshBossHP2(float value) {
  Engine::NodeRectangle* fill = Fill_HP2 ? Fill_HP2->Rect() : nullptr;
  if (!fill || !std::isfinite(value)) return;
  // The right anchor carries the fraction: 0.4 ends the fill at 40% of its parent's width. The
  // offsets must be zero, or they would shift that edge.
  fill->SetAnchorMax({value, 1});
  fill->SetOffsetMin({});
  fill->SetOffsetMax({});
}

void BossBar::ShowBossHP() {
  if (isShowBossHP || !isBossCreate) return;
  isShowBossHP = true;
  SetActiveSelf(BossHPRoot, true);
  Slide(0, 1, Engine::Ease::OutSine);
}

void BossBar::HideBossHP() {
  // A bar that is already hidden or on its way out does not start a second slide.
  if (!std::exchange(isShowBossHP, false)) return;
  Slide(1, 0, Engine::Ease::InSine)->OnComplete([root = BossHPRoot] { SetActiveSelf(root, false); });
  HideBossCastSlider();
}

Engine::TweenHandle BossBar::Slide(float from, float to, Engine::Ease ease) {
  OnBossHPMove(from);
  // The earlier slide has to stop, or two tweens would place the same node.
  if (BossHPMoveTweener) BossHPMoveTweener->Kill();
  BossHPMoveTweener =
      Engine::Tweens::Count(from, to, kBossBarSlideSeconds, {&m_screen, [this](float value) { OnBossHPMove(value); }});
  return BossHPMoveTweener->SetEase(ease)->SetTarget(&m_screen);
}

void BossBar::OnBossHPMove(float value) {
  // With the default positions, 0 gives y = 50, 0.5 gives -40 and 1 gives -130.
  if (std::isfinite(value)) PlacePart(BossHPRoot, HPBottomPosition * value + HPTopPosition * (1 - value));
}

void BossBar::ShowBossCastSlider(float time) {
  SetActiveSelf(CastSliderGo, true);
  // A cast that is still running is stopped first; otherwise its end would hide the bar of the new
  // one.
  if (BossCastTweener) BossCastTweener->Kill();
  OnCastSliderChanged(1);
  BossCastTweener = Engine::Tweens::Count(1, 0, time, {&m_screen, [this](float value) { OnCastSliderChanged(value); }});
  BossCastTweener->SetTarget(&m_screen)->OnComplete({&m_screen, [this] { HideBossCastSlider(); }});
}

void BossBar::HideBossCastSlider() {
  SetActiveSelf(CastSliderGo, false);
  if (const Engine::TweenHandle tween = std::exchange(BossCastTweener, nullptr)) tween->Kill();
}

void BossBar::OnCastSliderChanged(float value) {
  Hud::SetBar(CastSlider, value);
}

void BossBar::OnGamePause(const Engine::Value& obj) {
  const std::optional<bool> isPaused = obj.AsBool();
  if (BossCastTweener && isPaused) *isPaused ? BossCastTweener->Pause() : BossCastTweener->Play();
}

}  // namespace MavoGame
