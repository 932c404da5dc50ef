#pragma once

#include <memory>
#include <string_view>

#include "engine/values/ScriptReference.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

struct HeroCsvData;
struct MonsterCSV;

// The door to the fight game's scripts. Each event calls the function of its name in the script table "FGCSharpCallLua",
// which Init looks up; a function that is missing, or whose script state is closed, is not called. Errors of the scripts
// reach the caller. The flags are set by the scripts and read by the simulation and the views.
class FGLua {
 public:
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

  static inline int32_t MapId = 0;
  static inline int32_t NormalId = 0;
  static inline bool IsPause = false;
  static inline int32_t CurrentFrameIndex = 0;
  static inline bool SpeedUpInLoading = false;  // the views skip music changes, shakes and sounds
  static inline bool IsRunning = false;
  static inline bool bPve = false;

  // The scripts call it once their table exists. Throws without the table, and at a second call in one script state.
  static void Init();
  static void OnLuaDestroy();
  static void OnBattleEnd();

  static void FixedUpdate();
  static void LateUpdate();
  static void PauseOrResume(bool isPause, bool isForce);
  static void ForceLeaveMapDestroy(bool bForce, bool needSwitchGame);
  static void EnterFightGame();
  static void BeginShot();
  static void StartGame();
  static void StartEditClient();
  static bool CurShotsOver();
  static void SetPlayer(std::shared_ptr<HeroCsvData> csv, int32_t hp, Engine::Vector3 pos);
  static void AddMonster(std::shared_ptr<MonsterCSV> csv, int32_t hp, Engine::Vector3 pos);

  // From nMin to below nMax, for what only decorates. Throws before Init.
  static int32_t GetRand(int32_t nMin, int32_t nMax);

  // Both are cached until the next Init; what is missing is logged and empty. With mulLayerFun "a:b:c" is a:b():c().
  static Engine::ScriptTable GetLuaTable(std::string_view className, bool mulLayerFun);
  static Engine::ScriptFunction GetLuaFun(const Engine::ScriptTable& luaTable, std::string_view functionName);

  static void Describe(Engine::TypeInfo<FGLua>& type);
};

}  // namespace MavoGame
