/*
 * Dresses a creature by loading each piece and the weapon as an entity of its own and hanging it
 * into the body's nodes. Since the body may load before or after them, AttachPiece and
 * AttachWeapon are called from both sides, by the piece's loaded callback and by OnEntityLoaded,
 * and do nothing until both are there. m_partsInfo records the resource ids that were asked for,
 * while PartHandleIdDict and WeaponHandleId hold the entities made for them.
 */
#include "fightgame/view/views/CViewPartsCreature.h"

#include <utility>

#include "cardbattle/view/effects/EffectComponents.h"
#include "engine/device/ContentMistakes.h"
#include "engine/render/MeshRenderer.h"
#include "engine/values/Format.h"
#include "framework/runtime/entities/BoneEntity.h"

namespace MavoGame {
namespace {

// Create and the constructor of MtPartsCreatureInfo walk this list. A part that is missing here
// would start without an entry, and Create would not put it on.
constexpr ViewPart kViewParts[] = {ViewPart::BackPark, ViewPart::Feet, ViewPart::Hair, ViewPart::Legs, ViewPart::Torso};

int32_t CreateWornEntity(int32_t resId, EntityCallback loaded) {
  const auto description = std::make_shared<EntityBaseInfo>();
  description->m_resID = resId;
  description->m_ilayer = eEL_Effect;
  return EntityMgr::Required().CreateEntity(eEntityType::eNone, description, std::move(loaded));
}

}  // namespace

MtPartsCreatureInfo::MtPartsCreatureInfo() {
  for (const ViewPart part : kViewParts) PartsResIdDict.Add(part, 0);
}

void CViewPartsCreature::Create(std::shared_ptr<MtPartsCreatureInfo> mtInfo, Engine::Callback<void()> onEntityLoad) {
  if (IsDestroyed()) return;
  // What was put on before this call stays, in place of what the description names.
  const std::shared_ptr<MtPartsCreatureInfo> earlier = std::exchange(m_partsInfo, mtInfo);
  // SetWeapon takes a recorded id as already put on. An id that only the description names is
  // therefore cleared, or a later SetWeapon with the same id would load nothing.
  mtInfo->WeaponResId = WeaponHandleId != 0 ? earlier->WeaponResId : 0;
  for (const ViewPart part : kViewParts) {
    const int32_t worn = earlier->PartsResIdDict[part];
    int32_t& named = mtInfo->PartsResIdDict[part];
    // An id from an earlier SetPart wins, and its piece was already requested then. With hair 7
    // set before and 9 in the description, the record becomes 7 and nothing is loaded here.
    if (worn != 0) {
      named = worn;
    } else if (named != 0) {
      PutOn(named, part);
    }
  }
  CViewCreature::Create(std::move(mtInfo), std::move(onEntityLoad));
}

void CViewPartsCreature::OnEntityLoaded() {
  // Pieces that loaded before the body are attached now; those still loading follow through their
  // own callbacks. The weapon type and the visibility of the model's weapon are applied again,
  // because they may have been set when there was no body.
  for (const auto& [part, handle] : PartHandleIdDict) AttachPiece(part);
  AttachWeapon();
  if (m_weaponType) SetInt("weapon", *m_weaponType);
  CViewCreature::OnEntityLoaded();
  SetMainWeaponVisible(MainWeaponVisible);
}

// The pieces go first: they hang below the body, which may be destroyed and not pooled.
void CViewPartsCreature::OnDestroy() {
  CViewCreature::OnDestroy();
  RemoveAllParts();
  RemoveWeapon();
  for (Engine::Node* node : std::exchange(m_hiddenBaseParts, {})) {
    if (node) node->SetActive(true);
  }
  if (!MainWeaponVisible) SetMainWeaponVisible(true);
}

void CViewPartsCreature::PlayMove(MoveEnum /*moveEnum*/, bool /*isInCombat*/, bool /*isSprint*/, bool plyaAni) {
  // The kind of move, combat and sprint make no difference here. Without plyaAni the state and the
  // sound still change, only the animation doesn't.
  m_state = kMoving;
  PlayMoveSound();
  if (plyaAni) SetBool("move", true);
}

void CViewPartsCreature::PlayMoveStop(bool /*isInCombat*/) {
  SetBool("move", false);
  PlayIdle();
}

Engine::Node* CViewPartsCreature::FindBone(std::string_view name) const {
  // Null while there is no body or when it is no BoneEntity. The attaching methods take that as
  // not ready and return.
  auto* body = dynamic_cast<BoneEntity*>(FindEnt(0));
  return body ? body->GetBone(name) : nullptr;
}

// ---- Pieces ----

void CViewPartsCreature::SetPart(int32_t resId, ViewPart part) {
  if (IsDestroyed() || std::exchange(m_partsInfo->PartsResIdDict[part], resId) == resId) return;
  PutOn(resId, part);
}

void CViewPartsCreature::PutOn(int32_t resId, ViewPart part) {
  RemovePart(part);
  // The callback knows the part and not the handle. AttachPiece looks up the current handle, so a
  // replaced piece that loads late is not attached.
  const auto attach = WhileAlive(this, [part](CViewPartsCreature& view, auto) { view.AttachPiece(part); });
  PartHandleIdDict.Set(part, CreateWornEntity(resId, attach));
}

void CViewPartsCreature::AttachPiece(ViewPart part) {
  const int32_t* handle = PartHandleIdDict.Find(part);
  const std::shared_ptr<NewEntity> piece = handle ? EntityMgr::Required().GetEnity(*handle) : nullptr;
  Engine::Node* base = GetBasePart(part);
  // The piece becomes a sibling of the base part. An equal parent means that it is already
  // attached, so a second call changes nothing.
  if (!piece || !piece->m_object || !base || piece->m_object->Parent() == base->Parent()) return;
  piece->SetParent(base->Parent(), true);
  auto* skin = piece->m_object->GetBelow<Engine::SkinnedMeshRenderer>(true);
  if (!skin) {
    return Engine::ReportMistake(Engine::Format("The piece {0} (resource {1}) has no skinned mesh renderer.",
                                                piece->m_object->Name(), piece->GetEntityBaseInfo()->m_resID));
  }
  // A skinned mesh refers to its bones by their index in this array. Sharing the array makes the
  // piece follow the body's animation, provided that its mesh was bound to the same bones in the
  // same order.
  if (const auto* baseSkin = base->Get<Engine::SkinnedMeshRenderer>()) {
    skin->rootBone = baseSkin->rootBone;
    skin->bones = baseSkin->bones;
  }
  // Hidden only now, so the body keeps its own part while the piece loads, and also when the piece
  // has no skinned mesh.
  ShowBasePart(*base, false);
}

void CViewPartsCreature::ShowBasePart(Engine::Node& node, bool isShown) {
  // Taking the node out first keeps it in the list at most once, however often it is hidden.
  std::erase_if(m_hiddenBaseParts, [&](const Engine::Node* hidden) { return hidden == &node; });
  if (!isShown) m_hiddenBaseParts.emplace_back(&node);
  node.SetActive(isShown);
}

void CViewPartsCreature::RemovePart(ViewPart part) {
  if (const int32_t* handle = PartHandleIdDict.Find(part)) EntityMgr::Required().RemoveEntity(*handle);
  PartHandleIdDict.Remove(part);
}

void CViewPartsCreature::ResetPart(ViewPart part) {
  if (IsDestroyed()) return;
  // With the record at 0, a later SetPart with the id worn before loads the piece again.
  m_partsInfo->PartsResIdDict[part] = 0;
  RemovePart(part);
  if (Engine::Node* base = GetBasePart(part)) ShowBasePart(*base, part != ViewPart::BackPark);
}

void CViewPartsCreature::RemoveAllParts() {
  for (const auto& [part, handle] : std::exchange(PartHandleIdDict, {})) EntityMgr::Required().RemoveEntity(handle);
}

// ---- The weapon ----

void CViewPartsCreature::SetWeapon(int32_t resId, int32_t weaponType, EntityCallback initEnd) {
  if (IsDestroyed()) return;
  // Done before the ids are compared, so the same weapon, or none with id 0, can still change the
  // type.
  m_weaponType = weaponType;
  SetInt("weapon", weaponType);
  if (std::exchange(m_partsInfo->WeaponResId, resId) == resId) return;
  RemoveWeapon();
  if (resId == 0) return;
  m_weaponBone = SWeaponPoint::GetWeaponPoint(weaponType);
  WeaponHandleId =
      CreateWornEntity(resId, WhileAlive(this, [initEnd](CViewPartsCreature& view, std::shared_ptr<NewEntity> weapon) {
                         // Attached first, so that initEnd finds the weapon in the hand if the
                         // body has loaded.
                         view.AttachWeapon();
                         initEnd(std::move(weapon));
                       }));
}

void CViewPartsCreature::AttachWeapon() {
  NewEntity* weapon = WeaponHandleId != 0 ? EntityMgr::Required().Find(WeaponHandleId) : nullptr;
  Engine::Node* bone = FindBone(m_weaponBone);
  if (!weapon || !weapon->m_object || !bone || weapon->m_object->Parent() == bone) return;
  weapon->SetParent(bone, true);
  weapon->SetDirection(bone->Euler());
}

void CViewPartsCreature::RemoveWeapon() {
  if (const int32_t handle = std::exchange(WeaponHandleId, 0)) EntityMgr::Required().RemoveEntity(handle);
}

void CViewPartsCreature::SetMainWeaponVisible(bool visible) {
  // Kept even without a body; OnEntityLoaded applies it later.
  MainWeaponVisible = visible;
  const auto* points = GetObject() ? GetObject()->Get<ModelPointInfo>() : nullptr;
  if (points && points->MainWeapon) points->MainWeapon->SetActive(visible);
}

}  // namespace MavoGame
