#pragma once

#include <string>

#include "engine/values/Value.h"

// An event of the connection, for all who keep a record of them: the log, the behaviour log, and with the name of the
// connection ("all" for those of the whole game) the monitor log. Main thread only.
void TrackNet(const std::string& text);
void TrackNet(const Engine::Value& connection, const std::string& text);
