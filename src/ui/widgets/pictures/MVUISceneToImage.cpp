/*
 * Joins a camera and a raw image through a temporary texture. Both kinds of request note their
 * arguments in m_request and end in Show, which sizes the image, takes a texture if none is held,
 * and gives it to image and camera. ReleaseTexture gives the texture back and leaves the cameras
 * on a shared target of one pixel. RepeatRequest replays the noted request, which takes a new
 * texture.
 */
#include "ui/widgets/pictures/MVUISceneToImage.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/content/Resources.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Numbers.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"

using Engine::Camera;
using Engine::Node;

namespace {

// A camera without a target draws onto the screen, so one whose texture is given back draws into this single pixel.
struct SceneViewState {
  Engine::Ref<Engine::RenderTexture> unseenTarget;
};

// The UI's own proportions, with a pixel at least for each of its units and for each pixel of the screen.
Engine::RenderTextureSize SceneTextureSize() {
  const auto width = static_cast<float>(MVUIManager::width), height = static_cast<float>(MVUIManager::height);
  const auto screenWidth = static_cast<float>(Engine::Screen::current.width);
  const auto screenHeight = static_cast<float>(Engine::Screen::current.height);
  // For a UI of 1000 by 500 on a screen of 1500 by 1000 the factors are 2 and 1.5; the larger one
  // gives 2000 by 1000.
  const float scale = std::max({screenHeight / height, screenWidth / width, 1.0f});
  return {.width = Engine::ToInteger(std::ceil(scale * width)), .height = Engine::ToInteger(std::ceil(scale * height))};
}

void ClearToTransparent(Camera& camera) {
  camera.renderType = Engine::CameraRenderType::Base;
  camera.clear = Engine::CameraClear::Colour;
  camera.background = {};
}

Camera* AddLayerCamera(Node& node, int32_t layer, bool orthographic) {
  auto* camera = node.Add<Camera>();
  ClearToTransparent(*camera);
  camera->isOrthographic = orthographic;
  camera->orthographicSize = 1;
  camera->nearPlane = 0.1f;
  camera->farPlane = 1000;
  // One bit for the layer, so layer 5 gives 32. The shift is unsigned because the highest bit of
  // the mask is the sign of an int32_t.
  camera->cullingMask = camera->eventMask = static_cast<int32_t>(1u << (layer & Node::kLastLayer));
  camera->depth = 1;
  camera->usesOcclusion = false;
  if (orthographic) node.SetLocalPosition({0, 0, -1000});
  return camera;
}

}  // namespace

Engine::Material* MVUISceneToImage::GetRenderTextureMat() {
  return Engine::Resources::Load<Engine::Material>("Materials/UI_RTRender");
}

void MVUISceneToImage::RenderSceneToImage(Camera& camera, Node& renderTrans) {
  m_request = {&camera, nullptr, &renderTrans};
  // m_curCamera outlives the release of the texture, so a repeated request keeps the clear
  // settings that the camera has by then.
  if (&camera != m_curCamera) ClearToTransparent(camera);
  Show(camera, renderTrans);
}

Camera* MVUISceneToImage::RenderToImageAtLayer(Node& cameraParent, Node& renderTrans, int32_t layer,
                                               bool orthographic) {
  // No camera here and no parent in RenderSceneToImage: that is how RepeatRequest tells which of
  // the two to call.
  m_request = {nullptr, &cameraParent, &renderTrans, layer, orthographic};
  Node* node = cameraParent.Find("ModelCamera");
  if (!node) node = Node::Make("ModelCamera", &cameraParent);
  Camera* camera = node->Get<Camera>();
  // The layer and the projection matter only for a camera that is made here; one that is found
  // keeps its own.
  if (!camera) camera = AddLayerCamera(*node, layer, orthographic);
  Show(*camera, renderTrans);
  return camera;
}

void MVUISceneToImage::Show(Camera& camera, Node& renderTrans) {
  renderTrans.MakeRect().SetSizeDelta(MVUIManager::Instance()->GetNode().MakeRect().Size());
  m_renderImage = renderTrans.Get<Engine::RawImage>();
  if (!m_renderImage) {
    m_renderImage = renderTrans.Add<Engine::RawImage>();
    if (!m_renderImage) return;  // the node has another graphic, as the log says
    m_renderImage->SetMaterial(GetRenderTextureMat());
  }
  // A texture that is still held is used again, so a new screen size counts only after a release.
  if (!m_renderTexture) {
    m_renderTexture = Engine::RenderTexture::TakeTemporary(SceneTextureSize(), "Render" + camera.GetNode().Name());
  }
  m_renderImage->SetEnabled(true);
  m_renderImage->SetTakesHits(false);
  m_renderImage->SetTexture(m_renderTexture);
  Engine::Ref<Engine::RenderTexture>& unseen = Engine::FreshState<SceneViewState>().unseenTarget;
  // Made before any camera is given the texture, since ReleaseTexture uses this target without
  // checking it.
  if (!unseen) unseen = Engine::New<Engine::RenderTexture>(Engine::RenderTextureSize{.width = 1, .height = 1});
  // This has to come before SetTarget, or the camera would already have the texture and never be
  // noted for the release.
  if (camera.Target() != m_renderTexture) m_cameras.emplace_back(&camera);
  camera.SetTarget(m_renderTexture);
  m_curCamera = &camera;
  MVUILayerAdapter::AdaptModelCamera(&camera);
}

void MVUISceneToImage::RepeatRequest() {
  // A copy, because either call writes m_request afresh. Before the first request there is no
  // render node, so the first enabling does nothing.
  const Request last = m_request;
  if (!last.renderTrans) return;
  if (last.camera) RenderSceneToImage(*last.camera, *last.renderTrans);
  if (last.cameraParent) RenderToImageAtLayer(*last.cameraParent, *last.renderTrans, last.layer, last.orthographic);
}

void MVUISceneToImage::ReleaseTexture() {
  for (Camera* camera : std::exchange(m_cameras, {})) {
    // A camera that has been given another target since then keeps it. The cameras leave the
    // texture before it is given back, as a temporary texture may then be handed to another user.
    if (camera && camera->Target() == m_renderTexture) {
      camera->SetTarget(Engine::FreshState<SceneViewState>().unseenTarget);
    }
  }
  Engine::RenderTexture::ReleaseTemporary(m_renderTexture);
}

void MVUISceneToImage::OnWindowOpen(bool isFirstOpen) {
  // While disabled it takes no texture; OnEnabled repeats the request later.
  if (!isFirstOpen && IsEnabled()) RepeatRequest();
}

void MVUISceneToImage::OnCreated() {
  Widgets::RegisterUIWindowListener(GetNode(), *this);
}

// Here and not in OnDestroyed: requests are also made of a component whose node was never active.
void MVUISceneToImage::AtDestruction() {
  if (HasNode()) Widgets::UnRegisterUIWindowListener(GetNode(), *this);
  ReleaseTexture();
  // The image sits on the render node, which may outlive this component, and its texture is gone.
  if (m_renderImage) m_renderImage->SetEnabled(false);
}
