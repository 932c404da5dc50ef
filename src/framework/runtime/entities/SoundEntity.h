#pragma once

#include "framework/runtime/entities/NewEntity.h"

namespace Engine {
class AudioSource;
}  // namespace Engine

namespace MavoGame {

// What a sound belongs to: the screens, the music, the scene or a voice.
enum class SoundType { None = 1, eUI, eBG, eSceneEffect, eSpeak, eMax };

// An empty object with an audio source that plays the resource's clip, set up by the description's sound type. Showing
// plays it, unless music or sounds are switched off; hiding silences it. Without a source the getters give false and 0.
class SoundEntity : public NewEntity {
 public:
  using NewEntity::NewEntity;
  void Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) override;
  void Update(float fTime, float fDTime) override;
  void InstantiateGameObject(Resource& res) override;
  void UpdateBaseInfo(Resource& res) override;
  void SetBaseInfo() override;
  void Destroy(bool resCache) override;  // the clip is always kept for its cache time
  void SetShow(bool bActive, bool bStop) override;

  // False without an audio source.
  bool Play();
  using NewEntity::Stop;
  bool Stop(bool stop);  // false starts it again
  bool IsPlaying() const;
  bool IsLoop() const;
  // Whether its audio source is muted. Hiding it and the switches for sounds and music don't count.
  bool GetMute() const;
  // Seconds.
  float GetSoundLength() const;
  // From 0 to 1.
  float GetVolumn() const;
  void SetLoop(bool bLoop);
  // From 0 to 1.
  void SetVolumn(float fVal);
  SoundType GetSoundType() const { return static_cast<SoundType>(m_entityInfo->m_soundType); }

  static void Describe(Engine::TypeInfo<SoundEntity>& type);

  bool m_bBgmRemove = false;  // it fades out, and then has SoundMgr remove it

 private:
  Engine::AudioSource* Source() const;

  float m_curBgmRemoveTime = 0;
  Engine::Ref<Engine::AudioSource> m_audioSource;
};

}  // namespace MavoGame
