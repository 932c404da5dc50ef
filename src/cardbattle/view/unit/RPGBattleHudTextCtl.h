#pragma once

#include <array>
#include <map>
#include <string>

#include "cardbattle/sim/BattleTypes.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "engine/values/Vectors.h"

class HUDTextRpgBattle;

// Shows the floating texts of one unit. It loads a widget for each kind of text, drops the texts that exceed the cap of
// their layer, and keeps a minimum interval between two texts.
class RPGBattleHudTextCtl final : public Engine::Component {
 public:
  struct HudText {
    EnumRPGBattleHudType kind;
    std::string content;
    int32_t layer;  // 1 to 3
    bool is_left;
    bool is_good = true;  // for the unit; it colours effect texts
    float stay_dur_time = 0;
  };

  static void Describe(Engine::TypeInfo<RPGBattleHudTextCtl>& type);
  static RPGBattleHudTextCtl& AddAndInitHudCtl(Engine::Node& node, float min_interval);

  float min_interval = 0;  // seconds of game time

  void InitHudText();
  void ShowHud(HudText text, Engine::Vector3 start_screen_pos);  // nothing for a kind without a template
  int32_t CountOnLayer(int32_t layer) const { return m_layerCounts.at(layer - 1); }

  void PauseOneCharacterAllHud();
  void RestartOneCharacterAllHud();

 private:
  void Load(EnumRPGBattleHudType kind);
  Engine::Routine AddHudLater(HudText text, Engine::Vector3 position);
  void AddHud(const HudText& text, Engine::Vector3 position);
  float TimeToWait() const;

  std::map<EnumRPGBattleHudType, Engine::Ref<HUDTextRpgBattle>> m_widgets;
  std::array<int32_t, 3> m_layerCounts{};
  float m_last_add_time = 0;
};
