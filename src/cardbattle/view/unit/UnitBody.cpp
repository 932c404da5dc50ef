#include "cardbattle/view/unit/UnitBody.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/EffectComponents.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "engine/animation/Animator.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "ui/facade/scene/MaterialValues.h"
#include "ui/root/paths/Searches.h"

namespace CardView {

using Engine::Animator;
using Engine::AnimatorUpdateMode;

Node& UnitBody::Root() const {
  return m_view.GetNode();
}

void UnitBody::FindAnimator() {
  m_animator = Root().GetBelow<Animator>(true);
  ReceiveEventsOf(m_animator);
}

void UnitBody::SetTwinTrans(Node& twin) {
  m_twin = &twin;
  twin.SetActive(false);
  ReceiveEventsOf(twin.GetBelow<Animator>(true));
}

void UnitBody::ReceiveEventsOf(Animator* animator) {
  if (animator) animator->GetNode().GetOrAdd<AnimationEventReceiver>()->go = &Root();
}

void UnitBody::RestoreModel() {
  Engine::DestroyNow(m_twin);
  SetRoleShow();
  SetBodyActive(true);
  if (m_speedBeforeTeleport) SetSkinActive(true);
  m_animator = Root().GetBelow<Animator>(true);
  SetOnRealTime(false);
  if (m_animator) m_animator->speed = 1;
  if (Root().ChildCount() > 0) Root().Child(0)->SetLocalScale({1, 1, 1});
}

void UnitBody::End() {
  m_turn.Kill();
  m_reviveTweens.Kill();
  ReleaseBossEffect();
}

// -- Place and direction

void UnitBody::Place() {
  Root().SetPosition(m_view.GetLogicCharacter().GetPosition().ToVector3());
  SetEulerAngles(m_view.CardData().mModelAngle);
}

void UnitBody::SetEulerAngles(int32_t degrees) {
  m_turn.Kill();
  Root().SetLocalEuler({0, static_cast<float>(degrees), 0});
}

void UnitBody::SetRotation(const Engine::Quaternion& rotation) {
  m_turn.Kill();
  Root().SetRotation(rotation);
}

void UnitBody::Rotate(Vector3 direction) {
  if (direction == Vector3()) return;
  const Vector3 angles = Engine::Quaternion::LookRotation(direction).Euler();
  m_turn.Replace(Engine::Tweens::RotateLocalTo(&Root(), angles, 0.2f)->SetId(m_view.CardData().id));
}

// -- Animations

std::string UnitBody::GetAnimationName(std::string_view state) const {
  const RPGBattleCard& card = m_view.CardData();
  if (card.round_buff_impact.m_form != 0) return std::string(state) + std::to_string(card.round_buff_impact.m_form);
  return card.m_deform.empty() ? std::string(state) : std::string(state) + "_" + card.m_deform;
}

void UnitBody::Play(std::string_view state, int32_t layer, float normalizedTime) {
  if (m_animator) m_animator->Play(GetAnimationName(state), layer, normalizedTime);
}

void UnitBody::PlayIdleAction(bool restart) {
  restart ? Play("idle", 0, 0) : Play("idle");
}

void UnitBody::PlayWalkAction(EnumWalkActionType type) {
  constexpr const char* kStates[] = {"walk", "moveup", "movedown"};
  if (!m_view.CardData().is_boss && type != EnumWalkActionType::None) Play(kStates[static_cast<int32_t>(type) - 1]);
}

void UnitBody::PlayShowActionTwice() {
  m_view.Run(ShowTwice());
}

Engine::Routine UnitBody::ShowTwice() {
  Play("show");
  co_await Engine::NextFrame();
  float length = 0;
  if (m_animator && !m_animator->CurrentClips().empty()) length = m_animator->CurrentState().length;
  co_await Engine::Seconds(length);
  if (m_animator) m_animator->Play("show", -1, 0);
}

void UnitBody::PlaySkillAction(std::string_view trigger) {
  m_skillTrigger = trigger;
  if (m_animator) m_animator->SetTrigger(trigger);
}

void UnitBody::ResetSkillTrigger() {
  if (m_animator && !m_skillTrigger.empty()) m_animator->ResetTrigger(m_skillTrigger);
}

void UnitBody::StopAllTrigger() {
  for (const char* trigger : {"0", "1", "2", "3"}) {
    if (m_animator) m_animator->ResetTrigger(trigger);
  }
}

// -- Speed

void UnitBody::SetAnimatorSpeed(float speed) {
  m_baseSpeed = speed;
  UpdateAnimatorSpeed();
}

void UnitBody::UpdateAnimatorSpeed() {
  const LogicCharacter& unit = m_view.GetLogicCharacter();
  float speed = m_baseSpeed;
  if (unit.m_cur_state == EnumCharacterState::Attack && unit.m_displayer &&
      unit.m_displayer->m_skill->affectedByAccelerate) {
    speed *= std::max(0.0f, 1 + static_cast<float>(unit.m_card->TotalAccelerateSkill()) / 10000);
  }
  const float tolerance =
      std::max(1e-6f * std::max(std::abs(speed), std::abs(m_lastSpeed)), 8 * std::numeric_limits<float>::denorm_min());
  if (std::abs(speed - m_lastSpeed) >= tolerance) m_lastSpeed = speed;
  const float shown = unit.mLogicBattleManager->m_time.IsPaused() ? 0 : m_lastSpeed;
  if (std::exchange(m_shownSpeed, shown) != shown && m_animator) m_animator->speed = shown;
}

void UnitBody::SetPlaySpeed(float speed) {
  if (m_animator && m_animator->updateMode == AnimatorUpdateMode::Unscaled) SetAnimatorSpeed(speed);
}

void UnitBody::SetOnRealTime(bool onRealTime) {
  if (m_animator) m_animator->updateMode = onRealTime ? AnimatorUpdateMode::Unscaled : AnimatorUpdateMode::Normal;
}

// -- What of the model is seen

void UnitBody::SetBodyActive(bool active) {
  SetActiveSelf(Root().Find("Revise"), active);
}

void UnitBody::SetRoleHide() {
  for (Node* child : Root().Children()) {
    if (child->IsActive()) m_hiddenChildren.emplace_back(child);
  }
  for (Node* child : m_hiddenChildren) SetActiveSelf(child, false);
}

void UnitBody::SetRoleShow() {
  for (Node* child : std::exchange(m_hiddenChildren, {})) SetActiveSelf(child, true);
}

void UnitBody::SetSkinActive(bool active) {
  const Node* skin = Root().Find("Revise/skin");
  for (int index = 0; skin && index < skin->ChildCount(); ++index) skin->Child(index)->SetActive(active);
}

void UnitBody::TeleportBefore() {
  if (!m_speedBeforeTeleport) m_speedBeforeTeleport = m_baseSpeed;
  SetAnimatorSpeed(0);
  SetSkinActive(false);
}

void UnitBody::TeleportAfter() {
  SetAnimatorSpeed(std::exchange(m_speedBeforeTeleport, std::nullopt).value_or(m_baseSpeed));
  SetSkinActive(true);
}

void UnitBody::ChangeTwin() {
  Node* body = Root().Find("Revise");
  if (!body || !m_twin || !m_animator || m_animator->CurrentClips().empty()) return;
  const float time = m_animator->CurrentState().normalizedTime;
  const AnimatorUpdateMode mode = m_animator->updateMode;
  const bool isTwin = m_view.CardData().round_buff_impact.change_to_twin;
  body->SetActive(!isTwin);
  m_twin->SetActive(isTwin);
  m_animator = (isTwin ? m_twin.Get() : body)->GetBelow<Animator>(true);
  if (!m_animator) return;
  m_animator->speed = m_shownSpeed;
  m_animator->updateMode = mode;
  m_animator->Play("skill1", 0, time);
}

// -- Entrances

void UnitBody::PlayBossComeEffect() {
  const bool isFirstWave = m_view.CardData().mLogicBattleManager->m_cur_right_wave < 2;
  const fp wait = isFirstWave ? MapConfig().boss_appear_wait_time : MapConfig().other_wave_boss_appear_wait_time;
  m_view.Run(ComeAsBoss(wait.AsFloat()));
}

Engine::Routine UnitBody::ComeAsBoss(float wait) {
  co_await Engine::Seconds(wait);
  SetBodyActive(true);
  PlayBossComeAnimationAndEffect();
}

void UnitBody::PlayBossComeAnimationAndEffect() {
  ReleaseBossEffect();
  const RPGBattleCard& card = m_view.CardData();
  if (!card.is_boss) return;
  if (m_animator) m_animator->animatesOffScreen = true;
  Play("boss_appear");
  m_bossEffect = RpgBattleEffectPool::LoadEffect(RPGBattleMapUtil::GetBossComeEffectName(card.type_id), Root());
  Node* shadow = MVUI::FindTrans(&Root(), "shadow");
  m_bossShadowEffect = RpgBattleEffectPool::LoadEffect(RPGBattleMapUtil::GetBossComeShadowEffectName(card.type_id),
                                                       shadow ? *shadow : Root());
}

void UnitBody::ReleaseBossEffect() {
  m_bossEffect.Return();
  m_bossShadowEffect.Return();
}

void UnitBody::Revive() {
  m_view.Run(RiseAndLand());
}

Engine::Routine UnitBody::RiseAndLand() {
  const RPGBattleAttackConfig config = AttackConfig();
  const float up = config.revive_up_duration.AsFloat(), down = config.revive_down_duration.AsFloat();
  const auto lift = [this](fp distance, float seconds, const std::string& ease) {
    const float end = Root().Position().y + distance.AsFloat();
    m_reviveTweens.Add(Engine::Tweens::MoveAxisTo(&Root(), 1, end, seconds)->SetEase(EaseNamed(ease)));
  };
  Play("hit");
  co_await Engine::Seconds(config.revive_delay_up.AsFloat());

  m_reviveTweens.Add(MVUI::TweenMaterialFloat(&Root(), "_TurnWhite", 1.0f, up));
  RPGBattleEffectInfo glow;
  glow.id = "xxx";
  glow.fileName = "rpggeneral/Eff_tank_3_skill01_chufa";
  glow.duration = (config.revive_up_duration * fp::_10000).AsInt();
  RPGBattleAttackDisplayerMgr::PlayEffectOnCharacter(&Root(), &glow);
  lift(config.revive_up_distance, up, config.revive_up_ease);
  co_await Engine::Seconds(up + config.revive_stay_duration.AsFloat());

  lift(-config.revive_up_distance, down, config.revive_down_ease);
  MVUI::SetMaterialFloat(&Root(), "_Opacity", 0);
  m_reviveTweens.Add(MVUI::TweenMaterialFloat(&Root(), "_TurnWhite", 0.0f, up));
  m_reviveTweens.Add(MVUI::TweenMaterialFloat(&Root(), "_Opacity", 1.0f, up));
}

}  // namespace CardView
