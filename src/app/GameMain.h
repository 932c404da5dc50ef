#pragma once

#include "engine/scene/Routine.h"
#include "engine/values/TypeInfoFwd.h"

// The entry of the game, a component of the first scene. It reads the settings, starts all managers and hands on to the
// loading sequence with "system:game_load"; from there the scripts take over.
//
// "system:reload", sent without a table, restarts the game in place: the scripts end, the managers go down, and the
// same start runs again. That takes two frames. "system:loadingover" says that nobody needs the old scripts any more.
class GameMain : public Engine::Component {
 public:
  static inline bool HasScriptFile = false;  // the command line names a script, to which the screen belongs

  void OnCreated() override;
  void OnStart() override;
  void OnPaused(bool isPaused) override;
  void OnQuitting() override;

  // Starts the managers and then the loading. The program calls it.
  Engine::Routine StartNow();
  // Sends "system:game_load", which opens the loading window. A test build may show its debug menu first, and offline
  // the scripts start at once.
  void GameStartLoad();
  // Restarts the game in place, as the message "system:reload" does.
  void Reload();
  // Lets go of the scripts from before a reload.
  void OnLoadingOver();
  // Has no effect.
  void SetFontTexture() {}

  // The two frames of a restart. See Reload.
  Engine::Routine ReloadCoroutine();
  // The second half of ReloadCoroutine: the managers go down, and the start runs again.
  Engine::Routine aciton_handle_reload();

  static void Describe(Engine::TypeInfo<GameMain>& type);

 private:
  bool m_isReloading = false;
};
