#pragma once

#include <map>
#include <optional>
#include <string>

#include "app/BattleContent.h"
#include "app/cardbattle/BattleGame.h"
#include "data/tables/BattleRecords.h"
#include "support/ScopedPort.h"

// The sample's battles with what the sample lacks: titans with twins, ultimates that summon, clone and lay bombs, a
// bomb's model, and texts of a test's own in place of the sample's.
struct RichBattle : BattleGame {
  RichBattle();
  ~RichBattle() override;

  // Two waves against heroes with full energy, whose ultimates bring all of that onto the field.
  static Input CrowdedWaves();
  // For 200 frames, with an icon, through a skill with plain factors.
  static void Give(int32_t kind, LogicCharacter& giver, LogicCharacter& holder, int32_t value = 3000);
  void UseText(const std::string& name, const std::string& text);  // "skill_show" or "buff_effect"

 private:
  struct Tables : GameBattleTables {
    const GameMaxHero* GetMaxHeroByID(int32_t id) const override;
    const BattleTitan* GetTitanByID(int32_t id) const override;
    const CardSkillCobra* GetCardSkillCobraByID(int32_t id) const override;

    std::map<int32_t, BattleTitan> titans;
    std::map<int32_t, CardSkillCobra> skills;
  };
  struct Host : GameBattleHost {
    std::optional<std::string> ReadText(std::string_view name) override;

    std::map<std::string, std::string, std::less<>> texts;
  };

  static void ReloadTexts();

  Tables m_tables;
  Host m_host;
  ScopedPort<BattleTables> m_tablesPlug{&m_tables};
  ScopedPort<BattleHost> m_hostPlug{&m_host};
};
