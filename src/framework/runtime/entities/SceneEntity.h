#pragma once

#include "framework/runtime/entities/NewEntity.h"

namespace MavoGame {

// The model of a scene. The meshes of one range of resources never move, and are batched.
class SceneEntity : public NewEntity {
 public:
  using NewEntity::NewEntity;
  void UpdateBaseInfo(Resource& res) override;

  static void Describe(Engine::TypeInfo<SceneEntity>& type);
};

}  // namespace MavoGame
