#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// The controller of a native window. The bus hands it "Error:action_open" through action_execute, which runs the
// described routine `action_open`. That puts what the view needs into the action's table with AddParam and calls
// RenderView, which gives the table to `view_open` of the components beside it.
//
// Both calls are announced before and after, as "Error_uiwindow:action_open:begin" and "Error_uiwindow:view_open:end".
// A script handler of a ":begin" message may stop the call.
class BaseController : public Engine::Component {
 public:
  // The entry of an action's argument that names the action.
  static constexpr const char* ACTION_SYSTEM = "controller_current_action";

  // `map` has "action", and the message's table as "param" or "args".
  Engine::Routine action_execute(Engine::Table map);

  // The window was loaded, and has just been shown.
  virtual Engine::Routine action_init(Engine::Table param) = 0;
  // The message "Plugin:action_uninit" has come. The end of the window sends none.
  virtual Engine::Routine action_uninit(Engine::Table param) = 0;
  // The message "Plugin:action_open" has come: fill the table and show it with RenderView.
  virtual Engine::Routine action_open(Engine::Table param) = 0;
  // The message "Plugin:action_close" has come.
  virtual Engine::Routine action_close(Engine::Table param) = 0;

  // Calls the step of the action's name, `view_open` for `action_open`, of the views beside it with the action's table.
  // All methods here that take a `param` want the argument of an action, and refuse another table with an error in the
  // log.
  void RenderView(const Engine::Table& param);
  void PreRenderView(const Engine::Table& param);  // calls `preview_open` for `action_open`
  // Calls the given step of the views with the action's table, and announces it.
  void RenderBase(const std::string& cur_action, const std::string& view);

  // Puts a value into the action's table, for the view.
  void AddParam(const Engine::Table& param, std::string_view key, const Engine::Value& val);
  void AddParam(const std::string& action, std::string_view key, const Engine::Value& val);
  // Makes this the action's table, which the views get with the next step.
  void SetParam(const Engine::Table& param);
  // Empties the action's table.
  void ClearParam(const Engine::Table& param);

  // The action that does nothing but render its view step.
  Engine::Routine RenderOnly(Engine::Table param);

  static void Describe(Engine::TypeInfo<BaseController>& type);

 private:
  static constexpr std::string_view m_action_regex = "action";

  Engine::Routine Execute(Engine::Table map);
  Engine::Table MakeArgument(const std::string& action, const Engine::Table& map);
  bool HasAction(std::string_view action) const;
  bool AnnounceAction(const std::string& action, std::string_view moment, const Engine::Table& argument);
  bool Announce(std::string_view operation, std::string_view moment, const Engine::Table& parameters);
  void Render(const Engine::Table& param, std::string_view caller, std::string_view prefix);

  // What the view gets, by action. The view may keep a table, and then sees later changes.
  Engine::Dictionary<std::string, Engine::Table> m_action_params;
};
