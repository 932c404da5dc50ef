/*
 * Describes the entities, their managers and the effect classes to the engine's TypeInfo, so that
 * scripts can reach their members by name. Each Describe lists member pointers, mostly under the
 * members' own names, and adds by hand what a plain list cannot express: overloads, properties,
 * and arguments that may be left out. Defaults belongs to the member described just before it, so
 * the order within a chain matters, and a member added at the end of a list takes over the
 * defaults that follow. Derived types name their base first and then add just their own members.
 */
#include "engine/animation/Animator.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/DescribeManager.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/EffectEntity.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/entities/KeyMgr.h"
#include "framework/runtime/entities/SceneEntity.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/resources/Resource.h"

namespace MavoGame {

using Engine::Pick;
using Engine::Vector3;

// ---- Entities ----

void EntityBaseInfo::Describe(Engine::TypeInfo<EntityBaseInfo>& type) {
  using T = EntityBaseInfo;
  // The constructor is described too, because scripts need to make descriptions of their own to
  // create entities.
  DescribeMembers<&T::m_resID, &T::m_strName, &T::m_vPos, &T::m_vRotate, &T::m_vScale, &T::m_bStatic,
                  &T::m_lightMapIndexNum, &T::m_lightMapIndex, &T::m_lightMapScaleOffset, &T::m_envSoundNum,
                  &T::m_envSoundResId, &T::m_parent, &T::m_ilayer, &T::m_order, &T::m_active, &T::m_soundVolume,
                  &T::m_soundType, &T::m_soundLoop>(type)
      .Constructor<>();
}

void NewEntity::Describe(Engine::TypeInfo<NewEntity>& type) {
  using T = NewEntity;
  // Entity code reads m_entityInfo without checking it, as EffectEntity::Play does for its
  // messages, so a null is refused here, at the assignment, and the old description stays in
  // place.
  constexpr auto setDescription = [](T& entity, std::shared_ptr<EntityBaseInfo> info) {
    if (!info) throw Engine::NullReference("an entity needs a description");
    entity.m_entityInfo = std::move(info);
  };
  DescribeMembers<&T::m_dead, &T::m_destoryTime, &T::m_entityType, &T::m_headPos, &T::m_hid, &T::m_listRenderer,
                  &T::m_object>(type)
      // The same as m_object.
      .Field<&T::m_object>("m_transform")
      .ExtensionProperty<[](const T& entity) { return entity.m_entityInfo; }, setDescription>("m_entityInfo")
      .State<&T::m_entityInitNofity>("m_entityInitNofity")
      .Hidden();
  // Pointers to virtual methods still dispatch by the object's real type. Calling Revive or Stop
  // through this description therefore runs the override of an EffectEntity, which need not
  // describe them again.
  DescribeMembers<&T::Revive, &T::Update, &T::InstantiateGameObject, &T::UpdateBaseInfo, &T::SetBaseInfo, &T::OnInited,
                  &T::IsInited, &T::Stop>(type);
  // Destroy, SetParent and SetShow each get a call of their own, since one list could give
  // defaults to its last member only.
  DescribeMembers<&T::Destroy>(type).Defaults(true);
  DescribeMembers<&T::SetParent>(type).Defaults(true);
  DescribeMembers<&T::SetShow>(type).Defaults(true);
  // SetLayer and SetDirection are picked by signature, as the bare name of an overloaded method
  // does not say which one is meant. Both forms of SetDirection, by vector and by angle, share one
  // name.
  DescribeMembers<&T::ClearBind, &T::SetPos, &T::SetLocalPos, &T::SetRot, &T::SetScale, &T::GetPos, &T::GetRealPos,
                  &T::GetRotateQua, &T::GetRotate, &T::GetScale>(type)
      .Method<Pick<void(int32_t)>(&T::SetLayer)>("SetLayer")
      .Method<Pick<void(Vector3)>(&T::SetDirection)>("SetDirection")
      .Method<Pick<void(float)>(&T::SetDirection)>("SetDirection");
  // The nullptr is for the last argument of SetShader; the methods listed before it get no
  // default.
  DescribeMembers<&T::SetOrder, &T::SetRenderQueue, &T::SetColor, &T::RestoreColor, &T::RemoveShader, &T::RestoreShader,
                  &T::SetShader>(type)
      .Defaults(nullptr);
  DescribeMembers<&T::GetBoxCenter, &T::GetBoxSize, &T::RemoveBoxCollider, &T::GetLoadProcess, &T::GetResource,
                  &T::GetEntityBaseInfo, &T::GetLayer, &T::GetActive, &T::GetObject, &T::GetEntityType>(type);
}

void BoneEntity::AnimActionInfo::Describe(Engine::TypeInfo<AnimActionInfo>& type) {
  using T = AnimActionInfo;
  // preEndedTransitions is not in the list: it is what the last check of the layer remembered, and
  // has no use outside the following of animations. IsActive is a property, so it is read like a
  // field but worked out from step each time.
  DescribeMembers<&T::layer, &T::paraName, &T::paraType, &T::stateNames, &T::preNameHash, &T::isInterruptDiffSelf,
                  &T::canInterrupt, &T::step, &T::endEvent, &T::completeType>(type)
      .Property<&T::IsActive>("IsActive");
}

void BoneEntity::Describe(Engine::TypeInfo<BoneEntity>& type) {
  using T = BoneEntity;
  type.Base<NewEntity>().Property<&T::IsValid>("IsValid");
  DescribeMembers<&T::HasAnimatorBlendTree, &T::GetBone, &T::AddBindObject, &T::RemoveBindObject, &T::Play,
                  &T::SetSpeed, &T::SetLayerWeight, &T::_UpdateAnima, &T::InitState, &T::GetStateName>(type);
  // In C++ the end callback must be passed. Here it may be left out, and an animation started
  // without one is not followed.
  DescribeMembers<&T::PlayAnimatorBool>(type).Defaults(nullptr);
  DescribeMembers<&T::PlayAnimatorTrigger>(type).Defaults(nullptr);
}

void BattleEntity::Describe(Engine::TypeInfo<BattleEntity>& type) {
  using T = BattleEntity;
  type.Base<BoneEntity>();
  DescribeMembers<&T::masterNeedCache, &T::SetFloat, &T::SetBool, &T::SetTrigger, &T::SetInt, &T::EnableMix,
                  &T::ResetIdle, &T::Reborn, &T::SetFixedShadowActive, &T::ReplaceSkillAnimId, &T::GetReplacedAnimId,
                  &T::SetSupportedHitAnims, &T::GetSupportedHitAnims>(type);
  // BattleEntity has its own PlayAnimatorBool and PlayAnimatorTrigger, which take an int32_t where
  // those of BoneEntity take the parameter's name. The casts select these, and each is followed by
  // its own default for the end callback.
  DescribeMembers<&T::PlayAnima>(type)
      .Defaults(nullptr)
      .Method<static_cast<void (T::*)(int32_t, bool, int32_t, PlayerEnd)>(&T::PlayAnimatorBool)>("PlayAnimatorBool")
      .Defaults(nullptr)
      .Method<static_cast<void (T::*)(int32_t, int32_t, PlayerEnd)>(&T::PlayAnimatorTrigger)>("PlayAnimatorTrigger")
      .Defaults(nullptr);
}

void EffectEntity::Describe(Engine::TypeInfo<EffectEntity>& type) {
  using T = EffectEntity;
  DescribeMembers<&T::Play>(type.Base<NewEntity>());
}

void SceneEntity::Describe(Engine::TypeInfo<SceneEntity>& type) {
  type.Base<NewEntity>();
}

void SoundEntity::Describe(Engine::TypeInfo<SoundEntity>& type) {
  using T = SoundEntity;
  // The Stop chosen here takes a bool and returns one; the Stop without arguments comes with the
  // description of NewEntity.
  DescribeMembers<&T::m_bBgmRemove, &T::Play, &T::IsPlaying, &T::IsLoop, &T::GetMute, &T::GetSoundLength, &T::GetVolumn,
                  &T::SetLoop, &T::SetVolumn>(type.Base<NewEntity>())
      .Method<static_cast<bool (T::*)(bool)>(&T::Stop)>("Stop");
}

// ---- Managers ----

void EntityMgr::Describe(Engine::TypeInfo<EntityMgr>& type) {
  using T = EntityMgr;
  DescribeManager<&T::s_entityHandleId, &T::m_entityMap, &T::m_entIdToObjId, &T::GetEnity, &T::GetObjIdByEntityId,
                  &T::GetEntitysNum, &T::ClearCache, &T::GetCahceEntityInfo, &T::GetDynamicEntityInfo>(type);
  // CreateEntity may be called without its callback, and RemoveEntity without its last two
  // arguments, which are then both true.
  DescribeMembers<&T::CreateEntity>(type).Defaults(nullptr);
  DescribeMembers<&T::RemoveEntity>(type).Defaults(true, true);
}

void KeyMgr::Describe(Engine::TypeInfo<KeyMgr>& type) {
  using T = KeyMgr;
  DescribeManager<&T::Updatefunc>(type);
}

void SoundMgr::Describe(Engine::TypeInfo<SoundMgr>& type) {
  using T = SoundMgr;
  // The first default belongs to Play, the last in the list. The two forms of PlaySound differ in
  // the position, and each needs the default again for its callback.
  DescribeManager<&T::SetVolumn, &T::Remove, &T::RemoveLast, &T::Play>(type)
      .Defaults(nullptr)
      .Method<Pick<int32_t(int32_t, EntityCallback)>(&T::PlaySound)>("PlaySound")
      .Defaults(nullptr)
      .Method<Pick<int32_t(int32_t, Vector3, EntityCallback)>(&T::PlaySound)>("PlaySound")
      .Defaults(nullptr);
}

void ShaderMgr::Describe(Engine::TypeInfo<ShaderMgr>& type) {
  using T = ShaderMgr;
  DescribeManager<&T::GetShader, &T::RemoveShader, &T::LoadAllShader>(type).Defaults(nullptr);
}

void CEffect::Describe(Engine::TypeInfo<CEffect>& type) {
  using T = CEffect;
  // No constructor is described, so scripts get an effect from CEffectMgr::GetEffect, which also
  // keeps it updated. Binding to a unit is likewise left to the manager.
  DescribeMembers<&T::Update, &T::IsFinish, &T::Destory, &T::GetEntity, &T::SetShow, &T::SetBind, &T::m_followType>(
      type);
}

void CEffectMgr::Describe(Engine::TypeInfo<CEffectMgr>& type) {
  using T = CEffectMgr;
  // AllowsNil suits CreateByCreaturePos, which answers a missing unit with 0. The defaults repeat
  // those of the header, because a method pointer does not carry them. Of the three forms of
  // Create, the first needs at least five arguments, the second three, and the third has an entity
  // in second place. Destroy is picked with a handle, to keep it apart from the one that forgets
  // every effect.
  DescribeManager<&T::m_followPos, &T::GetEffect, &T::GetEffectInfo, &T::CreateByCreaturePos>(type)
      .Defaults(nullptr)
      .AllowsNil()
      .Method<Pick<int32_t(int32_t, Vector3, Vector3, float, float, EntityCallback)>(&T::Create)>("Create")
      .Defaults(nullptr)
      .Method<Pick<int32_t(int32_t, Vector3, Vector3, EntityCallback, float)>(&T::Create)>("Create")
      .Defaults(nullptr, 1)
      .Method<Pick<int32_t(int32_t, NewEntity&, std::string_view, EntityCallback, float)>(&T::Create)>("Create")
      .Defaults(nullptr, 1)
      .Method<Pick<void(int32_t)>(&T::Destroy)>("Destroy");
}

}  // namespace MavoGame
