/*
 * Starts the tweens of a target together and counts down as they end. Play hooks CountFinished to
 * the tweens that run once and adds a wait of zero length as one more to count, so the event also
 * comes when there is no such tween.
 */
#include "engine/kit/KitPlayTween.h"

#include "engine/kit/KitTween.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"

namespace Engine {

Node& KitPlayTween::Target() const {
  return m_target ? *m_target : GetNode();
}

void KitPlayTween::Play(bool forward) {
  std::vector<KitTween*> tweens;
  if (m_includesBelow) {
    Target().GetAllBelow(tweens);
  } else {
    Target().GetAll(tweens);
  }
  const std::vector<Ref<KitTween>> found(tweens.begin(), tweens.end());
  // The count is one too high until all have started, so that it cannot reach 0 early.
  m_running = 1;
  for (const Ref<KitTween>& tween : found) {
    if (!tween) continue;
    // Removed first, so that a tween played again isn't counted twice.
    tween->Finished().Remove(this, &KitPlayTween::CountFinished);
    if (tween->Style() == KitTweenStyle::Once) {
      tween->Finished().Add(this, &KitPlayTween::CountFinished);
      ++m_running;
    }
    tween->Play(forward);
  }
  // The wait of an earlier Play would otherwise count down the new one.
  Tweens::Kill(this);
  Tweens::Wait(0)->SetUnscaled()->SetTarget(this)->OnComplete({this, &KitPlayTween::CountFinished});
}

void KitPlayTween::CountFinished() {
  if (m_running > 0 && --m_running == 0) m_finished();
}

}  // namespace Engine
