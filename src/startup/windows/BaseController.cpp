/*
 * Runs a window's actions when messages ask for them, and passes their results to the view.
 * Execute builds the argument, announces the beginning, starts the described routine and announces
 * the end. The action fills its table in m_action_params and renders, which sends that table to
 * the matching view step between two announcements of its own. The action's name travels inside
 * the argument, so the helpers know which table is meant. Scripts can destroy the window during an
 * announcement, hence the repeated checks.
 */
#include "startup/windows/BaseController.h"

#include <algorithm>
#include <exception>
#include <optional>

#include "base/runtime/Debuger.h"
#include "core/bus/MsgManager.h"
#include "engine/scene/Node.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "startup/windows/Parameters.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::Routine;
using Engine::Table;

namespace {

std::optional<std::string> ActionNamedIn(const Table& param, std::string_view caller) {
  std::optional<std::string> action = Startup::FindText(param, BaseController::ACTION_SYSTEM);
  if (!action) Debuger::LogError(std::string(caller) + " ERROR! Do not have action.");
  return action;
}

// For these three the ":end" message goes out without waiting for the routine to finish.
bool IsAwaitedAction(std::string_view action) {
  return action != "action_init" && action != "action_uninit" && action != "action_close";
}

}  // namespace

// An action may hide its own window, and its ":end" messages must go out all the same. The action itself ends with the
// hiding, which is how a reload stops it.
Routine BaseController::action_execute(Table map) {
  co_await StartRoutine(Execute(map), RoutineOptions::KeepWhileHidden);
}

// A stopped or unknown action is not run, yet its ":end" message still goes out as long as the
// window exists. The window is checked again after the wait, because the action may have destroyed
// it.
Routine BaseController::Execute(Table map) {
  const std::string action = Startup::TextOrEmpty(map, "action");
  const Table argument = MakeArgument(action, map);
  const bool isStopped = AnnounceAction(action, "begin", argument);
  if (!isStopped && !IsDestroyed() && HasAction(action)) {
    const Engine::RoutineHandle routine = StartRoutine(action, argument);
    if (IsAwaitedAction(action)) co_await routine;
  }
  if (!IsDestroyed()) AnnounceAction(action, "end", argument);
}

// "param" wins over "args", and with neither the action gets an empty table. The argument is a
// copy, so the entries added here do not show up in the sender's table.
Table BaseController::MakeArgument(const std::string& action, const Table& map) {
  const Table* given = map.Get("param").Find<Table>();
  if (!given) given = map.Get("args").Find<Table>();
  const Table argument = given && *given ? given->Copy() : Table();
  argument.Set(ACTION_SYSTEM, action);
  if (!argument.Contains("module")) {
    // The module is the node's name without the window ending, so "Error_uiwindow" gives "Error".
    // A module named by the sender is kept.
    argument.Set("module", Engine::Replace(GetNode().Name(), MVUIManager::WINDOW_END, ""));
  }

  // Values from the previous run must not reach this one. The argument is then stored as
  // "action_param", so a view can read the message even if the action adds nothing.
  m_action_params[action].Items().Clear();
  AddParam(action, "action_param", argument);
  return argument;
}

// The name comes from a message, which must not reach the other methods of a component.
bool BaseController::HasAction(std::string_view action) const {
  // The name must also belong to a routine, since Execute waits for what it starts.
  return action.starts_with("action_") &&
         std::ranges::any_of(Class().FindMethods(action), &Engine::MethodInfo::isRoutine);
}

bool BaseController::AnnounceAction(const std::string& action, std::string_view moment, const Table& argument) {
  if (action == "action_open" || action == "action_close") {
    // This general message carries the node and goes out first. Its result is ignored, so only a
    // handler of the window's own message can stop the action.
    MsgManager::Broadcast(Engine::Format("window_{0}:{1}", action, moment), {{"trans", &GetNode()}});
  }
  return Announce(action, moment, argument);
}

// True when a script has said stop, or has destroyed the window.
bool BaseController::Announce(std::string_view operation, std::string_view moment, const Table& parameters) {
  // Comes before GetNode, because a handler or the view may just have destroyed the window.
  if (IsDestroyed()) return true;
  const std::string key = Engine::Format("{0}:{1}:{2}", GetNode().Name(), operation, moment);
  return MsgManager::Broadcast(key, parameters) || IsDestroyed();
}

Routine BaseController::RenderOnly(Table param) {
  RenderView(param);
  co_return;
}

void BaseController::RenderView(const Table& param) {
  Render(param, "RenderView", "view");
}

void BaseController::PreRenderView(const Table& param) {
  Render(param, "PreRenderView", "preview");
}

void BaseController::Render(const Table& param, std::string_view caller, std::string_view prefix) {
  const std::optional<std::string> action = ActionNamedIn(param, caller);
  if (!action) return;
  std::string view = *action;
  // Only the first "action" is replaced: "action_center_btn" becomes "view_center_btn", or
  // "preview_center_btn" for PreRenderView.
  if (const size_t at = view.find(m_action_regex); at != view.npos) view.replace(at, m_action_regex.size(), prefix);
  RenderBase(*action, view);
}

void BaseController::RenderBase(const std::string& cur_action, const std::string& view) {
  const Table parameters = m_action_params[cur_action];
  if (!Announce(view, "begin", parameters)) {
    // An exception from a view step is logged and goes no further, so the ":end" message still
    // follows and the action continues.
    try {
      GetNode().Send(view, parameters);
    } catch (const std::exception& error) {
      Debuger::LogError(error.what() + (" RenderView ERROR: " + view));
    }
  }
  Announce(view, "end", parameters);
}

void BaseController::AddParam(const Table& param, std::string_view key, const Engine::Value& val) {
  if (const auto action = ActionNamedIn(param, "AddParam")) AddParam(*action, key, val);
}

void BaseController::AddParam(const std::string& action, std::string_view key, const Engine::Value& val) {
  m_action_params[action].Set(key, val);
}

void BaseController::SetParam(const Table& param) {
  if (const auto action = ActionNamedIn(param, "SetParam")) m_action_params.Set(*action, param);
}

void BaseController::ClearParam(const Table& param) {
  if (const auto action = ActionNamedIn(param, "ClearParam")) m_action_params[*action].Items().Clear();
}
