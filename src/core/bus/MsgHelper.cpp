/*
 * Joins plugin and action into a bus key; an empty action is only logged.
 */
#include "core/bus/MsgHelper.h"

#include "base/runtime/Debuger.h"

std::string MsgHelper::Action(std::string_view plugin, std::string_view action) {
  if (action.empty()) Debuger::LogError("MsgHelper.Event action null.");
  return std::string(plugin) + ":" + std::string(action);
}
