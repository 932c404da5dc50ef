#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// The view of a native window. Its steps are described methods that take the table of the action of the same name; the
// BaseController on its node calls them.
class BaseView : public Engine::Component {
 public:
  // Called once, by `action_init`.
  virtual void view_init(const Engine::Table& param) = 0;
  // Called by `action_uninit`.
  virtual void view_uninit(const Engine::Table& param) = 0;
  // Fills and shows the window.
  virtual Engine::Routine view_open(Engine::Table param) = 0;
  // Hides the window.
  virtual Engine::Routine view_close(Engine::Table param) = 0;

  // Puts a value into `m_param`.
  void AddParam(std::string_view key, const Engine::Value& val) { m_param.Set(key, val); }
  // Empties `m_param`.
  void ClearParam();
  // Replaces `m_param`.
  void SetParam(const Engine::Table& param) { m_param = param; }

  static void Describe(Engine::TypeInfo<BaseView>& type);

  // A table of your own. The controller doesn't fill it: each step gets the action's table as its argument.
  Engine::Table m_param;
};
