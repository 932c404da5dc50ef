#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Camera;
class RenderTexture;
}  // namespace Engine

// Shows the 3D model on its node in a window. The model goes onto the engine layer of all such models and away from the
// others; a perspective camera below it draws it into a texture, from so far away that all of it is seen; a raw image
// shows the texture. Its diagnostic lines go to the console as errors.
class ModelRenderController final : public Engine::Component {
 public:
  static constexpr int32_t kModelLayer = 31;

  static void Describe(Engine::TypeInfo<ModelRenderController>& type);
  // Adds a controller that renders into `image` from its first Refresh on. One that is added plainly to an active model
  // renders at once, and for that makes an image or takes that of another model.
  static ModelRenderController& AddFor(Engine::Node& model, Engine::Node& image);

  void Init();
  void Refresh();
  // Places the camera anew, and gives the image this size.
  void ReRenderModel(int32_t width, int32_t height);
  void Pause();  // hides the image

  // The size that the image gets when the component is enabled or rendered anew.
  int32_t Width() const { return m_width; }
  void SetWidth(int32_t width) { m_width = width; }
  int32_t Height() const { return m_height; }
  void SetHeight(int32_t height) { m_height = height; }

  // The node of the image. Without one, "modelRenderTexture" beside the model's parent is found or made.
  Engine::Node* textureTrans();
  void SetTextureTrans(Engine::Node* node);
  // Made at the first need. It ends with the component, also one that was set from outside.
  Engine::RenderTexture* MCameraRenderTexture();
  void SetMCameraRenderTexture(Engine::RenderTexture* texture);
  void SetRenderTextureSize(float width, float height);  // gives it the standard size, whatever is asked for
  void ReleaseTemporary();

  // The camera stands nearer by so much than the distance at which the model fits. What a script sets counts from the
  // next time the component is enabled.
  float CameraOffset() const { return m_cameraOffset; }
  void SetCameraOffset(float offset);
  void AdjustModelCameraPositionByModel();
  void AdjustCameraZDepth();
  float CalculateDistanceFullModel() const;
  void GetCameraVisibleRectSize() const;  // only logs it

  // The box around a node's place and its active renderers. Its centre is the mean of the renderers' centres.
  static Engine::Bounds GetBounds(const Engine::Node& node);
  static Engine::Vector3 GetBoundsSize(const Engine::Node& node);
  static Engine::Vector3 GetBoundsCenter(const Engine::Node& node);
  Engine::Bounds GetModelBound() const { return GetBounds(GetNode()); }
  Engine::Vector3 CalculateModelSize() const { return GetBoundsSize(GetNode()); }
  Engine::Vector3 GetModelCenter() const { return GetBoundsCenter(GetNode()); }

  bool CheckBoundIsInCamera(const Engine::Bounds& box) const;
  bool CheckModelInCamera() const { return CheckBoundIsInCamera(GetModelBound()); }

  void OnEnabled() override;

 private:
  static Engine::Node* FindFreeCamera(const Engine::Node& node);
  Engine::Camera* FindOrMakeCamera();
  void AtDestruction() override;

  bool m_hasInit = false;
  Engine::Ref<Engine::Node> m_model, m_textureTrans;
  Engine::Ref<Engine::Camera> m_camera;
  Engine::Ref<Engine::RenderTexture> m_texture;
  int32_t m_width = 1000, m_height = 1000;
  bool m_isReshowing = false;  // the image is being switched off and on, and with it a model that lies below it
  float m_cameraOffset = -1;
};
