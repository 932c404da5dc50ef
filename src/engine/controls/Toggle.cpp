/*
 * Switches toggles and keeps the groups' rule that one toggle at most is on. Clicks and scripts
 * enter through SetOn, which may refuse to switch off; the group calls Change directly and so
 * passes that check. The state is stored before the others go off, and their events come before
 * this toggle's own.
 */
#include "engine/controls/Toggle.h"

#include "engine/canvas/Graphic.h"

namespace Engine {

void Toggle::OnCreated() {
  // A template names the group without the group knowing.
  if (m_group) m_group->Join(*this);
}

void Toggle::OnEnabled() {
  ShowMark(true);
}

void Toggle::SetOn(bool isOn) {
  if (isOn == m_isOn) return;
  if (!isOn && m_group && !m_group->allowsNone) return;
  Change(isOn);
}

void Toggle::Change(bool isOn) {
  m_isOn = isOn;
  ShowMark(false);
  if (isOn && m_group) m_group->SwitchOffOthers(*this);
  // The other toggles' listeners may have changed this one again, which has raised the event already.
  if (m_isOn == isOn) changed(isOn);
}

void Toggle::ShowMark(bool atOnce) const {
  constexpr float kSeconds = 0.1f;
  if (m_mark) m_mark->FadeAlpha(m_isOn ? 1 : 0, fades && !atOnce ? kSeconds : 0);
}

Graphic* Toggle::Mark() const {
  return m_mark;
}
void Toggle::SetMark(Graphic* mark) {
  m_mark = mark;
  ShowMark(true);
}

void Toggle::OnPointerClick(PointerEvent& event) {
  if (Accepts(event)) SetOn(!m_isOn);
}

ToggleGroup* Toggle::Group() const {
  return m_group;
}

void Toggle::SetGroup(ToggleGroup* group) {
  if (m_group) m_group->Leave(*this);
  m_group = group;
  if (group) group->Join(*this);
}

std::vector<Toggle*> ToggleGroup::Toggles() const {
  std::vector<Toggle*> toggles;
  for (const Ref<Toggle>& toggle : m_toggles) {
    if (toggle) toggles.push_back(toggle);
  }
  return toggles;
}

void ToggleGroup::Join(Toggle& toggle) {
  // Leaving first keeps a toggle from being listed twice when it joins its group again; it then
  // moves to the end.
  Leave(toggle);
  m_toggles.emplace_back(&toggle);
  if (toggle.IsOn()) SwitchOffOthers(toggle);
}

void ToggleGroup::Leave(const Toggle& toggle) {
  std::erase_if(m_toggles, [&](const Ref<Toggle>& other) { return !other || other == &toggle; });
}

void ToggleGroup::SwitchOffOthers(const Toggle& toggle) {
  // Goes through a copy, because Change runs listeners that may join or leave the group and so
  // alter m_toggles during the loop.
  for (const Ref<Toggle>& other : std::vector(m_toggles)) {
    if (other && other != &toggle && other->IsOn()) other->Change(false);
  }
}

}  // namespace Engine
