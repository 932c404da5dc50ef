/*
 * Small helpers for what is drawn where: consecutive depths for older widgets, the clip rectangle
 * of masked particles, and a border around the visible part of the UI. ParticleMask gathers its
 * parts in OnStart and computes the clip again on each scroll. MVUIVisible works on request,
 * through a static flag or a direct call.
 */
#include "ui/widgets/windows/DepthHelpers.h"

#include "engine/canvas/RectangleMask.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/device/Log.h"
#include "engine/kit/KitWidget.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Effects.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/layout/MVUIUtils.h"

using Engine::Node;

void WidgetOffsetOrder::UpdateOffset() {
  // An empty slot is skipped but keeps its number: with offset 10 and the second of three widgets
  // gone, the others get 10 and 12.
  for (size_t i = 0; i < widgets.size(); ++i) {
    if (widgets[i]) widgets[i]->SetDepth(offset + static_cast<int32_t>(i));
  }
}

void ParticleMask::AddParticleMask(Node& node) {
  UiRoot::ForEach<Engine::ParticleSystem>(node, UiRoot::Scope::Active,
                                          [](Component& particles) { particles.GetNode().Add<ParticleMask>(); });
}

void ParticleMask::OnStart() {
  auto* renderer = GetNode().Get<Engine::ParticleRenderer>();
  mt = renderer ? renderer->OwnMaterial() : nullptr;
  mask = GetNode().GetAbove<Engine::RectangleMask>();
  if (auto* scroll = GetNode().GetAbove<Engine::ScrollRectangle>()) {
    scroll->moved.Add(this, [this](Engine::Vector2) { UpdateClip(); });
  }
  // The first clip is set here, since the scroll rectangle may not move for a long time, or may
  // not exist.
  UpdateClip();
}

void ParticleMask::UpdateClip() {
  if (!m_missing.Check(mt, *this, "particle system with a material")) return;
  mt->SetVector("_ClipRect", MVUINew::CalcClipArea(mask));
}

void MVUIVisible::OnFrame() {
  // The flag is shared by all components of the class and cleared before the work, so one request
  // is answered once.
  if (std::exchange(NeedChange, false)) CheckVisible();
}

void MVUIVisible::CheckVisible() {
  constexpr std::string_view kBorder = "visible_border";
  if (!Engine::Scene::Find("MVUIVisible")) Node::Make("MVUIVisible")->Add<MVUIVisible>();
  Engine::Log::Error("[CheckVisible Change Begin]----------------------");
  Node* root = Engine::Scene::Find(MVUIManager::Name());
  if (!root) {
    Engine::Log::Error("[MVUIManager Not Exist] Please Open It First!");
  } else if (Node* border = root->Find(kBorder)) {
    MVUIUtils::SetSize(border, MVUIUtils::GetVisibleRect());
  } else if (const auto* content = Engine::Resources::Load<Engine::Template>("prefab/ui/visible_border")) {
    border = Engine::Instantiate(*content, root);
    // Later calls find the border by this name and fit its size instead of making another.
    border->SetName(kBorder);
    border->SetLocalScale(Engine::Vector3::One);
    border->SetLocalPosition({});
  }
  Engine::Log::Error("[CheckVisible Change End]----------------------");
}
