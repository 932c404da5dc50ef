#pragma once

#include "engine/values/Fields.h"

namespace Engine {

// Like DescribeFields, for running state: scripts reach it, templates and copies don't carry it.
template <auto... Members, class Class>
TypeInfo<Class>& DescribeState(TypeInfo<Class>& type) {
  (type.template State<Members>(MemberName<Members>()), ...);
  return type;
}

}  // namespace Engine
