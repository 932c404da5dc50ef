#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/Options.h"
#include "support/World.h"

// The real program within a test: offline, and with its data in the world's folder.

// Starts it on the repository's content. The test runs the frames.
void StartProgram(const World& world);

// For a run of that many frames, or until a script quits.
Options OfflineOptions(const World& world, int frames);
// The same with a copy of the content, whose main script goes on with this text.
Options OfflineOptions(const World& world, int frames, std::string_view mainScript);

struct Printed {
  std::string output, errors;
};
// Runs the program, which has to end without a failure.
Printed RunProgram(const Options& options);

// Runs an example of content/examples/ beside a component that plays it, and gives what that one noted.
std::vector<std::string> PlayExample(const std::string& example, const std::function<void(Engine::Node&)>& addPlayer);
template <class Player>
std::vector<std::string> PlayExample(const std::string& example) {
  return PlayExample(example, [](Engine::Node& node) { node.Add<Player>(); });
}
