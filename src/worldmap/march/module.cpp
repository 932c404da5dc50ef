/*
 * Lists the fields, methods and enum values of the march types under the names by which the type
 * registry knows them, and adds types to that registry. The Describe members of several classes
 * are gathered here, apart from the code that they describe. The names are plain strings, so
 * renaming a member in C++ doesn't change the name given here, and a new member stays unlisted
 * until it gets an entry.
 */
#include "worldmap/module.h"

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "worldmap/march/ArmyMove.h"
#include "worldmap/march/ArmyMoveMgr.h"
#include "worldmap/march/RTSBattlePath.h"
#include "worldmap/march/TextureOffsetAnimation.h"
#include "worldmap/march/WorldMarchRoadUtil.h"

using Engine::TypeInfo;

void TextureOffsetAnimation::Describe(TypeInfo<TextureOffsetAnimation>& type) {
  // TilingXInit is a setting, and so a field. TilingXMultiplier is state, because SetPathWidth
  // works it out from the line's width while the game runs.
  type.Base<Engine::Component>()
      .Field<&TextureOffsetAnimation::TilingXInit>("TilingXInit")
      .State<&TextureOffsetAnimation::TilingXMultiplier>("TilingXMultiplier");
}

void RTSBattlePath::Describe(TypeInfo<RTSBattlePath>& type) {
  using P = RTSBattlePath;
  type.Base<Engine::Component>();
  // Only the lists of looks and materials are fields. The renderer, the markers and the initial
  // width are left out, as FindParts gets them from the node.
  Engine::DescribeFields<&P::m_texture_list, &P::m_start_point_texture_list, &P::m_end_point_texture_list,
                         &P::m_sub_material_list>(type);
  // The order of the entries isn't the order of use. SetPathSegment and SetStartEndPointVisible
  // act on the next SetWayPoint, and SetGradientAlpha does nothing until a SetWayPoint has brought
  // points. Each entry takes a pointer to the method, so a second overload of the same name would
  // make it ambiguous here.
  type.Method<&P::SetWayPoint>("SetWayPoint")
      .Method<&P::SetPathSegment>("SetPathSegment")
      .Method<&P::SetStartPointPosition>("SetStartPointPosition")
      .Method<&P::SetStartEndPointVisible>("SetStartEndPointVisible")
      .Method<&P::SetStartEndPointTexture>("SetStartEndPointTexture")
      .Method<&P::SetStartEndPointScale>("SetStartEndPointScale")
      .Method<&P::SetPathTexture>("SetPathTexture")
      .Method<&P::SetPathWidth>("SetPathWidth")
      .Method<&P::SetPathColor>("SetPathColor")
      .Method<&P::AddSubMaterial>("AddSubMaterial")
      .Method<&P::RemoveSubMaterial>("RemoveSubMaterial")
      .Method<&P::SetGradientAlpha>("SetGradientAlpha")
      .Method<&P::ClearGradient>("ClearGradient")
      .Method<&P::Show>("Show")
      .Method<&P::Hide>("Hide")
      .Method<&P::FadeIn>("FadeIn")
      .Method<&P::FadeOut>("FadeOut")
      .Method<&P::KillTweenAlpha>("KillTweenAlpha")
      .Method<&P::SetRenderersColor>("SetRenderersColor")
      .Method<&P::SetRenderEndColor>("SetRenderEndColor");
}

void Describe(Engine::EnumDescription<EnumMarchRoadLayout>& type) {
  // The names are tied to the enum's values and not to their numbers, so renumbering the enum
  // leaves them right.
  type.Name(EnumMarchRoadLayout::SimpleMode, "SimpleMode")
      .Name(EnumMarchRoadLayout::AttackSimpleMode, "AttackSimpleMode");
}

void ArmyMove::Describe(TypeInfo<ArmyMove>& type) {
  using M = ArmyMove;
  type.Field<&M::PathStartAlpha>("PathStartAlpha");
  type.Method<&M::Init>("Init")
      .Method<&M::UnInit>("UnInit")
      .Method<&M::SetUpdate>("SetUpdate")
      .Method<&M::SetDeleted>("SetDeleted")
      .Method<&M::IsDeleted>("IsDeleted")
      .Method<&M::Update>("Update")
      .Method<&M::UpdateMove>("UpdateMove")
      .Method<&M::UpdateMoveAndRotate>("UpdateMoveAndRotate")
      .Method<&M::SetSpeed>("SetSpeed")
      .Method<&M::SetRotateSpeed>("SetRotateSpeed")
      .Method<&M::SetTargetRotation>("SetTargetRotation")
      .Method<&M::GetTargetRotation>("GetTargetRotation")
      .Method<&M::StartMove>("StartMove")
      .Method<&M::StopMove>("StopMove");
  // Continues the list above on the same type; the break between the two statements has no effect
  // on the result.
  type.Method<&M::SetSoldierSpeed>("SetSoldierSpeed")
      .Method<&M::SetSoldierActive>("SetSoldierActive")
      .Method<&M::SetMoveType>("SetMoveType")
      .Method<&M::SetCurLayout>("SetCurLayout")
      .Method<&M::AddLayoutFollowPoint>("AddLayoutFollowPoint")
      .Method<&M::ClearLayoutFollowPoint>("ClearLayoutFollowPoint")
      .Method<&M::InitSoldierData>("InitSoldierData")
      .Method<&M::AddSoldierTrans>("AddSoldierTrans")
      .Method<&M::ClearSoldierObjList>("ClearSoldierObjList")
      .Method<&M::SetSoldierPos>("SetSoldierPos")
      .Method<&M::GetSoldierPosXYZ>("GetSoldierPosXYZ")
      .Method<&M::GetSoldierWorldPos>("GetSoldierWorldPos")
      .Method<&M::UpdateSoldierPosListByTrans>("UpdateSoldierPosListByTrans")
      .Method<&M::SetSoldierRootPosAndKeepSoldierPos>("SetSoldierRootPosAndKeepSoldierPos")
      .Method<&M::StartSoldierMove>("StartSoldierMove");
}

void ArmyMoveMgr::Describe(TypeInfo<ArmyMoveMgr>& type) {
  // Instance is listed like the other methods, so that the manager can be reached by name, too.
  type.Method<&ArmyMoveMgr::Instance>("Instance")
      .Method<&ArmyMoveMgr::CreateArmyMove>("CreateArmyMove")
      .Method<&ArmyMoveMgr::RemoveArmyMove>("RemoveArmyMove")
      .Method<&ArmyMoveMgr::Update>("Update");
}

void WorldMarchRoadUtil::Describe(TypeInfo<WorldMarchRoadUtil>& type) {
  using U = WorldMarchRoadUtil;
  // These are static methods, listed in the same way as those of an object. UpdateSoldierPosNew
  // and SetTransPosNew give results through reference parameters, while SetTransPos and
  // SetTransRot return an array, so a changed signature also changes what callers by name have to
  // pass or receive.
  type.Method<&U::UpdateSoldierPos>("UpdateSoldierPos")
      .Method<&U::UpdateSoldierPosNew>("UpdateSoldierPosNew")
      .Method<&U::IsTwoPosApproximate>("IsTwoPosApproximate")
      .Method<&U::LookRotationBetween>("LookRotationBetween")
      .Method<&U::LookRotation>("LookRotation")
      .Method<&U::UpdateBattleAvatarPosition>("UpdateBattleAvatarPosition")
      .Method<&U::UpdateItem2ScreenPos>("UpdateItem2ScreenPos")
      .Method<&U::TransformLocal2WorldPos>("TransformLocal2WorldPos")
      .Method<&U::TransformWorld2LocalPos>("TransformWorld2LocalPos")
      .Method<&U::SetTransPos>("SetTransPos")
      .Method<&U::SetTransPosNew>("SetTransPosNew")
      .Method<&U::SetTransRot>("SetTransRot");
}

// A Describe only fills the TypeInfo that it is given and doesn't touch the registry, so writing
// one for a new type isn't enough: the type has to be added by a call like these. Enums are added
// in the same way as classes.
void DescribeWorldMarches(Engine::ClassRegistry& registry) {
  registry.Add<EnumRTSBattlePathColor>();
  registry.Add<TextureOffsetAnimation>();
  registry.Add<RTSBattlePath>();
  registry.Add<EnumMarchRoadLayout>();
  registry.Add<EnumMoveType>();
  registry.Add<ArmyMoveMgr>();
  registry.Add<WorldMarchRoadUtil>();
}
