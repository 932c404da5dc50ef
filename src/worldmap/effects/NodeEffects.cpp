/*
 * AttachPrefab makes its copy in the first frame that finds none, then runs one timer that shows,
 * hides and places it; Follow only takes over a position. The timer rests once it is past
 * delaytime + lifetime + 1, until the key sets it to 0. With a delay of 2 and a lifetime of 3, the
 * copy appears at 2, vanishes at 5, and the key counts from just after 6.
 */
#include "worldmap/effects/NodeEffects.h"

#include <algorithm>

#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"

void AttachPrefab::OnCreated() {
  delaytime = std::max(delaytime, 0.0f);
  lifetime = std::max(lifetime, 0.0f);
  OnFrame();
}

void AttachPrefab::OnEnabled() {
  // Without a delay the copy isn't hidden first, as Advance would show it again in the next frame.
  if (m_instance && delaytime > 0) m_instance->SetActive(false);
  m_timer = 0;
}

void AttachPrefab::OnFrame() {
  if (!prefab) return Engine::ReportMistake("prefab is null");
  if (!m_instance) MakeInstance();
  // With a lifetime of 0 the timer rests, too, but the copy stays shown.
  if (m_timer <= delaytime + lifetime + 1) {
    Advance();
  } else if (Engine::Input::WentDown(isStartKey)) {
    m_timer = 0;
    m_instance->SetActive(false);
  }
}

void AttachPrefab::MakeInstance() {
  m_instance = Engine::Instantiate(*prefab, &GetNode());
  m_instance->SetPosition(GetNode().Position());
  m_instance->SetRotation({});
  m_instance->SetActive(false);
}

void AttachPrefab::Advance() {
  m_timer += Engine::Clock::Delta();
  // In one step: an effect whose life is over must not be shown and hidden again in each frame, restarting its sounds.
  if (lifetime != 0 && m_timer >= delaytime + lifetime) {
    m_instance->SetActive(false);
  } else if (m_timer >= delaytime) {
    m_instance->SetActive(true);
  }
  m_instance->SetPosition(GetNode().Position());
  m_instance->SetRotation(GetNode().Rotation());
}

void Follow::OnFrame() {
  if (Target) GetNode().SetPosition(Target->Position());
}
