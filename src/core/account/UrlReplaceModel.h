#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// The back ends against which a build can run.
enum class BACKSTAGE_SELECT_TYPE : int32_t {
  dev,
  test,
  num,
  alpha_dev,
  beta_dev,
  gamma_dev,
  online,
  prod,
  sys,
  dev2,
  test2,
  qat,
  art,
};

// Which back end the game talks to, and the address of its first server.
class UrlReplaceModel {
 public:
  static inline BACKSTAGE_SELECT_TYPE BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::dev;
  // A "HOST:PORT" from the command line that overrides every other address; empty is none.
  static inline std::string GivenAddress;

  static std::string GetEnvName();  // such as "online" or "dev"

  static void Init() {}
  static void UnInit() {}
  // Puts the address from the command line, or else from "Config/UrlReplaceJson", into Const::s_init_host and
  // s_init_port.
  static void StartReplaceUrl();
  // From now on the content's address `from` is that of the server at `to`. Other addresses, such as a tester's choice
  // in the debug menu, stay as they are.
  static void MoveAddress(std::string from, std::string to);

  static void Describe(Engine::TypeInfo<UrlReplaceModel>& type);
};
