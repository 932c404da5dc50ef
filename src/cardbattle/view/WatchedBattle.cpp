/*
 * Finds what the picture needs about a unit, a wave list or a configuration value, without keeping
 * state of its own. A unit without a view gives null and a missing number 0.
 */
#include "cardbattle/view/WatchedBattle.h"

#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "engine/values/Text.h"
#include "ui/widgets/bars/MVUIProgressBar.h"

namespace CardView {

RPGBattleCharacter* ViewOf(const LogicCharacter* unit) {
  // The cast also gives null when the unit's shown object is of a type other than ShownUnit.
  const auto* shown = unit ? dynamic_cast<const ShownUnit*>(unit->m_show_character.get()) : nullptr;
  return shown ? shown->view.Get() : nullptr;
}

Node* NodeOf(const LogicCharacter* unit) {
  const RPGBattleCharacter* view = ViewOf(unit);
  return view ? &view->GetNode() : nullptr;
}

CharacterList UnitsOfAllWaves(const LogicBattleManager& battle) {
  // This is a copy, so appending the waves leaves the battle's own list alone.
  CharacterList units = battle.m_cur_left_wave_character;
  for (const CharacterList& wave : battle.m_right_character) units.insert(units.end(), wave.begin(), wave.end());
  return units;
}

Vector3 OffsetOf(const std::vector<fp>& numbers) {
  return {EntryOf(numbers, 1).AsFloat(), EntryOf(numbers, 2).AsFloat(), EntryOf(numbers, 3).AsFloat()};
}

Engine::Ease EaseNamed(std::string_view name) {
  if (name.empty()) return Engine::Ease::Linear;
  // The platform answers an unknown name with OutQuad.
  const Engine::Ease ease = Engine::Ease::ByName(name);
  // OutQuad is kept just when the name asks for it: "outQuad" stays OutQuad, while an unknown
  // "Wobble" becomes linear.
  const std::string lower = Engine::ToLower(name);
  const bool meansOutQuad = lower.starts_with("out") && lower.find("quad") != lower.npos;
  return ease.GetNumber() == Engine::Ease::OutQuad && !meansOutQuad ? Engine::Ease::Linear : ease;
}

void SetFill(Node* bar, float value) {
  if (auto* progress = bar ? bar->Get<MVUIProgressBar>() : nullptr) progress->SetValue(value);
}

}  // namespace CardView
