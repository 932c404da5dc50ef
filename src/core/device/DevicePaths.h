#pragma once

#include <string>

// Folders of the device, each with a "/" at its end.
std::string GetPersistentDataPath();
std::string GetStreamingAssetsPath();
// Folders for the game's records of server traffic, created when missing. The second is the scripts'.
std::string GetProtocolPath();
std::string GetProtocolDataPath();
// The URL of the files inside the installed archive.
std::string GetAssetPath();
