#pragma once

#include <cstdint>
#include <type_traits>

namespace Engine {

class Component;

// The hooks that a component can have. A class has those that it overrides; the frame loop never calls the others.
enum class Hook : uint8_t {
  Created,
  Enabled,
  Start,
  FixedStep,
  Frame,
  LateFrame,
  Disabled,
  Destroyed,
  Paused,
  Quitting,
  RectangleChanged,
  Gui
};

// The hooks that a class overrides, a bit for each.
template <class T>
constexpr uint32_t HooksOf() {
  uint32_t hooks = 0;
  if constexpr (std::is_base_of_v<Component, T>) {
    const auto add = [&](Hook hook, bool has) { hooks |= uint32_t{has} << static_cast<int>(hook); };
    using Plain = void (Component::*)();
    add(Hook::Created, !std::is_same_v<decltype(&T::OnCreated), Plain>);
    add(Hook::Enabled, !std::is_same_v<decltype(&T::OnEnabled), Plain>);
    add(Hook::Start, !std::is_same_v<decltype(&T::OnStart), Plain>);
    add(Hook::FixedStep, !std::is_same_v<decltype(&T::OnFixedStep), Plain>);
    add(Hook::Frame, !std::is_same_v<decltype(&T::OnFrame), Plain>);
    add(Hook::LateFrame, !std::is_same_v<decltype(&T::OnLateFrame), Plain>);
    add(Hook::Disabled, !std::is_same_v<decltype(&T::OnDisabled), Plain>);
    add(Hook::Destroyed, !std::is_same_v<decltype(&T::OnDestroyed), Plain>);
    add(Hook::Paused, !std::is_same_v<decltype(&T::OnPaused), void (Component::*)(bool)>);
    add(Hook::Quitting, !std::is_same_v<decltype(&T::OnQuitting), Plain>);
    add(Hook::RectangleChanged, !std::is_same_v<decltype(&T::OnRectangleChanged), Plain>);
    add(Hook::Gui, !std::is_same_v<decltype(&T::OnGui), Plain>);
  }
  return hooks;
}

}  // namespace Engine
