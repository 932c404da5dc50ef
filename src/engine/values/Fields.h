#pragma once

#include "engine/values/TypeInfo.h"

namespace Engine {

// What the compiler calls a member: "&RPGBattleRelic::skill_id".
template <auto Member>
constexpr std::string_view MemberName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(0, text.find_first_of(";]", text.find("Member = ")));
  if (text.ends_with(')')) text.remove_suffix(1);  // static members stand in brackets
  return text.substr(text.rfind(':') + 1);
}

// For records whose stored names equal their C++ member names, which the compiler supplies.
//
//   void RPGBattleRelic::Describe(Engine::TypeInfo<RPGBattleRelic>& type) {
//     using R = RPGBattleRelic;
//     Engine::DescribeFields<&R::skill_id, &R::camp_value>(type);
//   }
template <auto... Members, class Record>
void DescribeFields(TypeInfo<Record>& type) {
  (type.template Field<Members>(MemberName<Members>()), ...);
}

}  // namespace Engine
