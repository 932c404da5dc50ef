/*
 * A command-line program that plays card battles without the game around them, or plays them again
 * to compare the outcome with a record from a player's game. main parses the words, opens the
 * content, plugs in the buff rules and calls Play, which feeds battles from files or standard
 * input to one Player. Records, hashes and answers go to standard output and warnings to standard
 * error, so another program can read the results line by line. The exit code is the worst one met,
 * so a later success doesn't hide an earlier failure.
 */
#include <algorithm>
#include <iomanip>
#include <iostream>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/buffs/core/TableMistakes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/battle/RecordCheck.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "cardbattle/sim/data/BattleFiles.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "cardbattle/sim/data/MisspeltMembers.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "engine/device/LogControl.h"
#include "engine/device/RepositoryFolder.h"
#include "engine/device/StandardOutput.h"
#include "engine/values/Error.h"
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
    "battle [--content DIR] --check INPUT RECORD [INPUT RECORD]...\n"
    "battle [--content DIR] --check --lines\n"
    "    Plays the battles of players again. INPUT is the battle that a server has given out and kept, RECORD what "
    "the\n"
    "    player's game has sent back; with --lines they take turns on standard input, a line each. The answer to each "
    "pair\n"
    "    is a line: {\"same\":true,\"record\":{...}} with the server's own record, {\"same\":false,"
    "\"difference\":\"...\"},\n"
    "    or {\"error\":\"...\"} for an INPUT that can't be played.\n"
    "  --content DIR  tables and texts (default: those of the repository)\n"
    "  --hash N       also print the state's hash after every N frames and after the last one\n"
    "    The exit code is 0 when all were played and the same, 1 when one wasn't, and 2 for wrong use and for files "
    "that\n"
    "    can't be read.\n";

struct Options {
  std::string content = Engine::RepositoryFolder() + "/content";
  std::vector<std::string> files;
  // 0 means no hashes; Parse refuses it as a given value.
  int32_t hashEvery = 0;
  bool takesLines = false;
  bool checks = false;
};

// Nothing for a usage error.
std::optional<Options> Parse(const std::vector<std::string>& words) {
  Options options;
  for (size_t i = 0; i < words.size(); ++i) {
    // Without a value, "--content" or "--hash" as the last word matches neither of its branches
    // and ends in the last one as wrong use.
    const bool hasValue = i + 1 < words.size();
    if (words[i] == "--content" && hasValue) {
      options.content = words[++i];
    } else if (words[i] == "--hash" && hasValue) {
      // Text that isn't a number becomes 0 and is refused together with 0 and negative numbers.
      options.hashEvery = Engine::ReadInt32(words[++i]).value_or(0);
      if (options.hashEvery < 1) return std::nullopt;
    } else if (words[i] == "--lines") {
      options.takesLines = true;
    } else if (words[i] == "--check") {
      options.checks = true;
    } else if (!words[i].starts_with("--")) {
      options.files.push_back(words[i]);
    } else {
      return std::nullopt;
    }
  }
  if (options.takesLines && !options.files.empty()) return std::nullopt;
  // Files for --check go in twos, INPUT before RECORD, so three files are wrong use, and so is
  // none without --lines.
  const bool hasPairs = options.takesLines || (!options.files.empty() && options.files.size() % 2 == 0);
  if (options.checks && (!hasPairs || options.hashEvery > 0)) return std::nullopt;
  return options;
}

void PrintHash(const LogicBattleManager& battle) {
  // std::hex stays set on the stream, so each line first goes back to decimal for the frame. The
  // hash is padded to 16 digits: frame 30 with hash 0xab prints "30 00000000000000ab".
  std::cout << std::dec << battle.CurrentFrame() << ' ' << std::hex << std::setw(16) << std::setfill('0')
            << HashState(battle) << '\n';
}

// Plays one battle after the other and keeps the worst exit code.
class Player {
 public:
  Player(int32_t hashEvery, bool isOneOfMany) : m_hashEvery(hashEvery), m_isOneOfMany(isOneOfMany) {}

  void PlayFile(const std::string& file) {
    if (const auto text = Read(file)) PlayText(*text, file);
  }

  // Warnings of many battles begin with the battle's name.
  void PlayText(const std::string& text, const std::string& name) {
    BeginBattle(m_isOneOfMany ? name + ": " : "");
    try {
      const auto input = std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(text));
      // Misspelt members are warned of, but the battle is played all the same.
      for (const std::string& mistake : FindMisspeltMembers(text, Engine::TypeOf<RPGBattleInput>())) {
        Engine::WarnOfMistake(mistake);
      }
      if (!FindFault(*input)) {
        for (const std::string& mistake : FindMistakes(*input)) Engine::WarnOfMistake(mistake);
      }
      const auto battle = LogicBattleManager::PlayHidden(input, [this](const LogicBattleManager& now) {
        // Testing for zero first keeps the remainder from dividing by it. With N = 30 and an end
        // in frame 71, the lines are for 30, 60 and 71; an end in frame 60 gives one line for it,
        // not two.
        if (m_hashEvery > 0 && (now.CurrentFrame() % m_hashEvery == 0 || now.m_battle_end)) PrintHash(now);
      });
      // std::endl flushes, so a program that sends a battle and waits for its record isn't kept
      // waiting by the buffer.
      std::cout << Engine::ToJson(*battle->m_result_record) << std::endl;
    } catch (const std::exception& error) {
      Fail(1, error);
    }
  }

  void CheckFiles(const std::string& inputFile, const std::string& recordFile) {
    const auto input = Read(inputFile);
    // The record is read only after the input could be, so a pair with two unreadable files gets
    // one answer, not two.
    const auto record = input ? Read(recordFile) : std::nullopt;
    if (record) CheckTexts(*input, *record, recordFile);
  }

  void CheckTexts(const std::string& input, const std::string& record, const std::string& name) {
    BeginBattle(name + ": ");
    try {
      const auto kept = std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(input));
      // Thrown into the catch below, so an input that can't be played answers with "error" and not
      // with "same":false, which would put the blame on the record.
      if (const auto fault = FindFault(*kept)) throw Engine::FormatError(*fault);
      const RecordCheck check = CheckRecord(kept, record);
      if (!check.difference.empty()) return Answer(1, R"("same":false,"difference")", check.difference);
      std::cout << R"({"same":true,"record":)" << Engine::ToJson(*check.replay) << '}' << std::endl;
    } catch (const std::exception& error) {
      Fail(1, error);
    }
  }

  // Mistakes in the content, once for each battle, since some come with every cast. The rest of the log tells how the
  // rules work.
  void Warn(const Engine::LogLine& line) {
    if (line.source != Engine::kContentMistake && line.type != Engine::LogType::Exception) return;
    const std::string text = Engine::LogControl::Format(line);
    if (m_warnings.insert(text).second) std::cerr << m_prefix + text;
  }

  int ExitCode() const { return m_exitCode; }

 private:
  // Must come before the input is parsed: a warning takes the prefix that is set when it is
  // logged, and clearing the set lets each battle show its own.
  void BeginBattle(std::string prefix) {
    m_prefix = std::move(prefix);
    m_warnings.clear();
  }

  std::optional<std::string> Read(const std::string& file) {
    try {
      return Engine::Files::ReadText(file);
    } catch (const std::exception& error) {
      Fail(2, error);
      return std::nullopt;
    }
  }

  // Among many battles the error takes the place of the record on standard output, so the answers
  // stay in step with the battles. A single battle leaves standard output to its record and
  // reports on standard error.
  void Fail(int code, const std::exception& error) {
    if (m_isOneOfMany) return Answer(code, R"("error")", error.what());
    m_exitCode = std::max(m_exitCode, code);
    std::cerr << error.what() << '\n';
  }

  // The members are JSON already and go out as they are, up to the last key; the text is its value
  // and gets quoted and escaped by ToJson.
  void Answer(int code, std::string_view members, const std::string& text) {
    m_exitCode = std::max(m_exitCode, code);
    std::cout << '{' << members << ':' << Engine::ToJson(text) << '}' << std::endl;
  }

  const int32_t m_hashEvery;
  const bool m_isOneOfMany;
  std::string m_prefix;
  std::set<std::string> m_warnings;
  int m_exitCode = 0;
};

void PlayLines(Player& player, bool checks) {
  std::string line, record;
  for (int number = 1; std::getline(std::cin, line); ++number) {
    if (checks) {
      if (!std::getline(std::cin, record)) record.clear();  // not that of the battle before
      player.CheckTexts(line, record, "line " + std::to_string(++number));
    } else {
      player.PlayText(line, "line " + std::to_string(number));
    }
  }
}

int Play(const Options& options) {
  // With --lines or --check even a single battle counts as one of many, so its errors come as JSON
  // too.
  Player player(options.hashEvery, options.checks || options.takesLines || options.files.size() > 1);
  Engine::LogControl::SetOutput([&](const Engine::LogLine& line) { player.Warn(line); });
  const std::vector<std::string>& files = options.files;
  if (options.takesLines) {
    PlayLines(player, options.checks);
  } else if (options.checks) {
    for (size_t i = 0; i < files.size(); i += 2) player.CheckFiles(files[i], files[i + 1]);
  } else if (files.empty()) {
    // Standard input is read to its end as one text, so the JSON may span several lines.
    player.PlayText({std::istreambuf_iterator<char>(std::cin), {}}, "standard input");
  } else {
    for (const std::string& file : files) player.PlayFile(file);
  }
  // The output set above refers to the local player, so it must be gone before this function
  // returns.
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
  // The optional lets the content be opened inside the try and still live until main ends, through
  // all battles.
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
  // The rules are a local object, so they are unplugged before main destroys them.
  BattleRules::PlugIn(nullptr);
  return Engine::EndOutput(exitCode);
}
