#pragma once

#include "cardbattle/sim/core/FixedPoint.h"

// A change of one number or switch of a unit that can be taken back later, whatever has happened to it since. A buff
// makes its changes when it is added and undoes them when it is removed:
//
//   m_changes.push_back(UndoableChange::Add(Impact().m_dodge, effect_value));
//
// The field must stand in something that lives as long as the battle, a card or a skill.
class UndoableChange {
 public:
  static UndoableChange Add(int32_t& sum, int32_t amount) {
    sum += amount;
    return {&sum, amount, [](void* field, int64_t added) { *static_cast<int32_t*>(field) -= added; }};
  }
  static UndoableChange Add(fp& sum, fp amount) {
    sum += amount;
    return {&sum, amount.m_rawValue,
            [](void* field, int64_t added) { *static_cast<fp*>(field) -= fp::FromRaw(added); }};
  }
  // The undo divides, which may leave a rounding error. A factor of 0 leaves 0 for good.
  static UndoableChange Multiply(fp& product, fp factor) {
    product *= factor;
    return {&product, factor.m_rawValue, Divide};
  }
  // Not reference-counted: the first undo writes `afterwards`, whatever else has changed the setting meanwhile.
  template <class Setting>  // a number, a switch or an enumeration
  static UndoableChange Set(Setting& setting, Setting value, Setting afterwards) {
    setting = value;
    return {&setting, static_cast<int64_t>(afterwards),
            [](void* field, int64_t written) { *static_cast<Setting*>(field) = static_cast<Setting>(written); }};
  }
  static UndoableChange SwitchOn(bool& flag) { return Set(flag, true, false); }

  bool IsForGood() const { return m_undo == Divide && m_amount == 0; }
  void Undo() const { m_undo(m_field, m_amount); }

 private:
  using UndoFunction = void (*)(void* field, int64_t amount);
  UndoableChange(void* field, int64_t amount, UndoFunction undo) : m_field(field), m_amount(amount), m_undo(undo) {}
  static void Divide(void* product, int64_t factor) { *static_cast<fp*>(product) /= fp::FromRaw(factor); }

  void* m_field;
  int64_t m_amount;
  UndoFunction m_undo;
};
