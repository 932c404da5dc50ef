#pragma once

#include <chrono>

namespace MavoGame {

// How long a player has waited for the frame server or the other players, and whether that is too long. It counts the
// real time in which the game runs, since servers know no other: one that sleeps, is minimised or stalls loses nothing.
class RoomWait {
 public:
  enum class Reason {
    Answer,   // of the lobby
    Players,  // who have yet to join; the server ends what goes wrong after that
    Loading,  // of all players' scenes
    Frames
  };

  void Step(Reason reason);                  // once in each fixed step
  void Pass(Reason reason, double seconds);  // another reason begins a new wait
  void OnConnect() { m_silence = 0; }
  void OnMessage();
  // The server is silent, although it should send frames: the connection may be dead without knowing.
  bool IsSilent() const;
  // The same so early that it is only worth a word to the player, until the server is heard again: a new connection
  // alone doesn't end it.
  bool IsInterrupted() const;
  bool IsTooLong() const;

 private:
  Reason m_reason = Reason::Answer;
  std::chrono::steady_clock::time_point m_lastStep = std::chrono::steady_clock::now();
  double m_waited = 0, m_silence = 0, m_unheard = 0;  // seconds
};

}  // namespace MavoGame
