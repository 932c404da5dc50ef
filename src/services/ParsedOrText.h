#pragma once

#include <string_view>

#include "core/json/JSONObject.h"

namespace Services {

// A text from outside as a member of a document: the JSON value that it denotes, else a string. A value that would make
// the document unreadable (nested too deeply, a number out of range) stays a string too.
JSONObject ParsedOrText(std::string_view text);

}  // namespace Services
