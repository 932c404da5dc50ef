#pragma once

#include <string>
#include <string_view>

// The keys, salts, identifiers and addresses that this installation shares with its servers: secrets.json in the
// content folder. This is the only place that reads them. Callers must never log them.
class Secrets {
 public:
  // Programs and tests say once at their start where the content lies. Throws for a missing or damaged file.
  static void Load(const std::string& contentFolder);

  // From now on "HOST:PORT" in any of them is another one, since the server that comes with the game may have to move.
  static void MoveAddress(std::string from, std::string to);

  // "ciphers.text", "addresses.tracking". Throws KeyMissing for one that the file lacks.
  static std::string Get(std::string_view name);
};
