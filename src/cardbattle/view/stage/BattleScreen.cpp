/*
 * Ties a battle to the page that the scripts provide. Open looks up parts of that page, hands the
 * heroes' views their avatars and fills a pool from which the units' bars are drawn; the wave
 * routines later send messages or hang a banner on the same page. Until Open has set up the pool,
 * InitCharacterBar quietly does nothing. Release gives back the banner and the bars and returns
 * the object to its unopened state.
 */
#include "cardbattle/view/stage/BattleScreen.h"

#include <utility>

#include "base/runtime/GameMistakes.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "core/bus/MsgManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Value.h"
#include "ui/root/paths/Names.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/groups/MVUIList.h"
#include "ui/widgets/layout/MVUILayout.h"

namespace CardView {

void BattleScreen::Open(Node& screen, const LogicBattleManager& battle) {
  m_isOpen = true;
  m_camera = MVUIManager::uiCamera();
  // Opening the same node again keeps the pool, and views that already have a bar are passed over.
  const bool isNew = std::exchange(m_screen, &screen).Get() != &screen;
  ShowAvatars(battle.m_heroes);
  Node* barRoot = screen.Find("hero_battle_main_full_page/body/status_bar_root/content_root");
  if (!barRoot) {
    LogMistake("The battle screen has no root for the status bars");
  } else if (isNew || !m_barPool) {
    // The bars of a battle that was released in this very frame are still there.
    for (Node* bar : std::vector(barRoot->Children())) {
      if (Engine::IsDoomed(*bar)) Engine::DestroyNow(bar);
    }
    m_barPool.emplace().Init(barRoot);
    m_barPool->SetOtherDeactive();
    barRoot->SetActive(true);
  }
  for (const LogicCharacter* unit : UnitsOfAllWaves(battle)) {
    if (RPGBattleCharacter* view = ViewOf(unit)) InitCharacterBar(*view);
  }
  MVUILayout::UpdateView(&screen);
}

// They run in the reverse order of the side.
void BattleScreen::ShowAvatars(const CharacterList& heroes) {
  const Node* listNode = m_screen->Find("hero_battle_main_full_page/foot/hero_root/hero_list");
  auto* list = listNode ? listNode->Get<MVUIList>() : nullptr;
  if (!list) return LogMistake("The battle screen has no list of heroes");
  std::vector<Engine::Value> views;
  for (auto hero = heroes.rbegin(); hero != heroes.rend(); ++hero) views.emplace_back(ViewOf(*hero));
  const auto last = static_cast<int32_t>(views.size()) - 1;
  list->AddItems("hero_detail_item", std::move(views), [last](Node* item, Engine::Value view, int32_t index) {
    // Undoes the reversal in the name: of three heroes, the item at index 0 shows hero 2 and is
    // named with 2 - 0 = 2.
    item->SetName(MVUI::SetParams(item->Name(), {last - index}));
    item->SetActive(false);
    item->SetActive(true);
    if (auto* hero = static_cast<RPGBattleCharacter*>(view.AsObject())) hero->avatar.InitAvatar(*item);
  });
  list->UpdateView();
}

void BattleScreen::InitCharacterBar(RPGBattleCharacter& view) {
  // A battle on hook gets no bars, a pool may have lost its parent node, and a view gets its bar
  // just once.
  if (IsOnHook() || !m_barPool || !m_barPool->GetParent() || view.bars.HasBarRoot()) return;
  Node* item = m_barPool->GetItem("player_root");
  if (!item) return;
  view.bars.InitUIBarRoot(*item);
  if (const RPGBattleCard& card = view.CardData(); card.is_boss) {
    const EnumRPGBattleType type = card.mLogicBattleManager->m_battle_type;
    if (type == EnumRPGBattleType::ForeignLandMaster) view.bars.InitBossHPBar(foreignLandMasterBossHpBar);
    if (type == EnumRPGBattleType::ForeignLandRobber) view.bars.InitBossFootHalo();
  }
  view.buffs.InitBuffIconList(item->Find("buff_list"));
}

void BattleScreen::Release() {
  // Banner and bars must go back before the assignment below wipes the members. That also forgets
  // foreignLandMasterBossHpBar, which has to be set again for the next such battle.
  m_banner.Return();
  if (m_barPool) m_barPool->ClearAllItem();
  *this = {};
}

Engine::Camera* BattleScreen::MainViewCamera() const {
  return m_camera;
}

Engine::Routine BattleScreen::ShowCurWaveInfo(int32_t wave, int32_t waves) {
  co_await Engine::Seconds(EntryOf(MapConfig().refresh_show_cur_wave_wait_time, wave).AsFloat());
  if (waves > 1) {
    MsgManager::BroadcastToLua("HeroBattleMain:action_show_cur_wave",
                               Engine::Format(R"({{"cur_wave":{0},"total_wave":{1}}})", wave, waves));
  } else {
    MsgManager::BroadcastToLua("HeroBattleMain:action_hide_wave", "");
  }
}

Engine::Routine BattleScreen::ShowWaveBanner(int32_t wave) {
  // The old banner goes before the wait, not after it.
  m_banner.Return();
  co_await Engine::Seconds(EntryOf(MapConfig().round_wait_time, wave).AsFloat());
  // Looked up after the wait, since the screen may have closed meanwhile.
  Node* page = FindPart(m_screen, "hero_battle_main_full_page");
  if (!page) co_return;
  m_banner = RpgBattleEffectPool::LoadEffect(MapConfig().round_anim_name, *page);
  // The animator can't be reached until the banner has loaded, so the wave's animation is chosen
  // in the callback.
  m_banner.WhenLoaded([wave](CardBattleEntity& banner) {
    auto* animator = banner.GetObject()->GetBelow<Engine::Animator>();
    if (animator) animator->Play(RPGBattleMapUtil::GetRoundAnimName(wave));
  });
}

}  // namespace CardView
