#include "startup/loading/LoadingWatch.h"

#include "engine/scene/FreshState.h"

namespace Startup {
namespace {

struct WatchedLoading {
  bool isLoading = false, hasEnded = false;
  std::optional<std::string> dialogText;

  void Become(bool loads, bool ended) {
    isLoading = loads;
    hasEnded = ended;
    dialogText.reset();
  }
  void ResetForTests() { Become(false, false); }
};

WatchedLoading& Watched() {
  return Engine::FreshState<WatchedLoading>();
}

}  // namespace

void LoadingWatch::Begin() {
  Watched().Become(true, false);
}

bool LoadingWatch::IsLoading() {
  return Watched().isLoading;
}

bool LoadingWatch::HasEnded() {
  return Watched().hasEnded;
}

std::optional<std::string> LoadingWatch::DialogText() {
  return IsLoading() ? Watched().dialogText : std::nullopt;
}

void LoadingWatch::NoteRestart() {
  Watched().dialogText.reset();
}

void LoadingWatch::NoteDialog(const std::string& text) {
  Watched().dialogText = text;
}

void LoadingWatch::NoteEnd() {
  if (IsLoading()) Watched().Become(false, true);
}

}  // namespace Startup
