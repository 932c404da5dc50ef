#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <iostream>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "engine/device/SettingsFiles.h"
#include "engine/device/StandardOutput.h"
#include "engine/device/WorkControl.h"

namespace {

// The second Ctrl-C ends a program that hangs.
void OnSignal(int signal) {
  GameProgram::AskToQuit();
  std::signal(signal, SIG_DFL);
}

// Without the destructors of statics: threads that wait for an answer from the network may still use them.
[[noreturn]] void Leave(int code) {
  Engine::SettingsFiles::Finish();
  code = Engine::EndOutput(code);
  std::fflush(nullptr);
  std::_Exit(code);
}

}  // namespace

int main(int count, char** arguments) {
  std::signal(SIGINT, OnSignal);
  std::signal(SIGTERM, OnSignal);
  try {
    const Options options = ParseOptions({arguments + 1, arguments + count});
    if (options.help) {
      std::cout << kUsage;
      return Engine::EndOutput(0);
    }
    const int code = GameProgram::Run(options);
    Engine::WorkControl::EndWorkers();
    Leave(code);
  } catch (const UsageError& error) {
    std::cerr << error.what() << "\n" << kUsage;
    return 2;
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    Leave(1);
  }
}
