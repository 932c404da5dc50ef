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
  // Called once, after `action_init`.
  virtual void view_init(const Engine::Table& param) = 0;
  // Called before the window is destroyed.
  virtual void view_uninit(const Engine::Table& param) = 0;
  // Fills and shows the window.
  virtual Engine::Routine view_open(Engine::Table param) = 0;
  // Hides the window.
  virtual Engine::Routine view_close(Engine::Table param) = 0;

  // Puts a value into `m_param`.
  void AddParam(std::string_view key, const Engine::Value& val) { m_param.Set(key, val); }
  // Empties `m_param`.
  void ClearParam();
  // The controller calls it before each step.
  void SetParam(const Engine::Table& param) { m_param = param; }

  static void Describe(Engine::TypeInfo<BaseView>& type);

  // The table of the present action.
  Engine::Table m_param;
};
