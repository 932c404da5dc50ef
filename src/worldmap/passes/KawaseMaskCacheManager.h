#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/render/RenderTexture.h"
#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"

// Keeps a copy of the blurred backdrop for each view, so that a view which is shown again needs no new grab.
// PostProcessingManager::StartCacheKawasePic asks for a copy; the request waits until there is a backdrop.
class KawaseMaskCacheManager final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<KawaseMaskCacheManager>& type);

  Engine::Dictionary<std::string, Engine::Ref<Engine::RenderTexture>> m_RTCache;

  void SetCurMask(std::string_view viewName) const;  // its copy, if there is one, becomes "_GrabPassTexture"
  void ImmediateCache();
  void Clear();  // also drops a waiting request

  void OnStart() override { ChooseSize(); }
  void OnLateFrame() override;
  void OnDestroyed() override { Clear(); }

 private:
  void ChooseSize();

  int32_t m_width = 0, m_height = 0;
};
