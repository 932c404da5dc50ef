#pragma once

#include <utility>
#include <vector>

#include "engine/values/Value.h"

namespace Engine {
struct FieldInfo;
}

// The values of the described static fields of all registered classes (Const::IS_RELEASE), as they are when it is made.
class SavedStatics {
 public:
  SavedStatics();
  void Restore() const;

 private:
  std::vector<std::pair<const Engine::FieldInfo*, Engine::Value>> m_values;
};
