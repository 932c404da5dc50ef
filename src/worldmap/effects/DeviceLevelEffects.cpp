/*
 * Fits content to the device's level once, on creation, after which the component removes itself.
 * One class deletes detail nodes, the other sets the mipmap bias of a texture.
 */
#include "worldmap/effects/DeviceLevelEffects.h"

#include <string>

#include "base/runtime/GameMistakes.h"
#include "core/device/DeviceManager.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"

void LeveledAsset::OnCreated() {
  // A low-level device loses both "h" and "m", a medium one only "h".
  if (DeviceManager::IsLowLevel() || DeviceManager::IsMediumLevel()) DropDetail("h");
  if (DeviceManager::IsLowLevel()) DropDetail("m");
  Engine::Destroy(this);
}

void LeveledAsset::DropDetail(const char* child) const {
  if (Engine::Node* detail = GetNode().Find(child)) return Engine::Destroy(detail);
  LogMistake("LeveledAsset: " + GetNode().Name() + " no " + child + " node");
}

void MipmapBiasByDeviceLevel::OnCreated() {
  // Requested first so that the early returns below also remove the component; the later lines
  // still use it and rely on the removal being deferred.
  Engine::Destroy(this);
  const auto reportMissing = [&](const std::string& part) {
    LogMistake("MipmapBiasByDeviceLevel No " + part + ": " + GetNode().Name());
  };
  const auto* renderer = GetNode().Get<Engine::Renderer>();
  if (!renderer) return reportMissing("MeshRenderer");
  if (!renderer->SharedMaterial()) return reportMissing("Material");
  Engine::Texture* texture = renderer->SharedMaterial()->MainTexture();
  if (!texture) return reportMissing("MainTexture");
  // The texture belongs to the shared material, so the bias affects its other users too.
  texture->mipmapBias = DeviceManager::IsHighLevel()     ? high_mipmapbias
                        : DeviceManager::IsMediumLevel() ? medium_mipmapbias
                                                         : low_mipmapbias;
}
