/*
 * Loads a resource, makes a scene object from it and keeps a description in step with that object.
 * The placement setters write the description, and the object too if there is one, so values set
 * during the load are applied by SetBaseInfo once the resource arrives. Revive runs the same
 * SetBaseInfo on an object that is already there. OnInited gives out the creation callback,
 * straight after a load or from the next Update after a revival. The renderer list and the saved
 * colours, shaders and orders share their indices, and Destroy clears them together.
 */
#include "framework/runtime/entities/NewEntity.h"

#include "engine/physics/Collider.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Shader.h"
#include "engine/scene/Scene.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {
namespace {

constexpr float kSecondsInPool = 20;

// Used by the constructor and by Revive, so later code can read m_entityInfo without a null test.
std::shared_ptr<EntityBaseInfo> RequiredDescription(std::shared_ptr<EntityBaseInfo> baseInfo) {
  if (!baseInfo) throw Engine::NullReference("an entity needs a description");
  return baseInfo;
}

Engine::Material* OwnMaterialOf(const Engine::Ref<Engine::Renderer>& renderer) {
  return renderer ? renderer->OwnMaterial() : nullptr;
}

}  // namespace

// ---- Life ----

NewEntity::NewEntity(int32_t handle, EntityCallback initEnd, eEntityType type, std::shared_ptr<EntityBaseInfo> baseInfo)
    : m_hid(handle),
      m_entityType(type),
      m_entityInfo(RequiredDescription(std::move(baseInfo))),
      m_entityInitNofity(std::move(initEnd)) {}

// Can't be part of the constructor: shared_from_this needs an owning shared_ptr, which exists only
// after make_shared has built the entity.
void NewEntity::StartLoad() {
  ResourceFactory& factory = ResourceFactory::Required();
  const auto arrive = [self = shared_from_this()](std::shared_ptr<Resource> res) { self->OnResourceArrived(res); };
  // A name wins over the id. With an id alone, the name found in the list is written back into the
  // description.
  if (!m_entityInfo->m_strName.empty()) {
    m_res = factory.LoadResource(m_entityInfo->m_strName, arrive);
  } else if (const std::shared_ptr<ResInfo> info = ResourceList::GetResInfo(m_entityInfo->m_resID)) {
    m_entityInfo->m_strName = info->strName;
    m_res = factory.LoadResource(m_entityInfo->m_resID, arrive);
  }
  if (!m_res) m_bRevive = true;  // nothing will arrive, and whoever waits is told with the next update
}

void NewEntity::OnResourceArrived(const std::shared_ptr<Resource>& res) {
  if (!res) return;
  // Before anything that calls out: from here on a Destroy takes effect at once.
  m_bNeedLoadResource = false;
  // Destroy was called during the load, so the resource goes back without an object being made.
  if (m_LoadingDestory) return ResourceFactory::Required().UnLoadResource(std::exchange(m_res, nullptr));
  m_loadProcess = res->GetDownLoadProcess();
  InstantiateGameObject(*res);
  UpdateBaseInfo(*res);
  OnInited();
}

void NewEntity::InstantiateGameObject(Resource& res) {
  if (!m_object) m_object = res.InstantiateGameObject(nullptr);
}

void NewEntity::UpdateBaseInfo(Resource& /*res*/) {
  if (!m_object) return;
  // Filled only while empty, since the saved colour, shader and order lists refer to its entries
  // by index.
  if (m_listRenderer.empty()) {
    for (Engine::Renderer* renderer : m_object->GetAllBelow<Engine::Renderer>(true))
      m_listRenderer.emplace_back(renderer);
  }
  SetBaseInfo();
}

void NewEntity::SetBaseInfo() {
  // The order matters. SetPos and SetParent clear m_localPos, so it is saved first. SetParent puts
  // the object at the parent's origin with unit scale and no turn, so local position, direction
  // and scale have to follow it. Without a parent it does nothing, and the world position from
  // SetPos stands.
  const std::optional<Engine::Vector3> localPos = m_localPos;
  SetPos(m_entityInfo->m_vPos);
  SetParent(m_entityInfo->m_parent, true);  // at its origin
  if (localPos) SetLocalPos(*localPos);
  SetDirection(m_entityInfo->m_vRotate);
  SetScale(m_entityInfo->m_vScale);
  // After the position, because hiding moves the object to m_fastPos.
  SetShow(m_entityInfo->m_active, true);
  SetOrder(m_entityInfo->m_order);
  SetLayer(m_entityInfo->m_ilayer);
}

void NewEntity::OnInited() {
  // Emptied before the call, so one callback runs once even if it leads back here.
  if (const EntityCallback callback = std::exchange(m_entityInitNofity, nullptr)) callback(shared_from_this());
}

void NewEntity::Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) {
  // TryGetEntityFromCache picks only entities that hold a resource, so a revival by the manager
  // passes this test.
  if (!m_res) return;
  m_entityInfo = RequiredDescription(std::move(baseInfo));
  m_hid = handleId;
  m_entityInitNofity = std::move(initEnd);
  SetBaseInfo();
  // Only flagged here. Update makes the call, so the creator has the new handle before the
  // callback comes.
  m_bRevive = true;
}

void NewEntity::Update(float /*fTime*/, float /*fDTime*/) {
  if (m_bRevive) {
    // Cleared before the call, so that a flag set during the callback survives to the next update.
    m_bRevive = false;
    OnInited();
  }
  if (IsLoading()) m_loadProcess = m_res->GetDownLoadProcess();
}

void NewEntity::Stop() {
  // Starts the countdown that AgePools runs while the entity is pooled.
  m_destoryTime = kSecondsInPool;
}

void NewEntity::Destroy(bool resCache) {
  m_entityInitNofity = nullptr;
  m_bRevive = false;
  // The resource can't be handed back before it arrives, so only the wish is noted and
  // OnResourceArrived finishes the job. The creation callback has already been dropped above.
  if (m_bNeedLoadResource) {
    m_LoadingDestory = true;
    return;
  }
  m_listRenderer.clear();
  m_originalColorList.clear();
  m_originalShaderList.clear();
  m_orderList.clear();
  // The member is cleared before the object's end, so hooks that run meanwhile see an entity
  // without an object, and a second Destroy finds nothing left to release.
  Engine::Destroy(std::exchange(m_object, nullptr));
  if (m_res) ResourceFactory::Required().UnLoadResource(std::exchange(m_res, nullptr), !resCache);
}

// ---- Placement ----

void NewEntity::SetLayer(int32_t layer) {
  m_entityInfo->m_ilayer = layer;
  if (!m_object) return;
  m_object->SetLayer(layer);
  for (Engine::Renderer* renderer : m_listRenderer) {
    if (renderer) renderer->GetNode().SetLayer(layer);
  }
}

void NewEntity::SetParent(Engine::Node* parent, bool bResetAngle) {
  if (!parent) return;
  m_entityInfo->m_parent = parent;
  // A local position still waiting was meant for the previous parent, so it is dropped.
  m_localPos.reset();
  if (!m_object) return;
  m_object->SetParent(parent);
  m_object->SetLocalPosition({});
  m_object->SetLocalScale({1, 1, 1});
  if (bResetAngle) m_object->SetLocalRotation({});
}

void NewEntity::ClearBind() {
  // Only the object is detached. The description keeps its m_parent until Revive brings a new one.
  if (m_object && m_object->Parent()) m_object->SetParent(nullptr);
}

void NewEntity::SetPos(Engine::Vector3 pos) {
  m_entityInfo->m_vPos = pos;
  // A later world position overrides a local one that is still waiting for the object.
  m_localPos.reset();
  if (m_object) m_object->SetPosition(pos);
}

void NewEntity::SetLocalPos(Engine::Vector3 pos) {
  m_entityInfo->m_vPos = pos;
  if (m_object) {
    m_object->SetLocalPosition(pos);
  } else {
    // m_vPos doesn't tell which space it is in, so the value waits here as well, and SetBaseInfo
    // then applies it as a local one.
    m_localPos = pos;
  }
}

void NewEntity::SetDirection(Engine::Vector3 rotate) {
  m_entityInfo->m_vRotate = rotate;
  if (m_object) m_object->SetEuler(rotate);
}

void NewEntity::SetRot(Engine::Quaternion rotate) {
  // The description holds angles, so the turn is converted, and SetBaseInfo applies it later
  // through SetDirection.
  m_entityInfo->m_vRotate = rotate.Euler();
  if (m_object) m_object->SetRotation(rotate);
}

void NewEntity::SetScale(Engine::Vector3 scale) {
  m_entityInfo->m_vScale = scale;
  if (m_object) m_object->SetLocalScale(scale);
}

void NewEntity::SetShow(bool bActive, bool /*bStop*/) {
  if (m_object && m_res && IsLongLived(m_res->GetResInfo()->nResID)) m_object->SetActive(bActive);
  m_entityInfo->m_active = bActive;
  if (!m_object) return;
  // Moves the object directly and not through SetPos, so m_vPos keeps the place that GetRealPos
  // returns.
  if (!bActive) m_object->SetPosition(m_fastPos);
  // By index, because a renderer's hook may destroy the entity.
  for (size_t index = 0; index < m_listRenderer.size(); ++index) {
    Engine::Renderer* renderer = m_listRenderer[index];
    if (!renderer) continue;
    // Cleared after the move to the parking place, so that old trail points don't show when the
    // renderer is enabled again.
    if (!bActive && &renderer->Class() == &Engine::ClassOf<Engine::TrailRenderer>())
      static_cast<Engine::TrailRenderer*>(renderer)->Clear();
    renderer->SetEnabled(bActive);
  }
}

Engine::Vector3 NewEntity::GetPos() const {
  return m_object ? m_object->Position() : m_entityInfo->m_vPos;
}

Engine::Quaternion NewEntity::GetRotateQua() const {
  return m_object ? m_object->Rotation() : Engine::Quaternion::FromEuler(m_entityInfo->m_vRotate);
}

Engine::Vector3 NewEntity::GetRotate() const {
  return m_object ? m_object->Euler() : m_entityInfo->m_vRotate;
}

Engine::Vector3 NewEntity::GetScale() const {
  return m_object ? m_object->LocalScale() : m_entityInfo->m_vScale;
}

// ---- Looks ----

void NewEntity::SetOrder(int32_t layer) {
  m_entityInfo->m_order = layer;
  if (!m_object) return;
  for (size_t index = 0; index < m_listRenderer.size(); ++index) {
    Engine::Renderer* renderer = m_listRenderer[index];
    // The renderer's own order is recorded at the first call and stays the base. With an own order
    // of 3, SetOrder(10) gives 13 and a later SetOrder(20) gives 23, not 33. A missing renderer
    // records 0 to keep the indices matched.
    if (index == m_orderList.size()) m_orderList.push_back(renderer ? renderer->SortingOrder() : 0);
    if (renderer) renderer->SetSortingOrder(layer + m_orderList[index]);
  }
}

void NewEntity::SetRenderQueue(int32_t queue) {
  for (Engine::Renderer* renderer : m_listRenderer) {
    if (!renderer) continue;
    for (Engine::Material* material : renderer->OwnMaterials()) {
      if (material) material->SetRenderQueue(queue);
    }
  }
}

void NewEntity::SaveColors() {
  // Saved once only, so that a later effect can't replace the originals with colours an earlier
  // one has written.
  if (!m_originalColorList.empty()) return;
  for (const Engine::Ref<Engine::Renderer>& renderer : m_listRenderer) {
    const Engine::Material* material = OwnMaterialOf(renderer);
    const bool isTinted = material && material->HasProperty("_TintColor");
    // White fills the place of a renderer without the tint, which keeps the indices matched to
    // m_listRenderer.
    m_originalColorList.push_back(isTinted ? material->GetColour("_TintColor") : Engine::Colour(1, 1, 1, 1));
  }
}

void NewEntity::SetColor(Engine::Colour color) {
  SaveColors();
  for (const Engine::Ref<Engine::Renderer>& renderer : m_listRenderer) {
    Engine::Material* material = OwnMaterialOf(renderer);
    if (material && material->HasProperty("_Tint")) material->SetColour("_Tint", color);
  }
}

void NewEntity::RestoreColor() {
  // If nothing was saved, the shorter length is 0 and no material is touched.
  for (size_t index = 0; index < std::min(m_listRenderer.size(), m_originalColorList.size()); ++index) {
    Engine::Material* material = OwnMaterialOf(m_listRenderer[index]);
    if (material && material->HasProperty("_TintColor")) material->SetColour("_TintColor", m_originalColorList[index]);
  }
}

void NewEntity::SetShader(eShaderType type, Engine::Colour color, float time, bool bAutoEnd,
                          Engine::Callback<void()> end) {
  // AddShader overwrites tint and shaders, so both are recorded first. The shader list is filled
  // only by the first effect; a second one started on top would otherwise record the effect's
  // shader as the original.
  SaveColors();
  if (m_originalShaderList.empty()) {
    for (const Engine::Ref<Engine::Renderer>& renderer : m_listRenderer) {
      const Engine::Material* material = OwnMaterialOf(renderer);
      m_originalShaderList.emplace_back(material ? material->GetShader() : nullptr);
    }
  }
  ShaderMgr::Required().AddShader({.entity = shared_from_this(),
                                   .type = type,
                                   .color = color,
                                   .bAutoEnd = bAutoEnd,
                                   .showTime = time,
                                   .showEnd = std::move(end)});
}

void NewEntity::RestoreShader() {
  // The saved list is kept after use, so an entity that comes back from the pool still has its
  // first originals for later effects.
  for (size_t index = 0; index < std::min(m_listRenderer.size(), m_originalShaderList.size()); ++index) {
    if (Engine::Material* material = OwnMaterialOf(m_listRenderer[index]))
      material->SetShader(m_originalShaderList[index]);
  }
}

void NewEntity::RemoveShader() {
  RestoreShader();
  // The original shaders are back by now, even when there is no manager to tell.
  if (ShaderMgr* shaders = ShaderMgr::Instance()) shaders->RemoveShader(m_hid);
}

// ---- The collider ----

Engine::Vector3 NewEntity::GetBoxCenter() const {
  const auto* box = m_object ? m_object->Get<Engine::BoxCollider>() : nullptr;
  return box ? box->Centre() : Engine::Vector3();
}

Engine::Vector3 NewEntity::GetBoxSize() const {
  const auto* box = m_object ? m_object->Get<Engine::BoxCollider>() : nullptr;
  return box ? box->Size() : Engine::Vector3();
}

void NewEntity::RemoveBoxCollider() {
  if (m_object) Engine::Destroy(m_object->Get<Engine::BoxCollider>());
}

}  // namespace MavoGame
