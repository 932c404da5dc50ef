/*
 * Sends each line first to the output and then to the listeners, unless the log is switched off.
 * Listeners of the writing thread are called directly; those of the main thread are called
 * directly only on that thread and otherwise through posted work. Two mutexes guard the shared
 * state, and a flag for each thread keeps listeners from setting each other off.
 */
#include "engine/device/Log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <typeinfo>

#include "engine/device/LogControl.h"
#include "engine/device/Work.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

enum class Audience { WritingThread, MainThread };

struct Entry {
  int number;
  Audience audience;
  Log::Listener listener;
};

struct LogState {
  // Locked apart from the output, so that a listener may write and listeners may change while one is called.
  std::mutex listenersMutex;
  std::vector<Entry> listeners;
  int lastNumber = 0;

  std::mutex outputMutex;
  LogControl::Output output;

  std::atomic<bool> isEnabled{true};

  // The count of listeners goes on, so a number from before the reset can't remove a later
  // listener.
  void ResetForTests() {
    LogControl::SetOutput({});
    isEnabled = true;
    std::lock_guard lock(listenersMutex);
    listeners.clear();
  }
};
LogState& TheLog() {
  return FreshState<LogState>();
}
thread_local bool isTelling = false;

int AddListener(Audience audience, Log::Listener listener) {
  std::lock_guard lock(TheLog().listenersMutex);
  TheLog().listeners.push_back({++TheLog().lastNumber, audience, std::move(listener)});
  // Read under the same lock, or another thread could have counted on. Both audiences share the
  // count, so a number alone is enough for removal.
  return TheLog().lastNumber;
}

// Returns copies, so that the lock is free before a listener runs: one that adds or removes
// listeners would otherwise lock the mutex twice.
std::vector<Entry> ListenersOf(Audience audience) {
  std::lock_guard lock(TheLog().listenersMutex);
  std::vector<Entry> found;
  std::copy_if(TheLog().listeners.begin(), TheLog().listeners.end(), std::back_inserter(found),
               [audience](const Entry& entry) { return entry.audience == audience; });
  return found;
}

// The output runs while the mutex is held, so it must neither write to the log nor call SetOutput.
void Print(const LogLine& line) {
  const std::string text = LogControl::Format(line);
  std::lock_guard lock(TheLog().outputMutex);
  if (TheLog().output) {
    TheLog().output(line);
  } else {
    std::fwrite(text.data(), 1, text.size(), stderr);
  }
}

void Tell(const std::vector<Entry>& audience, const LogLine& line) {
  // A Lua error may unwind through a listener without any catch here seeing it.
  struct Telling {
    Telling() { isTelling = true; }
    ~Telling() { isTelling = false; }
  } telling;
  for (const Entry& entry : audience) {
    try {
      entry.listener(line);
    } catch (const std::exception& error) {
      Log::Exception(error);  // printed only
    }
  }
}

void Emit(const LogLine& line) {
  if (!TheLog().isEnabled) return;
  Print(line);
  // Without this, a listener that writes a line would be called for its own line again, without
  // end.
  if (isTelling) return;
  Tell(ListenersOf(Audience::WritingThread), line);
  const std::vector<Entry> mainListeners = ListenersOf(Audience::MainThread);
  if (mainListeners.empty()) return;
  if (IsMainThread()) {
    Tell(mainListeners, line);
  } else {
    // The line is captured by value because it may be gone when the work runs. Listeners are
    // looked up anew then, so one removed in the meantime isn't called.
    Post([line] { Tell(ListenersOf(Audience::MainThread), line); });
  }
}

}  // namespace

void Log::Write(LogType type, std::string_view text, LogSource source) {
  Emit({std::string(text), {}, type, source});
}

void Log::Exception(const std::exception& error) {
  // The namespace is needed, as Error alone means the method of Log here.
  const auto* own = dynamic_cast<const Engine::Error*>(&error);
  LogLine line{ReadableName(typeid(error).name()) + ": " + error.what(), {}, LogType::Exception, LogSource::Console};
  if (own) {
    line.text = own->TypeName() + ": " + own->Message();
    line.stack = own->Stack().empty() ? own->MadeAt().Text() : own->Stack();
  }
  Emit(line);
}

void Log::SetEnabled(bool enabled) {
  TheLog().isEnabled = enabled;
}

int Log::AddThreadListener(Listener listener) {
  return AddListener(Audience::WritingThread, std::move(listener));
}
int Log::AddMainListener(Listener listener) {
  return AddListener(Audience::MainThread, std::move(listener));
}
void Log::RemoveListener(int number) {
  std::lock_guard lock(TheLog().listenersMutex);
  std::erase_if(TheLog().listeners, [number](const Entry& entry) { return entry.number == number; });
}

std::string LogControl::Format(const LogLine& line) {
  // In the order of LogType, which is the index: Warning is 2, so "low" becomes "Warning: low",
  // while Log is 3 and gets no mark.
  constexpr const char* kMarks[] = {"Error: ", "Assert: ", "Warning: ", "", "Exception: "};
  std::string text = kMarks[static_cast<int>(line.type)] + line.text + "\n";
  if (!line.stack.empty()) text += line.stack + "\n";
  return text;
}

LogControl::Output LogControl::SetOutput(Output newOutput) {
  std::lock_guard lock(TheLog().outputMutex);
  std::swap(TheLog().output, newOutput);
  return newOutput;
}

}  // namespace Engine
