/*
 * Describes the effect widgets to the type registry: their bases, fields, properties and methods.
 * Each Describe function fills in one type, and DescribeWidgetEffects adds the types to the
 * registry. Types with a Component or Shadow base state that base here, while the plain value
 * types state a constructor.
 */
#include "ui/widgets/module.h"

#include "engine/values/Fields.h"
#include "ui/widgets/effects/MVSpriteAnimation.h"
#include "ui/widgets/effects/MVUIMarquee.h"
#include "ui/widgets/effects/ModelController.h"
#include "ui/widgets/effects/Outline8.h"

using Engine::Component;
using Engine::DescribeFields;
using Engine::TypeInfo;

void MVUIMarquee::ItemConfig::Describe(TypeInfo<ItemConfig>& type) {
  type.Constructor<>();
  DescribeFields<&ItemConfig::name, &ItemConfig::direction, &ItemConfig::duration>(type);
}

void MVUIMarquee::EditorItem::Describe(TypeInfo<EditorItem>& type) {
  type.Constructor<>();
  DescribeFields<&EditorItem::name, &EditorItem::num>(type);
}

void MVUIMarquee::Describe(TypeInfo<MVUIMarquee>& type) {
  using M = MVUIMarquee;
  type.Base<Component>();
  DescribeFields<&M::objectPanel, &M::editorItemList, &M::itemConfigList>(type);
  // The strings are separate from the C++ names, so renaming m_loop leaves "_loop" as it is.
  // Hidden and Defaults apply to the entry just before them, so the order of this chain matters.
  type.Field<&M::m_loop>("_loop")
      .Hidden()
      .Field<&M::m_interval>("_interval")
      .Hidden()
      .Property<&M::Loop>("Loop")
      .Property<&M::Interval>("Interval")
      .Method<&M::AddItems>("AddItems")
      .Defaults(nullptr, false)
      .Method<&M::UpdateView>("UpdateView")
      .Method<&M::SetEditorItems>("SetEditorItems")
      .Defaults("", "")
      .Method<&M::UseEditorValue>("UseEditorValue");
}

void ModelController::Describe(TypeInfo<ModelController>& type) {
  using C = ModelController;
  type.Base<Component>();
  DescribeFields<&C::rotateSpeed, &C::rotateLimitUp, &C::rotateLimitDown, &C::angleToScaleRatio, &C::layer, &C::radius>(
      type);
  // A member pointer carries no default arguments, so they are stated again: addCamera is false
  // and onRotated is null. OnDrag is not listed, since SetClickZoom binds it directly.
  type.Method<&C::SetModel>("SetModel")
      .Defaults(false, nullptr)
      .Method<&C::SetClickZoom>("SetClickZoom")
      .Method<&C::Reset>("Reset");
}

void SpriteArray::Describe(TypeInfo<SpriteArray>& type) {
  type.Constructor<>();
  DescribeFields<&SpriteArray::sprites, &SpriteArray::loop, &SpriteArray::fps>(type);
}

void MVSpriteAnimation::Describe(TypeInfo<MVSpriteAnimation>& type) {
  using A = MVSpriteAnimation;
  type.Base<Component>();
  DescribeFields<&A::clipNames, &A::allSprites, &A::defaultClipName>(type);
  // The property is read through `speed` but written through SetSpeed, so a write by name runs the
  // setter.
  type.Property<&A::speed, &A::SetSpeed>("speed")
      .Method<&A::Play>("Play")
      .Defaults(0.0f, nullptr, true)
      .Method<&A::GetLength>("GetLength")
      .Method<&A::GetPlayingAnimation>("GetPlayingAnimation")
      .Method<&A::SetCircleAnim>("SetCircleAnim")
      .Method<&A::PlayCircleAnim>("PlayCircleAnim")
      .Defaults(0.0f);
}

void Outline8::Describe(TypeInfo<Outline8>& type) {
  // Nothing is added to the base, as the class differs from it only in how it changes vertices.
  type.Base<Engine::Shadow>();
}

void DescribeWidgetEffects(Engine::ClassRegistry& registry) {
  registry.Add<MarqueeDirection>();
  registry.Add<MVUIMarquee>();
  registry.Add<MVUIMarquee::ItemConfig>();
  registry.Add<MVUIMarquee::EditorItem>();
  registry.Add<ModelController>();
  registry.Add<SpriteArray>();
  registry.Add<MVSpriteAnimation>();
  registry.Add<Outline8>();
}
