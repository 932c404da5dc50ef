#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Animator;
enum class AnimatorParameterKind : int32_t;
class Graphic;
}  // namespace Engine

// A scratch component for trying rotation, a fade (Return) and movement (A).
class MyTest final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MyTest>& type);

  Engine::Ref<Engine::Graphic> image;
  Engine::Ref<Engine::Node> go;
  Engine::Vector2 Speed;  // along the x and z axes of `go`

  void OnJoystick(Engine::Vector2 direction) const;  // logs it

  void OnStart() override;
  void OnFrame() override;
};

// Reads the animator of its node for an inspector.
class AnimInfoShowUtility final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AnimInfoShowUtility>& type);

  int32_t paraCount = 2, layerCount = 0;
  Engine::Ref<Engine::Animator> cacheAnimator;
  std::vector<std::string> statesShow, Paras;  // the inspector keeps its lines here

  // Null for a trigger, and without an animator.
  Engine::Value GetParas(std::string_view name, Engine::AnimatorParameterKind kind) const;

  void OnStart() override;
};

// Turns its node toward the node of a given name, like a turret.
class GunLook final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<GunLook>& type);

  std::string mubiao;  // the target's name
  float speed = 0;     // degrees a second

  void OnFrame() override;

 private:
  Engine::Ref<Engine::Node> mubiaoobj;
};
