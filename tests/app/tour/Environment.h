#pragma once

#include <cstdlib>
#include <string>

// How long tests run is set from outside: RUNS=200 SEED=1 build/release/test_app.
inline int NumberFromEnvironment(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::stoi(text) : otherwise;
}
