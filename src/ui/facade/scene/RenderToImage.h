#pragma once

#include <cstdint>
#include <string_view>

#include "ui/root/paths/Rows.h"
#include "ui/widgets/pictures/SetImg.h"

// Models and scenes that a camera of their own draws into a texture, which a raw image of the UI shows.

namespace Engine {
class Camera;
}

namespace MVUINew {

using Widgets::LoadModelRenderTexture;

// Each returns the node of the image. The first two find or make one beside the model's parent.
Engine::Node* RenderModelToImage(Engine::Node* model);
Engine::Node* RenderModelToImage(Engine::Node* model, Engine::Node* topLeft, Engine::Node* bottomRight);
// A model may be shown in several images, through a controller for each.
Engine::Node* RenderModelToImage(Engine::Node* model, Engine::Node* image);
// Lets the image fill the room between two marker nodes.
void AdjustTextureByPoint(Engine::Node* image, Engine::Node* topLeft, Engine::Node* bottomRight);

// Finds or makes the child for such images, and puts it at its window's place. A negative index is the last one.
Engine::Node* CreateRenderTextureRoot(std::string_view name, Engine::Node* root, std::string_view path = {},
                                      int32_t siblingIndex = -1);

// Without a camera it takes the first one below the scene's root.
void RenderSceneToImage(Engine::Node* sceneRoot, Engine::Node* image, Engine::Camera* camera = nullptr);
Engine::Camera* RenderSceneToImageAtLayer(Engine::Node* cameraParent, Engine::Node* image, int32_t layer,
                                          bool orthographic = false);

}  // namespace MVUINew
