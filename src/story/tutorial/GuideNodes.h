#pragma once

#include <cstdint>
#include <string>

#include "story/graph/Countdown.h"
#include "story/tutorial/BuildingNodes.h"

// The tutorial's steps that change no building.

// Shows a pop-up that points at a building. Either answer ends the step.
class SLG_WeakGuideNode : public Story::TutorialStep {
 public:
  int32_t TargetId = 0;
  Engine::Ref<Engine::Template> GuidePrefab;

  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override { m_popUp = nullptr; }

  static void Describe(Engine::TypeInfo<SLG_WeakGuideNode>& type);

 protected:
  // The building's name; an empty one takes the first with that id. Only SLG_GuideNode stores this and the sound.
  std::string ObjectName;
  Engine::Ref<Engine::AudioClip> Clip;
  bool m_showsWithoutBuilding = false;

 private:
  Engine::Node* Shown() const override { return m_popUp; }
  void OnClickGuide();

  Engine::Ref<Engine::Node> m_popUp;
};

// Like SLG_WeakGuideNode, but it picks among the buildings of one id by name, and plays a sound at its end. Without the
// building its pop-up points at nothing, and can still be answered.
class SLG_GuideNode final : public SLG_WeakGuideNode {
 public:
  SLG_GuideNode() { m_showsWithoutBuilding = true; }

  static void Describe(Engine::TypeInfo<SLG_GuideNode>& type);
};

// Shows an SLG_ForceGuide until its button is tapped.
class SLG_ForceGuideNode final : public Story::TutorialStep {
 public:
  Engine::Ref<Engine::Template> GuidePrefab;

  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override { instantObject = nullptr; }

  static void Describe(Engine::TypeInfo<SLG_ForceGuideNode>& type);

 private:
  Engine::Node* Shown() const override { return instantObject; }
  void OnClickGuide();

  Engine::Ref<Engine::Node> instantObject;
};

// Shows a screen for some time, at the scene's top: it brings its own canvas.
class SLG_LoadUINode final : public Story::TutorialStep {
 public:
  int32_t TargetId = 0;  // only stored
  Engine::Ref<Engine::Template> UIPrefab;
  float Duration = 0;

  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override { m_countdown.Stop(); }

  static void Describe(Engine::TypeInfo<SLG_LoadUINode>& type);

 private:
  void OnAbandoned() override;

  Engine::Ref<Engine::Node> instantObject;
  Story::Countdown<float> m_countdown;
};

// Only waits for events, and sends others.
class SLG_EventNode final : public Story::TutorialStep {
 public:
  void OnEnterConditionMet() override { OnFinish(); }

  static void Describe(Engine::TypeInfo<SLG_EventNode>& type);
};
