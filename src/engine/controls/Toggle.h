#pragma once

#include <vector>

#include "engine/controls/Control.h"
#include "engine/controls/ControlEvent.h"
#include "engine/pointer/PointerHandlers.h"

namespace Engine {

class Graphic;
class ToggleGroup;

// Is on or off, and shows its mark while it is on. A click toggles it.
class Toggle : public Control, public PointerClickHandler {
 public:
  static void Describe(TypeInfo<Toggle>& type);

  // Whether it is on. In a group the one that is on can't be switched off, unless that allows none.
  bool IsOn() const { return m_isOn; }
  // Setting the current value raises no event. In a group the toggle that is on cannot be switched off.
  void SetOn(bool isOn);
  // Raised with the new state at each change, by the player or a script.
  ControlEvent<bool> changed;

  // The group in which only one toggle is on at a time, or nil.
  ToggleGroup* Group() const;
  // When this one is on, the others of the group go off.
  void SetGroup(ToggleGroup* group);

  // What is shown while the toggle is on.
  Graphic* Mark() const;
  void SetMark(Graphic* mark);
  bool fades = true;  // the mark fades in and out

  void OnCreated() override;
  void OnEnabled() override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  friend class ToggleGroup;
  void Change(bool isOn);
  void ShowMark(bool atOnce) const;

  bool m_isOn = false;
  Ref<ToggleGroup> m_group;
  Ref<Graphic> m_mark;
};

// At most one of its toggles is on.
class ToggleGroup final : public Component {
 public:
  static void Describe(TypeInfo<ToggleGroup>& type);

  bool allowsNone = false;  // the one that is on can be switched off

  std::vector<Toggle*> Toggles() const;  // in the order of joining

 private:
  friend class Toggle;
  void Join(Toggle& toggle);
  void Leave(const Toggle& toggle);
  void SwitchOffOthers(const Toggle& toggle);

  std::vector<Ref<Toggle>> m_toggles;
};

}  // namespace Engine
