/*
 * Keeps one record of the loading that was asked for, which the sequence writes and an observer
 * polls. Begin and NoteEnd replace the whole record, so no wait, dialog or clock passes from one
 * loading to the next. In between, NoteWait and the update's byte count tell FindStandstill
 * whether anything still moves.
 */
#include "startup/loading/LoadingWatch.h"

#include <set>
#include <utility>

#include "assets/update/AssetUpdateManager.h"
#include "engine/scene/FreshState.h"

namespace Startup {
namespace {

constexpr double kPatience = 60;  // seconds

struct WatchedLoading {
  bool isLoading = false, hasEnded = false;
  std::optional<std::string> dialogText = {};
  std::string wait = {};
  std::set<std::string> knownWaits = {};
  int64_t downloaded = 0;                   // the most of this wait; a file that is fetched again adds nothing
  std::optional<double> lastProgress = {};  // none until somebody asks
};

WatchedLoading& Watched() {
  return Engine::FreshState<WatchedLoading>();
}

}  // namespace

void LoadingWatch::Begin() {
  Watched() = {.isLoading = true};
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

void LoadingWatch::NoteWait(std::string what) {
  // A sequence that begins anew again and again comes no further.
  if (Watched().knownWaits.insert(what).second) Watched().lastProgress.reset();
  // Moved only after the set has taken its own copy of the text.
  Watched().wait = std::move(what);
  Watched().downloaded = 0;
}

std::optional<std::string> LoadingWatch::FindStandstill(double now) {
  WatchedLoading& watched = Watched();
  if (!watched.isLoading) return std::nullopt;
  int64_t downloaded = 0, total = 0;
  AssetUpdateManager::GetUpdateProgress(downloaded, total);
  // After a new wait the first call only starts the clock: asked at 100 with no further bytes, it
  // gives nothing until 160.
  if (!watched.lastProgress || downloaded > watched.downloaded) {
    watched.lastProgress = now;
    watched.downloaded = downloaded;
  }
  if (now - *watched.lastProgress < kPatience) return std::nullopt;
  std::string text = watched.wait;
  for (const std::string& file : AssetUpdateManager::RefusedFiles()) text += "; " + file + " is refused";
  return text;
}

void LoadingWatch::NoteEnd() {
  // Without a running loading this leaves the record alone, so HasEnded stays as it was.
  if (IsLoading()) Watched() = {.hasEnded = true};
}

}  // namespace Startup
