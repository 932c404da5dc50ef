/*
 * Turns rows of the sound table into sound entities and keeps their handles in one list. The
 * entities themselves belong to EntityMgr, so each use looks its handle up again and copes with
 * one that no longer leads to a sound. Update drops such handles together with ended one-shots.
 * Music passes through here twice on its way out: Remove starts the fade, and the faded entity
 * calls RemoveLast.
 */
#include "framework/runtime/entities/SoundMgr.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "framework/config/csv/CsvMgr.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/entities/EntityMgr.h"

namespace MavoGame {
namespace {

SoundEntity* FindSoundEntity(int32_t handle) {
  return dynamic_cast<SoundEntity*>(EntityMgr::Required().Find(handle));
}

// A sound that is still loading isn't playing either; IsInited keeps it from being taken for an
// ended one.
bool IsEndedOneShot(const SoundEntity& sound) {
  const SoundType type = sound.GetSoundType();
  return (type == SoundType::eUI || type == SoundType::eSpeak) && sound.IsInited() && !sound.IsLoop() &&
         !sound.IsPlaying();
}

}  // namespace

int32_t SoundMgr::PlaySound(int32_t soundCsvId, Engine::Vector3 position, EntityCallback initEnd) {
  // 0 means no sound and is passed over silently, while an unknown id is logged.
  if (soundCsvId == 0) return 0;
  const std::shared_ptr<CsvSoundCfg> table = CsvMgr::Instance()->GetCsv<CsvSoundCfg>(eAC_CsvSoundCfg);
  if (!table) return 0;
  if (const std::shared_ptr<SoundCsvData> row = table->GetData(soundCsvId))
    return Play(row->ResourceID, position, *row, std::move(initEnd));
  Engine::Log::Write(Engine::LogType::Log, "音效表无此音乐：" + std::to_string(soundCsvId), Engine::kContentMistake);
  return 0;
}

int32_t SoundMgr::Play(int32_t resId, Engine::Vector3 position, const SoundCsvData& data, EntityCallback initEnd) {
  if (resId == 0) return 0;
  auto info = std::make_shared<EntityBaseInfo>();
  info->m_resID = resId;
  info->m_vPos = position;
  info->m_ilayer = eEL_Sound;
  // SoundEntity reads its type and loop from this description, so they must be there before the
  // entity is created.
  info->m_soundType = data.type;
  info->m_soundLoop = data.Loop;
  const int32_t handle =
      EntityMgr::Required().CreateEntity(eEntityType::eSoundEntity, std::move(info), std::move(initEnd));
  m_dicSoundEntity.push_back(handle);
  return handle;
}

void SoundMgr::SetVolumn(SoundType type, float fVal) {
  for (const int32_t handle : m_dicSoundEntity) {
    if (SoundEntity* sound = FindSoundEntity(handle); sound && sound->GetSoundType() == type) sound->SetVolumn(fVal);
  }
}

void SoundMgr::Remove(int32_t hid) {
  // Handles that didn't come from here are ignored; RemoveLast makes no such check.
  if (std::ranges::find(m_dicSoundEntity, hid) == m_dicSoundEntity.end()) return;
  if (SoundEntity* sound = FindSoundEntity(hid); sound && sound->GetSoundType() == SoundType::eBG) {
    // The handle stays in the list during the fade, so Destroy still reaches the entity.
    sound->m_bBgmRemove = true;
  } else {
    RemoveLast(hid);
  }
}

void SoundMgr::RemoveLast(int32_t hid) {
  std::erase(m_dicSoundEntity, hid);
  EntityMgr::Required().RemoveEntity(hid);
}

void SoundMgr::Update(float /*fTime*/, float /*fDTime*/) {
  for (size_t index = 0; index < m_dicSoundEntity.size();) {
    const SoundEntity* sound = FindSoundEntity(m_dicSoundEntity[index]);
    if (!sound || IsEndedOneShot(*sound)) {
      RemoveLast(m_dicSoundEntity[index]);
    } else {
      // RemoveLast moves the next handle into the freed place, so the index advances only past
      // handles that stay.
      ++index;
    }
  }
}

void SoundMgr::Destroy() {
  // The list is emptied before the first removal, so the loop runs over a copy that nothing else
  // can change.
  for (const int32_t handle : std::exchange(m_dicSoundEntity, {})) EntityMgr::Required().RemoveEntity(handle);
}

}  // namespace MavoGame
