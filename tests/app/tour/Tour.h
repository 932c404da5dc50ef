#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "app/tour/Finger.h"
#include "app/tour/SampleGame.h"

// Plays the sample game as a player would: it only looks at the game, and acts through the finger alone. It throws when
// a scene doesn't end as it should, or leaves something on the screen. It can be played again and again:
//
//   SampleGame game;
//   Tour tour(game);
//   for (int round = 0; round < 50; ++round) tour.Play();
class Tour {
 public:
  explicit Tour(SampleGame& game) : finger(game), m_game(game) {}

  // The names of the home window's cards, in their order. The last one reloads.
  static std::vector<std::string_view> Scenes();

  // Each waits for the home window first, and ends there. After a whole tour nothing is loading, so what it leaves can
  // be counted.
  void Play();
  void Play(std::string_view scene);
  // Opens the scene, and leaves it after that many frames.
  enum class Exit { BackButton, Reload };
  void Peek(std::string_view scene, int frames, Exit exit = Exit::BackButton);
  // Opens the scene and calls `play`, which has to lead home.
  void Visit(std::string_view scene, const std::function<void()>& play);
  // The same without the tap on a card. `what` is for the message.
  void LeaveNoTrace(std::string_view what, const std::function<void()>& play);
  void AwaitHome();

  Finger finger;
  // Called with a name such as "city" whenever there is something to see.
  std::function<void(std::string_view sight)> onSight = [](std::string_view) {};

 private:
  struct Stop {
    std::string_view scene;
    void (Tour::*play)();
  };
  static const std::vector<Stop>& Stops();

  void GoBack();
  void AwaitLabel(std::string_view path, std::string_view text, double seconds = 30);

  void PlayCity();
  void PlayWorldMap();
  void PlayBattle();
  void PlayFight();
  void SteerHero();
  void PlayStory();
  void TapThrough(std::string_view talk);
  void PlayTutorial();
  void PlayShop();
  void PlayLists();
  void PlayWidgets();
  void PlayOlderWidgets();
  void PlayReload();

  SampleGame& m_game;
};
