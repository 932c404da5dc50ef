/*
 * Shows a model in a UI image by means of a camera of its own and a render texture. The first
 * Refresh runs Init, which registers the model for a place apart from the others, moves it to the
 * model layer and sets up the camera with the texture as its target. Each Refresh then goes on to
 * ReRenderModel, which places the camera by the bounds of the model's renderers and switches the
 * image off and on. Camera and image share one texture, which is replaced in
 * SetMCameraRenderTexture.
 */
#include "ui/widgets/pictures/ModelRenderController.h"

#include <algorithm>
#include <cmath>

#include "core/scene/NodeSearch.h"
#include "engine/canvas/Image.h"
#include "engine/device/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "ui/root/paths/Layers.h"
#include "ui/widgets/ScopedFlag.h"
#include "ui/widgets/pictures/MVModelManager.h"
#include "ui/widgets/pictures/PerspectiveCameraManager.h"
#include "ui/widgets/pictures/SetImg.h"

using Engine::Node;
using Engine::Vector3;

namespace {

constexpr float kModelFieldOfView = 60;
constexpr std::string_view kCameraName = "ModelCamera";

struct ModelViewState {
  bool isAdding = false;  // the controller that is being enabled hasn't been given its image yet
};

template <class... Values>
void LogModelView(std::string_view pattern, const Values&... values) {
  Engine::Log::Error(Engine::Format(pattern, values...));
}

// Half the height of the view at the distance 1.
float ViewSlope(float fieldOfView) {
  // For 60 degrees this is tan(30°), about 0.577, so at distance 10 the view reaches 5.77 up and
  // down.
  return std::tan(fieldOfView * 0.5f * Engine::kRadians);
}

void SetUpModelCamera(Engine::Camera& camera) {
  camera.kind = Engine::CameraKind::Game;
  camera.renderType = Engine::CameraRenderType::Base;
  camera.isOrthographic = false;
  camera.orthographicSize = 1;
  camera.fieldOfView = kModelFieldOfView;
  camera.nearPlane = 0.1f;
  camera.farPlane = 1000;
  camera.cullingMask = camera.eventMask = static_cast<int32_t>(1u << ModelRenderController::kModelLayer);
  camera.depth = -100;
  // The texture keeps its pixels from frame to frame: with only the depth cleared, a model that moves leaves a trail.
  camera.clear = Engine::CameraClear::Colour;
  camera.background = {};
  camera.usesOcclusion = true;
}

}  // namespace

ModelRenderController& ModelRenderController::AddFor(Node& model, Node& image) {
  // On an active model Add runs OnEnabled at once, and a Refresh there would look for an image or
  // make one before the given one is set. The flag is shared because the controller doesn't exist
  // yet. No Refresh follows here, so that is left to the caller.
  const Widgets::ScopedFlag adding(Engine::FreshState<ModelViewState>().isAdding);
  auto* controller = model.Add<ModelRenderController>();
  controller->SetTextureTrans(&image);
  return *controller;
}

void ModelRenderController::OnEnabled() {
  // ReRenderModel switches the image off and on. If the model stands below that image, this is
  // called again in the middle of it, and without the flag it would go round endlessly.
  if (!m_isReshowing && !Engine::FreshState<ModelViewState>().isAdding) Refresh();
}

void ModelRenderController::Init() {
  m_model = &GetNode();
  MVModelManager::RegisterModel(m_model);
  UiRoot::SetLayerOfActive(GetNode(), kModelLayer, true);
  m_camera = FindOrMakeCamera();
  // m_hasInit stays false, so the next Refresh tries again. Registering the model a second time
  // does no harm, as MVModelManager skips one it knows.
  if (!m_camera) return LogModelView("Add Model Camera Error Check!");
  Node& node = m_camera->GetNode();
  // Below the model the camera moves along with it. Its place, scale and rotation are reset
  // because it may have stood elsewhere before.
  node.SetParent(m_model);
  node.SetLocalPosition({});
  node.SetLocalScale({1, 1, 1});
  node.SetRotation({});
  SetUpModelCamera(*m_camera);
  // The target comes before the enabling, since a camera without one draws onto the screen.
  m_camera->SetTarget(MCameraRenderTexture());
  m_camera->SetEnabled(true);
  m_hasInit = true;
}

// Below the node, but not that of another controller: a model has one for each image that shows it.
Node* ModelRenderController::FindFreeCamera(const Node& node) {
  const std::vector<ModelRenderController*> controllers = node.GetAll<ModelRenderController>();
  const auto isFree = [&](const Node* child) {
    return child->Name() == kCameraName && std::ranges::none_of(controllers, [&](const auto* controller) {
             return controller->m_camera && &controller->m_camera->GetNode() == child;
           });
  };
  const auto found = std::ranges::find_if(node.Children(), isFree);
  return found == node.Children().end() ? nullptr : *found;
}

Engine::Camera* ModelRenderController::FindOrMakeCamera() {
  // A free camera beside the model wins even over the one already held. Init then moves it below
  // the model, where a search from the parent no longer finds it.
  Node* node = GetNode().Parent() ? FindFreeCamera(*GetNode().Parent()) : nullptr;
  if (!node && m_camera) return m_camera;
  if (!node) node = FindFreeCamera(GetNode());  // of the model that this one is a copy of
  if (!node) node = Node::Make(kCameraName);
  if (auto* camera = node->Get<Engine::Camera>()) return camera;
  auto* camera = node->Add<Engine::Camera>();
  // CheckBoundIsInCamera needs this component. A camera that was found is returned above without
  // adding it.
  node->Add<PerspectiveCameraManager>();
  return camera;
}

// A disabled model stays where it was moved to, so it keeps its index until here.
void ModelRenderController::AtDestruction() {
  // Before Init there is no model. Null matches at most a free index, which simply stays free.
  MVModelManager::UnRegisterModel(m_model);
  if (m_camera) m_camera->SetEnabled(false);  // without its texture it would draw onto the screen
  ReleaseTemporary();
}

void ModelRenderController::Refresh() {
  if (!m_hasInit) Init();
  if (m_hasInit) ReRenderModel(m_width, m_height);
}

void ModelRenderController::ReRenderModel(int32_t width, int32_t height) {
  AdjustModelCameraPositionByModel();
  // Held as a Ref and asked again before it is switched on, because what runs when it is switched
  // off may destroy it.
  const Engine::Ref<Node> image = textureTrans();
  Widgets::SetImgSize(*image, width, height);
  const Widgets::ScopedFlag reshowing(m_isReshowing);
  if (image) image->SetActive(false);
  if (image) image->SetActive(true);
}

void ModelRenderController::Pause() {
  textureTrans()->SetActive(false);
}

Node* ModelRenderController::textureTrans() {
  constexpr std::string_view kName = "modelRenderTexture";
  if (!m_textureTrans) {
    // Without a given image, one is looked for two levels up, below the parent of the model's
    // parent. If it is missing, it is made there and takes over that node's layer.
    Node* parent = GetNode().Parent() ? GetNode().Parent()->Parent() : nullptr;
    m_textureTrans = parent ? parent->Find(kName) : nullptr;
    if (!IsTransNull(m_textureTrans)) return m_textureTrans;
    m_textureTrans = Node::Make(kName, parent);
    if (parent) m_textureTrans->SetLayer(parent->Layer());
  }
  if (auto* image = m_textureTrans->GetOrAdd<Engine::RawImage>()) image->SetTexture(MCameraRenderTexture());
  return m_textureTrans;
}

void ModelRenderController::SetTextureTrans(Node* node) {
  m_textureTrans = node;
}

Engine::RenderTexture* ModelRenderController::MCameraRenderTexture() {
  // Taken at the first use, so Init and textureTrans can ask in either order and get the same
  // texture.
  if (!m_texture) {
    LogModelView("重新取Texture");
    SetMCameraRenderTexture(Widgets::LoadModelRenderTexture(GetNode().Name()));
  }
  return m_texture;
}

void ModelRenderController::SetMCameraRenderTexture(Engine::RenderTexture* texture) {
  // Setting the same texture again must not give it back while it is in use.
  if (texture != m_texture) ReleaseTemporary();
  m_texture = texture;
  if (m_camera) m_camera->SetTarget(texture);
  // Goes by the member, since textureTrans() would make an image where there is none yet.
  if (auto* image = m_textureTrans ? m_textureTrans->Get<Engine::RawImage>() : nullptr) image->SetTexture(texture);
}

// The wanted size is not used: a texture that isn't kModelTextureSize in both directions is
// replaced by a newly loaded one.
void ModelRenderController::SetRenderTextureSize(float, float) {
  const Engine::RenderTexture* texture = MCameraRenderTexture();
  if (texture->Width() == Widgets::kModelTextureSize && texture->Height() == Widgets::kModelTextureSize) return;
  SetMCameraRenderTexture(Widgets::LoadModelRenderTexture(GetNode().Name()));
}

void ModelRenderController::ReleaseTemporary() {
  Engine::RenderTexture::ReleaseTemporary(m_texture);
}

void ModelRenderController::SetCameraOffset(float offset) {
  m_cameraOffset = offset;
  LogModelView("SetCameraOffset: {0}", offset);
  AdjustCameraZDepth();
}

void ModelRenderController::AdjustModelCameraPositionByModel() {
  if (!m_camera) return;
  const Vector3 centre = GetModelCenter();
  // The camera stands in front of the centre and looks along Forward. A positive offset brings it
  // nearer: a distance of 10 with an offset of 2 leaves 8.
  m_camera->GetNode().SetPosition(centre - Vector3::Forward * (CalculateDistanceFullModel() - m_cameraOffset));
  GetCameraVisibleRectSize();
}

void ModelRenderController::AdjustCameraZDepth() {
  if (!m_camera) return;
  Vector3 position = m_camera->GetNode().Position();
  // Only z changes, so x and y stay as ReRenderModel left them. The distance counts from the
  // node's own position here, not from the centre of the bounds.
  position.z = GetNode().Position().z - (CalculateDistanceFullModel() - m_cameraOffset);
  m_camera->GetNode().SetPosition(position);
}

float ModelRenderController::CalculateDistanceFullModel() const {
  const Vector3 size = CalculateModelSize();
  // The larger of width and height has to fit the height of the view. A model of 2 by 4 by 1 needs
  // 2 / 0.577, about 3.46. Half its depth is added below, as it is the front of the box that must
  // fit, which makes 3.96.
  const float toFront =
      std::max(size.x, size.y) * 0.5f / ViewSlope(m_camera ? m_camera->fieldOfView : kModelFieldOfView);
  LogModelView("计算modelSize： {0}", size);
  LogModelView("预期模型distance: {0}", toFront);
  return size.z * 0.5f + toFront;
}

void ModelRenderController::GetCameraVisibleRectSize() const {
  if (!m_camera) return;
  const auto log = [this](std::string_view places, std::string_view size, Vector3 model, Vector3 camera) {
    // Twice the half height at that distance: 3.46 away with 60 degrees gives about 4. The results
    // go only into the log.
    const float height = std::abs(camera.z - model.z) * 2 * ViewSlope(m_camera->fieldOfView);
    LogModelView(places, model, camera);
    LogModelView(size, height * m_camera->Aspect(), height);
  };
  const Node& camera = m_camera->GetNode();
  log("model localPosition: {0} camera localPosition: {1}", "camera width: {0} height:{1}", GetNode().LocalPosition(),
      camera.LocalPosition());
  log("model position: {0} camera position: {1}", "camera ab width: {0} ab height:{1}", GetNode().Position(),
      camera.Position());
}

Engine::Bounds ModelRenderController::GetBounds(const Node& node) {
  // The box starts as a point at the node, so its size also covers the node's own position, even
  // if no renderer reaches it. Without renderers it stays that point, with size 0.
  Engine::Bounds box{node.Position(), {}};
  const std::vector<Engine::Renderer*> renderers = node.GetAllBelow<Engine::Renderer>();
  Vector3 centres;
  for (const Engine::Renderer* renderer : renderers) {
    const Engine::Bounds part = renderer->WorldBounds();
    box.Include(part);
    centres += part.centre;
  }
  // The centre becomes the mean of the parts' centres while the size stays, so many small parts on
  // one side pull the box there. Parts 2 wide at x 0, 0 and 3 cover -1 to 4, but the centre is 1
  // and not 1.5.
  if (!renderers.empty()) box.centre = centres / static_cast<float>(renderers.size());
  return box;
}

Vector3 ModelRenderController::GetBoundsSize(const Node& node) {
  const Vector3 size = GetBounds(node).Size();
  LogModelView("goName: {0}  size: {1}", node.Name(), size);
  return size;
}

Vector3 ModelRenderController::GetBoundsCenter(const Node& node) {
  const Vector3 centre = GetBounds(node).centre;
  LogModelView("goName: {0}  center: {1}", node.Name(), centre);
  return centre;
}

bool ModelRenderController::CheckBoundIsInCamera(const Engine::Bounds& box) const {
  auto* frustum = m_camera ? m_camera->GetNode().Get<PerspectiveCameraManager>() : nullptr;
  // False therefore has two meanings, outside the view or impossible to judge, and only the log
  // tells them apart.
  if (!frustum) {
    LogModelView("[Lack PerspectiveCameraManager Can't Judge]");
    return false;
  }
  const bool isInside = frustum->CheckBoundIsInCamera(box);
  LogModelView(isInside ? "Bounds is still in Camera!" : "Bounds is out of Camera!!! Please Check Viewport");
  return isInside;
}
