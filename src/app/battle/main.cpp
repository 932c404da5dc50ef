#include <iomanip>
#include <iostream>
#include <optional>
#include <string>
#include <vector>

#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "cardbattle/sim/data/BattleFiles.h"
#include "engine/device/Files.h"
#include "engine/values/Numbers.h"
#include "engine/values/RecordJson.h"

namespace {

constexpr const char* kUsage =
    "battle [--content DIR] [--hash N] [FILE]\n"
    "    Plays the battle whose JSON text FILE has (standard input without it) and prints its result record.\n"
    "  --content DIR  tables and texts (default: content)\n"
    "  --hash N       also print the state's hash after every N frames and after the last one\n";

struct Options {
  std::string content = "content";
  std::string file;
  int32_t hashEvery = 0;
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
    } else if (options.file.empty() && !words[i].starts_with("--")) {
      options.file = words[i];
    } else {
      return std::nullopt;
    }
  }
  return options;
}

std::string ReadInput(const std::string& file) {
  if (!file.empty()) return Engine::Files::ReadText(file);
  return {std::istreambuf_iterator<char>(std::cin), {}};
}

void PrintHash(const LogicBattleManager& battle) {
  std::cout << std::dec << battle.CurrentFrame() << ' ' << std::hex << std::setw(16) << std::setfill('0')
            << HashState(battle) << '\n';
}

void Play(const std::string& text, int32_t hashEvery) {
  auto input = std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(text));
  const auto battle = LogicBattleManager::PlayHidden(std::move(input), [&](const LogicBattleManager& now) {
    if (hashEvery > 0 && (now.CurrentFrame() % hashEvery == 0 || now.m_battle_end)) PrintHash(now);
  });
  std::cout << Engine::ToJson(*battle->m_result_record) << '\n';
}

}  // namespace

int main(int count, char** arguments) {
  const std::optional<Options> options = Parse({arguments + 1, arguments + count});
  if (!options) {
    std::cerr << kUsage;
    return 2;
  }
  std::string text;
  std::optional<BattleFiles> files;
  try {
    text = ReadInput(options->file);
    files.emplace(options->content);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 2;
  }
  try {
    BuffRules rules;
    BattleRules::PlugIn(&rules);
    Play(text, options->hashEvery);
    BattleRules::PlugIn(nullptr);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
