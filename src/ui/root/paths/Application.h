#pragma once

// What both facades ask of the application as a whole.

namespace MVUINew {

// Whether the screen is squarer than 16:10, as tablets are.
bool IsPad();
// Says that the scripts have built the main scene, so the player is in the game from now on.
void LoadMainSceneFinish();
// Restarts the game in place: broadcasts "system:reload".
void Reload();

}  // namespace MVUINew

namespace MVUI {

using MVUINew::IsPad;
using MVUINew::LoadMainSceneFinish;
void Reload();

}  // namespace MVUI
