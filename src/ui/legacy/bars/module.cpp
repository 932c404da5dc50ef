/*
 * Tells the type system about the bar components and adds them to the class registry.
 * DescribeLegacyBars adds the classes, and each Describe lists a class's base and the members that
 * can be reached by name.
 */
#include "ui/legacy/module.h"

#include "engine/kit/KitSlider.h"
#include "engine/values/TypeInfo.h"
#include "ui/legacy/bars/ProgressAnimation.h"
#include "ui/legacy/bars/ThresholdBars.h"

using Engine::Component;
using Engine::TypeInfo;

void MyProgress::Describe(TypeInfo<MyProgress>& type) {
  type.Base<Component>().Method<&MyProgress::InitProgress>("InitProgress");
}

void MyOffsetProgress::Describe(TypeInfo<MyOffsetProgress>& type) {
  // Unlike MyProgress, this one also takes a new value on its own, through SetSliderValue, without
  // a new list of thresholds.
  type.Base<Component>()
      .Field<&MyOffsetProgress::offset>("offset")
      .Method<&MyOffsetProgress::InitProgress>("InitProgress")
      .Method<&MyOffsetProgress::SetSliderValue>("SetSliderValue");
}

void ProgressAnimation::Describe(TypeInfo<ProgressAnimation>& type) {
  using A = ProgressAnimation;
  type.Base<Component>()
      .Field<&A::m_slider>("m_slider")
      .State<&A::onProgressAnimationChange>("onProgressAnimationChange")
      .State<&A::onProgressAnimationFinish>("onProgressAnimationFinish")
      .Method<&A::AddProgressAnimation>("AddProgressAnimation")
      .Method<&A::SetSpeed>("SetSpeed");
}

void DescribeLegacyBars(Engine::ClassRegistry& registry) {
  registry.Add<MyProgress>();
  registry.Add<MyOffsetProgress>();
  registry.Add<ProgressAnimation>();
}
