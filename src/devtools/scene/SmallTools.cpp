/*
 * Holds three independent scratch components: one tries out rotation, fading and movement, one
 * reads animator parameters, and one turns its node toward a target. They share no state, and each
 * works only on its own references.
 */
#include "devtools/scene/SmallTools.h"

#include "base/runtime/Debuger.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Clock.h"
#include "engine/device/Input.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"

using Engine::Quaternion;
using Engine::Vector3;

void MyTest::OnStart() {
  if (go) go->SetLocalRotation(go->LocalRotation() * Quaternion::AngleAxis(5, Vector3::Up));
}

void MyTest::OnFrame() {
  if (image && Engine::Input::WentDown(Engine::Key::Return)) {
    Engine::Graphic* faded = image;
    // Reads the colour anew at each step and changes only its alpha, so other changes to the
    // colour during the fade survive. It holds the graphic itself, so giving `image` another value
    // doesn't redirect a running fade.
    const auto setAlpha = [faded](float alpha) {
      Engine::Colour colour = faded->GetColour();
      colour.a = alpha;
      faded->SetColour(colour);
    };
    Engine::Tweens::Count(faded->GetColour().a, 0, 2, {faded, setAlpha});
  }
  if (go && Engine::Input::IsHeld(Engine::Key('a')))
    go->Translate(Vector3(Speed.x, 0, Speed.y) * Engine::Clock::Delta());
}

void MyTest::OnJoystick(Engine::Vector2 direction) const {
  Debuger::LogError(Engine::Format("{0}  {1}", direction.x, direction.y));
}

void AnimInfoShowUtility::OnStart() {
  cacheAnimator = GetNode().Get<Engine::Animator>();
  // Without an animator both counts keep their initial values, 2 and 0.
  if (!cacheAnimator) return;
  layerCount = cacheAnimator->LayerCount();
  paraCount = static_cast<int32_t>(cacheAnimator->Parameters().size());
}

Engine::Value AnimInfoShowUtility::GetParas(std::string_view name, Engine::AnimatorParameterKind kind) const {
  if (!cacheAnimator) return {};
  switch (kind) {
    case Engine::AnimatorParameterKind::Float:
      return cacheAnimator->GetFloat(name);
    case Engine::AnimatorParameterKind::Int:
      return cacheAnimator->GetInt(name);
    case Engine::AnimatorParameterKind::Bool:
      return cacheAnimator->GetBool(name);
    default:
      return {};
  }
}

void GunLook::OnFrame() {
  // Looked up by name in every frame, so a target that appears late or a changed name is picked
  // up.
  mubiaoobj = Engine::Scene::Find(mubiao);
  if (!mubiaoobj) return Debuger::Log("目标没有找到");
  Engine::Node& node = GetNode();
  const Vector3 way = mubiaoobj->Position() - node.Position();
  // At the target's own position there is no direction to look in.
  if (way == Vector3::Zero) return;
  // At a speed of 90, a frame of 0.02 seconds turns the node by at most 1.8 degrees.
  node.SetRotation(
      Quaternion::RotateTowards(node.Rotation(), Quaternion::LookRotation(way), speed * Engine::Clock::Delta()));
}
