#pragma once

#include <string_view>

#include "core/json/JSONObject.h"

// A built-in text resource as a JSON document: "Config/game_config". No document when it is missing.
JSONObject ReadBuiltInJson(std::string_view resource);
