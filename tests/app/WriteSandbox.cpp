/*
 * Uses Landlock to bar the process from writing outside one folder. CanLimitWrites is to be asked
 * first, as AllowWritesOnlyIn reports a kernel that is too old only as a plain failure.
 */
#include "app/WriteSandbox.h"

#include <fcntl.h>
#include <linux/landlock.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>

namespace {

// With the version flag the call creates no ruleset and returns the ABI version, or -1 where
// Landlock is missing, which fails the test for 2 as well.
long LandlockVersion() {
  return syscall(SYS_landlock_create_ruleset, nullptr, 0, LANDLOCK_CREATE_RULESET_VERSION);
}

}  // namespace

bool CanLimitWrites() {
  return LandlockVersion() >= 2;  // the first one forbids all moves between folders
}

bool AllowWritesOnlyIn(const std::string& folder) {
  constexpr uint64_t kWrites = LANDLOCK_ACCESS_FS_WRITE_FILE | LANDLOCK_ACCESS_FS_REMOVE_DIR |
                               LANDLOCK_ACCESS_FS_REMOVE_FILE | LANDLOCK_ACCESS_FS_MAKE_DIR |
                               LANDLOCK_ACCESS_FS_MAKE_REG | LANDLOCK_ACCESS_FS_MAKE_SYM | LANDLOCK_ACCESS_FS_REFER;
  const landlock_ruleset_attr handled = {kWrites};
  const int rules = static_cast<int>(syscall(SYS_landlock_create_ruleset, &handled, sizeof(handled), 0));
  const landlock_path_beneath_attr allowed = {kWrites, open(folder.c_str(), O_PATH | O_CLOEXEC)};
  // The kernel refuses restrict_self to an unprivileged process without no_new_privs, so prctl
  // comes first. A failed ruleset or open makes add_rule fail.
  const bool isLimited = syscall(SYS_landlock_add_rule, rules, LANDLOCK_RULE_PATH_BENEATH, &allowed, 0) == 0 &&
                         prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0 &&
                         syscall(SYS_landlock_restrict_self, rules, 0) == 0;
  close(allowed.parent_fd);
  close(rules);
  return isLimited && chdir(folder.c_str()) == 0 && setenv("TMPDIR", folder.c_str(), 1) == 0;
}
