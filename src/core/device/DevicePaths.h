#pragma once

#include <string>

// Folders of the device, each with a "/" at its end.
std::string GetPersistentDataPath();
std::string GetStreamingAssetsPath();
// Folders for what the game noted of its talk with the server, made when they are missing. The second is the scripts'.
std::string GetProtocolPath();
std::string GetProtocolDataPath();
// The address of the files inside the installed archive.
std::string GetAssetPath();
