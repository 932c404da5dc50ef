/*
 * Runs a row's action on the holder, the giver or each unit in reach when the buff arrives, and
 * takes the recorded changes back when it is removed.
 */
#include "cardbattle/buffs/modifiers/Modifier.h"

#include <algorithm>
#include <utility>

void Modifier::OnAdded(const BuffEvent& event) {
  if (m_row->traits & ModifierRow::EndsWithCast) Buff::OnAdded(event);
  if (m_row->whom != ModifierRow::AllInReach) {
    m_row->act(*this, m_row->whom == ModifierRow::Holder ? target_card : giver_card);
    if (m_row->text) View().Play(target_card, *m_row->text);
    return;
  }
  for (LogicCharacter* unit : InReach()) {
    m_row->act(*this, unit);
    if (m_row->text) View().Play(m_row->traits & ModifierRow::TextOnEach ? unit : target_card, *m_row->text);
  }
}

void Modifier::OnRemoved(const BuffEvent& event) {
  Buff::OnRemoved(event);
  // The member list is emptied before anything is undone, so a repeated removal finds no changes
  // to undo twice.
  const std::vector<UndoableChange> changes = std::exchange(m_changes, {});
  if (std::ranges::any_of(changes, &UndoableChange::IsForGood)) NameLoss(target_card);
  for (const UndoableChange& change : changes) change.Undo();
}
