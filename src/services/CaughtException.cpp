/*
 * Copies type name, message and stack out of an exception, depending on its dynamic type.
 */
#include "services/CaughtException.h"

#include <typeinfo>

#include "engine/values/Error.h"

namespace Services {

CaughtException::CaughtException(const std::exception& error) {
  // Tested first, so that a copy of a copy keeps the recorded type name instead of naming
  // CaughtException itself.
  if (const auto* copy = dynamic_cast<const CaughtException*>(&error)) {
    *this = *copy;
  } else if (const auto* own = dynamic_cast<const Engine::Error*>(&error)) {
    typeName = own->TypeName();
    message = own->Message();
    // Without a stack, the place where the error was made has to serve.
    stack = own->Stack().empty() ? own->MadeAt().Text() : own->Stack();
  } else {
    typeName = Engine::ReadableName(typeid(error).name());
    message = error.what();
  }
}

std::string CaughtException::Text() const {
  return typeName + ": " + message + (stack.empty() ? "" : "\n" + stack);
}

}  // namespace Services
