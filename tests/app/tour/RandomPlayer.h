#pragma once

#include <cstdint>
#include <random>

#include "app/tour/Finger.h"

class SampleGame;

// Taps and drags without a plan, and now and then reloads the game, pauses it or cuts its connection. Scripts add what
// the sample lacks (content/lua/tour/Stagehand.lua beside this file): music, shakes, lists with effects, cutscenes,
// guides and failing callbacks. The seed decides what it
// does; when the server's answers and the workers' results arrive is up to the machine, so two runs may still part
// ways.
class RandomPlayer {
 public:
  RandomPlayer(SampleGame& game, Finger& finger, uint32_t seed) : m_game(game), m_finger(finger), m_random(seed) {}

  bool raisesErrors = false;  // in callbacks of the scripts

  void Play(double seconds);
  // Goes home from a scene that has just been opened, at some moment of its story and of what the scripts add.
  void LeaveInTheMiddle();
  // Takes the back button, or the error dialog's, until the home window is shown. Throws when that doesn't help. After
  // errors a reload comes first, since the scripts may be in any state.
  void GoHome();

 private:
  // The standard's distributions differ between libraries, so these are computed here.
  int Below(int limit) { return static_cast<int>(m_random() % static_cast<uint32_t>(limit)); }
  Engine::Vector2 AnyPoint();
  Engine::Vector2 AnyTarget();

  void Tap();
  void Drag();
  void Hold();
  void UseTwoFingers();
  void Wait();
  void Reload();
  void Pause();
  void LoseConnection();
  // Scripts of a richer game do something, or fail.
  void Direct();
  void Fail();

  SampleGame& m_game;
  Finger& m_finger;
  std::mt19937 m_random;
};
