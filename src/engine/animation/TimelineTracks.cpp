/*
 * Makes the clips of a timeline act: they show a node, play an animator's state or play a sound.
 * When a run begins, the player asks each clip for a behaviour, gives it a target on entering, and
 * calls it until the clip is left. Several clips can want the same node, layer or source at once,
 * so behaviours look at isCovered and othersGoOn, or ask whether they still have the layer.
 */
#include "engine/animation/TimelineTracks.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/animation/LayerSteering.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/device/ContentMistakes.h"
#include "engine/media/AudioSource.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

class Activation final : public ClipBehaviour {
 public:
  void OnEntered() override { Show(true); }
  void OnLeft() override {
    // After the last clip on the track the node is hidden, but not when Stop ends the run, as the
    // phase is then already Stopped.
    if (!othersGoOn && player && player->IsPlaying()) Show(false);
  }

 private:
  void Show(bool isShown) const {
    if (target) target->SetActive(isShown);
  }
};

class StatePlay final : public ClipBehaviour {
 public:
  explicit StatePlay(const AnimatorClip& clip) : m_state(clip.state), m_layer(clip.layer), m_start(clip.Start()) {}

  void OnEntered() override {
    auto* animator = target ? target->GetBelow<Animator>() : nullptr;
    if (!animator) return;
    const int32_t layer = FindLayer(*animator);
    if (layer < 0) return WarnOfState(*animator);
    m_steering.emplace(*animator, layer);
    PlayState();
  }
  void OnPlayed(double seconds) override {
    if (!m_steering) return;
    // The first call after the layer was lost and won back starts the state anew at the timeline's
    // time. A clip that begins at 2 s and regains its layer at 5 s plays from 3 s.
    const bool wasCovered = std::exchange(m_isCovered, !m_steering->HasLayer());
    if (m_isCovered) return;
    wasCovered ? PlayState() : m_steering->Advance(seconds);
  }
  void OnPaused(bool isPaused) override {
    if (m_steering) m_steering->isPaused = isPaused;
  }
  void OnLeft() override { m_steering.reset(); }
  void OnUncovered() override { OnPlayed(0); }

 private:
  // With m_layer -1 and three layers, 0 to 2 are searched and the first with the state wins; with
  // 1, only layer 1 is. The result is -1 if none has it.
  int32_t FindLayer(const Animator& animator) const {
    const int32_t state = Animator::Hash(m_state), last = m_layer < 0 ? animator.LayerCount() - 1 : m_layer;
    for (int32_t layer = std::max(m_layer, 0); layer <= last; ++layer) {
      if (animator.HasState(layer, state)) return layer;
    }
    return -1;
  }
  // Playback may have jumped into the middle of the clip, or another clip may have had the layer meanwhile.
  void PlayState() { m_steering->PlayFrom(m_state, player->Time() - m_start); }
  void WarnOfState(const Animator& animator) const {
    WarnOfMistake("The timeline \"" + player->GetTimeline()->Path() + "\" plays the state \"" + m_state + "\" at " +
                  ToText(m_start) + " s, which the animator of \"" + animator.GetNode().Name() + "\" doesn't have");
  }

  std::string m_state;
  int32_t m_layer;
  double m_start;
  std::optional<LayerSteering> m_steering;
  bool m_isCovered = false;  // by another clip on the same layer, of whatever track or timeline
};

class SoundPlay final : public ClipBehaviour {
 public:
  explicit SoundPlay(const SoundClip& clip) : m_sound(clip.sound), m_isLooping(clip.isLooping), m_start(clip.Start()) {}

  void OnEntered() override {
    Node& node = target ? *target : player->GetNode();
    m_source = node.Get<AudioSource>();
    if (!m_source) {
      m_source = node.Add<AudioSource>();
      m_source->playOnAwake = false;  // only the timeline starts it
    }
    m_source->clip = m_sound;
    m_source->loop = m_isLooping;
    m_source->Play();
    // Above 0 when a jump or a return from hiding lands within the clip: one that begins at 4 s
    // and is entered at 6.5 s starts its sound at 2.5 s.
    const double late = player->Time() - m_start;
    if (late > 0) m_source->SetTime(static_cast<float>(late));
  }
  void OnPaused(bool isPaused) override {
    if (!IsOurs()) return;
    if (isPaused) {
      m_source->Pause();
      m_wasHidden = !m_source->IsActiveAndEnabled();
    } else if (m_wasHidden) {
      OnEntered();  // a source that is hidden with the player has lost its sound
    } else {
      m_source->GoOn();
    }
  }
  void OnLeft() override {
    // While another clip on the track goes on, the source isn't stopped, because OnUncovered of
    // that clip puts its own sound on it right after.
    if (IsOurs() && !othersGoOn) m_source->Stop();
  }
  void OnUncovered() override { OnEntered(); }

 private:
  // Something else may have taken the source over.
  bool IsOurs() const { return !isCovered && m_source && m_source->clip.IsSame(m_sound); }

  Ref<AudioClip> m_sound;
  bool m_isLooping;
  double m_start;
  bool m_wasHidden = false;
  Ref<AudioSource> m_source;
};

}  // namespace

void ActivationTrack::OnStarted(Node* target, double time) const {
  if (!target) return;
  // Sets the node before the first clip is entered. A clip of 2 to 5 s counts at 2 s but not at 5
  // s, and with no clip at the time the node is hidden.
  target->SetActive(std::ranges::any_of(
      Clips(), [time](const TimelineClip* clip) { return clip && clip->Start() <= time && time < clip->End(); }));
}
std::unique_ptr<ClipBehaviour> ActivationClip::MakeBehaviour() const {
  return std::make_unique<Activation>();
}
std::unique_ptr<ClipBehaviour> AnimatorClip::MakeBehaviour() const {
  return std::make_unique<StatePlay>(*this);
}
std::unique_ptr<ClipBehaviour> SoundClip::MakeBehaviour() const {
  return std::make_unique<SoundPlay>(*this);
}

}  // namespace Engine
