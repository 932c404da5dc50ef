/*
 * Lets windows read and change nodes without testing for missing nodes or components.
 * TransContainer looks up names below its root, keeps the prepared ones in m_hash and hands out
 * shared UITransform wrappers. A wrapper holds only a reference to its node: First and All search
 * for components anew on each call, and other work goes to shared helpers. The root has to be set,
 * by the constructor or Init, before names are prepared or looked up.
 */
#include "ui/widgets/older/TransContainer.h"

#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "core/scene/SortingOrder.h"
#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/kit/KitWidget.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/older/UiUtil.h"

using Engine::Node;

UITransform::UITransform(Node* trans) : m_trans(trans) {}

// Null stands both for a missing node and for a missing component, so the getters need just one
// check.
template <class T>
T* UITransform::First() const {
  return m_trans ? m_trans->GetBelow<T>(true) : nullptr;
}

template <class T>
std::vector<T*> UITransform::All() const {
  return m_trans ? m_trans->GetAllBelow<T>(true) : std::vector<T*>();
}

bool UITransform::IsNULL() const {
  return !m_trans;
}

// Gives null when nothing is found, unlike TransContainer::GetTrans, which gives an empty wrapper.
// Check the result before chaining a call.
std::shared_ptr<UITransform> UITransform::operator[](std::string_view name) const {
  Node* found = GetTrans(m_trans, name);
  return found ? std::make_shared<UITransform>(found) : nullptr;
}

Node* UITransform::transform() const {
  return m_trans;
}

Node* UITransform::rectTransform() const {
  return m_trans && m_trans->Rect() ? m_trans.Get() : nullptr;
}

Node* UITransform::parent() const {
  return m_trans ? m_trans->Parent() : nullptr;
}

void UITransform::SetParent(Node* parent) {
  UiUtil::SetParent(m_trans, parent);
}

bool UITransform::active() const {
  return m_trans && m_trans->IsActive();
}

void UITransform::SetActive(bool active) {
  ::SetActive(m_trans, active);
}

int32_t UITransform::layer() const {
  return m_trans ? m_trans->Layer() : 0;
}

void UITransform::SetLayer(int32_t layer) {
  ::SetLayer(m_trans, layer);
}

std::string UITransform::text() const {
  return MVUIUtils::GetLabel(m_trans);
}

void UITransform::SetText(const std::string& text) {
  MVUIUtils::SetLabel(m_trans, text);
}

float UITransform::sliderValue() const {
  return MVUIUtils::GetSlider(m_trans);
}

void UITransform::SetSliderValue(float value) {
  MVUIUtils::SetSlider(m_trans, value);
}

Engine::InputField* UITransform::input() const {
  return First<Engine::InputField>();
}

// Listens to the older kit's KitInput, which is a different component from the InputField that
// input() returns.
void UITransform::AddInputChange(Engine::Callback<void()> callback) {
  if (auto* field = First<Engine::KitInput>()) field->Changed().Add(std::move(callback));
}

int32_t UITransform::depth() const {
  const auto* widget = First<Engine::KitWidget>();
  return widget ? widget->Depth() : 0;
}

// All widgets get the same depth, so differences between them are lost.
void UITransform::SetDepth(int32_t depth) {
  for (auto* widget : All<Engine::KitWidget>()) widget->SetDepth(depth);
  SetSortingOrder(depth);
}

int32_t UITransform::sortingOrder() const {
  const auto* renderer = First<Engine::Renderer>();
  return renderer ? renderer->SortingOrder() : 0;
}

void UITransform::SetSortingOrder(int32_t order) {
  if (m_trans) AdjustSortingOrder(m_trans, order);
}

int32_t UITransform::PanelSortingLayerID() const {
  const auto* panel = First<Engine::KitPanel>();
  return panel ? panel->SortingLayer() : 0;
}

void UITransform::SetPanelSortingLayerID(int32_t id) {
  for (auto* panel : All<Engine::KitPanel>()) panel->SetSortingLayer(id);
}

int32_t UITransform::sortingLayerID() const {
  const auto* renderer = First<Engine::Renderer>();
  return renderer ? renderer->SortingLayer() : 0;
}

void UITransform::SetSortingLayerID(int32_t id) {
  for (auto* renderer : All<Engine::Renderer>()) renderer->SetSortingLayerName(Engine::ToText(id));
  SetPanelSortingLayerID(id);
}

void UITransform::PlayTween(bool dir, Engine::Callback<void()> callback) {
  auto* player = First<Engine::KitPlayTween>();
  if (!player) return;
  player->Play(dir);
  // Set also runs for the empty default, so the callback of an earlier play is not called at the
  // end of this one.
  player->Finished().Set(std::move(callback));
}

TransContainer::TransContainer(Node* root) : m_root(root) {}

// A null root leaves the old root and names in place. A new root does not clear m_hash, so names
// remembered under the earlier root keep pointing at its nodes.
void TransContainer::Init(Node* root, const std::vector<std::string>& need_names) {
  if (!root) return;
  m_root = root;
  GetAllTrans(need_names);
}

void TransContainer::GetAllTrans(const std::vector<std::string>& need_names) {
  if (need_names.empty()) return;
  Engine::Dictionary<std::string, Node*> found;
  ::GetAllTrans(m_root, need_names, found);
  for (const auto& [name, node] : found) {
    if (!m_hash.Contains(name)) m_hash.Add(name, Wrap(node));
  }
}

// A prepared name gives the same wrapper each time and is not searched again, even if its node was
// destroyed since. Any other name gets a new wrapper per call, which is not remembered.
std::shared_ptr<UITransform> TransContainer::GetTrans(std::string_view name) const {
  if (name.empty()) return nullptr;
  const std::shared_ptr<UITransform>* known = m_hash.Find(name);
  return known ? *known : std::make_shared<UITransform>(::GetTrans(m_root, name));
}

std::shared_ptr<UITransform> TransContainer::Wrap(Node* node) const {
  return node ? std::make_shared<UITransform>(node) : nullptr;
}
