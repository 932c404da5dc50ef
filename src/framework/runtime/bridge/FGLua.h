#pragma once

#include <memory>
#include <string_view>

#include "engine/values/ScriptReference.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

struct HeroCsvData;
struct MonsterCSV;

// The door to the fight game's scripts. Each event calls the function of its name in the script table
// "FGCSharpCallLua", which Init looks up; a function that is missing, or whose script state is closed, is not called.
// Errors of the scripts are logged, so that a stage never begins, pauses or ends by halves. The flags are set by the
// scripts and read by the views.
class FGLua {
 public:
  // The functions of the scripts that FGLua calls.
  enum class EnumLuaFunction {
    FixedUpdate,
    LateUpdate,
    PauseOrResume,
    ForceLeaveMapDestroy,
    EnterFightGame,
    BeginShot,
    StartGame,
    StartEditClient,
    CurShotsOver,
    SetPlayer,
    AddMonster,
    End
  };

  // The row of the map table that is played.
  static inline int32_t MapId = 0;
  // The difficulty. Only kept for the scripts.
  static inline int32_t NormalId = 0;
  // The fight is paused.
  static inline bool IsPause = false;
  // The present logic frame.
  static inline int32_t CurrentFrameIndex = 0;
  // The views skip skills, music changes, and the shakes and sounds of effects.
  static inline bool SpeedUpInLoading = false;
  // A fight runs.
  static inline bool IsRunning = false;
  // The fight is a solo one.
  static inline bool bPve = false;

  // The scripts call it once their table exists. Throws without the table, and at a second call in one script state.
  static void Init();
  // Forgets the scripts' functions. The program calls it before the scripts end.
  static void OnLuaDestroy();
  // Sets `MapId` to 0 and `IsPause` to false.
  static void OnBattleEnd();

  // Calls the scripts' function of that name in each fixed step, also without a fight.
  static void FixedUpdate();
  // Calls the scripts' function of that name. The program never does.
  static void LateUpdate();
  // Calls the scripts' function of that name when the fight is to pause or to go on.
  static void PauseOrResume(bool isPause, bool isForce);
  // Calls the scripts' function of that name when the fight is to be left, also when none runs.
  static void ForceLeaveMapDestroy(bool bForce, bool needSwitchGame);
  // Calls the scripts' function of that name when control of a fight begins, and each time that the player has tapped a
  // warning of enemies away.
  static void EnterFightGame();
  // Calls the scripts' function of that name when a fight has loaded and its first shot is to begin.
  static void BeginShot();
  // Calls the scripts' function of that name when the fight mode has loaded and is to start a stage by itself, with
  // Client::isFightScene.
  static void StartGame();
  // Calls the scripts' function of that name when the stage editor begins.
  static void StartEditClient();
  // Asks the scripts' function of that name whether all shots of the stage are over; false without one.
  static bool CurShotsOver();
  // Hands the stage editor's hero to the scripts' function of that name. The program never does.
  static void SetPlayer(std::shared_ptr<HeroCsvData> csv, int32_t hp, Engine::Vector3 pos);
  // Hands a monster of the stage editor to the scripts' function of that name. The program never does.
  static void AddMonster(std::shared_ptr<MonsterCSV> csv, int32_t hp, Engine::Vector3 pos);

  // From nMin to below nMax, for what only decorates. Throws before Init.
  static int32_t GetRand(int32_t nMin, int32_t nMax);

  // A table of the scripts by its name, kept until the next Init. A missing one is logged and gives nil. With
  // `mulLayerFun` "a:b:c" is a:b():c(), which throws when a step gives no table.
  static Engine::ScriptTable GetLuaTable(std::string_view className, bool mulLayerFun);
  // A function of a table, kept until the next Init. A missing one is logged and gives nil.
  static Engine::ScriptFunction GetLuaFun(const Engine::ScriptTable& luaTable, std::string_view functionName);

  static void Describe(Engine::TypeInfo<FGLua>& type);
};

}  // namespace MavoGame
