/*
 * Keeps one renderer with a list of gizmos that it does not own, and draws them whenever a camera
 * has finished. A GLCamera listens for that event from OnStart until OnDestroyed, and its handler
 * calls the renderer's Draw with its own mask.
 */
#include "devtools/gizmos/GLRenderer.h"

#include <algorithm>
#include <string>

#include "cardbattle/view/stage/RPGBattleManager.h"
#include "devtools/gizmos/LineDrawing.h"
#include "devtools/gizmos/Shapes.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Gizmo {

GLRenderer& GLRenderer::Instance() {
  if (m_instance) return *m_instance;
  // The battle camera gets its hook only while the renderer is being made; later calls return
  // above.
  m_instance = Engine::Node::Make("GLRenderer")->Add<GLRenderer>();
  const RPGBattleManager* battle = RPGBattleManager::Instance();
  if (battle && battle->scene_camera) battle->scene_camera->GetNode().Add<GLCamera>();
  return *m_instance;
}

BaseGizmo& GLRenderer::CreateGizmo(const Engine::ClassInfo& type, float delayDestroy) {
  // Checked before the node is made, so a wrong class leaves no empty node behind, and the cast
  // below can rely on it.
  if (!type.Is(Engine::ClassOf<BaseGizmo>()))
    throw Engine::InvalidCast(std::string(type.FullName()) + " is not a gizmo");
  Engine::Node* node = Engine::Node::Make("gizmo");
  if (delayDestroy > 0) Engine::Destroy(node, delayDestroy);
  return static_cast<BaseGizmo&>(*node->Add(type));
}

void GLRenderer::Add(IGL& gl) {
  if (std::ranges::count(m_renderObjects, &gl) == 0) m_renderObjects.push_back(&gl);
}

void GLRenderer::Remove(IGL& gl) {
  std::erase(m_renderObjects, &gl);
}

void GLRenderer::Draw(int32_t cullingMask) {
  const DevTools::LineSpace space(Engine::Matrix4::Identity());
  // By index, because a drawable may add and remove others.
  for (size_t index = 0; index < m_renderObjects.size(); ++index) m_renderObjects[index]->Draw(cullingMask);
}

void GLRenderer::OnDestroyed() {
  GLCamera::ToDestroy();
  // The loop runs over a copy, because gizmos leave m_renderObjects as they end.
  for (IGL* gl : std::vector(m_renderObjects)) {
    // One that has ended with an earlier one has left the list.
    if (std::ranges::count(m_renderObjects, gl) > 0) gl->ToDestroy();
  }
  if (m_instance == this) m_instance = nullptr;
}

void GLCamera::ToDestroy() {
  // A copy again: each hook erases itself from Cameras in OnDestroyed.
  for (const Engine::Ref<GLCamera>& hook : std::vector(Cameras)) Engine::DestroyNow(hook);
}

void GLCamera::OnEnabled() {
  // Enabling can happen repeatedly, but a hook is listed once.
  if (std::ranges::count(Cameras, this, &Engine::Ref<GLCamera>::Get) == 0) Cameras.emplace_back(this);
}

void GLCamera::OnStart() {
  Engine::Camera::FinishedRendering().Add(this, &GLCamera::OnCameraFinished);
}

void GLCamera::OnDestroyed() {
  Engine::Camera::FinishedRendering().Remove(this, &GLCamera::OnCameraFinished);
  std::erase_if(Cameras, [this](const Engine::Ref<GLCamera>& hook) { return hook == this; });
}

void GLCamera::OnCameraFinished(Engine::Camera*) {
  // Without the check, Instance would make a new renderer in the middle of rendering.
  if (GLRenderer::HaveInstance()) GLRenderer::Instance().Draw(CullingMask);
}

}  // namespace Gizmo
