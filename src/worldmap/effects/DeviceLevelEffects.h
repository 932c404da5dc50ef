#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Components that trade detail for speed on weaker devices. Each acts once, when it is created, and removes itself.

// Destroys the child "h" unless the device is of the high level, and on the low level the child "m" too.
class LeveledAsset final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<LeveledAsset>& type);

  void OnCreated() override;

 private:
  void DropDetail(const char* child) const;
};

// Sets the mipmap bias of the main texture of its renderer's shared material.
class MipmapBiasByDeviceLevel final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MipmapBiasByDeviceLevel>& type);

  float high_mipmapbias = 0, medium_mipmapbias = 1, low_mipmapbias = 2;

  void OnCreated() override;
};
