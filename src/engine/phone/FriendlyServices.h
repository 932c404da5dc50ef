#pragma once

namespace Engine {

// Stand-ins for all outside services, for a program that runs where there are none: they answer soon and well, so that
// the game starts and everything in it can be tried. Nothing leaves the program.
void UseFriendlyServices();

}  // namespace Engine
