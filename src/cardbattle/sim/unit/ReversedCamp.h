#pragma once

#include "cardbattle/sim/data/RPGBattleCard.h"

// As long as it lives, a charmed unit takes its own side for the enemy. Put it around target queries.
class ReversedCamp {
 public:
  explicit ReversedCamp(RPGBattleCard* card) : m_card(card), m_isPlayer(card->is_player) {
    card->ReverseCampIfCharmed();
  }
  ~ReversedCamp() { m_card->is_player = m_isPlayer; }
  ReversedCamp(const ReversedCamp&) = delete;
  ReversedCamp& operator=(const ReversedCamp&) = delete;

 private:
  RPGBattleCard* m_card;
  bool m_isPlayer;
};
