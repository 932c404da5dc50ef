#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <utility>
#include <vector>

namespace Assets {

// Deletes what a loading doesn't want in the store: first the temporary files that a killed update has left, and in the
// end the files of former versions. There may be thousands, and a busy disk takes milliseconds for each, so the save
// worker does it, and does other work in between. What is left when the game ends goes with the next loading.
class StoreSweep {
 public:
  using Names = std::unordered_set<std::string>;
  using NamesByPackage = std::map<std::string, Names, std::less<>>;

  explicit StoreSweep(std::string root) : m_root(std::move(root)) {}  // for temporary files
  StoreSweep(std::string root, NamesByPackage kept) : m_root(std::move(root)), m_kept(std::move(kept)) {}

  bool IsForTemporaryFiles() const { return !m_kept; }
  // The first call lists the files, and each deletes some until it is interrupted. A file that has been written anew
  // since then stays. True when all are gone.
  bool Run(const std::function<bool()>& isInterrupted);

 private:
  struct File {
    std::string path;
    int64_t time;
  };
  void FindFiles();
  bool IsUnwanted(const std::string& package, const std::string& name) const;

  std::string m_root;
  std::optional<NamesByPackage> m_kept;
  std::optional<std::vector<File>> m_files;
};

}  // namespace Assets
