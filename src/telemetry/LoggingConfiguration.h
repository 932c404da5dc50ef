#pragma once

#include <string_view>

// Tells the loggers where their lines go, as the built-in text "log4net" says:
//
//   <appender name="Reports" type="HttpAppender">
//     <HttpEndpoint value="{addresses.exceptionReports}" />     {names} are settings of the installation
//   </appender>
//   <logger name="ExceptionLogger" level="DEBUG"> <appender-ref ref="Reports" /> </logger>
class LoggingConfiguration {
 public:
  static void Configure();
  static void Configure(std::string_view xml);
  // For the program's end: the loggers fall silent, and the threads that send their lines end.
  static void Close();
};
