#pragma once

#include "engine/device/ContentMistakes.h"
#include "engine/values/Error.h"

namespace Engine {

// What Archive throws. Callers who fetch content again tell it from the mistakes in a file.
struct DamagedArchive : FormatError {
  using FormatError::FormatError;
};

// Reads one part of a content file. A mistake in it is logged behind its place, and the rest of the file is still read;
// the same holds for an asset that the part names and that cannot be loaded. A damaged archive reaches the caller.
template <class Place, class Action>
void ReadPart(const Place& place, const Action& read) {
  try {
    read();
  } catch (const DamagedArchive&) {
    throw;
  } catch (const Error& error) {
    ReportMistake(place() + error.Message());
  }
}

}  // namespace Engine
