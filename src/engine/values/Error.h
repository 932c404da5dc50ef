#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/values/CallStack.h"

namespace Engine {

// A broken rule of the program, or an operation that failed where its caller wants to know how.
// Hooks, bus calls and the script border catch it; it is logged with its type name, message and stack.
class Error : public std::exception {
 public:
  Error(std::string_view typeName, std::string message)
      : m_typeName(typeName), m_message(std::move(message)), m_madeAt(CallStack::Here()) {}

  const char* what() const noexcept override { return m_message.c_str(); }
  const std::string& Message() const { return m_message; }

  // Such as "KeyMissing".
  const std::string& TypeName() const { return m_typeName; }

  // The Lua traceback when a script was running, else empty.
  const std::string& Stack() const { return m_stack; }
  void SetStack(std::string stack) { m_stack = std::move(stack); }
  // The C++ stack at the point of construction.
  const CallStack& MadeAt() const { return m_madeAt; }

 private:
  std::string m_typeName;
  std::string m_message;
  std::string m_stack;
  CallStack m_madeAt;
};

// The kinds that callers tell apart.
#define ENGINE_ERROR(Kind, name)                                                   \
  struct Kind : Error {                                                            \
    explicit Kind(std::string message = name) : Error(name, std::move(message)) {} \
  }
ENGINE_ERROR(AccessDenied, "AccessDenied");
ENGINE_ERROR(InputOutputError, "InputOutputError");  // a full disk says "Disk full"
ENGINE_ERROR(FormatError, "FormatError");
ENGINE_ERROR(RangeError, "RangeError");
ENGINE_ERROR(ArgumentError, "ArgumentError");
ENGINE_ERROR(DuplicateKey, "DuplicateKey");
ENGINE_ERROR(KeyMissing, "KeyMissing");
ENGINE_ERROR(InvalidCast, "InvalidCast");
ENGINE_ERROR(NullReference, "NullReference");
ENGINE_ERROR(NotImplemented, "NotImplemented");
ENGINE_ERROR(Cancelled, "Cancelled");
ENGINE_ERROR(ScriptError, "LuaException");
#undef ENGINE_ERROR

}  // namespace Engine
