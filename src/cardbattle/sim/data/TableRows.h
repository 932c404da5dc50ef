#pragma once

#include <cstddef>

#include "cardbattle/sim/BattleTables.h"
#include "cardbattle/sim/core/FixedPoint.h"

// Rows and lists of the game tables that a running battle cannot do without. The battle's set-up has checked that they
// exist (InputCheck.h); these throw KeyMissing if the tables have lost them since.
namespace TableRows {

const GameMaxHero& Hero(int32_t type_id);
const BattleTitan& Titan(int32_t type_id);
int32_t Basic(std::size_t position);  // of "game_basic_cobra"
const BattleConstCobra& Const();

// Their distances, factors and times are whole ten-thousandths, like those of the battle's input.
constexpr fp Scaled(int32_t value) {
  return fp(value) / fp::_10000;
}

}  // namespace TableRows
