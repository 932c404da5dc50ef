#pragma once

#include <span>
#include <string>

namespace Engine {

// Whether the kernel can limit where a program writes. Old ones can't, and containers may forbid it.
bool CanLimitWrites();

// For the rest of its life the calling thread, with every thread and program that it starts from now on, can only
// create, write, move and delete what lies in these folders, and write these files. Paths that don't exist are left
// out. Nobody can make links any more, so none leads out of the folders. Files that are open stay open. With a list of
// readable paths, it can only read files that lie in one of all these. False when the kernel refuses, which changes
// nothing.
bool AllowWritesOnlyIn(std::span<const std::string> paths, std::span<const std::string> readable = {});

}  // namespace Engine
