#include "cardbattle/view/unit/UnitBars.h"

#include <algorithm>
#include <utility>

#include "cardbattle/buffs/core/RemainingShield.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "data/tables/DocmData.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "ui/facade/tweens/WindowFades.h"
#include "ui/widgets/bars/MVUIProgressBar.h"
#include "ui/widgets/pictures/SetImg.h"
#include "ui/widgets/text/SetText.h"

namespace CardView {
namespace {

struct ShieldBarNames {
  EnumShieldType type;
  const char* root;
  const char* bar;
};

constexpr ShieldBarNames kShieldBars[] = {
    {EnumShieldType::Physical, "physical_root", "physical_progress_bar"},
    {EnumShieldType::Magical, "magic_root", "magic_progress_bar"},
    {EnumShieldType::Universal, "general_shield_root", "general_shield_progress_bar"},
    {EnumShieldType::Independent, "independent_root", "independent_progress_bar"}};

size_t IndexOfShield(EnumShieldType type) {
  return static_cast<size_t>(type) - 1;
}

// The fades of MVUI reach kit widgets only. A bar of canvas images asks for its fade with a canvas group.
bool FadesAsGroup(const Node& bar) {
  return bar.Get<Engine::CanvasGroup>();
}

void SetBarAlpha(Node* bar, float alpha) {
  if (!bar) return;
  FadesAsGroup(*bar) ? UiFacade::SetGroupAlpha(*bar, alpha) : MVUI::SetAllWidgetsAlpha(bar, alpha);
}

Engine::TweenHandle FadeBar(Node& bar, float start, float end, fp seconds, std::string_view ease, bool realTime) {
  const auto tween = FadesAsGroup(bar)
                         ? MVUINew::TweenTransAlpha(&bar, start, end, seconds.AsFloat(), EaseNamed(ease), false)
                         : MVUI::TweenTransAlpha(&bar, start, end, seconds.AsFloat(), EaseNamed(ease), false);
  return tween->SetUnscaled(realTime);
}

}  // namespace

Engine::TweenHandle FadeHudOut(Node* node, fp seconds, std::string_view ease, bool realTime) {
  return node ? FadeBar(*node, 1, 0.001f, seconds, ease, realTime) : nullptr;
}

void FadeHudIn(Node* node, bool realTime, OwnedTweens& owner) {
  if (!node) return;
  owner.Kill();
  const RPGBattleAttackConfig& config = AttackConfig();
  const int32_t ease = EaseNamed(config.hud_fade_in_ease).GetNumber();
  const float seconds = config.hud_fade_in_duration.AsFloat();
  const auto tweens = FadesAsGroup(*node) ? MVUINew::TweenTransAlpha(node, 1.0f, seconds, ease)
                                          : MVUI::TweenTransAlpha(node, 1.0f, seconds, ease);
  for (const auto& tween : tweens) owner.Add(tween->SetUnscaled(realTime));
}

// -- Set-up

void UnitBars::InitUIBarRoot(Node& root) {
  m_root = &root;
  m_status = root.Find("health_root");
  m_hasChanged = m_hasLost = false;
  m_changedShields.clear();
  UpdateStatusBarHP(false);
  UpdateEnergyBar();
  SetActiveSelf(m_status, false);
  if (Node* fill = FindPart(m_status, "hp_progress_bar/Slide Area/fg_sp")) {
    Widgets::SetImg(*fill, m_view.CardData().is_player ? "progress_rw_rpg_green" : "progress_rw_rpg_red");
  }
  for (const ShieldBarNames& names : kShieldBars) {
    m_shields[IndexOfShield(names.type)] = root.Find(names.root);
    UpdateShieldBar(names.type);
    SetActiveSelf(ShieldBar(names.type), false);
  }
}

void UnitBars::InitBossHPBar(Node* bar) {
  if (!bar) return;
  m_bossBar = bar;
  bar->SetActive(true);
  UpdateStatusBarHP(false);
  const int32_t type = m_view.CardData().type_id;
  if (Node* icon = bar->Find("boss_icon_img")) Widgets::SetImg(*icon, "414-" + std::to_string(type));
  if (Node* name = bar->Find("boss_name_lb")) Widgets::SetTextOneStr(*name, DocmData::GetCardNameById(type));
}

void UnitBars::InitBossFootHalo() {
  RPGBattleAttackDisplayerMgr::PlayEffectOnCharacter(
      &m_view.GetNode(), RPGBattleSkillShowModel::GetBuffEffectInfoById("boss_foot_halo").get());
}

void UnitBars::UnInitStatusBar() {
  m_pendingCatchUp.Stop();
  m_catchUp.Kill();
  CancelFadeOutStatusBar();
  CancelShieldBarFade();
  m_status = m_bossBar = nullptr;
  m_shields = {};
  Node* root = std::exchange(m_root, nullptr);
  SetActiveSelf(root, false);
  RPGBattleManager* manager = RPGBattleManager::Instance();
  if (root && manager && manager->screen.StatusBarPool()) manager->screen.StatusBarPool()->AddItem(root);
}

void UnitBars::SetUIBarRootActive(bool active) {
  SetActiveSelf(m_root, active);
}

// -- Health and energy

void UnitBars::NoteChange(int32_t hp, EnumShieldType shield) {
  if (!m_root) return;
  m_hasChanged = true;
  if (hp < 0) {
    m_hasLost = true;
    m_lostShare -= static_cast<float>(hp) / static_cast<float>(m_view.CardData().m_real_max_hp);
  }
  if (ShieldBar(shield) && !std::ranges::count(m_changedShields, shield)) m_changedShields.push_back(shield);
}

void UnitBars::ShowChanges() {
  if (!m_root) return;
  const bool hasLost = std::exchange(m_hasLost, false);
  if (!std::exchange(m_hasChanged, false)) {
    if (ShareOfHP() != m_shownShare) UpdateStatusBarHP(false);
    return;
  }
  UpdateStatusBarHP(hasLost);
  if (!m_bossBar && !m_view.GetLogicCharacter().IsAllianceHuntEnemy()) SetActiveSelf(m_status, true);
  CancelFadeOutStatusBar();
  SetBarAlpha(m_status, 1);
  Place();
  const std::vector<EnumShieldType> shields = std::exchange(m_changedShields, {});
  m_pendingFadeOut = m_view.Run(FadeOutLater(shields));
  for (const EnumShieldType shield : shields) {
    UpdateShieldBar(shield);
    CoroutineDelayShowShieldBar(shield);
  }
}

float UnitBars::ShareOfHP() const {
  const RPGBattleCard& card = m_view.CardData();
  return card.m_real_max_hp > 0 ? static_cast<float>(card.m_real_cur_hp) / static_cast<float>(card.m_real_max_hp) : 0;
}

void UnitBars::UpdateStatusBarHP(bool catchUp) {
  m_shownShare = ShareOfHP();
  SetFill(FindPart(m_status, "hp_progress_bar"), m_shownShare);
  m_pendingCatchUp.Stop();
  if (catchUp) {
    m_pendingCatchUp = m_view.Run(CatchUp(m_shownShare));
    return;
  }
  m_catchUp.Kill();
  m_lostShare = 0;
  SetFill(BackBar(), m_shownShare);
}

Node* UnitBars::BackBar() const {
  return m_bossBar ? m_bossBar->Find("boss_blood_progress_bar") : FindPart(m_status, "bg_progress_bar");
}

Engine::Routine UnitBars::CatchUp(float value) {
  co_await Engine::Seconds(m_bossBar ? 0 : AttackConfig().status_bar_hp_wait_tween_time.AsFloat());
  const float speed = AttackConfig().status_bar_hp_tween_speed.AsFloat();
  const float share = std::exchange(m_lostShare, 0.0f);
  const Ref<Node> bar = BackBar();
  const auto* progress = bar ? bar->Get<MVUIProgressBar>() : nullptr;
  if (!progress) co_return;
  const auto fadeIfDead = [this] {
    if (!m_view.CardData().is_dead) return;
    CancelFadeOutStatusBar();
    FadeOutStatusBar(false);
  };
  m_catchUp.Replace(Engine::Tweens::Count(progress->Value(), value, speed > 0 ? share / speed : 0,
                                          [bar](float fill) { SetFill(bar, fill); })
                        ->SetEase(EaseNamed(AttackConfig().status_bar_hp_tween_ease))
                        ->OnComplete(fadeIfDead));
}

void UnitBars::UpdateEnergyBar() {
  const RPGBattleCard& card = m_view.CardData();
  Node* bar = FindPart(m_status, "energy_progress_bar");
  SetActiveSelf(bar, card.is_player);
  if (card.is_dead || card.m_real_cur_hp <= 0 || card.m_max_energy <= 0) return;
  SetFill(bar, static_cast<float>(card.m_cur_energy) / static_cast<float>(card.m_max_energy));
}

// -- Fades

Engine::Routine UnitBars::FadeOutLater(std::vector<EnumShieldType> shields) {
  co_await Engine::Seconds(AttackConfig().status_bar_continue_duration.AsFloat());
  FadeOutStatusBar(false);
  for (const EnumShieldType shield : shields) CoroutineDelayHideShieldBar(shield);
}

void UnitBars::FadeOutStatusBar(bool realTime) {
  if (!m_status) return;
  if (!m_bossBar) m_lostShare = 0;
  const RPGBattleAttackConfig& config = AttackConfig();
  m_statusFade.Replace(FadeHudOut(m_status, config.status_bar_fade_duration, config.status_bar_fade_ease, realTime)
                           ->OnComplete([bar = m_status] { SetActiveSelf(bar, false); }));
}

void UnitBars::CancelFadeOutStatusBar() {
  m_pendingFadeOut.Stop();
  m_statusFade.Kill();
}

void UnitBars::FadeIn(bool realTime) {
  ShowChanges();
  FadeHudIn(m_status, realTime, m_statusFade);
}

void UnitBars::FadeOut(bool realTime) {
  ShowChanges();
  CancelFadeOutStatusBar();
  FadeOutStatusBar(realTime);
  CancelShieldBarFade();
  for (const ShieldBarNames& names : kShieldBars) CoroutineDelayHideShieldBar(names.type, true, realTime);
}

// -- Shields

Node* UnitBars::ShieldBar(EnumShieldType type) const {
  return IndexOfShield(type) < m_shields.size() ? m_shields[IndexOfShield(type)].Get() : nullptr;
}

void UnitBars::UpdateShieldBar(EnumShieldType type) {
  Node* bar = ShieldBar(type);
  if (!bar) return;
  const fp share = RemainingShieldPercent(m_view.CardData().round_buff_impact, type);
  SetFill(bar->Find(kShieldBars[IndexOfShield(type)].bar), share.AsFloat());
}

void UnitBars::UpdateIndependentBar(float fill) {
  SetFill(FindPart(ShieldBar(EnumShieldType::Independent), "independent_progress_bar"), fill);
}

void UnitBars::CoroutineDelayShowShieldBar(EnumShieldType type, bool fade, bool realTime, bool autoHide) {
  if (ShieldBar(type)) RunForShields(ShowShieldBar(type, fade, realTime, autoHide));
}

void UnitBars::CoroutineDelayHideShieldBar(EnumShieldType type, bool fade, bool realTime) {
  if (ShieldBar(type)) RunForShields(HideShieldBar(type, fade, realTime));
}

void UnitBars::RunForShields(Engine::Routine routine) {
  std::erase_if(m_shieldRoutines, [](const Engine::RoutineHandle& kept) { return !kept.IsRunning(); });
  m_shieldRoutines.push_back(m_view.Run(std::move(routine)));
}

Engine::Routine UnitBars::ShowShieldBar(EnumShieldType type, bool fade, bool realTime, bool autoHide) {
  const fp delay = fade ? AttackConfig().shield_bar_fade_in_delay : AttackConfig().shield_bar_in_delay;
  co_await Engine::Seconds(delay.AsFloat());
  Node* bar = ShieldBar(type);
  if (!bar) co_return;
  bar->SetActive(true);
  SetBarAlpha(bar, 1);
  if (fade) {
    const RPGBattleAttackConfig& config = AttackConfig();
    m_shieldFades.Add(
        FadeBar(*bar, 0, 1, config.shield_bar_fade_in_duration, config.shield_bar_fade_in_ease, realTime));
  }
  if (!autoHide) co_return;
  co_await Engine::Seconds(AttackConfig().shield_bar_continue_duration.AsFloat());
  CoroutineDelayHideShieldBar(type, fade, realTime);
}

Engine::Routine UnitBars::HideShieldBar(EnumShieldType type, bool fade, bool realTime) {
  const fp delay = fade ? AttackConfig().shield_bar_fade_out_delay : AttackConfig().shield_bar_out_delay;
  co_await Engine::Seconds(delay.AsFloat());
  const Ref<Node> bar = ShieldBar(type);
  if (bar && fade) {
    const RPGBattleAttackConfig& config = AttackConfig();
    m_shieldFades.Add(FadeHudOut(bar, config.shield_bar_fade_out_duration, config.shield_bar_fade_out_ease, realTime)
                          ->OnComplete([bar] { SetActiveSelf(bar, false); }));
  } else {
    SetActiveSelf(bar, false);
    SetBarAlpha(bar, 0);
  }
}

void UnitBars::CancelShieldBarFade() {
  for (const Engine::RoutineHandle& routine : std::exchange(m_shieldRoutines, {})) routine.Stop();
  m_shieldFades.Kill();
}

// -- Placement

void UnitBars::Place() {
  const Node* independent = ShieldBar(EnumShieldType::Independent);
  const bool isSeen = (m_status && m_status->IsActive()) || (independent && independent->IsActive());
  if (m_root && isSeen) SetBarPosition(*m_root, Anchor());
}

Vector3 UnitBars::Anchor() const {
  return m_view.GetNode().Position() + OffsetOf(AttackConfig().status_bar_position.list);
}

void UnitBars::SetBarPosition(Node& bar, Vector3 worldPoint) {
  const RPGBattleManager* manager = RPGBattleManager::Instance();
  const Engine::Camera* screenCamera = manager ? manager->screen.MainViewCamera() : nullptr;
  if (!screenCamera || !manager->scene_camera) return;
  bar.SetPosition(screenCamera->ScreenToWorld(manager->scene_camera->WorldToScreen(worldPoint)));
  bar.SetLocalPosition({bar.LocalPosition().x, bar.LocalPosition().y, 0});
}

}  // namespace CardView
