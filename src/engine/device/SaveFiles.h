#pragma once

#include <string>

namespace Engine {

// Creates the temporary file that a save of `path` is written to, "config.json.a3Xk9Q", and returns its descriptor, or
// -1 with errno set. Each writer gets a name of its own, so two that save one file at once don't mix.
//
// A program that is killed inside a save leaves that file behind; the first save of `path` in a later run removes it.
int CreateSaveFile(const std::string& path, std::string& name);

}  // namespace Engine
