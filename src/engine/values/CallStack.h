#pragma once

#include <string>
#include <vector>

namespace Engine {

// A stack trace, captured when the object is made. Capturing is cheap; only resolving it to text takes time.
class CallStack {
 public:
  CallStack() = default;  // an empty trace
  // Leaves out the innermost functions, beginning with the caller.
  static CallStack Here(int leftOut = 0);

  // A line for each frame, the innermost first. A frame without a symbol shows its binary and the offset in it.
  std::string Text() const;

 private:
  std::vector<void*> m_places;
};

// Demangles a symbol: "St13runtime_error" gives "std::runtime_error".
std::string ReadableName(const char* symbol);

}  // namespace Engine
