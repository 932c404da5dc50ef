#pragma once

#include <string_view>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace MavoGame {

// Its names are the first halves of keys of the message bus, and those of EnumFGNotifyLuaAction the second:
// "user:action_open".
enum class EnumFGNotifyLuaKey {
  user,
  RpgBattleSucceed,
  MainCity,
  SceneCity,
  BetaRpgBattleSucceed,
  RpgBattleResult,
  AlphaRpgBattleResult
};
// What the fight game tells the scripts.
enum class EnumFGNotifyLuaAction {
  action_open_maincity,
  action_close_maincity,
  action_continue_timeline,
  action_start_guide,
  action_open,
  action_guidetolua,
  OnCopyRecruitFight,
  action_cangkujiaotan_finish,
  OnRegionCheckpointFight,
  action_jiuguanfightend,
  action_rpg_succeed,
  action_rpg_failed,
  action_on_leave_btn_clicked,
  action_play_story_graph_complete
};

// From where a fight was started.
enum class EnumTPSBattleType { MainCity, WorldMap };

// The fight game on the message bus. It tells the scripts what happens, and listens for the seventeen messages with
// which they start fights, timelines and stories. A message carries its argument as text under "str"; one that is
// missing or does not fit raises an error and starts nothing. Delays are counted in the fight's own time
// (CFrameTimeMgr).
class UtilFGNotifyLua {
 public:
  static inline int32_t FgCheckPointId = 0;  // the m_id of the last message to attack a building; 0 after a victory
  static inline EnumTPSBattleType tpsBattleType = EnumTPSBattleType::MainCity;

  static void NotifyLua(EnumFGNotifyLuaKey key, EnumFGNotifyLuaAction action, std::string_view param);
  // Adds the listeners that are not on the bus yet.
  static void InitListener();
  static void PlayStartTimeline(Engine::Table parameters = nullptr);

  static void Describe(Engine::TypeInfo<UtilFGNotifyLua>& type);
};

}  // namespace MavoGame
