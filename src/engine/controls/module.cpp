/*
 * Describes the controls to the type registry, tying names to fields, accessors, properties and
 * methods. DescribeControls adds the types, and each Describe lists one type's members on top of
 * its base. Where a private field has a getter and a setter, they follow it directly as its
 * accessors. The Describe functions are static members, which is what lets them name private
 * fields.
 */
#include "engine/controls/module.h"

#include "engine/canvas/Graphic.h"
#include "engine/controls/Button.h"
#include "engine/controls/EventTrigger.h"
#include "engine/controls/InputField.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

void StoredCall::Describe(TypeInfo<StoredCall>& type) {
  type.Constructor<>().Field<&StoredCall::node>("node").Field<&StoredCall::method>("method");
}

void EventTrigger::Entry::Describe(TypeInfo<Entry>& type) {
  type.Constructor<>().Field<&Entry::kind>("kind").Field<&Entry::event>("event");
}
void EventTrigger::Describe(TypeInfo<EventTrigger>& type) {
  type.Base<Component>().Field<&EventTrigger::entries>("entries");
}

// The two names differ in the case of their first letter alone: one is the plain field, the other
// the method.
void Control::Describe(TypeInfo<Control>& type) {
  type.Base<Component>()
      .Field<&Control::isInteractable>("isInteractable")
      .Method<&Control::IsInteractable>("IsInteractable");
}

void Button::Describe(TypeInfo<Button>& type) {
  type.Base<Control>().Field<&Button::clicked>("clicked");
}

// A value put straight into m_isOn passes by the group's rule, the mark and `changed`, all of
// which SetOn takes care of. OnEnabled shows the mark afresh, and OnCreated joins a group that was
// written into m_group.
void Toggle::Describe(TypeInfo<Toggle>& type) {
  type.Base<Control>()
      .Field<&Toggle::m_isOn>("isOn")
      .Accessors<&Toggle::IsOn, &Toggle::SetOn>()
      .Field<&Toggle::m_group>("group")
      .Accessors<&Toggle::Group, &Toggle::SetGroup>()
      .Field<&Toggle::m_mark>("mark")
      .Accessors<&Toggle::Mark, &Toggle::SetMark>()
      .Field<&Toggle::fades>("fades")
      .Field<&Toggle::changed>("changed");
}

// The list of members is not a field here. It is built from the toggles' own `group`, as each of
// them joins, so the two can't be stored in disagreement.
void ToggleGroup::Describe(TypeInfo<ToggleGroup>& type) {
  type.Base<Component>().Field<&ToggleGroup::allowsNone>("allowsNone").Method<&ToggleGroup::Toggles>("Toggles");
}

// Whoever goes through the setters has to set the limits before the value: with the initial limits
// 0 and 1, a value of 50 becomes 1, and raising the most to 100 afterwards doesn't bring it back.
void Slider::Describe(TypeInfo<Slider>& type) {
  type.Base<Control>()
      .Field<&Slider::m_least>("least")
      .Accessors<&Slider::Least, &Slider::SetLeast>()
      .Field<&Slider::m_most>("most")
      .Accessors<&Slider::Most, &Slider::SetMost>()
      .Field<&Slider::m_isWhole>("isWhole")
      .Accessors<&Slider::IsWhole, &Slider::SetWhole>()
      .Field<&Slider::m_value>("value")
      .Accessors<&Slider::Value, &Slider::SetValue>();
  type.Field<&Slider::m_fill>("fill")
      .Accessors<&Slider::Fill, &Slider::SetFill>()
      .Field<&Slider::m_thumb>("thumb")
      .Accessors<&Slider::Thumb, &Slider::SetThumb>()
      .Field<&Slider::changed>("changed")
      .Property<&Slider::Part>("part");
}

void ScrollRectangle::Describe(TypeInfo<ScrollRectangle>& type) {
  type.Base<Component>();
  // These are public fields without setters. Nothing runs when they are written; the drag, wheel
  // and frame hooks read them at their next call.
  DescribeFields<&ScrollRectangle::content, &ScrollRectangle::viewport, &ScrollRectangle::isHorizontal,
                 &ScrollRectangle::isVertical, &ScrollRectangle::limit, &ScrollRectangle::hasInertia,
                 &ScrollRectangle::moved>(type);
  type.Property<&ScrollRectangle::NormalizedPosition>("normalizedPosition")
      .Method<&ScrollRectangle::StopMovement>("StopMovement");
}

// The accessors of `text` use another type than the field: m_text holds UTF-16 units, while
// GetText and SetText exchange byte strings.
void InputField::Describe(TypeInfo<InputField>& type) {
  type.Base<Control>()
      .Field<&InputField::m_content>("content")
      .Accessors<&InputField::Content, &InputField::SetContent>()
      .Field<&InputField::m_customRules>("customRules")
      .Accessors<&InputField::CustomRules, &InputField::SetCustomRules>()
      .Field<&InputField::m_lines>("lines")
      .Accessors<&InputField::Lines, &InputField::SetLines>()
      .Field<&InputField::m_limit>("limit")
      .Accessors<&InputField::Limit, &InputField::SetLimit>()
      .Field<&InputField::m_text>("text")
      .Accessors<&InputField::GetText, &InputField::SetText>()
      .Field<&InputField::m_label>("label")
      .Accessors<&InputField::Label, &InputField::SetLabel>()
      .Field<&InputField::m_placeholder>("placeholder")
      .Accessors<&InputField::Placeholder, &InputField::SetPlaceholder>();
  DescribeFields<&InputField::isReadOnly, &InputField::selectsAllOnFocus, &InputField::activatesOnSelection,
                 &InputField::hidesNativeLine, &InputField::changed, &InputField::ended>(type);
  // These have a getter and no setter. The caret and the anchor are moved with Select, and the
  // focus changes through Activate and Deactivate.
  type.Property<&InputField::IsFocused>("isFocused")
      .Property<&InputField::Caret>("caret")
      .Property<&InputField::Anchor>("anchor");
  type.Method<&InputField::SetTextSilently>("SetTextSilently")
      .Method<&InputField::Activate>("Activate")
      .Method<&InputField::Deactivate>("Deactivate")
      .Method<&InputField::Select>("Select")
      .Method<&InputField::Type>("Type")
      .Method<&InputField::Submit>("Submit")
      .Method<&InputField::Cancel>("Cancel");
}

// A base stands before the types derived from it, as Control does before Button, Toggle, Slider
// and InputField, and Entry before the trigger that holds it. Mere references don't follow this
// order: Toggle refers to ToggleGroup, which comes after it.
void DescribeControls(ClassRegistry& registry) {
  registry.Add<StoredCall>();
  registry.Add<EventTrigger::Entry>();
  registry.Add<EventTrigger>();
  registry.Add<Control>();
  registry.Add<Button>();
  registry.Add<Toggle>();
  registry.Add<ToggleGroup>();
  registry.Add<Slider>();
  registry.Add<InputField>();
  registry.Add<ScrollLimit>();
  registry.Add<ScrollRectangle>();
}

}  // namespace Engine
