#pragma once

#include <array>
#include <vector>

#include "engine/values/Conversion.h"
#include "fightgame/view/views/CViewBase.h"

namespace MavoGame {

// The ground markers of a card battle's line-up: five slots on each side, numbered from 1. A quality marker can stand
// in for a slot's plain one. ShowPosQuality and HidePosQuality throw RangeError for a slot number outside 1 to 5.
class CViewCardBattleField : public CViewBase {
 public:
  static constexpr int32_t POS_COUNT = 5;
  using Positions = std::vector<Engine::Vector3>;

  // Makes the markers, or shows and moves those that exist. Throws ArgumentError for fewer than five positions.
  void ShowPosition(const Positions& selfPosList, const Positions& enemyPosList);
  void HideAllPosition();
  void ShowPosQuality(bool self, int32_t pos, int32_t quality);
  void HidePosQuality(bool self, int32_t pos);
  void SetPositionInfo(NewEntity& entity, int32_t index, bool isSelf) const;

  NewEntity* FindOwnMarker(int32_t slot) const;  // null without one
  static size_t IndexOfSlot(int32_t slot);

  static void Describe(Engine::TypeInfo<CViewCardBattleField>& type);

 private:
  using Markers = std::array<int32_t, POS_COUNT>;  // entity handles

  void OnDestroy() override;
  void HandlePosistionList(const Positions& posList, Markers& entityArray, bool isSelf);
  int32_t CreateMarker(int32_t quality, Engine::Vector3 position, int32_t slot, bool isSelf);
  template <Markers CViewCardBattleField::*Field>
  Engine::Array<int32_t> HandlesOf() const {
    return {(this->*Field).begin(), (this->*Field).end()};
  }
  Markers& SlotMarkers(bool self) { return self ? SelfPosEntityArray : EnemyPosEntityArray; }
  Markers& QualityMarkers(bool self) { return self ? SelfQualityPosEntityArray : EnemyQualityPosEntityArray; }

  Markers SelfPosEntityArray{}, EnemyPosEntityArray{};
  Markers SelfQualityPosEntityArray{}, EnemyQualityPosEntityArray{};
};

}  // namespace MavoGame
