#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {
struct Type;
}

// Members of a battle's JSON text that no record reads, where a member of nearly that name is missing beside them:
// "cooldwon" without a "cooldown". What is missing counts as 0, so nothing else would tell. Other unknown members are
// no mistakes: exported tables have many that battles don't read. Each misspelling comes once, with its first place.
// The text is one that can be read as this type.
std::vector<std::string> FindMisspeltMembers(std::string_view text, const Engine::Type& type);
