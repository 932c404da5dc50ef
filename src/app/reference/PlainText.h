#pragma once

#include <string>

#include "app/reference/Pages.h"

namespace Reference {

// The reference that Engine.ScriptState.ListMembers(word) reads (engine/script/Listing.h tells its form).
std::string PlainText(const Pages& pages);

}  // namespace Reference
