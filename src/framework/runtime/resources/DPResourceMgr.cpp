/*
 * Keeps one counted record for each dependency bundle. Add and Remove do their own counting, but
 * GetResource doesn't: whoever goes on using a record found that way calls AddRef and owes one
 * Remove.
 */
#include "framework/runtime/resources/DPResourceMgr.h"

#include "assets/bundles/CloseBundle.h"
#include "engine/content/Bundle.h"
#include "engine/device/Log.h"
#include "engine/text/Font.h"
#include "framework/runtime/bridge/FightPresentation.h"

namespace MavoGame {

void DPResourceMgr::Add(const std::string& name, Engine::Bundle* bundle) {
  if (const std::shared_ptr<DPResource> held = GetResource(name)) {
    Engine::Log::Error("添加依赖资源重复错误：" + name);
    held->AddRef();
    // Both loads may have brought the same bundle object, which must then stay open.
    if (bundle && bundle != held->m_assertBundle) bundle->Unload(true);
    return;
  }
  if (bundle && name.find("youyuan") != name.npos) {
    // The cast holds because LoadAll is asked for fonts only.
    for (Engine::Asset* font : bundle->LoadAll(Engine::ClassOf<Engine::Font>()))
      FightPresentation::Current().ReplaceAllSameFonts(*static_cast<Engine::Font*>(font));
  }
  // A null bundle is recorded too, so its users are counted all the same.
  m_mapResource.Set(name, std::make_shared<DPResource>(DPResource{bundle, 1}));
}

void DPResourceMgr::Remove(const std::string& name) {
  const std::shared_ptr<DPResource> held = GetResource(name);
  if (!held || held->SubRef() != 0) return;
  // The record goes before the bundle is closed, so nobody can find a closed one by its name.
  m_mapResource.Remove(name);
  if (!held->m_assertBundle) return Engine::Log::Error("移除依赖资源错误：" + name);
  Assets::CloseBundle(held->m_assertBundle, Assets::BundleAssets::Unload);
}

std::shared_ptr<DPResource> DPResourceMgr::GetResource(std::string_view name) const {
  const std::shared_ptr<DPResource>* held = m_mapResource.Find(name);
  return held ? *held : nullptr;
}

}  // namespace MavoGame
