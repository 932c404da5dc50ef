/*
 * Copies the published backdrop into a texture per view and can publish such a copy again under
 * the same global name. OnLateFrame retries while NeedCache is set, and ImmediateCache clears it
 * only once a copy is made.
 */
#include "worldmap/passes/KawaseMaskCacheManager.h"

#include "core/device/PostProcessingManager.h"
#include "engine/device/Screen.h"
#include "engine/render/Drawing.h"
#include "engine/render/PropertyValues.h"
#include "engine/scene/Scene.h"
#include "worldmap/passes/KawaseGrabPassFeature.h"

void KawaseMaskCacheManager::ChooseSize() {
  m_width = Engine::Screen::current.width / 4;
  m_height = Engine::Screen::current.height / 4;
  // A screen side below 4 pixels divides to 0, so both sides then take fixed values.
  if (m_width >= 1 && m_height >= 1) return;
  m_width = 480;
  m_height = 270;
}

void KawaseMaskCacheManager::OnLateFrame() {
  if (PostProcessingManager::NeedCache) ImmediateCache();
}

void KawaseMaskCacheManager::ImmediateCache() {
  Engine::Texture* backdrop = Engine::ShaderGlobals::Values().GetTexture(KawaseGrabPass::m_GrabPassName);
  if (!backdrop) return;
  if (m_width == 0) ChooseSize();  // a script may ask before the first frame
  // A reference into the dictionary, so a new texture is stored there at once. A view cached
  // before has its texture overwritten.
  Engine::Ref<Engine::RenderTexture>& copy = m_RTCache[PostProcessingManager::ViewName];
  if (!copy) copy = Engine::New<Engine::RenderTexture>(Engine::RenderTextureSize{m_width, m_height});
  Engine::Drawing::Copy(backdrop, copy);
  PostProcessingManager::NeedCache = false;
}

void KawaseMaskCacheManager::SetCurMask(std::string_view viewName) const {
  const Engine::Ref<Engine::RenderTexture>* copy = m_RTCache.Find(viewName);
  if (copy && *copy) Engine::ShaderGlobals::Values().SetTexture(KawaseGrabPass::m_GrabPassName, *copy);
}

void KawaseMaskCacheManager::Clear() {
  // Dropping the references is not relied on to free the textures: each is destroyed explicitly
  // first.
  for (const auto& [view, copy] : m_RTCache) Engine::DestroyNow(copy);
  m_RTCache.Clear();
  PostProcessingManager::NeedCache = false;
}
