#pragma once

#include "ui/root/paths/FacadeState.h"
#include "ui/root/paths/Rows.h"

// Lets UI that stands among 3D content draw with or without the depth test, by giving all below a node other materials,
// hidden ones too. The first call loads the three base materials; until they are there, switching off changes nothing.
// `inner` counts for nothing.

namespace MVUINew {

// Whether things of the scene can hide the pictures and texts on and below the node, hidden ones too. `inner` has no
// effect.
void SwitchUIZTest(Engine::Node* node, bool inner, bool isOn);

}  // namespace MVUINew

namespace MVUI {

void SwitchUIZTest(Engine::Node* node, bool inner, bool isOn);  // kit widgets too
// The material itself when it is in that state, else its twin. Each material has at most one twin without the test.
Engine::Material* GetZTestSwitchMat(Engine::Material* origin, bool isOn);

}  // namespace MVUI
