#pragma once

#include <string>
#include <vector>

namespace Engine {

// Starts the program at `path` as a process of its own and returns at once; false when it could not be started. Each
// argument reaches it as it is, since no shell reads them. Its standard streams lead to /dev/null.
//
// Scripts must never get this function: it runs whatever it is told.
bool StartProgram(const std::string& path, const std::vector<std::string>& arguments);

}  // namespace Engine
