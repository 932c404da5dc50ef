#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "fightgame/view/views/BindPoints.h"
#include "fightgame/view/views/CViewCreature.h"

namespace MavoGame {

// What a creature of exchangeable parts wears. Create puts on the parts that it names. The weapon is put on by
// SetWeapon, which also says how it is held.
struct MtPartsCreatureInfo : MtCreatureInfo {
  MtPartsCreatureInfo();

  // What Create puts on, then the last one given to SetPart; 0 is nothing.
  Engine::Dictionary<ViewPart, int32_t> PartsResIdDict;
  int32_t WeaponResId = 0;  // the last one given to SetWeapon

  static void Describe(Engine::TypeInfo<MtPartsCreatureInfo>& type);
};

// A creature that is dressed from pieces. Each piece is an entity whose skinned mesh takes over the skeleton of the
// base body's part that it replaces; the weapon sits on a hand's bone. Either is attached once it and the body have
// loaded, in whichever order.
//
// Removing a piece or the weapon keeps its recorded resource id, so setting the same one again does nothing.
class CViewPartsCreature : public CViewCreature {
 public:
  void Create(std::shared_ptr<MtPartsCreatureInfo> mtInfo, Engine::Callback<void()> onEntityLoad = nullptr);
  void OnEntityLoaded() override;
  void PlayMove(MoveEnum moveEnum, bool isInCombat, bool isSprint, bool plyaAni) override;
  void PlayMoveStop(bool isInCombat) override;

  // Shows another model for a part of the body, such as the hair, by its id in the resource list.
  void SetPart(int32_t resId, ViewPart part);
  // Takes away the piece that was put on for a part. The body's own comes back with ResetPart.
  void RemovePart(ViewPart part);
  void ResetPart(ViewPart part);  // back to the base body's own, which has no backpack
  // Takes away all pieces that were put on.
  void RemoveAllParts();
  // The body's own node for that part, which SetPart hides; nil when there is none.
  Engine::Node* GetBasePart(ViewPart part) const { return FindBone(SPartPoint::GetPartPoint(part)); }

  // Puts a weapon into the hand, by its id in the resource list.
  void SetWeapon(int32_t resId, int32_t weaponType, EntityCallback initEnd = nullptr);
  // Takes the weapon away.
  void RemoveWeapon();
  void SetMainWeaponVisible(bool visible);  // the one that is part of the body's model

  static void Describe(Engine::TypeInfo<CViewPartsCreature>& type);

  Engine::Dictionary<ViewPart, int32_t> PartHandleIdDict;
  int32_t WeaponHandleId = 0;
  bool MainWeaponVisible = true;

 private:
  void OnDestroy() override;
  Engine::Node* FindBone(std::string_view name) const;
  void PutOn(int32_t resId, ViewPart part);
  void AttachPiece(ViewPart part);
  void AttachWeapon();
  void ShowBasePart(Engine::Node& node, bool isShown);

  std::shared_ptr<MtPartsCreatureInfo> m_partsInfo = std::make_shared<MtPartsCreatureInfo>();
  std::optional<int32_t> m_weaponType;  // the last one set
  std::string_view m_weaponBone;
  std::vector<Engine::Ref<Engine::Node>> m_hiddenBaseParts;  // shown again before the body goes to the pool
};

}  // namespace MavoGame
