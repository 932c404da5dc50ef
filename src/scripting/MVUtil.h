#pragma once

#include <string>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Where scripts find what has no class of its own: one flat list of names for functions from all over the game. Nothing
// is computed here. C++ calls those functions where they stand.
class MVUtil {
 public:
  // Set by scripts that keep a record of the windows and what is done in them.
  static inline Engine::Callback<void(std::string window, std::string function)> onRecordView;

  static void Describe(Engine::TypeInfo<MVUtil>& type);

 private:
  // Each is defined in a file of its own.
  static void DescribeReports(Engine::TypeInfo<MVUtil>& type);
  static void DescribeDevice(Engine::TypeInfo<MVUtil>& type);
  static void DescribeProgram(Engine::TypeInfo<MVUtil>& type);
  static void DescribeAccount(Engine::TypeInfo<MVUtil>& type);
  static void DescribeServices(Engine::TypeInfo<MVUtil>& type);
  static void DescribeMessages(Engine::TypeInfo<MVUtil>& type);
  static void DescribeWebViews(Engine::TypeInfo<MVUtil>& type);
  static void DescribeScene(Engine::TypeInfo<MVUtil>& type);
};
