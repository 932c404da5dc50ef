/*
 * Ties together a tap gesture, the area where gestures may begin and the handler through which the
 * engine's joystick reports. ActiveJoystick sets these up and DisActiveJoystick undoes them.
 * Hiding includes the undoing but showing does not bind again, so ActiveJoystick has to follow.
 * The alpha methods read the joystick's pictures afresh at each call.
 */
#include "fightgame/client/entry/JoystickComponent.h"

#include <array>

#include "base/runtime/FightDebuger.h"
#include "engine/canvas/Graphic.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"

namespace MavoGame {
namespace {

// A picture of the joystick, with the colour that it had when this was made.
class StickPicture {
 public:
  // Without a node or a graphic, the picture reports alpha 1 and Show does nothing.
  explicit StickPicture(const Engine::Node* node) : m_graphic(node ? node->Get<Engine::Graphic>() : nullptr) {
    if (m_graphic) m_colour = m_graphic->GetColour();
  }
  float Alpha() const { return m_colour.a; }
  void Show(float alpha) const {
    if (m_graphic) m_graphic->SetColour({m_colour.r, m_colour.g, m_colour.b, alpha});
  }

 private:
  Engine::Ref<Engine::Graphic> m_graphic;
  Engine::Colour m_colour{1, 1, 1, 1};
};

std::array<StickPicture, 2> PicturesOf(const Engine::Joystick& joystick) {
  return {StickPicture(joystick.background), StickPicture(joystick.knob)};
}

}  // namespace

void JoystickComponent::Init() {
  Engine::Log::Error("Init");
}

void JoystickComponent::ShowJoystick() {
  GetNode().SetActive(true);
}

void JoystickComponent::HideJoystick() {
  GetNode().SetActive(false);
  DisActiveJoystick();
}

void JoystickComponent::ActiveJoystick() {
  // Takes out the gesture of an earlier call, so that repeated calls do not pile up.
  Engine::Gestures::Remove(tapGesture);
  tapGesture = std::make_shared<Engine::TapGesture>();
  tapGesture->runsWithOthers = true;
  Engine::Gestures::Add(tapGesture);
  if (Mask1 && JoystickScript) JoystickScript->Pan()->area = tapGesture->area = Mask1;
  BindJoystickExecuted();
}

void JoystickComponent::DisActiveJoystick() {
  if (Engine::Gestures::IsRunning()) {
    Engine::Gestures::Remove(tapGesture);
    if (Mask1 && JoystickScript) JoystickScript->Pan()->area = nullptr;
  }
  // Done even when the gestures no longer run, so the joystick does not keep a handler that points
  // to this component.
  UnBindJoystickExecuted();
}

void JoystickComponent::BindJoystickExecuted() {
  if (!JoystickExecuted) return Engine::Log::Error("JoystickExecuted 未设置");
  // The handler looks up JoystickExecuted at each call, so another function set later takes effect
  // without binding again. JoystickScript must be set here.
  JoystickScript->executed = {this, [this](Engine::Joystick*, Engine::Vector2 amount) { JoystickExecuted(amount); }};
}

void JoystickComponent::UnBindJoystickExecuted() {
  if (JoystickScript) JoystickScript->executed = nullptr;
}

void JoystickComponent::SetJoystickAlpha(float alpha) {
  // The value replaces each picture's own alpha and does not scale it: 0.5 makes a picture of
  // alpha 0.8 show at 0.5.
  for (const StickPicture& picture : PicturesOf(*JoystickScript)) picture.Show(alpha);
}

void JoystickComponent::FadeJoystick(float endAlpha, float dur) {
  if (dur <= 0) return Debuger::LogError("", "Fade time <=0 ??");
  const std::array<StickPicture, 2> pictures = PicturesOf(*JoystickScript);
  // One count drives both pictures and starts at the background's alpha: with 0.8 there and an end
  // of 0, the knob runs from 0.8 to 0 too. The pictures are copied into the function, since it
  // outlives this call.
  Engine::Tweens::Count(pictures[0].Alpha(), endAlpha, dur, [pictures](float alpha) {
    for (const StickPicture& picture : pictures) picture.Show(alpha);
  });
}

void JoystickComponent::AtDestruction() {
  Engine::Gestures::Remove(tapGesture);
  Component::AtDestruction();
}

}  // namespace MavoGame
