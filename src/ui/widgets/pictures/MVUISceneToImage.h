#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/windows/IUIWindowListener.h"

namespace Engine {
class Camera;
class Material;
class RawImage;
class RenderTexture;
}  // namespace Engine

// Shows what a camera sees in a raw image as large as the UI root. The texture between them is a temporary one: it is
// given back while the component is disabled or its window is closed, and the last request is repeated when they
// return.
class MVUISceneToImage final : public Engine::Component, public IUIWindowListener {
 public:
  static void Describe(Engine::TypeInfo<MVUISceneToImage>& type);
  static Engine::Material* GetRenderTextureMat();

  // Either adds a raw image to a render node that has none.
  void RenderSceneToImage(Engine::Camera& camera, Engine::Node& renderTrans);
  // Through the camera "ModelCamera" below the parent. A missing one is made, and draws this engine layer alone.
  Engine::Camera* RenderToImageAtLayer(Engine::Node& cameraParent, Engine::Node& renderTrans, int32_t layer,
                                       bool orthographic);

  void OnWindowOpen(bool isFirstOpen) override;
  void OnWindowClose() override { ReleaseTexture(); }

  void OnCreated() override;
  void OnEnabled() override { RepeatRequest(); }
  void OnDisabled() override { ReleaseTexture(); }

 private:
  // The last request: it has a camera or a parent.
  struct Request {
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<Engine::Node> cameraParent, renderTrans;
    int32_t layer = 0;
    bool orthographic = false;
  };

  void Show(Engine::Camera& camera, Engine::Node& renderTrans);
  void RepeatRequest();
  void ReleaseTexture();
  void AtDestruction() override;

  Request m_request;
  Engine::Ref<Engine::RenderTexture> m_renderTexture;
  Engine::Ref<Engine::Camera> m_curCamera;
  std::vector<Engine::Ref<Engine::Camera>> m_cameras;  // all that were given the texture
  Engine::Ref<Engine::RawImage> m_renderImage;
};
