#pragma once

#include <string>
#include <string_view>

// The absolute path of a file or folder of the repository: InRepository("content/resources").
// Only one file is compiled with the repository's location, so that the compiler cache serves every checkout.
std::string InRepository(std::string_view path);
