#pragma once

#include <string>

// The folder in which the game may write, with a "/" at its end.
std::string GetPersistentDataPath();
// The folder of the files that came with the app, with a "/" at its end.
std::string GetStreamingAssetsPath();
// The folder for the game's records of server traffic, with a "/" at its end. It is made when it is missing.
std::string GetProtocolPath();
// The scripts' folder for records of server traffic, with a "/" at its end. It is made when it is missing.
std::string GetProtocolDataPath();
// The URL of the files inside the installed archive.
std::string GetAssetPath();
