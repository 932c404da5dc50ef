#pragma once

#include <map>
#include <string>

#include "app/reference/Pages.h"

namespace Reference {

// The reference for editors: files that the Lua language server reads, by name. They declare all and are never run.
std::map<std::string, std::string> DefinitionFiles(const Pages& pages);

}  // namespace Reference
