#pragma once

#include "engine/scene/Node.h"
#include "engine/values/StateFields.h"

namespace DevTools {

// Like Engine::DescribeFields, for methods.
template <auto... Methods, class Class>
void DescribeMethods(Engine::TypeInfo<Class>& type) {
  (type.template Method<Methods>(Engine::MemberName<Methods>()), ...);
}

}  // namespace DevTools
