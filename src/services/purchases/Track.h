#pragma once

#include <string>

namespace Services {

// Where a line about a purchase goes. No line may hold a purchase token: whoever has one can claim the purchase.
enum TrackChannels : unsigned {
  kToConsole = 1,
  kToOperationLog = 2,
  kToBehaviourLog = 4,
  kToDatagram = 8,
  kToBothLogs = kToConsole | kToOperationLog,
  kToCollectors = kToBehaviourLog | kToDatagram,
};

void Track(unsigned channels, const std::string& line);

// Stands in a line for a token, a transaction id or a receipt.
inline constexpr const char* kHiddenToken = "***";

}  // namespace Services
