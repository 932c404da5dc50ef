#pragma once

#include <string>

namespace Engine {

// A random UUID of version 4, such as "8c0f2e4a-5b1d-4f6e-9a3c-7d2b1e0f4c5a".
std::string MakeRandomId();

}  // namespace Engine
