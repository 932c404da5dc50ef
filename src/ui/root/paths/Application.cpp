/*
 * Asks and tells things about the whole game. Both Reload functions share ReloadGame and differ
 * only in whose state it resets before the broadcast.
 */
#include "ui/root/paths/Application.h"

#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "engine/device/Screen.h"
#include "ui/root/LoadingEnd.h"
#include "ui/root/paths/FacadeState.h"

namespace {

void ReloadGame(UiRoot::FacadeState& state) {
  state.ResetUIZTest();
  MsgManager::Broadcast(MsgHelper::Action("system", "reload"));
}

}  // namespace

bool MVUINew::IsPad() {
  // The cast avoids integer division, by which 1920 x 1080 would give 1 and pass for a pad. 2048 x
  // 1536 gives 1.33, a pad; 1920 x 1200 gives 1.6, not one.
  return static_cast<double>(Engine::Screen::current.width) / Engine::Screen::current.height < 1.6;
}

void MVUINew::LoadMainSceneFinish() {
  LoadingEnd::Current().LoadMainScenFinish();
}

void MVUINew::Reload() {
  ReloadGame(State());
}

void MVUI::Reload() {
  ReloadGame(State());
}
