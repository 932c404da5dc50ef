#include <chrono>
#include <csignal>
#include <fstream>
#include <iostream>
#include <sstream>
#include <thread>

#include "app/Options.h"
#include "base/module.h"
#include "engine/module.h"
#include "engine/script/ScriptState.h"
#include "engine/values/ClassInfo.h"

namespace {

volatile std::sig_atomic_t quitAsked = 0;

constexpr double kRealFrame = 1.0 / 60;

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("cannot read " + path);
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

void RunScript(Engine::ScriptState& scripts, const std::string& path) {
  if (const std::string error = scripts.Run(ReadFile(path), path); !error.empty()) throw std::runtime_error(error);
}

void RunFrames(const Options& options) {
  for (int frame = 0; !quitAsked && (!options.frames || frame < *options.frames); ++frame) {
    if (!options.step) std::this_thread::sleep_for(std::chrono::duration<double>(kRealFrame));
  }
}

int Run(const Options& options) {
  Engine::DescribeEngine(Engine::ClassRegistry::Instance());
  DescribeBase(Engine::ClassRegistry::Instance());
  const auto scripts = Engine::ScriptState::Make();
  RunScript(*scripts, options.content + "/resources/Lua/Main.lua");
  if (!options.script.empty()) RunScript(*scripts, options.script);
  std::cerr << "The game runs; Ctrl-C ends it.\n";
  RunFrames(options);
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  std::signal(SIGINT, [](int) { quitAsked = 1; });
  std::signal(SIGTERM, [](int) { quitAsked = 1; });
  try {
    const Options options = ParseOptions({arguments + 1, arguments + count});
    if (options.help) {
      std::cout << kUsage;
      return 0;
    }
    return Run(options);
  } catch (const UsageError& error) {
    std::cerr << error.what() << "\n" << kUsage;
    return 2;
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
