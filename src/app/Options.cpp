/*
 * Turns the words of the command line into an Options record, or throws a UsageError whose message
 * names the option. ParseOptions sets the defaults, then goes through the words once; numbers pass
 * through ParseNumber and the server through CheckAddress. What depends on several options is
 * settled after the loop, so their order doesn't matter, and of a repeated option with a value the
 * last one counts. Paths are taken as they are, without a look at whether they exist.
 */
#include "app/Options.h"

#include <cstdlib>
#include <limits>
#include <optional>
#include <type_traits>

#include "engine/device/RepositoryFolder.h"
#include "engine/values/Numbers.h"

// The 3600 under --step repeats kLongestStep by hand, so the two must change together.
const char* const kUsage =
    "game [options]\n"
    "  --content DIR       built-in resources (default: those of the repository)\n"
    "  --data DIR          writable folder (default: the user's data folder)\n"
    "  --log FILE          where the log goes (default: game.log in the writable folder; - is standard error)\n"
    "  --server HOST:PORT  a game server elsewhere; without it the program starts its own\n"
    "  --offline           no server at all\n"
    "  --frames N          end after N frames\n"
    "  --step SECONDS      each frame counts that many (at most 3600) and waits for nothing; implies --no-window\n"
    "  --no-window         no window and no sound\n"
    "  --screenshot FILE   write the last frame as a PNG file; needs no display\n"
    "  --battle-hash N     log the state's hash of a card battle after every N frames and after the last one\n"
    "  --script FILE       run this Lua file once the game has loaded; --frames counts from there\n"
    "\n"
    "The game starts with its loading screen: \"init\" to the server, content update, scripts, login. With --frames "
    "or\n"
    "--script, a dialog or a minute without progress is printed and ends the program with 1.\n"
    "--offline, and --script together with --server, skip all that: the scripts start in the second frame, with the\n"
    "content that is on the device and without a login.\n";

namespace {

// Whatever counts frames catches up on a step: a longer one would seem to hang.
constexpr double kLongestStep = 3600;

// A variable that is set but empty counts as missing; otherwise the folder would become "/game" at
// the root. HOME=/home/me without XDG_DATA_HOME gives /home/me/.local/share/game. The last resort
// is relative to the working directory.
std::string DefaultDataFolder() {
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) return std::string(folder) + "/game";
  if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + "/.local/share/game";
  return "game-data";
}

// The type of the bounds chooses the reader: a call with 0 reads an int, one with 0.0 a double.
// Both bounds belong to the range.
template <class Number>
Number ParseNumber(const std::string& option, const std::string& text, Number least,
                   Number most = std::numeric_limits<Number>::max()) {
  std::optional<Number> number;
  if constexpr (std::is_same_v<Number, double>) {
    number = Engine::ReadDouble(text);
  } else {
    number = Engine::ReadInt32(text);
  }
  // Comparisons with NaN are false, so the negated form refuses it; "less than least or greater
  // than most" would let it through.
  if (!number || !(*number >= least && *number <= most)) {
    throw UsageError(option + ": \"" + text + "\" is not a valid number for this option");
  }
  return *number;
}

// HOST:PORT
void CheckAddress(const std::string& option, const std::string& text) {
  constexpr int kLastPort = 65535;
  const size_t colon = text.find(':');
  // Exactly one colon is allowed, and not as the first character: "localhost:8080" passes, ":8080"
  // doesn't. An IPv6 address has more colons and is refused.
  if (colon == text.npos || colon == 0 || text.find(':', colon + 1) != text.npos) {
    throw UsageError(option + ": \"" + text + "\" is not of the form HOST:PORT");
  }
  ParseNumber(option, text.substr(colon + 1), 1, kLastPort);
}

}  // namespace

Options ParseOptions(const std::vector<std::string>& arguments) {
  Options options;
  options.content = Engine::RepositoryFolder() + "/content";
  options.data = DefaultDataFolder();
  options.window = true;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& option = arguments[i];
    // Moves i on to the value, so the loop goes on with the word after it. A value may begin with
    // a dash, which --log needs for "-".
    const auto value = [&]() -> const std::string& {
      if (i + 1 == arguments.size()) throw UsageError(option + " needs a value");
      if (arguments[i + 1].empty()) throw UsageError(option + " needs a value that isn't empty");
      return arguments[++i];
    };
    if (option == "--content") {
      options.content = value();
    } else if (option == "--data") {
      options.data = value();
    } else if (option == "--log") {
      options.log = value();
    } else if (option == "--server") {
      options.server = value();
      CheckAddress(option, options.server);
    } else if (option == "--script") {
      options.script = value();
    } else if (option == "--frames") {
      options.frames = ParseNumber(option, value(), 0);
    } else if (option == "--battle-hash") {
      options.battleHash = ParseNumber(option, value(), 1);
    } else if (option == "--step") {
      options.step = ParseNumber(option, value(), 0.0, kLongestStep);
      options.window = false;
    } else if (option == "--no-window") {
      options.window = false;
    } else if (option == "--screenshot") {
      options.screenshot = value();
    } else if (option == "--offline") {
      options.offline = true;
    } else if (option == "--help") {
      // Parsing goes on, so a mistake in another word still throws.
      options.help = true;
    } else {
      throw UsageError("unknown option " + option);
    }
  }
  options.keepsToOwnFiles = options.script.empty();
  // This waits for the final data folder: "--data /tmp/g" alone puts the log at /tmp/g/game.log.
  if (options.log.empty()) options.log = options.data + "/game.log";
  if (options.offline && !options.server.empty()) throw UsageError("--offline and --server exclude each other");
  return options;
}
