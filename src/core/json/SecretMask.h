#pragma once

#include <string>
#include <string_view>

// What a log line may say of a named value: "***" when the name is that of a password, a purchase token or the like,
// else its text, in which members of such names read "***" too, at any depth of the JSON it may contain.
// Pass an empty name for a whole document.
std::string MaskSecrets(std::string_view name, std::string_view text);
