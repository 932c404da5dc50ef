/*
 * Sorts member pointers into methods and fields at compile time and adds each to a type
 * description.
 */
#pragma once

#include "engine/values/Fields.h"

namespace MavoGame {

// Describes fields and methods under their C++ names.
template <auto... Members, class Class>
Engine::TypeInfo<Class>& DescribeMembers(Engine::TypeInfo<Class>& type) {
  [[maybe_unused]] const auto describe = [&]<auto Member>() {
    using Pointer = decltype(Member);
    constexpr std::string_view name = Engine::MemberName<Member>();
    // A static method is a plain function pointer, which the second test catches; static data such
    // as _inst goes on to Field.
    if constexpr (std::is_member_function_pointer_v<Pointer> || std::is_function_v<std::remove_pointer_t<Pointer>>) {
      type.template Method<Member>(name);
    } else {
      type.template Field<Member>(name);
    }
  };
  (describe.template operator()<Members>(), ...);
  return type;
}

}  // namespace MavoGame
