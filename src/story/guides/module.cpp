/*
 * Makes the guide tasks, their records and the designers' number words known to the engine's class
 * registry, which offers them by name. DescribeGuides is the way in: it adds the task types,
 * extends the engine's behaviour tree with guide queries and adds the enumerations. The Describe
 * functions supply the details of a type, namely its base or constructor, its fields, and the
 * properties and methods under the names given as text. They hold no state of their own.
 */
#include "story/module.h"

#include "engine/values/Fields.h"
#include "story/guides/BehaviorExtend.h"
#include "story/guides/PlotTasks.h"
#include "story/guides/Triggers.h"
#include "story/guides/Vocabularies.h"

namespace BTGuide {

// ---- Records ----

void Plot::Condition::Describe(Engine::TypeInfo<Condition>& type) {
  using R = Condition;
  // Fields are handed over as member pointers without a text, while the properties below get their
  // names as strings. Renaming a getter in C++ therefore leaves the name of its property as it
  // was.
  Engine::DescribeFields<&R::Type, &R::ID, &R::Num, &R::Reverse>(type.Constructor<>());
  type.Property<&R::EnableID>("EnableID").Property<&R::EnableNum>("EnableNum");
}

void Plot::KeyValuePair::Describe(Engine::TypeInfo<KeyValuePair>& type) {
  Engine::DescribeFields<&KeyValuePair::Key, &KeyValuePair::Value>(type.Constructor<>());
}

void Plot::Focus::Describe(Engine::TypeInfo<Focus>& type) {
  using R = Focus;
  // This list is kept by hand. A field removed from the record stops the build here, but a new one
  // stays undescribed without any notice until it is added.
  Engine::DescribeFields<&R::MaskType, &R::FocusType, &R::ClickType, &R::SizeCenter, &R::SizeExtend, &R::EffectExtend,
                         &R::ViewName, &R::NodeName, &R::Paths, &R::FuncName, &R::FuncParams, &R::CanClick,
                         &R::CanPress, &R::CanDrag, &R::ShowArrow, &R::ArrowTrackAnim, &R::ArrowTrackAnimDuration,
                         &R::ArrowDirection, &R::ArrowOffset, &R::SizeArrow, &R::ShowHint, &R::HintLocation,
                         &R::HintOffset, &R::HintDocId, &R::GetDocParamFun, &R::DocFuncParams>(type.Constructor<>());
  // One getter can stand behind several names: HasTarget serves five properties, HasArrow four and
  // HasHint three. A change to such a getter changes all of its properties together, so a field
  // that needs a rule of its own needs its own getter.
  type.Property<&R::EnableEffectExtend>("EnableEffectExtend")
      .Property<&R::EnableNodeName>("EnableNodeName")
      .Property<&R::EnablePaths>("EnablePaths")
      .Property<&R::EnableFuncName>("EnableFuncName")
      .Property<&R::EnableFuncParams>("EnableFuncParams")
      .Property<&R::HasTarget>("EnableCanClick")
      .Property<&R::HasTarget>("EnableCanPress")
      .Property<&R::HasTarget>("EnableCanDrag")
      .Property<&R::HasTarget>("EnableShowArrow")
      .Property<&R::HasTarget>("EnableShowHint")
      .Property<&R::HasArrow>("EnableArrowTrackAnim")
      .Property<&R::HasArrow>("EnableArrowDirection")
      .Property<&R::HasArrow>("EnableArrowOffset")
      .Property<&R::HasArrow>("EnableSizeArrow")
      .Property<&R::EnableArrowTrackDuration>("EnableArrowTrackDuration")
      .Property<&R::HasHint>("EnableHintLocation")
      .Property<&R::HasHint>("EnableHintOffset")
      .Property<&R::HasHint>("EnableHintDocId")
      .Property<&R::EnableGetDocParamFun>("EnableGetDocParamFun")
      .Property<&R::EnableDocFuncParams>("EnableDocFuncParams");
}

void Plot::Dialog::Describe(Engine::TypeInfo<Dialog>& type) {
  using R = Dialog;
  Engine::DescribeFields<&R::RoleStyle, &R::RoleId, &R::RoleShowRhythm, &R::RoleHideRhythm, &R::RoleRotation,
                         &R::ShowMirror, &R::Descriptions, &R::ButtonStatus, &R::CircleWaitTime, &R::EffectExtend,
                         &R::IsBlackBackground>(type.Constructor<>());
  // HasRole answers for four properties, while the role's number has a separate getter and can
  // follow a different rule.
  type.Property<&R::EnableRoleId>("EnableRoleId")
      .Property<&R::HasRole>("EnableRoleShowRhythm")
      .Property<&R::HasRole>("EnableRoleHideRhythm")
      .Property<&R::HasRole>("EnableRoleRotation")
      .Property<&R::HasRole>("EnableShowMirror")
      .Property<&R::EnableButtonStatus>("EnableButtonStatus")
      .Property<&R::EnableCircleWaitTime>("EnableCircleWaitTime")
      .Property<&R::EnableEffectExtend>("EnableEffectExtend");
}

void Plot::MessageHead::Describe(Engine::TypeInfo<MessageHead>& type) {
  // PlotMessageFocus and PlotWaitMessage hold this record without a body, so a change to its keys
  // reaches both tasks.
  Engine::DescribeFields<&MessageHead::Key1, &MessageHead::Key2>(type.Constructor<>());
}

void Plot::MessageBody::Describe(Engine::TypeInfo<MessageBody>& type) {
  Engine::DescribeFields<&MessageBody::Params>(type.Constructor<>());
}

void Plot::Message::Describe(Engine::TypeInfo<Message>& type) {
  Engine::DescribeFields<&Message::IsLua, &Message::Head, &Message::Body>(type.Constructor<>());
}

// ---- Plots ----

void Plot::Describe(Engine::TypeInfo<Plot>& type) {
  // Tasks name a base here where the records name a constructor.
  Engine::DescribeFields<&Plot::PreWaitTime, &Plot::Params, &Plot::PlotForceType>(type.Base<Engine::ActionTask>());
  type.Property<&Plot::ExecutionStatus>("ExecutionStatus");
  // The order of this chain matters: Defaults belongs to SetEvent, the method just before it, and
  // supplies null for two arguments. ToString is given twice, once to be called by name and once
  // as the text of the object.
  type.Method<&Plot::SetEvent>("SetEvent")
      .Defaults(nullptr, nullptr)
      .Method<&Plot::FinishPlot>("FinishPlot")
      .Method<&Plot::ToString>("ToString")
      .Text<&Plot::ToString>();
}

void PlotClick::Describe(Engine::TypeInfo<PlotClick>& type) {
  // The fields of Plot, such as PreWaitTime, come through the base and are not listed again.
  Engine::DescribeFields<&PlotClick::AutoClick, &PlotClick::Focus, &PlotClick::NeedFinishMessage,
                         &PlotClick::MessageTag>(type.Base<Plot>());
  // Both are worked out at each read. With a target and NeedFinishMessage false, the first is true
  // and the second false; with a null Focus or no target, both are false.
  type.Property<&PlotClick::EnableNeedFinishMessage>("EnableNeedFinishMessage")
      .Property<&PlotClick::EnableMessageTag>("EnableMessageTag");
}

void PlotDialog::Describe(Engine::TypeInfo<PlotDialog>& type) {
  // The field is a shared pointer, so two tasks can hold the same record, and a change made
  // through one is then seen by the other.
  Engine::DescribeFields<&PlotDialog::Dialog>(type.Base<Plot>());
}

void PlotDialogFocus::Describe(Engine::TypeInfo<PlotDialogFocus>& type) {
  // The base is Plot and not PlotDialog, so Dialog has to be listed here too, and a search for
  // PlotDialog tasks does not match this one.
  Engine::DescribeFields<&PlotDialogFocus::Dialog, &PlotDialogFocus::Focus>(type.Base<Plot>());
}

void PlotMessageFocus::Describe(Engine::TypeInfo<PlotMessageFocus>& type) {
  Engine::DescribeFields<&PlotMessageFocus::Focus, &PlotMessageFocus::MessageHead>(type.Base<Plot>());
}

void PlotNotifyMessage::Describe(Engine::TypeInfo<PlotNotifyMessage>& type) {
  // FinishType is a plain integer in the task; nothing in this description ties it to the words of
  // PlotFinishType.
  Engine::DescribeFields<&PlotNotifyMessage::FinishType, &PlotNotifyMessage::Message>(type.Base<Plot>());
}

void PlotWaitMessage::Describe(Engine::TypeInfo<PlotWaitMessage>& type) {
  Engine::DescribeFields<&PlotWaitMessage::NeedBlackMask, &PlotWaitMessage::MessageHead>(type.Base<Plot>());
}

void GuideOpera::Describe(Engine::TypeInfo<GuideOpera>& type) {
  // An opera is a sequence and not a Plot, so it has a tree query of its own, GetGuideOpera,
  // beside GetGuidePlots.
  Engine::DescribeFields<&GuideOpera::IsAtomic, &GuideOpera::ForceType, &GuideOpera::BeginWaitTime,
                         &GuideOpera::SyncCmd, &GuideOpera::StartOperationType, &GuideOpera::NeedCBLog>(
      type.Base<Engine::SequenceTask>());
}

void PlotCondition::Describe(Engine::TypeInfo<PlotCondition>& type) {
  // The chosen index and the finished flag are not described, so the state of a run stays inside
  // the task.
  Engine::DescribeFields<&PlotCondition::Condition>(type.Base<Engine::CompositeTask>());
  // The accessors are static: setting the property through one task changes the check for all
  // PlotCondition tasks.
  type.Property<&PlotCondition::OnCheck, &PlotCondition::SetOnCheck>("OnCheck");
}

void Success::Describe(Engine::TypeInfo<Success>& type) {
  // There is nothing to add to the base, because OnUpdate returns a fixed result and reads no
  // field.
  type.Base<Engine::ActionTask>();
}

void Failure::Describe(Engine::TypeInfo<Failure>& type) {
  type.Base<Engine::ActionTask>();
}

// ---- Triggers ----

void TriggerActionSelector::Describe(Engine::TypeInfo<TriggerActionSelector>& type) {
  // ActionType is static although it is listed like an ordinary field. A value set through one
  // selector is seen by all of them, until OnEnd puts it back to -1.
  Engine::DescribeFields<&TriggerActionSelector::ActionType>(type.Base<Engine::SelectorTask>());
}

void TriggerGuide::Describe(Engine::TypeInfo<TriggerGuide>& type) {
  // A change to ActionTypes after OnAwake does not alter when the guide starts, because OnStart
  // searches the private copy.
  Engine::DescribeFields<&TriggerGuide::GuideId, &TriggerGuide::CanReTrigger, &TriggerGuide::ActionTypes>(
      type.Base<Engine::SequenceTask>());
  // The field is private and can be named here because Describe is a member of the class. Hidden
  // has to follow it directly, since it applies to the entry before it.
  type.Field<&TriggerGuide::_testTriggerOnce>("_testTriggerOnce")
      .Hidden()
      .Property<&TriggerGuide::OnCheck, &TriggerGuide::SetOnCheck>("OnCheck")
      .Property<&TriggerGuide::OnStartGuide, &TriggerGuide::SetOnStartGuide>("OnStartGuide")
      .Method<&TriggerGuide::ToString>("ToString")
      .Text<&TriggerGuide::ToString>();
}

void TriggerQuestion::Describe(Engine::TypeInfo<TriggerQuestion>& type) {
  // The class is abstract, as Holds is pure. It is described so that the three conditions below
  // can name it as their base.
  type.Base<Engine::ConditionTask>();
}

void TriggerCondition::Describe(Engine::TypeInfo<TriggerCondition>& type) {
  Engine::DescribeFields<&TriggerCondition::Condition>(type.Base<TriggerQuestion>());
  type.Property<&TriggerCondition::OnCheck, &TriggerCondition::SetOnCheck>("OnCheck")
      .Method<&TriggerCondition::ToString>("ToString")
      .Text<&TriggerCondition::ToString>();
}

void TriggerConditionInScene::Describe(Engine::TypeInfo<TriggerConditionInScene>& type) {
  Engine::DescribeFields<&TriggerConditionInScene::TriggerScenes>(type.Base<TriggerQuestion>());
  // This check takes a number just as the one of TriggerGuide does, but they are separate
  // callbacks, so setting one leaves the other alone.
  type.Property<&TriggerConditionInScene::OnCheck, &TriggerConditionInScene::SetOnCheck>("OnCheck");
}

void TriggerConditionViewShow::Describe(Engine::TypeInfo<TriggerConditionViewShow>& type) {
  // IsShowing is the state that is wanted, so reading it does not tell whether the window is open
  // now.
  Engine::DescribeFields<&TriggerConditionViewShow::IsShowing, &TriggerConditionViewShow::ViewName>(
      type.Base<TriggerQuestion>());
  type.Property<&TriggerConditionViewShow::OnCheck, &TriggerConditionViewShow::SetOnCheck>("OnCheck");
}

namespace {

// Offers free functions as methods of the engine's tree, which itself need not know about guides.
// One template serves four of the queries. PlotCondition needs its own line because it does not
// derive from Plot.
void DescribeGuideOperations(Engine::TypeInfo<Engine::BehaviourTree>& type) {
  type.Extension<&BehaviorExtend::EnabledTasks<Plot>>("GetGuidePlots")
      .Extension<&BehaviorExtend::EnabledTasks<PlotCondition>>("GetGuidePlotConditions")
      .Extension<&BehaviorExtend::EnabledTasks<TriggerCondition>>("GetGuideTriggerConditions")
      .Extension<&BehaviorExtend::EnabledTasks<TriggerGuide>>("GetTriggerGuides")
      .Extension<&BehaviorExtend::GetGuideOpera>("GetGuideOpera")
      .Extension<&BehaviorExtend::AddBehaviorEnd>("AddBehaviorEnd")
      .Extension<&BehaviorExtend::RemoveBehaviorEnd>("RemoveBehaviorEnd");
}

}  // namespace
}  // namespace BTGuide

// A base stands before the types that name it, as Plot does before PlotClick and TriggerQuestion
// before its conditions; a new type fits in by the same order.
void DescribeGuides(Engine::ClassRegistry& registry) {
  registry.Add<BTGuide::Plot>();
  registry.Add<BTGuide::PlotClick>();
  registry.Add<BTGuide::PlotDialog>();
  registry.Add<BTGuide::PlotDialogFocus>();
  registry.Add<BTGuide::PlotMessageFocus>();
  registry.Add<BTGuide::PlotNotifyMessage>();
  registry.Add<BTGuide::PlotWaitMessage>();
  registry.Add<BTGuide::GuideOpera>();
  registry.Add<BTGuide::PlotCondition>();
  registry.Add<BTGuide::Success>();
  registry.Add<BTGuide::Failure>();
  registry.Add<BTGuide::TriggerActionSelector>();
  registry.Add<BTGuide::TriggerGuide>();
  registry.Add<BTGuide::TriggerQuestion>();
  registry.Add<BTGuide::TriggerCondition>();
  registry.Add<BTGuide::TriggerConditionInScene>();
  registry.Add<BTGuide::TriggerConditionViewShow>();
  // The tree class belongs to the engine, so it is extended here and not added.
  registry.Extend<Engine::BehaviourTree>(BTGuide::DescribeGuideOperations);

  namespace Config = BTGuide::Editor::Config;
  // These types have no members in C++, so their words come from their descriptions.
  // TriggerCondition::ToString looks up such a word for the type of its condition.
  registry.Add<Config::SceneType>();
  registry.Add<Config::ActionType>();
  registry.Add<Config::ConditionType>();
  registry.Add<Config::ForceType>();
  registry.Add<Config::PlotForceType>();
  registry.Add<Config::StartOperationType>();
  registry.Add<Config::MaskType>();
  registry.Add<Config::FocusType>();
  registry.Add<Config::ClickType>();
  registry.Add<Config::ArrowTowardsType>();
  registry.Add<Config::HintPositionType>();
  registry.Add<Config::DialogCharacterStyle>();
  registry.Add<Config::ModelShowRhythm>();
  registry.Add<Config::ModelHideRhythm>();
  registry.Add<Config::DialogButtonStatus>();
  registry.Add<Config::PlotFinishType>();
}
