#pragma once

#include <string>
#include <string_view>

#include "core/json/JSONObject.h"

// JSON files that people write by hand. Both throw a FormatError that names the file and the line of a mistake, where
// JSONObject itself would take the broken text for a string.
JSONObject ParseJsonFile(std::string_view text, const std::string& file);
JSONObject ReadJsonFile(const std::string& path);
