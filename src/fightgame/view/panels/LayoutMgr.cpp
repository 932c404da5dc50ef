/*
 * Keeps one module for each panel and passes frame updates, reloads, opening and closing on to it.
 * The constructor makes the modules that have a creator in m_dicGameCreateMoudle, and the others
 * arrive through Register. OnReload unloads them all but keeps only those with a creator. Opening
 * and closing look the module up by its index, so the dictionary's key must match the module's own
 * index.
 */
#include "fightgame/view/panels/LayoutMgr.h"

#include <utility>

#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/device/Guarded.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "fightgame/view/screens/PlainModules.h"

namespace MavoGame {

LayoutMgr::LayoutMgr() {
  m_dicGameCreateMoudle.Add(eLM_PanelHead, HeadModule::CreateLogicModule);
  m_dicGameCreateMoudle.Add(eLM_PanelMask, CreateModule<MaskModule>);
  for (const auto& [index, create] : m_dicGameCreateMoudle) m_dicGameAllPanel.Add(index, create());
}

void LayoutMgr::Init() {
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::GameOver, {this, &LayoutMgr::OnGameOverEvent});
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::EventID, {this, &LayoutMgr::OnCommonEvent});
}

void LayoutMgr::Update(float fTime, float fDTime) {
  for (const auto& [index, registered] : m_dicGameAllPanel) {
    // The capture copies the shared pointer, so a module lives until its update ends even if that
    // update replaces it or empties the dictionary.
    Engine::Guarded([&, module = registered] { module->UpdateUI(fTime, fDTime); });
  }
}

void LayoutMgr::OnReload() {
  for (const std::shared_ptr<Widget>& module : m_dicGameAllPanel.Values()) {
    Engine::Guarded([&] { module->OnReload(); });
  }
  // Cleared in place, since Update may be walking it; single removals would refill the slots in reverse order.
  const auto before = m_dicGameAllPanel;
  m_dicGameAllPanel.Clear();
  // Puts back the same module objects, not new ones. The copy holds the others until this method
  // ends.
  for (const auto& [index, create] : m_dicGameCreateMoudle) m_dicGameAllPanel.Add(index, before.At(index));
}

void LayoutMgr::Register(std::shared_ptr<Widget> module) {
  if (!module) throw Engine::NullReference("there is no module to register");
  // The new module is entered before the old one is unloaded, so a lookup during the unloading
  // already finds the new one. A panel seen for the first time yields null here.
  const std::shared_ptr<Widget> replaced = std::exchange(m_dicGameAllPanel[module->GetMouduleIdx()], module);
  // Registering the same module twice must not unload it.
  if (!replaced || replaced == module) return;
  const bool isAwaited = replaced->IsPreloading();  // the first loading would never end
  replaced->OnReload();
  // The callback is taken out before it is called, so it cannot run a second time. It lets the
  // count of OnLoadFristUI still reach its total.
  if (isAwaited) std::exchange(replaced->m_OnOpenCallBack, nullptr)();
}

std::shared_ptr<Widget> LayoutMgr::OpenPanel(LogicModuleIndex index) {
  std::shared_ptr<Widget> module = GetLogicModule(index);
  if (module) module->SetVisible(true);
  return module;
}

void LayoutMgr::ClosePanel(LogicModuleIndex index) {
  if (const std::shared_ptr<Widget> module = GetLogicModule(index)) module->SetVisible(false);
}

void LayoutMgr::CloseAllWidget(LogicModuleIndex index) {
  for (const std::shared_ptr<Widget>& module : m_dicGameAllPanel.Values()) {
    const LogicModuleIndex panel = module->GetMouduleIdx();
    // Panels still loading are told to hide as well, not just those on the screen.
    if (panel != index && panel != eLM_PanelSlg && (module->IsShow() || module->IsLoading())) module->SetVisible(false);
  }
}

void LayoutMgr::OnLoadFristUI(Engine::Callback<void(int32_t, int32_t)> loaded) {
  // Shared by the callbacks, which may run after this method has returned. With the two creators
  // of the constructor, `loaded` hears (1, 2) and then (2, 2).
  const auto done = std::make_shared<int32_t>(0);
  const int32_t total = m_dicGameCreateMoudle.Count();
  for (const auto& [index, create] : m_dicGameCreateMoudle) {
    const std::shared_ptr<Widget> module = m_dicGameAllPanel.At(index);
    module->Preload([done, total, loaded] { loaded(++*done, total); });
  }
}

}  // namespace MavoGame
