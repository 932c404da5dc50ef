#pragma once

#include <string>
#include <string_view>

// Keys of the message bus: "plugin:action".
class MsgHelper {
 public:
  static std::string Action(std::string_view plugin, std::string_view action);
};
