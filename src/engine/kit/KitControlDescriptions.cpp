// What templates store of controls, and what scripts may do with them. Scripts use the setters, which show the change.

#include "engine/device/Input.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitSlider.h"
#include "engine/kit/KitToggle.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

// The target and its flag are stored together, because an empty target alone would mean the own
// node. Both are hidden: SetTarget keeps them in step and first gives the old widget its normal
// colour back. The current look, the remembered colour and the two pointer flags are not entered,
// as they belong to the running button.
void KitButtonColour::Describe(TypeInfo<KitButtonColour>& type) {
  type.Base<Component>()
      .Field<&KitButtonColour::m_target>("target")
      .Hidden()
      .Field<&KitButtonColour::m_hasNoTarget>("hasNoTarget")
      .Hidden();
  // No names are passed here, so they have to come from the members themselves, and renaming a
  // member changes what the outside sees. The three have no setter. Show reads them at the next
  // change of look, so a new value doesn't recolour a widget that already has that look.
  DescribeFields<&KitButtonColour::hoverColour, &KitButtonColour::pressedColour, &KitButtonColour::duration>(type);
  type.Method<&KitButtonColour::Target>("Target")
      .Method<&KitButtonColour::SetTarget>("SetTarget")
      .Method<&KitButtonColour::OnPress>("OnPress")
      .Method<&KitButtonColour::OnPointedAt>("OnPointedAt");
}
// OnClick checks by itself that the button is switched on, so calling it by name tells no listener
// of a button that is off.
void KitButton::Describe(TypeInfo<KitButton>& type) {
  type.Base<KitButtonColour>().State<&KitButton::m_clicked>("clicked").Method<&KitButton::OnClick>("OnClick");
}

// isOn and mark are hidden because they have setters. group and isInstant have none and are
// written directly.
void KitToggle::Describe(TypeInfo<KitToggle>& type) {
  type.Base<Component>()
      .Field<&KitToggle::m_isOn>("isOn")
      .Hidden()
      .Field<&KitToggle::m_mark>("mark")
      .Hidden()
      .Field<&KitToggle::group>("group")
      .Field<&KitToggle::isInstant>("isInstant");
  type.State<&KitToggle::m_changed>("changed")
      .Method<&KitToggle::IsOn>("IsOn")
      .Method<&KitToggle::SetOn>("SetOn")
      .Method<&KitToggle::Mark>("Mark")
      .Method<&KitToggle::SetMark>("SetMark")
      .Method<&KitToggle::OnClick>("OnClick");
}

// Scripts can set the range and the direction but get no getter for them here. The value, the
// steps and the three parts have both. The range has one setter, SetRange, for its two fields.
void KitProgressBar::Describe(TypeInfo<KitProgressBar>& type) {
  type.Base<Component>()
      .Field<&KitProgressBar::m_value>("value")
      .Hidden()
      .Field<&KitProgressBar::m_least>("least")
      .Hidden()
      .Field<&KitProgressBar::m_most>("most")
      .Hidden()
      .Field<&KitProgressBar::m_steps>("steps")
      .Hidden()
      .Field<&KitProgressBar::m_direction>("direction")
      .Hidden();
  // Hidden marks the member entered just before it, so a new field must not come between another
  // field and its Hidden.
  type.Field<&KitProgressBar::m_foreground>("foreground")
      .Hidden()
      .Field<&KitProgressBar::m_background>("background")
      .Hidden()
      .Field<&KitProgressBar::m_thumb>("thumb")
      .Hidden()
      .State<&KitProgressBar::m_changed>("changed");
  type.Method<&KitProgressBar::Value>("Value")
      .Method<&KitProgressBar::SetValue>("SetValue")
      .Method<&KitProgressBar::Steps>("Steps")
      .Method<&KitProgressBar::SetSteps>("SetSteps")
      .Method<&KitProgressBar::SetRange>("SetRange")
      .Method<&KitProgressBar::SetDirection>("SetDirection")
      .Method<&KitProgressBar::Foreground>("Foreground")
      .Method<&KitProgressBar::SetForeground>("SetForeground")
      .Method<&KitProgressBar::Background>("Background")
      .Method<&KitProgressBar::SetBackground>("SetBackground")
      .Method<&KitProgressBar::Thumb>("Thumb")
      .Method<&KitProgressBar::SetThumb>("SetThumb");
}
// Adds no field of its own: what a template stores of a slider comes from the entries of
// KitProgressBar.
void KitSlider::Describe(TypeInfo<KitSlider>& type) {
  type.Base<KitProgressBar>()
      .State<&KitSlider::m_submitted>("submitted")
      .Method<&KitSlider::OnPress>("OnPress")
      .Method<&KitSlider::OnDrag>("OnDrag");
}
// Builds on KitSlider and through it on KitProgressBar, so barSize is the one field to add.
void KitScrollBar::Describe(TypeInfo<KitScrollBar>& type) {
  type.Base<KitSlider>()
      .Field<&KitScrollBar::m_barSize>("barSize")
      .Hidden()
      .Method<&KitScrollBar::BarSize>("BarSize")
      .Method<&KitScrollBar::SetBarSize>("SetBarSize");
}

// The value is not among the fields; scripts reach it through Value and SetValue. The placeholder
// can be set but not read, while the label has a getter too.
void KitInput::Describe(TypeInfo<KitInput>& type) {
  type.Base<Component>()
      .Field<&KitInput::m_placeholder>("placeholder")
      .Hidden()
      .Field<&KitInput::m_label>("label")
      .Hidden();
  // These are open fields without setters, named after their members as in KitButtonColour.
  DescribeFields<&KitInput::validation, &KitInput::characterLimit, &KitInput::selectsAllOnFocus,
                 &KitInput::hidesNativeLine>(type);
  type.State<&KitInput::m_changed>("changed")
      .State<&KitInput::m_submitted>("submitted")
      .State<&KitInput::m_cancelled>("cancelled")
      .State<&KitInput::m_touched>("touched")
      .State<&KitInput::m_selected>("selected");
  type.Method<&KitInput::Value>("Value")
      .Method<&KitInput::SetValue>("SetValue")
      .Method<&KitInput::SetPlaceholder>("SetPlaceholder")
      .Method<&KitInput::Label>("Label")
      .Method<&KitInput::SetLabel>("SetLabel")
      .Method<&KitInput::IsSelected>("IsSelected")
      .Method<&KitInput::SetSelected>("SetSelected")
      .Method<&KitInput::Type>("Type")
      .Method<&KitInput::Submit>("Submit")
      .Method<&KitInput::Cancel>("Cancel")
      .Method<&KitInput::CloseKeyboard>("CloseKeyboard");
  // The event handlers are entered like the other methods, so that they can be called by name as
  // well.
  type.Method<&KitInput::OnPress>("OnPress")
      .Method<&KitInput::OnClick>("OnClick")
      .Method<&KitInput::OnChosen>("OnChosen")
      .Method<&KitInput::OnKeyPressed>("OnKeyPressed");
}

}  // namespace Engine
