/*
 * Prefixes the path with the location that the build defines as REPOSITORY.
 */
#include "support/Repository.h"

std::string InRepository(std::string_view path) {
  return std::string(REPOSITORY "/").append(path);
}
