#pragma once

#include <vector>

#include "ui/root/paths/Rows.h"
#include "ui/widgets/effects/ModelController.h"

// Models that stand among the UI. Two marker nodes, top left and bottom right, say by their local positions how much
// room a model has. Without one of them nothing changes.

namespace MVUINew {

// Scales a sketch, which is 256 wide, to the markers' width.
void AdjustSketch(Engine::Node* sketch, Engine::Node* topLeft, Engine::Node* bottomRight);
// Scales a model with a collider, which is 1.47 wide, and its particles to the markers' width. It moves back by its own
// size in steps of 500, so that it doesn't reach into the window; the listed nodes move twice as far.
void AdjustModel(Engine::Node* model, Engine::Node* topLeft, Engine::Node* bottomRight,
                 const std::vector<Engine::Ref<Engine::Node>>& moved = {});
// Drags on the touch area turn the model.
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
