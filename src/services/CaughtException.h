#pragma once

#include <exception>
#include <string>

namespace Services {

// What reports and log lines say of an exception, copied so that it can be kept after the handler has ended.
struct CaughtException : std::exception {
  CaughtException() = default;
  explicit CaughtException(const std::exception& error);

  const char* what() const noexcept override { return message.c_str(); }
  std::string Text() const;  // "Type: message", and the stack in the lines below

  std::string typeName;
  std::string message;
  std::string stack;  // empty when none is known, as for exceptions of the standard library
};

inline std::string StackOf(const std::exception& error) {
  return CaughtException(error).stack;
}
inline std::string ExceptionText(const std::exception& error) {
  return CaughtException(error).Text();
}

}  // namespace Services
