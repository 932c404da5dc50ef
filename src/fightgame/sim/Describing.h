#pragma once

#include "engine/values/TypeInfo.h"
#include "framework/config/csv/Columns.h"

// What the descriptions of the simulation share. Scripts pass some arguments that no rule reads; the C++ functions lack
// them, and the descriptions keep their places.
namespace MavoGame {

template <class... Classes>
void RegisterAll(Engine::ClassRegistry& registry) {
  (registry.Add<Classes>(), ...);
}

// A public field as a pair of methods: .Extension<&ReadField<&CMonster::ShotId>>("GetShotId").
template <class Class, class Type>
std::pair<Class*, Type> PartsOfField(Type Class::*);
template <auto Field>
using OwnerOfField = std::remove_pointer_t<typename decltype(PartsOfField(Field))::first_type>;
template <auto Field>
using TypeOfField = typename decltype(PartsOfField(Field))::second_type;

template <auto Field>
TypeOfField<Field> ReadField(OwnerOfField<Field>& owner) {
  return owner.*Field;
}
template <auto Field>
void SetField(OwnerOfField<Field>& owner, TypeOfField<Field> value) {
  owner.*Field = std::move(value);
}

}  // namespace MavoGame
