#include <algorithm>
#include <iomanip>
#include <iostream>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/buffs/core/TableMistakes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "cardbattle/sim/data/BattleFiles.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "cardbattle/sim/data/MisspeltMembers.h"
#include "engine/device/Files.h"
#include "engine/device/LogControl.h"
#include "engine/device/StandardOutput.h"
#include "engine/values/Numbers.h"
#include "engine/values/RecordJson.h"

namespace {

constexpr const char* kUsage =
    "battle [--content DIR] [--hash N] [FILE...]\n"
    "battle [--content DIR] [--hash N] --lines\n"
    "    Plays card battles and prints the result record of each as a line, in their order. FILE has the JSON text of "
    "one\n"
    "    battle; without FILE standard input has it, or with --lines one in each line. Of several battles, one that "
    "can't\n"
    "    be played gives the line {\"error\":\"...\"}.\n"
    "  --content DIR  tables and texts (default: content)\n"
    "  --hash N       also print the state's hash after every N frames and after the last one\n"
    "    The exit code is 0 when all were played, 1 when the battle system refused one, and 2 for wrong use and for "
    "files\n"
    "    that can't be read.\n";

struct Options {
  std::string content = "content";
  std::vector<std::string> files;
  int32_t hashEvery = 0;
  bool takesLines = false;
};

// Nothing for a usage error.
std::optional<Options> Parse(const std::vector<std::string>& words) {
  Options options;
  for (size_t i = 0; i < words.size(); ++i) {
    const bool hasValue = i + 1 < words.size();
    if (words[i] == "--content" && hasValue) {
      options.content = words[++i];
    } else if (words[i] == "--hash" && hasValue) {
      options.hashEvery = Engine::ReadInt32(words[++i]).value_or(0);
      if (options.hashEvery < 1) return std::nullopt;
    } else if (words[i] == "--lines") {
      options.takesLines = true;
    } else if (!words[i].starts_with("--")) {
      options.files.push_back(words[i]);
    } else {
      return std::nullopt;
    }
  }
  if (options.takesLines && !options.files.empty()) return std::nullopt;
  return options;
}

void PrintHash(const LogicBattleManager& battle) {
  std::cout << std::dec << battle.CurrentFrame() << ' ' << std::hex << std::setw(16) << std::setfill('0')
            << HashState(battle) << '\n';
}

// Plays one battle after the other and keeps the worst exit code.
class Player {
 public:
  Player(int32_t hashEvery, bool isOneOfMany) : m_hashEvery(hashEvery), m_isOneOfMany(isOneOfMany) {}

  void PlayFile(const std::string& file) {
    std::string text;
    try {
      text = Engine::Files::ReadText(file);
    } catch (const std::exception& error) {
      return Fail(2, error);
    }
    PlayText(text, file);
  }

  // Warnings of many battles begin with the battle's name.
  void PlayText(const std::string& text, const std::string& name) {
    m_prefix = m_isOneOfMany ? name + ": " : "";
    try {
      const auto input = std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(text));
      for (const std::string& mistake : FindMisspeltMembers(text, Engine::TypeOf<RPGBattleInput>())) {
        Engine::Log::Warning(mistake);
      }
      if (!FindFault(*input)) {
        for (const std::string& mistake : FindMistakes(*input)) Engine::Log::Warning(mistake);
      }
      const auto battle = LogicBattleManager::PlayHidden(input, [this](const LogicBattleManager& now) {
        if (m_hashEvery > 0 && (now.CurrentFrame() % m_hashEvery == 0 || now.m_battle_end)) PrintHash(now);
      });
      std::cout << Engine::ToJson(*battle->m_result_record) << std::endl;
    } catch (const std::exception& error) {
      Fail(1, error);
    }
  }

  int ExitCode() const { return m_exitCode; }
  const std::string& Prefix() const { return m_prefix; }

 private:
  void Fail(int code, const std::exception& error) {
    m_exitCode = std::max(m_exitCode, code);
    if (m_isOneOfMany) {
      std::cout << R"({"error":)" << Engine::ToJson(std::string(error.what())) << '}' << std::endl;
    } else {
      std::cerr << error.what() << '\n';
    }
  }

  const int32_t m_hashEvery;
  const bool m_isOneOfMany;
  std::string m_prefix;
  int m_exitCode = 0;
};

int Play(const Options& options) {
  Player player(options.hashEvery, options.takesLines || options.files.size() > 1);
  Engine::LogControl::SetOutput(
      [&](const Engine::LogLine& line) { std::cerr << player.Prefix() + Engine::LogControl::Format(line); });
  if (options.takesLines) {
    std::string line;
    for (int number = 1; std::getline(std::cin, line); ++number)
      player.PlayText(line, "line " + std::to_string(number));
  } else if (options.files.empty()) {
    player.PlayText({std::istreambuf_iterator<char>(std::cin), {}}, "standard input");
  } else {
    for (const std::string& file : options.files) player.PlayFile(file);
  }
  Engine::LogControl::SetOutput({});
  return player.ExitCode();
}

}  // namespace

int main(int count, char** arguments) {
  if (count == 2 && std::string_view(arguments[1]) == "--help") {
    std::cout << kUsage;
    return Engine::EndOutput(0);
  }
  const std::optional<Options> options = Parse({arguments + 1, arguments + count});
  if (!options) {
    std::cerr << kUsage;
    return 2;
  }
  std::optional<BattleFiles> files;
  try {
    files.emplace(options->content);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 2;
  }
  BuffRules rules;
  BattleRules::PlugIn(&rules);
  const int exitCode = Play(*options);
  BattleRules::PlugIn(nullptr);
  return Engine::EndOutput(exitCode);
}
