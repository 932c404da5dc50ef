#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/entities/SoundEntity.h"

namespace MavoGame {

struct SoundCsvData;

// Plays the rows of the sound table as sound entities, and knows them by their handles. Sounds of the interface and
// voices that don't loop are removed when they have ended; all others stay until somebody removes them.
class SoundMgr : public ServerSingleton<SoundMgr> {
 public:
  // The entity's handle, or 0 when there is nothing to play.
  int32_t PlaySound(int32_t soundCsvId, EntityCallback initEnd = nullptr) {
    return PlaySound(soundCsvId, {}, std::move(initEnd));
  }
  int32_t PlaySound(int32_t soundCsvId, Engine::Vector3 position, EntityCallback initEnd);
  int32_t Play(int32_t resId, Engine::Vector3 position, const SoundCsvData& data, EntityCallback initEnd);

  void SetVolumn(SoundType type, float fVal);
  void Remove(int32_t hid);      // music first fades out for two seconds
  void RemoveLast(int32_t hid);  // at once

  void Update(float fTime, float fDTime) override;
  void Destroy() override;

  static void Describe(Engine::TypeInfo<SoundMgr>& type);

 private:
  std::vector<int32_t> m_dicSoundEntity;
};

}  // namespace MavoGame
