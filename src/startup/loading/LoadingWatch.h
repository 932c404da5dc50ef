#pragma once

#include <optional>
#include <string>

namespace Startup {

// Lets the program follow the loading that it has asked for, since an unattended run can answer no dialog. A sequence
// that a script starts afterwards changes nothing here.
class LoadingWatch {
 public:
  static void Begin();
  static bool IsLoading();  // from Begin until the sequence has ended, also while it stands at a dialog
  static bool HasEnded();
  static std::optional<std::string> DialogText();  // of the dialog or menu at which it stands
  // What the sequence waits for when it has come no further for a minute. `now` is in seconds of any clock.
  static std::optional<std::string> FindStandstill(double now);

  // What the sequence and the error dialog report.
  static void NoteRestart();
  static void NoteDialog(const std::string& text);
  static void NoteWait(std::string what);  // a text like "the player's consent"
  static void NoteEnd();
};

}  // namespace Startup
