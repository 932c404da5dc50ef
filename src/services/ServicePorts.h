/*
 * Implements three interfaces from other folders by means of the services, so that code which
 * knows only the interfaces can report errors and ask for identifiers. The classes have no fields
 * of their own, and the headers of the services are needed only in the source file.
 */
#pragma once

#include "core/device/DeviceIdentity.h"
#include "core/files/CrashSink.h"
#include "net/protocol/ServiceTexts.h"

// What earlier folders ask of the services.
namespace Services {

class CrashPort : public CrashSink {
 public:
  void AddException(const std::exception& error) override;
  void PrintLog(std::string_view line) override;
  void UnregisterExceptionHandler() override;
  void ReportException(const std::exception& error, std::string_view title) override;
  void ReportException(std::string_view title, std::string_view message, std::optional<std::string> stack) override;
};

class IdentityPort : public DeviceIdentity {
 public:
  std::string GetIdfa() override;
};

class TextsPort : public ServiceTexts {
 public:
  std::optional<std::string> GetCountryCode() override;
  std::optional<std::string> GetAdjustDid() override;
  std::optional<std::string> GetFirebaseId() override;
};

}  // namespace Services
