#pragma once

// What both facades ask of the application as a whole.

namespace MVUINew {

bool IsPad();  // the screen is squarer than 16:10
void LoadMainSceneFinish();
void Reload();  // forgets the facade's depth-test materials and broadcasts "system:reload"

}  // namespace MVUINew

namespace MVUI {

using MVUINew::IsPad;
using MVUINew::LoadMainSceneFinish;
void Reload();

}  // namespace MVUI
