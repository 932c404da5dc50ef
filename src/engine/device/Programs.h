#pragma once

#include <string>
#include <vector>

namespace Engine {

// Starts a program as a process of its own and returns at once; false when it could not be started. A name without a
// slash is looked up in PATH. Each argument reaches it as it is, since no shell reads them. Its standard streams lead
// to /dev/null.
//
// Scripts must never get this function: it runs whatever it is told.
bool StartProgram(const std::string& program, const std::vector<std::string>& arguments);

// From here on a thread that begins now starts all programs. They keep what the calling thread gives up later, so that
// a browser can save files although the game can't.
void StartProgramsFreely();

}  // namespace Engine
