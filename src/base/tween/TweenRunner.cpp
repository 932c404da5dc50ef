#include "base/tween/TweenRunner.h"

#include "base/tween/Families.h"
#include "engine/device/Clock.h"
#include "engine/values/Error.h"

namespace TweenActions {

template <class Family>
void Tween<Family>::Run(Engine::Node* go, MotionPtr<Family> action, std::string_view tag) {
  if (!go || !action) return;
  Tween* tween = go->GetOrAdd<Tween>();
  tween->Forget();
  tween->SetEnabled(true);
  tween->m_tag = tag;
  tween->m_currentAction = action;
  try {
    action->Start(go);
  } catch (const Engine::Error&) {
    // A motion that could not start would fail again in every frame.
    Stop(go);
    throw;
  }
}

template <class Family>
void Tween<Family>::Stop(Engine::Node* go) {
  Tween* tween = go ? go->template Get<Tween>() : nullptr;
  if (!tween) return;
  tween->Forget();
  tween->SetEnabled(false);
}

template <class Family>
bool Tween<Family>::IsRunning(Engine::Node* go, std::string_view tag) {
  const Tween* tween = go ? go->template Get<Tween>() : nullptr;
  return tween && tween->m_tag == tag && tween->IsEnabled() && tween->m_currentAction;
}

template <class Family>
void Tween<Family>::OnFrame() {
  // A callback may stop the motion or run another one, so it is held here and the field read again.
  if (const MotionPtr<Family> running = m_currentAction) running->Update(Engine::Clock::Delta());
  if (!m_currentAction || !m_currentAction->IsDone()) return;
  Forget();
  SetEnabled(false);
}

template <class Family>
void Tween<Family>::Forget() {
  if (const MotionPtr<Family> action = std::exchange(m_currentAction, nullptr)) action->Stop();
}

FOR_BOTH_FAMILIES(Tween);

}  // namespace TweenActions
