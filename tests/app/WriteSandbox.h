#pragma once

#include <string>

// Whether the kernel has Landlock.
bool CanLimitWrites();

// For the rest of its life the process writes and deletes only below this folder, which also becomes its current and
// its temporary one. Call it before any thread is started.
bool AllowWritesOnlyIn(const std::string& folder);
