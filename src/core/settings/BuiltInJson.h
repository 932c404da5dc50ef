#pragma once

#include <string_view>

#include "core/json/JSONObject.h"

// A built-in text resource as a JSON document: "Config/game_config". No document when it is missing, or damaged, which
// is logged with the place of the mistake.
JSONObject ReadBuiltInJson(std::string_view resource);
