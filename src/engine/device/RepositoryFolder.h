#pragma once

#include <string>

namespace Engine {

// Where this program was built, or the current folder when it stands alone.
std::string RepositoryFolder();

}  // namespace Engine
