/*
 * Packs a map id and an optional hero list into a shared record and dispatches it as the StartGame
 * event.
 */
#include "framework/runtime/bridge/StartGamePara.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/values/TypeInfo.h"

namespace MavoGame {

void StartGamePara::Dispatch(int32_t sceneId, Heroes heroes) {
  const auto start = std::make_shared<StartGamePara>(sceneId, std::move(heroes));
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::StartGame, Engine::RecordOf(start));
}

}  // namespace MavoGame
