#pragma once

#include <string>

namespace Engine {

// Deletes what is in the way of the game's own files. A folder is moved away at once and deleted by a worker, because
// scripts may have left a million files in it. Any thread. Throws like Files.
void Discard(const std::string& path);

// Deletes on a worker what a killed run has discarded.
void DeleteDiscarded();

}  // namespace Engine
