#pragma once

#include <string_view>

#include "fightgame/view/Describing.h"
#include "fightgame/view/panels/ScreenModule.h"

namespace MavoGame {

// A module with its constructor, and with the names by which scripts know its screen and its static creator.
template <class Module>
Engine::TypeInfo<Module>& DescribeModule(Engine::TypeInfo<Module>& type, std::string_view screenField,
                                         std::string_view creator = "CreateLogicModule") {
  return type.template Base<Widget>()
      .template Constructor<>()
      .template State<&Module::m_ui>(screenField)
      .template Method<&CreateModule<Module>>(creator);
}

}  // namespace MavoGame
