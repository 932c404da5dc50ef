#pragma once

#include <string>

#include "engine/values/EnumInfo.h"

namespace Services {

// The name of an enumerator, for log lines.
template <class Enumeration>
std::string NameOf(Enumeration value) {
  return Engine::EnumOf<Enumeration>().NameOf(static_cast<int64_t>(value));
}

}  // namespace Services
