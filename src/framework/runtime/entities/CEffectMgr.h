#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/entities/CEffect.h"

namespace MavoGame {

// Plays the rows of the effect table: at a position, on a bone of a unit, or following one. An effect is known by the
// handle of its entity, and is removed in the update after its life time has run out. Creation gives 0 when there is
// nothing to show; `loaded` gets the entity when it is ready.
class CEffectMgr : public ServerSingleton<CEffectMgr> {
 public:
  // A liveTime of 0 or less is the row's; mVol is the scale.
  int32_t Create(int32_t effectId, Engine::Vector3 pos, Engine::Vector3 rota, float liveTime, float mVol,
                 EntityCallback loaded = nullptr);
  // Shows an effect at a place of the scene, for as long as its row says. Returns its handle; 0 when there is nothing
  // to show.
  int32_t Create(int32_t effectId, Engine::Vector3 pos, Engine::Vector3 rota, EntityCallback loaded = nullptr,
                 float scale = 1);
  // Only battle entities have bones for this. Without the bone the effect stays where the entity is now.
  int32_t Create(int32_t effectId, NewEntity& newEnt, std::string_view bingPoint, EntityCallback loaded = nullptr,
                 float scale = 1);
  // 0 unless newEnt is a bone entity.
  int32_t CreateByCreaturePos(int32_t effectId, std::shared_ptr<NewEntity> newEnt, int32_t followType,
                              EntityCallback loaded = nullptr);

  // Ends an effect.
  void Destroy(int32_t hid);
  // The effect of a handle; nil when it has ended.
  std::shared_ptr<CEffect> GetEffect(int32_t handleId) const;

  void Update(float fTime, float fDTime) override;
  void Destroy() override;            // forgets the effects, and leaves their entities
  std::string GetEffectInfo() const;  // for the developer panel

  static void Describe(Engine::TypeInfo<CEffectMgr>& type);

  // An entry counts only while the unit has the handle that the effect was bound to.
  Engine::Dictionary<std::shared_ptr<CEffect>, std::shared_ptr<NewEntity>> m_followPos;

 private:
  int32_t Record(const std::shared_ptr<CEffect>& effect);
  void MoveFollowers();

  Engine::Dictionary<int32_t, std::shared_ptr<CEffect>> m_mapEffect;
};

}  // namespace MavoGame
