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
  virtual void view_init(const Engine::Table& param) = 0;
  virtual void view_uninit(const Engine::Table& param) = 0;
  virtual Engine::Routine view_open(Engine::Table param) = 0;
  virtual Engine::Routine view_close(Engine::Table param) = 0;

  void AddParam(std::string_view key, const Engine::Value& val) { m_param.Set(key, val); }
  void ClearParam();
  void SetParam(const Engine::Table& param) { m_param = param; }

  static void Describe(Engine::TypeInfo<BaseView>& type);

  Engine::Table m_param;
};
