// The folders of src/ may only include what stands above them in src/LAYERS.

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "support/Repository.h"
#include "support/TemporaryFolder.h"

namespace fs = std::filesystem;

namespace {

// Keeps the order of the file, since the place in the list is what gets compared. A file that
// cannot be read gives an empty list, and then every header and source counts as outside it.
std::vector<std::string> ReadLayers(const fs::path& file) {
  std::ifstream lines(file);
  std::vector<std::string> layers;
  for (std::string line; std::getline(lines, line);) {
    if (!line.empty() && line[0] != '#') layers.push_back(line);
  }
  return layers;
}

// The place in the list of the folder that holds `path`, or the list's length.
size_t LayerOf(const std::vector<std::string>& layers, const std::string& path) {
  // The added slash makes a layer match whole folder names only, so "low" does not claim
  // "lower/a.h". The first match wins.
  size_t place = 0;
  while (place < layers.size() && path.rfind(layers[place] + "/", 0) != 0) ++place;
  return place;
}

// "file:line: includes what" for each include that goes the wrong way, and for each file outside the list.
std::vector<std::string> WrongIncludes(const fs::path& source) {
  const std::vector<std::string> layers = ReadLayers(source / "LAYERS");
  std::vector<std::string> wrong;
  for (const auto& entry : fs::recursive_directory_iterator(source)) {
    const std::string extension = entry.path().extension();
    if (extension != ".h" && extension != ".cpp") continue;
    const std::string name = fs::relative(entry.path(), source);
    const size_t own = LayerOf(layers, name);
    // The scan goes on for such a file. Its own place is the list's length, so from here on only
    // targets outside the list are reported.
    if (own == layers.size()) wrong.push_back(name + ":1: stands in no folder of the list");

    std::ifstream lines(entry.path());
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
      ++number;
      if (line.rfind("#include \"", 0) != 0) continue;
      // The text before the target, #include with its space and quote, is ten characters long, so
      // the target starts at index 10 and runs to the closing quote.
      const std::string target = line.substr(10, line.find('"', 10) - 10);
      const size_t place = LayerOf(layers, target);
      // The one exception: files under app/ may include server/ headers wherever that folder
      // stands, or if it is not listed.
      const bool server = target.rfind("server/", 0) == 0 && name.rfind("app/", 0) == 0;
      // An equal place is allowed, so a folder may include itself. With low at 0 and high/one at
      // 1, low may not include high/one, but the reverse is fine.
      if (!server && (place > own || place == layers.size())) {
        wrong.push_back(name + ":" + std::to_string(number) + ": includes " + target);
      }
    }
  }
  // The directory iterator promises no order, so sorting keeps the result comparable.
  std::sort(wrong.begin(), wrong.end());
  return wrong;
}

// engine/ and base/ stand above the fight's simulation, but it may use only those parts of them that know no clock, no
// scene and no chance of the device.
bool MayBeInSimulation(std::string_view header) {
  const auto isIn = [&](std::initializer_list<std::string_view> starts) {
    return std::ranges::any_of(starts, [&](std::string_view start) { return header.starts_with(start); });
  };
  // For engine/ only the listed headers pass, so a new one is refused until it is added here.
  // Below it is the other way round: everything passes except what is listed.
  if (header.starts_with("engine/")) {
    return isIn(
        {"engine/values/", "engine/device/Log.h", "engine/device/ContentMistakes.h", "engine/device/Guarded.h"});
  }
  return !isIn({"base/tween/", "base/runtime/TimeScaleMgr.h", "base/runtime/FG_EventSystemMgr.h", "base/math/MathEx.h",
                "chrono", "random", "cmath", "math.h"});
}

std::vector<std::string> LeaksIntoSimulation(const fs::path& folder) {
  std::vector<std::string> leaks;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    std::ifstream lines(entry.path());
    for (std::string line; std::getline(lines, line);) {
      if (!line.starts_with("#include ")) continue;
      // Both forms, with a quote or an angle bracket, open after ten characters, so one index
      // serves standard and own headers alike.
      const std::string header = line.substr(10, line.find_first_of("\">", 10) - 10);
      if (!MayBeInSimulation(header))
        leaks.push_back(fs::relative(entry.path(), folder).string() + " includes " + header);
    }
  }
  return leaks;
}

// The stream does not create folders, so they are made first. The temporary stream closes at the
// end of its statement, so the text is on disk before a scan reads it.
void Write(const fs::path& file, const std::string& text) {
  fs::create_directories(file.parent_path());
  std::ofstream(file) << text;
}

}  // namespace

TEST(Layers, EveryIncludeGoesUp) {
  for (const std::string& line : WrongIncludes(InRepository("src"))) ADD_FAILURE() << "src/" << line;
}

TEST(Layers, AWrongIncludeIsFound) {
  const TemporaryFolder temporary;
  const fs::path& folder = temporary.Path();
  Write(folder / "LAYERS", "# order\nlow\nhigh/one\n");
  Write(folder / "low/a.h", "#pragma once\n#include \"high/one/b.h\"\n");
  Write(folder / "high/one/b.h", "#include \"low/a.h\"\n#include \"high/one/c.h\"\n#include <vector>\n");
  Write(folder / "high/two/d.cpp", "");
  // The include of low from high/one, the one within high/one and the one in angle brackets stay
  // silent. The folder high/two is not covered by the layer high/one.
  EXPECT_EQ(WrongIncludes(folder), (std::vector<std::string>{"high/two/d.cpp:1: stands in no folder of the list",
                                                             "low/a.h:2: includes high/one/b.h"}));
}

TEST(Layers, TheFightSimulationIncludesNothingThatDiffersBetweenDevices) {
  for (const std::string& leak : LeaksIntoSimulation(InRepository("src/fightgame/sim"))) ADD_FAILURE() << leak;
}

TEST(Layers, ALeakIntoTheSimulationIsFound) {
  const TemporaryFolder temporary;
  Write(temporary.Path() / "a.h",
        "#include <cmath>\n#include \"engine/scene/Node.h\"\n#include \"engine/values/Text.h\"\n");
  EXPECT_EQ(LeaksIntoSimulation(temporary.Path()),
            (std::vector<std::string>{"a.h includes cmath", "a.h includes engine/scene/Node.h"}));
}
