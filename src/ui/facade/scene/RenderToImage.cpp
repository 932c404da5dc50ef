/*
 * Shows models and scenes in raw images through components that are added to nodes on demand. A
 * model carries a ModelRenderController, and each RenderModelToImage ends in RenderAnew, which
 * starts it, refreshes it and gives the image's node. Scenes and layers go through
 * MVUISceneToImage instead. AdjustTextureByPoint can then fit an image between two markers.
 */
#include "ui/facade/scene/RenderToImage.h"

#include <cmath>

#include "base/runtime/Debuger.h"
#include "engine/canvas/Image.h"
#include "engine/render/Camera.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Searches.h"
#include "ui/widgets/pictures/MVUISceneToImage.h"
#include "ui/widgets/pictures/ModelRenderController.h"

using Engine::Node;

namespace {

constexpr std::string_view kNoModel = "[RenderModelToImage] Error: model_trans is Null";
constexpr std::string_view kNoRenderNode = "RenderSceneToImage Error: cant find renderTrans";

Node* RenderAnew(ModelRenderController& controller) {
  controller.Init();
  controller.Refresh();
  return controller.textureTrans();
}

// Each controller holds a texture of 2048 by 2048, so the one that already serves this image is used again.
ModelRenderController& ControllerFor(Node& model, Node& image) {
  for (ModelRenderController* controller : model.GetAll<ModelRenderController>()) {
    if (controller->textureTrans() == &image) return *controller;
  }
  // A model shown in two images so carries two controllers, and showing it again in either one
  // adds no third.
  return ModelRenderController::AddFor(model, image);
}

}  // namespace

Node* MVUINew::RenderModelToImage(Node* model) {
  return Locate(model, {}, kNoModel) ? RenderAnew(*model->GetOrAdd<ModelRenderController>()) : nullptr;
}

Node* MVUINew::RenderModelToImage(Node* model, Node* topLeft, Node* bottomRight) {
  Node* image = RenderModelToImage(model);
  // The image may be null after a failed render; AdjustTextureByPoint checks that itself.
  if (topLeft && bottomRight) AdjustTextureByPoint(image, topLeft, bottomRight);
  return image;
}

Node* MVUINew::RenderModelToImage(Node* model, Node* image) {
  if (!image) return RenderModelToImage(model);
  if (!Locate(model, {}, kNoModel)) return nullptr;
  if (!Locate<Engine::RawImage>(image, {}, {}, "[RenderModelToImage] Error: texture is null lack rawImage")) {
    return nullptr;
  }
  return RenderAnew(ControllerFor(*model, *image));
}

void MVUINew::AdjustTextureByPoint(Node* image, Node* topLeft, Node* bottomRight) {
  if (!Locate(image, {}, "[AdjustTextureTrans Error] texture_trans is null") || !topLeft || !bottomRight) return;
  const Engine::Vector3 a = topLeft->LocalPosition(), b = bottomRight->LocalPosition();
  // The scale goes back to 1 so that the size below is the true distance of the markers. Markers
  // at (-300, 200) and (100, -100) give 400 by 300, centred at (-100, 50). These are local
  // positions, so image and markers need the same parent space.
  image->SetLocalScale({1, 1, 1});
  Widgets::SetImgSize(*image, Engine::ToInteger(std::abs(b.x - a.x)), Engine::ToInteger(std::abs(b.y - a.y)));
  image->SetLocalPosition({(a.x + b.x) / 2, (a.y + b.y) / 2, image->LocalPosition().z});
}

Node* MVUINew::CreateRenderTextureRoot(std::string_view name, Node* root, std::string_view path, int32_t siblingIndex) {
  Node* parent = Locate(root, path, "CreateRenderTextureRoot: trans is null, path = {path}");
  if (!parent) return nullptr;
  // Held in a Ref, so that it turns null if the node is destroyed before the check below.
  Engine::Ref<Node> child = parent->Find(name);
  // Only a new child gets a rect and the parent's layer. One that is found keeps its own, and just
  // its place and sibling index are set again.
  if (!child) {
    child = Node::Make(name, parent);
    child->MakeRect();
    SetLayer(parent->Layer(), child);
  }
  if (!child) return nullptr;  // the layer callback may destroy it
  const Node* window = FindParentTransByEndName(child, UiRoot::kWindowEnding);
  // With no window above it, the child goes to its parent's origin.
  window ? child->SetPosition(window->Position()) : child->SetLocalPosition({});
  child->SetSiblingIndex(siblingIndex);
  return child;
}

void MVUINew::RenderSceneToImage(Node* sceneRoot, Node* image, Engine::Camera* camera) {
  if (!camera && sceneRoot) camera = sceneRoot->GetBelow<Engine::Camera>(true);
  if (!camera) return Debuger::LogError("RenderSceneToImage Error: cant find camera");
  // A null scene root ends the call without a message when a camera was given; without a camera it
  // has already been reported as a missing camera.
  if (!Locate(image, {}, kNoRenderNode) || !sceneRoot) return;
  // The component sits on the scene's root, so further calls for this root share it, whichever
  // image they name. For a layer it sits on the image.
  sceneRoot->GetOrAdd<MVUISceneToImage>()->RenderSceneToImage(*camera, *image);
}

Engine::Camera* MVUINew::RenderSceneToImageAtLayer(Node* cameraParent, Node* image, int32_t layer, bool orthographic) {
  if (!Locate(cameraParent, {}, "RenderSceneToImage Error: cant find cameraParent")) return nullptr;
  if (!Locate(image, {}, kNoRenderNode)) return nullptr;
  return image->GetOrAdd<MVUISceneToImage>()->RenderToImageAtLayer(*cameraParent, *image, layer, orthographic);
}
