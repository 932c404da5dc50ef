#pragma once

#include <span>

// Steps that always run in the same order, each under its name. Running the list leaves one line in the log that names
// them all.
//
// An error in a step reaches the caller, and those after it don't run.
struct StepList {
  struct Step {
    const char* name;
    void (*run)();
  };

  const char* name;
  std::span<const Step> steps;

  void Run() const;
};
