/*
 * A command line tool that publishes content packages, makes bundles of folders or joins bundles
 * into large files. Run tells the three commands apart by their first word and the number of
 * words, and hands the work to Publisher or Packer. Words that fit no command end in the usage
 * text and exit code 2, an exception in its message and code 1.
 */
#include <exception>
#include <iostream>
#include <string>
#include <vector>

#include "assets/publish/InstallPackSet.h"
#include "assets/publish/Publisher.h"
#include "core/cipher/Secrets.h"
#include "engine/content/Packer.h"
#include "engine/device/Files.h"
#include "engine/device/StandardOutput.h"

namespace {

constexpr const char* kUsage =
    "pack content [--fight FOLDER] [--reload] shipped|server TARGET URL URL_BAK SOURCE...\n"
    "    Publishes the packages of the sources, later ones over earlier ones: as the folder that is shipped with the "
    "game,\n"
    "    or as that of the content server, which is reached at the two URLs.\n"
    "    With --fight also the tables and the resource list of the fight game, from the CSV files in FOLDER.\n"
    "    With --reload the server's meta asks running clients to reload.\n"
    "pack bundles SOURCE TARGET\n"
    "    Makes a bundle of each folder below SOURCE that has files of its own, and a manifest of them.\n"
    "pack join TARGET INDEX NAME=FOLDER...\n"
    "    Puts all bundles of each folder into one file NAME in TARGET, and writes the file INDEX that says where each\n"
    "    lies. NAME is a package without its \"_\"; all large packages that are shipped must be there.\n";

// The keys for enciphered files stand in the content folder, where the folders of packages lie.
void LoadSecretsBeside(const std::vector<std::string>& sources) {
  // The first source with such a file beside it decides, and later ones aren't looked at. Without
  // a file nothing is loaded, and that is no error here.
  for (const std::string& source : sources) {
    if (Engine::Files::Exists(source + "/../secrets.json")) return Secrets::Load(source + "/..");
  }
}

int Run(std::vector<std::string> words) {
  if (words.size() == 1 && words[0] == "--help") {
    std::cout << kUsage;
    return 0;
  }
  std::string fightFolder;
  bool reloadsClients = false;
  // Takes the options out of the words, in whatever order they come, so that the positions below
  // hold with and without them. More than two words must be left because --fight reads words[2].
  while (words.size() > 2 && words[0] == "content") {
    if (words[1] == "--fight") {
      fightFolder = words[2];
      words.erase(words.begin() + 1, words.begin() + 3);
    } else if (words[1] == "--reload") {
      reloadsClients = true;
      words.erase(words.begin() + 1);
    } else {
      break;
    }
  }
  // At least six words: the command, the kind, the target, two URLs and one source, which begins
  // at index 5.
  if (words.size() > 5 && words[0] == "content" && (words[1] == "shipped" || words[1] == "server")) {
    Assets::Publisher publisher{{words.begin() + 5, words.end()}, words[3], words[4]};
    // The keys must be loaded before Ship or Serve starts.
    LoadSecretsBeside(publisher.sources);
    publisher.fightFolder = fightFolder;
    publisher.reloadsClients = reloadsClients;
    words[1] == "shipped" ? publisher.Ship(words[2]) : publisher.Serve(words[2]);
    return 0;
  }
  if (words.size() == 3 && words[0] == "bundles") {
    for (const std::string& name : Engine::Packer::PackTree(words[1], words[2])) std::cout << name << "\n";
    return 0;
  }
  if (words.size() > 3 && words[0] == "join") {
    std::vector<Engine::Packer::Pack> packs;
    for (size_t i = 3; i < words.size(); ++i) {
      // Only the first "=" divides, so "a=b=c" is the name "a" and the folder "b=c".
      const size_t mark = words[i].find('=');
      if (mark == std::string::npos) break;
      packs.push_back({words[i].substr(0, mark), words[i].substr(mark + 1)});
    }
    // A word without "=" has ended the loop early. Then there are fewer packs than words, and the
    // usage is shown instead of joining a part of them.
    if (packs.size() == words.size() - 3) {
      // Stands before the join, so that an exception from the check leaves the target untouched.
      Assets::CheckInstallPacks(packs);
      Engine::Packer::JoinPacks(packs, words[1], words[2]);
      return 0;
    }
  }
  std::cerr << kUsage;
  return 2;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    return Engine::EndOutput(Run({arguments + 1, arguments + count}));
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
