#pragma once

#include <string>

#include "engine/device/Files.h"

namespace Engine {

// What Files::WriteSafely does. Without the flush it doesn't wait for the disk: the file outlives a killed program, but
// a power failure may empty it.
void ReplaceFile(const std::string& path, FileContent content, FileReaders readers, bool isFlushed);

// Creates the temporary file that a save of `path` is written to, "config.json.a3Xk9Q", and returns its descriptor, or
// -1 with errno set. Each writer gets a name of its own, so two that save one file at once don't mix.
//
// A program that is killed inside a save leaves that file behind; the first save of `path` in a later run removes it.
int CreateSaveFile(const std::string& path, std::string& name);

}  // namespace Engine
