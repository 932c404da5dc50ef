#pragma once

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/BattleTables.h"

// The tables that the game's battles read: those that the scripts handed over, and the titans of the static data.
class GameBattleTables : public BattleTables {
 public:
  const GameMaxHero* GetMaxHeroByID(int32_t id) const override;
  const BattleTitan* GetTitanByID(int32_t id) const override;
  const CardSkillCobra* GetCardSkillCobraByID(int32_t id) const override;
  const SkillEffectCobra* GetSkillEffectCobraByID(int32_t id) const override;
  const std::vector<int32_t>* GetBasicCobra() const override;
  const BattleConstCobra* GetBattleConstCobra() const override;
};

// Their texts come with the downloaded static files, or with the program; their messages go to the scripts.
class GameBattleHost : public BattleHost {
 public:
  std::optional<std::string> ReadText(std::string_view name) override;
  bool IsAssetDownloaded(std::string_view package, std::string_view asset) override;
  void BroadcastToLua(std::string_view message, std::string_view payload) override;
  void WriteResultFile(std::string_view name, std::string_view text, bool append) override;
  std::string LocalTime() override;
};
