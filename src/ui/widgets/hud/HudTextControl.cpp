/*
 * Loads the HUD text template, hangs it under a parent node and keeps its KitHudText in hudText.
 * The template is checked before it is attached, so a failed load leaves the parent unchanged.
 */
#include "ui/widgets/hud/HudTextControl.h"

#include "assets/legacy/ResourceManager.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "core/scene/NodeSearch.h"
#include "engine/kit/KitHudText.h"
#include "engine/kit/KitNodes.h"
#include "engine/kit/KitPanel.h"
#include "engine/scene/Scene.h"

void HudTextControl::InitHudText(Engine::Node* parent, Engine::Vector2 textOffset, bool needPanel, int32_t sortingId) {
  if (!parent) return Debuger::LogError("Error:partent cant null");
  // A parent that already has the root is left alone, so a repeated call neither adds a second one
  // nor changes hudText.
  if (GetTrans(parent, "HudTextRoot")) return;
  Engine::Node* root = ResourceManager::LoadInstantiate(m_hudtextroot_path);
  if (!root) root = ResourceManager::LoadInstantiate(m_hudtextroot_path);
  Engine::Node* target = root ? GetTrans(root, "target") : nullptr;
  Engine::Node* texts = root ? GetTrans(root, "hudtext") : nullptr;
  if (!target || !texts) {
    Engine::DestroyNow(root);
    return LogMistake("HudTextControl: \"" + m_hudtextroot_path +
                      "\" is no template with the nodes \"target\" and \"hudtext\".");
  }
  root->SetParent(parent);
  Engine::SetBranchLayer(*root, parent->Layer());  // a camera goes by the layer of the panel
  root->SetLocalScale({1, 1, 1});
  root->SetLocalPosition({});
  // The offset is added to the place the target has in the template, and the cast drops its depth.
  target->SetLocalPosition(Engine::Vector2(target->LocalPosition()) + textOffset);
  if (auto* panel = needPanel ? texts->Add<Engine::KitPanel>() : nullptr) panel->SetSortingLayer(sortingId);
  // Null when the "hudtext" node has no such component; only the nodes were checked above.
  hudText = texts->Get<Engine::KitHudText>();
}
