/*
 * Tells the engine which members of the tutorial's classes it can reach, and under which names. A
 * Describe function names the base of its class, where there is one, and adds members to the type
 * description it is given; DescribeTutorial then hands the classes to the registry. DescribeFields
 * takes member pointers alone, while Field, State and Method also get the name as a string, which
 * may differ from the C++ one. No tutorial logic runs here: a member that is left out still works
 * in C++, but isn't described to the engine.
 */
#include "story/module.h"

#include "engine/animation/Animator.h"
#include "engine/content/Template.h"
#include "engine/media/AudioClip.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "story/tutorial/BuildingNodes.h"
#include "story/tutorial/GlobalTouchEvent.h"
#include "story/tutorial/GuideNodes.h"
#include "story/tutorial/PopUps.h"
#include "story/tutorial/SLG_GameMgr.h"
#include "story/tutorial/SLG_Ground.h"
#include "story/tutorial/SceneEventListener2.h"

// ---- The scene ----

void Describe(Engine::EnumDescription<OperationType>& type) {
  using enum OperationType;
  // All eight values have their word, from none and buy to demolish and build. A value added to
  // the enum needs a word here too, or nothing outside C++ has a name for it.
  type.Name(None, "无").Name(Buy, "购买").Name(Combine, "合成").Name(Upgrade, "升级");
  type.Name(Repair, "修复").Name(Fight, "战斗").Name(Demolish, "拆除").Name(Build, "建造");
}

void SLG_GameMgr::Describe(Engine::TypeInfo<SLG_GameMgr>& type) {
  using M = SLG_GameMgr;
  // Unlike the components below, this type names no base, so what is listed here is its whole
  // description.
  type.State<&M::isEditorMode>("isEditorMode")
      .Method<&M::GetInstance>("GetInstance")
      .Method<&M::SetWorldSize>("SetWorldSize")
      .Method<&M::ResetCellData>("ResetCellData")
      .Method<&M::GetCell>("GetCell")
      .Method<&M::RegisterObject>("RegisterObject")
      .Method<&M::UnRegisterObject>("UnRegisterObject")
      .Method<&M::GetObjectById>("GetObjectById")
      .Defaults("")
      .Method<&M::SetCellInfo>("SetCellInfo")
      .Method<&M::CheckCanBuild>("CheckCanBuild")
      .Method<&M::InitGrid>("InitGrid")
      .Method<&M::AddSquare>("AddSquare")
      .Method<&M::SetUvs>("SetUvs")
      .Method<&M::GetUvsByType>("GetUvsByType")
      .Method<&M::StartShowGrid>("StartShowGrid")
      .Method<&M::StopShowGrid>("StopShowGrid")
      .Method<&M::SetBuildInfo>("SetBuildInfo")
      .Method<&M::ShowGridOnEditorMode>("ShowGridOnEditorMode")
      .Method<&M::SetCellInfoInEditor>("SetCellInfoInEditor")
      .Method<&M::RotateCameraView>("RotateCameraView");
}

void SLG_Ground::Describe(Engine::TypeInfo<SLG_Ground>& type) {
  using G = SLG_Ground;
  // No strings are given for these fields, so the description has nothing but the members
  // themselves to go by. Rename one, odd spelling included, only together with the data that
  // refers to it.
  Engine::DescribeFields<&G::GroundWidth, &G::GroundHeight, &G::BuildingRoot, &G::canDragCamera, &G::StartPosition,
                         &G::StartRotation, &G::ViewLeftBotton, &G::ViewRightUp, &G::CommonBuildUpLevelUI,
                         &G::CommonBuildBattleUI, &G::CommonBuildDestoryUI, &G::CommonBuildBuildUI>(
      type.Base<Engine::Component>());
  type.State<&G::instance>("instance")
      .Method<&G::GetInstance>("GetInstance")
      .Method<&G::ResetCameraData>("ResetCameraData")
      .Method<&G::GetUIScreenSize>("GetUIScreenSize");
}

void GlobalTouchEvent::Describe(Engine::TypeInfo<GlobalTouchEvent>& type) {
  type.Base<Engine::Component>().Method<&GlobalTouchEvent::ScreenToPlanePos>("ScreenToPlanePos");
}

void Story::GridPlacement::Describe(Engine::TypeInfo<GridPlacement>& type) {
  using P = GridPlacement;
  // BuildingPosSetter and SceneEventListener2 both name this type as their base, so the centre,
  // the two sizes and the methods below are described once, for both.
  Engine::DescribeFields<&P::CenterPos, &P::xSize, &P::ySize>(type.Base<Engine::Component>());
  type.Method<&P::SetCenterPos>("SetCenterPos")
      .Method<&P::OnCenterPosChanged>("OnCenterPosChanged")
      .Method<&P::SavePosData>("SavePosData")
      .Method<&P::CheckIsOverlap>("CheckIsOverlap");
}

void BuildingPosSetter::Describe(Engine::TypeInfo<BuildingPosSetter>& type) {
  // Adds no members: what can be reached is what GridPlacement describes.
  type.Base<Story::GridPlacement>();
}

void SceneEventListener2::Describe(Engine::TypeInfo<SceneEventListener2>& type) {
  using B = SceneEventListener2;
  Engine::DescribeFields<&B::BuildingId, &B::OperationUIRoot, &B::curOperation, &B::is2D>(
      type.Base<Story::GridPlacement>());
  // Values that change while the building is in use, such as the callbacks that
  // SetOperationCallBack and SetDragCallBack store, and the centre to which
  // ResetToOriginalPosition goes back. They are private in the class, but can be described because
  // this function is a member. m_isRegistered and m_popUps are left out and stay a matter of the
  // C++ class.
  type.State<&B::ClickCallBack>("ClickCallBack")
      .State<&B::PointerUpCallBack>("PointerUpCallBack")
      .State<&B::animator>("animator")
      .State<&B::dragPosOffset>("dragPosOffset")
      .State<&B::originalPos>("originalPos")
      .State<&B::BuildOperationUI>("BuildOperationUI");
  // Register, CancelOperation, SnapWhereItStands, ShowWhetherItFits and PlayAnimation are not in
  // this list, so they can't be called by name through it.
  type.Method<&B::SetCurOperation>("SetCurOperation")
      .Method<&B::SetOperationCallBack>("SetOperationCallBack")
      .Method<&B::SetDragCallBack>("SetDragCallBack")
      .Method<&B::CanDrag>("CanDrag")
      .Method<&B::ResetToOriginalPosition>("ResetToOriginalPosition")
      .Method<&B::PlayDestroyEffect>("PlayDestroyEffect")
      .Method<&B::LoadBuildingUI>("LoadBuildingUI")
      .Method<&B::LoadBuildUI>("LoadBuildUI")
      .Method<&B::OnPointerDown>("OnPointerDown")
      .Method<&B::OnDrag>("OnDrag")
      .Method<&B::OnPointerUp>("OnPointerUp")
      .Method<&B::OnPointerClick>("OnPointerClick");
}

void CommonBuildingUI::Describe(Engine::TypeInfo<CommonBuildingUI>& type) {
  using U = CommonBuildingUI;
  Engine::DescribeFields<&U::BtnRoot, &U::BtnConfirm, &U::BtnRefuse, &U::isForceGuide, &U::AnimationName,
                         &U::AnimationDuration>(type.Base<Engine::Component>());
  // SetConfirmBtnEnabe is spelled in the string as it is in the class. Whoever looks the method up
  // by name needs the same letters, so a change to the string must reach those callers too.
  type.Method<&U::SetBtnInfo>("SetBtnInfo")
      .Method<&U::SetConfirmBtnEnabe>("SetConfirmBtnEnabe")
      .Method<&U::OnClickConfirm>("OnClickConfirm")
      .Method<&U::OnClickRefuse>("OnClickRefuse")
      .Method<&U::OnBtnChanged>("OnBtnChanged");
}

void SLG_ForceGuide::Describe(Engine::TypeInfo<SLG_ForceGuide>& type) {
  type.Base<Engine::Component>().Field<&SLG_ForceGuide::Btn>("Btn").Method<&SLG_ForceGuide::SetCallBack>("SetCallBack");
}

// ---- The steps ----

void SLG_Graph::Describe(Engine::TypeInfo<SLG_Graph>& type) {
  type.Base<StoryGraph>();
}

void Story::TutorialStep::Describe(Engine::TypeInfo<TutorialStep>& type) {
  // The steps below build on this type, directly or through ConfirmedStep or SLG_WeakGuideNode.
  // Like ConfirmedStep and GridPlacement, it has no line in DescribeTutorial and appears there
  // only as the base of other types.
  type.Base<BaseEventNode>();
}

void Story::ConfirmedStep::Describe(Engine::TypeInfo<ConfirmedStep>& type) {
  // SLG_UpLevelNode and SLG_BattleNode get their target and duration from here, so a change to
  // either field touches both steps.
  Engine::DescribeFields<&ConfirmedStep::TargetId, &ConfirmedStep::AnimationDuration>(type.Base<TutorialStep>());
}

void SLG_UpLevelNode::Describe(Engine::TypeInfo<SLG_UpLevelNode>& type) {
  // The strings differ from the members: m_animation is known as UpLevelAnimation and
  // m_newBuilding as TargetNewPrefab. The members can be renamed freely, but data written with the
  // old strings depends on these.
  type.Base<ConfirmedStep>()
      .Field<&SLG_UpLevelNode::m_animation>("UpLevelAnimation")
      .Field<&SLG_UpLevelNode::m_newBuilding>("TargetNewPrefab");
}

void SLG_BattleNode::Describe(Engine::TypeInfo<SLG_BattleNode>& type) {
  type.Base<ConfirmedStep>().Field<&SLG_BattleNode::m_animation>("BattleAnimation");
}

void SLG_BuildNode::Describe(Engine::TypeInfo<SLG_BuildNode>& type) {
  using N = SLG_BuildNode;
  Engine::DescribeFields<&N::BuildPrefab, &N::BuildingId, &N::BuildPos, &N::BuildAnimation, &N::BuildDuration>(
      type.Base<TutorialStep>());
}

void SLG_CombineNode::Describe(Engine::TypeInfo<SLG_CombineNode>& type) {
  using N = SLG_CombineNode;
  // There are two targets, so the step doesn't build on ConfirmedStep with its single TargetId.
  // That is why it describes an AnimationDuration of its own.
  Engine::DescribeFields<&N::TargetId1, &N::TargetId2, &N::CombineAnimation, &N::AnimationDuration,
                         &N::CombineNewPrefab, &N::NewBuildId>(type.Base<TutorialStep>());
}

void SLG_WeakGuideNode::Describe(Engine::TypeInfo<SLG_WeakGuideNode>& type) {
  Engine::DescribeFields<&SLG_WeakGuideNode::TargetId, &SLG_WeakGuideNode::GuidePrefab>(type.Base<TutorialStep>());
}

void SLG_GuideNode::Describe(Engine::TypeInfo<SLG_GuideNode>& type) {
  // Together with the TargetId and GuidePrefab of its base, the step has four fields.
  Engine::DescribeFields<&SLG_GuideNode::ObjectName, &SLG_GuideNode::Clip>(type.Base<SLG_WeakGuideNode>());
}

void SLG_ForceGuideNode::Describe(Engine::TypeInfo<SLG_ForceGuideNode>& type) {
  // This GuidePrefab is a separate member from the one in SLG_WeakGuideNode: the two steps have
  // only TutorialStep and its bases in common.
  Engine::DescribeFields<&SLG_ForceGuideNode::GuidePrefab>(type.Base<TutorialStep>());
}

void SLG_LoadUINode::Describe(Engine::TypeInfo<SLG_LoadUINode>& type) {
  using N = SLG_LoadUINode;
  Engine::DescribeFields<&N::TargetId, &N::UIPrefab, &N::Duration>(type.Base<TutorialStep>());
}

void SLG_EventNode::Describe(Engine::TypeInfo<SLG_EventNode>& type) {
  type.Base<TutorialStep>();
}

// A new component or step needs both a Describe function and a line here; without the line this
// function doesn't make it known, however complete its description is.
void DescribeTutorial(Engine::ClassRegistry& registry) {
  registry.Add<CellType>();
  registry.Add<OperationType>();
  registry.Add<SLG_GameMgr>();
  registry.Add<SLG_Ground>();
  registry.Add<GlobalTouchEvent>();
  registry.Add<BuildingPosSetter>();
  registry.Add<SceneEventListener2>();
  registry.Add<CommonBuildingUI>();
  registry.Add<SLG_ForceGuide>();
  registry.Add<SLG_Graph>();
  registry.Add<SLG_UpLevelNode>();
  registry.Add<SLG_BattleNode>();
  registry.Add<SLG_BuildNode>();
  registry.Add<SLG_CombineNode>();
  registry.Add<SLG_WeakGuideNode>();
  registry.Add<SLG_GuideNode>();
  registry.Add<SLG_ForceGuideNode>();
  registry.Add<SLG_LoadUINode>();
  registry.Add<SLG_EventNode>();
}
