#pragma once

#include <cstdint>
#include <string>

#include "engine/values/Callback.h"
#include "startup/loading/Gates.h"
#include "startup/windows/WindowBaseCtl.h"
#include "ui/root/LoadingEnd.h"

namespace MavoGame {
class Client;
}

// The loading window, the plugin "Loading". "system:game_load" opens it, and its action_open takes the game from there
// to running scripts, in six stages (LoadingSequence.cpp):
//
//   connect   the request "init"
//   gates     maintenance and forced updates
//   consent   the ad services, and the consent dialog or the privacy notice
//   content   two download phases, then the tables
//   game      fight mode, purchases, the scripts' `MainInit`, and the wait for their login
//   end       which destroys the window
//
// A refusal or an error stops the sequence at the error dialog, with this window behind it. A new action_open stops the
// sequence that runs and starts from the beginning, so everything that a stage starts must bear being started again.
class LoadingCtl final : public WindowBaseCtl {
 public:
  static inline bool m_load_finish = false;      // the scripts have built the main scene
  static inline bool m_download_finish = false;  // the reporter of the current download phase has ended
  // Kept for scripts.
  static inline float TIME_LIMIT = 1;
  // Marks on the progress bar, which ends at 1.
  static constexpr float stage_1_rate = 0.2f, stage_2_rate = 0.3f, stage_3_rate = 0.4f;
  static constexpr float stage_4_rate = 0.5f, stage_5_rate = 0.6f, stage_6_rate = 0.9f;
  // How much of the progress bar fills in a second.
  static constexpr float ProgressSpeed = 0.7f;

  static void Init();
  // The scripts have built the main scene: sets `m_load_finish` and `Const::IS_IN_GAME`.
  static void LoadMainScenFinish();
  // Tells the crash reports who plays, on which server.
  static void SetCrashInfo();
  // A reload takes up to two frames, in which the sequence must not start scripts or anything else.
  static void OnReload();

  Engine::Routine action_init(Engine::Table param) override;
  Engine::Routine action_open(Engine::Table param) override;
  Engine::Routine action_close(Engine::Table param) override { return RenderOnly(param); }
  // Shows a download phase between "cur_min_progress" and "cur_max_progress" of the bar, with the login text "lb_id".
  Engine::Routine action_check_progress(Engine::Table param);
  // The player has answered the error dialog: the loading begins again.
  Engine::Routine action_error_commit(Engine::Table param);
  // Opens the page of "op_new_maintain", and begins the start anew.
  Engine::Routine action_force_update_call_back(Engine::Table param);
  // Opens the page of "op_force_update", and begins the start anew.
  Engine::Routine action_force_update_new_call_back(Engine::Table param);
  // Opens the page of "op_sub_force_update", and begins the start anew.
  Engine::Routine action_sub_force_update_call_back(Engine::Table param);
  // The window's animation has ended.
  Engine::Routine action_anim_event(Engine::Table param);

  void SetErrorWindow(int32_t ret);  // for the error code of "init"
  // Asks for the player's IP address, and then begins the loading again; after an ever longer pause when that has just
  // been done.
  Engine::Routine CheckIpAvailable();
  Engine::Routine WaitProgress(float value);  // ends also when no view shows the progress
  // Loads the tables that the fight game needs.
  void InitConfig() { LoadConfigByAB(); }
  // Loads the tables that the fight game needs.
  void LoadConfigByAB();
  // Makes the fight game ready.
  void InitFightGame();
  // Closes and removes the loading window.
  void DestroyLogin();
  // Reports a step of the loading.
  void LoadingLog(const std::string& log);

  Engine::Routine IdfaShowAndMaxInit(bool initMax, bool initAdjust, bool isWhiteListUser);
  // Asks the player to accept the privacy notice, and then calls the function. Only Apple's phones have this dialog;
  // elsewhere nothing happens.
  static void OpenPrivacyAlert(Engine::Callback<void()> callback);
  // Shows the privacy notice as a window of the game, and calls the function when the player agrees.
  static void OpenPrivacyWindow(Engine::Callback<void()> callback);

  static void Describe(Engine::TypeInfo<LoadingCtl>& type);

 private:
  Engine::Routine RunSequence(Engine::Table param);
  Engine::Routine Connect(Engine::Table param);
  Engine::Routine PassGates();
  Engine::Routine AskConsent();
  Engine::Routine UpdateContent();
  Engine::Routine StartGame();
  Engine::Routine End();

  void StopSequence();
  void ResetForLoading();
  void StartPhase(float from, float to);
  Engine::Routine WaitForPhase(float target);
  Engine::Routine EnterOpeningScene();
  void ShowProgress(const Engine::Table& param, float progress, float limit);
  Engine::Routine LeaveFor(Startup::Gate gate);
  void StopAtDialog(const std::string& text, const std::string& callback);
  void StopIfFailed(const Engine::Routine& routine);

  bool m_is_animation_finish = false;
  bool _idfaRequestFinish = true;
  Engine::Ref<MavoGame::Client> _fightGameClient;
  Engine::RoutineHandle m_sequence;
  bool m_isStopped = false;  // no further stage runs
  bool m_isDownloading = false;
  double m_addressPause = 0;  // seconds, before the next start for the sake of the player's address
};

// Lets the UI facades report the end of the loading.
class LoadingCtlEnd final : public LoadingEnd {
 public:
  void LoadMainScenFinish() override { LoadingCtl::LoadMainScenFinish(); }
};
