/*
 * Fills a buffer from getrandom, which may deliver fewer bytes than asked or be interrupted by a
 * signal, hence the loop over the rest.
 */
#include "core/cipher/StrongRandom.h"

#include <sys/random.h>

#include <cerrno>
#include <cstring>

#include "engine/values/Error.h"

void FillStrongRandom(std::span<uint8_t> bytes) {
  while (!bytes.empty()) {
    const ssize_t count = getrandom(bytes.data(), bytes.size(), 0);
    if (count > 0) {
      bytes = bytes.subspan(count);
    } else if (errno != EINTR) {
      throw Engine::InputOutputError(std::string("The system gives no random bytes: ") + std::strerror(errno));
    }
  }
}
