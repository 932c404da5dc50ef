// Random play must break nothing: afterwards a scene that the seed picks is played to its end. Failures name the seed.

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdint>
#include <cstdio>
#include <exception>
#include <functional>

#include "app/tour/Environment.h"
#include "app/tour/RandomPlayer.h"
#include "app/tour/Tour.h"

namespace {

std::string_view Pick(uint32_t number) {
  return Tour::Scenes()[number % Tour::Scenes().size()];
}

void ForSeeds(int first, int runs, const std::function<void(uint32_t seed)>& play) {
  constexpr unsigned kSecondsOfAHang = 600;
  first = NumberFromEnvironment("SEED", first);
  for (int seed = first; seed < first + NumberFromEnvironment("RUNS", runs); ++seed) {
    std::printf("seed %d\n", seed);  // first, so that a crash can be repeated
    std::fflush(stdout);
    alarm(kSecondsOfAHang);
    try {
      play(seed);
    } catch (const std::exception& error) {
      ADD_FAILURE() << "Seed " << seed << ": " << error.what();
    }
    alarm(0);
  }
}

// The player opens scenes, and leaves them while scripts play music, shake the screen, show lists with effects,
// cutscenes, dialogues and guides, or fail.
void LeaveInTheMiddle(uint32_t seed) {
  SampleGame game;
  Tour tour(game);
  RandomPlayer player(game, tour.finger, seed);
  player.raisesErrors = seed % 2 == 0;
  for (uint32_t visit = 0; visit < 8; ++visit) {
    const std::string_view scene = visit % 2 == 0 ? "Arena" : Pick(seed + visit);  // a fight has the most to interrupt
    tour.Visit(scene, [&] { player.LeaveInTheMiddle(); });
  }
  tour.Play(Pick(seed));
}

void PlayAnything(uint32_t seed) {
  SampleGame game(seed % 3 == 0 ? Engine::Vector2(2340, 1080) : Engine::Vector2(1280, 720));
  Tour tour(game);
  tour.finger.isMouse = seed % 5 == 0;
  RandomPlayer player(game, tour.finger, seed);
  player.raisesErrors = seed % 2 == 0;
  const auto play = [&] {
    player.Play(120);
    player.GoHome();
  };
  const bool disturbsFirstLoading = seed % 7 == 0;
  disturbsFirstLoading ? play() : tour.LeaveNoTrace("random play", play);
  tour.Play(Pick(seed));
}

TEST(RandomPlay, LeavesScenesInTheMiddleOfEverything) {
  ForSeeds(1, 2, LeaveInTheMiddle);
}

TEST(RandomPlay, DISABLED_BreaksNothing) {
  ForSeeds(1, 200, PlayAnything);
}

}  // namespace
