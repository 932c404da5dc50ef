/*
 * Builds a Landlock ruleset and puts it on the calling thread, after which the kernel refuses file
 * changes outside the given paths. What the ruleset handles is denied unless a rule grants it, so
 * the rights come in two sets: one granted beneath the allowed folders, and one that no rule
 * grants. All rules must be added before the ruleset is enforced. A path that cannot be opened
 * adds no rule and is no error.
 */
#include "engine/device/WriteLimit.h"

#include <fcntl.h>
#include <linux/landlock.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cstdint>

namespace Engine {
namespace {

constexpr uint64_t kInFolder = LANDLOCK_ACCESS_FS_WRITE_FILE | LANDLOCK_ACCESS_FS_REMOVE_DIR |
                               LANDLOCK_ACCESS_FS_REMOVE_FILE | LANDLOCK_ACCESS_FS_MAKE_DIR |
                               LANDLOCK_ACCESS_FS_MAKE_REG | LANDLOCK_ACCESS_FS_REFER;
constexpr uint64_t kNowhere = LANDLOCK_ACCESS_FS_MAKE_SYM | LANDLOCK_ACCESS_FS_MAKE_CHAR |
                              LANDLOCK_ACCESS_FS_MAKE_BLOCK | LANDLOCK_ACCESS_FS_MAKE_FIFO |
                              LANDLOCK_ACCESS_FS_MAKE_SOCK;

void Allow(int rules, const std::string& path, uint64_t inFolder, uint64_t toFile) {
  const int place = open(path.c_str(), O_PATH | O_CLOEXEC);
  struct stat status;
  if (place >= 0 && fstat(place, &status) == 0) {
    // The kernel rejects a rule that gives folder rights, such as making files, to a plain file,
    // so a file gets the smaller set.
    const uint64_t rights = S_ISDIR(status.st_mode) ? inFolder : toFile;
    const landlock_path_beneath_attr rule = {rights, place};
    // Refused for pipes, which are not limited anyway.
    syscall(SYS_landlock_add_rule, rules, LANDLOCK_RULE_PATH_BENEATH, &rule, 0);
  }
  // When memory is short, the kernel forgets files of /proc that nobody has open, and the rules for them.
  if (place >= 0 && !path.starts_with("/proc/")) close(place);
}

}  // namespace

bool CanLimitWrites() {
  constexpr long kFirstWithMoves = 2;  // the version before forbids all moves between folders
  // With this flag the call creates nothing and returns the version of the interface, or -1 when
  // Landlock is missing or switched off, which is below 2 as well.
  return syscall(SYS_landlock_create_ruleset, nullptr, 0, LANDLOCK_CREATE_RULESET_VERSION) >= kFirstWithMoves;
}

bool AllowWritesOnlyIn(std::span<const std::string> paths, std::span<const std::string> readable) {
  if (!CanLimitWrites()) return false;
  // Reading is handled only when there is a list. Without one it stays out of the ruleset and
  // therefore unlimited.
  const uint64_t reading = readable.empty() ? 0 : LANDLOCK_ACCESS_FS_READ_FILE;
  const landlock_ruleset_attr limited = {kInFolder | kNowhere | reading};
  const int rules = static_cast<int>(syscall(SYS_landlock_create_ruleset, &limited, sizeof(limited), 0));
  if (rules < 0) return false;
  for (const std::string& path : paths)
    Allow(rules, path, kInFolder | reading, LANDLOCK_ACCESS_FS_WRITE_FILE | reading);
  for (const std::string& path : readable) Allow(rules, path, reading, reading);
  // A thread without special privileges must give up gaining new ones before the kernel accepts
  // its ruleset, so the order of the two calls matters.
  const bool isLimited =
      prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0 && syscall(SYS_landlock_restrict_self, rules, 0) == 0;
  // The limit stays in force without the descriptor.
  close(rules);
  return isLimited;
}

}  // namespace Engine
