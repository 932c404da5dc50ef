/*
 * Turns a creature's description into a model that moves, turns and makes sounds. Create stores
 * the description and adopts or requests the entity, and SetUpEntity finishes the work once that
 * exists. In each frame OnUpdate goes by m_state, which PlayMove and PlayIdle change, to choose
 * how PlaceEntity moves the model, and it continues a turn begun by StartRotate. The animation
 * calls go through GetEnt and do nothing without a battle entity. OnDestroy gives back what the
 * entity list doesn't cover: the head bar, the step sound and the effects.
 */
#include "fightgame/view/views/CViewCreature.h"

#include <utility>

#include "city/scene/EntityData.h"
#include "core/device/DeviceManager.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/hud/heads/CThingHead.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/resources/Resource.h"

namespace MavoGame {
namespace {

constexpr int32_t kHeroFootsteps = 400009, kOtherFootsteps = kHeroFootsteps + 1;
constexpr int32_t kRunAnimation = 3;

// The animator's floats "forward" and "sideslip".
struct MoveBlend {
  float forward = 0, sideslip = 0;
};

// Sprinting overrides both the direction and the combat state. Otherwise the direction's number
// picks the row: direction 1 gives a sideslip of -3.6 out of combat and -3 in combat. A number
// outside the four rows gives a standing blend of zeros; a negative one becomes huge in the cast
// and so fails the same check.
MoveBlend BlendOfMove(MoveEnum direction, bool isInCombat, bool isSprint) {
  // By MoveEnum: out of combat, in combat.
  constexpr MoveBlend kBlends[][2] = {
      {{5, 0}, {3.5f, 0}}, {{0, -3.6f}, {0, -3}}, {{0, 3.6f}, {0, 3}}, {{-3.48f, 0}, {-3, 0}}};
  if (isSprint) return {6.5f, 0};
  const auto row = static_cast<size_t>(direction);
  return row < std::size(kBlends) ? kBlends[row][isInCombat] : MoveBlend();
}

void BlendTo(BattleEntity& unit, MoveBlend blend) {
  constexpr float kSeconds = 0.5f;
  unit.SetFloat("forward", blend.forward, kSeconds);
  unit.SetFloat("sideslip", blend.sideslip, kSeconds);
}

}  // namespace

// ---- Life ----

void CViewCreature::Create(std::shared_ptr<MtCreatureInfo> mtInfo, Engine::Callback<void()> onEntityLoad) {
  if (IsDestroyed()) return;
  // This comes first because it stores the description in m_mtInfo, which the rest of Create
  // reads.
  CreateHead(std::move(mtInfo));
  entityLoadCb = std::move(onEntityLoad);
  m_headPosOffset = m_mtInfo->headPos;
  AddMoveInfo();

  EntityMgr& entities = EntityMgr::Required();
  const auto setUp =
      WhileAlive(this, [](CViewCreature& view, std::shared_ptr<NewEntity> entity) { view.SetUpEntity(*entity); });
  // A handle of 1 or more names an entity that exists already, so no new one is requested. It is
  // listed before setUp runs, because the set-up reaches the animator through the main entity.
  if (m_mtInfo->entHid >= 1) {
    AddEnt(m_mtInfo->entHid);
    if (const std::shared_ptr<NewEntity> adopted = entities.GetEnity(m_mtInfo->entHid)) setUp(adopted);
    return;
  }
  const auto description = std::make_shared<EntityBaseInfo>();
  description->m_resID = m_mtInfo->resId;
  description->m_vPos = m_mtInfo->startPos;
  description->m_vRotate = m_mtInfo->startDir;
  description->m_vScale = m_mtInfo->bodyScale;
  description->m_ilayer = LayerForBuild(m_mtInfo->layer);
  AddEnt(entities.CreateEntity(static_cast<eEntityType>(m_mtInfo->entityType), description, setUp));
}

void CViewCreature::CreateHead(std::shared_ptr<MtCreatureInfo> mtInfo) {
  if (IsDestroyed()) return;
  // Stored before the check of the head type, because a creature without a bar needs the
  // description too.
  m_mtInfo = std::move(mtInfo);
  if (m_mtInfo->headType == eShowHeadType::None) return;
  if (m_head) m_head->RemoveHead();
  m_head = std::make_shared<CThingHead>(m_mtInfo->headType, m_mtInfo->objId);
}

void CViewCreature::SetUpEntity(NewEntity& entity) {
  constexpr int32_t kShowEntrance = 30, kBirthEntrance = 1;
  const std::shared_ptr<MtCreatureInfo> info = m_mtInfo;
  if (!info) return;
  // Lets other code get from the entity's handle back to the object's id.
  EntityMgr::Required().m_entIdToObjId.Set(entity.m_hid, info->objId);
  entity.m_headPos = info->headPos;
  SetHpAndCamp();
  // A vector without a usable direction has no look rotation, so the entity then keeps the one it
  // has.
  if (IsDirection(GetDir(0))) entity.SetDirection(Engine::Quaternion::LookRotation(GetDir(0)).Euler());
  entity.SetScale(info->bodyScale);
  if (Engine::Node* model = entity.m_object) {
    // The shoot ray finds the creature by this handle.
    for (EntityData* data : model->GetAllBelow<EntityData>(true)) data->Hid = entity.m_hid;
    // The show state may have come during the load, and a pooled model may still have that of its last view.
    if (m_isDeactivated || (info->entHid < 1 && entity.GetActive())) model->SetActive(!m_isDeactivated);
  }
  if (info->dAnimaId == kShowEntrance) SetBool("show", true);
  if (info->dAnimaId == kBirthEntrance) SetBool("born", true);
  if (m_bMaster) SetUpLocalHero(entity);
  if (info->monsterType == eMonsterType::CanDestroyedPoliceCar) entity.SetColor(Engine::Colour::White);
  OnEntityLoaded();
}

void CViewCreature::SetUpLocalHero(NewEntity& entity) const {
  constexpr int32_t kTranslucentHero = 100004, kItsRenderQueue = 3001;
  if (!entity.m_object) return;
  if (Client* client = Client::m_client) client->SetRealtimeShadowFollowTarget(entity.m_object);
  if (Engine::Node* light = entity.m_object->Find("CharacterLight_root"))
    light->SetActive(DeviceManager::IsHighLevel());
  if (GetResId() == kTranslucentHero) entity.SetRenderQueue(kItsRenderQueue);
}

void CViewCreature::OnEntityLoaded() {
  // The member is emptied before the call, so a stored callback runs at most once, and one that it
  // sets itself isn't lost.
  std::exchange(entityLoadCb, nullptr)();
}

bool CViewCreature::OnUpdate(float fTime, float fDTime) {
  NewEntity* entity = FindEnt(0);
  // While the entity is loading or gone the view stays alive, until a command tells it to end.
  if (!entity) return !m_Destory;
  if (m_head && m_headPosOffset != 0 && entity->IsInited()) {  // a bar without its owner would float in the air
    m_head->UpdatePos(entity->GetPos() + Engine::Vector3(0, m_headPosOffset, 0), fDTime);
  }
  if (m_bRotateing) _UpdateRotate(fTime, fDTime);
  // The head bar, the listener and the step sound read the position before PlaceEntity changes it,
  // so they follow the place that the last update left.
  if (m_bMaster && !m_bDead && CameraMgr::Instance()) CameraMgr::Instance()->SetAudioListenerPos(entity->GetPos());
  if (NewEntity* sound = m_moveSoundHid != 0 ? EntityMgr::Required().Find(m_moveSoundHid) : nullptr)
    sound->SetPos(entity->GetPos());
  PlaceEntity(*entity, fTime, fDTime);
  if (UIPanelBattleControl* controls = mShowChat ? BattleControlModule::RegisteredScreen() : nullptr)
    controls->UpdateWorkerChatTransPos();
  return !m_Destory;
}

// Moves the main entity first and handles the jumps afterwards, so a teleport in the same frame
// has the last word on the position.
void CViewCreature::PlaceEntity(NewEntity& entity, float fTime, float fDTime) {
  // If the shadow move stopped in logic frame 100, frames 100 and 101 still interpolate, with
  // differences of 0 and 1, and frame 102 doesn't. The initial stop frame of -2 gives a difference
  // of 2 in frame 0, so a new creature isn't taken for one that has just stopped.
  if (MtBaseMoveInfo* move = FindMove(0)) {
    // A shadow move is interpolated for two more frames, so that it settles on its last position.
    if (m_state == kShadowMove || FGLua::CurrentFrameIndex - ShadowMoveStopFrame < 2) {
      _UpdateMove(entity, *move);
    } else if (m_state == kMoving) {
      _UpdateMove(fTime, fDTime, entity, *move);
    }
  }
  for (int32_t index = 0; index < MoveCount(); ++index) {
    MtBaseMoveInfo* move = FindMove(index);
    NewEntity* jumper = move && move->m_teleport ? FindEnt(index) : nullptr;
    // The request stays set while the entity loads, so a teleport that came too early is carried
    // out later.
    if (!jumper || !jumper->IsInited()) continue;
    // Cleared before the position is checked, so a jump to a position that isn't finite is dropped
    // and not tried again in every frame.
    move->m_teleport = false;
    if (IsFinite(move->m_pos)) jumper->SetPos(move->m_pos);
  }
}

void CViewCreature::OnDestroy() {
  // Whoever waits for the model is not called any more once the view ends. The members below are
  // emptied as they are released, so no handle is released twice.
  entityLoadCb = nullptr;
  if (m_head) std::exchange(m_head, nullptr)->RemoveHead();
  ClearMoveSound();
  CEffectMgr* effects = CEffectMgr::Instance();
  if (!effects) return;
  effects->Destroy(std::exchange(m_deadEffectHid, 0));
  for (const auto& [effectId, handle] : std::exchange(m_dicBuff, {})) effects->Destroy(handle);
}

// ---- The entity ----

std::shared_ptr<BattleEntity> CViewCreature::GetEnt() const {
  // An entity of another kind gives null here, which turns the animator calls below into no-ops.
  return std::dynamic_pointer_cast<BattleEntity>(GetEnt(0));
}

Engine::Node* CViewCreature::GetObject() const {
  const NewEntity* entity = FindEnt(0);
  return entity ? entity->GetObject() : nullptr;
}

int32_t CViewCreature::GetResId() const {
  const NewEntity* entity = FindEnt(0);
  return entity && entity->GetResource() ? entity->GetResource()->GetResInfo()->nResID : 0;
}

void CViewCreature::SetScale(Engine::Vector3 scale) {
  if (NewEntity* entity = FindEnt(0); entity && IsFinite(scale)) entity->SetScale(scale);
}

void CViewCreature::SetAccelerate(float speed) {
  if (const auto unit = GetEnt()) unit->SetSpeed(speed);
}

void CViewCreature::PlayAnima(int32_t animaId) {
  if (const auto unit = GetEnt()) unit->PlayAnima(animaId);
}

void CViewCreature::SetTrigger(std::string_view name) {
  if (const auto unit = GetEnt()) unit->SetTrigger(name);
}

void CViewCreature::SetBool(std::string_view name, bool value) {
  if (const auto unit = GetEnt()) unit->SetBool(name, value);
}

void CViewCreature::SetInt(std::string_view name, int32_t value) {
  if (const auto unit = GetEnt()) unit->SetInt(name, value);
}

void CViewCreature::ReplaceSkillAnimId(int32_t skillId, int32_t animId) {
  if (const auto unit = GetEnt()) unit->ReplaceSkillAnimId(skillId, animId);
}

void CViewCreature::SetBarrierData(Engine::Vector3 pos, float dir, Engine::Vector3 scale) {
  // All three values are checked before the first is stored, so a bad call leaves the earlier
  // barrier whole.
  if (!IsFinite(pos) || !IsFinite(scale) || !std::isfinite(dir)) return;
  _barrierPos = pos;
  _barrierDir = dir;
  _barrierScale = scale;
  _isBarrier = true;
  if (NewEntity* entity = FindEnt(0)) SetBarrierCollider(*entity);
}

void CViewCreature::SetBarrierCollider(NewEntity& entity) const {
  Engine::Node* node = entity.m_object;
  if (!node || IsDestroyed()) return;
  node->SetTag("Fight_Obstacle");
  // These are local values, so the barrier's place, turn and size are relative to the node's
  // parent.
  node->SetLocalPosition(_barrierPos);
  node->SetLocalEuler({0, _barrierDir, 0});
  node->SetLocalScale(_barrierScale);
}

// ---- Moving ----

void CViewCreature::PlayMove(MoveEnum moveEnum, bool isInCombat, bool isSprint, bool plyaAni) {
  // Set even when no animation is wanted, because PlaceEntity needs the state to move the model.
  m_state = kMoving;
  if (!plyaAni) return;
  const std::shared_ptr<BattleEntity> unit = GetEnt();
  // Marks a hero whose unit isn't valid yet. PlayMoveStop takes the mark back.
  if (unit && m_bMaster && !unit->IsValid()) unit->masterNeedCache = true;
  PlayMoveSound();
  if (!unit) return;
  // Without a blend tree there is a single run animation, whatever the direction, combat state or
  // sprint.
  if (!unit->HasAnimatorBlendTree) return unit->PlayAnima(kRunAnimation);
  unit->EnableMix(true);
  BlendTo(*unit, BlendOfMove(moveEnum, isInCombat, isSprint));
}

// Fades both blend values to 0 over half a second, or clears the run flag of a unit without a
// blend tree. The state and the step sound are reset by PlayIdle even when there is no battle
// entity.
void CViewCreature::PlayMoveStop(bool /*isInCombat*/) {
  if (const std::shared_ptr<BattleEntity> unit = GetEnt()) {
    unit->masterNeedCache = false;  // or a hero that stops while it loads would run on the spot
    if (unit->HasAnimatorBlendTree) {
      unit->EnableMix(false);
      BlendTo(*unit, {});
    } else {
      unit->SetBool("run", false);
    }
  }
  PlayIdle();
}

void CViewCreature::PlayIdle() {
  m_state = kIdle;
  SetAccelerate(1);
  ClearMoveSound();
}

void CViewCreature::PlayMoveSound() {
  // As long as the sound's entity exists a repeated call starts no second one. Once it is gone,
  // the next call plays a new one.
  if (IsDestroyed() || EntityMgr::Required().Find(m_moveSoundHid)) return;
  m_moveSoundHid = SoundMgr::Required().PlaySound(m_bMaster ? kHeroFootsteps : kOtherFootsteps);
}

void CViewCreature::ClearMoveSound() {
  // Removing a sound silences it.
  if (const int32_t handle = std::exchange(m_moveSoundHid, 0)) SoundMgr::Required().RemoveLast(handle);
}

// ---- Turning ----

void CViewCreature::DirectRotate(Engine::Vector3 dir) {
  // Ends a running turn even if the direction is unusable; otherwise the next _UpdateRotate would
  // overwrite the rotation set here.
  m_bRotateing = false;
  if (NewEntity* entity = FindEnt(0); entity && IsDirection(dir)) entity->SetRot(Engine::Quaternion::LookRotation(dir));
}

void CViewCreature::StartRotate(Engine::Vector3 dir, float time) {
  const NewEntity* entity = FindEnt(0);
  if (!entity || !IsDirection(dir)) return;
  // The turn starts from the present rotation, so a new one can replace a running one without a
  // jump. An unusable direction has returned above and leaves the running turn as it is.
  m_rotateCurQua = entity->GetRotateQua();
  m_rotateDestQua = Engine::Quaternion::LookRotation(dir);
  m_rotateTime = time;
  m_rotateCurTime = 0;
  m_bRotateing = true;
}

void CViewCreature::_UpdateRotate(float /*fTime*/, float fDTime) {
  NewEntity* entity = m_bRotateing ? FindEnt(0) : nullptr;
  if (!entity) return;
  m_rotateCurTime += fDTime;
  // Decided before the part is computed, so that the last step uses exactly 1 and ends on the
  // target rotation. With a time of 0.5 and frames of 0.2 the parts are 0.4, 0.8 and 1. A time of
  // 0 finishes in the first update.
  m_bRotateing = m_rotateCurTime < m_rotateTime;
  const float part = m_bRotateing && m_rotateTime > 0 ? m_rotateCurTime / m_rotateTime : 1;
  entity->SetRot(Engine::Quaternion::Slerp(m_rotateCurQua, m_rotateDestQua, part));
}

}  // namespace MavoGame
