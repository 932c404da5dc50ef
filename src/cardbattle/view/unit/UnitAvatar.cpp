#include "cardbattle/view/unit/UnitAvatar.h"

#include <algorithm>
#include <utility>

#include "assets/resources/ResMgr.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "core/bus/MsgManager.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Value.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/TriggerOrPlay.h"
#include "ui/widgets/pictures/SetImg.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "worldmap/effects/ParticleSystemUnscaledTime.h"

namespace CardView {
namespace {

struct GuideHandState {
  Ref<Node> hand;
};

void RunOnRealTime(CardBattleEntity& effect) {
  effect.GetObject()->GetOrAdd<ParticleSystemUnscaledTime>()->SetUseUnscaledTime(true);
}

float ShareOfGauge(int32_t value, int32_t max) {
  return max > 0 ? static_cast<float>(value) / static_cast<float>(max) : 0;
}

}  // namespace

void UnitAvatar::InitAvatar(Node& item) {
  ReleaseAvatarEffect();
  m_item = &item;
  m_shownHP = -1;
  const auto setIcon = [&](std::string_view path, const std::string& name) {
    if (Node* node = item.Find(path); node && !name.empty()) Widgets::SetImg(*node, name);
  };
  const RPGBattleCard& card = m_view.CardData();
  setIcon("hero_root/icon_btn", card.m_icon_name);
  setIcon("hero_root/attribute_img", card.m_camp_icon);
  setIcon("hero_root/quality_img", card.m_stage_bg_icon);
  SetActiveSelf(item.Find("hero_root/star_list"), false);
  SetHeroIconBtn(true);
  ResetAvatarGray();
  UpdateAvatarHP();
  UpdateAvatarEnergy();
}

void UnitAvatar::SetHeroIconBtn(bool enabled) {
  const Node* button = FindPart(m_item, "hero_root/icon_btn");
  if (auto* handler = button ? button->Get<MVUIEvent>() : nullptr) handler->SetEnabled(enabled);
}

void UnitAvatar::Paint(Engine::Colour colour) {
  if (!m_item) return;
  for (auto* image : m_item->GetAllBelow<Engine::Image>(true)) UiFacade::GraphicColour().set(*image, colour);
}

void UnitAvatar::UpdateAvatarHP() {
  const RPGBattleCard& card = m_view.CardData();
  const float share = ShareOfGauge(card.m_real_cur_hp, card.m_real_max_hp);
  if (std::exchange(m_shownHP, share) != share) SetFill(FindPart(m_item, "hero_root/hp_progress_bar"), share);
}

void UnitAvatar::UpdateAvatarEnergy() {
  if (IsOnHook()) return;
  const RPGBattleCard& card = m_view.CardData();
  SetFill(FindPart(m_item, "hero_root/energy_progress_bar"), ShareOfGauge(card.m_cur_energy, card.m_max_energy));
}

void UnitAvatar::ShowReady(bool isReady) {
  if (!m_item || std::exchange(m_isReady, isReady) == isReady) return;
  if (m_readyEffect) return m_readyEffect.SetShow(isReady);
  Node* root = FindPart(m_item, "hero_root/eff_root");
  if (!root) return;
  m_readyEffect = RpgBattleEffectPool::LoadEffect(MapConfig().avtar_skill_can_press_effect, *root);
  m_readyEffect.WhenLoaded([](CardBattleEntity& effect) {
    effect.SetLocalPos({});
    RunOnRealTime(effect);
    const Node* animated = effect.GetObject()->Find("eff_root");
    if (auto* animator = animated ? animated->Get<Engine::Animator>() : nullptr) {
      UiRoot::TriggerOrPlay(*animator, RPGBattleConfig::GetAvatarEffectName(EnumAvatarEffectType::NoneToFull));
    }
  });
}

void UnitAvatar::ReleaseAvatarEffect() {
  std::exchange(m_readyEffect, {}).Destroy();
  m_isReady = false;
}

void UnitAvatar::LoadGuideAvatarEffect() {
  if (!m_item || m_guideEffect.WasTaken()) return;
  m_guideEffect = RpgBattleEffectPool::LoadEffect(MapConfig().avtar_skill_guide_effect, *m_item);
  m_guideEffect.WhenLoaded(&RunOnRealTime);
}

void UnitAvatar::TellGuideOfFullEnergy() const {
  const RPGBattleCard& card = m_view.CardData();
  const LogicBattleManager& battle = *card.mLogicBattleManager;
  const auto& guidedFloors = RPGBattleConfig::GetGuideConfig().need_send_can_cast_skill_all_floor;
  if (std::ranges::count(guidedFloors, battle.m_floor_id) && battle.CheckNewhandAllCanCastSkill()) {
    MsgManager::BroadcastToLua("user:move_camera_end_can_cast_skill", "");
  }
  MsgManager::BroadcastToLua("user:action_check_card_battle_skill_guide", std::to_string(card.type_id));
}

void UnitAvatar::LoadWeakGuideHand(Node& parent) {
  if (Node* hand = Engine::FreshState<GuideHandState>().hand) {
    hand->SetParent(&parent);
    hand->SetLocalPosition({});
    return hand->SetActive(true);
  }
  const auto keep = [](Engine::Value, Node* hand) { Engine::FreshState<GuideHandState>().hand = hand; };
  ResMgr::LoadEffect("ui_effect/card_battle_weak_guide", keep, {}, &parent);
}

}  // namespace CardView
