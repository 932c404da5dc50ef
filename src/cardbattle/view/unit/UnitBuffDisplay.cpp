/*
 * Keeps three displays of a unit's buffs in step: held effects filed under the buff's id, a
 * counted list of icon ids drawn into a list widget, and a single gauge for the weakness marks.
 * AddBuff and RemoveBuff drive them and read the same icon fields of the buff, so those fields
 * must stay the same between the two calls or the counts drift. InitBuffIconList supplies the row;
 * icons counted before that are kept and drawn once it arrives.
 */
#include "cardbattle/view/unit/UnitBuffDisplay.h"

#include <algorithm>
#include <utility>

#include "cardbattle/buffs/calculator/BSMBuffShield.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "cardbattle/view/unit/UnitBars.h"
#include "engine/canvas/Image.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Value.h"
#include "ui/widgets/groups/MVUIList.h"
#include "ui/widgets/pictures/SetImg.h"

namespace CardView {
namespace {

bool HasOrdinaryIcons(const BSMBuffBase& buff) {
  return buff.effect_from != EnumBSMEffectFrom::MainArtifact && !buff.special_show_icon;
}

// The record for the buff's skill wins over its general one.
EffectInfo EffectRecordOf(const BSMBuffBase& buff) {
  EffectInfo record;
  if (buff.source_skill) {
    record = BSMBuffUtil::GetBuffEffectInfoByBuff(&buff, std::to_string(buff.source_skill->skill_index));
  }
  // Without a source skill, or with no record for its index, the general lookup decides. Its
  // result can be empty too, which PlayEffects checks for.
  return record ? record : BSMBuffUtil::GetBuffEffectInfoByBuff(&buff);
}

}  // namespace

void UnitBuffDisplay::InitBuffIconList(Node* row) {
  m_row = row;
  UpdateBuffIconList();
}

void UnitBuffDisplay::End() {
  // The exchange empties the member first, so no returned handle stays behind in the map.
  for (const auto& [buff, effect] : std::exchange(m_effects, {})) effect.Return();
  m_weaknessGauge.Return();
  m_fade.Kill();
  m_row = nullptr;
}

// -- Effects

void UnitBuffDisplay::AddBuff(const BSMBuffBase& buff) {
  if (HasOrdinaryIcons(buff)) AddShowIconBuff(buff);
  if (!buff.special_show) PlayEffects(buff);
  if (buff.giver_card) {
    RPGBattleMusicManager::PlayBattleSound(BattleSound::BuffStart, *buff.giver_card->m_card, buff.effect_id);
  }
}

void UnitBuffDisplay::PlayEffects(const BSMBuffBase& buff) {
  // Weakness marks share one gauge instead of having an effect each. The nullptr says that no buff
  // is leaving.
  if (buff.effect_id == EnumBSMBuffType::Weakness) return UpdateWeaknessGauge(nullptr);
  const EffectInfo record = EffectRecordOf(buff);
  if (!record) return;
  CharacterList units = {&m_view.GetLogicCharacter()};
  // IsShield() has to guard the cast, since static_cast checks nothing at run time. Such a shield
  // plays on the units of its own list, not just on this one.
  if (buff.effect_id == EnumBSMBuffType::PhyscialShield && buff.IsShield()) {
    units = static_cast<const BSMBuffShield&>(buff).m_affect_character_list;
  } else if (record->effect_play_target == EffectPlayTarget::BuffGiver) {
    units = {buff.giver_card};
  }
  // Each unit adds an entry under the same key: a shield over three units files three effects
  // under one buff id.
  for (const LogicCharacter* unit : units) {
    m_effects.emplace(buff.buff_id, RPGBattleAttackDisplayerMgr::PlayEffectOnCharacter(NodeOf(unit), record.get()));
  }
}

void UnitBuffDisplay::RemoveBuff(const BSMBuffBase& buff) {
  if (HasOrdinaryIcons(buff)) RemoveShowIconBuff(buff);
  RemoveBuffEffect(buff);
  // The buff may still be in the card's list at this point, so it is passed along to be left out
  // of the count.
  if (buff.effect_id == EnumBSMBuffType::Weakness) UpdateWeaknessGauge(&buff);
}

// Each pass takes one entry out of the multimap. The loop ends when extract finds no more, so
// effects on several units go together.
void UnitBuffDisplay::RemoveBuffEffect(const BSMBuffBase& buff) {
  while (const auto entry = m_effects.extract(buff.buff_id)) entry.mapped().Return();
}

void UnitBuffDisplay::UpdateWeaknessGauge(const BSMBuffBase* leaving) {
  // This is a copy, so the filter below leaves the card's own list alone.
  std::vector<BSMBuffBase*> marks = m_view.CardData().buff_list;
  std::erase_if(marks,
                [&](const auto* buff) { return buff == leaving || buff->effect_id != EnumBSMBuffType::Weakness; });
  // The gauge is only hidden, not returned, so the next mark can show it again without loading a
  // new one.
  if (marks.empty()) return SetWeaknessEffectActive(false);
  if (!m_weaknessGauge) {
    m_weaknessGauge = RPGBattleAttackDisplayerMgr::PlayEffectOnCharacter(
        &m_view.GetNode(), EffectRecordOf(*marks.front()).get(), {.ignore_close_effect = true});
  }
  SetWeaknessEffectActive(true);
  const LogicCharacter* giver = marks.front()->giver_card;
  const int32_t* max =
      giver ? giver->m_card->round_buff_impact.buff_max_count_dict.Find(EnumBSMBuffType::Weakness) : nullptr;
  // The cast keeps the fraction: 2 marks of at most 5 fill 0.4 of the gauge. Without a giver, an
  // entry or a positive maximum the gauge shows full.
  const float fill = max && *max > 0 ? static_cast<float>(marks.size()) / static_cast<float>(*max) : 1;
  // The fill is captured by value because the callback may run after this method has returned.
  m_weaknessGauge.WhenLoaded([fill](CardBattleEntity& gauge) {
    const Node* node = gauge.GetObject()->Find("Canvas/Image");
    if (auto* image = node ? node->Get<Engine::Image>() : nullptr) image->SetFillAmount(fill);
  });
}

// -- Icons

void UnitBuffDisplay::CountIcons(const BSMBuffBase& buff, int32_t change) {
  if (IsOnHook() || !buff.show_icon) return;
  const size_t before = m_icons.size();
  for (const int32_t id : buff.buff_icon_list) {
    const auto icon = std::ranges::find(m_icons, id, &Icon::id);
    // The first buff with an icon appends it and later ones raise its count. With two buffs on
    // icon 7 the count is 2; the first removal leaves 1 and the icon stays, the second erases it.
    // Removing an unlisted id does nothing.
    if (icon == m_icons.end()) {
      if (change > 0) m_icons.push_back({id, 1});
    } else if ((icon->buffs += change) < 1) {
      m_icons.erase(icon);
    }
  }
  // A call either only adds or only removes, so an unchanged size means unchanged icons and needs
  // no redraw.
  if (m_icons.size() != before) UpdateBuffIconList();
}

void UnitBuffDisplay::UpdateBuffIconList() {
  auto* list = m_row ? m_row->Get<MVUIList>() : nullptr;
  if (!list) return;
  const auto showSprite = [](Node* item, Engine::Value id, int32_t) {
    if (Node* image = item->Find("bg_img")) Widgets::SetImg(*image, "423-" + id.Text());
  };
  for (const Icon& icon : m_icons) {
    // Ids below 1 take up a place in the row but get no picture, hence no callback.
    icon.id < 1 ? list->AddItems("empty_item", {icon.id}, {}) : list->AddItems("buff_item", {icon.id}, showSprite);
  }
  list->UpdateView();
}

void UnitBuffDisplay::PlaceIcons() {
  if (!m_row || m_icons.empty()) return;
  // This sets the position afresh, and must come first: the offset below is added to the result,
  // and would pile up from call to call otherwise. A row 40 high is lifted by another 20.
  UnitBars::SetBarPosition(*m_row, m_view.bars.Anchor());
  const Vector3 halfHeight(0, m_row->Rect() ? m_row->Rect()->Size().y / 2 : 0, 0);
  m_row->SetLocalPosition(m_row->LocalPosition() + OffsetOf(AttackConfig().buff_icon_list_offset) + halfHeight);
}

void UnitBuffDisplay::FadeIconsIn(bool realTime) {
  FadeHudIn(m_row, realTime, m_fade);
}

void UnitBuffDisplay::FadeIconsOut(bool realTime) {
  const RPGBattleAttackConfig& config = AttackConfig();
  m_fade.Replace(FadeHudOut(m_row, config.status_bar_fade_duration, config.status_bar_fade_ease, realTime));
}

}  // namespace CardView
