#pragma once

#include <string>

void Quit();                           // ends the game
void OpenURL(const std::string& url);  // in whatever program the system has for it
void ReleaseMemory();                  // has no effect: assets go when somebody unloads them
