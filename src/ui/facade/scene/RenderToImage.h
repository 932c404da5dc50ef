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

// Shows a model in a raw image, through a camera of its own, and returns the image's node. It is found or made beside
// the model's parent, so only a model in a window shows up that way. Pass a holder and turn the holder's child, since
// the camera turns with the node that it is given.
Engine::Node* RenderModelToImage(Engine::Node* model);
// Shows a model in a raw image that fills the area between two marker nodes, and returns the image's node.
Engine::Node* RenderModelToImage(Engine::Node* model, Engine::Node* topLeft, Engine::Node* bottomRight);
// Shows a model in this image, whose node must have a raw image and gets the size of 1,000 by 1,000. Several images
// may show one model, each through a camera of its own.
Engine::Node* RenderModelToImage(Engine::Node* model, Engine::Node* image);
// Lets an image fill the area between two marker nodes.
void AdjustTextureByPoint(Engine::Node* image, Engine::Node* topLeft, Engine::Node* bottomRight);

// Finds or makes a child of that name for images of models, and puts it at its window's place. The first sibling has
// the index 0; -1 means the last place.
Engine::Node* CreateRenderTextureRoot(std::string_view name, Engine::Node* root, std::string_view path = {},
                                      int32_t siblingIndex = -1);

// Shows what a camera sees in an image as large as the screen. Without a camera it takes the first one below the
// scene's root.
void RenderSceneToImage(Engine::Node* sceneRoot, Engine::Node* image, Engine::Camera* camera = nullptr);
// Shows one engine layer in an image as large as the screen, through the camera "ModelCamera" below `cameraParent`,
// which is made when it is missing, and returns that camera. One that exists goes on showing its own layer: `layer` and
// `orthographic` only count for a new one.
Engine::Camera* RenderSceneToImageAtLayer(Engine::Node* cameraParent, Engine::Node* image, int32_t layer,
                                          bool orthographic = false);

}  // namespace MVUINew
