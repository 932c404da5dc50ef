/*
 * Asks the given function for an endpoint, unless the settings keep the game to its fixed one, and
 * logs the choice with the player's country.
 */
#include "net/selection/ChooseEndPoint.h"

#include "core/settings/Const.h"
#include "engine/values/Format.h"
#include "net/protocol/ServiceTexts.h"
#include "telemetry/LogManager.h"

bool ChooseEndPoint(void (*find)(std::string& host, int32_t& port), std::string& host, int32_t& port) {
  host.clear();
  port = 0;
  const bool isLocal = !Const::IS_RELEASE && Const::IsLocalHostDebugModel;
  if (isLocal || !Const::NET_SELECTION_OPEN) return false;
  find(host, port);
  // The host can be filled although the port is not usable, so callers have to go by the result.
  if (host.empty() || port <= 0) return false;
  const std::string country = ServiceTexts::Current().GetCountryCode().value_or("");
  const std::string text = Engine::Format("choose host: {0} port: {1} region name: {2}", host, port, country);
  LogManager::CBLog(CB_LOG_TYPE::OTHER, text, {}, true, true);
  return true;
}
