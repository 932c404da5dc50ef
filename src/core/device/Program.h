#pragma once

#include <string>

void Quit();                           // ends the game
void OpenURL(const std::string& url);  // in whatever program the system has for it
void ReleaseMemory();                  // unloads all unused resources at once
