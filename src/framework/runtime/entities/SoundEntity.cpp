/*
 * Plays one sound through an audio source on a node of its own, set up from the entity's
 * description. InstantiateGameObject makes the node and source, then UpdateBaseInfo hands over the
 * clip, writes the settings and starts it. The other methods reach the source through Source(),
 * which gives null without a node, so they can be called before the sound is loaded. Music marked
 * by m_bBgmRemove fades in Update, which at the end has SoundMgr remove the entity.
 */
#include "framework/runtime/entities/SoundEntity.h"

#include "assets/audio/SoundManager.h"
#include "engine/media/AudioSource.h"
#include "framework/runtime/TimeStep.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/resources/ResourceKinds.h"

namespace MavoGame {
namespace {

constexpr float kFlatSoundVolume = 0.6f;  // of music and of the interface
constexpr float kMusicFadeSeconds = 2;

}  // namespace

Engine::AudioSource* SoundEntity::Source() const {
  return m_object ? m_audioSource.Get() : nullptr;
}

void SoundEntity::InstantiateGameObject(Resource& res) {
  // An entity that has its node keeps it; a second one would leave the first behind with its
  // source.
  if (m_object) return;
  m_object = Engine::Node::Make(res.GetResInfo()->strName + ' ' + std::to_string(m_hid));
  m_audioSource = m_object->Add<Engine::AudioSource>();
}

void SoundEntity::UpdateBaseInfo(Resource& res) {
  const auto* sound = dynamic_cast<const SoundResource*>(&res);
  // A resource of another kind clears the clip, and GetSoundLength then gives 0.
  if (Source()) Source()->clip = sound ? sound->GetAudioClip() : nullptr;
  SetBaseInfo();
  Play();
}

// Every setting that depends on the type is written, because a revived sound may have had another type.
void SoundEntity::SetBaseInfo() {
  if (Engine::AudioSource* source = Source()) {
    const SoundType type = GetSoundType();
    const bool isPositional = type == SoundType::eSceneEffect || type == SoundType::eSpeak;
    // Music loops even when its row in the table doesn't ask for it.
    source->loop = m_entityInfo->m_soundLoop || type == SoundType::eBG;
    source->volume = type == SoundType::eUI || type == SoundType::eBG ? kFlatSoundVolume : 1;
    source->spatialBlend = isPositional ? 1 : 0;
    if (isPositional) {
      source->dopplerLevel = 0;
      source->spread = 360;
      source->rolloff = Engine::AudioRolloff::Linear;
      source->minDistance = 0;
      // The volume falls in a straight line from distance 0 to 60, so at 30 about half is left.
      source->maxDistance = 60;
    }
  }
  NewEntity::SetBaseInfo();
}

void SoundEntity::Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) {
  // A sound removed in the middle of its fade may be revived as another one, which would otherwise
  // go on fading and remove itself.
  m_bBgmRemove = false;
  m_curBgmRemoveTime = 0;
  NewEntity::Revive(handleId, std::move(initEnd), std::move(baseInfo));
}

void SoundEntity::SetShow(bool bActive, bool /*bStop*/) {
  if (!Source()) return;
  const bool isSwitchedOn = GetSoundType() == SoundType::eBG ? SoundManager::IsMusicOn() : SoundManager::IsSoundOn();
  // Enabling comes before Play, which skips a disabled source.
  Source()->SetEnabled(bActive && isSwitchedOn);
  Play();
}

void SoundEntity::Update(float fTime, float fDTime) {
  NewEntity::Update(fTime, fDTime);
  if (!m_bBgmRemove) return;
  // One second into the fade the volume is 0.6 * (1 - 1 / 2) = 0.3.
  m_curBgmRemoveTime += UsableStep(fDTime);
  if (m_curBgmRemoveTime < kMusicFadeSeconds)
    return SetVolumn(kFlatSoundVolume * (1 - m_curBgmRemoveTime / kMusicFadeSeconds));
  m_bBgmRemove = false;
  m_curBgmRemoveTime = 0;
  SetVolumn(kFlatSoundVolume);
  // Remove would only mark music for another fade, so the end of the fade calls RemoveLast.
  SoundMgr::Required().RemoveLast(m_hid);
}

void SoundEntity::Destroy(bool /*resCache*/) {
  NewEntity::Destroy(true);
  m_audioSource = nullptr;
}

// The result tells whether there is a source, not whether it plays. A sound that is already
// playing isn't started again, so repeated calls do no harm.
bool SoundEntity::Play() {
  Engine::AudioSource* source = Source();
  if (source && source->IsEnabled() && !source->mute && !source->IsPlaying()) source->Play();
  return source;
}

bool SoundEntity::Stop(bool stop) {
  Engine::AudioSource* source = Source();
  // A disabled source is left as it is, and the answer is still true.
  if (!source || !source->IsEnabled()) return source;
  if (stop) {
    source->Stop();
  } else {
    source->Play();
  }
  return true;
}

bool SoundEntity::IsPlaying() const {
  return Source() && Source()->IsPlaying();
}

bool SoundEntity::IsLoop() const {
  return Source() && Source()->loop;
}

bool SoundEntity::GetMute() const {
  return Source() && Source()->mute;
}

float SoundEntity::GetSoundLength() const {
  return Source() && Source()->clip ? Source()->clip->Length() : 0;
}

float SoundEntity::GetVolumn() const {
  return Source() ? Source()->volume : 0;
}

void SoundEntity::SetLoop(bool bLoop) {
  if (Source()) Source()->loop = bLoop;
}

void SoundEntity::SetVolumn(float fVal) {
  // The description takes the value even while there is no source.
  m_entityInfo->m_soundVolume = fVal;
  if (Source()) Source()->volume = fVal;
}

}  // namespace MavoGame
