#pragma once

#include "engine/values/TypeInfoFwd.h"

// The scripts' second flat list of names: nodes, texts, and what is known of the device.
class Util {
 public:
  static void Describe(Engine::TypeInfo<Util>& type);

 private:
  static void DescribeNodes(Engine::TypeInfo<Util>& type);
  static void DescribeTexts(Engine::TypeInfo<Util>& type);
  static void DescribeDevice(Engine::TypeInfo<Util>& type);
};
