#pragma once

#include <vector>

#include "ui/root/paths/Rows.h"
#include "ui/widgets/effects/ModelController.h"

// Models that stand among the UI. Two marker nodes, top left and bottom right, say by their local positions how much
// room a model has. Without one of them nothing changes.

namespace MVUINew {

// Scales a picture that is 256 wide to the width between two marker nodes. Called twice, it scales twice.
void AdjustSketch(Engine::Node* sketch, Engine::Node* topLeft, Engine::Node* bottomRight);
// Scales a model with a collider, which is 1.47 wide, and its effects to the width between two marker nodes, and puts
// it at its parent's pivot, but so far back that it doesn't reach into the window. The nodes of `moved` go back twice
// as far. Called twice, it scales twice.
void AdjustModel(Engine::Node* model, Engine::Node* topLeft, Engine::Node* bottomRight,
                 const std::vector<Engine::Ref<Engine::Node>>& moved = {});
// Lets the player turn the model by drags on the touch area.
void SetCanRotate(Engine::Node* touchArea, Engine::Node* model);

}  // namespace MVUINew

namespace MVUI {

void AdjustSketch(Engine::Node* sketch, Engine::Node* topLeft, Engine::Node* bottomRight);
// In the older windows the model moves toward the camera instead.
void AdjustModel(Engine::Node* model, Engine::Node* topLeft, Engine::Node* bottomRight,
                 const std::vector<Engine::Ref<Engine::Node>>& moved = {});
// The touch area needs a collider.
void SetCanRotate(Engine::Node* touchArea, Engine::Node* model, ModelController::RotationCallback onRotated = {});

}  // namespace MVUI
