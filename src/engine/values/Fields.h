#pragma once

#include "engine/values/CompilerNames.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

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

// The same for the fields of Record::current, the only instance, which scripts reach as static ones.
template <auto... Members, class Record>
void DescribeCurrent(TypeInfo<Record>& type) {
  (type.template CurrentField<Members>(MemberName<Members>()), ...);
}

}  // namespace Engine
