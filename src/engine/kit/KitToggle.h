#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class KitWidget;

// A box that the player checks and unchecks by clicks. Of those that share a group only one is on: switching it on
// switches off the others that are shown, and a click doesn't switch it off.
class KitToggle final : public Component {
 public:
  static void Describe(TypeInfo<KitToggle>& type);

  bool IsOn() const { return m_isOn; }
  // Switches the others of its group off, and tells `changed`, as a click does.
  void SetOn(bool isOn);
  int32_t group = 0;       // 0 is none
  bool isInstant = false;  // the mark appears and goes at once instead of fading
  // Seen while it is on.
  KitWidget* Mark() const;
  void SetMark(KitWidget* mark);
  // It was switched on or off, by the player or by code.
  Listeners<>& Changed() { return m_changed; }

  // What a click of the player does.
  void OnClick();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowMark(bool isInstant);

  bool m_isOn = false;
  Ref<KitWidget> m_mark;
  Listeners<> m_changed;
};

}  // namespace Engine
