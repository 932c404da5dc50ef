#pragma once

#include "base/runtime/Singleton.h"
#include "framework/config/Members.h"

namespace MavoGame {

// A manager with its members, which scripts reach as MavoGame.EntityMgr.Instance.
template <auto... Members, class Manager>
Engine::TypeInfo<Manager>& DescribeManager(Engine::TypeInfo<Manager>& type) {
  type.template Base<BaseSingleton>().template Property<&Manager::Instance>("Instance");
  return DescribeMembers<Members...>(type);
}

}  // namespace MavoGame
