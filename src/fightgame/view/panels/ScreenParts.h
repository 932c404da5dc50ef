#pragma once

#include <initializer_list>
#include <string_view>
#include <type_traits>

#include "engine/scene/Node.h"

namespace MavoGame {

// One row of a screen's table of parts: a child's path, and the member that gets that node or a component of it.
class ScreenPart {
 public:
  enum Need { Required, Optional };

  template <class Part>
  ScreenPart(std::string_view path, Engine::Ref<Part>& member, Need need = Required)
      : m_path(path), m_member(&member), m_assign(&Assign<Part>), m_need(need) {}

  // Looks all rows up below `root`. The member of a missing part is empty; a missing required one is also logged, with
  // the name of the panel. Without a root, whose absence has been logged already, all are empty. True when all required
  // parts are there.
  static bool FindAll(Engine::Node* root, std::string_view panel, std::initializer_list<ScreenPart> parts);

 private:
  template <class Part>
  static bool Assign(void* member, Engine::Node* node) {
    auto& part = *static_cast<Engine::Ref<Part>*>(member);
    if constexpr (std::is_same_v<Part, Engine::Node>) {
      part = node;
    } else {
      part = node ? node->Get<Part>() : nullptr;
    }
    return part != nullptr;
  }

  std::string_view m_path;
  void* m_member;
  bool (*m_assign)(void* member, Engine::Node* node);
  Need m_need;
};

}  // namespace MavoGame
