#pragma once

#include "fightgame/view/Describing.h"
#include "framework/config/Members.h"

namespace MavoGame::Hud {

template <auto Member, class Class>
auto CopyOfMember(Class& self) {
  return self.*Member;
}

// Lists that the class relies on: scripts read a copy.
template <auto... Members, class Class>
void DescribeCopies(Engine::TypeInfo<Class>& type) {
  (type.template ExtensionProperty<&CopyOfMember<Members, Class>>(Engine::MemberName<Members>()), ...);
}

}  // namespace MavoGame::Hud
