#pragma once

#include <optional>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// The country that the device is in, by which a server is chosen.
class MVCountryCode {
 public:
  static std::optional<std::string> GetCountryCode();  // asked anew each time; nil after any failure

  static void Describe(Engine::TypeInfo<MVCountryCode>& type);
};
