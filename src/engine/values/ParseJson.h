#pragma once

#include <rapidjson/reader.h>

namespace Engine {

// Every JSON text that may come from outside is read through this, without recursion: a file nested a million deep
// would else overflow the stack.
template <unsigned Flags = rapidjson::kParseNoFlags, class Stream, class Handler>
rapidjson::ParseResult ParseJson(Stream& stream, Handler& handler) {
  return rapidjson::Reader().Parse<Flags | rapidjson::kParseIterativeFlag>(stream, handler);
}

}  // namespace Engine
