#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class LogLevel : int32_t { Debug, Info, Warn, Error, Fatal };

// Where the lines of a logger go. Any thread may append.
class Appender {
 public:
  virtual ~Appender() = default;
  virtual void Append(const std::string& text) = 0;
};

// A named channel for reports. Where its lines go is configured (LoggingConfiguration); until then they go nowhere.
class Logger {
 public:
  using Appenders = std::vector<std::shared_ptr<Appender>>;

  // One for each name, for ever.
  static Logger& Get(std::string_view name);

  void Write(LogLevel level, const std::string& text) const;
  void Configure(LogLevel lowest, Appenders appenders);

 private:
  struct Route {
    LogLevel lowest;
    Appenders appenders;
  };
  std::shared_ptr<const Route> GetRoute() const;

  std::shared_ptr<const Route> m_route;
};
