#pragma once

#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace DevTools {

// Like Engine::DescribeFields, for running state and for methods.
template <auto... Members, class Class>
void DescribeState(Engine::TypeInfo<Class>& type) {
  (type.template State<Members>(Engine::MemberName<Members>()), ...);
}
template <auto... Methods, class Class>
void DescribeMethods(Engine::TypeInfo<Class>& type) {
  (type.template Method<Methods>(Engine::MemberName<Methods>()), ...);
}

}  // namespace DevTools
