#pragma once

#include <string>

#include "engine/values/Error.h"

namespace Engine {

// Reads an argument, or a part of a script's table. A value that doesn't fit is an error that begins with the name of
// that part, which `name` gives as a string.
template <class Name, class Read>
void NamingMisfit(const Name& name, const Read& read) {
  const auto describe = [&](const Error& error) { return std::string(name()) + ": " + error.Message(); };
  try {
    read();
  } catch (const InvalidCast& error) {
    throw InvalidCast(describe(error));
  } catch (const RangeError& error) {
    throw RangeError(describe(error));
  }
}

}  // namespace Engine
