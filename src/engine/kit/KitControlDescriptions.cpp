#include "engine/device/Input.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitSlider.h"
#include "engine/kit/KitToggle.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void KitButtonColour::Describe(TypeInfo<KitButtonColour>& type) {
  type.Base<Component>()
      .Field<&KitButtonColour::m_target>("storedTarget")
      .Hidden()
      .Field<&KitButtonColour::m_hasNoTarget>("hasNoTarget")
      .Hidden()
      .Property<&KitButtonColour::Target, &KitButtonColour::SetTarget>("target")
      .Field<&KitButtonColour::hoverColour>("hoverColour")
      .Field<&KitButtonColour::pressedColour>("pressedColour")
      .Field<&KitButtonColour::duration>("duration");
  type.Method<&KitButtonColour::OnPress>("OnPress").Method<&KitButtonColour::OnPointedAt>("OnPointedAt");
}
void KitButton::Describe(TypeInfo<KitButton>& type) {
  type.Base<KitButtonColour>().State<&KitButton::m_clicked>("clicked").Method<&KitButton::OnClick>("OnClick");
}

void KitToggle::Describe(TypeInfo<KitToggle>& type) {
  type.Base<Component>()
      .Field<&KitToggle::m_isOn>("storedOn")
      .Hidden()
      .Field<&KitToggle::m_mark>("storedMark")
      .Hidden()
      .Property<&KitToggle::IsOn, &KitToggle::SetOn>("isOn")
      .Property<&KitToggle::Mark, &KitToggle::SetMark>("mark")
      .Field<&KitToggle::group>("group")
      .Field<&KitToggle::isInstant>("isInstant");
  type.State<&KitToggle::m_changed>("changed").Method<&KitToggle::OnClick>("OnClick");
}

void KitProgressBar::Describe(TypeInfo<KitProgressBar>& type) {
  type.Base<Component>()
      .Field<&KitProgressBar::m_value>("storedValue")
      .Hidden()
      .Field<&KitProgressBar::m_least>("storedLeast")
      .Hidden()
      .Field<&KitProgressBar::m_most>("storedMost")
      .Hidden()
      .Field<&KitProgressBar::m_steps>("storedSteps")
      .Hidden()
      .Field<&KitProgressBar::m_direction>("storedDirection")
      .Hidden()
      .Field<&KitProgressBar::m_foreground>("storedForeground")
      .Hidden()
      .Field<&KitProgressBar::m_thumb>("storedThumb")
      .Hidden();
  type.Field<&KitProgressBar::m_background>("background")
      .Property<&KitProgressBar::Value, &KitProgressBar::SetValue>("value")
      .Property<&KitProgressBar::Steps, &KitProgressBar::SetSteps>("steps")
      .Property<&KitProgressBar::Direction, &KitProgressBar::SetDirection>("direction")
      .Property<&KitProgressBar::Foreground, &KitProgressBar::SetForeground>("foreground")
      .Property<&KitProgressBar::Thumb, &KitProgressBar::SetThumb>("thumb")
      .State<&KitProgressBar::m_changed>("changed")
      .Method<&KitProgressBar::SetRange>("SetRange");
}
void KitSlider::Describe(TypeInfo<KitSlider>& type) {
  type.Base<KitProgressBar>()
      .State<&KitSlider::m_submitted>("submitted")
      .Method<&KitSlider::OnPress>("OnPress")
      .Method<&KitSlider::OnDrag>("OnDrag");
}
void KitScrollBar::Describe(TypeInfo<KitScrollBar>& type) {
  type.Base<KitSlider>()
      .Field<&KitScrollBar::m_barSize>("storedBarSize")
      .Hidden()
      .Property<&KitScrollBar::BarSize, &KitScrollBar::SetBarSize>("barSize");
}

void KitInput::Describe(TypeInfo<KitInput>& type) {
  type.Base<Component>()
      .Field<&KitInput::m_placeholder>("storedPlaceholder")
      .Hidden()
      .Field<&KitInput::m_label>("storedLabel")
      .Hidden()
      .Field<&KitInput::selectsAllOnFocus>("selectsAllOnFocus")
      .Field<&KitInput::hidesNativeLine>("hidesNativeLine")
      .Property<&KitInput::Value, &KitInput::SetValue>("value")
      .Property<&KitInput::Placeholder, &KitInput::SetPlaceholder>("placeholder")
      .Property<&KitInput::Label, &KitInput::SetLabel>("label")
      .Field<&KitInput::validation>("validation")
      .Field<&KitInput::characterLimit>("characterLimit")
      .Property<&KitInput::IsSelected, &KitInput::SetSelected>("isSelected");
  type.State<&KitInput::m_changed>("changed")
      .State<&KitInput::m_submitted>("submitted")
      .State<&KitInput::m_cancelled>("cancelled")
      .State<&KitInput::m_touched>("touched")
      .State<&KitInput::m_selected>("selected");
  type.Method<&KitInput::Type>("Type")
      .Method<&KitInput::Submit>("Submit")
      .Method<&KitInput::Cancel>("Cancel")
      .Method<&KitInput::CloseKeyboard>("CloseKeyboard")
      .Method<&KitInput::OnPress>("OnPress")
      .Method<&KitInput::OnClick>("OnClick")
      .Method<&KitInput::OnChosen>("OnChosen")
      .Method<&KitInput::OnKeyPressed>("OnKeyPressed");
}

}  // namespace Engine
