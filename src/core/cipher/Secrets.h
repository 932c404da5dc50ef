#pragma once

#include <string>
#include <string_view>

// The keys, salts, identifiers and addresses that this installation shares with its servers: secrets.json in the content
// folder. This is the only place that reads them. Callers must never log them.
class Secrets {
 public:
  // Programs and tests say once at their start where the content lies. Throws for a missing or damaged file.
  static void Load(const std::string& contentFolder);

  // "ciphers.text", "addresses.tracking". Throws KeyMissing for one that the file lacks.
  static std::string Get(std::string_view name);
};
