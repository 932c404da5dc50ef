#pragma once

#include <string>
#include <vector>

namespace Engine {

// Where the program is, or was when this was made. Cheap to make; only the text takes time.
class CallStack {
 public:
  CallStack() = default;  // nowhere
  // Leaves out the innermost functions, beginning with the caller.
  static CallStack Here(int leftOut = 0);

  // A line for each function, the innermost first. One without a known name shows its program and place in it.
  std::string Text() const;

 private:
  std::vector<void*> m_places;
};

// "std::runtime_error" for "St13runtime_error".
std::string ReadableName(const char* symbol);

}  // namespace Engine
