#pragma once

#include <cstdint>
#include <string>

// Where to connect on a reconnect: the endpoint that `find`, a function of NetSelectionMgr, gives. False when there is
// none, or when the game keeps to its fixed one.
bool ChooseEndPoint(void (*find)(std::string& host, int32_t& port), std::string& host, int32_t& port);
