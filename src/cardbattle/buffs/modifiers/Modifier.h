#pragma once

#include <optional>

#include "cardbattle/buffs/core/Buff.h"
#include "cardbattle/buffs/core/UndoableChange.h"

class Modifier;

// One kind of buff. When it is added it acts on its holder, its giver or everybody in its reach:
//
//   {SpeedUpSkill, Holder, Add<&Impact::m_skill_speed_increase_value>, 0, UnitCue::SpeedUpSkillHud},
//
// The changes that the action records are undone when the buff is removed. The rest stays.
struct ModifierRow {
  // In reach are the holder and those whom the effect's rule picks.
  enum Whom : uint8_t { Holder, Giver, AllInReach };
  enum Trait : unsigned { EndsWithCast = 1, EndsWithGiver = 2, TextOnEach = 4 };

  int32_t effect_id;
  Whom whom;
  void (*act)(Modifier& buff, LogicCharacter* unit);
  unsigned traits = 0;
  // Floating text over the holder, once for each unit, or with TextOnEach over each unit.
  std::optional<UnitCue> text = {};
};

// The class of all these kinds.
class Modifier : public Buff {
 public:
  explicit Modifier(const ModifierRow* row) : m_row(row) {
    removed_when_giver_died = row->traits & ModifierRow::EndsWithGiver;
  }

  void OnAdded(const BuffEvent& event) override;
  void OnRemoved(const BuffEvent& event) override;

  // -- For the actions
  void Keep(UndoableChange change) { m_changes.push_back(change); }
  // The frames until the action itself. The product comes first here, so 3000 are 18 of them.
  int32_t Delay() const { return LogicBattleUtil::TimeToFrame(Row(0)) / 10000; }
  using Buff::Blow;
  using Buff::Calculator;
  using Buff::CastThirdSkillLater;
  using Buff::DoDamage;
  using Buff::InReach;
  using Buff::IsGiver;
  using Buff::KeepEffect;
  using Buff::PlaySound;
  using Buff::Roll;
  using Buff::ShowEffect;
  using Buff::Targets;
  using Buff::UseSourceSkill;
  using Buff::View;

 private:
  const ModifierRow* m_row;
  std::vector<UndoableChange> m_changes;
};

// The actions that many rows share. All but Set take the buff's value; the fields are those of the unit's aggregate.
namespace Modify {

using Impact = BSMBuffImpact;

inline Impact& ImpactOf(LogicCharacter* unit) {
  return unit->m_card->round_buff_impact;
}

template <auto Sum>
void Add(Modifier& buff, LogicCharacter* unit) {
  buff.Keep(UndoableChange::Add(ImpactOf(unit).*Sum, buff.effect_value));
}
template <auto Sum>
void AddShare(Modifier& buff, LogicCharacter* unit) {
  buff.Keep(UndoableChange::Add(ImpactOf(unit).*Sum, buff.Factor()));
}
template <auto Factor>
void Raise(Modifier& buff, LogicCharacter* unit) {
  buff.Keep(UndoableChange::Multiply(ImpactOf(unit).*Factor, Buffs::RaisedBy(buff.effect_value)));
}
template <auto Factor>
void Lower(Modifier& buff, LogicCharacter* unit) {
  buff.Keep(UndoableChange::Multiply(ImpactOf(unit).*Factor, Buffs::LoweredBy(buff.effect_value)));
}
// An attribute has a factor and a flat part. The effect says which of them the value is for.
template <auto Factor, auto Flat>
void RaiseEither(Modifier& buff, LogicCharacter* unit) {
  buff.effect_value_type != 0 ? Raise<Factor>(buff, unit) : Add<Flat>(buff, unit);
}
template <auto Factor, auto Flat>
void LowerEither(Modifier& buff, LogicCharacter* unit) {
  if (buff.effect_value_type != 0) return Lower<Factor>(buff, unit);
  buff.Keep(UndoableChange::Add(ImpactOf(unit).*Flat, -buff.effect_value));
}
template <auto... Flags>
void SwitchOn(Modifier& buff, LogicCharacter* unit) {
  (buff.Keep(UndoableChange::SwitchOn(ImpactOf(unit).*Flags)), ...);
}
// To the value, and back to what it is without buffs.
template <auto Number>
void Set(Modifier& buff, LogicCharacter* unit) {
  using Setting = std::remove_reference_t<decltype(ImpactOf(unit).*Number)>;
  buff.Keep(UndoableChange::Set(ImpactOf(unit).*Number, static_cast<Setting>(buff.effect_value), Setting{}));
}

}  // namespace Modify
