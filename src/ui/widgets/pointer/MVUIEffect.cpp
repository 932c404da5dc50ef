/*
 * Keeps one pooled effect below the node in step with a path. SetEffectName, OnStart and later
 * enables lead to LoadEffect, which keeps a living effect of the right name or removes it and asks
 * ResMgr for another. OnLoaded then creates the child, and Adopt registers it with the pool, sorts
 * it and clips it. CleanEffect undoes the registration before it destroys the children.
 */
#include "ui/widgets/pointer/MVUIEffect.h"

#include "assets/resources/ResMgr.h"
#include "base/runtime/GameMistakes.h"
#include "core/scene/NodeSearch.h"
#include "engine/content/Template.h"
#include "ui/root/paths/Children.h"
#include "ui/root/paths/Effects.h"
#include "ui/widgets/pictures/SetImg.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"

using Engine::Node;

void MVUIEffect::OnCreated() {
  if (effect) Adopt();
  Widgets::RegisterUIWindowListener(GetNode(), *this);
}

void MVUIEffect::OnEnabled() {
  // The first load is left to OnStart; this serves the enables after it.
  if (m_hasInit && !m_effect_name.empty()) LoadEffect();
}

void MVUIEffect::OnStart() {
  if (!m_hasInit) LoadEffect();
}

void MVUIEffect::OnWindowOpen(bool) {
  if (std::exchange(m_isHiddenWithWindow, false)) GetNode().SetActive(true);
}

void MVUIEffect::OnWindowClose() {
  // A node that was already hidden at the close stays hidden at the next open.
  m_isHiddenWithWindow |= GetNode().IsActive();
  GetNode().SetActive(false);
}

Node* MVUIEffect::GetEffectTrans() const {
  return effect;
}

void MVUIEffect::EnsureInit() {
  if (!std::exchange(m_hasInit, true)) effect = GetNode().ChildCount() > 0 ? GetNode().Child(0) : nullptr;
}

void MVUIEffect::SetEffectName(std::string_view path, bool is_editor) {
  if (path.empty() && !is_editor) return CleanEffect(true);
  m_effect_path = path;
  // "ui/glow" gives "glow". Without a slash rfind gives npos, and adding 1 wraps to 0, so the
  // whole path is the name.
  m_effect_name = m_effect_path.substr(m_effect_path.rfind('/') + 1);
  if (!is_editor) LoadEffect();
}

Node* MVUIEffect::LivingEffect() const {
  return !IsTransNull(effect) && effect->Parent() == &GetNode() ? effect.Get() : nullptr;
}

void MVUIEffect::LoadEffect() {
  EnsureInit();
  if (const Node* loaded = LivingEffect()) {
    if (loaded->Name() == m_effect_name) return;
    // The path stays, as it already names the effect to load next.
    CleanEffect(false);
  }
  // The path is copied, since it may have changed by the time a background load fails.
  const auto logFailure = [path = m_effect_path] {
    LogMistake("[MVUIEffect] Load effect failed, effect path is:" + path);
  };
  ResMgr::Load(POOL_TYPE::Effect, "3dui", ResMgr::GetEffectPath(m_effect_path), {this, &MVUIEffect::OnLoaded},
               !asyncLoad, {}, logFailure);
}

void MVUIEffect::OnLoaded(Engine::Asset* asset) {
  auto* content = dynamic_cast<Engine::Template*>(asset);
  // Also drops a late answer for an effect that has been replaced by another name meanwhile.
  if (!content || content->Root().Name() != m_effect_name) return;
  // A node that is enabled twice during one background load gets two answers.
  if (const Node* loaded = LivingEffect(); loaded && loaded->Name() == m_effect_name) return;
  effect = MVUI::AddChild(&GetNode(), content);
  if (!effect) return;
  effect->SetName(m_effect_name);
  Adopt();
  if (renderAsUI) effect = Widgets::RenderParticleAsUI(*effect);
}

void MVUIEffect::Adopt() {
  m_poolKey = ResMgr::GetEffectPath(m_effect_path);
  ResMgr::AddLoadEffect(effect, m_poolKey);
  MVUILayerAdapter::AdaptEffect(&GetNode(), m_order);
  UiRoot::ClipToMaskAbove(GetNode());
}

void MVUIEffect::CleanEffect(bool cleanEffectPath) {
  EnsureInit();
  if (effect) {
    // Emptying the key here keeps a second clean from releasing the same effect twice.
    if (!m_poolKey.empty()) ResMgr::RemoveLoadEffect(effect, std::exchange(m_poolKey, {}));
    UiRoot::DestroyChildrenNow(GetNode());
  }
  if (!cleanEffectPath) return;
  m_effect_path.clear();
  m_effect_name.clear();
}
